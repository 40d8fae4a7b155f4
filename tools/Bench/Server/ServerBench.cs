/*
 * Measures how fast a server in another process answers under steady load, and how fast it starts
 * with the data that this load left behind. Run signs up the players, Load sends their requests
 * from a single thread and collects the reply times, and then the server is started again on the
 * same folder. The server process is this same program, so Run must let ServerProcess.TryServe
 * take over before it does anything else.
 */
using System.Diagnostics;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Wire;

namespace Kiv.Bench;

internal static class ServerBench
{
    private const int Players = 200;
    private const double Interval = 500, WarmUp = 2000, Length = 15_000;

    /// <summary>
    /// Two hundred players each send two requests a second, and a fifth of these change stored data. Then the
    /// server restarts several times with their database.
    /// </summary>
    [Bench("server")]
    public static void Run(Report report)
    {
        // In the server process this call blocks until its input ends. Without the return, that
        // process would go on to start servers of its own.
        if (ServerProcess.TryServe())
            return;
        var folder = Directory.CreateTempSubdirectory("kiv-server").FullName;
        using (var server = new ServerProcess("server", folder))
        {
            var network = new SocketNetwork();
            var times = Load([.. Enumerable.Range(0, Players).Select(number => SignUp(server, network, number))], network);
            // The times are sorted, so an index is a percentile: of 6000 times, the median is at
            // 3000 and the 99th percentile at 5940.
            report.Add("server.request_p50_ms", times[times.Count / 2], "ms");
            report.Add("server.request_p99_ms", times[times.Count * 99 / 100], "ms");
        }
        // This query is lazy and runs once, in Order below. Each server is disposed of before the
        // next one starts, so two never use the folder together. The third of the five sorted
        // times is the median.
        var starts = Enumerable.Range(0, 5).Select(_ =>
        {
            using var server = new ServerProcess("server", folder);
            return server.StartMs;
        });
        report.Add("server.start_ms", starts.Order().ElementAt(2), "ms");
        Directory.Delete(folder, recursive: true);
    }

    private static ProtocolClient SignUp(ServerProcess server, SocketNetwork network, int number)
    {
        var player = ServerProcess.Connect(server.Address, network);
        player.Signup($"player{number}", $"player{number}");
        return player;
    }

    /// <summary>Returns the times from request to reply in milliseconds, sorted.</summary>
    private static List<double> Load(ProtocolClient[] players, SocketNetwork network)
    {
        var (times, random, clock) = (new List<double>(), new Random(1), Stopwatch.StartNew());
        // Spreads the first requests over one interval, so that the players don't all send at the
        // same moment.
        var due = Array.ConvertAll(players, _ => random.NextDouble() * Interval);
        var sent = new double?[Players];
        while (clock.Elapsed.TotalMilliseconds < WarmUp + Length)
        {
            network.Wait(TimeSpan.FromMilliseconds(1));
            foreach (var (number, player) in players.Index())
            {
                player.Update();
                var now = clock.Elapsed.TotalMilliseconds;
                if (player.Inbox.Count > 0)
                {
                    // A player has at most one open request, so Single also checks that no second
                    // message has arrived.
                    if (Replies.ResultOf(player.Inbox.Single()) != ErrorCode.EC_OK)
                        throw new InvalidOperationException("A request failed.");
                    // Goes by the time of sending, so a request sent during the warm-up isn't
                    // counted even if its reply comes later.
                    if (sent[number] > WarmUp)
                        times.Add(now - sent[number]!.Value);
                    player.Inbox.Clear();
                    sent[number] = null;
                }
                // The next due time is counted from the last due time and not from the sending. A
                // request due at 700 ms but sent at 900 ms is followed by one due at 1200 ms, so
                // delays don't lower the rate.
                if (sent[number] != null || now < due[number])
                    continue;
                (sent[number], due[number]) = (now, due[number] + Interval);
                player.Send(NextRequest(random));
            }
        }
        times.Sort();
        return times;
    }

    /// <summary>
    /// One of five equally likely cases is a trade, which writes to two inventories. The receiver
    /// is drawn from all players and can be the sender.
    /// </summary>
    private static object NextRequest(Random random) => random.Next(5) switch
    {
        0 => ServerProcess.Trade($"player{random.Next(Players)}"),
        1 => new CSInventoryList(),
        2 => new CSGetUserSettingInfo(),
        3 => new CSMailList { mailbox_type = MailboxType.MBT_SYSTEM },
        _ => new CSCharacterPieceList(),
    };
}
