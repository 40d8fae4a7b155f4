/*
 * Runs every leap through one shared cycle: the base class's Act winds up, picks Target, passes on
 * the waits that Travel yields, lands and recovers. The subclasses supply only Travel, which moves
 * the monster and sets the flag for being in the air or gone. A state change can cut the routine
 * off at any wait, so ExitState clears those flags as well.
 */
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// The monster jumps or teleports to the hero or to a random cell. It repeats this until it changes to the next state by chance.
/// </summary>
public abstract class MMMStateLeap(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    private readonly bool _isRoaming = !row.Flags[0];
    /// <summary>
    /// Times holds milliseconds in order: wind-up, travel, recovery. A row with fewer than three
    /// fails when the state is built.
    /// </summary>
    private readonly float _preDelay = row.Times[0] / 1000f;
    private readonly float _postDelay = row.Times[2] / 1000f;

    /// <summary>Where the monster will land or appear. It chooses the place before it leaves.</summary>
    public Vector2 Target { get; private set; }

    private protected float Duration { get; } = row.Times[1] / 1000f;

    internal override IEnumerable<float> Act()
    {
        // Each pass is one leap. The loop ends only if a next state exists and the roll succeeds;
        // without a next state the monster keeps leaping.
        do
        {
            Self.LockHitAnimation = true;
            Self.PlayAnimation(Animation(1));
            yield return _preDelay;
            // Read after the wind-up, so a hero who moves during it is still targeted, while one
            // who moves during the travel isn't.
            Target = _isRoaming ? FindRandomTarget() : Player.Position;
            foreach (var wait in Travel())
                yield return wait;
            Arrive();
            Self.SetDefaultAnimation(Animation(0), playsNow: false);
            Self.PlayAnimation(Animation(3));
            yield return _postDelay + NextStep;
            Self.LockHitAnimation = false;
        }
        while (NextState() == null || !Random.Roll(Row.Probabilities.Percent(0)));
        Self.SetState(NextState());
    }

    internal override void ExitState()
    {
        base.ExitState();
        Arrive();
    }

    private protected abstract IEnumerable<float> Travel();

    private void Arrive() => (Self.IsInJump, Self.IsInTeleport, Self.JumpProgress) = (false, false, 0);

    private Vector2 FindRandomTarget()
    {
        // Ranges of 2000 and 4000 allow cells 2 to 4 away; with fewer than two entries it is 3 to
        // 5.
        var (least, most) = Row.Ranges.Length >= 2 ? (Row.Ranges.Thousandths(0), Row.Ranges.Thousandths(1)) : (3, 5);
        List<Vector2> candidates =
        [
            .. from cell in GameLevel.Board.Cells
               let distance = Vector2.Distance(cell.Center, Self.Position)
               where GameLevel.Board.IsPassable(cell, Self.Passage) && distance >= least && distance <= most && cell != new StMMCellCord(Self.Position)
               select cell.Center,
        ];
        // With no cell in range, the monster leaps on the spot.
        return candidates.Count > 0 ? Random.Pick(candidates) : Self.Position;
    }
}

public sealed class MMMStateJump(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMStateLeap(self, row)
{
    private protected override IEnumerable<float> Travel()
    {
        var (from, steps) = (Self.Position, MMRun.ToSteps(Duration));
        Self.SetDefaultAnimation(Animation(2));
        Self.Face(Target - from);
        Self.IsInJump = true;
        // Counting from 1 makes the last progress exactly 1, so the jump ends on Target: 4 steps
        // give 0.25, 0.5, 0.75 and 1.
        for (var step = 1; step <= steps; step++)
        {
            Self.JumpProgress = (float)step / steps;
            Self.Position = Vector2.Lerp(from, Target, Self.JumpProgress);
            yield return NextStep;
        }
        GameLevel.PlaySound(Self.IsBoss ? "cast-quake" : "bounce");
        GameLevel.Report(new MMEffect("landing", Self.Position, Self.HitBoxRadius));
    }
}

public sealed class MMMStateTeleport(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMStateLeap(self, row)
{
    private protected override IEnumerable<float> Travel()
    {
        Self.SetDefaultAnimation(Animation(2), playsNow: false);
        Self.IsInTeleport = true;
        ShowPuff();
        yield return Duration;
        Self.PlaceAt(Target);
        yield return NextStep;
        // ShowPuff uses the current position, so this one marks the arrival and the earlier one
        // the departure.
        ShowPuff();
    }

    private void ShowPuff()
    {
        GameLevel.PlaySound("warp_start");
        GameLevel.Report(new MMEffect("teleport", Self.Position, Self.HitBoxRadius));
    }
}
