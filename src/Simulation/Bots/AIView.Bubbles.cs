namespace Kiv.Simulation.Bots;

/// <summary>Decides where a bubble is useful, and whether the player can escape from it.</summary>
public sealed partial class AIView
{
    /// <summary>How many milliseconds a rival is assumed to need to react to a new bubble.</summary>
    private const int ReactionMs = 250;

    /// <summary>The same for a person in the team, who must be safe.</summary>
    private const int PersonReactionMs = 800;

    /// <summary>A person who stays this near for so many seconds follows the player.</summary>
    private const float FollowRange = 4, SecondsToFollow = 5;

    /// <summary>A rival who can still reach this many cells doesn't count as caught.</summary>
    private const int EnoughWaysOut = 6;

    /// <summary>A rival with fewer ways out than this is as good as caught. Only then is a bubble worth boxes that should last.</summary>
    private const int FewWaysOut = 3;

    private const int StepsToEscape = 12;

    /// <summary>A bubble this near to a rival counts as an attack.</summary>
    private const float AttackRange = 3;

    /// <summary>
    /// How many steps water keeps away from people in the team, for one person, for two, and for more. They can't see a computer player's plans,
    /// so they would often run into it. If water kept far away from several people, hardly any place would be left for bubbles.
    /// </summary>
    private static readonly int[] StepsFromPeople = [3, 1, 0];

    /// <summary>
    /// A person who can reach no more cells than this is in a closed pocket. There, water only keeps off the cell where they stand. Otherwise a mate
    /// would find no place for a bubble, and never open the pocket.
    /// </summary>
    private const int PocketCells = 8;

    /// <summary>For so many seconds after the start, only one of the team-mates who are this near to each other places bubbles.</summary>
    private const float SecondsOfCrowd = 5, CrowdRange = 4;

    private readonly List<int> _taken = [];

    /// <summary>When no person of the team was near for the last time.</summary>
    private float _lastAlone;

    private bool CouldPlaceAt(int cell) =>
        _board.Cells[cell] is { CanPlaceBubble: true, IsIce: false } && !_uselessPlaces.Contains(cell) && !_taken.Contains(cell);

    /// <summary>
    /// Finds the cells to which team-mates are on the way. The player leaves the items and boxes there to them. Otherwise the whole team would
    /// stand on one cell, and nobody would place a bubble there, so as not to hit the others. In tag, everybody runs for themselves.
    /// </summary>
    private void FindTakenCells()
    {
        _taken.Clear();
        if (Core.Type == EGameModeType.kZombie)
            return;
        foreach (var other in Core.AIViews)
        {
            if (other is AIView { _walker.Destination: { } cell } view && view != this && view.Player.Team == Player.Team)
                _taken.Add(cell);
        }
    }

    /// <summary>Whether a bubble there would break boxes that should last longer.</summary>
    private bool WastesBoxes(int cell) => !_board.HasBoxesToSpare && CountBoxes(cell) > 0;

    private int CountBoxes(int cell)
    {
        var boxes = 0;
        var start = _board.CellAt(cell);
        foreach (var direction in DirectionExtension.FourDirections)
        {
            var next = start;
            for (var range = 1; range <= Player.Power; range++)
            {
                next = next.Offset(direction);
                if (!Core.InBounds(next))
                    break;
                ref readonly var state = ref _board.Cells[_board.IndexOf(next)];
                if (state.HasBox)
                    boxes += state.WaterComes == AISystem.Never ? 1 : 0;
                if (state.HasBox || state.Ground == ECellGridSet.kNone)
                    break;
            }
        }
        return boxes;
    }

    /// <summary>Places a bubble here if the player can get away from it. A desperate player places it anyway.</summary>
    private bool TryPlace(bool isDesperate = false)
    {
        if (!IsAllowedToPutBubble || (!isDesperate && (IsCrowdedAtStart(Here) || !CanPlaceAndEscape())) || !PutBubble(Player))
            return false;
        _walker.Coast();
        _goal = EGoal.None;
        if (_sight.IsRivalWithin(AttackRange))
            _lastAttack = Core.CurrentTime;
        _lastPlace = Player.TargetCoord;
        _hasPlaced = true;
        // The bubble appears on the board only in the next tick, so wait for that.
        _nextLook = Core.CurrentTime + 2 * Core.Environment.FrameDelta;
        return true;
    }

    /// <summary>
    /// At the start, boxes leave team-mates hardly any room. If two of them placed bubbles at the same time, they would trap each other, so the
    /// second one waits.
    /// </summary>
    private bool IsCrowdedAtStart(int cell) => Core.PlayTime < SecondsOfCrowd
        && _sight.Friends.Exists(friend => friend.IsAI && (friend.UsedBubbleCount > 0 || friend.UID < Player.UID)
            && Vector2.Distance(friend.Position, _board.CellAt(cell).Center) <= CrowdRange);

    /// <summary>Whether the player could place a bubble there. Otherwise they would walk to the box in vain, and look as if they had no plan.</summary>
    private bool CouldDigAt(int cell) => !IsCrowdedAtStart(cell) && IsSafePlace(cell, _level.WarningTimestampMargin);

    private bool CanPlaceAndEscape()
    {
        // A player who stands still on ice can't get away in time.
        if (_board.Cells[Here].IsIce && !Player.InTheAir && Player.Acceleration.Length() < 0.7f * CellSteering.SlideShare)
            return false;
        if (!Player.CanPutBubble || !_board.Cells[Here].CanPlaceBubble || Core.CanPlaceBubbleAt(Player.TargetCoord) != PlayerResultType.kSuccess)
            return false;
        // A careless player drops the safety margin, but still needs a way out.
        return IsSafePlace(Here, Chance(_level.DontCheckDangerArea) ? 0 : _level.WarningTimestampMargin);
    }

    /// <summary>Whether a bubble on this cell would leave the player a way out, and reach no person of the team.</summary>
    private bool IsSafePlace(int cell, int margin)
    {
        _board.PreviewBubble(Player, _board.CellAt(cell));
        if (WouldReachPerson(cell) || WouldReachReturningBeginner() || WouldFloodDryGround(cell))
            return false;
        _board.RivalSearch.Run(Player, _board.CellAt(cell), StepsToEscape, (uint)margin);
        return CountWaysOut(_board.RivalSearch, GetFuse(cell), 1) > 0;
    }

    /// <summary>
    /// Whether the bubble that was just previewed on this cell would reach a person of the team, or a cell to which they can go in a few steps. If a person
    /// follows the player, the water may reach them while they walk and can easily get away. Otherwise the player would place hardly any bubbles.
    /// </summary>
    private bool WouldReachPerson(int bubble)
    {
        var people = Core.Players.Count(other => !other.IsAI && other.OriginTeamId == Player.OriginTeamId);
        // Those who hunt the king together are rivals again as soon as the king is popped.
        var steps = Core.Type == EGameModeType.kJuggernaut ? 0 : StepsFromPeople[Math.Clamp(people, 1, StepsFromPeople.Length) - 1];
        var isFollowed = Core.CurrentTime > _lastAlone + SecondsToFollow;
        foreach (var friend in _sight.Friends)
        {
            if (friend.IsAI || friend.State is not Player.PlayerNeutralState
                || (isFollowed && friend.Toward != EDirectionType.kNone && CountWaysOut(friend, bubble, PersonReactionMs) >= EnoughWaysOut))
                continue;
            _board.RivalSearch.Run(friend, friend.TargetCoord, PocketCells, 0);
            _board.RivalSearch.Run(friend, friend.TargetCoord, _board.RivalSearch.Count <= PocketCells ? 0 : steps, 0);
            foreach (var cell in _board.RivalSearch.Found)
            {
                if (_board.IsInPreview(cell))
                    return true;
            }
        }
        return false;
    }

    /// <summary>
    /// Whether the bubble that was just previewed would reach a beginner among the rivals who waits to come back, or who has just come back. Bubbles
    /// could close the place, and trap the beginner again as soon as they can be hit.
    /// </summary>
    private bool WouldReachReturningBeginner() => BeginnerUID is { } uid && Core.GetPlayerByUID(uid) is { } beginner && _sight.IsRival(beginner)
        && (beginner.IsSpawnBarrierActive || (beginner.State is Player.PlayerDeadState && Core.CurrentGameMode.CanReviveAfterDeath()))
        && _board.IsInPreview(_board.IndexOf(beginner.TargetCoord));

    /// <summary>Whether the bubble would hit a computer player of the team. That is acceptable if it also catches a rival.</summary>
    private bool WouldHitFriend()
    {
        var range = _level.CheckAllyBeforeInstall * 0.001f;
        if (_sight.IsRivalWithin(range) || !_sight.Friends.Exists(IsNear))
            return false;
        _board.PreviewBubble(Player, Player.TargetCoord);
        return _sight.Friends.Exists(friend => IsNear(friend) && _board.IsInPreview(_board.IndexOf(friend.TargetCoord)));

        bool IsNear(Player friend) => friend.IsAI && _sight.DistanceTo(friend) <= range;
    }

    /// <summary>Returns the milliseconds until a bubble on this cell would burst. Another bubble's water can set it off earlier.</summary>
    private int GetFuse(int cell)
    {
        var seconds = _board.GetWarningRemainTime(_board.CellAt(cell));
        return (int)(1000 * (seconds >= 0 ? seconds : Core.GetBubbleExplodeTime()));
    }

    private int CountWaysOut(CellSearch search, int fuse, int enough)
    {
        var count = 0;
        foreach (var cell in search.Found)
        {
            if ((search.StepsTo(cell) + 0.6f) * search.StepMs >= fuse)
                break;
            if (!_board.IsThreatened(cell) && !_board.IsInPreview(cell) && ++count >= enough)
                break;
        }
        return count;
    }

    /// <summary>Places a bubble if that leaves a rival near by hardly any way out.</summary>
    private bool TryTrap()
    {
        if (!Player.CanPutBubble)
            return false;
        var rival = _sight.FindRival(rival => rival.State is Player.PlayerNeutralState);
        if (rival == null || _sight.DistanceTo(rival) > 2 + Player.Power || !CanPlaceAndEscape())
            return false;
        var ways = CountWaysOut(rival, Here);
        var isHit = _board.IsInPreview(_board.IndexOf(rival.TargetCoord));
        if (ways >= (isHit ? FewWaysOut : 1) && WastesBoxes(Here))
            return false;
        var chance = (ways, isHit) switch
        {
            (0, _) => 1000,
            (< FewWaysOut, _) => 700,
            (< EnoughWaysOut, _) => 450,
            (_, true) => 300,
            _ => 120,
        };
        return Chance(chance * _level.InstallBalloon / 1000) && TryPlace();
    }

    /// <summary>Counts the cells to which the rival, or a friend, could still escape if the player placed a bubble on this cell.</summary>
    private int CountWaysOut(Player rival, int cell, int reactionMs = ReactionMs)
    {
        _board.PreviewBubble(Player, _board.CellAt(cell));
        _board.RivalSearch.Run(rival, rival.TargetCoord, 8, 0, blocked: _board.CellAt(cell));
        return CountWaysOut(_board.RivalSearch, GetFuse(cell) - reactionMs, EnoughWaysOut);
    }
}
