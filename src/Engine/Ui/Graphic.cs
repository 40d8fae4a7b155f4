using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Ui;

/// <summary>The base of everything that a canvas draws.</summary>
public abstract class Graphic : Component
{
    private readonly UiMesh _mesh = new();
    private Color _color = Color.White;
    private bool _isStale = true;
    private int _placedVersion = -1;
    private float _alpha = 1;

    public UiRect Rect => field ??= Object.GetOrAdd<UiRect>();

    [Authored]
    public Color Color
    {
        get => _color;
        set
        {
            if (_color == value)
                return;
            _color = value;
            MarkDirty();
        }
    }

    /// <summary>Whether pointers can hit the graphic. Controls behind it can't be reached then, even where it is transparent.</summary>
    [Authored("hit")]
    public bool IsHit { get; set; }

    /// <summary>Call this after a change. The triangles are then built again for the next drawing.</summary>
    public void MarkDirty() => _isStale = true;

    /// <summary>Returns whether a point inside the rectangle counts as a hit. The position is on the canvas.</summary>
    public virtual bool AcceptsHit(Vector2 worldPoint)
    {
        foreach (var component in Object.Components)
            if (component is IHitFilter filter && component.IsActive && !filter.AcceptsHit(worldPoint))
                return false;
        return true;
    }

    /// <summary>Adds the triangles of the graphic, in the element's own coordinates.</summary>
    protected virtual void Build(UiMesh mesh) { }

    protected override void OnCreate() => Rect.SizeChanged += MarkDirty;

    protected override void OnEnable() => Canvas.MarkStructure(Object);

    protected override void OnDisable() => Canvas.MarkStructure(Object);

    /// <param name="alpha">The combined alpha of all <see cref="Fade"/> components above.</param>
    protected internal virtual void Draw(Renderer2D renderer, SortKey sort, float alpha)
    {
        if (_isStale || _alpha != alpha)
        {
            (_isStale, _alpha, _placedVersion) = (false, alpha, -1);
            _mesh.Clear(alpha);
            if (alpha > 0)
                Build(_mesh);
        }
        if (_placedVersion != Transform.Version)
        {
            _placedVersion = Transform.Version;
            _mesh.Place(Transform.World);
        }
        _mesh.Draw(renderer, sort);
    }
}

/// <summary>Decides which points of the graphic on the same object can be hit.</summary>
public interface IHitFilter
{
    bool AcceptsHit(Vector2 worldPoint);
}

/// <summary>Hides everything below its object that lies outside its rectangle.</summary>
[TemplateKind("mask")]
public sealed class Mask : Component, IClip
{
    public UiRect Rect => field ??= Object.GetOrAdd<UiRect>();

    /// <summary>How far beyond the rectangle things are still visible.</summary>
    [Authored]
    public float Margin { get; set; }

    /// <summary>The mask that contains this one.</summary>
    internal Mask? Outer { get; set; }

    public Rect GetWorldArea()
    {
        var area = Rect.GetWorldArea().Grow(Margin);
        return Outer == null ? area : area.Intersect(Outer.GetWorldArea());
    }

    protected override void OnEnable() => Canvas.MarkStructure(Object);

    protected override void OnDisable() => Canvas.MarkStructure(Object);
}

/// <summary>Makes everything below its object transparent together.</summary>
[TemplateKind("fade")]
public sealed class Fade : Component
{
    private float _alpha = 1;

    [Authored]
    public float Alpha
    {
        get => _alpha;
        set
        {
            value = Math.Clamp(value, 0, 1);
            if (_alpha == value)
                return;
            _alpha = value;
            if (Object != null)
                Canvas.MarkAllBelow(Object);
        }
    }

    /// <summary>Returns the combined alpha of the object and everything above it.</summary>
    public static float GetAlphaOf(SceneObject? target)
    {
        var alpha = 1f;
        for (var at = target; at != null; at = at.Parent)
            alpha *= at.Get<Fade>()?.Alpha ?? 1;
        return alpha;
    }
}
