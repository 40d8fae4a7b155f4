/*
 * Keeps the active components sorted by phase, so that the host can call one phase at a time. A
 * component enters through Add when it becomes active and leaves through Remove when it becomes
 * inactive. Both only note the change, and each phase's list applies it at its next run. Start has
 * to run before the phases of a frame, because they skip components that haven't started.
 */
namespace Kiv.Engine.Scene;

/// <summary>The callbacks that all active components have in each frame, sorted by phase.</summary>
internal sealed class Callbacks
{
    private readonly CallbackList<IUpdate> _updates = new();
    private readonly CallbackList<ILateUpdate> _lateUpdates = new();
    private readonly CallbackList<IFixedUpdate> _fixedUpdates = new();
    private readonly CallbackList<IAnimate> _animates = new();
    private readonly CallbackList<ILayout> _layouts = new();
    private readonly List<Component> _unstarted = [];

    public void Add(Component component)
    {
        // A component that is switched off and on again after its start doesn't get a second
        // OnStart.
        if (!component.IsStarted)
            _unstarted.Add(component);
        _updates.Add(component);
        _lateUpdates.Add(component);
        _fixedUpdates.Add(component);
        _animates.Add(component);
        _layouts.Add(component);
    }

    public void Remove(Component component)
    {
        // PERF: searches from the end, because a new screen hides many of its thousands of objects before their first frame.
        if (!component.IsStarted && _unstarted.LastIndexOf(component) is >= 0 and var index)
            _unstarted.RemoveAt(index);
        _updates.Remove(component);
        _lateUpdates.Remove(component);
        _fixedUpdates.Remove(component);
        _animates.Remove(component);
        _layouts.Remove(component);
    }

    /// <summary>Calls OnStart of all new components. If this activates further components, they start in the same frame.</summary>
    public void Start()
    {
        while (_unstarted.Count > 0)
        {
            var component = _unstarted[0];
            // Taken out before the call, so that a component whose OnStart throws isn't started
            // again.
            _unstarted.RemoveAt(0);
            component.Host.Guard(component, static started => started.Start());
        }
    }

    public void Update() => _updates.Run(static callback => callback.Update());
    public void LateUpdate() => _lateUpdates.Run(static callback => callback.LateUpdate());
    /// <summary>
    /// Can run several times in a frame, or not at all. With no time left over, a delta of 0.05
    /// gives two steps and keeps 0.01.
    /// </summary>
    public void FixedUpdate() => _fixedUpdates.Run(static callback => callback.FixedUpdate());
    public void Animate() => _animates.Run(static callback => callback.Animate());
    public void Layout() => _layouts.Run(static callback => callback.Layout());

    private sealed class CallbackList<T> where T : class
    {
        private readonly List<(int Order, int Id, Component Component, T Callback)> _entries = [];
        private readonly List<Component> _added = [];
        private bool _hasRemoved;

        public void Add(Component component)
        {
            if (component is T)
                _added.Add(component);
        }

        public void Remove(Component component)
        {
            // An entry that is already merged stays for now, because removing it during Run would
            // break the loop over the entries.
            if (component is T && !_added.Remove(component))
                _hasRemoved = true;
        }

        public void Run(Action<T> call)
        {
            Refresh();
            // Components that become active during this loop are first called in the next frame. Those that become inactive are skipped.
            foreach (var entry in _entries)
                if (entry.Component.IsActive && entry.Component.IsStarted)
                    entry.Component.Host.Guard(entry.Callback, call);
        }

        private bool Has(Component component)
        {
            foreach (var entry in _entries)
                if (entry.Component == component)
                    return true;
            return false;
        }

        private void Refresh()
        {
            // Relies on IsActive being updated before Remove is called. A component that was
            // switched off and on again keeps its entry, and Has then prevents a second one.
            if (_hasRemoved)
                _entries.RemoveAll(static entry => !entry.Component.IsActive);
            _hasRemoved = false;
            if (_added.Count == 0)
                return;
            foreach (var component in _added)
                if (!Has(component))
                    _entries.Add((component.Order, component.Id, component, (T)(object)component));
            _added.Clear();
            // The unique Id settles equal orders, as Sort alone doesn't keep their sequence. Order
            // 0 with Ids 7 and 3 and order -1 with Id 9 run as 9, 3, 7.
            _entries.Sort(static (a, b) => a.Order != b.Order ? a.Order.CompareTo(b.Order) : a.Id.CompareTo(b.Id));
        }
    }
}
