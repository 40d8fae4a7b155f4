using static Kiv.Simulation.Bots.AIView.EAILevelInfoActionType;

namespace Kiv.Simulation.Bots;

/// <summary>
/// One computer player. A behaviour tree decides what they do; its steps share the orders and searches of this class. They act on their player directly, as a
/// user's buttons would, and use only what a user could see.
/// </summary>
public sealed partial class AIView : IAIView, IDisposable
{
    /// <summary>A player who lies in wait strikes when a rival comes this near.</summary>
    private const float AmbushRange = 2.5f;

    private readonly SimRandom _random;
    private float _nextLook;
    private float _nextDrift;
    private bool _seesDanger;

    /// <param name="type">The row of the AI types: what the player likes to do.</param>
    /// <param name="time">The row of the AI times: the player's level in each tenth of the match; 0 for the
    /// same level all the time.</param>
    /// <param name="level">The row of the AI levels: how well the player plays.</param>
    public AIView(GameCore core, Player player, int type, int time, int level)
    {
        Core = core;
        Player = player;
        Board = (AISystem)core.AICommonDataProvider!;
        Sight = new(player, Board);
        Walker = new(player, Board);
        _random = core.Environment.Random;
        BTView = new(core.Type);
        player.SetAIPattern(isAI: true, (uint)type, (uint)time, (uint)level);
        SetAiLevel(level);
        SetAiType(core.Type switch { EGameModeType.kZombie => TagType, EGameModeType.kSurvival => SurvivalType, _ => type });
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
            Forget();
            // Forget stops only players with a path or a target, but not one who pushes something.
            Walker.Stop();
        }
    } = true;

    /// <summary>While this is false, the player places no bubbles.</summary>
    public bool IsAllowedToPutBubble { get; set; } = true;

    /// <summary>Places a bubble on the player's cell. Callers can replace it, for example with a function that presses a key.</summary>
    public Func<Player, bool> PutBubble { get; set; } = PlayerHelper.TryPutBubble;

    internal BT_AIView BTView { get; }

    internal AISystem Board { get; }

    internal BotSight Sight { get; }

    internal BotWalker Walker { get; }

    public void Dispose() => Core.RemoveAIView(this);

    public void UpdateInSystem()
    {
        if (!IsActive || Player.State is not { CanProcessMove: true })
        {
            Forget();
            return;
        }
        // The trapped only keep away from rivals. Once a second, they choose anew where to.
        if (Player.IsInBalloonState)
        {
            StopForceMove();
            DivesUntil = 0;
            if (Core.CurrentTime >= _nextDrift)
            {
                _nextDrift = Core.CurrentTime + 1;
                ResetTargetCoord();
            }
        }
        if (Core.CurrentTime >= _nextLook || Sight.HasLostSomebody)
            Look();
        BTView.UpdateBT(new(this));
    }

    public override string ToString() => $"[AIView({Player.UID}): Level={AILevel}, Pattern={Pattern}, "
        + $"Target={(IsSetTargetCoord ? TargetCoord : null)}, Forced={(IsForcedToMove ? ForceMoveHint : null)}, Path={Walker}]";

    internal bool Chance(int perMille) => _random.Next(1000) < perMille;

    internal int Draw(int count) => _random.Next(count);

    internal float Draw() => _random.NextFloat();

    /// <summary>Looks round, a few times a second. Weak players look seldom, and overlook some of the water that is about to come.</summary>
    private void Look()
    {
        _nextLook = Core.CurrentTime + LevelInfo.CheckInterval.MsToSec() * (0.7f + 0.6f * Draw());
        SetAiLevelByTime();
        Sight.Look();
        // Where nobody comes back, everybody is careful. In benchmarks, an AIView can also play for a person, who always is.
        Walker.IsCareless = Player.IsAI && Core.CurrentGameMode.CanReviveAfterDeath() && CanActType(kDontCheckDangerArea);
        _seesDanger = !Walker.IsCareless && Chance(LevelInfo[kCheckDangerArea] / (Sight.IsInFog ? 2 : 1));
        // A runner in tag turns when a hunter would be there first.
        if (Core.Type == EGameModeType.kZombie && !Player.HasZombiePolymorphBuff && Sight.Rivals.Exists(rival => StepsToTarget(rival) < StepsToTarget(Player)))
            ResetTargetCoord();
        IsNeedRefreshFoundPath |= !Walker.IsPathOpen((uint)LevelInfo.WarningTimestampMargin) || Avoids(Board.IndexOf(TargetCoord));

        int StepsToTarget(Player player) => StCellCoord.CalcBetweenCellCount(player.TargetCoord, TargetCoord);
    }

    internal bool KeepsResting() => Walker.IsResting && !Board.IsThreatened(Here)
        && !(Player.IsUnseen && Sight.Rivals.Exists(rival => Sight.DistanceTo(rival) < AmbushRange));

    private void Forget()
    {
        if (Walker.Destination != null || IsSetTargetCoord)
            Walker.Stop();
        ResetTaretCoordAndForceMove();
        _nextLook = 0;
        ForgetCast();
    }
}
