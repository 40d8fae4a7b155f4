using System.Diagnostics.CodeAnalysis;

namespace Kiv.Engine.Scene;

/// <summary>A named place in the scene tree that carries components. It exists until <see cref="Destroy"/> is called.</summary>
public sealed class SceneObject
{
    private static int _lastId;
    private readonly List<SceneObject> _children = [];
    private readonly List<Component> _components = [];
    private bool _activeSelf = true;

    public SceneObject(string name, SceneObject? parent = null, bool active = true)
    {
        Name = name;
        Id = Interlocked.Increment(ref _lastId);
        Host = parent?.Host ?? Host.Current;
        Transform = new Transform(this);
        _activeSelf = active;
        Parent = parent ?? Host.Root;
        Parent?._children.Add(this);
        Layer = parent?.Layer ?? Layers.Default;
        IsActive = active && (Parent?.IsActive ?? true);
    }

    /// <summary>The root of a host's tree.</summary>
    internal SceneObject(Host host)
    {
        Name = "Root";
        Host = host;
        Transform = new Transform(this);
        IsActive = true;
    }

    public int Id { get; }
    public string Name { get; set; }
    public Host Host { get; }
    public Transform Transform { get; }
    public SceneObject? Parent { get; private set; }
    public IReadOnlyList<SceneObject> Children => _children;
    public IReadOnlyList<Component> Components => _components;
    public bool IsDestroyed { get; private set; }

    /// <summary>One of <see cref="Layers"/>: cameras choose what they draw by it.</summary>
    public int Layer { get; set; }

    /// <summary>The object's own switch; <see cref="IsActive"/> also asks its parents.</summary>
    public bool ActiveSelf
    {
        get => _activeSelf;
        set
        {
            if (_activeSelf == value || IsDestroyed)
                return;
            _activeSelf = value;
            RefreshActive();
        }
    }

    public bool IsActive { get; private set; }

    public T Add<T>() where T : Component, new() => (T)Add(new T());

    public Component Add(Component component)
    {
        _components.Add(component);
        component.Attach(this);
        return component;
    }

    /// <summary>The first component of the type (a class or an interface) on this object, or null.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in _components)
            if (component is T wanted && !component.IsDestroyed)
                return wanted;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>The first component of the type here or below, depth first.</summary>
    public T? Find<T>(bool includeInactive = false) where T : class
    {
        if (!includeInactive && !IsActive)
            return null;
        if (Get<T>() is { } own)
            return own;
        foreach (var child in _children)
            if (child.Find<T>(includeInactive) is { } found)
                return found;
        return null;
    }

    /// <summary>All components of the type here and below, depth first, own ones before those of children.</summary>
    public List<T> FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        Collect(found, includeInactive);
        return found;
    }

    /// <summary>The first component of the type here or above.</summary>
    public T? FindAbove<T>() where T : class
    {
        for (var at = this; at != null; at = at.Parent)
            if (at.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>A descendant by its path of names, such as "Visual/image/item".</summary>
    public SceneObject? FindPath(string path)
    {
        var at = this;
        foreach (var name in path.Split('/'))
        {
            at = at._children.Find(child => child.Name == name);
            if (at == null)
                return null;
        }
        return at;
    }

    /// <summary>The first object of that name here or below, depth first.</summary>
    public SceneObject? FindName(string name, bool includeInactive = false)
    {
        if (!includeInactive && !IsActive)
            return null;
        if (Name == name)
            return this;
        foreach (var child in _children)
            if (child.FindName(name, includeInactive) is { } found)
                return found;
        return null;
    }

    public void SetLayerBelow(int layer)
    {
        Layer = layer;
        foreach (var child in _children)
            child.SetLayerBelow(layer);
    }

    /// <param name="keepWorld">Whether the object stays where it is seen, or keeps its place relative to the parent.</param>
    public void SetParent(SceneObject? parent, bool keepWorld = true)
    {
        parent ??= Host.Root;
        if (parent == Parent || IsDestroyed)
            return;
        if (parent.IsDestroyed || parent.IsBelow(this))
            throw new InvalidOperationException($"'{Name}' can't move under '{parent.Name}', which is below it or destroyed.");
        var world = Transform.World;
        Parent!._children.Remove(this);
        Parent = parent;
        parent._children.Add(this);
        Transform.MarkMoved();
        if (keepWorld)
            Transform.SetWorld(world);
        TellPlaceChanged(keepWorld);
        RefreshActive();
    }

    /// <summary>Moves the object among its siblings, the last one by default.</summary>
    public void SetSiblingIndex(int index = int.MaxValue)
    {
        var siblings = Parent!._children;
        siblings.Remove(this);
        siblings.Insert(Math.Clamp(index, 0, siblings.Count), this);
        Transform.MarkMoved();
        TellPlaceChanged(keptWorld: false);
    }

    public int SiblingIndex => Parent?._children.IndexOf(this) ?? 0;

    public bool IsBelow(SceneObject other)
    {
        for (var at = this; at != null; at = at.Parent)
            if (at == other)
                return true;
        return false;
    }

    /// <summary>
    /// Counts as missing from now on: it leaves its parent and stops all callbacks at once. Its components are notified at the end of the
    /// frame.
    /// </summary>
    public void Destroy()
    {
        if (IsDestroyed || Parent == null)
            return;
        Parent._children.Remove(this);
        MarkDestroyed();
        Host.DestroyAtFrameEnd(this);
    }

    internal void FinishDestruction()
    {
        foreach (var child in _children)
            child.FinishDestruction();
        foreach (var component in _components)
            component.Finish();
    }

    internal void Forget(Component component) => _components.Remove(component);

    private void TellPlaceChanged(bool keptWorld)
    {
        for (var i = 0; i < _components.Count; i++)
            (_components[i] as IPlaceInTree)?.PlaceChanged(keptWorld);
    }

    private void MarkDestroyed()
    {
        RefreshActive(forceInactive: true);
        MarkTree();
    }

    private void MarkTree()
    {
        IsDestroyed = true;
        foreach (var component in _components)
            component.IsDestroyed = true;
        foreach (var child in _children)
            child.MarkTree();
    }

    private void Collect<T>(List<T> found, bool includeInactive) where T : class
    {
        if (!includeInactive && !IsActive)
            return;
        foreach (var component in _components)
            if (component is T wanted && !component.IsDestroyed)
                found.Add(wanted);
        foreach (var child in _children)
            child.Collect(found, includeInactive);
    }

    private void RefreshActive(bool forceInactive = false)
    {
        var active = !forceInactive && _activeSelf && (Parent?.IsActive ?? true);
        if (active == IsActive)
            return;
        IsActive = active;
        // Callbacks may add components and children: what they add sees the new state itself.
        for (var i = 0; i < _components.Count && IsActive == active; i++)
            _components[i].RefreshActive();
        for (var i = 0; i < _children.Count && IsActive == active; i++)
            _children[i].RefreshActive(forceInactive);
    }

    public override string ToString() => Parent is { Parent: not null } ? $"{Parent}/{Name}" : Name;
}

public static class Existence
{
    /// <summary>Whether the object is there and not destroyed. The one way to ask.</summary>
    public static bool IsAlive([NotNullWhen(true)] this SceneObject? sceneObject) => sceneObject is { IsDestroyed: false };

    /// <inheritdoc cref="IsAlive(SceneObject?)"/>
    public static bool IsAlive([NotNullWhen(true)] this Component? component) => component is { IsDestroyed: false };
}

/// <summary>The layers that cameras choose by; a mask has bit n for layer n.</summary>
public static class Layers
{
    public const int Default = 0;
    public const int Ui = 1;

    /// <summary>Drawn by no match camera.</summary>
    public const int Invisible = 2;
}
