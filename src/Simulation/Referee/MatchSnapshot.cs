namespace Kiv.Simulation.Referee;

/// <summary>What a player who joins a running match can't see from the players and the board.</summary>
/// <param name="DestroyedObjects">The UIDs of the map's objects that are gone.</param>
/// <param name="WaitingItems">The items that will appear soon.</param>
/// <param name="Records">Records about scores, players who will come back, the closing field, zones and open exits.</param>
public sealed record MatchSnapshot(
    IReadOnlyList<uint> DestroyedObjects, IReadOnlyList<PublishItemEventData.StReservation> WaitingItems, IReadOnlyList<IKivEventData> Records);
