using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;

namespace Kiv.Client.View.Water;

/// <summary>
/// The bubble around a trapped player, half behind and half in front of whoever shares its z. Its object stands at the feet.
/// </summary>
[TemplateKind("trap")]
public sealed class TrapRenderer : Renderer, IUpdate
{
    /// <summary>From the feet to the middle of the cell, where the pictures have their pivot.</summary>
    private const float AboveFeet = 0.375f;

    private float _age;

    /// <summary>How far bubble and player float up now, in units: move the player by as much.</summary>
    public float Float => 0.05f + 0.0625f * MathF.Sin(_age * MathF.Tau / 1.2f);

    /// <summary>Grows when it is pushed from inside: 0 to 1.</summary>
    public float Struggle { get; set; }

    public override Rect? Bounds => Rect.Around(Transform.World.Flat().Translation, new Vector2(3));

    protected override void OnEnable()
    {
        base.OnEnable();
        _age = 0;
    }

    public void Update()
    {
        _age += Host.Clock.Delta;
        Struggle = Math.Max(0, Struggle - Host.Clock.Delta * 5);
    }

    public override void Draw(Renderer2D renderer)
    {
        var sprites = WaterSprites.Instance;
        var ground = Transform.World.Flat().Translation + new Vector2(0, AboveFeet);
        var position = ground + new Vector2(0, Float);
        var wobble = (0.03f + 0.08f * Struggle) * MathF.Sin(_age * MathF.Tau / (0.6f - 0.3f * Struggle));
        var closing = Math.Min(1, _age / 0.12f); // snaps shut around the player
        var size = new Vector2(1 + wobble, 1 - wobble) * (1.25f - 0.25f * closing);
        var sort = SortKey;
        renderer.Draw(sprites.TrapShadow, ground, sort with { Z = sort.Z + 0.02f });
        renderer.Draw(sprites.TrapBack, position, sort with { Z = sort.Z + 0.02f, Order = sort.Order + 1 }, size, alpha: closing);
        renderer.Draw(sprites.TrapFront, position, sort with { Z = sort.Z - 0.02f }, size, alpha: closing);
    }
}
