using System.Numerics;

namespace Kiv.Tables.Config;

/// <summary>Where the on-screen pad stands, in fractions of the screen from its lower left corner.</summary>
public static class PadLayout
{
    public static readonly Vector2 Buttons = new(1, 0);

    /// <summary>Mirrored for a layout with the stick at the right.</summary>
    public static readonly Vector2 JoyStick = new(0.12f, 0.17f);
}
