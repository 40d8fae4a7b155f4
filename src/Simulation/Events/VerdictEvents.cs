namespace Kiv.Simulation.Events;

// What the judge has already carried out on its own board. A server passes it on.

/// <summary>Water took a hit point, and the player has some left.</summary>
public sealed record PlayerLostHPEventData(Player TargetPlayer, int HP, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>A player or a bubble is pulled to a cell.</summary>
public sealed record GrabbedEventData(UIDHolder Target, StCellCoord ToCoord, int DurationMs, uint EventTimestamp) : ITimeBaseEvent;

public sealed record BountyChangedEventData(Player TargetPlayer, int Bounty) : IKivEventData;

/// <summary>A skill without objects acts on its cells. The buffs that it gives follow at once.</summary>
public sealed record SkillActivatedEventData(
    Player Caster, int SkillId, int SkillLevel, StCellCoord TargetCoord, EDirectionType Direction, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>The buffs of one group of a skill that reached a player, chances drawn.</summary>
public sealed record BuffsAppliedEventData(
    Player? Caster, int SkillId, int SkillLevel, StCellCoord TargetCoord, EBuffGroupType Group, Player TargetPlayer, IReadOnlyList<int> BuffIds,
    uint EventTimestamp) : ITimeBaseEvent;

/// <summary>A skill has laid a bubble. Other boards get it as they get any bubble.</summary>
public sealed record PlacedSkillBubbleEventData(PlacedBubbleEventData Placed) : IKivEventData;

/// <param name="MoveTime">Match time in milliseconds at which it is there.</param>
public sealed record MonsterMoveEventData(Monster Monster, EDirectionType Direction, StCellCoord ToCoord, long MoveTime) : IKivEventData;

public sealed record MonsterKilledEventData(Monster Monster, Player Killer, IReadOnlyList<PlayerDeathEventData.StItemDrop> Drops) : IKivEventData;

/// <summary>The player is no longer in the match.</summary>
public sealed record PlayerLeftEventData(uint UID) : IKivEventData;
