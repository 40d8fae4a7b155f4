namespace Kiv.Simulation.Bots;

/// <summary>Where the player can go, and where water will come.</summary>
public sealed partial class AIView
{
    private const int NearRange = 3;

    /// <summary>After so many of the three steps in the closing field, the player leaves it at any risk.</summary>
    private const float StepsInField = 1.2f;

    /// <summary>All cells to which the player can walk now without meeting water. The search runs at most once in each tick.</summary>
    internal CellSearch Reach
    {
        get
        {
            if (!Board.Search.IsFor(Player))
                Board.Search.Run(Player, Player.TargetCoord, int.MaxValue, IsForcedToDiveIntoDanger ? 0 : (uint)LevelInfo.WarningTimestampMargin,
                    isCareless: Walker.IsCareless);
            return Board.Search;
        }
    }

    internal int Here => Board.IndexOf(Player.TargetCoord);

    /// <summary>The cells in a square around the player, row by row.</summary>
    internal IEnumerable<StCellCoord> CellsNearby => from y in Enumerable.Range(-NearRange, 2 * NearRange + 1)
        from x in Enumerable.Range(-NearRange, 2 * NearRange + 1)
        let cell = Player.TargetCoord + new StCellCoord(x, y)
        where Core.InBounds(cell)
        select cell;

    internal bool IsReachable(StCellCoord cell) => Reach.IsFound(Board.IndexOf(cell)) && Reach.CellsTo(Board.IndexOf(cell)) <= LevelInfo.SearchDepth;

    /// <summary>Whether the cell lies in a square around the player, with so many cells to each side.</summary>
    internal bool IsWithin(int cell, int range) => StCellCoord.CalcDistanceCoord(Board.CellAt(cell), Player.TargetCoord) <= range;

    /// <summary>Whether the player could go there and stay, as far as they have noticed: neither water nor the closing field comes.</summary>
    internal bool CouldBeDestination(StCellCoord cell) => IsReachable(cell) && !Avoids(Board.IndexOf(cell));

    /// <summary>Whether the player has noticed that water or the closing field will come to the cell.</summary>
    internal bool Avoids(int cell) => IsHotzone(cell) || IsInField(cell);

    /// <summary>Whether the player has noticed that water will come to the cell. Even the weakest players remember their own bubbles.</summary>
    internal bool IsHotzone(int cell) => (_seesDanger && Board.IsThreatened(cell)) || IsOwnWater(cell);

    /// <summary>Whether the closing field covers the cell, or will soon do so and the player has noticed it.</summary>
    internal bool IsInField(int cell) =>
        Board.IsInsideMagneticField(Board.CellAt(cell)) || (_seesDanger && Board.WillFieldCover(Board.CellAt(cell)));

    private bool IsOwnWater(int cell) => (Board.Cells[cell].WaterOwners & AISystem.BitOf(Player.UID)) != 0;

    /// <summary>Goes to the reachable cell with the highest rating, if any is above 0.</summary>
    /// <param name="rate">Rates a cell. The last number says how many cells the way there has.</param>
    internal bool GoToBest(Func<AIView, int, int, float> rate)
    {
        var (best, highest) = (-1, 0f);
        foreach (var cell in Reach.Found)
        {
            var value = rate(this, cell, Reach.CellsTo(cell));
            if (value > highest)
                (best, highest) = (cell, value);
        }
        if (best >= 0)
            SetTargetCoord(Board.CellAt(best));
        return best >= 0;
    }

    /// <summary>Goes to a cell. If a box stands in the way, the player goes as far as the box, where a bubble will break it.</summary>
    internal bool GoTowards(StCellCoord target)
    {
        var cell = Board.IndexOf(target);
        if (!Reach.IsFound(cell) && ((cell = Board.FindBoxOnWay(Player.TargetCoord, target)) < 0 || !Reach.IsFound(cell) || !CouldPlaceAt(cell)))
            return false;
        if (IsHotzone(cell))
            return false;
        SetTargetCoord(Board.CellAt(cell));
        return true;
    }

    /// <summary>
    /// Leaves water that is about to come, and the closing field. A player who can't get out of the field breaks the boxes on the way, and one who can't get
    /// away from the water goes where it arrives last, because a team-mate may still open a way.
    /// </summary>
    internal bool LeaveDanger()
    {
        if ((!IsHotzone(Here) && GoTowards(Board.FieldMiddle)) || GoToShelter())
            return true;
        // No shelter is safe, so search again without the safety margin.
        Board.Search.Run(Player, Player.TargetCoord, int.MaxValue, 0);
        return GoToShelter() || TryKick()
            || GoToBest(static (ai, cell, steps) => ai.Board.Cells[cell].WaterComes - (float)ai.Core.CurrentTimestamp - 50 * steps);
    }

    private bool GoToShelter() => GoToBest(static (ai, cell, steps) =>
        ai.Board.IsThreatened(cell) || (ai.Player.MagneticFieldStepProgress > StepsInField && ai.IsInField(cell)) ? 0 : ai.RateShelter(cell) / (steps + 1));

    /// <summary>Rates a cell as a shelter. The more sides are open, the better.</summary>
    internal float RateShelter(int cell) => (2 + CountExits(cell) + Draw()) * (Board.Cells[cell].IsIce || IsInField(cell) ? 0.3f : 1);

    private int CountExits(int cell)
    {
        var exits = 0;
        foreach (var direction in DirectionExtension.FourDirections)
            exits += IsFree(Board.CellAt(cell).Offset(direction)) ? 1 : 0;
        return exits;
    }

    internal bool IsFree(StCellCoord cell) =>
        Core.InBounds(cell) && Board.Cells[Board.IndexOf(cell)] is { Ground: not ECellGridSet.kNone, HasBubble: false };
}
