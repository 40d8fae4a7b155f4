namespace Kiv.Tables.Monster;

/// <summary>Single numbers by name.</summary>
public sealed class MMConfigGeneralTable()
    : KeyedTable<MMConfigGeneralTable, string, MMConfigGeneralTable.MMConfigGeneralData>("MMConfigGeneral", "vk_mmconfig_general.json", row => row.ID)
{
    /// <summary>The value of the name, or the fallback when the row is missing.</summary>
    public static int GetInt(string name, int fallback = 0) => GetTableRow(name)?.IntValue ?? fallback;

    public sealed class MMConfigGeneralData
    {
        public string ID { get; init; } = "";
        public int IntValue { get; init; }
    }
}
