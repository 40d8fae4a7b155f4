namespace Kiv.Client.Ui;

/// <summary>
/// Where the cells of a list lie along its direction. All are equally long, so every place follows from a cell's number.
/// An endless list has three blocks of cells after each other and is moved back into the middle one without being noticed.
/// </summary>
internal readonly record struct ListGeometry
{
    public int Records { get; init; }

    /// <summary>Items side by side.</summary>
    public int PerLine { get; init; }

    public float Length { get; init; }
    public float Spacing { get; init; }
    public float PaddingBefore { get; init; }
    public float PaddingAfter { get; init; }
    public float View { get; init; }
    public bool IsEndless { get; init; }

    public float Step => Length + Spacing;

    /// <summary>Cells in one block: enough to fill the view.</summary>
    public int Block => !IsEndless || Records == 0 ? Records
        : Records * (1 + (Records * Step - Spacing < View ? (int)MathF.Ceiling(View / (Records * Step)) : 0));

    public int Cells => IsEndless ? Block * 3 : Records;
    public int Lines => Cells == 0 ? 0 : (Cells + PerLine - 1) / PerLine;
    public float ContentLength => PaddingBefore + Math.Max(0, Lines * Step - Spacing) + PaddingAfter;
    public bool CanScroll => ContentLength - PaddingBefore > View;
    public float ScrollLength => ContentLength - View;

    /// <summary>The endless list stays between these two positions.</summary>
    public float HomeStart => GetStart(Block) - Spacing / 2;
    public float HomeLength => Block * Step;

    /// <summary>The scroll position that brings a cell's line to the start of the view.</summary>
    public float GetStart(int cell) => Records == 0 || cell < PerLine ? 0 : PaddingBefore + cell / PerLine * Step;

    /// <summary>From the start of the content, its padding included.</summary>
    public float GetPlace(int cell) => PaddingBefore + cell / PerLine * Step;

    /// <summary>The first cell of the line that ends at or after a position.</summary>
    public int GetCellAt(float position)
    {
        if (Cells == 0)
            return 0;
        var line = (int)MathF.Ceiling((position - PaddingBefore - Length) / Step - 0.0001f);
        return Math.Clamp(line, 0, Lines - 1) * PerLine;
    }

    /// <summary>The last place to scroll to: the end, but never beyond the last cell.</summary>
    public float LastPosition => Math.Min(ScrollLength, GetStart(Cells - 1));

    public (int First, int Last) GetVisible(float position)
    {
        if (Cells == 0)
            return (0, -1);
        if (!CanScroll)
            return (0, Cells - 1);
        return (GetCellAt(position + 0.01f), Math.Min(Cells, GetCellAt(position + View) + PerLine) - 1);
    }
}
