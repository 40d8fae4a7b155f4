/*
 * Lets a dropped item chase the hero, and lets a turret fire a gun in the hero's name. The level's
 * step drives both through Update: the item hands over its type on contact and removes itself,
 * while the turret stays where the hero stood.
 */
using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>An item that a monster has dropped: a wave or a turret. It flies to the hero, and is lost if both slots are full.</summary>
public sealed class MMGameItemObject(MMGameLevel level, Vector2 position, EGameItemType type) : MMThing(level, position)
{
    private const float Radius = 0.3f;
    private const float Speed = 1.5f;

    public EGameItemType GameItemType { get; } = type;

    internal static void DropByChance(MMGameLevel level, Vector2 position)
    {
        // The rate is in thousandths, so 50 means a 5% chance; the table's weights then decide the
        // type.
        if (level.Random.Chance(MMConfigGeneralTable.GetInt("MMGameItem:DropRate") / 1000f) && MMGameItemTable.Get() is { } items)
            level.Add(new MMGameItemObject(level, position, items.GetDrop(level.Random.Next(items.GetDropWeights()))));
    }

    internal override void Update()
    {
        var player = GameLevel.Player;
        // Speeds up from 1.5 to 3 cells a second during the first second, then keeps that speed.
        Position = Position.MoveToward(player.Position, MMRun.StepTime * Speed * (1 + Math.Min(Age, 1)));
        if (DistanceTo(player) > Radius + MMPlayer.BodyRadius)
            return;
        player.TakeItem(GameItemType);
        GameLevel.PlaySound("superskill_fullBEP");
        Remove();
    }
}

/// <summary>A turret that shoots until the end of the stage, as strongly as the hero.</summary>
public sealed class MMTurret : MMThing
{
    private const int WeaponID = 10001;
    private const float Interval = 1.5f;

    private readonly MMWBulletGun _gun;

    internal MMTurret(MMGameLevel level) : base(level, level.Player.Position)
    {
        _gun = MMWeaponComponent.CreateFromTable(WeaponID, level.Player, Position) as MMWBulletGun
            ?? throw new InvalidDataException($"weapon {WeaponID} must be a gun");
        _gun.ScaleDamage(MMGameItemTable.GetTableRow((int)EGameItemType.kTurret)?.Parameters.Thousandths(0, 1) ?? 1);
    }

    public Vector2 Facing { get; private set; } = -Vector2.UnitY;

    public float LastAttackTime { get; private set; } = float.MinValue;

    internal override void Update()
    {
        // Finding no target leaves the last attack time alone, so a waiting turret fires once one
        // appears.
        if (GameLevel.Time < LastAttackTime + Interval || GameLevel.FindTarget(Position) is not { } target)
            return;
        LastAttackTime = GameLevel.Time;
        Facing = DirectionTo(target);
        // A revival replaces the player object, so the gun needs the current one before each
        // attack.
        _gun.Owner = GameLevel.Player;
        _gun.StartAttack(target);
    }
}
