using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>Where a match comes from: a referee on this machine, a server, a recording or a script.</summary>
public interface IMatchSource
{
    /// <summary>Initialised before it is presented. The caller who made it disposes it.</summary>
    GameCore Core { get; }

    /// <summary>Null until the match is decided, and for good where the host shows the end by itself.</summary>
    MatchEnd? End { get; }

    /// <summary>The countdown is over.</summary>
    void Start();

    /// <summary>Once a frame, also before the start and after the end: after the user's input, before the interface.</summary>
    void Update(float delta);
}

public sealed record MatchEnd(ResultUIRequestEventData Result)
{
    /// <summary>The UID of the player whom the camera closes in on in slow motion; null for an end without.</summary>
    public uint? SlowMotionOn { get; init; }

    /// <summary>Each player's result, by UID; it chooses the figure's animation.</summary>
    public IReadOnlyDictionary<uint, EGameResultType> Outcomes { get; init; } = new Dictionary<uint, EGameResultType>();
}
