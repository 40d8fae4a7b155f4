namespace Kiv.Client.Ui;

/// <summary>
/// Calculates the positions of a list's cells along the scroll direction. All cells have the same length. An endless list consists of three
/// equal blocks, and is always moved back to the middle one without the player noticing.
/// </summary>
internal readonly record struct ListGeometry
{
    public int Records { get; init; }

    /// <summary>The number of items side by side.</summary>
    public int PerLine { get; init; }

    public float Length { get; init; }
    public float Spacing { get; init; }
    public float PaddingBefore { get; init; }
    public float PaddingAfter { get; init; }
    public float View { get; init; }
    public bool IsEndless { get; init; }

    public float Step => Length + Spacing;

    /// <summary>The number of cells in one block. A block is at least as long as the view.</summary>
    public int Block => !IsEndless || Records == 0 ? Records
        : Records * (1 + (Records * Step - Spacing < View ? (int)MathF.Ceiling(View / (Records * Step)) : 0));

    public int Cells => IsEndless ? Block * 3 : Records;
    public int Lines => Cells == 0 ? 0 : (Cells + PerLine - 1) / PerLine;
    public float ContentLength => PaddingBefore + Math.Max(0, Lines * Step - Spacing) + PaddingAfter;
    public bool CanScroll => ContentLength - PaddingBefore > View;
    public float ScrollLength => ContentLength - View;

    /// <summary>The start of the area in which an endless list stays. The next property is the area's length.</summary>
    public float HomeStart => GetStart(Block) - Spacing / 2;
    public float HomeLength => Block * Step;

    /// <summary>Returns the scroll position at which the cell's line is at the start of the view.</summary>
    public float GetStart(int cell) => Records == 0 || cell < PerLine ? 0 : PaddingBefore + cell / PerLine * Step;

    /// <summary>Returns the distance of the cell's line from the start of the content, including the padding.</summary>
    public float GetPlace(int cell) => PaddingBefore + cell / PerLine * Step;

    /// <summary>Returns the first cell of the line that ends at or after the position.</summary>
    public int GetCellAt(float position)
    {
        if (Cells == 0)
            return 0;
        var line = (int)MathF.Ceiling((position - PaddingBefore - Length) / Step - 0.0001f);
        return Math.Clamp(line, 0, Lines - 1) * PerLine;
    }

    /// <summary>The last possible scroll position. It is the end of the list, but never after the start of the last line.</summary>
    public float LastPosition => Math.Min(ScrollLength, GetStart(Cells - 1));

    /// <param name="margin">How far cells are visible beyond both ends of the view.</param>
    public (int First, int Last) GetVisible(float position, float margin = 0)
    {
        if (Cells == 0)
            return (0, -1);
        if (!CanScroll)
            return (0, Cells - 1);
        return (GetCellAt(position - margin + 0.01f), Math.Min(Cells, GetCellAt(position + View + margin) + PerLine) - 1);
    }
}
