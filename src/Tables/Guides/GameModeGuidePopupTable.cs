namespace Kiv.Tables.Guides;

/// <summary>Guides shown at the first visit to a mode's room.</summary>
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
        public string Image1Path { get; init; } = "";
        /// <summary>Empty for a popup with one picture.</summary>
        public string Image2Path { get; init; } = "";
        /// <summary>Modes whose room shows the guide.</summary>
        [RowOf<GameModesTable>] public int[] GameMode { get; init; } = [];
    }
}
