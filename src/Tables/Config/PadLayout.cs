using System.Numerics;

namespace Kiv.Tables.Config;

/// <summary>Where the on-screen pad stands, in fractions of the screen from its lower left corner.</summary>
public static class PadLayout
{
    public static readonly Vector2 Buttons = new(1, 0);
}
