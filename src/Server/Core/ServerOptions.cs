using System.Net;

namespace Kiv.Server;

/// <param name="Folder">The folder for the database.</param>
public sealed record ServerOptions(string Folder)
{
    private TimeSpan? _zone;

    /// <summary>Port 0 chooses a free port. With any other port, files are served on the port after it.</summary>
    public IPEndPoint Address { get; init; } = new(IPAddress.Loopback, 0);

    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>
    /// The time zone in which the server's days begin. Clients read it only when they log in, so it stays as it was when the server started.
    /// After a change to summer time, the next start takes it over.
    /// </summary>
    public TimeSpan TimeZoneOffset { get => _zone ??= Time.GetLocalNow().Offset; init => _zone = value; }

    /// <summary>If false, the calendar of events is empty: no attendance rewards, hot times, skill rotation or notices.</summary>
    public bool HoldsEvents { get; set; } = true;

    /// <summary>The game has started this server for its own player, and nobody else can connect.</summary>
    public bool ServesOnePlayer { get; set; }

    /// <summary>Runs <see cref="DeveloperCommands"/>, unless other computers can reach the server.</summary>
    public bool TakesDeveloperCommands { get; set; }

    /// <summary>How often a match sends the players' positions.</summary>
    public TimeSpan MoveInterval { get; init; } = TimeSpan.FromMilliseconds(100);

    /// <summary>
    /// How many bytes a second all downloads of pictures and replays may take together. Those to the same machine aren't counted.
    /// </summary>
    public int DownloadSpeed { get; init; } = 1 << 20;

    public int? Seed { get; init; }

    /// <summary>Whether a reply waits until its changes would survive a power cut.</summary>
    public bool WaitsForDisk { get; init; } = true;

    /// <summary>More classes with handlers and listeners, for tests and benchmarks.</summary>
    public IReadOnlyList<Type> MoreHandlers { get; init; } = [];
}

/// <summary>The address at which a client finds the server, and the key by which it recognises the right one.</summary>
public sealed record ServerAddress(string Host, ushort Port, string PublicKey);
