using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Client.View.Water;

/// <summary>
/// A water bubble with its burning fuse, its object in the middle of the cell. It counts the time itself; set
/// <see cref="Left"/> again when another bubble will set it off earlier.
/// </summary>
[TemplateKind("bubble")]
public sealed class BubbleRenderer : Renderer, IUpdate
{
    private const float PlaceTime = 0.18f, HeatTime = 0.4f, HurryTime = 0.8f;

    /// <summary>Where the ball rests on the floor, below the middle of the cell: it is squashed against this point.</summary>
    private static readonly Vector2 Foot = new(0, -0.242f);

    /// <summary>The oval on which the cord lies.</summary>
    private static readonly Vector2 CordMiddle = new(0, 0.016f), CordSize = new(0.453f, 0.352f);

    private float _age;
    private float _breath;

    /// <summary>Colour index of the owner's team, -1 for none.</summary>
    [Authored] public int Team { get; set; } = -1;

    /// <summary>Seconds from placing to bursting.</summary>
    [Authored] public float Fuse { get; set; } = 2.4f;

    /// <summary>Seconds until it bursts.</summary>
    public float Left { get; set; }

    /// <summary>A bubble that waits for its owner has no cord.</summary>
    [Authored] public bool HasCord { get; set; } = true;

    public override Rect? Bounds => Rect.Around(Transform.World.Flat().Translation, new Vector2(2.4f));

    /// <summary>Begins a fuse; what is missing of it has burnt already.</summary>
    public void Light(float fuse, float left)
    {
        (Fuse, Left) = (fuse, left);
        _age = fuse - left;
        _breath = 0;
    }

    public void Update()
    {
        var delta = Host.Clock.Delta;
        _age += delta;
        Left = Math.Max(0, Left - delta);
        _breath += delta / (HasCord && Left < HurryTime ? 0.3f : 0.6f); // breathes faster near the end
    }

    public override void Draw(Renderer2D renderer)
    {
        var sprites = WaterSprites.Instance;
        var position = Transform.World.Flat().Translation;
        var sort = SortKey;
        SortKey Next() => sort = sort with { Order = sort.Order + 1 };
        var left = Fuse > 0 ? Math.Clamp(Left / Fuse, 0, 1) : 1;
        var isBehind = left > 0.62f;

        renderer.Draw(sprites.BubbleShadow, position, sort);
        if (HasCord)
            renderer.Draw(sprites.Cord(left), position, Next());
        if (HasCord && isBehind)
            DrawSparks(renderer, position, left, Next());

        var heat = HasCord ? Math.Clamp(1 - Left / HeatTime, 0, 1) : 0;
        var size = Shape() * (1 + 0.1f * heat);
        var ball = position + Foot * (Vector2.One - size);
        renderer.Draw(sprites.Ball(Team), ball, Next(), size);
        if (heat > 0)
            renderer.Draw(sprites.HotBall(Team), ball, Next(), size, alpha: heat * 0.85f);
        if (HasCord && !isBehind)
            DrawSparks(renderer, position, left, Next());
    }

    /// <summary>Lands flat and springs back once, then breathes.</summary>
    private Vector2 Shape()
    {
        if (_age < PlaceTime)
        {
            var spring = MathF.Cos(_age / PlaceTime * 1.5f * MathF.PI) * (1 - _age / PlaceTime);
            return new Vector2(1 + 0.16f * spring, 1 - 0.18f * spring);
        }
        var breath = MathF.Sin(_breath * MathF.Tau);
        return new Vector2(1 + 0.045f * breath, 1 - 0.045f * breath);
    }

    /// <summary>They run from behind the ball to its front; where they meet it bursts.</summary>
    private static void DrawSparks(Renderer2D renderer, Vector2 position, float left, SortKey sort)
    {
        for (var side = -1; side <= 1; side += 2)
        {
            var (sin, cos) = MathF.SinCos((-0.5f + side * left) * MathF.PI);
            renderer.Draw(WaterSprites.Instance.Spark, position + CordMiddle + CordSize * new Vector2(cos, sin), sort, angle: side * 20 + left * 900);
        }
    }
}
