/*
 * Keeps a pool of texts and animates them by age alone. Show takes a Meter and sets its age to 0,
 * Update adds the time and follows the unit, and Draw computes place, opacity and size from the
 * age. A text counts as shown until its age reaches DamageMeterDuration. Meters are never removed,
 * only reused.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Text;

namespace Kiv.Client.MonsterMode;

/// <summary>The numbers and words that rise above the units of a room.</summary>
public sealed class FlyingTexts
{
    private const float DamageMeterDuration = 0.75f;
    private const float Flight = 0.55f;
    private const int MostOfOneUnit = 3;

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
        // Numbers are spread sideways so that quick hits don't cover each other: -0.15, 0, 0.15
        // and again from the start. Texts that begin with a letter stay centred. The text must not
        // be empty, as its first character is read.
        meter.Drift = char.IsLetter(text[0]) ? 0 : (_next++ % 3 - 1) * 0.15f;
    }

    public void Update(float delta)
    {
        foreach (var meter in _meters)
        {
            meter.Age += delta;
            // Once the unit is gone, the text finishes at the last place it had.
            if (!meter.Unit.Thing.IsGone)
                meter.Rest = meter.Unit.TextRest;
        }
    }

    public void Draw(in Painter painter)
    {
        foreach (var meter in _meters)
        {
            if (!meter.IsShown)
                continue;
            // Runs from 0 to 1. At 0.5, left is 0.25, so the text is 0.55 * 0.25 = 0.14 below its
            // rest and slows down as it rises, while its opacity is still 1 - 0.0625 = 0.94. The
            // jolt starts at 1.9 if loud, otherwise 1.4, and is back to 1 after a sixth of the
            // time.
            var part = meter.Age / DamageMeterDuration;
            var left = (1 - part) * (1 - part);
            var jolt = 1 + (meter.IsLoud ? 0.9f : 0.4f) * MathF.Max(0, 1 - part * 6);
            var place = meter.Rest + new Vector2(meter.Drift, -Flight * left);
            painter.Write(meter.Text, place, 1 - MathF.Pow(part, 4), jolt);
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
        // A unit with fewer than three texts gets a faded meter, or a new one if none has faded.
        // With three, its oldest text is cut short and replaced.
        if ((count < MostOfOneUnit ? faded : oldest) is { } free)
            return free;
        _meters.Add(new Meter { Unit = unit });
        return _meters[^1];
    }

    private sealed class Meter
    {
        public TextLayout Text { get; } = new() { Align = TextAlign.Center, Markup = false };
        public required UnitView Unit { get; set; }

        /// <summary>The position at which the text stops.</summary>
        public Vector2 Rest { get; set; }
        public float Age { get; set; }
        public float Drift { get; set; }

        public bool IsLoud { get; set; }
        public bool IsShown => Age < DamageMeterDuration;
    }
}
