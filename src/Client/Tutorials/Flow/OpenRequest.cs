using Kiv.Client.Match;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>
/// Something that a tutorial wants the player to do. The automatic player of the journeys reads these requests instead of the screen.
/// </summary>
public abstract record OpenRequest
{
    /// <summary>The newest request. Null if the tutorial waits for nothing.</summary>
    public static OpenRequest? Current => All.LastOrDefault();

    private static List<OpenRequest> All => Singleton<List<OpenRequest>>.Instance;

    /// <summary>Makes the request current until the returned object is disposed.</summary>
    public IDisposable Open()
    {
        var all = All;
        all.Add(this);
        return Disposable.Create(() => all.RemoveAll(one => ReferenceEquals(one, this)));
    }
}

/// <summary>The player must read a line or a page and confirm it with a click or a key.</summary>
public sealed record ConfirmRequest(string What) : OpenRequest;

/// <summary>The player must click the highlighted control.</summary>
/// <param name="Key">The only game key that can replace the click. Null if all game keys can.</param>
public sealed record TargetRequest(string Name, EGameKeyType? Key = null) : OpenRequest;
