namespace Kiv.Simulation.Board;

/// <summary>A block, box, pipe or decoration of the map.</summary>
public sealed partial class TileObject : TileObjectBase
{
    public TileObject(UIDProvider provider, uint remoteUID)
        : base(provider, remoteUID, UIDBase.TileObject)
    {
    }

    public string Key { get; set; } = "";

    /// <summary>The id of the item hidden inside; 0 for none.</summary>
    public int Item { get; set; }

    public uint ItemUID { get; set; }

    public string Visual { get; set; } = "";

    public bool HasItem => Item != 0;
}
