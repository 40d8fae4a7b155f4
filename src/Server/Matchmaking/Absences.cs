using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>
/// How often a player has recently let other players wait for a match. The first time of a day has no consequences. After each further one,
/// the player can still search, but for a while meets only friends and computer players. This time doubles with each absence.
/// </summary>
[Stored("absences", IsTransient = true)]
internal sealed class Absences
{
    private const int FirstPause = 60, MostDoublings = 6;

    public int Count { get; set; }
    public long AloneUntil { get; set; }

    /// <summary>For how many seconds the player will still meet only friends and computer players.</summary>
    public static uint SecondsLeft(Account account) => (uint)Math.Max(0, account.Get<Absences>().AloneUntil - account.Call.Now);

    public static void Note(Account account)
    {
        if (account.TryClaim("first-absence", account.Call.Calendar.Day))
            return;
        var absences = account.Get<Absences>();
        absences.AloneUntil = account.Call.Now + (FirstPause << Math.Min(absences.Count++, MostDoublings));
    }

    /// <summary>A player who leaves only computer players lets nobody wait.</summary>
    [Listener]
    private static void OnQuit(Call call, MatchQuit quit)
    {
        var order = quit.Order;
        var othersPlay = order.Seats.Any(seat => !seat.IsBot && seat != quit.Seat && Matches.OrderOf(new Account(call, seat.OpenId)) == order);
        if (othersPlay && !quit.IsExcused && !order.Mode.IsCustomType() && !order.Mode.IsAgainstComputer() && call.Find(quit.Seat.OpenId) is { } account)
            Note(account);
    }

    /// <summary>
    /// A finished match resets the count. The time in which the player meets no strangers continues, because otherwise one short
    /// match against them would end it.
    /// </summary>
    [Listener]
    private static void OnEnded(Call call, MatchEnded ended)
    {
        foreach (var account in call.FindAll(ended.People.Select(seat => seat.OpenId)).Where(account => SecondsLeft(account) == 0))
            account.Get<Absences>().Count = 0;
    }
}
