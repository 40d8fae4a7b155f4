using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>The stored picture of a mesh that doesn't move.</summary>
internal sealed class MeshStill
{
    /// <summary>The number of its square in <see cref="MeshStills"/>, or -1 if it has none.</summary>
    public int Slot { get; set; } = -1;

    /// <summary>The area of the world that the picture shows.</summary>
    public Rect Area { get; set; }
}

/// <summary>
/// The upper half of the sheet for mesh pictures. It is divided into equal squares, and each can hold the picture of one still mesh.
/// </summary>
internal sealed class MeshStills
{
    private const int Columns = 16;
    private const int Rows = Columns / 2;

    private readonly MeshStill?[] _owners = new MeshStill?[Columns * Rows];

    public static int SideOn(int sheet) => sheet / Columns;

    public static PixelArea PlaceOf(MeshStill still, int sheet)
    {
        var side = SideOn(sheet);
        return new PixelArea(still.Slot % Columns * side, (Rows + still.Slot / Columns) * side, side, side);
    }

    /// <summary>Returns false if no square is free.</summary>
    public bool Lend(MeshStill still)
    {
        for (var i = 0; i < _owners.Length; i++)
            if (_owners[i]?.Slot != i)
            {
                (_owners[i], still.Slot) = (still, i);
                return true;
            }
        return false;
    }

    /// <summary>Frees all squares, because other pictures will be drawn over them.</summary>
    public void TakeAllBack()
    {
        foreach (var still in _owners)
            still?.Slot = -1;
        Array.Clear(_owners);
    }
}
