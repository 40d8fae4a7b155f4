namespace Kiv.Engine.Scene;

/// <summary>The callbacks of one phase of a frame. They run by their order, and then in the order in which they were added.</summary>
internal sealed class PhaseCallbacks
{
    private Entry[] _entries = [];

    public IDisposable Add(Action callback, int order)
    {
        var entry = new Entry(this, callback, order);
        var index = Array.FindLastIndex(_entries, old => old.Order <= order) + 1;
        _entries = [.. _entries[..index], entry, .. _entries[index..]];
        return entry;
    }

    public void Run(Host host)
    {
        // Each change replaces the array, so this loop isn't affected by callbacks that are added or removed in the meantime.
        foreach (var entry in _entries)
            if (!entry.IsRemoved)
                host.Guard(entry, static callback => callback.Callback());
    }

    private sealed record Entry(PhaseCallbacks Owner, Action Callback, int Order) : IDisposable
    {
        public bool IsRemoved { get; private set; }

        public void Dispose()
        {
            IsRemoved = true;
            Owner._entries = [.. Owner._entries.Where(entry => entry != this)];
        }
    }
}
