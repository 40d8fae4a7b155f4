using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>A monster's walk to a point. It ends early if something is in the way for too long.</summary>
internal readonly struct MMWalk(MMMonster walker, Vector2 goal, float speed)
{
    private const float Proximity = 0.3f;
    private const float LongestWay = 3;

    private readonly float _giveUpTime = walker.GameLevel.Time + LongestWay / speed;

    // A big monster can't reach the centre of a cell next to a wall, so near is enough.
    public bool IsOver => Vector2.Distance(walker.Position, goal) <= Proximity + Math.Max(0, walker.ColliderRadius - 0.5f) * 1.5f
        || walker.GameLevel.Time > _giveUpTime;

    public void Step(float speed) => walker.AddVelocityThisFrame((goal - walker.Position).Unit() * speed);
}

/// <summary>The monster takes the shortest way to the hero, and looks for a new one every few cells.</summary>
public sealed class MMMStateApproach(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    private const int PlannedCells = 3;
    private const int StepsToWait = 60;

    private readonly float _speed = row.Speeds[0] / 1000f;

    internal override IEnumerable<float> Act()
    {
        var lastTry = GameLevel.Time;
        foreach (var wait in GotoPlayerRoutine())
        {
            yield return wait;
            if (Self.DistanceTo(Player) <= Row.Ranges.Thousandths(0, 0.2f) && NextState() is { } next)
            {
                Self.SetState(next);
                yield break;
            }
            if (TryLeave(ref lastTry, Row.Cooltimes.Thousandths(0), Row.Probabilities.FirstOrDefault(), nextIndex: 1))
                yield break;
        }
    }

    private IEnumerable<float> GotoPlayerRoutine()
    {
        while (true)
        {
            var path = FindPath();
            for (var i = 0; i < (path.Count < 2 ? StepsToWait : 1); i++)
                yield return NextStep;
            foreach (var cell in path.Take(path.Count < 2 ? 0 : PlannedCells))
                for (var walk = new MMWalk(Self, GetGoalIn(cell), _speed); !walk.IsOver;)
                {
                    walk.Step(Self.FilterMoveSpeed(_speed));
                    yield return NextStep;
                }
        }
    }

    // In the hero's cell, the monster goes to the hero and not to the centre. Otherwise it couldn't reach a hero who stands in a corner.
    private Vector2 GetGoalIn(StMMCellCord cell) => cell == new StMMCellCord(Player.Position) ? Player.Position : cell.Center;

    /// <summary>
    /// Returns the path to the hero. If there is none, the monster goes straight towards the hero until an obstacle comes.
    /// </summary>
    private List<StMMCellCord> FindPath()
    {
        var board = GameLevel.Board;
        var from = new StMMCellCord(Self.Position);
        var to = new StMMCellCord(Player.Position);
        return board.GetShortestPath(from, to, Self.Passage) is [_, ..] path ? path
            : [.. board.GetShortestPath(from, to, EMMPassage.All).TakeWhile(cell => board.IsPassable(cell, Self.Passage))];
    }
}

/// <summary>The monster wanders from cell to cell without turning back. Now and then it stops to use its weapon.</summary>
public sealed class MMMStateRoam(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    private readonly float _speed = row.Speeds[0] / 1000f;
    private readonly MMWeaponComponent? _weapon = row.WeaponIDs is [var id, ..] ? self.GetWeapon(id) : null;
    private float _lastTimeTriedAttack;

    internal override IEnumerable<float> Act()
    {
        var lastTry = _lastTimeTriedAttack = GameLevel.Time;
        List<StMMCellCord> targets = [];
        MMWalk? walk = null;
        while (true)
        {
            if (!UseWeapon())
            {
                if (TryLeave(ref lastTry, Row.Cooltimes.Thousandths(1, 2), 10 * Row.Probabilities.Percent(1)))
                    yield break;
                if (walk is not { IsOver: false })
                    walk = ChooseWalk(targets);
                walk?.Step(_speed);
            }
            yield return NextStep;
        }
    }

    /// <returns>Whether the monster is busy using its weapon.</returns>
    private bool UseWeapon()
    {
        if (_weapon == null || _weapon.IsAttacking || GameLevel.Time - _lastTimeTriedAttack < Row.Cooltimes.Thousandths(0, 2))
            return _weapon?.IsAttacking ?? false;
        _lastTimeTriedAttack = GameLevel.Time;
        if (!Random.Roll(Row.Probabilities.Percent(0)))
            return false;
        Self.Face(Self.DirectionTo(Player));
        _weapon.StartAttack(Player, () => _lastTimeTriedAttack = GameLevel.Time);
        return true;
    }

    /// <param name="targets">The last three cells to which the monster went, the newest first.</param>
    private MMWalk? ChooseWalk(List<StMMCellCord> targets)
    {
        var candidates = GameLevel.Board.GetNeighbours(new(Self.Position), Self.Passage).ToList();
        foreach (var earlier in targets)
            if (candidates.Count > 1)
                candidates.Remove(earlier);
        if (candidates.Count == 0)
            return null;
        MMRun.Replace(targets, [Random.Pick(candidates), .. targets.Take(2)]);
        return new(Self, targets[0].Center, _speed);
    }
}

/// <summary>The monster goes straight on, and bounces off everything in its way.</summary>
public sealed class MMMStateStraight(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    private readonly float _speed = row.Speeds[0] / 1000f;

    private Vector2 _direction = row.Flags is [true, ..] ? self.Angle : MMMath.FromAngle(45 + 90 * self.GameLevel.Random.Next(4));

    internal override IEnumerable<float> Act()
    {
        for (var lastTry = GameLevel.Time; !TryLeave(ref lastTry, Row.Cooltimes.Thousandths(0, 2), 10 * Row.Probabilities.Percent(0));)
        {
            Self.AddVelocityThisFrame(_direction * _speed);
            yield return NextStep;
        }
    }

    internal override void OnCollision(Vector2 normal)
    {
        if (Vector2.Dot(_direction, normal) < 0)
            _direction = Vector2.Reflect(_direction, normal).Unit();
    }
}
