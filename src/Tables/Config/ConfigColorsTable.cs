namespace Kiv.Tables.Config;

/// <summary>The colours in which characters are painted.</summary>
public sealed class ConfigColorsTable()
    : KeyedTable<ConfigColorsTable, int, ConfigColorsTable.ConfigColorsData>("ConfigColors", "vk_config_colors.json", row => row.Id)
{
    public sealed class ConfigColorsData
    {
        public int Id { get; init; }
        /// <summary>The colour of a character on the player's own side, as an index into the team colours.</summary>
        public int OwnerColorIndex { get; init; }
        /// <summary>The colour of an opponent, as an index into the team colours.</summary>
        public int OpponentColorIndex { get; init; }
    }
}
