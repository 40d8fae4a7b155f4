using Kiv.Simulation.Board;

namespace Kiv.Client.Match;

/// <summary>Defines how the picture of an object affects what players can see.</summary>
public static class ObjectLook
{
    public enum EVisualType { kObject, kBush, kCeiling, kBushGroup }

    /// <summary>
    /// Returns how an object hides players. Neighbouring bushes form one large hiding place, but each shrub is a hiding place of its own.
    /// </summary>
    public static EVisualType VisualType(this TileObjectBase tileObject) => tileObject switch
    {
        TileObject block when block.Specialty.IsCeiling() => EVisualType.kCeiling,
        TileObject { Visual: "bush" } => EVisualType.kBushGroup,
        TileObject { Visual: "shrub" } => EVisualType.kBush,
        _ => EVisualType.kObject,
    };

    public static bool IsBushVisual(this TileObjectBase tileObject) => tileObject.VisualType() is EVisualType.kBush or EVisualType.kBushGroup;

    /// <summary>The number of rows that one part of a roof covers, counted upwards from its own row.</summary>
    public static int CeilingVerticalCover(this TileObject roof) => roof.Visual == "roof_tall" ? 2 : 1;
}
