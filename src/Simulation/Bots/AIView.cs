namespace Kiv.Simulation.Bots;

/// <summary>
/// One computer player. Now and then they look at the board and decide where to go and what to do there; in between they walk. They act on
/// their player directly, as a user's buttons would, and use only what a user could see.
/// </summary>
public sealed partial class AIView : IAIView, IDisposable
{
    // The chance, in thousandths, that a player steps the wrong way after their controls have been reversed. The chance halves with each
    // wrong step, as the player gets used to it.
    private const int WrongWayChance = 600;
    private const float WrongWaySeconds = 0.3f;

    /// <summary>A player who lies in wait strikes when a rival comes this near.</summary>
    private const float AmbushRange = 2.5f;

    /// <summary>How often, in thousandths, even the weakest mates of a person who plays notice water that is about to come.</summary>
    private const int MateCaution = 640;

    /// <inheritdoc cref="SecondsToRead"/>
    private const float RoomToRead = 8;

    private readonly AISystem _board;
    private readonly SimRandom _random;
    private readonly BotSight _sight;
    private readonly BotWalker _walker;
    private readonly Predicate<int> _goesRound;
    private float _nextLook;
    private int _wrongWayChance;

    /// <param name="type">The row of the AI types: what the player likes to do.</param>
    /// <param name="time">The row of the AI times: the player's level in each tenth of the match; 0 for the
    /// same level all the time.</param>
    /// <param name="level">The row of the AI levels: how well the player plays.</param>
    public AIView(GameCore core, Player player, int type, int time, int level)
    {
        Core = core;
        Player = player;
        _board = (AISystem)core.AICommonDataProvider!;
        _random = core.Environment.Random;
        _sight = new(player, _board);
        _walker = new(player, _board);
        _goesRound = GoesRound;
        player.SetAIPattern(isAI: true, (uint)type, (uint)time, (uint)level);
        SetAiLevel(level);
        SetAiType(type);
        SetAiTime(time);
        core.AddAIView(this);
    }

    public GameCore Core { get; }

    public Player Player { get; }

    /// <summary>While this is false, the player stands still.</summary>
    public bool IsActive
    {
        get;
        set
        {
            field = value;
            if (value)
                return;
            _walker.Stop();
            Forget();
        }
    } = true;

    /// <summary>While this is false, the player places no bubbles.</summary>
    public bool IsAllowedToPutBubble { get; set; } = true;

    /// <inheritdoc cref="AIPattern.Beginner"/>
    public uint? BeginnerUID { get; init; }

    /// <summary>
    /// For so many seconds after the start, the player leaves rivals alone who are people and near. They may still be reading what the match is about, and
    /// on some boards nothing lies between the teams.
    /// </summary>
    public float SecondsToRead { get; init; }

    /// <summary>The rivals whom this player leaves alone. Only the team lesson sets it.</summary>
    public Predicate<Player>? LeavesAlone { get; init; }

    /// <summary>Places a bubble on the player's cell. Callers can replace it, for example with a function that presses a key.</summary>
    public Func<Player, bool> PutBubble { get; set; } = PlayerHelper.TryPutBubble;

    private int Here => _board.IndexOf(Player.TargetCoord);

    public void Dispose() => Core.RemoveAIView(this);

    public void UpdateInSystem()
    {
        if (!IsActive || Player.State is not { CanProcessMove: true })
        {
            Forget();
            return;
        }
        if (!Player.CanHandleControl)
        {
            ActWhileHeld();
            return;
        }
        if (KeepsCasting() || _walker.KeepsPushing() || KeepsResting())
            return;
        if (Core.CurrentTime >= _nextLook)
            Look();
        switch (_walker.Walk())
        {
            case BotWalker.EStep.Arrived:
                Arrive();
                break;
            case BotWalker.EStep.Blocked:
                _nextLook = Core.CurrentTime;
                break;
        }
    }

    public override string ToString() => $"[AIView({Player.UID}): Level={_levelID}, Goal={_goal}, Path={_walker}]";

    private bool Chance(int perMille) => _random.Next(1000) < perMille;

    /// <summary>Makes one decision. The goals are checked in order of importance.</summary>
    private void Look()
    {
        _nextLook = Core.CurrentTime + _level.CheckInterval.MsToSec() * (0.7f + 0.6f * _random.NextFloat());
        UpdateLevel();
        _sight.Look();
        if (!_sight.Friends.Exists(friend => !friend.IsAI && _sight.DistanceTo(friend) <= FollowRange))
            _lastAlone = Core.CurrentTime;
        FindTakenCells();
        if (Core.CurrentTime > _uselessUntil)
            _uselessPlaces.Clear();
        if (Core.Type == EGameModeType.kSurvival && PlaysAlone)
            SpareInSurvival();
        else
        {
            PressBeginner();
            PlayForCrown();
            LeavePopsToBeginner();
            KeepLeadSmall();
            LetTeamsLast();
            LetRunnersLast();
            if (Core.PlayTime < SecondsToRead)
                _sight.Spare(rival => !rival.IsAI && _sight.DistanceTo(rival) <= RoomToRead);
            if (LeavesAlone != null)
                _sight.Spare(LeavesAlone);
        }
        var spared = _sight.FindSpared();
        // In a quiet match, the computer players run into water more easily, so that something happens. But against a person who
        // does nothing, they would then often lose. In benchmarks, an AIView can also play for a person, who isn't careless.
        _walker.IsCareless = !AreRivalsIdle() && Player.IsAI && _board.IsQuiet && !Chance(_level.CheckDangerArea / 2);
        _board.Search.Run(Player, Player.TargetCoord, int.MaxValue, IsDiving ? 0 : (uint)_level.WarningTimestampMargin,
            blocked: spared?.TargetCoord, distance: 2, goesRound: _goesRound, _walker.IsCareless);
        var caution = _sight.Friends.Exists(friend => !friend.IsAI && Plays(friend)) ? Math.Max(_level.CheckDangerArea, MateCaution) : _level.CheckDangerArea;
        _seesDanger = Chance(_sight.IsInFog ? caution / 2 : caution);
        var hasPlaced = _hasPlaced;
        _hasPlaced = false;
        if (!Player.HasReverseController)
            _wrongWayChance = WrongWayChance;
        if (Player.HasReverseController && Chance(_wrongWayChance))
        {
            _wrongWayChance /= 2;
            _walker.Push(Player.Facing.Opposite(), WrongWaySeconds);
        }
        else if (Player.IsInBalloonState)
            Drift();
        else if (hasPlaced && TryThrow())
            return;
        else if (!Chase() && !LeaveField() && !GoToExit() && !RunFromHunter() && !KeepsTouching() && !StepAside(spared)
            && !Act() && !IsOnItsWay() && !ChooseGoal())
            Flee();
    }

    private bool KeepsResting() => _walker.IsResting && !_board.IsThreatened(Here)
        && !(Player.IsUnseen && _sight.Rivals.Exists(rival => _sight.DistanceTo(rival) < AmbushRange));

    private void Forget()
    {
        _walker.DropPath();
        _goal = EGoal.None;
        _nextLook = 0;
        ForgetCast();
    }
}
