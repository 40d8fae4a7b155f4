namespace Kiv.Tables.Monster;

/// <summary>Single numbers, each with a name.</summary>
public sealed class MMConfigGeneralTable()
    : KeyedTable<MMConfigGeneralTable, string, MMConfigGeneralTable.MMConfigGeneralData>("MMConfigGeneral", "vk_mmconfig_general.json", row => row.ID)
{
    private const int CONST_DEFAULT_MAX_INVENTORY = 200;

    /// <summary>Returns the value of the name. If the row is missing, returns the fallback.</summary>
    public static int GetInt(string name, int fallback = 0) => GetTableRow(name)?.IntValue ?? fallback;

    /// <summary>Returns how many pieces of equipment a player can keep.</summary>
    public static int GetBagSize() =>
        Config.ConfigGlobalTable.GetInt("MMInventory:MaxCount") is > 0 and var size ? size : GetInt("MMUser:InventorySize", CONST_DEFAULT_MAX_INVENTORY);

    public sealed class MMConfigGeneralData
    {
        public string ID { get; init; } = "";
        public int IntValue { get; init; }
    }
}
