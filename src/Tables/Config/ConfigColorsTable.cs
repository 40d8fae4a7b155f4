namespace Kiv.Tables.Config;

/// <summary>Paint colours of characters.</summary>
public sealed class ConfigColorsTable()
    : KeyedTable<ConfigColorsTable, int, ConfigColorsTable.ConfigColorsData>("ConfigColors", "vk_config_colors.json", row => row.Id)
{
    public sealed class ConfigColorsData
    {
        public int Id { get; init; }
        /// <summary>Index into the team colours, for the character on the player's own side.</summary>
        public int OwnerColorIndex { get; init; }
        /// <summary>The same for an opponent.</summary>
        public int OpponentColorIndex { get; init; }
    }
}
