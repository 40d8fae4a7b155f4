/*
 * Builds one boxed sprite for each tier, with its position in a list as the id, so the order of
 * that list decides which tier gets which picture. Sprites turns leagues into drawing actions
 * through Mark, which adds a plate with bars, or Crowned, which adds a crown. Both leave wings,
 * body and sign to Draw, and building the list draws nothing yet.
 */
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Supplies;

/// <summary>
/// The marks of the ladder's tiers, by the id of their row. Each league has its own outline, and its
/// bars show the division, which counts down to one.
/// </summary>
static class Tiers
{
    const int Divisions = 3;

    static readonly Tone Bronze = new(Rgb(0xF5BE8C), Rgb(0xD98548), Rgb(0x9A4F2C));
    static readonly Tone Sapphire = new(Rgb(0xB5D4FF), Rgb(0x5E8FF5), Rgb(0x3A4FC4));

    static League[] Divided =>
    [
        new(Bronze, Circle(0, -4, 25), Drop, Feathers: 0),
        new(Steel, Shield.At(0, -3, 1.75f), Drop, Feathers: 1),
        new(Sun, Shield.At(0, -3, 1.7f), PuffyStar(0, 0, 15, 8), Feathers: 2),
        new(Teal, RegularPolygon(0, -4, 27, 6, -90, 4), Spark, Feathers: 3),
        new(Sapphire, Svg("M-13,-27 L13,-27 L25,-11 L0,24 L-25,-11 Z").Puffed(2), Spark, Feathers: 3),
    ];

    static SKPath Crown => Svg("M-13,6 L-16,-8 L-7,-2 L0,-11 L7,-2 L16,-8 L13,6 Z").Puffed(2);

    public static IEnumerable<Sprite> Sprites()
    {
        // Id 0 is the unranked mark, 1 to 15 are the five divided leagues, and 16 and 17 are the
        // crowned ones. Divisions - step runs 3, 2, 1, so Steel has three bars at id 4 and one at
        // id 6. A league inserted in the middle shifts the later ids.
        Action<SKCanvas>[] marks =
        [
            DrawUnranked,
            .. Divided.SelectMany(league => Enumerable.Range(0, Divisions).Select(step => Mark(league, Divisions - step))),
            Crowned(new(Grape, RegularPolygon(0, 1, 25, 5, 90, 4), PuffyStar(0, 6, 14, 8), Feathers: 3)),
            Crowned(new(Coral, Star(0, 1, 28, 21, 10, -90, 2), Bolt.Moved(0, 6), Feathers: 4)),
        ];
        return marks.Select((draw, id) => SupplyArt.Boxed($"ui/mark/tier/{id}", draw));
    }

    static void DrawUnranked(SKCanvas canvas)
    {
        canvas.Toy(Circle(0, 0, 24), Foam, 4);
        canvas.Dashes(Drop.At(0, 0, 1.05f), Steel.Dark, 2.6f, 3, 4.5f, SKStrokeCap.Round);
    }

    static Action<SKCanvas> Mark(League league, int division) => canvas =>
    {
        Draw(canvas, league);
        canvas.Toy(Rect(-17, 15, 34, 18, 7), Night, 2);
        // Centres the bars on x = 0 for any count: three have their middles at -8.5, 0 and 8.5,
        // two at -4.25 and 4.25.
        for (var bar = 0; bar < division; bar++)
            canvas.Fill(Rect((bar - (division - 1) / 2f) * 8.5f - 2.4f, 18, 4.8f, 12, 2), White);
    };

    static Action<SKCanvas> Crowned(League league) => canvas =>
    {
        // The shift ends with this block, so the crown is placed from the unshifted origin.
        using (canvas.At(0, 5))
            Draw(canvas, league);
        canvas.Toy(Crown.At(0, -21, .95f), Sun, 2);
    };

    static void Draw(SKCanvas canvas, League league)
    {
        if (league.Feathers > 0)
        {
            // Feathers fan out in steps of 23 degrees, so four stand at -40, -17, 6 and 29.
            var wing = Union(Enumerable.Range(0, league.Feathers).Select(feather => Oval(20, 0, 13 - feather * .4f, 5.2f).Turned(feather * 23 - 40, 2, 0)));
            canvas.Toy(wing.With(wing.Mirrored()), league.Feathers > 3 ? Sun : Foam, 2);
        }
        canvas.Toy(league.Body, league.Tone, 4);
        var sign = league.Sign.At(0, -6, .9f);
        canvas.Stroke(sign, league.Tone.Dark, 3);
        canvas.Print(sign, league.Tone);
    }

    sealed record League(Tone Tone, SKPath Body, SKPath Sign, int Feathers);
}
