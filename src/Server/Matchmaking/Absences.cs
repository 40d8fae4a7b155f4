using Kiv.Tables.Match;
using static Kiv.Protocol.MatchResult.MatchResultType;

namespace Kiv.Server;

/// <summary>
/// How often a player has recently let other players wait for a match. The first time of a day has no consequences. After each further one,
/// the player can still search, but for a while meets only friends and computer players. This time doubles with each absence.
/// </summary>
[Stored("absences", IsTransient = true)]
public sealed class Absences
{
    private const int FirstPause = 60, MostDoublings = 6;

    /// <summary>The day of the last absence without consequences.</summary>
    public int? ForgivenOn { get; set; }

    public int Count { get; set; }
    public long AloneUntil { get; set; }

    /// <summary>For how many seconds the player will still meet only friends and computer players.</summary>
    public static uint SecondsLeft(Account account) => (uint)Math.Max(0, account.Get<Absences>().AloneUntil - account.Call.Now);

    public static void Note(Account account)
    {
        var (absences, day) = (account.Get<Absences>(), account.Call.Calendar.Day);
        if (!day.IsCurrent(absences.ForgivenOn))
        {
            absences.ForgivenOn = day.Number;
            return;
        }
        absences.AloneUntil = account.Call.Now + (FirstPause << Math.Min(absences.Count++, MostDoublings));
    }

    [Listener]
    private static void OnQuit(Call call, MatchQuit quit) => NoteIfOthersWaited(call, quit.Order, quit.Seat, quit.Result, quit.IsExcused);

    /// <summary>
    /// A finished match resets the count. The time in which the player meets no strangers continues, because otherwise one short
    /// match against them would end it.
    /// </summary>
    [Listener]
    private static void OnEnded(Call call, MatchEnded ended)
    {
        foreach (var seat in ended.People.Where(seat => ended.Excused.Contains(seat.Slot)))
            NoteIfOthersWaited(call, ended.Order, seat, ended.Result, isExcused: true);
        foreach (var (account, _, _) in ended.PeopleWhoPlayed(call).Where(static person => SecondsLeft(person.Account) == 0))
            account.Get<Absences>().Count = 0;
    }

    /// <summary>
    /// A player who leaves only computer players lets nobody wait. A player who never got into the match isn't blamed for a lost connection.
    /// </summary>
    private static void NoteIfOthersWaited(Call call, MatchOrder order, MatchSeat seat, SCMatchResult result, bool isExcused)
    {
        var othersPlay = order.Seats.Any(other => !other.IsBot && other != seat && result.results[other.Slot].result != MRT_QUIT);
        if (othersPlay && !order.Mode.IsCustomType() && !order.Mode.IsAgainstComputer() && call.Find(seat.OpenId) is { } account
            && !(isExcused && account.Client is { IsLost: true }))
            Note(account);
    }
}
