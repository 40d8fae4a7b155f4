/*
 * Times one pass over the messages of a login, then averages the bytes that a move allocates over
 * 10,000 runs. Samples and reply bodies are made before the clock starts, so the time covers only
 * writing requests and reading replies.
 */
using System.Diagnostics;
using Kiv.Protocol;

namespace Kiv.Bench;

internal static class ProtocolBench
{
    /// <summary>
    /// Measures how long the main thread takes for the messages of a login after their preparation, and how much memory a move allocates.
    /// </summary>
    [Bench("protocol")]
    public static void Run(Report report)
    {
        var requests = MessageTable.LoginRequests.Select(request => MessageFormat.CreateSample(MessageTable.GetType(request)!)).ToList();
        var replies = MessageTable.LoginRequests.Select(request => MessageTable.GetType(MessageTable.GetReply(request)!.Value)!).ToList();
        // Waits here, so that the preparation isn't counted in the login time.
        MessageFormat.Prepare(MessageTable.LoginRequests).Wait();
        // Keeps the order of the replies, since the timed loop pairs type and body by index.
        var bodies = replies.Select(reply => MessageFormat.Write(MessageFormat.CreateSample(reply))).ToList();

        var start = Stopwatch.GetTimestamp();
        foreach (var request in requests)
            MessageFormat.Write(request);
        for (var i = 0; i < replies.Count; i++)
            MessageFormat.Read(replies[i], bodies[i]);
        report.Add("protocol.login_ms", Stopwatch.GetElapsedTime(start).TotalMilliseconds, "ms");

        var moves = new CSUDPMatchMove { packed_moves = { 123456789 } };
        // Shared by all runs, so the buffer doesn't count as allocated.
        var body = new byte[64];
        report.Add("protocol.move_alloc_bytes", Report.AllocatedBytes(10_000, () =>
        {
            var length = MessageFormat.Write(moves, body);
            MessageFormat.Read<SCUDPMatchMove>(body.AsSpan(0, length));
        }), "bytes");
        // The message object alone, to compare with the figure for the whole round trip.
        report.Add("protocol.move_message_bytes", Report.AllocatedBytes(10_000, () => new SCUDPMatchMove { packed_moves = { 123456789 } }), "bytes");
    }
}
