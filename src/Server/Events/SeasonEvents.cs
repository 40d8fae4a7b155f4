using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Economy.Rankings;

namespace Kiv.Server;

/// <summary>The season events. They follow each other and divide the season evenly. Each one pays for a number of wins.</summary>
internal static class SeasonEvents
{
    private const long Day = 24 * 60 * 60;
    private const string Wins = "season-event-wins", Reward = "season-event-reward";

    public static IEnumerable<(SeasonEventTable.SeasonEventData Row, Period Period)> OfSeason(Call call)
    {
        var rows = call.Server.Service<ServedTables>().Get<SeasonEventTable>().Rows;
        var season = call.Calendar.Season;
        return rows.Select((row, place) => (row, new Period(season.Number * rows.Count + place, StartOf(place), StartOf(place + 1))));

        long StartOf(int place) => season.Start + (season.End - season.Start) / Day * place / rows.Count * Day;
    }

    /// <summary>
    /// The row is null if the table is empty. If the computer's clock was set back to before the season, the first event runs.
    /// </summary>
    private static (SeasonEventTable.SeasonEventData? Row, Period Period) Current(Call call) =>
        OfSeason(call).FirstOrDefault(part => call.Now < part.Period.End);

    [Listener]
    private static void CountWin(Call call, Deed deed)
    {
        if (deed.Type == EQuestType.kWinningMatch && !deed.Account.IsComputer && deed.Account.Reaches(EUnlockIdForContents.kSeasonEvent)
            && Current(call) is ({ } row, var period))
            deed.Account.TryClaim(Wins, period, row.WinCount);
    }

    [Handler]
    private static SCSeasonEventInfo Show(Call call, CSSeasonEventInfo request)
    {
        if (Current(call) is not ({ } row, var period))
            return new();
        return new() { current_event_id = row.ID, win_count = call.Me.CountClaims(Wins, period), is_rewarded = call.Me.CountClaims(Reward, period) > 0 };
    }

    [Handler]
    private static SCSeasonEventReward Claim(Call call, CSSeasonEventReward request)
    {
        var (row, period) = Current(call);
        Refusal.If(row == null || call.Me.CountClaims(Wins, period) < row.WinCount, EC_SEASON_EVENT_NOT_QUALIFIED);
        Refusal.Unless(call.Me.TryClaim(Reward, period), EC_SEASON_EVENT_ALREADY_REWARDED);
        var reply = new SCSeasonEventReward();
        reply.rewards.AddRange(call.Me.Reward(row!.GetRewards()));
        return reply;
    }
}
