using Kiv.Client.Launch;
using Kiv.Client.Platform;
using Kiv.Common;
using Kiv.Server;
using Kiv.Simulation.Players;

namespace Kiv;

/// <summary>The server inside the player's program, on a thread of its own and a free port of this machine.</summary>
public sealed class OwnServer(string userFolder) : IDisposable
{
    // The client's kind of clock, so that the two still agree after somebody has set the computer's.
    private readonly PausableTime _time = new(new SkippingTime());
    private Task<ServerThread>? _start;

    /// <summary>Matches and timers stand still; requests are answered all the same.</summary>
    public void Pause(bool isPaused)
    {
        if (isPaused)
            _time.Hold();
        else
            _time.Release();
    }

    /// <summary>A start that failed is tried anew: another program that held the database may have ended since.</summary>
    public async Task<HostSetting> Start(HostSetting entry)
    {
        // No line limits what goes between the two, so moves go as often as they may.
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
        var address = (await _start.ConfigureAwait(false)).Address;
        return entry with { Address = address.Host, Port = address.Port, PublicKey = address.PublicKey, TimeZoneOffset = options.TimeZoneOffset };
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
