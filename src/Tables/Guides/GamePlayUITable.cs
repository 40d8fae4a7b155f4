namespace Kiv.Tables.Guides;

/// <summary>Parts of the interface within a match; each game mode lists its own.</summary>
public sealed class GamePlayUITable()
    : KeyedTable<GamePlayUITable, int, GamePlayUITable.GamePlayUIData>("GamePlayUI", "vk_game_play_ui.json", row => row.ID)
{
    public sealed class GamePlayUIData
    {
        public int ID { get; init; }
        /// <summary>An EGameUISystemType value.</summary>
        public int UIType { get; init; }
        /// <summary>Numbers that the system reads by position.</summary>
        public int[] Integers { get; init; } = [];
        public bool[] Flags { get; init; } = [];
        [TextKey] public string[] Strings { get; init; } = [];
    }
}
