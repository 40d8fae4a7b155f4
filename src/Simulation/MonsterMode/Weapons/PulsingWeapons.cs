using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>A part of an attack, in seconds from its start.</summary>
public readonly record struct MMWindow(float Start, float End)
{
    public bool Contains(float time) => time >= Start && time < End;
}

/// <summary>The area that an attack hits: a circle or, for a beam, a line along <see cref="Direction"/>.</summary>
public sealed class MMZone(MMWeaponComponent weapon) : MMThing(weapon.Owner.GameLevel, weapon.Position)
{
    public MMWeaponComponent Weapon { get; } = weapon;

    public bool IsBeam => Weapon is MMWBeam;

    /// <summary>The radius of the circle, or half the width of the beam.</summary>
    public float Radius => Weapon.Row.Ranges.Thousandths(0);

    public Vector2 Direction { get; internal set; } = Vector2.UnitY;

    /// <summary>How long the beam is, up to the outer wall; 0 for a circle.</summary>
    public float Length { get; internal set; }

    /// <summary>Whether the view shows the area itself, or the glow that warns of a beam.</summary>
    public bool IsEffectShown { get; internal set; }

    public bool IsStreamShown { get; internal set; }

    public float GetDistanceTo(Vector2 point) => point.DistanceToLine(Position, Direction, Length) - Radius;

    internal override void Update()
    {
        if (Weapon.IsLeftBehind)
            Remove();
    }
}

/// <summary>A weapon that hits everybody in its area again and again for some time.</summary>
/// <param name="judgeIndex">The index of three of the row's times: when the hits start, when they end, and the
/// interval between them.</param>
public abstract class MMWPulsing(MMWeaponsTable.MMWeaponsData row, MMUnit owner, int judgeIndex) : MMWeaponComponent(row, owner)
{
    private readonly MMWindow _effect = GetWindow(row, 0);
    private readonly MMWindow _judging = GetWindow(row, judgeIndex);
    private readonly float _judgeInterval = row.Times[judgeIndex + 2] / 1000f;

    /// <summary>The weapon uses the full strength of its owner, unless the row says otherwise.</summary>
    private protected override float ADMultiplier => Row.ADRatio == 0 ? 1 : base.ADMultiplier;

    private protected virtual float EndTime => Math.Max(_effect.End, _judging.End);

    public override void StartAttack(MMUnit? target, Action? onFinished = null, Action<MMUnit>? onHit = null) => Attack(Pulse(target), onFinished);

    internal override void CancelAttack()
    {
        foreach (var zone in GameLevel.Things.OfType<MMZone>().Where(zone => zone.Weapon == this))
            zone.Remove();
    }

    private protected static MMWindow GetWindow(MMWeaponsTable.MMWeaponsData row, int index) => new(row.Times[index] / 1000f, row.Times[index + 1] / 1000f);

    private protected virtual void Shape(MMZone zone, MMUnit? target)
    {
    }

    private IEnumerable<float> Pulse(MMUnit? target)
    {
        var zone = GameLevel.Add(new MMZone(this));
        if (target != null && (target.Position - Position).Unit() is var direction && direction != Vector2.Zero)
            zone.Direction = direction;
        for (var nextPulse = _judging.Start; zone.Age <= EndTime && !zone.IsGone;)
        {
            (zone.Position, zone.IsEffectShown) = (Position, _effect.Contains(zone.Age));
            Shape(zone, target);
            if (zone.Age >= nextPulse && zone.Age <= _judging.End)
            {
                nextPulse = zone.Age + _judgeInterval;
                foreach (var victim in FindVictims(GameLevel, HitsWith, unit => zone.GetDistanceTo(unit.Position) <= unit.HitBoxRadius))
                    victim.OnTryHit(CreateAttack(EAttackMethod.kSideEffect, victim, GetDamageFor(victim)).RollCritical());
            }
            yield return MMRoutine.NextStep;
        }
        zone.Remove();
    }
}

public sealed class MMWAreaOfEffect(MMWeaponsTable.MMWeaponsData row, MMUnit owner) : MMWPulsing(row, owner, judgeIndex: 2);

/// <summary>A beam that goes through blocks up to the outer wall. It turns slowly to follow its target.</summary>
public sealed class MMWBeam(MMWeaponsTable.MMWeaponsData row, MMUnit owner) : MMWPulsing(row, owner, judgeIndex: 4)
{
    private readonly MMWindow _stream = GetWindow(row, 2);

    private protected override float EndTime => Math.Max(base.EndTime, _stream.End);

    private protected override void Shape(MMZone zone, MMUnit? target)
    {
        if (!zone.IsStreamShown && _stream.Contains(zone.Age))
            GameLevel.PlaySound(Row.SFXs.FirstOrDefault());
        zone.IsStreamShown = _stream.Contains(zone.Age);
        if (target != null && Row.Flags is [true, ..] && zone.Age >= _stream.Start)
        {
            var (wanted, most) = (target.Position - Position, Row.Speeds.Thousandths(0) * MMRun.StepTime);
            var off = float.Ieee754Remainder(VectorUtil.AngleFromUp(wanted) - VectorUtil.AngleFromUp(zone.Direction), 360);
            zone.Direction = zone.Direction.TurnClockwise(Math.Clamp(off, -most, most));
        }
        Owner.Face(zone.Direction);
        zone.Length = GameLevel.Board.Raycast(Position, zone.Direction, float.MaxValue, hitsBlocks: false)?.Distance ?? 0;
    }
}
