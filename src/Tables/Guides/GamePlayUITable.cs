namespace Kiv.Tables.Guides;

/// <summary>The parts of the screen during a match. Each mode has a list of those that it needs.</summary>
public sealed class GamePlayUITable()
    : KeyedTable<GamePlayUITable, int, GamePlayUITable.GamePlayUIData>("GamePlayUI", "vk_game_play_ui.json", row => row.ID)
{
    public sealed class GamePlayUIData
    {
        public int ID { get; init; }
        [ValueOf<EGameUISystemType>] public int UIType { get; init; }
        /// <summary>Numbers for this part of the screen. Their meaning depends on their position in the list.</summary>
        public int[] Integers { get; init; } = [];
        public bool[] Flags { get; init; } = [];
        [TextKey] public string[] Strings { get; init; } = [];
    }
}
