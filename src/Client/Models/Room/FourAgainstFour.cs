using Pair = Kiv.Protocol.SCMatchRoomJoinComplete.PartnerJoinedEffect;

namespace Kiv.Client.Models;

/// <summary>Arranges two teams of four on a room's screen. The player's team gets places 0 to 3, and partners stand side by side.</summary>
internal static class FourAgainstFour
{
    private const int TeamSize = 4;
    private const int Filler = int.MaxValue;

    public static (Dictionary<int, PlayerSlotData?> Places, int MyPlace) Sort(IReadOnlyList<PlayerSlotData> origin, int myUID, List<Pair> pairs)
    {
        var slots = Candidates(origin);
        var me = slots.Find(slot => slot.UID == myUID);
        var priorities = Priorities(slots, me, pairs);
        var firstTeam = (me ?? slots.Find(slot => !slot.IsEmptySlot()))?.Team;
        var places = slots.GroupBy(slot => slot.Team).SelectMany(team => team.Concat(Fillers(team)))
            .OrderBy(slot => (slot.Team != firstTeam, slot.IsEmptySlot(), priorities.GetValueOrDefault(slot.UID, int.MaxValue), slot.UID))
            .Index().Where(entry => entry.Item.UID != Filler)
            .ToDictionary(entry => entry.Index, PlayerSlotData? (entry) => entry.Item);
        return (places, places.FirstOrDefault(place => place.Value == me).Key);
    }

    /// <summary>Returns fillers for the missing players of a short team, which keep their places free.</summary>
    private static IEnumerable<PlayerSlotData> Fillers(IGrouping<int, PlayerSlotData> team) =>
        Enumerable.Repeat(new PlayerSlotData { UID = Filler, Team = team.Key }, Math.Max(TeamSize - team.Count(), 0));

    /// <summary>
    /// Each unused UID becomes an empty slot of a team that lacks players. The room's own empty slots can't be used, because they all have
    /// team 0.
    /// </summary>
    private static List<PlayerSlotData> Candidates(IReadOnlyList<PlayerSlotData> origin)
    {
        var byUID = origin.Where(slot => !slot.IsEmptySlot()).DistinctBy(slot => slot.UID).ToDictionary(slot => slot.UID);
        var shortTeams = new Stack<int>(byUID.Values.GroupBy(slot => slot.Team).SelectMany(Fillers).Select(filler => filler.Team));
        var slots = new List<PlayerSlotData>();
        for (var uid = 0; uid < 2 * TeamSize; uid++)
        {
            if (byUID.TryGetValue(uid, out var slot))
                slots.Add(slot);
            else if (shortTeams.TryPop(out var team))
                slots.Add(new PlayerSlotData { UID = uid, Team = team });
        }
        return slots;
    }

    /// <summary>
    /// The order of the slots within a team, by UID; low numbers come first. The player and their partner lead, or a teammate without a
    /// partner.
    /// </summary>
    private static Dictionary<int, int> Priorities(List<PlayerSlotData> slots, PlayerSlotData? me, List<Pair> pairs)
    {
        var priorities = new Dictionary<int, int>();
        var paired = pairs.OrderBy(pair => (!pair.Names(me?.UID), Math.Min(pair.first_slot, pair.second_slot)))
            .SelectMany(pair => new[] { pair.first_slot, pair.second_slot }.OrderBy(uid => (uid != me?.UID, uid)));
        foreach (var (index, uid) in paired.Index())
            priorities.TryAdd(uid, index + 2);
        if (me == null || priorities.ContainsKey(me.UID))
            return priorities;
        if (slots.Find(slot => slot != me && slot.Team == me.Team && !slot.IsEmptySlot() && !priorities.ContainsKey(slot.UID)) is { } mate)
            (priorities[me.UID], priorities[mate.UID]) = (0, 1);
        return priorities;
    }
}
