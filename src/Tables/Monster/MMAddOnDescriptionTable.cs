namespace Kiv.Tables.Monster;

/// <summary>How equipment screens tell what an add-on does.</summary>
public sealed class MMAddOnDescriptionTable()
    : KeyedTable<MMAddOnDescriptionTable, int, MMAddOnDescriptionTable.MMAddOnDescriptionData>(
        "MMAddOnDescription", "vk_mmadd_on_description.json", row => row.AddOnDescriptionType)
{
    public sealed class MMAddOnDescriptionData
    {
        public int AddOnDescriptionType { get; init; }
        /// <summary>Higher ones come first.</summary>
        public int Order { get; init; }
        public bool IsAddedToBaseAD { get; init; }
        public bool IsAddedToBaseHP { get; init; }
        /// <summary>1 text and value, 2 text with the values in it.</summary>
        public int StatTextBoxType { get; init; }
        [TextKey] public string StatDescText { get; init; } = "";
        /// <summary>0 number, 1 and 3 thousandths as percentage, 2 number, 4 milliseconds as seconds.</summary>
        public int[] StatParamType { get; init; } = [];
        [TextKey] public string ItemDescText { get; init; } = "";
        public int[] ItemParamType { get; init; } = [];
        /// <summary>Which value counts, 1 to 3; none below.</summary>
        public int AddedParamType { get; init; }
    }
}
