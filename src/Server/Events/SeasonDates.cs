using System.Globalization;
using System.Text.Json.Nodes;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Rankings;

namespace Kiv.Server;

/// <summary>
/// Clients read the dates of the pass and of the season's events from tables. The server sends them these tables with the dates from its
/// calendar.
/// </summary>
internal static class SeasonDates
{
    [Listener]
    private static void Write(Call call, TableAsked asked)
    {
        if (asked.Table is ConfigBubblePassTable)
        {
            var season = call.Calendar.PassSeason;
            Rewrite<ConfigBubblePassTable>(call, rows =>
            {
                rows.Find(static row => (string?)row["ID"] == "StartDate")?["StringValue"] = DateOf(StartOf(call, season));
                rows.Find(static row => (string?)row["ID"] == "EndDate")?["StringValue"] = DateOf(season.End);
            });
        }
        else if (asked.Table is SeasonEventTable)
        {
            Rewrite<SeasonEventTable>(call, rows =>
            {
                foreach (var (place, (row, (_, period))) in rows.Zip(SeasonEvents.OfSeason(call)).Index())
                {
                    row["StartDate"] = DateOf(place == 0 ? StartOf(call, period) : period.Start);
                    row["EndDate"] = DateOf(period.End);
                }
            });
        }
    }

    /// <summary>If the clock was set back, the current season continues.</summary>
    private static long StartOf(Call call, Period season) => Math.Min(season.Start, call.Calendar.Day.Start);

    private static string DateOf(long time) => DateTimeExtension.FromUtcTimestamp(time).ToString("yyyy-MM-dd HH:mm", CultureInfo.InvariantCulture);

    private static void Rewrite<T>(Call call, Action<List<JsonNode>> change) where T : TableDataBase, new()
    {
        var tables = call.Server.Service<ServedTables>();
        var rows = JsonNode.Parse(tables.TextOf<T>())!.AsArray();
        change([.. rows.OfType<JsonNode>()]);
        tables.Replace<T>(rows.ToJsonString());
    }
}
