using Kiv.Simulation.Board;

namespace Kiv.Client.Match;

/// <summary>How a map object's picture affects what players can see.</summary>
public static class ObjectLook
{
    public enum EVisualType { kObject, kBush, kCeiling, kBushGroup }

    /// <summary>A bush joins its neighbours to one hiding place; a shrub stays one by itself.</summary>
    public static EVisualType VisualType(this TileObjectBase tileObject) => tileObject switch
    {
        TileObject block when block.Specialty.IsCeiling() => EVisualType.kCeiling,
        TileObject { Visual: "bush" } => EVisualType.kBushGroup,
        TileObject { Visual: "shrub" } => EVisualType.kBush,
        _ => EVisualType.kObject,
    };

    public static bool IsBushVisual(this TileObjectBase tileObject) => tileObject.VisualType() is EVisualType.kBush or EVisualType.kBushGroup;

    /// <summary>Rows that a part of a roof covers, from its own upwards.</summary>
    public static int CeilingVerticalCover(this TileObject roof) => roof.Visual == "roof_tall" ? 2 : 1;
}
