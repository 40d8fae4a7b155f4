using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Text;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// The numbers and words that rise above the units of a room. If two would overlap, the upper one moves further up. At the upper edge of the
/// picture, one moves aside.
/// </summary>
public sealed class FlyingTexts
{
    private const float DamageMeterDuration = 0.75f;
    private const float Flight = 0.55f;
    private const float MostAside = 1;
    private const int MostOfOneUnit = 3;

    /// <summary>
    /// Half the width and height of the oval around the hero in which texts fade, so that they don't cover the hero or the health bar.
    /// </summary>
    private static readonly Vector2 HeroRoom = new(1.05f, 1.35f);

    /// <summary>All texts. Those that have faded are used again.</summary>
    private readonly List<Meter> _meters = [];
    private int _next;

    public IEnumerable<string> Of(UnitView unit) => _meters.Where(meter => meter.IsShown && meter.Unit == unit).Select(meter => meter.Text.Text);

    /// <param name="isLoud">Shows the text larger and makes it jump.</param>
    public void Show(UnitView unit, string text, Color color, bool isLoud = false)
    {
        var meter = Take(unit);
        meter.Text.Text = text;
        meter.Text.Style = NameTag.Style with { Size = isLoud ? 0.46f : 0.33f, Outline = 0.055f, Color = color };
        (meter.Unit, meter.Rest, meter.IsLoud) = (unit, unit.TextRest, isLoud);
        meter.Age = 0;
        meter.Shift = Vector2.Zero;
        meter.Drift = char.IsLetter(text[0]) ? 0 : (_next++ % 3 - 1) * 0.15f;
    }

    /// <param name="camera">The upper edge of its picture cuts off no text.</param>
    public void Update(float delta, MMCamera camera)
    {
        foreach (var meter in _meters)
        {
            if (!meter.Unit.Thing.IsGone)
                meter.Rest = meter.Unit.TextRest;
            var top = camera.GetTop(meter.Rest.X + meter.Text.Size.X / 2);
            meter.Rest = meter.Rest with { Y = MathF.Min(meter.Rest.Y, top - meter.Text.Style.Size) };
        }
        MakeRoom(camera);
        foreach (var meter in _meters)
            meter.Age += delta;
    }

    /// <param name="hero">The hero's position. Texts of other units fade while they pass it.</param>
    /// <param name="camera">The upper edge of its picture cuts off no text.</param>
    public void Draw(in Painter painter, Vector2 hero, MMCamera camera)
    {
        foreach (var meter in _meters)
        {
            if (!meter.IsShown)
                continue;
            var part = meter.Age / DamageMeterDuration;
            var left = (1 - part) * (1 - part);
            var jolt = 1 + (meter.IsLoud ? 0.9f : 0.4f) * MathF.Max(0, 1 - part * 6);
            var place = meter.Rest + meter.Shift + new Vector2(meter.Drift, -Flight * left);
            place.Y = MathF.Min(place.Y, camera.GetTop(place.X + meter.Text.Size.X / 2) - meter.Text.Style.Size * jolt);
            var clearance = meter.Unit.Thing is MMPlayer ? 1 : Math.Clamp((((place - hero) / HeroRoom).Length() - 0.8f) * 3, 0.15f, 1);
            painter.Write(meter.Text, place, clearance * (1 - MathF.Pow(part, 4)), jolt);
        }
    }

    private Meter Take(UnitView unit)
    {
        Meter? faded = null, oldest = null;
        var count = 0;
        foreach (var meter in _meters)
            if (!meter.IsShown)
                faded = meter;
            else if (meter.Unit == unit)
                (count, oldest) = (count + 1, oldest?.Age > meter.Age ? oldest : meter);
        if ((count < MostOfOneUnit ? faded : oldest) is { } free)
            return free;
        _meters.Add(new Meter { Unit = unit });
        return _meters[^1];
    }

    /// <summary>
    /// Moves overlapping texts up, beginning with the lowest. For texts of one unit, the newest stays lowest. Where the picture ends above, the
    /// older text moves right instead. For texts of different units, it is the one further to the right, and it stays near its unit.
    /// </summary>
    private void MakeRoom(MMCamera camera)
    {
        _meters.Sort(static (one, other) => (one.Height, one.Age).CompareTo((other.Height, other.Age)));
        for (var i = 1; i < _meters.Count; i++)
            for (var below = 0; below < i; below++)
            {
                var (upper, lower) = (_meters[i], _meters[below]);
                if (!upper.IsShown || !lower.IsShown || !upper.Area.Overlaps(lower.Area))
                    continue;
                var lift = lower.Area.Top - upper.Area.Bottom + 0.001f;
                if (upper.Area.Center.Y + lift <= camera.GetTop(upper.Area.Right) - upper.Text.Style.Size)
                {
                    upper.Shift += new Vector2(0, lift);
                    below = -1;
                }
                else if (upper.Unit == lower.Unit)
                {
                    upper.Shift += new Vector2(lower.Area.Right - upper.Area.Left + 0.001f, 0);
                    below = -1;
                }
                else
                {
                    var (left, right) = upper.Area.Center.X < lower.Area.Center.X ? (upper, lower) : (lower, upper);
                    if (right.Shift.X < MostAside)
                        right.Shift += new Vector2(left.Area.Right - right.Area.Left + 0.001f, 0);
                }
            }
    }

    private sealed class Meter
    {
        public TextLayout Text { get; } = new() { Align = TextAlign.Center, Markup = false };
        public required UnitView Unit { get; set; }

        /// <summary>The position at which the text stops if it doesn't have to move further up.</summary>
        public Vector2 Rest { get; set; }
        public float Age { get; set; }
        public float Drift { get; set; }

        /// <summary>How far the text makes room for others.</summary>
        public Vector2 Shift { get; set; }

        public float Height => Rest.Y + Shift.Y;
        public bool IsLoud { get; set; }
        public bool IsShown => Age < DamageMeterDuration;

        /// <summary>The area that the text covers when it has stopped, with a gap beside it that keeps two numbers apart.</summary>
        public Rect Area => Rect.Around(Rest + Shift + new Vector2(Drift, 0), new Vector2(Text.Size.X + 0.15f, 1.1f * Text.Style.Size));
    }
}
