using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>The monster winds up, rushes at the hero or in any direction, and recovers.</summary>
public sealed class MMMStateDash(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row, bool isRoaming) : MMMonsterState(self, row)
{
    private readonly float _preDelay = row.Times[0] / 1000f;
    private readonly float _afterDelay = row.Times[1] / 1000f;

    public float DashSpeed { get; } = row.Speeds[0] / 1000f;

    public float DashRange { get; } = row.Ranges[0] / 1000f;

    /// <summary>The way of the rush, in which the monster already looks while it winds up. Zero after the rush.</summary>
    public Vector2 DashVector { get; private set; }

    public float StartDashTime { get; private set; }

    public bool IsWindingUp => DashVector != Vector2.Zero && GameLevel.Time < StartDashTime;

    internal override IEnumerable<float> Act()
    {
        Self.LockHitAnimation = !isRoaming;
        // The default animation comes back after a hit.
        Self.SetDefaultAnimation(Animation(1));
        DashVector = isRoaming ? MMMath.FromAngle(Random.Next(361)) : Self.DirectionTo(Player);
        StartDashTime = GameLevel.Time + _preDelay;
        Self.Face(DashVector);
        yield return _preDelay;
        GameLevel.PlaySound(Self.IsBoss ? "cast-rush" : null);
        Self.SetDefaultAnimation(Animation(0));
        for (var steps = MMRun.ToSteps(DashSpeed > 0 ? DashRange / DashSpeed : 0); steps > 0; steps--)
        {
            Self.AddVelocityThisFrame(DashVector * DashSpeed);
            yield return NextStep;
        }
        DashVector = Vector2.Zero;
        Self.SetDefaultAnimation(EMMAnimation.kStand, playsNow: false);
        Self.PlayAnimation(Animation(2));
        yield return _afterDelay;
        Self.SetState(NextState());
    }

    internal override void ExitState()
    {
        base.ExitState();
        DashVector = Vector2.Zero;
    }
}
