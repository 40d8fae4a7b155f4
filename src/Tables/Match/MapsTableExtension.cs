using System.Text.RegularExpressions;

namespace Kiv.Tables.Match;

public static class MapsTableExtension
{
    /// <summary>The first map of that file.</summary>
    public static MapsTable.MapsData? GetRowByFilename(this MapsTable maps, string fileName) =>
        maps.Rows.FirstOrDefault(row => row.JsonPath == fileName);
}

public static partial class MapThemesTableExtension
{
    /// <summary>The theme with that symbol; surrounding blanks and letter case don't count.</summary>
    public static MapThemesTable.MapThemesData? GetRowBySymbolName(this MapThemesTable themes, string symbol) =>
        themes.Rows.FirstOrDefault(row => row.Symbol.Trim().Equals(symbol.Trim(), StringComparison.OrdinalIgnoreCase));

    /// <summary>The theme of a map file: "forest_crossing" belongs to "forest".</summary>
    public static MapThemesTable.MapThemesData? GetRowByFilename(this MapThemesTable themes, string mapFileName)
    {
        var name = MapName().Match(Path.GetFileNameWithoutExtension(mapFileName));
        return name.Success ? themes.GetRowBySymbolName(name.Groups[1].Value) : null;
    }

    [GeneratedRegex(@"^([a-zA-Z]+)_([a-z0-9_]+)\z")]
    private static partial Regex MapName();
}
