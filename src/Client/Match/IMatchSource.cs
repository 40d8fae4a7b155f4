using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>The source of a match: a referee on this computer, a server, a recording or a script.</summary>
public interface IMatchSource
{
    /// <summary>Must be initialised before the match is presented. The caller who created it disposes it.</summary>
    GameCore Core { get; }

    /// <summary>Null until the match is decided. It always stays null if the caller shows the end of the match by itself.</summary>
    MatchEnd? End { get; }

    /// <summary>Called when the countdown is over.</summary>
    void Start();

    /// <summary>
    /// Called once a frame, after the user's input and before the interface. This also happens before the start and after the end of the
    /// match.
    /// </summary>
    void Update(float delta);
}

public sealed record MatchEnd(ResultUIRequestEventData Result)
{
    /// <summary>Whether the user left the match before its end, and wants to get back to the lobby.</summary>
    public bool HasLeft { get; init; }

    /// <summary>The UID of the player on whom the camera closes in, in slow motion. Null if the match ends without slow motion.</summary>
    public uint? SlowMotionOn { get; init; }

    /// <summary>The result of each player by UID. It decides which animation the player's character shows at the end.</summary>
    public IReadOnlyDictionary<uint, EGameResultType> Outcomes { get; init; } = new Dictionary<uint, EGameResultType>();
}
