using System.Diagnostics;
using Kiv.Protocol;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;
using Xunit;

namespace Kiv.Simulation.Tests.Referee;

public class LocalMatchTests
{
    [Fact]
    public void Idle()
    {
        TestTables.Load();
        foreach (var mode in GameModesTable.Get()!.Rows)
        {
            var map = MapsTable.Get()!.Rows.FirstOrDefault(row => row.EnableGameMode.Contains(mode.ID));
            if (map == null) { Console.WriteLine($"{mode.ID} no map"); continue; }
            var clock = Stopwatch.StartNew();
            try{
            using var match = new LocalMatch(new()
            {
                Mode = (GameMode)mode.ID,
                MapID = map.ID,
                Players = [.. Enumerable.Range(0, mode.PlayerCount).Select(i => new MatchPlayer(1 + i % 4, mode.TeamCount > 0 ? i % mode.TeamCount : i))],
                Log = (message, error) => throw new InvalidOperationException(message, error),
            });
            Wanderers.Play(match);
            Console.WriteLine($"{mode.ID} map {map.ID} {match.Core.CurrentTime:0.0}s {clock.ElapsedMilliseconds}ms first: {string.Join(" | ", match.Ranks.Take(2).Select(r => $"#{r.Place} {r.Player.UID}/{r.Player.Team} {r.Outcome} s{r.Score}/{r.TeamScore} k{r.Kills} sv{r.Saves} c{r.Captures} d{r.Deaths} r{r.Revives}"))}");
            } catch (Exception e) { Console.WriteLine($"{mode.ID} {e.GetType().Name} {e.Message} {e.StackTrace?.Split('\n')[0]} {e.InnerException?.ToString().Split('\n')[0]}{e.InnerException?.StackTrace?.Split('\n')[0]}"); }
        }
    }
}
