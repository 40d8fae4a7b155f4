/*
 * Turns the command line into the settings of the server, or into null if any part of it isn't
 * valid. Parse first takes out the developer switch, which has no value, so that Read can treat
 * the remaining words as pairs of option and value. Read starts from the defaults and replaces one
 * property per pair. The developer switch is judged last, because it depends on the final listen
 * address.
 */
using System.Net;
using Kiv.Common;

namespace Kiv.Serve;

internal sealed record Arguments
{
    public const string Help = """
        ./serve [--listen ADDRESS] [--port N] [--data FOLDER] [--capacity N] [--downloads N] [--developer]
          --listen    an address of this machine that friends can reach, or 0.0.0.0 for all; without it only this machine can connect
          --port      TCP and UDP, and the port after it for pictures and replays; 28150 and 28151 without it
          --data      where the accounts are kept; without it, those that ./play uses
          --capacity  more players than this wait in the login queue
          --downloads how many megabytes a second players may download together: pictures and replays; 1 without it
          --developer takes developer commands from the chat of the game, such as "/give 1001 500"; not together with --listen
        """;

    private const string Developer = "--developer";

    public IPAddress Listen { get; private init; } = IPAddress.Loopback;
    /// <summary>
    /// At most 65534, because the port after it is used too.
    /// </summary>
    public ushort Port { get; private init; } = 28150;
    public int? Capacity { get; private init; }

    /// <summary>In megabytes a second.</summary>
    public byte Downloads { get; private init; } = 1;

    /// <summary>
    /// Parse sets this only when Listen is a loopback address; with any other address the whole
    /// command line is refused.
    /// </summary>
    public bool IsForDevelopers { get; private init; }

    public string Folder { get; private init; } = Path.Combine(UserFolders.Home, "server");

    /// <summary>Returns null if the arguments aren't valid.</summary>
    public static Arguments? Parse(string[] words) =>
        Read([.. words.Where(static word => word != Developer)]) is not { } read ? null
        : !words.Contains(Developer) ? read
        : IPAddress.IsLoopback(read.Listen) ? read with { IsForDevelopers = true } : null;

    /// <summary>
    /// Once a pair fails, the null is carried to the end, because every valid case needs a known
    /// record. A word without a partner becomes a chunk of one and fails as well. No words give the
    /// defaults, and a repeated option takes its last value.
    /// </summary>
    private static Arguments? Read(string[] words) => words.Chunk(2).Aggregate((Arguments?)new Arguments(), (known, pair) => (known, pair) switch
    {
        ({ }, ["--listen", var text]) when IPAddress.TryParse(text, out var address) => known with { Listen = address },
        ({ }, ["--port", var text]) when ushort.TryParse(text, out var port) && port < ushort.MaxValue => known with { Port = port },
        ({ }, ["--capacity", var text]) when ushort.TryParse(text, out var capacity) => known with { Capacity = capacity },
        ({ }, ["--downloads", var text]) when byte.TryParse(text, out var speed) && speed > 0 => known with { Downloads = speed },
        ({ }, ["--data", var folder]) => known with { Folder = folder },
        _ => null,
    });
}
