using System.Numerics;

namespace Kiv.Engine.Meshes;

/// <summary>
/// The layout of a figure's texture. It consists of rows of cells, and each cell contains a face and, below it, the signs of all teams.
/// Positions run from 0 to 1, counted from the cell's upper left corner.
/// </summary>
public static class PictureSheet
{
    /// <summary>The number of cells in each row and column.</summary>
    public const int Cells = 4;

    public const int Signs = 8;

    /// <summary>The height at which the faces end and the signs begin.</summary>
    public const float SignsTop = 0.875f;

    /// <summary>A position that is transparent in every cell. Vertices that show only their own colour use it.</summary>
    public static readonly Vector2 Clear = new(0.01f, 0.3f);

    /// <param name="share">The position on the sign, from 0 to 1.</param>
    public static Vector2 OnSign(int team, Vector2 share) => new((team + share.X) / Signs, SignsTop + share.Y * (1 - SignsTop));

    /// <summary>Replaces the sign of the first team by that of another team. Returns a transparent position for an unknown team.</summary>
    public static Vector2 ForTeam(Vector2 uv, int team)
    {
        if (uv.Y * Cells <= SignsTop)
            return uv;
        return team is >= 0 and < Signs ? uv + new Vector2((float)team / Signs / Cells, 0) : Clear / Cells;
    }
}
