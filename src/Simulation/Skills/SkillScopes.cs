/*
 * Works out which cells of the board a skill covers, and which of those remain in view past
 * obstacles. The shorter Calculate takes the scope and the interrupting ids from the skill's row
 * and passes them to the longer one, which builds the shape as offsets from the centre.
 * GetOpenCells is a separate, later step that takes a finished area and removes the shadows of
 * blocking objects. Nothing is stored between calls, so a result describes the board only as it
 * was at that moment.
 */
namespace Kiv.Simulation.Skills;

/// <summary>The shapes of the areas that skills reach.</summary>
public static class SkillScopes
{
    private const int HalfWindowWidth = 12;
    private const int HalfWindowHeight = 7;

    /// <summary>Returns the cells that a skill of this level reaches from a cell.</summary>
    public static ScopeAreaData Calculate(IGameWorld world, SkillTable.SkillData row, StCellCoord center, EDirectionType direction, int level) =>
        Calculate(world, center, row.GetScopeData(level), direction,
            row.ScopeFilter == (int)EScopeFilterType.kDropBeyondSpecificSkillObject ? row.ScopeInterruptBlockIDs : []);

    /// <param name="interruptingObjects">The ids of skill objects that end a line of cells.</param>
    public static ScopeAreaData Calculate(
        IGameWorld world, StCellCoord center, StScopeData scope, EDirectionType direction, ReadOnlySpan<int> interruptingObjects = default)
    {
        var range = scope.ScopeRange;
        // This case ignores range and direction.
        if (scope.SkillScopeType == EScopeType.kNone)
            return GetWindow(world, center);

        var area = new ScopeAreaData(world);
        // The line loops below start at distance 1, so shapes that include the caster's cell get
        // it here.
        if (scope.SkillScopeType is not (EScopeType.kForward or EScopeType.kVertical or EScopeType.kFourWay))
            Add(0, 0);
        var ahead = direction.ToCellCoord();
        // The direction to the side of the caster; zero if they don't look in any direction.
        var side = new StCellCoord(Math.Abs(ahead.Y), Math.Abs(ahead.X));
        switch (scope.SkillScopeType)
        {
            case EScopeType.kCross:
                for (var d = 1; d <= range; d++)
                {
                    Add(-d, 0);
                    Add(d, 0);
                    Add(0, d);
                    Add(0, -d);
                }
                break;
            case EScopeType.kFourWay:
                for (var d = 1; d <= range; d++)
                {
                    Add(d, 0);
                    Add(-d, 0);
                    Add(0, d);
                    Add(0, -d);
                }
                break;
            case EScopeType.kSquare or EScopeType.kDiamond or EScopeType.kBandage:
                // The limit on |x| + |y| cuts the corners of the square. With range 2, kSquare
                // allows 4 and keeps all 25 cells, kBandage allows 3 and loses the 4 corners, and
                // kDiamond allows 2 and keeps 13.
                var farthest = scope.SkillScopeType switch
                {
                    EScopeType.kDiamond => range,
                    EScopeType.kBandage => 2 * range - 1,
                    _ => 2 * range,
                };
                for (var x = -range; x <= range; x++)
                {
                    for (var y = -range; y <= range; y++)
                    {
                        if (Math.Abs(x) + Math.Abs(y) <= farthest)
                            Add(x, y);
                    }
                }
                break;
            case EScopeType.kHorizontal:
                for (var d = 1; d <= range; d++)
                {
                    Add(-side.X * d, -side.Y * d);
                    Add(side.X * d, side.Y * d);
                }
                break;
            case EScopeType.kVertical:
                // Three separate rays, straight ahead and along both diagonals, with gaps between
                // them. Facing (0, 1), distance 2 gives (0, 2), (-2, 2) and (2, 2), but not (1,
                // 2).
                for (var d = 1; d <= range; d++)
                {
                    Add(ahead.X * d, ahead.Y * d);
                    Add((ahead.X - side.X) * d, (ahead.Y - side.Y) * d);
                    Add((ahead.X + side.X) * d, (ahead.Y + side.Y) * d);
                }
                break;
            case EScopeType.kForward or EScopeType.kForwardWithCenter:
                // The centre counts towards the range of kForwardWithCenter: range 3 gives the
                // centre and 2 cells ahead, while kForward gives 3 cells ahead. An interrupting
                // object ends the line before its own cell.
                var last = scope.SkillScopeType == EScopeType.kForward ? range : range - 1;
                for (var d = 1; d <= last && !IsInterrupted(world, center.Offset(ahead.X * d, ahead.Y * d), interruptingObjects); d++)
                    Add(ahead.X * d, ahead.Y * d);
                break;
            case EScopeType.kSelf:
                break;
            default:
                // A new area, because the centre was already added to the other one.
                return new ScopeAreaData(world);
        }
        return area;

        void Add(int x, int y)
        {
            var cell = center.Offset(x, y);
            if (world.InBounds(cell))
                area.Add(cell);
        }
    }

    /// <summary>
    /// Returns the cells of an area that can be seen from its centre. An object that blocks skills hides the cells behind it.
    /// </summary>
    public static List<StCellCoord> GetOpenCells(IGameWorld world, StCellCoord center, ScopeAreaData area)
    {
        if (area.Cells is not { Count: > 0 } cells || IsBlocked(world, center))
            return [];
        // Shadows are removed from a copy while the loop reads the full area, so a blocker that is
        // itself hidden still casts its shadow.
        List<StCellCoord> open = [.. cells];
        foreach (var cell in cells)
        {
            // The centre must not reach RemoveShadow, which divides by the distance to the block.
            if (cell != center && world.TileAt(cell) is { CanBlockSkillScope: true } && IsBlocked(world, cell))
                RemoveShadow(open, center.Center, cell);
        }
        return open;
    }

    private static void RemoveShadow(List<StCellCoord> cells, Vector2 center, StCellCoord block)
    {
        var way = block.Center - center;
        var length = way.Length();
        var direction = way / length;
        // The cosine of the shadow's half angle, measured to one corner of the block. For a block
        // 2 cells to the right, the corner is at (1.5, 0.5), which gives about 0.95, or 18
        // degrees. Larger cosines lie inside the shadow.
        var limit = Vector2.Dot(direction, Vector2.Normalize(block.Center + new Vector2(-0.5f, 0.5f) - center));
        cells.RemoveAll(cell => cell == block
            || ((cell.Center - center).Length() >= length && Vector2.Dot(direction, Vector2.Normalize(CellCoordUtil.ToVector2(cell) - center)) >= limit));
    }

    /// <summary>
    /// A cell without a tile doesn't block.
    /// </summary>
    private static bool IsBlocked(IGameWorld world, StCellCoord cell) =>
        world.TileAt(cell)?.TestBurst(EDirectionType.kNone, null).Result == Tile.TileBurstTestType.kBlocked;

    private static bool IsInterrupted(IGameWorld world, StCellCoord cell, ReadOnlySpan<int> interruptingObjects)
    {
        if (interruptingObjects.IsEmpty || world.TileAt(cell) is not { } tile)
            return false;
        foreach (var tileObject in tile.ObjectCaches)
        {
            if (tileObject is SkillTileObject skillObject && interruptingObjects.Contains(skillObject.ObjectId))
                return true;
        }
        return false;
    }

    /// <summary>Returns the part of the board that fits on a screen round the cell.</summary>
    private static ScopeAreaData GetWindow(IGameWorld world, StCellCoord center)
    {
        // Each corner is clamped by itself, so the window shrinks at an edge instead of shifting:
        // around column 3 it starts at column 0, not -9, but still ends at 15 if the board is wide
        // enough.
        return ScopeAreaData.OfWindow(Clamp(center.Offset(-HalfWindowWidth, -HalfWindowHeight)), Clamp(center.Offset(HalfWindowWidth, HalfWindowHeight)));

        StCellCoord Clamp(StCellCoord cell) => new(Math.Clamp(cell.X, 0, world.Width - 1), Math.Clamp(cell.Y, 0, world.Height - 1));
    }
}
