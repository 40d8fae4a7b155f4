using Kiv.Client.Match;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>What a tutorial is waiting for the player to do. The journeys' player reads it, as a person reads the screen.</summary>
public abstract record OpenRequest
{
    /// <summary>The newest one; null while nothing is asked.</summary>
    public static OpenRequest? Current => All.LastOrDefault();

    private static List<OpenRequest> All => Singleton<List<OpenRequest>>.Instance;

    /// <summary>It is open until the result is disposed.</summary>
    public IDisposable Open()
    {
        var all = All;
        all.Add(this);
        return Disposable.Create(() => all.RemoveAll(one => ReferenceEquals(one, this)));
    }
}

/// <summary>A line or a page is to be read, and confirmed by a click or a key.</summary>
public sealed record ConfirmRequest(string What) : OpenRequest;

/// <summary>The lit control is to be clicked.</summary>
/// <param name="Key">The only game key that does the same; if null, any does.</param>
public sealed record TargetRequest(string Name, EGameKeyType? Key = null) : OpenRequest;
