using Kiv.Tables.Match;
using R3;
using Rect = Kiv.Common.Rect;

namespace Kiv.Client.Rooms;

/// <summary>
/// Decides where the players stand. With two teams, the user's team has the places from 0 on the left, and the other team those from 4 on
/// the right.
/// </summary>
public static class RoomLayout
{
    public const float FullWidth = 1248, BesideSettings = 884, Height = 524;
    public const int FirstOpponent = 4;

    private const float PlaceWidth = 280, PlaceHeight = 400, MiddleGap = 56;

    // The height of a staggered row. The rows overlap, because the heads in front fit between the skills of the players behind.
    private const float StaggeredHeight = Height * 0.565f;

    /// <summary>The buttons of the chat would cover this much of a third row.</summary>
    private const float ChatOverlap = 14;

    public static bool HasTwoSides(GameMode mode) => mode.TeamCount() == 2 && mode.TeamMemberCount() <= FirstOpponent;

    /// <summary>
    /// The areas of the mode's places on a floor of this width, measured from the lower left corner. The first place is always in front.
    /// </summary>
    public static Dictionary<int, Rect> GetPlaces(GameMode mode, float width)
    {
        var places = new Dictionary<int, Rect>();
        if (!HasTwoSides(mode))
        {
            foreach (var place in Spread(Math.Clamp(mode.PlayerCount(), 1, MatchDataContainer.SlotCount), width))
                places.Add(places.Count, place);
            return places;
        }
        var side = Spread(mode.TeamMemberCount(), (width - MiddleGap) / 2);
        for (var i = 0; i < side.Length; i++)
            (places[i], places[FirstOpponent + i]) = (side[i], side[i] with { X = width - side[i].X - side[i].Width });
        return places;
    }

    /// <summary>The team that has this place; null if places belong to no team.</summary>
    public static int? TeamOf(MatchDataContainer room, int place) =>
        HasTwoSides(room.Mode) ? place < FirstOpponent ? OwnTeam(room) : 1 - OwnTeam(room) : null;

    /// <summary>
    /// Gives each player a place, with partners side by side. If a team is too large for its side, the others stand on free places of the
    /// other side.
    /// </summary>
    public static SortedList<int, PlayerSlotData> Seat(MatchDataContainer room, IReadOnlyCollection<int> places)
    {
        var order = new SortedList<int, PlayerSlotData?>();
        foreach (var (place, slot) in room.PlaceIndexSortedSlots)
            order.Add(place, slot);
        var ownTeam = OwnTeam(room);
        var groupsTeams = !room.Mode.IsIndividualMatch();
        var players = room.Slots.Where(slot => !slot.IsEmptySlot())
            .OrderBy(slot => slot.Team != ownTeam).ThenBy(slot => groupsTeams ? slot.Team : 0)
            .ThenBy(slot => !room.IsMyIndex(slot.SlotIndex)).ThenBy(slot => (uint)order.IndexOfValue(slot)).ToList();
        var seated = new SortedList<int, PlayerSlotData>();
        if (HasTwoSides(room.Mode))
        {
            Fill(places.Where(place => place < FirstOpponent), player => player.Team == ownTeam);
            Fill(places.Where(place => place >= FirstOpponent), player => player.Team != ownTeam);
        }
        Fill(places, _ => true);
        return seated;

        void Fill(IEnumerable<int> free, Func<PlayerSlotData, bool> belongs)
        {
            var waiting = new Queue<PlayerSlotData>(players.Except(seated.Values).Where(belongs));
            foreach (var place in free.Order())
                if (!seated.ContainsKey(place) && waiting.TryDequeue(out var player))
                    seated.Add(place, player);
        }
    }

    private static int? OwnTeam(MatchDataContainer room) => room.IsMeObserver ? 0 : room.MySlot?.Team;

    /// <summary>Divides the floor into places. The rows are straight or staggered, whichever leaves more room for each player.</summary>
    private static Rect[] Spread(int count, float width)
    {
        var rows = Enumerable.Range(1, 3).MaxBy(rows => Scale(width / Columns(rows), Height / rows));
        var height = rows == 3 ? Height - ChatOverlap : Height;
        var (cellWidth, cellHeight) = (width / Columns(rows), Math.Min(height / rows, PlaceHeight * 1.2f));
        var staggeredWidth = 2 * width / (count + 1);
        var isStaggered = count <= 8 && Scale(staggeredWidth, StaggeredHeight) > Scale(cellWidth, cellHeight);
        var bottom = (height - rows * cellHeight) / 2;
        var places = new Rect[count];
        for (var i = 0; i < count; i++)
        {
            places[i] = isStaggered ? new Rect(i * staggeredWidth / 2, i % 2 * (Height - StaggeredHeight), staggeredWidth, StaggeredHeight)
                : new Rect(i % Columns(rows) * cellWidth, bottom + i / Columns(rows) * cellHeight, cellWidth, cellHeight);
        }
        return places;

        int Columns(int rowCount) => (count + rowCount - 1) / rowCount;
        static float Scale(float across, float high) => Math.Min(across / PlaceWidth, high / PlaceHeight);
    }
}
