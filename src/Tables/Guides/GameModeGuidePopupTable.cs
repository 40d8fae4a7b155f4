namespace Kiv.Tables.Guides;

/// <summary>Guides that appear when a player enters the room of a mode for the first time.</summary>
public sealed class GameModeGuidePopupTable()
    : KeyedTable<GameModeGuidePopupTable, int,
        GameModeGuidePopupTable.GameModeGuidePopupData>("GameModeGuidePopup", "vk_game_mode_guide_popup.json", row => row.ID)
{
    public GameModeGuidePopupData? GetForMode(int gameMode) => Rows.FirstOrDefault(row => row.GameMode.Contains(gameMode));

    public sealed class GameModeGuidePopupData
    {
        public int ID { get; init; }
        [TextKey] public string Title { get; init; } = "";
        [TextKey] public string Desc { get; init; } = "";
        [ResourcePath] public string Image1Path { get; init; } = "";
        /// <summary>Empty if the popup has only one picture.</summary>
        [ResourcePath] public string Image2Path { get; init; } = "";
        /// <summary>The modes whose rooms show the guide.</summary>
        [RowOf<GameModesTable>] public int[] GameMode { get; init; } = [];
    }
}
