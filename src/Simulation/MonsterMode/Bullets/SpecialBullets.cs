using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>Falls on the place where the target stood when it was fired. Until then it shows a warning there.</summary>
public sealed class MMBulletMeteor(MMBulletsTable.MMBulletsData row, Vector2 target, BulletTraits traits) : MMBullet(row, target, traits)
{
    public float JudgeTime { get; } = row.Times[0] / 1000f;

    internal override void Update()
    {
        if (IsDestroyed || Age < JudgeTime)
            return;
        Strike(EAttackMethod.kBullet);
        DestroyBullet(Row.Times.Thousandths(1) - JudgeTime);
    }
}

/// <summary>Flies in a high arc to the place where the target stood when it was fired. Its position is that of its shadow.</summary>
public sealed class MMBulletCannonball(MMBulletsTable.MMBulletsData row, Vector2 start, Vector2 target, BulletTraits traits) : MMBullet(row, start, traits)
{
    private const float Apex = 2;

    private readonly Vector2 _start = start;

    public Vector2 Target { get; } = target;

    /// <summary>How far from the landing place the cannonball can hurt, including the area that it leaves there.</summary>
    public float Reach { get; } = Math.Max(row.Radius / 1000f,
        row.WeaponIDs is [var id, ..] && MMWeaponsTable.GetTableRow(id) is { WeaponType: (int)EMMWeaponType.kAreaOfEffect } area
            ? area.Ranges.Thousandths(0) : 0);

    public float FlightTime => Traits.Speed > 0 ? Vector2.Distance(_start, Target) / Traits.Speed : 0;

    public float Progress => Age >= FlightTime ? 1 : Age / FlightTime;

    /// <summary>How many cells the cannonball is above its shadow.</summary>
    public float Height => 4 * Progress * (1 - Progress) * (Apex + Math.Abs(Target.Y - _start.Y) / 2);

    internal override void Update()
    {
        if (IsDestroyed)
            return;
        Position = Vector2.Lerp(_start, Target, Progress);
        if (Progress < 1)
            return;
        Strike(EAttackMethod.kWeapon);
        DestroyBullet(Row.Times.Thousandths(0), Traits.Target);
    }
}

/// <summary>An arrow that does no damage, but pops the first balloon that it meets.</summary>
public sealed class MMBulletFuseArrow : MMBullet
{
    internal MMBulletFuseArrow(MMBulletsTable.MMBulletsData row, Vector2 start, Vector2 direction, BulletTraits traits) : base(row, start, traits) =>
        Velocity = direction.Unit() * traits.Speed;

    internal override void Update()
    {
        if (IsDestroyed)
            return;
        // The ray ignores the cell in which it starts, so that cell is checked here.
        var isOver = Traits.Speed <= 0 || Age >= Traits.MaxRange / Traits.Speed || GameLevel.Board[new StMMCellCord(Position)].IsBlock
            || GameLevel.Board.Raycast(Position, Velocity.Unit(), Traits.Speed * MMRun.StepTime) != null;
        if (!isOver)
            Position += Velocity * MMRun.StepTime;
        var trapped = GameLevel.Monsters.FirstOrDefault(monster => monster.IsInBalloon && Touches(monster));
        trapped?.OnPopBalloon();
        if (isOver || trapped != null)
            DestroyBullet(Row.Times.Thousandths(0));
    }
}
