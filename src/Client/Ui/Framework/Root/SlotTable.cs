using Kiv.Engine.Content;
using Kiv.Engine.Templates;

namespace Kiv.Client.Ui;

/// <summary>The layers of slots, from back to front.</summary>
public enum SlotLayer
{
    Background,
    Screen,

    /// <summary>Elements in front of every screen, such as the top bar and the chat.</summary>
    Bar,
    Popup,

    /// <summary>Elements that any popup may open, such as rewards, help pages and tooltips.</summary>
    Notice,

    /// <summary>Loading screens, message boxes, and the cover that blocks clicks.</summary>
    System,
}

public sealed record SlotRow
{
    public UISlotType Type { get; init; }
    public string Template { get; init; } = "";

    /// <summary>Variants of the template, by the key with which a screen can request them.</summary>
    public IReadOnlyDictionary<string, string> Variants { get; init; } = new Dictionary<string, string>();

    /// <summary>The slot that is shown behind this one.</summary>
    public UISlotType Background { get; init; }

    public bool IsPopup { get; init; }

    /// <summary>Whether the slot always stays visible.</summary>
    public bool IsAlwaysOn { get; init; }

    /// <summary>Whether the slot exists before the content has been patched.</summary>
    public bool IsOfLauncher { get; init; }

    /// <summary>Whether the slot is loaded when the interface starts. It stays hidden at first.</summary>
    public bool IsPreloaded { get; init; }

    public SlotLayer Layer { get; init; }

    /// <summary>The order within the layer. Higher numbers are in front.</summary>
    public int Order { get; init; }

    public int StartSortingOrder { get; init; }

    public string File { get; init; } = "";
    public int Line { get; init; }
}

/// <summary>
/// Reads the slots from the files in <c>content/ui/slots</c>. A line contains a slot type and its template, followed by any of
/// <c>popup</c>, <c>always</c>, <c>launcher</c>, <c>preload</c>, <c>bg=SlotType</c>, <c>layer=</c>, <c>order=</c> and, for variants,
/// <c>Key=Template</c>. Slots are drawn by layer, then by order, and then in the order of the files.
/// </summary>
public static class SlotTable
{
    public const string Folder = "ui/slots/";

    /// <summary>
    /// The number of drawing orders for each slot. The largest template has sixteen characters with four anchors each, and needs fewer.
    /// </summary>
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

    /// <summary>Throws if a slot is its own background, because opening it would never end.</summary>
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
