/*
 * Describes types of add-ons by their number. The columns for texts and values match those of
 * MMAddOnDescriptionTable, which has its own key and also an order.
 */
namespace Kiv.Tables.Monster;

/// <summary>
/// An empty file is allowed, so code can't count on finding a row for a type.
/// </summary>
[MayBeEmpty("Each type of add-on is a class, which needs no row.")]
public sealed class MMAddOnTypeTable()
    : KeyedTable<MMAddOnTypeTable, int, MMAddOnTypeTable.MMAddOnTypeData>("MMAddOnType", "vk_mmadd_on_type.json", row => row.AddOnType)
{
    public sealed class MMAddOnTypeData
    {
        public int AddOnType { get; init; }
        public bool IsAddedToBaseAD { get; init; }
        public bool IsAddedToBaseHP { get; init; }
        [OneOf(1, 2)] public int StatTextBoxType { get; init; }
        /// <summary>
        /// A plain text here, while the same column in MMAddOnDescriptionTable is marked as a text
        /// key.
        /// </summary>
        public string StatDescText { get; init; } = "";
        [OneOf(0, 1, 2, 3, 4)] public int[] StatParamType { get; init; } = [];
        public string ItemDescText { get; init; } = "";
        [OneOf(0, 1, 2, 3, 4)] public int[] ItemParamType { get; init; } = [];
        [OneOf(0, 1, 2, 3)] public int AddedParamType { get; init; }
    }
}
