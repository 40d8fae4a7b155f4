using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>The colours of a stage, for morning, noon and dusk.</summary>
public enum MapTheme { MT_GREEN, MT_BLUE, MT_PURPLE }

public enum DecoTheme { DT_FOREST, DT_VILLAGE, DT_COOKIE }

public sealed class MMMapException(string message) : Exception(message);

/// <param name="Type">1 for a dark floor, 2 for a bright one.</param>
/// <param name="CanPass">False for a pool.</param>
public readonly record struct FloorInfo(int ID, int Type, bool CanPass, string Desc)
{
    /// <summary>Whether the cell is a pool. A cell without a floor isn't one, because everybody can walk there.</summary>
    public bool IsPool => ID != 0 && !CanPass;

    public DecoTheme Theme => MMMapLoader.GetDecoTheme(ID / 1000 - 1);

    public static FloorInfo Get(int id) =>
        id == 0 ? new(0, 0, false, "")
        : MMMapTilesTable.GetTableRow(id) is { } row ? new(id, row.FloorType, row.CanPass, row.Desc)
        : throw new MMMapException($"failed to find FloorInfo from table, type:{id}");

    public static List<int> GetThemeFloor(string theme, bool isBright) => [.. MMMapTilesTable.Get()?.GetFloors(theme, isBright).Select(row => row.ID) ?? []];
}

/// <param name="AddSpeed">The current on the object. It carries everybody who stands there, in cells a second.</param>
public readonly record struct ObjectInfo(int ID, bool CanPass, Vector2 AddSpeed, string Desc)
{
    public static ObjectInfo Get(int id) =>
        id == 0 ? new(0, false, Vector2.Zero, "")
        : MMMapObjectsTable.GetTableRow(id) is { } row ? new(id, row.CanPass, new Vector2(row.AddSpeedPctX, row.AddSpeedPctY) * 0.01f, row.Desc)
        : throw new MMMapException($"failed to find ObjectInfo from table, type:{id}");
}

/// <summary>
/// A tag marks a place on the map. The map stores tags in the same field as monsters, so no monster may have an id from 1 to 5.
/// </summary>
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
