using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>The monster stands still and attacks, with pauses. After a number of attacks it changes to the next state.</summary>
public sealed class MMMStateAttack(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    private readonly MMWeaponComponent _weapon = self.GetWeapon(row.WeaponIDs[0]);
    private readonly float _cooltime = row.Cooltimes[0] / 1000f;
    private float _lastTimeAttackEnded = float.MinValue;

    internal override IEnumerable<float> Act()
    {
        for (var count = 0; ;)
        {
            if (!_weapon.IsAttacking && count >= Row.Counts.FirstOrDefault() && NextState() is { } next)
                Self.SetState(next);
            else if (!_weapon.IsAttacking && GameLevel.Time - _lastTimeAttackEnded >= _cooltime)
            {
                Self.Face(Self.DirectionTo(Player));
                _weapon.StartAttack(Player, () => _lastTimeAttackEnded = GameLevel.Time);
                count++;
            }
            yield return NextStep;
        }
    }
}

/// <summary>
/// The monster aims at the hero and shows where it will shoot. Then it holds still for a moment, so that the hero can step aside.
/// </summary>
public sealed class MMMStateAim(MMMonster self, MMMonsterStatesTable.MMMonsterStatesData row) : MMMonsterState(self, row)
{
    private readonly MMWBulletGun? _gun = row.WeaponIDs is [var id, ..] ? self.GetWeapon(id) as MMWBulletGun : null;
    private bool _isAimed;

    internal override IEnumerable<float> Act()
    {
        _isAimed = false;
        var duration = Row.Times.Thousandths(0);
        for (var steps = MMRun.ToSteps(duration); steps > 0; steps--)
        {
            _gun?.Aim(Player.Position, duration);
            Self.Face(Self.DirectionTo(Player));
            yield return NextStep;
        }
        yield return Row.Times.Thousandths(1);
        _isAimed = true;
        Self.SetState(NextState());
    }

    internal override void ExitState()
    {
        if (!_isAimed)
            _gun?.EndAim();
    }
}
