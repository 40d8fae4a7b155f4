using Kiv.Tables.Match;

namespace Kiv.Server;

/// <summary>
/// How often a player has recently let other players wait for a match. The player can still search, but for a while meets only computer
/// players. This time doubles with each absence.
/// </summary>
[Stored("absences", IsTransient = true)]
internal sealed class Absences
{
    private const int FirstPause = 60, MostDoublings = 6;

    public int Count { get; set; }
    public long AloneUntil { get; set; }

    public static bool IsLeftAlone(Account account) => account.Call.Now < account.Get<Absences>().AloneUntil;

    public static void Note(Account account)
    {
        var absences = account.Get<Absences>();
        absences.AloneUntil = account.Call.Now + (FirstPause << Math.Min(absences.Count++, MostDoublings));
    }

    [Listener]
    private static void OnQuit(Call call, MatchQuit quit)
    {
        if (!quit.IsExcused && !quit.Order.Mode.IsCustomType() && call.Find(quit.Seat.OpenId) is { } account)
            Note(account);
    }

    /// <summary>
    /// A finished match resets the count. The time in which the player meets only computer players continues, because otherwise one short
    /// match against them would end it.
    /// </summary>
    [Listener]
    private static void OnEnded(Call call, MatchEnded ended)
    {
        foreach (var account in call.FindAll(ended.People.Select(seat => seat.OpenId)).Where(account => !IsLeftAlone(account)))
            account.Get<Absences>().Count = 0;
    }
}
