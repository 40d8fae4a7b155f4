using Kiv.Tables.Match;
using Pair = Kiv.Protocol.SCMatchRoomJoinComplete.PartnerJoinedEffect;
using Places = System.Collections.Generic.Dictionary<int, Kiv.Client.Models.PlayerSlotData?>;

namespace Kiv.Client.Models;

/// <summary>Converts slot indexes to places, which are the fixed positions on a room's screen. A place may be without a slot.</summary>
public static class PlaceIndexHelper
{
    private const int PlaceCount = MatchDataContainer.SlotCount;

    /// <summary>Returns 0 for a mode without an order of its own.</summary>
    public static ESortType GetPlaceIndexType(this GameMode mode) =>
        EnumUtility.CastEnumOrDefault(GameModesTable.GetTableRow((int)mode)?.PlaceIndexType ?? 0, default(ESortType));

    /// <summary>
    /// If the mode has no order of its own, the player's slot comes first. Outside custom rooms an observer sees the order that the first
    /// player sees.
    /// </summary>
    public static Places SortSlotsForGameMode(
        GameMode gameMode, IReadOnlyList<PlayerSlotData> origin, int mySlotIndex, out int myPlaceIndex, IEnumerable<Pair>? partnerInfo = null)
    {
        var type = gameMode.GetPlaceIndexType();
        var viewer = mySlotIndex == -1 && !gameMode.IsCustomType() ? 0 : mySlotIndex;
        return SortSlots(type == 0 ? ESortType.kMeFirst : type, origin, viewer, out myPlaceIndex, partnerInfo);
    }

    /// <summary>Returns null for a mode that isn't in the table.</summary>
    public static Places? SortSlots(GameMode gameMode, IReadOnlyList<PlayerSlotData> origin, int mySlotIndex, out int myPlaceIndex)
    {
        myPlaceIndex = mySlotIndex;
        return GameModesTable.GetTableRow((int)gameMode) is { } row ? SortSlots((ESortType)row.PlaceIndexType, origin, mySlotIndex, out myPlaceIndex) : null;
    }

    public static Places SortSlots(
        ESortType sortType, IReadOnlyList<PlayerSlotData> origin, int mySlotIndex, out int myPlaceIndex, IEnumerable<Pair>? partnerInfo = null)
    {
        var me = origin.ElementAtOrDefault(mySlotIndex);
        List<Pair> pairs = [.. partnerInfo ?? []];
        (var places, myPlaceIndex) = sortType switch
        {
            ESortType.kSeparatedTeam => SortSlotsForNormal(origin, me, mySlotIndex),
            ESortType.kMeFirst when me != null => (WithMeAt(0, origin, me), 0),
            ESortType.kMeSecond when me != null => (WithMeAt(1, origin, me), 1),
            ESortType.kTwinCooperation => (SortSlotsForTwinCooperation(origin, mySlotIndex), 1),
            ESortType.kSurvivalDuo => (SortSlotsForSurvivalDuo(origin, me.IsEmptySlot() ? Occupied(origin).FirstOrDefault() : me), 0),
            ESortType.kScoringTeam4vs4 => FourAgainstFour.Sort(origin, mySlotIndex, pairs),
            ESortType.kFirstInFirstOut => (origin.Index().ToDictionary(entry => entry.Index, PlayerSlotData? (entry) => entry.Item), mySlotIndex),
            ESortType.kLeftSoringForScoringMode => (InTeamBlocks(4, origin, me, slot => PairRank(slot, me, pairs)), 0),
            ESortType.k2vs_2vs_2vs_2ForScoringMode => (InTeamBlocks(2, origin, me, _ => 0), 0),
            _ => (BySlotIndex(origin), mySlotIndex),
        };
        return places;
    }

    private static Places AllPlaces(Func<int, PlayerSlotData?> fill) => Enumerable.Range(0, PlaceCount).ToDictionary(place => place, fill);

    private static IEnumerable<PlayerSlotData> Occupied(IEnumerable<PlayerSlotData> slots) => slots.Where(slot => !slot.IsEmptySlot());

    private static Places BySlotIndex(IReadOnlyList<PlayerSlotData> origin)
    {
        var places = AllPlaces(_ => null);
        foreach (var slot in Occupied(origin))
            places[slot.SlotIndex] = slot;
        return places;
    }

    private static Places WithMeAt(int place, IReadOnlyList<PlayerSlotData> origin, PlayerSlotData me)
    {
        var places = BySlotIndex(origin);
        (places[place], places[me.SlotIndex]) = (me, places[place]);
        return places;
    }

    /// <summary>The player's team gets place 1 and then place 0. The two opponents get places 2 and 3.</summary>
    private static (Places, int) SortSlotsForNormal(IReadOnlyList<PlayerSlotData> origin, PlayerSlotData? me, int mySlotIndex)
    {
        List<PlayerSlotData> players = [.. Occupied(origin).Where(slot => slot.SlotIndex != mySlotIndex)];
        if (me != null)
            players.Insert(0, me);
        var places = AllPlaces(_ => null);
        foreach (var (index, mate) in players.Where(slot => slot.Team == players[0].Team).Index())
            places[1 - index] = mate;
        foreach (var (index, opponent) in players.Where(slot => slot.Team != players[0].Team).Take(2).Index())
            places[2 + index] = opponent;
        return (places, me.IsEmptySlot() ? mySlotIndex : 1);
    }

    /// <summary>
    /// The two players sit in slots 0 and 1. The player goes to place 1, and the other player moves from place 0 to place 2.
    /// </summary>
    private static Places SortSlotsForTwinCooperation(IReadOnlyList<PlayerSlotData> origin, int mySlotIndex)
    {
        var places = BySlotIndex(origin);
        places.TrySwap(mySlotIndex, 1);
        places.TrySwap(0, 2);
        return places;
    }

    /// <summary>The player and their partner get places 0 and 5. The other teams follow in order.</summary>
    private static Places SortSlotsForSurvivalDuo(IReadOnlyList<PlayerSlotData> origin, PlayerSlotData? me)
    {
        // Empty slots have team 0. They must neither take the partner's place nor separate the partners of team 0.
        List<PlayerSlotData> slots = [.. Occupied(origin).Where(slot => slot.Team == me?.Team).OrderBy(slot => (slot != me, slot.UID))];
        var empty = new Queue<PlayerSlotData>(origin.Where(slot => slot.IsEmptySlot()));
        while (slots.Count < 2 && empty.TryDequeue(out var free))
            slots.Add(free);
        slots.AddRange([.. Occupied(origin).Where(slot => slot.Team != me?.Team).OrderBy(slot => slot.Team), .. empty]);
        return Enumerable.Range(0, PlaceCount).OrderBy(place => place is not (0 or 5)).Index()
            .ToDictionary(entry => entry.Item, entry => slots.ElementAtOrDefault(entry.Index));
    }

    /// <summary>Each team gets a block of places, the player's team the first one. Free places contain empty slots.</summary>
    private static Places InTeamBlocks(int size, IReadOnlyList<PlayerSlotData> origin, PlayerSlotData? me, Func<PlayerSlotData, int> rank)
    {
        var places = AllPlaces(place => new PlayerSlotData { UID = place + 10 });
        foreach (var (block, team) in origin.GroupBy(slot => slot.Team).OrderBy(team => team.Key != (me?.Team ?? -1)).Index())
        {
            foreach (var (index, slot) in Occupied(team).OrderBy(slot => slot != me).ThenByDescending(rank).Take(size).Index())
                places[block * size + index] = slot;
        }
        return places;
    }

    /// <summary>Sorting by this number puts partners side by side.</summary>
    private static int PairRank(PlayerSlotData slot, PlayerSlotData? me, List<Pair> pairs)
    {
        if (pairs.Find(pair => pair.Names(slot.UID)) is not { } own)
            return 0;
        var lowerSlot = Math.Min(own.first_slot, own.second_slot);
        if (slot.Team != me?.Team)
            return lowerSlot + 4;
        return !pairs.Exists(pair => pair.Names(me.UID)) ? lowerSlot + 2 : slot == me ? 0 : 1;
    }

    internal static bool Names(this Pair pair, int? uid) => pair.first_slot == uid || pair.second_slot == uid;
}
