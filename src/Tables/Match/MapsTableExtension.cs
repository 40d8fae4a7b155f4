using System.Text.RegularExpressions;

namespace Kiv.Tables.Match;

public static class MapsTableExtension
{
    /// <summary>Returns the first map that uses this file.</summary>
    public static MapsTable.MapsData? GetRowByFilename(this MapsTable maps, string fileName) =>
        maps.Rows.FirstOrDefault(row => row.JsonPath == fileName);
}

public static partial class MapThemesTableExtension
{
    /// <summary>Returns the theme with this symbol. Spaces around it don't matter, nor do upper and lower case.</summary>
    public static MapThemesTable.MapThemesData? GetRowBySymbolName(this MapThemesTable themes, string symbol) =>
        themes.Rows.FirstOrDefault(row => row.Symbol.Trim().Equals(symbol.Trim(), StringComparison.OrdinalIgnoreCase));

    /// <summary>Returns the theme of a map file. For example, "forest_crossing" belongs to "forest".</summary>
    public static MapThemesTable.MapThemesData? GetRowByFilename(this MapThemesTable themes, string mapFileName)
    {
        var name = MapName().Match(Path.GetFileNameWithoutExtension(mapFileName));
        return name.Success ? themes.GetRowBySymbolName(name.Groups[1].Value) : null;
    }

    [GeneratedRegex(@"^([a-zA-Z]+)_([a-z0-9_]+)\z")]
    private static partial Regex MapName();
}
