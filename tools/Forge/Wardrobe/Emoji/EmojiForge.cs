/*
 * Renders short looping films of each character and item icons for those that are not built in.
 * Make builds one painter per character and describes the sprites, whose callbacks all lead to
 * Draw. Draw turns the frame number into a swing, renders the posed figure with it, cuts off its
 * lower edge and lets the kind's own method add marks on top. Each pose begins with Copy, so that
 * its turns do not change the shared pose.
 */
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Drawing;
using Kiv.Forge.Wardrobe.Tailoring;
using SkiaSharp;
using static Kiv.Forge.Characters.Solids.Bone;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe.Emoji;

/// <summary>The characters' emoji: six short films for each character, with four frames each.</summary>
internal static class EmojiForge
{
    private const int Size = 160, Frames = 4;

    /// <summary>
    /// Every player has the first emoji. The others are items, whose ids contain the character and the place in the list.
    /// </summary>
    private const int BuiltIn = 4, FirstItem = 12000000;

    /// <summary>For each frame, pose and extras get a swing of 0, 1, 0 or -1.</summary>
    private static readonly (string Name, Expression Mood, Func<float, Pose> Pose, Action<SKCanvas, float> Extras)[] Kinds =
    [
        ("hello", Expression.Joy, swing => Poses.Wave.Copy().Turn(ArmRight, 0, 0, 10).Turn(ForearmRight, 0, 0, 26 * swing).Turn(Head, 0, 0, 3 * swing), Hello),
        ("laugh", Expression.Laugh, swing => Poses.Shy.Copy().Turn(Head, -8, 0, 8 + 8 * swing).Squash(1 + 0.03f * swing * swing), Laugh),
        ("help", Expression.Scared, swing => Poses.Trapped.Copy().Turn(Root, 0, 0, 5 * swing - 14).Turn(ArmLeft, 0, 0, 16 * swing), Help),
        ("sorry", Expression.Cry, swing => Poses.Shy.Copy().Turn(Head, 3 + 3 * swing, 0, 8).Turn(EarLeft, 0, 0, -16).Turn(EarRight, 0, 0, 16), Sorry),
        ("love", Expression.Love, swing => Poses.Shy.Copy().Turn(Head, -5, 0, 8 + 9 * swing), Love),
        ("proud", Expression.Smug, swing => Poses.HandsOnHips.Copy().Turn(Head, -4 - 3 * swing, 8), Proud),
    ];

    [Forge("emoji", "tools/Forge/Characters", "tools/Forge/Drawing", "tools/Forge/Wardrobe/Tailoring/ItemIcon.cs")]
    private static void Make(ForgeContext context)
    {
        // Only characters with ids below 1000 get emoji.
        foreach (var who in Character.All.Where(character => character.Id < 1000))
        {
            var painter = new FigurePainter(who.Build(who.Cloth), new FaceImage(who.Face, 256), who.Team);
            // Files count frames from 1, while Draw counts from 0. Only the kinds from BuiltIn on
            // get an icon, which shows frame 0. Its id is made of character and place: character 3
            // with "love", the fifth kind, gives 12000305. Changing the order of Kinds therefore
            // changes which emoji an item id shows.
            SpriteWriter.Write(context,
            [
                .. from kind in Kinds.Index()
                   from frame in Enumerable.Range(0, Frames)
                   select new Sprite($"ingame/emoji/images/{who.Name}/{kind.Item.Name}/{frame + 1}", canvas => Draw(canvas, painter, kind.Index, frame))
                   { Frame = SKRect.Create(-Size / 2, -Size / 2, Size, Size), Scale = 1 },
                .. from kind in Enumerable.Range(BuiltIn, Kinds.Length - BuiltIn)
                   select ItemIcon.Of(FirstItem + who.Id * 100 + kind + 1, canvas => Draw(canvas, painter, kind, 0), Size) with { Scale = 1 },
            ]);
        }
    }

    private static void Draw(SKCanvas canvas, FigurePainter painter, int kind, int frame)
    {
        // Four frames are one full turn of the sine, so the step from the last frame back to the
        // first is as large as the others and the film loops evenly.
        var swing = MathF.Sin(frame * MathF.Tau / Frames);
        // Wide heads are drawn smaller, so that their ears fit.
        var scale = MathF.Min(146, 70 / painter.HeadReach);
        // The scale stays at 146 until HeadReach passes about 0.48, which is 70 / 146. A reach of
        // 0.56 gives 125.
        using var figure = painter.Draw(Kinds[kind].Pose(swing), Kinds[kind].Mood,
            new() { Width = Size, Height = Size, Scale = scale, Centre = new(0, 0.68f), Yaw = -6, Pitch = 4, LiveLight = true, Outline = 0.026f, Samples = 2 });
        // The legs are cut off in a curve, as on a sticker.
        using (canvas.Inside(Rect(-Size / 2, -Size / 2, Size, Size * 0.6f).With(Oval(0, 16, 80, 63))))
            canvas.DrawBitmap(figure, -Size / 2, -Size / 2, SKSamplingOptions.Default);
        // The clip has ended by now, so the extras lie over the figure and are not cut by its
        // curve.
        Kinds[kind].Extras(canvas, swing);
    }

    private static void Mark(SKCanvas canvas, SKPath shape, Tone tone) => canvas.Toy(shape, tone, 2, 1.6f);

    /// <summary>
    /// The two arcs move sideways together, between 1 and 5 units to the right.
    /// </summary>
    private static void Hello(SKCanvas canvas, float swing) =>
        Mark(canvas, Tube("M-62 8 Q-68 20 -62 32 M-71 2 Q-79 20 -71 38", 3).Moved(3 + 2 * swing, 0), Sun);

    private static void Laugh(SKCanvas canvas, float swing)
    {
        // One set of lines serves both sides. The mirrored one moves against the other: at a swing
        // of 1 the right side is 4 lower and the left side 4 higher.
        var lines = Tube("M54 -34 L64 -46 M60 -20 L74 -26 M62 -6 L74 -4", 4);
        Mark(canvas, lines.Moved(0, 4 * swing), Tangerine);
        Mark(canvas, lines.Mirrored().Moved(0, -4 * swing), Tangerine);
    }

    private static void Help(SKCanvas canvas, float swing)
    {
        // Width and height change in opposite ways, 77 by 73 at a swing of 1 and 73 by 77 at -1,
        // so the bubble wobbles without growing. The gradient's radius of 77 matches the largest
        // reach, and its nearly clear middle leaves the character visible.
        var bubble = Oval(0, 0, 75 + 2 * swing, 75 - 2 * swing);
        canvas.Fill(bubble, Painting.Radial(0, 0, 77, [Blue.Light.Alpha(0), Blue.Light.Alpha(.1f), Blue.Base.Alpha(.7f)], [0, .72f, 1]));
        canvas.Stroke(bubble, Blue.Dark, 3.5f);
        canvas.Shine(-44, -44, 13, 6, -45);
        // The exclamation mark rocks between 4 and 16 degrees around the centre of its dot, so the
        // dot stays in place.
        Mark(canvas, Union(Polygon(52, -72, 70, -72, 65, -36, 57, -36).Rounded(5), Circle(61, -24, 6)).Turned(10 + 6 * swing, 61, -24), Coral);
    }

    private static void Sorry(SKCanvas canvas, float swing)
    {
        // The side is also a factor in the height, so the drops take turns: at a swing of 1 the
        // right one is at 36 and the left one at 16.
        foreach (var side in new[] { -1, 1 })
            Mark(canvas, Teams.Drop(side * (58 + 4 * swing), 26 + 10 * swing * side, 10), Blue);
    }

    private static void Love(SKCanvas canvas, float swing)
    {
        // The first heart grows while the others shrink: a swing of 1 gives sizes 20, 9.5 and 8.
        // Each tilted heart turns around its own centre, so the tilt does not move it.
        Mark(canvas, Teams.Heart(56, -50, 17 + 3 * swing).Turned(14, 56, -50), Coral);
        Mark(canvas, Teams.Heart(-60, -30, 12 - 2.5f * swing).Turned(-16, -60, -30), Pink);
        Mark(canvas, Teams.Heart(56, 46, 10 - 2 * swing), Pink);
    }

    private static void Proud(SKCanvas canvas, float swing)
    {
        // The large star shines while the small ones fade: their outer sizes are 22, 10 and 7 at a
        // swing of 1, and 14, 16 and 11 at -1.
        Mark(canvas, Star(57, -38, 18 + 4 * swing, 6, 4), Sun);
        Mark(canvas, Star(-60, 34, 13 - 3 * swing, 4.5f, 4), Sun);
        Mark(canvas, Star(62, 44, 9 - 2 * swing, 3, 4), Paper);
    }
}
