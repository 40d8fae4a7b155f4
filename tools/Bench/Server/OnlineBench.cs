/*
 * Plays seeded matches between simulated clients and a stepped server over a network with delay,
 * jitter and datagram loss, and reports how well the clients keep up with the server. Run chooses
 * the modes and calls Play once per seed. Play builds a server in a temporary folder, lets Watch
 * subscribe to the clients' events, and compares the boards when the match is over. Both add to
 * one shared Tally, which Run turns into rates after the last match.
 */
using System.Diagnostics;
using Kiv.Common;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Players;
using Kiv.Tables;
using Kiv.Tables.Match;

namespace Kiv.Bench;

internal static class OnlineBench
{
    private const int Players = 8;
    private const double RoundTripInMs = 150, JitterInMs = 30, Loss = 0.1;

    /// <summary>
    /// Eight clients play every mode over a bad connection, with computer players' AI. KIV_MATCHES sets the number of matches. All
    /// differences between the clients' boards are printed.
    /// </summary>
    [Bench("online")]
    public static void Run(Report report)
    {
        GameTables.Load(FolderTextSource.OfProject());
        var count = int.TryParse(Environment.GetEnvironmentVariable("KIV_MATCHES"), out var wanted) ? wanted : 100;
        // Keeps modes made for exactly eight players that at least one map enables. The list must
        // not be empty, because the loop below takes the seed modulo its length.
        var modes = GameModesTable.Get()!.Rows
            .Where(row => row.PlayerCount == Players && MapsTable.Get()!.Rows.Any(map => map.EnableGameMode.Contains(row.ID)))
            .Select(row => (GameMode)row.ID).ToList();
        var sum = new Tally();
        for (var seed = 1; seed <= count; seed++)
            Play(modes[seed % modes.Count], seed, sum);
        report.Add("online.matches", count, "matches");
        report.Add("online.disagreements", sum.Disagreements, "clients");
        // Play time multiplied by the players gives player-minutes: 600 s of matches with eight
        // players are 80, so 40 snaps would be reported as 0.5.
        report.Add("online.snaps_per_minute", sum.Snaps / (sum.Seconds * Players / 60), "a player");
        report.Add("online.set_back_by_traps_per_minute", sum.SetBacks / (sum.Seconds * Players / 60), "a player");
        // Seconds of play for each second spent in server steps, which is how many matches one
        // core could run in real time. For example, 600 s of play stepped in 2 s give 300.
        report.Add("online.matches_per_core", sum.Seconds / sum.ServerTime.TotalSeconds, "matches");
    }

    private static void Play(GameMode mode, int seed, Tally sum)
    {
        var folder = Directory.CreateTempSubdirectory("kiv-online");
        using (var world = new SteppedServer(folder.FullName))
        {
            var people = Enumerable.Range(0, Players).Select(number => world.AddPlayer($"player{number}")).ToList();
            // Jitter and loss draw from the same generator, so a change in the order or number of
            // datagrams also changes which of them are lost.
            var random = new Random(seed);
            // One way takes (150 - 30) / 2 = 60 ms plus 0 to 30 ms of jitter, so 75 ms on average
            // and 150 ms for the round trip.
            world.Network.Latency = TimeSpan.FromMilliseconds((RoundTripInMs - JitterInMs) / 2);
            world.Network.Jitter = () => TimeSpan.FromMilliseconds(random.NextDouble() * JitterInMs);
            world.Network.DropsDatagram = () => random.NextDouble() < Loss;
            var match = new WiredMatch(world, mode, people, seed);
            match.UntilPlaying();
            // Watch needs the client's Core, so it must wait until the match is being played.
            match.Clients.ForEach(client => Watch(client, sum));
            var stopwatch = new Stopwatch();
            // Times the server's steps alone, without the clients that run in the same process.
            // Joining the match is left out too, as the wrapper is set after it.
            world.AroundServerStep = step =>
            {
                stopwatch.Start();
                step();
                stopwatch.Stop();
            };
            match.UntilOver();
            (sum.Seconds, sum.ServerTime) = (sum.Seconds + match.Judge.Core.PlayTime, sum.ServerTime + stopwatch.Elapsed);
            // Counts clients and not differences: a client with three differing lines adds one.
            foreach (var lines in match.Clients.Select(client => match.Disagreements(client.Core!)).Where(lines => lines.Count > 0))
            {
                sum.Disagreements++;
                Console.Error.WriteLine($"{mode}, seed {seed}: {string.Join("; ", lines)}");
            }
        }
        // Runs after the using block has disposed of the server that works in this folder.
        folder.Delete(recursive: true);
    }

    private static void Watch(MatchClient client, Tally sum)
    {
        var core = client.Core!;
        core.Corrected += (player, cells) => sum.Snaps += player.IsMe && cells > 0.5f ? 1 : 0;
        core.Receiving += message =>
        {
            // Compares where the client has its own player when the event is raised with where the
            // server trapped it. Half a cell or less isn't counted.
            if (message is SCMatchInBubble trap && core.MyPlayer is Player me && trap.object_id == me.UID)
                sum.SetBacks += System.Numerics.Vector2.Distance(me.Position, new(trap.x, trap.y)) > 0.5f ? 1 : 0;
        };
    }

    private sealed class Tally
    {
        public int Disagreements { get; set; }
        public int Snaps { get; set; }
        public int SetBacks { get; set; }
        public double Seconds { get; set; }
        public TimeSpan ServerTime { get; set; }
    }
}
