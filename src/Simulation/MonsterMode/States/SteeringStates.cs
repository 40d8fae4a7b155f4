/*
 * Holds short states that don't walk: they choose a successor by weight, ease the visual scale, or
 * end the monster by replacing or killing it. Each runs once from top to bottom.
 */
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>Changes to another state at random, by the weights of the row.</summary>
public sealed class MMMStateSwitch(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    /// <summary>
    /// Left empty so that the previous animation goes on, since Act normally changes the state at
    /// once.
    /// </summary>
    internal override void EnterState()
    {
    }

    internal override IEnumerable<float> Act()
    {
        if (Row.NextStates.Length == 0)
            yield break;
        // Surplus weights are cut off, so the draw can't land on a state that isn't there. Weights
        // 30 and 70 give a draw from 0 to 99.
        int[] weights = [.. Row.Probabilities.Take(Row.NextStates.Length)];
        var drawn = Random.Next(weights.Sum());
        Self.SetState(NextState(Math.Max(0, WeightedDraw.IndexOf(weights, drawn))));
    }
}

/// <summary>The monster grows or shrinks. This only changes how it looks.</summary>
public sealed class MMMStateAlterScale(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    internal override IEnumerable<float> Act()
    {
        var (from, steps) = (Self.VisualScale, MMRun.ToSteps(Row.Cooltimes.Thousandths(0)));
        for (var step = 1f; step <= steps; step++)
        {
            // A float step avoids integer division: step 15 of 60 is 0.25. The last step is 1,
            // which lands on the full target scale.
            Self.VisualScale = float.Lerp(from, Row.Effects.Thousandths(0, 1), JOVEasing.Filter01(EJOVEasingType.kQuadraticOut, step / steps));
            yield return NextStep;
        }
        Self.SetState(NextState());
    }
}

public sealed class MMMStateTransform(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    private readonly int _targetID = row.MonsterIDs[0];

    internal override IEnumerable<float> Act()
    {
        yield return Row.Times.Thousandths(0);
        Self.Transform(_targetID);
    }
}

public sealed class MMMStateKillSelf(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    private readonly float _preDelay = row.Times[0] / 1000f;

    internal override IEnumerable<float> Act()
    {
        yield return _preDelay;
        // No SetState is needed, because dying already leaves this state.
        Self.Die();
    }
}
