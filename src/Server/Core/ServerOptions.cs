using System.Net;

namespace Kiv.Server;

/// <param name="Folder">Where the database is, or will be.</param>
public sealed record ServerOptions(string Folder)
{
    /// <summary>Port 0 takes a free one. With any other, files are served on the port after it.</summary>
    public IPEndPoint Address { get; init; } = new(IPAddress.Loopback, 0);

    public TimeProvider Time { get; init; } = TimeProvider.System;

    /// <summary>Days turn in this zone, and evenings are evenings. Clients take it from their host entry.</summary>
    public TimeSpan TimeZoneOffset { get; init; } = TimeProvider.System.GetLocalNow().Offset;

    /// <summary>Without it the calendar of events is empty: no attendance, hot time, skill rotation or notice.</summary>
    public bool HoldsEvents { get; set; } = true;

    /// <summary>The game has started this server for itself, and nobody else can come.</summary>
    public bool ServesOnePlayer { get; set; }

    /// <summary>Obeys <see cref="DeveloperCommands"/>, unless others can reach it.</summary>
    public bool TakesDeveloperCommands { get; set; }

    /// <summary>How often a match sends where its players are.</summary>
    public TimeSpan MoveInterval { get; init; } = TimeSpan.FromMilliseconds(100);

    public int? Seed { get; init; }

    /// <summary>Whether a reply waits until its changes would survive a power cut.</summary>
    public bool WaitsForDisk { get; init; } = true;

    /// <summary>Classes with handlers and listeners of a test's or a benchmark's own.</summary>
    public IReadOnlyList<Type> MoreHandlers { get; init; } = [];
}

/// <summary>How a client finds a server, and checks that it is the right one.</summary>
public sealed record ServerAddress(string Host, ushort Port, string PublicKey);
