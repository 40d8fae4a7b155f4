using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>A map as the stage uses it: cells, theme, sign, and where the tags are.</summary>
public sealed class MMMapLoader(MMMapFile file, MMStagesTable.MMStagesData stage)
{
    public const int MidBossSign = -1;
    public const int LastBossSign = -2;

    public MMMapFile File { get; } = file;

    public MMStagesTable.MMStagesData Stage { get; } = stage;

    public MapTheme MapTheme => (MapTheme)Math.Clamp(Stage.ColorVariation, 0, 2);

    public DecoTheme DecoTheme => GetDecoTheme(Stage.ChapterID);

    /// <summary>The sign at the door. It shows this number, nothing for 0, or that the next stage has a boss.</summary>
    public int StageNo => MMStagesTable.GetTableRow(Stage.ID + 1) is { IsBoss: true }
        ? MMStagesTable.GetTableRow(Stage.ID + 2) != null ? MidBossSign : LastBossSign
        : Math.Max(Stage.StageNo - 1, 0);

    public Vector2 PlayerStartPosition => Find(MonsterInfo.PLAYER_MONSTER_ID) ?? Vector2.Zero;

    public Vector2? AngelPosition => Find(MonsterInfo.ANGEL_MONSTER_ID);

    public Vector2? WheelPosition => Find(MonsterInfo.WHEEL_MONSTER_ID);

    public Vector2? BlackMarketPosition => Find(MonsterInfo.MARKET_MONSTER_ID);

    public static DecoTheme GetDecoTheme(int chapter) => chapter switch { 3 => DecoTheme.DT_COOKIE, 2 => DecoTheme.DT_VILLAGE, _ => DecoTheme.DT_FOREST };

    /// <summary>Returns the free cells that aren't near the start.</summary>
    internal List<Vector2> GetEventMonsterPositions()
    {
        var start = PlayerStartPosition;
        return
        [
            .. from cell in File.Coords
               where File[cell] is { Object: 0, Monster: 0 } && FloorInfo.Get(File[cell].Floor).CanPass && Vector2.Distance(cell.Center, start) > 2
               select cell.Center,
        ];
    }

    // Finds a tag. Its place is the lower left corner of its cell.
    private Vector2? Find(int tagID) => File.GetCoordsWithTag(tagID).Select(cell => (Vector2?)cell.Corner).LastOrDefault();
}
