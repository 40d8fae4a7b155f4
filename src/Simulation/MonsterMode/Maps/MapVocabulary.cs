using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>The colours of a stage: morning, noon and dusk.</summary>
public enum MapTheme { MT_GREEN, MT_BLUE, MT_PURPLE }

public enum DecoTheme { DT_FOREST, DT_VILLAGE, DT_COOKIE }

public sealed class MMMapException(string message) : Exception(message);

/// <param name="Type">1 dark, 2 bright.</param>
/// <param name="CanPass">False for a pond.</param>
public readonly record struct FloorInfo(int ID, int Type, bool CanPass, string Desc)
{
    /// <summary>A cell without a floor is no pool: it can be walked on.</summary>
    public bool IsPool => ID != 0 && !CanPass;

    public DecoTheme Theme => MMMapLoader.GetDecoTheme(ID / 1000 - 1);

    public static FloorInfo Get(int id) =>
        id == 0 ? new(0, 0, false, "")
        : MMMapTilesTable.GetTableRow(id) is { } row ? new(id, row.FloorType, row.CanPass, row.Desc)
        : throw new MMMapException($"failed to find ObjectInfo from table, type:{id}");

    public static List<int> GetThemeFloor(string theme, bool isBright) => [.. MMMapTilesTable.Get()?.GetFloors(theme, isBright).Select(row => row.ID) ?? []];
}

/// <param name="AddSpeed">Cells a second that it carries anybody who stands on it.</param>
public readonly record struct ObjectInfo(int ID, bool CanPass, Vector2 AddSpeed, string Desc)
{
    public static ObjectInfo Get(int id) =>
        id == 0 ? new(0, false, Vector2.Zero, "")
        : MMMapObjectsTable.GetTableRow(id) is { } row ? new(id, row.CanPass, new Vector2(row.AddSpeedPctX, row.AddSpeedPctY) * 0.01f, row.Desc)
        : throw new MMMapException($"failed to find ObjectInfo from table, type:{id}");
}

/// <summary>Tags mark places, and share a cell's slot with monsters: so no monster has an id from 1 to 5.</summary>
public static class MonsterInfo
{
    public const int PLAYER_MONSTER_ID = 1;
    public const int ANGEL_MONSTER_ID = 2;
    public const int DEMON_MONSTER_ID = 3;
    public const int WHEEL_MONSTER_ID = 4;
    public const int MARKET_MONSTER_ID = 5;

    private static readonly string[] Tags = ["start", "angel", "demon", "wheel", "blackmarket"];

    public static bool IsTagID(int id) => id >= 1 && id <= Tags.Length;

    public static string? GetTag(int id) => IsTagID(id) ? Tags[id - 1] : null;

    public static bool ParseTagID(string? text, out int id) => (id = Array.IndexOf(Tags, text) + 1) > 0;
}
