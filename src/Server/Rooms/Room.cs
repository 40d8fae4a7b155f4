using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>Players who wait for one match, under its id. A custom room outlives its matches.</summary>
[Stored("room", IsTransient = true)]
public sealed class Room
{
    public const int SlotCount = 16, Observing = -1;

    public string Id { get; set; } = "";
    public GameMode Mode { get; set; }

    /// <summary>0 for a map that is drawn at the start.</summary>
    public int MapId { get; set; }

    /// <summary>Places in the lists of play times, super skill speeds and basic skill speeds.</summary>
    public int[] Settings { get; set; } = [];

    public SkillRotation Rotation { get; set; } = new();

    /// <summary>Its players were found during a break of the ladder.</summary>
    public bool IsBreaktime { get; set; }

    public List<Seat> Seats { get; set; } = [];

    /// <summary>Slots that a custom room's owner keeps empty.</summary>
    public HashSet<int> ClosedSlots { get; set; } = [];

    /// <summary>The open id of a custom room's owner.</summary>
    public string? Owner { get; set; }

    /// <summary>Null while no countdown runs.</summary>
    public int? SecondsLeft { get; set; }

    /// <summary>Distinguishes the ticks of the running countdown from those of a cancelled one.</summary>
    public int CountdownNumber { get; set; }

    internal bool IsCustom => Owner != null;
    internal IEnumerable<Seat> Players => Seats.Where(seat => seat.Slot != Observing);
    internal IEnumerable<Seat> People => Seats.Where(seat => seat.Bot == null);
    internal bool IsFull => Players.Count() + ClosedSlots.Count >= Mode.PlayerCount();

    public static Room? Of(Account account) =>
        account.Call.Data.Find<Membership>(account.OpenId) is { } member ? account.Call.Data.Find<Room>(member.RoomId) : null;

    internal Seat SeatOf(Account account) => Seats.Find(seat => seat.OpenId == account.OpenId)!;

    /// <summary>Who owns the room next, if the owner goes.</summary>
    internal Seat? FindHeir() => People.Where(seat => seat.OpenId != Owner).MinBy(static seat => (seat.IsLost, !seat.IsPresent));

    internal int FreeSlot() => Enumerable.Range(0, SlotCount).First(slot => !ClosedSlots.Contains(slot) && IsEmpty(slot));

    internal bool IsEmpty(int slot) => Seats.TrueForAll(seat => seat.Slot != slot);

    /// <summary>Without teams each player is a team alone. Of many small teams one is filled before the next; of two the smaller one grows.</summary>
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

    /// <summary>Sends to everybody in the room. Players who join later get its whole state.</summary>
    internal void Tell(Call call, object message, Seat? except = null)
    {
        foreach (var seat in People.Where(seat => seat.IsPresent && seat != except))
            new Account(call, seat.OpenId).Push(message);
    }
}

public sealed class Seat
{
    public string OpenId { get; set; } = "";

    /// <summary>Also the player's UID; like the team it is <see cref="Room.Observing"/> for the observer.</summary>
    public int Slot { get; set; }

    public int Team { get; set; }
    public bool IsReady { get; set; }

    /// <summary>False on the way to the room, in its match and at the result.</summary>
    public bool IsPresent { get; set; }

    /// <summary>The line is cut. A player who comes back in time gets the old seat.</summary>
    public bool IsLost { get; set; }

    public bool IsParty { get; set; }
    public bool IsPartyLeader { get; set; }

    /// <summary>How a computer player looks and what it brings. People's are in their accounts.</summary>
    public MatchSlot? Bot { get; set; }

    public int BotLevel { get; set; }

    /// <summary>The slot of the beginner whom a computer player helps.</summary>
    public int? Beginner { get; set; }
}

[Stored("room-member", IsTransient = true)]
internal sealed class Membership
{
    public string RoomId { get; set; } = "";
}
