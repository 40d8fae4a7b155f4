namespace Kiv.Simulation.Events;

/// <summary>A flag carrier claims to have brought its flag home.</summary>
public sealed record ReqTouchdownEventData(Player Player, StCellCoord Coordinate, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>The judge's word: a base has so many flags now.</summary>
public sealed record FlagBaseStateChangeReqEventData(Player? Player, StCellCoord Coord, int FlagCount) : IKivEventData;

public sealed record FlagBaseStateChangedEventData(StCellCoord Coord, int FlagCount, int Team, Player? Player) : IKivEventData;
