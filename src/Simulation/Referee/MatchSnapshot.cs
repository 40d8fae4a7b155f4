namespace Kiv.Simulation.Referee;

/// <summary>What somebody who joins a running match can't read off its players and its board.</summary>
/// <param name="DestroyedObjects">UIDs of the map's objects that are gone.</param>
/// <param name="WaitingItems">Items that are on their way onto the board.</param>
/// <param name="Records">Scores, who waits to return, the closing field, zones and open exits, as the bus told them.</param>
public sealed record MatchSnapshot(
    IReadOnlyList<uint> DestroyedObjects, IReadOnlyList<PublishItemEventData.StReservation> WaitingItems, IReadOnlyList<IKivEventData> Records);
