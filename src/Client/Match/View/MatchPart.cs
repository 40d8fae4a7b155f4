using Kiv.Simulation.World;

namespace Kiv.Client.Match;

/// <summary>Draws one kind of thing in a match. Parts read the match but never change it.</summary>
public abstract class MatchPart(MatchView view) : IDisposable
{
    private readonly List<IDisposable> _callbacks = [];

    protected MatchView View { get; } = view;
    protected GameCore Core => View.Core;
    protected MatchArt Art => View.Art;

    /// <summary>Called once a frame, after the match has been updated.</summary>
    public virtual void Update(float delta) { }

    public virtual void Draw(in Painter painter) { }

    public virtual void Dispose()
    {
        foreach (var callback in _callbacks)
            callback.Dispose();
        _callbacks.Clear();
    }

    /// <summary>Calls back for each event of this type until the part is disposed.</summary>
    protected void Listen<T>(EventCallback<T> callback) where T : class, IKivEventData =>
        _callbacks.Add(Core.Events.RegisterEventCallback(callback));
}
