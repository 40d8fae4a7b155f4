using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>One kind of things in the picture of a match. Parts read the match and never change it.</summary>
public abstract class MatchPart(MatchView view) : IDisposable
{
    private readonly List<IDisposable> _callbacks = [];

    protected MatchView View { get; } = view;
    protected GameCore Core => View.Core;
    protected MatchArt Art => View.Art;

    /// <summary>Once a frame, after the match.</summary>
    public virtual void Update(float delta) { }

    public virtual void Draw(in Painter painter) { }

    public virtual void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
        _callbacks.Clear();
    }

    /// <summary>Calls back for every record of that type while the part exists.</summary>
    protected void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData =>
        _callbacks.Add(Core.Events.RegisterEventCallback(callback));
}
