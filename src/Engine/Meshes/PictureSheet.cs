using System.Numerics;

namespace Kiv.Engine.Meshes;

/// <summary>
/// How the texture of a figure is laid out: rows of cells, each with one face and, below it, the signs of all teams.
/// Places count from the upper left of a cell, from 0 to 1.
/// </summary>
public static class PictureSheet
{
    /// <summary>On each side of the sheet.</summary>
    public const int Cells = 4;

    public const int Signs = 8;

    /// <summary>Where the faces end and the signs begin.</summary>
    public const float SignsTop = 0.875f;

    /// <summary>A place where nothing is drawn in any cell, for all that shows its own colour.</summary>
    public static readonly Vector2 Clear = new(0.01f, 0.3f);

    /// <param name="share">The place on the sign, from 0 to 1.</param>
    public static Vector2 OnSign(int team, Vector2 share) => new((team + share.X) / Signs, SignsTop + share.Y * (1 - SignsTop));

    /// <summary>The vertex with the sign of this team in place of the first one's; an unknown team has none.</summary>
    public static Vector2 ForTeam(Vector2 uv, int team)
    {
        if (uv.Y * Cells <= SignsTop)
            return uv;
        return team is >= 0 and < Signs ? uv + new Vector2((float)team / Signs / Cells, 0) : Clear / Cells;
    }
}
