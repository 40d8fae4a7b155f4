namespace Kiv.Simulation.Bots;

/// <summary>Where a bubble is useful, and whether the player can escape from it.</summary>
public sealed partial class AIView
{
    /// <summary>A rival who can still reach this many cells doesn't count as caught.</summary>
    internal const int EnoughWaysOut = 6;

    /// <summary>How many milliseconds a rival is assumed to need to react to a new bubble.</summary>
    private const int ReactionMs = 250;

    /// <summary>The same for a person in the team, who must be safe.</summary>
    private const int PersonReactionMs = 800;

    /// <summary>
    /// After so many seconds without a bubble, the player also places one near a person who walks and can get away. Otherwise, a person who follows them would
    /// always keep them from it.
    /// </summary>
    private const float SecondsToSpare = 4;

    private const int StepsToEscape = 12;

    /// <summary>From so near, a bubble can trap a rival.</summary>
    private const int StepsToRival = 3;

    /// <summary>For so many seconds, the player avoids cells where they couldn't place a bubble. Otherwise they would walk to and fro between two.</summary>
    private const float SecondsToTryAgain = 4;

    private readonly List<int> _taken = [];
    private readonly HashSet<int> _refused = [];
    private float _refusedUntil;

    /// <summary>Whether boxes shut the player in, or a remote bubble that nobody sets off. Only a bubble on their own cell gets them out.</summary>
    internal bool IsShutIn => CountExits(Here) == 0 && GetFuse(Here) >= (int)(1000 * Core.GetBubbleExplodeTime());

    /// <summary>Finds the cells to which team-mates are on the way. The player leaves the boxes and rivals there to them.</summary>
    internal void FindTakenCells()
    {
        _taken.Clear();
        foreach (var other in Core.AIViews)
        {
            if (other is AIView { IsSetTargetCoord: true } mate && mate != this && mate.Player.Team == Player.Team)
                _taken.Add(Board.IndexOf(mate.TargetCoord));
        }
    }

    internal void Refuse(int cell)
    {
        if (_refused.Add(cell))
            _refusedUntil = Core.CurrentTime + SecondsToTryAgain;
    }

    /// <summary>Whether a bubble could lie there, and no team-mate is on the way to the cell.</summary>
    internal bool CouldPlaceAt(int cell)
    {
        if (Core.CurrentTime > _refusedUntil)
            _refused.Clear();
        return Board.Cells[cell] is { CanPlaceBubble: true, IsIce: false } && !_refused.Contains(cell) && !IsTaken(cell);
    }

    internal bool IsTaken(int cell) => _taken.Contains(cell);

    /// <summary>Counts the boxes beside the cell that no bubble will break yet.</summary>
    internal int CountBoxes(int cell)
    {
        var boxes = 0;
        foreach (var side in DirectionExtension.FourDirections)
        {
            var next = Board.CellAt(cell).Offset(side);
            boxes += Core.InBounds(next) && Board.Cells[Board.IndexOf(next)] is { HasBox: true, WaterComes: AISystem.Never } ? 1 : 0;
        }
        return boxes;
    }

    /// <summary>
    /// Goes to a rival, and then to the cell beside them where a bubble leaves them the fewest ways out. The better the player, the more cells they compare.
    /// </summary>
    internal bool GoForRival(Player rival)
    {
        var isNear = StepsTo(Player.TargetCoord) <= StepsToRival;
        if (isNear && Player.BubbleLeft == 0)
            return false;
        var (best, lowest, looks) = (-1, float.MaxValue, LevelInfo.SearchDepth / 2);
        foreach (var cell in Reach.Found)
        {
            if (StepsTo(Board.CellAt(cell)) is 0 or > StepsToRival || Avoids(cell) || !CouldPlaceAt(cell) || looks-- <= 0)
                continue;
            var rate = Reach.StepsTo(cell) + 3 * CountWaysOut(rival, cell) + Draw();
            if (rate < lowest && IsOkayToPutBubble(cell, out _))
                (best, lowest) = (cell, rate);
        }
        if (best < 0)
            return !isNear && GoTowards(rival.TargetCoord);
        SetTargetCoord(Board.CellAt(best));
        return true;

        int StepsTo(StCellCoord cell) => StCellCoord.CalcBetweenCellCount(cell, rival.TargetCoord);
    }

    /// <summary>Counts the cells to which the rival could still escape if the player placed a bubble on this cell, but only until there are enough.</summary>
    internal int CountWaysOut(Player rival, int cell, int reactionMs = ReactionMs)
    {
        Board.PreviewBubble(Player, Board.CellAt(cell));
        Board.RivalSearch.Run(rival, rival.TargetCoord, 8, 0, blocked: cell);
        var count = 0;
        foreach (var end in Board.RivalSearch.Found)
        {
            if (IsSafeFrom(cell, end, reactionMs) && ++count == EnoughWaysOut)
                break;
        }
        return count;
    }

    /// <summary>Whether the player could get away from a bubble on this cell, and where to. Its water must not reach a team-mate either.</summary>
    internal bool IsOkayToPutBubble(int cell, out int safe)
    {
        safe = -1;
        Board.PreviewBubble(Player, Board.CellAt(cell));
        if (Sight.Friends.Exists(WouldHit))
            return false;
        Board.RivalSearch.Run(Player, Board.CellAt(cell), StepsToEscape, (uint)LevelInfo.WarningTimestampMargin);
        var highest = 0f;
        foreach (var end in Board.RivalSearch.Found)
        {
            if (IsSafeFrom(cell, end, 0) && RateShelter(end) / (Board.RivalSearch.StepsTo(end) + 2) is var rate && rate > highest)
                (safe, highest) = (end, rate);
        }
        return safe >= 0;

        bool WouldHit(Player mate) => mate.State is Player.PlayerNeutralState && (mate.IsAI ? Board.IsInPreview(Board.IndexOf(mate.TargetCoord))
            : WouldReach(mate) && (Core.CurrentTime < LastBubbleTime + SecondsToSpare || mate.Toward == EDirectionType.kNone
                || CountWaysOut(mate, cell, PersonReactionMs) < EnoughWaysOut));

        // A person can't see a computer player's plans, and could run into the water. In a small pocket there is no better place.
        bool WouldReach(Player person)
        {
            Board.RivalSearch.Run(person, person.TargetCoord, maxSteps: Reach.Count < CellSearch.Pocket ? 1 : 2, 0);
            foreach (var next in Board.RivalSearch.Found)
            {
                if (Board.IsInPreview(next))
                    return true;
            }
            return false;
        }
    }

    /// <summary>Returns the milliseconds until a bubble on this cell would burst. Another bubble's water can set it off earlier.</summary>
    internal int GetFuse(int cell)
    {
        var seconds = Board.GetWarningRemainTime(Board.CellAt(cell));
        return (int)(1000 * (seconds >= 0 ? seconds : Core.GetBubbleExplodeTime()));
    }

    /// <summary>Whether whoever was last searched for gets to the end before a bubble on the cell bursts, and stays dry there.</summary>
    private bool IsSafeFrom(int cell, int end, int reactionMs) =>
        (Board.RivalSearch.StepsTo(end) + 0.6f) * Board.RivalSearch.StepMs < GetFuse(cell) - reactionMs && !Board.IsThreatened(end) && !Board.IsInPreview(end);
}
