namespace Kiv.Tables.Monster;

/// <summary>Add-ons, which make the hero stronger during a run.</summary>
public sealed class MMAddOnTable()
    : KeyedTable<MMAddOnTable, int, MMAddOnTable.MMAddOnData>("MMAddOn", "vk_mmadd_on.json", row => row.ID)
{
    public sealed class MMAddOnData
    {
        public int ID { get; init; }
        /// <summary>The add-ons of equipment also have a row with a description.</summary>
        [ValueOf<EAddOnType>] public int Type { get; init; }
        [RowOf<MMAddOnDescriptionTable>] public int DescType { get; init; }
        [TextKey] public string Name { get; init; } = "";
        [TextKey] public string InGameDescription { get; init; } = "";
        [ResourcePath] public string IconPath { get; init; } = "";
        public int MaxCount { get; init; }
        /// <summary>Whether the pause menu lists the add-on.</summary>
        public bool PlayerInspectable { get; init; }
        public int Param1 { get; init; }
        public int Param2 { get; init; }
        public int Param3 { get; init; }
        public int Param4 { get; init; }
        [ResourcePath] public string EffectTemplatePath { get; init; } = "";
    }
}
