using Kiv.Engine.Drawing;

namespace Kiv.Client.Match;

/// <summary>Loads the pictures of a match and keeps them. If a picture is missing, nothing is drawn.</summary>
public sealed class MatchArt(string theme)
{
    /// <summary>The number of team colours that have their own sign and bubble.</summary>
    public const int TeamCount = GraphicConstant.DEFAULT_MAX_TEAM;

    /// <summary>The colour of things that belong to no team. No team has a grey.</summary>
    public static readonly Color Nobodys = Color.Parse("#B6B9BE");

    private readonly Dictionary<string, Sprite?> _pictures = [];
    private readonly Dictionary<string, Sprite?> _tiles = [];
    private readonly Dictionary<string, Sprite?> _objects = [];
    private readonly Dictionary<string, Sprite?> _items = [];
    private readonly Dictionary<string, Sprite?[]> _variants = [];

    /// <summary>
    /// The name of the board's theme. It may come from a map file of another player, so names that could lead to another folder are
    /// rejected.
    /// </summary>
    public string Theme { get; } = IsSafe(theme) ? theme : "forest";

    public Sprite? Tile(string visual) => Find(_tiles, "tile", visual);

    public Sprite? Object(string visual) => Find(_objects, "object", visual);

    /// <summary>Returns one of the pictures of a block. The same cell always gets the same picture.</summary>
    public Sprite? Object(string visual, StCellCoord cell)
    {
        if (!_variants.TryGetValue(visual, out var variants))
            _variants[visual] = variants = [.. new[] { visual, visual + "_2", visual + "_3" }.Select(Object).TakeWhile(sprite => sprite != null)];
        return variants.Length == 0 ? null : variants[(cell.X * 7 + cell.Y * 5 + cell.X * cell.Y) % variants.Length];
    }

    public Sprite? Item(string name) => Find(_items, "item", name);

    /// <summary>Returns the picture at a path from the tables.</summary>
    public Sprite? Picture(string path) =>
        _pictures.TryGetValue(path, out var sprite) ? sprite : _pictures[path] = path.Length > 0 ? Load(path) : null;

    public static Sprite? Load(string path) => JOVResources.Load<Sprite>(path);

    public static Sprite?[] LoadAll(string path, int count, string ending = "") =>
        [.. Enumerable.Range(0, count).Select(i => Load($"{path}_{i}{ending}"))];

    private static bool IsSafe(string name) => name.Length > 0 && name.All(c => char.IsAsciiLetterOrDigit(c) || c is '_' or '-');

    private Sprite? Find(Dictionary<string, Sprite?> known, string folder, string name)
    {
        if (!known.TryGetValue(name, out var sprite))
            known[name] = sprite = IsSafe(name) ? Load($"Ingame/Map/{Theme}/{folder}/{name}") : null;
        return sprite;
    }
}
