namespace Kiv.Tables.Monster;

/// <summary>How the equipment screens describe what an add-on does.</summary>
public sealed class MMAddOnDescriptionTable()
    : KeyedTable<MMAddOnDescriptionTable, int, MMAddOnDescriptionTable.MMAddOnDescriptionData>(
        "MMAddOnDescription", "vk_mmadd_on_description.json", row => row.AddOnDescriptionType)
{
    public sealed class MMAddOnDescriptionData
    {
        public int AddOnDescriptionType { get; init; }
        /// <summary>Add-ons with a higher number come first.</summary>
        public int Order { get; init; }
        public bool IsAddedToBaseAD { get; init; }
        public bool IsAddedToBaseHP { get; init; }
        /// <summary>1 for a text with the value beside it, 2 for a text with the values inside.</summary>
        [OneOf(1, 2)] public int StatTextBoxType { get; init; }
        [TextKey] public string StatDescText { get; init; } = "";
        /// <summary>
        /// How each value is shown: 0 and 2 as a number, 1 and 3 as thousandths in percent, 4 as milliseconds in seconds.
        /// </summary>
        [OneOf(0, 1, 2, 3, 4)] public int[] StatParamType { get; init; } = [];
        [TextKey] public string ItemDescText { get; init; } = "";
        [OneOf(0, 1, 2, 3, 4)] public int[] ItemParamType { get; init; } = [];
        /// <summary>Which of the three values is added up if the player has several such add-ons; 0 for none.</summary>
        [OneOf(0, 1, 2, 3)] public int AddedParamType { get; init; }
    }
}
