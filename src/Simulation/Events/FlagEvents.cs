namespace Kiv.Simulation.Events;

/// <summary>A player who carries a flag says that they have brought it to their base.</summary>
public sealed record ReqTouchdownEventData(Player Player, StCellCoord Coordinate, uint EventTimestamp) : ITimeBaseEvent;

/// <summary>The judge reports how many flags a base has now.</summary>
public sealed record FlagBaseStateChangeReqEventData(Player? Player, StCellCoord Coord, int FlagCount) : IKivEventData;

public sealed record FlagBaseStateChangedEventData(StCellCoord Coord, int FlagCount, int Team, Player? Player) : IKivEventData;
