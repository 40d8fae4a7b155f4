using System.Diagnostics;
using Kiv.Protocol;
using Kiv.Server;

namespace Kiv.Bench;

internal static class CrashBench
{
    private const int Kills = 100;
    private const int Players = 6;

    /// <summary>
    /// Kills the server at random moments while players trade and lose their connections. After each
    /// restart, no trade may be lost or counted twice.
    /// </summary>
    [Bench("crash")]
    public static void Run(Report report)
    {
        if (ServerProcess.TryServe())
            return;
        var folder = Directory.CreateTempSubdirectory("kiv-crash").FullName;
        var (confirmed, faults) = (new long[Players], 0L);
        for (var round = 0; round <= Kills; round++)
        {
            var server = new ServerProcess("crash", folder);
            var players = Enumerable.Range(0, Players).Select(number => Enter(server, number, isNew: round == 0)).ToArray();
            faults += Audit(players, confirmed);
            using (server)
                faults += round < Kills ? Trade(players, confirmed) : 0;
            foreach (var (number, player) in players.Index())
            {
                // Also reads the messages that the server sent before it was killed.
                player.Update();
                faults += Confirm(player, ref confirmed[number]);
                player.Dispose();
            }
        }
        Directory.Delete(folder, recursive: true);
        report.Add("crash.kills", Kills, "times");
        report.Add("crash.confirmed", confirmed.Sum(), "trades");
        report.Add("crash.lost_or_doubled", faults, "trades");
    }

    private static string IdOf(int number) => $"player{number % Players}";

    private static ProtocolClient Enter(ServerProcess server, int number, bool isNew)
    {
        var player = ServerProcess.Connect(server.Address);
        _ = isNew ? player.Signup(IdOf(number), IdOf(number)) : player.Login(IdOf(number));
        return player;
    }

    /// <summary>
    /// Checks that all trades have happened completely or not at all. Each trade gives the player one shell. The last one may
    /// be missing, since it may have been on the way.
    /// </summary>
    private static long Audit(ProtocolClient[] players, long[] confirmed)
    {
        long faults = 0;
        for (var number = 0; number < Players; number++)
        {
            var (user, giver) = (players[number].User, players[(number + Players - 1) % Players].User);
            faults += Math.Abs(user.cash - Math.Clamp(user.cash, confirmed[number], confirmed[number] + 1));
            faults += Math.Abs(user.virir - (ServerProcess.FirstCoins - 2 * user.cash + giver.cash));
            confirmed[number] = user.cash;
        }
        return faults;
    }

    private static long Trade(ProtocolClient[] players, long[] confirmed)
    {
        long faults = 0;
        var asked = new long[Players];
        var (start, length) = (Stopwatch.GetTimestamp(), TimeSpan.FromMilliseconds(Random.Shared.Next(20, 300)));
        while (Stopwatch.GetElapsedTime(start) < length)
        {
            foreach (var (number, player) in players.Index())
            {
                player.Session.Reconnect();
                player.Update();
                faults += Confirm(player, ref confirmed[number]);
                if (asked[number] > confirmed[number])
                    continue;
                asked[number] = confirmed[number] + 1;
                player.Send(ServerProcess.Trade(IdOf(number + 1)));
                if (Random.Shared.Next(20) == 0)
                    player.Session.Stop();
            }
            Thread.Yield();
        }
        return faults;
    }

    private static long Confirm(ProtocolClient player, ref long confirmed)
    {
        long faults = 0;
        foreach (var reply in player.Inbox.OfType<SCRedeemCoupon>())
            faults += Math.Abs(reply.result_code - ++confirmed);
        player.Inbox.Clear();
        return faults;
    }
}
