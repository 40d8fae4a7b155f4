using System.Numerics;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Engine.Drawing.Lines;

/// <summary>
/// Draws the path of its object during the last seconds. The line begins at the object, and ends where the object was <see
/// cref="Lifetime"/> seconds ago.
/// </summary>
[TemplateKind("trail")]
public sealed class TrailRenderer : LineRenderer, ILateUpdate
{
    private readonly List<double> _times = [];

    [Authored] public float Lifetime { get; set; } = 0.5f;

    /// <summary>The smallest distance between two points of the path, in world units.</summary>
    [Authored] public float Step { get; set; } = 0.05f;

    public override int Order => 100;

    protected override Matrix3x2 World => Matrix3x2.Identity;

    public void Clear()
    {
        Points.Clear();
        _times.Clear();
    }

    public void LateUpdate()
    {
        var now = Host.Clock.Time;
        var place = Transform.World.Flat().Translation;
        if (Points.Count < 2 || Vector2.Distance(Points[1], place) >= Step)
        {
            Points.Insert(0, place);
            _times.Insert(0, now);
        }
        (Points[0], _times[0]) = (place, now);
        while (_times.Count > 0 && now - _times[^1] > Lifetime)
        {
            Points.RemoveAt(Points.Count - 1);
            _times.RemoveAt(_times.Count - 1);
        }
    }

    protected override void OnDisable()
    {
        base.OnDisable();
        Clear();
    }
}
