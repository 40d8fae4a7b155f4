namespace Kiv.Simulation.MonsterMode;

public readonly record struct MMRayHit(float Distance, Vector2 Normal);

// How bodies, which are circles, move along the cells, and what a ray hits. Each step sets the speeds anew, so
// there are no masses or forces.
public sealed partial class MMBoard
{
    /// <summary>Bodies stop at the edge of the board, and bullets this far behind it.</summary>
    public const float BORDER_INNER_WALL_DEPTH = 0.25f;

    private const float LongestSlide = 0.2f;
    private const float EscapeStep = 0.15f;

    public bool HasOpenedStair { get; internal set; }

    /// <summary>Moves a body, which is a circle, as far as possible. It slides along whatever is in the way.</summary>
    /// <param name="normal">Points away from what the body has touched; zero if it touched nothing.</param>
    public Vector2 Slide(Vector2 position, Vector2 move, float radius, EMMPassage passage, out Vector2 normal)
    {
        normal = Vector2.Zero;
        // A jump or a knock-back can end inside an obstacle.
        if (IsSolid(new(position), passage))
            return position.MoveToward(FindNearestFree(position, passage), EscapeStep);
        var parts = Math.Max(1, (int)MathF.Ceiling(move.Length() / LongestSlide));
        for (var i = 0; i < parts; i++)
        {
            var wanted = position + move / parts;
            position = PushOut(wanted, radius, passage);
            normal += position - wanted;
        }
        normal = normal.Unit();
        return position;
    }

    /// <summary>Returns the first block or wall that a ray hits. The cell in which the ray starts doesn't count.</summary>
    /// <param name="wallDepth">How far the wall stands behind the edge of the board.</param>
    public MMRayHit? Raycast(Vector2 from, Vector2 direction, float distance, bool hitsBlocks = true, float wallDepth = BORDER_INNER_WALL_DEPTH)
    {
        var wallX = TimeToWall(from.X, direction.X, Width, wallDepth);
        var wallY = TimeToWall(from.Y, direction.Y, Height, wallDepth);
        var (stepX, stepY) = (Math.Sign(direction.X), Math.Sign(direction.Y));
        var wall = Math.Min(wallX, wallY);
        if (float.IsInfinity(wall))
            return null;
        for (var cell = new StMMCellCord(from); hitsBlocks;)
        {
            var toX = TimeToEdge(from.X, cell.X, direction.X);
            var toY = TimeToEdge(from.Y, cell.Y, direction.Y);
            if (Math.Min(toX, toY) > Math.Min(distance, wall))
                break;
            cell = toX <= toY ? cell.Offset(stepX, 0) : cell.Offset(0, stepY);
            if (this[cell].IsBlock)
                return new(Math.Min(toX, toY), toX <= toY ? new(-stepX, 0) : new(0, -stepY));
        }
        return wall > distance ? null : new(wall, wallX <= wallY ? new(-stepX, 0) : new(0, -stepY));
    }

    public bool IsInView(Vector2 from, Vector2 to) => Raycast(from, (to - from).Unit(), Vector2.Distance(from, to)) == null;

    private bool IsSolid(StMMCellCord cell, EMMPassage passage) =>
        !IsPassable(cell, passage) && !(HasOpenedStair && Height % 2 == 1 && (cell == Corridor || cell == Corridor.Offset(1, 0)));

    private static float TimeToWall(float at, float speed, int size, float depth) =>
        speed == 0 ? float.PositiveInfinity : Math.Max(0, ((speed > 0 ? size + depth : -depth) - at) / speed);

    private Vector2 FindNearestFree(Vector2 position, EMMPassage passage) =>
        Cells.Where(cell => IsPassable(cell, passage)).Select(cell => cell.Center).DefaultIfEmpty(position).MinBy(center => Vector2.Distance(center, position));

    private Vector2 PushOut(Vector2 position, float radius, EMMPassage passage)
    {
        var first = new StMMCellCord(position - new Vector2(radius));
        var last = new StMMCellCord(position + new Vector2(radius));
        // The first pass checks the sides of the cells and the second their corners. Otherwise a body that slides along a straight wall
        // would catch between two cells.
        for (var pass = 0; pass < 2; pass++)
            for (var x = first.X; x <= last.X; x++)
                for (var y = first.Y; y <= last.Y; y++)
                {
                    if (!IsSolid(new(x, y), passage))
                        continue;
                    var away = position - Vector2.Clamp(position, new(x, y), new(x + 1, y + 1));
                    if ((pass == 1 || away.X == 0 || away.Y == 0) && away.Length() is > 0 and var gap && gap < radius)
                        position += away * (radius / gap - 1);
                }
        return position;
    }
}
