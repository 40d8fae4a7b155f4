namespace Kiv.Simulation.Events;

// These records report what the judge has already done on its own board. A server sends them to the clients.

/// <summary>Water has taken a hit point from a player who still has some left.</summary>
public sealed record PlayerLostHPEventData(Player TargetPlayer, int HP, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>A skill pulls a player or a bubble to a cell.</summary>
public sealed record GrabbedEventData(UIDHolder Target, StCellCoord ToCoord, uint EventTimestamp) : ITimeBaseEvent;

public sealed record BountyChangedEventData(Player TargetPlayer, int Bounty) : IKivEventData;

/// <summary>A skill acts on its cells at once, without an object. The buffs that it gives follow right after this record.</summary>
public sealed record SkillActivatedEventData(
    Player Caster, int SkillId, int SkillLevel, StCellCoord TargetCoord, EDirectionType Direction, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>The buffs of one group of a skill that a player really gets, after chances were drawn.</summary>
public sealed record BuffsAppliedEventData(
    Player? Caster, int SkillId, int SkillLevel, StCellCoord TargetCoord, EBuffGroupType Group, Player TargetPlayer, IReadOnlyList<int> BuffIds,
    uint EventTimestamp) : ITimeBaseEvent
{
    /// <summary>Whether the player was already trapped. The event arrives later in the tick, when this may have changed.</summary>
    public bool WasTrapped { get; } = TargetPlayer.IsInBalloonState;
}

/// <summary>A skill has placed a bubble. The server reports it to the clients like any other bubble.</summary>
public sealed record PlacedSkillBubbleEventData(PlacedBubbleEventData Placed) : IKivEventData;

/// <param name="MoveTime">When the monster arrives, as match time in milliseconds.</param>
public sealed record MonsterMoveEventData(Monster Monster, EDirectionType Direction, StCellCoord ToCoord, long MoveTime) : IKivEventData;

public sealed record MonsterKilledEventData(Monster Monster, IReadOnlyList<PlayerDeathEventData.StItemDrop> Drops) : IKivEventData;

/// <summary>A player has left the match.</summary>
public sealed record PlayerLeftEventData(uint UID) : IKivEventData;
