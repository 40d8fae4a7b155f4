using Kiv.Client.Launch;
using Kiv.Client.Platform;
using Kiv.Common;
using Kiv.Server;
using Kiv.Simulation.Players;

namespace Kiv;

/// <summary>The server inside the player's program. It has its own thread and uses a free port of this machine.</summary>
public sealed class OwnServer(string userFolder) : IDisposable
{
    // The same kind of clock as the client's, so that both still agree after somebody changes the computer's time.
    private readonly PausableTime _time = new(new SkippingTime());
    private Task<ServerThread>? _start;

    /// <summary>Stops matches and timers. Requests are still answered.</summary>
    public void Pause(bool isPaused)
    {
        if (isPaused)
            _time.Hold();
        else
            _time.Release();
    }

    /// <summary>
    /// Starts the server. If an earlier start has failed, this tries again, since the program that held the database may have ended.
    /// </summary>
    public async Task<HostSetting> Start(HostSetting entry)
    {
        // The server runs on the same machine, so the client can send moves as often as possible.
        GameConfig.SendMoveIntervalInSec = GameConfig.SEND_MOVE_INTERVAL_MIN;
        var options = new ServerOptions(Path.Combine(userFolder, "server"))
        {
            ServesOnePlayer = true,
#if DEBUG
            TakesDeveloperCommands = true,
#endif
            MoveInterval = TimeSpan.FromSeconds(GameConfig.SEND_MOVE_INTERVAL_MIN),
            Time = _time,
        };
        if (_start is null or { IsFaulted: true })
            _start = Task.Run(() => new ServerThread(options));
        var address = (await Explain(_start).ConfigureAwait(false)).Address;
        return entry with { Address = address.Host, Port = address.Port, PublicKey = address.PublicKey, TimeZoneOffset = options.TimeZoneOffset };
    }

    /// <summary>The client translates a message that is the key of a text.</summary>
    private static async Task<ServerThread> Explain(Task<ServerThread> start)
    {
        try
        {
            return await start.ConfigureAwait(false);
        }
        catch (ServerStartException error) when (error.IsRunningAlready)
        {
            throw new InvalidOperationException("LAUNCHER:MSG_RUNNING_ALREADY", error);
        }
    }

    public void Dispose()
    {
        if (_start == null)
            return;
        Task.WaitAny(_start);
        if (_start.IsCompletedSuccessfully)
            _start.Result.Dispose();
    }
}
