/*
 * Turns a table of slots into boxed sprites, with the slot as the end of the file name, such as
 * "passiveskill_01". Adding a row is enough to get another picture.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>The signs of Monster Mode's permanent add-ons, by slot: attack, health, defence, speed, healing and the bonus.</summary>
static class Talents
{
    static (string Slot, Tone Tone, SKPath Sign)[] All =>
    [
        ("01", Steel, Svg("M0,-16 L4,-11 L4,5 L-4,5 L-4,-11 Z").With(Tube("M-8,6 L8,6 M0,6 L0,15", 3.8f)).Turned(45, 0, 0)),
        ("02", Coral, Heart),
        ("03", Teal, Shield),
        ("04", Tangerine, Bolt),
        ("05", Leaf, Tube("M-10,0 L10,0 M0,-10 L0,10", 9)),
        ("bonus", Sun, PuffyStar(0, 1, 16, 9)),
    ];

    /// <summary>
    /// Signs are about 28 units wide, so doubling them fills most of the 72-unit box. The path is
    /// scaled and not the canvas, so the outline keeps its usual width.
    /// </summary>
    public static IEnumerable<Sprite> Sprites() => All.Select(talent => SupplyArt.Boxed(
        "monstermode/ui/commons/passiveskill/image/slice/passiveskill_" + talent.Slot, canvas => canvas.Toy(talent.Sign.At(0, 0, 2), talent.Tone, 4)));
}
