namespace Kiv.Simulation.Events;

/// <summary>A flag carrier claims to have brought its flag home.</summary>
public sealed record ReqTouchdownEventData(Player Player, StCellCoord Coordinate, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>The judge's verdict: the new flag count of a base.</summary>
public sealed record FlagBaseStateChangeReqEventData(Player? Player, StCellCoord Coord, int FlagCount) : IKivEventData;

public sealed record FlagBaseStateChangedEventData(StCellCoord Coord, int FlagCount, int Team, Player? Player) : IKivEventData;
