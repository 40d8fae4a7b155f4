using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>Shows where a gun is going to shoot: as a line that grows while the gun aims, or as a mark on the target place.</summary>
public sealed class MMAimGuide(MMWBulletGun gun, float duration) : MMThing(gun.Owner.GameLevel, gun.Position)
{
    private readonly List<Vector2> _points = [];

    public EMMAimGuideType Type => (EMMAimGuideType)gun.Row.AimGuideType;

    public Vector2 AimPosition { get; internal set; }

    /// <summary>The visible part of the line, from the gun on. The list is empty for a mark.</summary>
    public IReadOnlyList<Vector2> Points => _points;

    internal override void Update()
    {
        if (!gun.Owner.CanAttack || gun.Owner is MMMonster { State: null })
            gun.EndAim();
        _points.Clear();
        Position = Type == EMMAimGuideType.kMark ? AimPosition : gun.Position;
        if (Type == EMMAimGuideType.kMark)
            return;
        var direction = (AimPosition - Position).Unit();
        _points.Add(Position);
        if (Type == EMMAimGuideType.kStraight)
            _points.Add(Position + direction * (gun.Row.AimRange * 0.001f));
        else
            Trace(direction);
        Shorten(duration <= 0 ? 1 : Math.Min(1, Age / duration));
    }

    /// <summary>Finds the way of the bullet. It bounces off walls and blocks, and ends at the first unit that it would hit.</summary>
    private void Trace(Vector2 direction)
    {
        for (var i = 0; i <= gun.BounceLifetime && GameLevel.Board.Raycast(_points[^1], direction, float.MaxValue) is { } hit; i++)
        {
            var from = _points[^1];
            bool IsInTheWay(MMUnit unit) => unit.Position.DistanceToLine(from, direction, hit.Distance) <= unit.HitBoxRadius;
            if (MMWeaponComponent.FindVictims(GameLevel, gun.HitsWith, IsInTheWay).MinBy(unit => Vector2.Distance(from, unit.Position)) is { } victim)
            {
                _points.Add(from + direction * Math.Max(0, Vector2.Dot(victim.Position - from, direction) - victim.HitBoxRadius));
                return;
            }
            _points.Add(from + direction * hit.Distance + hit.Normal * MMBulletBasic.BounceGap);
            direction = Vector2.Reflect(direction, hit.Normal);
        }
    }

    private void Shorten(float part)
    {
        var left = part * _points.Zip(_points.Skip(1), Vector2.Distance).Sum();
        for (var i = 1; i < _points.Count; i++)
        {
            _points[i] = _points[i - 1].MoveToward(_points[i], Math.Max(0, left));
            left -= Vector2.Distance(_points[i - 1], _points[i]);
        }
    }
}
