/*
 * Paints the medals, rosettes, booster icons, patterns and signs for results, rankings and
 * seasons. Sprites is the one list of them: Make writes it as content and DrawSheets puts the same
 * list on a contact sheet, so a new entry reaches both. Medal, Rosette and Booster turn a few
 * parameters into a family of similar sprites, most others have a Draw method of their own, and
 * the landscapes come from Backdrops. Within a drawing the order of calls is the stacking order.
 */
using Kiv.Forge.Drawing;
using Kiv.Forge.Supplies;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;
using static Kiv.Forge.Supplies.Signs;

namespace Kiv.Forge.Results;

/// <summary>Medals, rosettes and the small signs in results and rankings.</summary>
internal static class ResultArt
{
    private const string Season = "ui/jovscenes/lobby/seasonimages/image/slice/";

    private static readonly Tone Bronze = new(Rgb(0xF5BE8C), Rgb(0xD98548), Rgb(0x9A4F2C));

    /// <summary>
    /// The signs are drawn around the origin, so that At can place and scale them: the crown serves
    /// at .9 on a medal and at 2.6 on the pyramid.
    /// </summary>
    private static SKPath Crown => Svg("M-11,9 L-14,-8 L-6,-1 L0,-12 L6,-1 L14,-8 L11,9 Z").Puffed(2);
    private static SKPath Hourglass => Svg("M-9,-12 L9,-12 L2,0 L9,12 L-9,12 L-2,0 Z").Puffed(1.5f);
    private static SKPath Cup => Svg("M-14,-16 L14,-16 C14,0 9,5 3,6 L3,12 L10,17 L-10,17 L-3,12 L-3,6 C-9,5 -14,0 -14,-16 Z").Puffed(1);

    [Forge("results", "tools/Forge/Drawing", "tools/Forge/Supplies")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context, Sprites());

    [Sheet("results")]
    private static void DrawSheets(ForgeContext context) => ContactSheet.Write(context, Sprites());

    private static IEnumerable<Sprite> Sprites() =>
    [
        Medal("perfect", Sun, Coral, Crown, tips: 14), Medal("comeback", Sun, Grape, Bolt.At(0, 0, .9f), tips: 10),
        Medal("win", Sun, Blue, PuffyStar(0, 1, 15, 8), tips: 12), Medal("win_timeout", Sun, Teal, Hourglass, tips: 12),
        Medal("draw", Steel, Leaf, Tube("M-10,-5 L10,-5 M-10,5 L10,5", 5.5f)), Medal("close", Steel, Pink, Heart.At(0, 0, .95f)),
        Medal("lose", Bronze, Night, Drop.At(0, -1, .85f)), Medal("lose_timeout", Bronze, Night, Hourglass),
        Medal("playing", Steel, Blue, Hourglass),
        Medal("retire", Wood, Night, Tube("M-8,13 L-8,-12", 3.5f).With(Svg("M-8,-13 Q0,-16 3,-11 T13,-10 L13,2 Q7,5 3,1 T-8,0 Z"))),
        Rosette(1, Sun, Coral, "M-5,-6 L2,-11 L2,11"), Rosette(2, Steel, Blue, "M-7,-5 C-6,-14 8,-13 7,-4 C6,1 -3,5 -7,10 L8,10"),
        Rosette(3, Bronze, Leaf, "M-6,-8 C0,-14 10,-8 4,-2 L0,-1 C12,0 7,16 -7,8"),
        .. Boosters("exp", Leaf), .. Boosters("virir", Sun),
        SupplyArt.Boxed("ui/results/like", DrawLike), SupplyArt.Boxed("ui/results/follow", DrawFollow), SupplyArt.Boxed("ui/results/report", DrawReport),
        new("ui/results/confetti", DrawConfetti) { Frame = new(0, 0, 800, 800), Scale = 1 },
        new("ui/results/bubbles", DrawBubbles) { Frame = new(0, 0, 400, 400), Scale = 1.5f },
        new("ui/results/rain", DrawRain) { Frame = new(0, 0, 400, 400), Scale = 1 },
        new("ui/rankings/pyramid", DrawPyramid) { Frame = new(-170, -200, 170, 200) },
        SupplyArt.Boxed(Season + "season_mark_01", DrawSeasonMark) with { Scale = 5 }, SupplyArt.Boxed(Season + "rank_season_01_btn", DrawTrophy),
        Backdrops.Banner(Season + "season_banner_01", isEvening: false), Backdrops.Banner(Season + "rank_seasonend_01", isEvening: true),
        .. Backdrops.Themes(),
    ];

    /// <summary>
    /// The number of tips also sets the rank of the medal. Above 0 it has a star-shaped edge and a
    /// twinkle, as the wins do; with the default 0 it is a plain disc.
    /// </summary>
    private static Sprite Medal(string name, Tone metal, Tone face, SKPath sign, int tips = 0) => SupplyArt.Boxed($"ui/results/medal_{name}", canvas =>
    {
        DrawRibbons(canvas, face);
        canvas.Toy(tips > 0 ? Star(0, -5, 28, 23.5f, tips, -90, 2) : Circle(0, -5, 25), metal, 2, 3);
        // The radius of 18.5 stays below the star's inner radius of 23.5, so a ring of metal
        // remains all round.
        canvas.Toy(Circle(0, -5, 18.5f), face, 1.3f, 3);
        canvas.Print(sign.At(0, -5, .9f), face);
        if (tips > 0)
            canvas.Twinkle(25, -25);
    }) with { Scale = 4 };

    private static Sprite Rosette(int place, Tone metal, Tone ribbon, string digit) => SupplyArt.Boxed($"{SupplyArt.Common}rank_tag_{place}", canvas =>
    {
        DrawRibbons(canvas, ribbon);
        canvas.Toy(Star(0, -5, 28, 24, 12, -90, 2), metal, 2, 3);
        // The digit is a line given as path data and thickened by Tube, so no font is involved.
        canvas.Toy(Tube(digit, 6.5f).At(0, -5, 1.05f), Foam, 2.2f, 1);
    });

    /// <summary>
    /// Call this before drawing the disc, which has to cover the upper ends of the ribbons. Only
    /// the left ribbon is described; the right one is its mirror image.
    /// </summary>
    private static void DrawRibbons(SKCanvas canvas, Tone tone)
    {
        var ribbon = Svg("M-3,8 L-9,33 L-14,26 L-23,28 L-16,4 Z").Puffed(1);
        canvas.Toy(ribbon.With(ribbon.Mirrored()), tone, 2, 2);
    }

    /// <summary>
    /// Four states of one kind of booster. The "_no" icon ignores the tone and is grey and faded,
    /// and the two with a pass carry a crown.
    /// </summary>
    private static IEnumerable<Sprite> Boosters(string kind, Tone tone) =>
    [
        Booster($"icon_booster_{kind}_no", Steel, arrows: 1, alpha: .35f), Booster($"icon_booster_{kind}", tone, arrows: 2),
        Booster($"icon_bubblepass_{kind}", tone, arrows: 1, hasPass: true), Booster($"icon_booster_pre_{kind}", tone, arrows: 2, hasPass: true),
    ];

    private static Sprite Booster(string name, Tone tone, int arrows, bool hasPass = false, float alpha = 1) =>
        SupplyArt.Boxed(SupplyArt.Common + name, canvas =>
    {
        // Has to be in place before the first shape, as it applies to what is drawn while it
        // lasts.
        using var faded = canvas.Faded(alpha);
        canvas.Toy(Circle(0, 2, 28), tone, 2.4f, 4);
        // Spreads the arrows evenly around y = 2: one sits at 2, two at -5.5 and 9.5.
        for (var arrow = 0; arrow < arrows; arrow++)
            canvas.Toy(Tube("M-12,6 L0,-6 L12,6", 7).Moved(0, 2 + (arrow - (arrows - 1) / 2f) * 15), Foam, 2, 1);
        if (hasPass)
            canvas.Toy(Crown.At(19, -22, .9f), Grape, 2, 2);
    });

    private static void DrawLike(SKCanvas canvas)
    {
        canvas.Toy(Svg("M-13,-2 C-5,-8 -3,-16 -2,-25 C8,-27 10,-16 7,-7 L22,-7 C30,-6 29,2 27,6 L22,22 C21,26 17,26 14,26 L-13,24 Z").Puffed(1), Sun, 3, 3);
        canvas.Toy(Rect(-29, -5, 14, 33, 4), Blue, 3, 2);
    }

    private static void DrawFollow(SKCanvas canvas)
    {
        canvas.Toy(Circle(-8, -14, 13).With(Svg("M-30,27 C-30,-6 14,-6 14,27 Z")), Blue, 3, 3);
        // The plus overlaps the shoulder, so it comes after the figure.
        canvas.Toy(Tube("M18,-4 L18,20 M6,8 L30,8", 8), Leaf, 3, 1.5f);
    }

    private static void DrawReport(SKCanvas canvas)
    {
        canvas.Toy(Tube("M-20,29 L-20,-26", 6), Wood, 3, 1);
        canvas.Toy(Svg("M-17,-25 Q-4,-32 5,-24 T28,-23 L28,6 Q14,13 5,5 T-17,4 Z"), Coral, 3, 3);
    }

    /// <summary>Draws a tile that repeats, so nothing touches its edges.</summary>
    private static void DrawConfetti(SKCanvas canvas)
    {
        Tone[] tones = [Sun, Coral, Pink, Teal, Grape, Foam];
        for (var piece = 0; piece < 64; piece++)
        {
            // Each piece has its own cell in a grid of 8 by 8, 100 units wide. It stays at least
            // 14 from the cell's edge, and the largest, a star of radius 11 at scale 1.2, needs
            // about 13. Larger pieces would be cut off where the tile repeats.
            var (x, y) = (piece % 8 * 100 + 14 + 72 * Scatter(piece), piece / 8 * 100 + 14 + 72 * Scatter(piece + 100));
            using var placed = canvas.At(x, y, .7f + .5f * Scatter(piece + 300), 180 * Scatter(piece + 200));
            // The star is tested first, so piece 15 is a star although 3 divides it too. With six
            // tones, multiplying by 7 gives the same remainder as the piece itself, so colours
            // follow in order and the circles, at multiples of 3, are Sun or Teal.
            canvas.Fill(piece % 5 == 0 ? PuffyStar(0, 0, 11, 5.5f) : piece % 3 == 0 ? Circle(0, 0, 5)
                : Rect(-9, -4, 18, 8, 2), tones[piece * 7 % tones.Length].Base);
        }
    }

    /// <inheritdoc cref="DrawConfetti"/>
    private static void DrawBubbles(SKCanvas canvas)
    {
        for (var bubble = 0; bubble < 16; bubble++)
        {
            // The centre keeps 32 units from the cell's edge, enough for the largest radius of 29
            // and half the outline's width.
            var (x, y) = (bubble % 4 * 100 + 32 + 36 * Scatter(bubble), bubble / 4 * 100 + 32 + 36 * Scatter(bubble + 30));
            var radius = 7 + 22 * Scatter(bubble + 60);
            canvas.Fill(Circle(x, y, radius), Rgb(0xFFFFFF, .09f));
            canvas.Stroke(Circle(x, y, radius), Rgb(0xFFFFFF, .14f), 2);
            // The glint is placed and sized by the radius, so it sits at the upper left in bubbles
            // of any size.
            canvas.Fill(Oval(x - radius * .4f, y - radius * .45f, radius * .26f, radius * .15f, -35), Rgb(0xFFFFFF, .3f));
        }
    }

    /// <inheritdoc cref="DrawConfetti"/>
    private static void DrawRain(SKCanvas canvas)
    {
        // A drop ends at most 96 across and 94 down in its cell of 100, so none crosses into the
        // next.
        for (var drop = 0; drop < 16; drop++)
            canvas.Fill(Rect(drop % 4 * 100 + 4 + 88 * Scatter(drop), drop / 4 * 100 + 4 + 60 * Scatter(drop + 40), 4, 30, 2), Rgb(0xDDF1FF, .6f));
    }

    private static void DrawPyramid(SKCanvas canvas)
    {
        Tone[] tones = [Blue, Teal, Leaf, Tangerine, Sun];
        // Built from the bottom up: each step is 62 higher and 56 narrower than the last, from 320
        // wide down to 96. Another tone in the list adds a step, for which the crown would have to
        // move.
        foreach (var (step, tone) in tones.Index())
            canvas.Toy(Rect(-160 + step * 28, 130 - step * 62, 320 - step * 56, 62, 14), tone, 3, 7);
        canvas.Toy(Crown.At(0, -158, 2.6f), Sun, 3, 4);
        canvas.Twinkle(-74, -150, 1);
        canvas.Twinkle(84, -112, .7f);
    }

    private static void DrawSeasonMark(SKCanvas canvas)
    {
        // Five leaves, 28 units from the centre, are turned from 65 to -39 degrees to form one
        // branch; mirroring it gives the other.
        var laurel = Union(Enumerable.Range(0, 5).Select(leaf => Oval(28, 0, 4, 8, 25).Turned(65 - leaf * 26, 0, 0)));
        canvas.Toy(laurel.With(laurel.Mirrored()), Leaf, 1.4f, 1.5f);
        canvas.Toy(Shield.At(0, 1, 1.9f), Sun, 1.6f, 3);
        // The same shield, smaller and on the same centre, leaves the gold one visible as a rim.
        canvas.Toy(Shield.At(0, 1, 1.55f), Grape, 1, 3);
        canvas.Toy(Crown.At(0, -26, .6f), Sun, 1.4f, 1.5f);
    }

    private static void DrawTrophy(SKCanvas canvas)
    {
        // The handles come first, so the cup covers their inner ends.
        canvas.Toy(Tube("M-18,-19 C-34,-21 -30,2 -12,2 M18,-19 C34,-21 30,2 12,2", 4), Sun, 2, 1);
        canvas.Toy(Cup.At(0, -3, 1.45f), Sun, 2, 4);
        canvas.Toy(Rect(-19, 21, 38, 11, 3), Grape, 2, 2);
        canvas.Print(PuffyStar(0, -12, 10, 5), Sun);
        canvas.Twinkle(27, 18);
    }
}
