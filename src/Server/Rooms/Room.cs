using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>Players who wait for the same match. A custom room stays open after its matches.</summary>
[Stored("room", IsTransient = true)]
public sealed class Room
{
    public const int SlotCount = 16, Observing = -1;

    public string Id { get; set; } = "";
    public GameMode Mode { get; set; }

    /// <summary>0 if the map is drawn at the start.</summary>
    public int MapId { get; set; }

    /// <summary>The owner's choices: positions in the lists of play times, super skill speeds and basic skill speeds.</summary>
    public int[] Settings { get; set; } = [];

    public SkillRotation Rotation { get; set; } = new();

    /// <summary>The players were found during a break, so the match doesn't count for the ladder.</summary>
    public bool IsBreaktime { get; set; }

    public List<Seat> Seats { get; set; } = [];

    /// <summary>The slots that the owner of a custom room has closed.</summary>
    public HashSet<int> ClosedSlots { get; set; } = [];

    /// <summary>The open id of the custom room's owner.</summary>
    public string? Owner { get; set; }

    /// <summary>Null if no countdown is running.</summary>
    public int? SecondsLeft { get; set; }

    /// <summary>Identifies the running countdown, so that steps of a cancelled one are ignored.</summary>
    public int CountdownNumber { get; set; }

    internal bool IsCustom => Owner != null;
    internal IEnumerable<Seat> Players => Seats.Where(seat => seat.Slot != Observing);
    internal IEnumerable<Seat> People => Seats.Where(seat => seat.Bot == null);

    /// <summary>The person for whom the computer players are chosen.</summary>
    internal Account? FindPerson(Call call) => People.FirstOrDefault() is { } seat ? new Account(call, seat.OpenId) : null;

    internal bool IsFull => Players.Count() + ClosedSlots.Count >= Mode.PlayerCount();

    public static Room? Of(Account account) =>
        account.Call.Data.Find<Membership>(account.OpenId) is { } member ? account.Call.Data.Find<Room>(member.RoomId) : null;

    internal Seat SeatOf(Account account) => Seats.Find(seat => seat.OpenId == account.OpenId)!;

    /// <summary>The player who becomes the owner if the current one leaves.</summary>
    internal Seat? FindHeir() => People.Where(seat => seat.OpenId != Owner).MinBy(static seat => (seat.IsLost, !seat.IsPresent));

    internal int FreeSlot() => Enumerable.Range(0, SlotCount).First(slot => !ClosedSlots.Contains(slot) && IsEmpty(slot));

    internal bool IsEmpty(int slot) => Seats.TrueForAll(seat => seat.Slot != slot);

    /// <summary>
    /// The team for a new player. Without teams, each player is a team of their own. With two teams, the smaller one gets the player. With
    /// more teams, they are filled one after the other.
    /// </summary>
    internal int TeamFor(int slot, int together = 1)
    {
        if (Mode.TeamCount() < 1)
            return slot;
        var teams = Enumerable.Range(0, Mode.TeamCount()).Select(team => (Team: team, Size: Players.Count(seat => seat.Team == team))).ToList();
        var fitting = teams.FindAll(team => team.Size + together <= Mode.TeamMemberCount());
        return (Mode.TeamCount() > 2 && fitting.Count > 0 ? fitting[0] : teams.MinBy(team => team.Size)).Team;
    }

    internal bool HasTeam(int team) => !Mode.IsIndividualMatch() && team >= 0 && team < Mode.TeamCount();

    internal bool HasPlaceIn(int team) => HasTeam(team) && Players.Count(seat => seat.Team == team) < Mode.TeamMemberCount();

    /// <summary>Sends a message to everybody in the room. Players who arrive later are sent the whole room instead.</summary>
    internal void Tell(Call call, object message, Seat? except = null)
    {
        foreach (var seat in People.Where(seat => seat.IsPresent && seat != except))
            new Account(call, seat.OpenId).Push(message);
    }
}

public sealed class Seat
{
    public string OpenId { get; set; } = "";

    /// <summary>
    /// The number of the slot, which is also the player's UID. For an observer, slot and team are <see cref="Room.Observing"/>.
    /// </summary>
    public int Slot { get; set; }

    public int Team { get; set; }
    public bool IsReady { get; set; }

    /// <summary>False while the player is on the way to the room, in its match or at the result.</summary>
    public bool IsPresent { get; set; }

    /// <summary>The player has been in a match of this room, and hasn't come back if <see cref="IsPresent"/> is false.</summary>
    public bool HasPlayed { get; set; }

    /// <summary>The player's connection is lost. A player who comes back in time gets this seat again.</summary>
    public bool IsLost { get; set; }

    public bool IsParty { get; set; }
    public bool IsPartyLeader { get; set; }

    /// <summary>A computer player's looks, skills and pet. People's are stored in their accounts.</summary>
    public MatchSlot? Bot { get; set; }

    public int BotLevel { get; set; }
}

[Stored("room-member", IsTransient = true)]
internal sealed class Membership
{
    public string RoomId { get; set; } = "";
}
