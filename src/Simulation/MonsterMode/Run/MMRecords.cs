namespace Kiv.Simulation.MonsterMode;

/// <summary>Something that happened, for the view to show or play. What stays for longer is among the things of the level.</summary>
public abstract record MMRecord;

public sealed record MMSound(string Name) : MMRecord;

public sealed record MMMusic(string Name) : MMRecord;

public sealed record MMShake(float Power) : MMRecord;

/// <summary>The camera moves closer: to the hero at a new level, and also while a boss dies.</summary>
public sealed record MMZoomStarted(float Magnification, float Seconds, bool IsBoss) : MMRecord;

public sealed record MMZoomStopped : MMRecord;

/// <summary>A unit starts an animation. Afterwards it returns to its <see cref="MMUnit.DefaultAnimation"/>.</summary>
public sealed record MMAnimationPlayed(MMUnit Unit, EMMAnimation Animation, float Speed) : MMRecord;

/// <summary>A unit loses HP. The view shows the number.</summary>
public sealed record MMDamaged(MMUnit Unit, StMMDamage Damage) : MMRecord;

/// <summary>
/// Shows sparks on a monster that was hit. Lightning also gets a bolt from its origin, unless the monster itself is the origin.
/// </summary>
public sealed record MMHitEffect(MMMonster Monster, EDamageType DamageType, Vector2 LightningOrigin) : MMRecord;

public sealed record MMHealed(MMUnit Unit, StMMHealResult Heal) : MMRecord;

public sealed record MMAttackAvoided(MMPlayer Player) : MMRecord;

public sealed record MMComaKilled(MMUnit Unit) : MMRecord;

public sealed record MMLeveledUp(MMPlayer Player) : MMRecord;

/// <summary>A stunned monster trembles, either sideways or in size.</summary>
public sealed record MMStunShake(MMMonster Monster, bool IsInSize, float Seconds) : MMRecord;

/// <summary>An effect that is shown once, such as for a revival, a blast, a landing or a teleport.</summary>
public sealed record MMEffect(string Name, Vector2 Position, float Radius) : MMRecord;

/// <summary>A line of text that is shown over the game.</summary>
public sealed record MMMessage(string TextKey, float Seconds) : MMRecord;

/// <summary>The hero has a new add-on. The view shows its name and description.</summary>
public sealed record MMAddOnGained(int AddOnID) : MMRecord;

/// <summary>The run has reached a point at which it should be saved.</summary>
public sealed record MMSaveDue : MMRecord;

/// <summary>A line for the log.</summary>
public sealed record MMLogged(string Text) : MMRecord;

/// <summary>The values have the same names as in the tables.</summary>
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
