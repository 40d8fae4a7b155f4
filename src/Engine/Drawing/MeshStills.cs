using Kiv.Engine.Platform;

namespace Kiv.Engine.Drawing;

/// <summary>The picture of a mesh that doesn't move, kept from frame to frame.</summary>
internal sealed class MeshStill
{
    /// <summary>Its place among the <see cref="MeshStills"/>, or -1 while it has none.</summary>
    public int Slot { get; set; } = -1;

    /// <summary>What the picture covers of the world.</summary>
    public Rect Area { get; set; }
}

/// <summary>The upper half of the meshes' sheet as equal squares, each lent to one still picture until that gives it back.</summary>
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

    /// <summary>False when all squares are taken.</summary>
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

    /// <summary>The cached pictures are about to be drawn over.</summary>
    public void TakeAllBack()
    {
        foreach (var still in _owners)
            still?.Slot = -1;
        Array.Clear(_owners);
    }
}
