using System.Numerics;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the bubble around a trapped player, one half behind the player and the other half in front. The water in the bubble rises or falls
/// while the time runs out. It works without a player or a match.
/// </summary>
public sealed class InBubbleEffectHandler(bool needProgressFillUp)
{
    /// <summary>The height of the bubble's middle above its position.</summary>
    public const float Middle = Bottom + Height / 2;

    private const float CloseSeconds = 0.12f;

    // The lower edge of the bubble's inside, relative to its position, and the height of its inside.
    private const float Bottom = -0.4f;
    private const float Height = 1.26f;

    /// <summary>Half the width of the bubble with its rim.</summary>
    private const float Radius = 0.66f;

    private static readonly Color Water = Color.Parse("#2FB7F0");

    private readonly Sprite? _shadow = MatchArt.Load("Ingame/bubble/trap_shadow");
    private readonly Sprite? _back = MatchArt.Load("Ingame/bubble/trap_back");
    private readonly Sprite? _water = MatchArt.Load("Ingame/bubble/trap_water");
    private readonly Sprite? _front = MatchArt.Load("Ingame/bubble/trap_front");
    private Func<float?>? _getShareLeft;
    private Color? _color;
    private float _age;

    public bool IsActive { get; private set; }

    /// <summary>How much of the bubble is filled with water, from 0 to 1.</summary>
    public float Progress { get; set; }

    /// <summary>How far the bubble floats above its position at this moment.</summary>
    public float Bob => IsActive ? 0.06f * MathF.Sin(_age * MathF.Tau / 1.2f) : 0;

    /// <param name="getShareLeft">Returns the fraction of the time that is left, from 1 to 0, or null while the time isn't counted. If this
    /// parameter is null, the caller sets <see cref="Progress"/>.</param>
    /// <param name="color">Replaces the usual colour of the water.</param>
    public void StartEffect(Func<float?>? getShareLeft, Color? color = null)
    {
        _getShareLeft = getShareLeft;
        _color = color;
        _age = 0;
        Progress = 0;
        IsActive = true;
    }

    public void StopEffect() => (_getShareLeft, IsActive) = (null, false);

    /// <summary>Stops the movement of the water.</summary>
    public void HoldBubbleEffect() => _getShareLeft = null;

    public void Update(float delta)
    {
        _age += delta;
        if (_getShareLeft == null)
            return;
        Progress = _getShareLeft() is not { } share ? 0 : Math.Clamp(needProgressFillUp ? 1 - share : share, 0, 1);
    }

    /// <summary>Whether the bubble covers a point, which is relative to the bubble's position.</summary>
    public bool Covers(Vector2 point, float scale = 1) => Vector2.Distance(point, new Vector2(0, Middle + Bob)) <= Radius * scale;

    /// <param name="z">The depth of the player in the bubble.</param>
    /// <param name="rise">How far the bubble is in the air, above its shadow.</param>
    public void Draw(in Painter painter, Vector2 at, float z, float scale = 1, float rise = 0)
    {
        if (!IsActive)
            return;
        var wobble = 0.03f * MathF.Sin(_age * 5);
        var size = new Vector2(1 + wobble, 1 - wobble) * (1.25f - 0.25f * MathF.Min(1, _age / CloseSeconds)) * scale;
        var floating = at + new Vector2(0, Bob + rise);
        var look = Look.Plain with { Overlay = _color?.WithAlpha(0.75f) ?? default };
        var filled = new Rect(-1, Bottom - 1, 2, 1 + Height * Progress);
        painter.Put(_shadow, at, z + 0.6f, scale: scale);
        painter.Put(_back, floating, size, z, -2, 0, look);
        painter.PutPart(_water, filled, default, floating, size, z, -1, 0, (_color ?? Water).WithAlpha(0.85f));
        painter.PutPart(_water, filled, default, floating, size, z, 1, 0, (_color ?? Water).WithAlpha(0.22f));
        painter.PutPart(_water, filled with { Y = filled.Top - 0.04f, Height = 0.04f }, default, floating, size, z, 1, 0, Color.White.WithAlpha(0.7f));
        painter.Put(_front, floating, size, z, 2, 0, Look.Plain with { Overlay = _color?.WithAlpha(0.45f) ?? default });
    }
}
