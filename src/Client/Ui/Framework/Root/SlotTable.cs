using Kiv.Engine.Content;
using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>From the back to the front.</summary>
public enum SlotLayer
{
    Background,
    Screen,

    /// <summary>What lies over every screen: the top bar, the chat.</summary>
    Bar,
    Popup,

    /// <summary>What any popup may open: rewards, help pages, tooltips.</summary>
    Notice,

    /// <summary>Loading screens, message boxes, the touch block.</summary>
    System,
}

public sealed record SlotRow
{
    public UISlotType Type { get; init; }
    public string Template { get; init; } = "";

    /// <summary>Templates by the key that a screen may ask for.</summary>
    public IReadOnlyDictionary<string, string> Variants { get; init; } = new Dictionary<string, string>();

    /// <summary>The slot that stands behind this one.</summary>
    public UISlotType Background { get; init; }

    public bool IsPopup { get; init; }

    /// <summary>Never hidden.</summary>
    public bool IsAlwaysOn { get; init; }

    /// <summary>Available before the patched content is.</summary>
    public bool IsOfLauncher { get; init; }

    /// <summary>Loaded hidden when the interface starts.</summary>
    public bool IsPreloaded { get; init; }

    public SlotLayer Layer { get; init; }

    /// <summary>Within the layer; higher ones lie in front.</summary>
    public int Order { get; init; }

    public int StartSortingOrder { get; init; }

    public string File { get; init; } = "";
    public int Line { get; init; }
}

/// <summary>
/// The slots, from the files in <c>content/ui/slots</c>. A line is a slot type and its template, then any of
/// <c>popup</c>, <c>always</c>, <c>launcher</c>, <c>preload</c>, <c>bg=SlotType</c>, <c>layer=</c>, <c>order=</c> and
/// <c>Key=Template</c> for variants. Slots are drawn by layer, then by order, then as they stand in the files.
/// </summary>
public static class SlotTable
{
    public const string Folder = "ui/slots/";

    /// <summary>More orders than the largest template takes: sixteen characters with four anchors each.</summary>
    public const int BandSize = 4000;

    private const int SlotsInLayer = 256;

    public static List<SlotRow> Read(Resources resources)
    {
        var rows = new List<SlotRow>();
        foreach (var path in resources.PathsBelow(Folder))
            Read(resources.Load<TextResource>(path)!.Text, path, rows);
        foreach (var row in rows)
            RefuseCircle(row, rows);
        return [.. rows.OrderBy(static row => (row.Layer, row.Order)).GroupBy(static row => row.Layer).SelectMany(static layer =>
            layer.Select(static (row, index) => row with { StartSortingOrder = ((int)row.Layer * SlotsInLayer + index + 1) * BandSize }))];
    }

    internal static void Read(string text, string file, List<SlotRow> rows)
    {
        foreach (var line in TemplateParser.Parse(text, file).Children)
        {
            var row = ReadRow(line, file);
            if (rows.Exists(other => other.Type == row.Type))
                throw new TemplateException(file, line.Line, $"{row.Type} stands in the table already");
            rows.Add(row);
        }
    }

    /// <summary>Opening a slot that stands behind itself would never end.</summary>
    internal static void RefuseCircle(SlotRow row, List<SlotRow> rows)
    {
        var seen = new HashSet<UISlotType> { row.Type };
        for (var behind = row; behind?.Background is { } type && type != default; behind = rows.Find(other => other.Type == type))
            if (!seen.Add(type))
                throw new TemplateException(row.File, row.Line, $"{row.Type} stands behind itself");
    }

    private static SlotRow ReadRow(TemplateElement line, string file)
    {
        var variants = new Dictionary<string, string>(StringComparer.Ordinal);
        var row = new SlotRow { Type = ReadType(line.Kind, file, line.Line), Variants = variants, File = file, Line = line.Line };
        row = row with { Layer = line.Kind.StartsWith("kBackground", StringComparison.Ordinal) ? SlotLayer.Background : SlotLayer.Screen };
        foreach (var token in line.Tokens)
            row = token switch
            {
                { Type: TokenType.Word, Name: "popup" } => row with { IsPopup = true, Layer = line.Attribute("layer") == null ? SlotLayer.Popup : row.Layer },
                { Type: TokenType.Word, Name: "always" } => row with { IsAlwaysOn = true },
                { Type: TokenType.Word, Name: "launcher" } => row with { IsOfLauncher = true },
                { Type: TokenType.Word, Name: "preload" } => row with { IsPreloaded = true },
                { Type: TokenType.Word } => row with { Template = token.Name },
                { Type: TokenType.Attribute, Name: "bg" } => row with { Background = ReadType(token.Value, file, line.Line) },
                { Type: TokenType.Attribute, Name: "layer" } => Enum.TryParse<SlotLayer>(token.Value, ignoreCase: true, out var layer)
                    ? row with { Layer = layer }
                    : throw new TemplateException(file, line.Line, $"the layers are {string.Join(", ", Enum.GetNames<SlotLayer>())}"),
                { Type: TokenType.Attribute, Name: "order" } => int.TryParse(token.Value, out var order)
                    ? row with { Order = order }
                    : throw new TemplateException(file, line.Line, "an order is a whole number"),
                { Type: TokenType.Attribute } when variants.TryAdd(token.Name, token.Value) => row,
                _ => throw new TemplateException(file, line.Line, $"'{token.Name}' means nothing in the table of slots"),
            };
        return row;
    }

    private static UISlotType ReadType(string name, string file, int line) =>
        Enum.TryParse<UISlotType>(name, out var type) ? type : throw new TemplateException(file, line, $"there is no slot type '{name}'");
}
