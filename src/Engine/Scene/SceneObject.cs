using System.Diagnostics.CodeAnalysis;

namespace Kiv.Engine.Scene;

/// <summary>An object of the scene, which contains components and other objects. It exists until <see cref="Destroy"/> is called.</summary>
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

    /// <summary>Creates the root of a host's scene.</summary>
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

    /// <summary>One of the <see cref="Layers"/>. Cameras draw only the objects on their layers.</summary>
    public int Layer { get; set; }

    /// <summary>Whether the object itself is switched on. <see cref="IsActive"/> also depends on its parents.</summary>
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

    /// <summary>Returns the first component of this class or interface on the object, or null.</summary>
    public T? Get<T>() where T : class
    {
        foreach (var component in _components)
            if (component is T wanted && !component.IsDestroyed)
                return wanted;
        return null;
    }

    public T GetOrAdd<T>() where T : Component, new() => Get<T>() ?? Add<T>();

    /// <summary>Returns the first component of this type on the object or below it, searching depth first.</summary>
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

    /// <summary>Returns all components of this type on the object and below it, depth first.</summary>
    public List<T> FindAll<T>(bool includeInactive = false) where T : class
    {
        var found = new List<T>();
        Collect(found, includeInactive);
        return found;
    }

    /// <summary>Returns the first component of this type on the object or its parents.</summary>
    public T? FindAbove<T>() where T : class
    {
        for (var at = this; at != null; at = at.Parent)
            if (at.Get<T>() is { } found)
                return found;
        return null;
    }

    /// <summary>Returns the object at a path of names below this one, such as "Visual/image/item".</summary>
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

    /// <summary>Returns the first object with this name, searching this object and those below it depth first.</summary>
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

    /// <param name="keepWorld">Whether the object keeps its position in the world. Otherwise it keeps its position relative to the
    /// parent.</param>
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

    /// <summary>Moves the object to another place among its siblings. The default is the last place.</summary>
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
    /// Removes the object from its parent and stops all its callbacks at once. From then on it counts as destroyed. OnDestroy of its
    /// components runs at the end of the frame.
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
        // The lists can grow during these loops. Components and children that callbacks add already have the new state.
        for (var i = 0; i < _components.Count && IsActive == active; i++)
            _components[i].RefreshActive();
        for (var i = 0; i < _children.Count && IsActive == active; i++)
            _children[i].RefreshActive(forceInactive);
    }

    public override string ToString() => Parent is { Parent: not null } ? $"{Parent}/{Name}" : Name;
}

public static class Existence
{
    /// <summary>Returns whether the object exists and isn't destroyed. Always use this instead of comparing with null.</summary>
    public static bool IsAlive([NotNullWhen(true)] this SceneObject? sceneObject) => sceneObject is { IsDestroyed: false };

    /// <inheritdoc cref="IsAlive(SceneObject?)"/>
    public static bool IsAlive([NotNullWhen(true)] this Component? component) => component is { IsDestroyed: false };
}

/// <summary>The layers of objects. In a camera's mask, bit n stands for layer n.</summary>
public static class Layers
{
    public const int Default = 0;
    public const int Ui = 1;

    /// <summary>A layer that the cameras of a match don't draw.</summary>
    public const int Invisible = 2;
}
