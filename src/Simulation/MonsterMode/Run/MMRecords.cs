namespace Kiv.Simulation.MonsterMode;

/// <summary>Something that happened and should be seen or heard. What lasts is read from the things of the level.</summary>
public abstract record MMRecord;

public sealed record MMSound(string Name) : MMRecord;

public sealed record MMMusic(string Name) : MMRecord;

public sealed record MMShake(float Power) : MMRecord;

/// <summary>On a level-up, and on the hero while a boss dies.</summary>
public sealed record MMZoomStarted(float Magnification, float Seconds, bool IsBoss) : MMRecord;

public sealed record MMZoomStopped(bool IsBoss) : MMRecord;

/// <summary>The clip starts now; when it ends, the unit's <see cref="MMUnit.DefaultAnimation"/> follows.</summary>
public sealed record MMAnimationPlayed(MMUnit Unit, EMMAnimation Animation, float Speed) : MMRecord;

/// <summary>A number to show.</summary>
public sealed record MMDamaged(MMUnit Unit, StMMDamage Damage) : MMRecord;

/// <summary>Sparks on the monster; for lightning also a bolt from the origin, unless that is its own position.</summary>
public sealed record MMHitEffect(MMMonster Monster, EDamageType DamageType, Vector2 LightningOrigin) : MMRecord;

public sealed record MMHealed(MMUnit Unit, StMMHealResult Heal) : MMRecord;

public sealed record MMAttackAvoided(MMPlayer Player) : MMRecord;

public sealed record MMComaKilled(MMUnit Unit) : MMRecord;

public sealed record MMLeveledUp(MMPlayer Player, int Level) : MMRecord;

/// <summary>A stunned monster trembles by 0.1: sideways, or in size.</summary>
public sealed record MMStunShake(MMMonster Monster, bool IsInSize, float Seconds) : MMRecord;

/// <summary>Played once: revival, blast, landing, teleport, summon or transform.</summary>
public sealed record MMEffect(string Name, Vector2 Position, float Radius) : MMRecord;

/// <summary>A modal line of text.</summary>
public sealed record MMMessage(string TextKey, float Seconds) : MMRecord;

/// <summary>The add-on's name and description are to be shown.</summary>
public sealed record MMAddOnGained(int AddOnID) : MMRecord;

/// <summary>The run's context has changed and should be stored.</summary>
public sealed record MMSaveDue : MMRecord;

/// <summary>The names are those of the tables.</summary>
public enum EMMAnimation
{
    kNone,
    kStand,
    kWalk,
    kAttack,
    kBeHit,
    kDead,
    kLocked,
    kAction1,
    kAttackKeeping = kAction1,
    kAction2,
    kAction3,
    kAction4,
    kAction5,
    kAction6,
    kAction7,
    kRollingForward,
    kLevelUp,
}
