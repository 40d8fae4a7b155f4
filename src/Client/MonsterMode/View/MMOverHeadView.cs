using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Client.View.Signs;
using Kiv.Common;
using Kiv.Engine.Text;

namespace Kiv.Client.MonsterMode.View;

/// <summary>A unit's health gauge, and the numbers and words that fly up from it.</summary>
public sealed class MMOverHeadView(bool showsNumbers)
{
    public static readonly Color NormalDamageColor = Color.White;
    public static readonly Color CriticalDamageColor = Color.Parse("#FF5C6C");
    public static readonly Color PoisonDamageColor = Color.Parse("#B6F04A");
    public static readonly Color LighteningDamageColor = Color.Parse("#FFD23F");
    public static readonly Color HealColor = Color.Parse("#5BE07B");
    public static readonly Color LevelUpColor = Color.Parse("#FFE98A");

    private const float DamageMeterDuration = 0.75f;
    private const float HPTransDuration = 0.08f;
    private const float EmptySeconds = 0.2f;
    private const float CrowdedSeconds = 0.08f;
    private const float LineHeight = 0.36f;
    private const float LeastShare = 0.1f;

    /// <summary>The half-axes of the oval in which a text would cover the hero.</summary>
    private static readonly Vector2 HeroRoom = new(0.95f, 0.85f);

    private static readonly Color Well = Color.Parse("#2C2468E0");

    private readonly Meter?[] _meters = new Meter?[5];
    private readonly TextLayout? _numbers = showsNumbers ? new() { Align = TextAlign.Center, Style = NameTag.Style with { Size = 0.22f } } : null;
    private (int HP, int MaxHP) _shown = (-1, 1);
    private float _shareBefore;
    private float _sinceChange;
    private int _next;

    /// <summary>The texts that are currently shown.</summary>
    public IEnumerable<string> Texts => _meters.Where(meter => meter?.Age < DamageMeterDuration).Select(meter => meter!.Text.Text);

    private float Share => ShareOf(_shown.HP, _shown.MaxHP);

    /// <summary>How much of a gauge is filled. It looks empty only when the unit has no health left, and each loss shortens it.</summary>
    public static float ShareOf(int hp, int maxHP) => hp <= 0 ? 0 : float.Lerp(LeastShare, 1, MathF.Min(1, (float)hp / maxHP));

    /// <param name="isLoud">Larger, and with a jolt.</param>
    public void Show(string text, Color color, bool isLoud = false)
    {
        // A shot and its lightning come in the same step, and would cover each other.
        var line = _meters.Count(other => other?.Age < CrowdedSeconds);
        var meter = _meters[_next % _meters.Length] ??= new Meter();
        meter.Rise = line * LineHeight;
        (meter.Text.Text, meter.Text.Style) = (text, NameTag.Style with { Size = isLoud ? 0.46f : 0.33f, Outline = 0.055f, Color = color });
        // Numbers that follow each other closely fan out.
        (meter.Age, meter.Drift, meter.IsLoud) = (0, char.IsLetter(text[0]) ? 0 : (_next % 3 - 1) * 0.5f, isLoud);
        _next++;
    }

    public void Update(float delta, int hp, int maxHP)
    {
        _sinceChange += delta;
        foreach (var meter in _meters)
            meter?.Age += delta;
        if (_shown == (hp, Math.Max(1, maxHP)))
            return;
        (_shareBefore, _sinceChange, _shown) = (_shown.HP < 0 ? 1 : Share, 0, (hp, Math.Max(1, maxHP)));
        _numbers?.Text = $"{hp}/{maxHP}";
    }

    /// <param name="hero">Texts fade while they pass over this place.</param>
    public void Draw(in Painter painter, Vector2 at, bool showsGauge, Vector2 hero)
    {
        if (showsGauge && (_shown.HP > 0 || _sinceChange < EmptySeconds))
            DrawGauge(painter, at);
        foreach (var meter in _meters)
        {
            if (meter is not { Age: < DamageMeterDuration })
                continue;
            var part = meter.Age / DamageMeterDuration;
            var flown = 1 - (1 - part) * (1 - part);
            var jolt = 1 + (meter.IsLoud ? 0.9f : 0.4f) * MathF.Max(0, 1 - part * 6);
            var place = at + new Vector2(meter.Drift * flown, (_numbers == null ? 0.3f : 0.55f) + meter.Rise + 0.55f * flown);
            var clearance = Math.Clamp((((place - hero) / HeroRoom).Length() - 0.8f) * 3, 0.15f, 1);
            painter.Write(meter.Text, place, clearance * (1 - MathF.Pow(part, 4)), jolt);
        }
    }

    private static Color ColorOf(float share) => share >= ShareOf(5, 10) ? HealColor : share >= ShareOf(2, 10) ? LighteningDamageColor : CriticalDamageColor;

    private void DrawGauge(in Painter painter, Vector2 at)
    {
        var size = _numbers == null ? new Vector2(0.76f, 0.09f) : new Vector2(1.1f, 0.13f);
        var part = MathF.Min(1, _sinceChange / HPTransDuration);
        var (bar, color) = (Rect.Around(at, size), Color.Lerp(ColorOf(_shareBefore), ColorOf(Share), part));
        painter.Fill(Rect.Around(at, size + new Vector2(0.06f)), Well, Depth.Signs);
        painter.Fill(bar with { Width = size.X * float.Lerp(_shareBefore, Share, part) }, color, Depth.Signs, 1);
        if (_numbers != null)
            painter.Write(_numbers, at + new Vector2(0, 0.19f));
    }

    private sealed class Meter
    {
        public TextLayout Text { get; } = new() { Align = TextAlign.Center, Markup = false };
        public float Age { get; set; }
        public float Drift { get; set; }
        public float Rise { get; set; }
        public bool IsLoud { get; set; }
    }
}
