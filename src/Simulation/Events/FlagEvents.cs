namespace Kiv.Simulation.Events;

/// <summary>A flag carrier claims to have brought its flag home.</summary>
public sealed record ReqTouchdownEventData(Player Player, StCellCoord Coordinate, uint EventTimestamp) : ITimeBaseEvent;
