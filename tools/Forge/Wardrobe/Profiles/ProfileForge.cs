/*
 * Draws the square profile pictures: a coloured ground with a pattern, then a three-dimensional
 * portrait on top. Make turns the entries of Pictures into sprites and writes them together with
 * the sprites from Frames. An entry's position in the table reaches DrawGround as the number that
 * picks the pattern, and Portray as the side to which the figure turns. Drawing is centred on the
 * origin, so the frame runs from -128 to 128.
 */
using Kiv.Forge.Characters.Cast;
using Kiv.Forge.Characters.Creatures;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Wardrobe.Profiles;

/// <summary>The profile pictures that players can choose, and the frames around them.</summary>
internal static class ProfileForge
{
    private const int Size = 256;

    /// <summary>
    /// The order matters: the index picks pattern and side, so an entry inserted in the middle
    /// changes the look of those after it. Names must match a character or a creature.
    /// </summary>
    private static readonly (string Name, Expression Mood, Tone Ground)[] Pictures =
    [
        ("tiko", Expression.Joy, Sun), ("twirla", Expression.Smug, Teal), ("olo", Expression.Neutral, Blue), ("pebble", Expression.Laugh, Leaf),
        ("scoop", Expression.Neutral, Grape), ("fenn", Expression.Wink, Sun), ("marlo", Expression.Neutral, Salmon), ("hush", Expression.Love, Blue),
        ("conga", Expression.Joy, Tangerine), ("skiff", Expression.Brave, Teal), ("dot", Expression.Wink, Leaf), ("globo", Expression.Surprise, Pink),
        ("crab", Expression.Laugh, Sand), ("pim", Expression.Joy, Blue), ("nubi", Expression.Neutral, Pink), ("bean", Expression.Neutral, Grape),
        ("nova", Expression.Wink, Grape),
    ];

    [Forge("profiles", "tools/Forge/Characters", "tools/Forge/Drawing")]
    private static void Make(ForgeContext context) => SpriteWriter.Write(context,
    [
        .. Frames.Sprites(),
        .. Pictures.Select((picture, number) => new Sprite($"ui/commons/profileimages/image/slice/{picture.Name}", canvas =>
        {
            DrawGround(canvas, picture.Ground, number);
            // Even indexes give side -1 and odd ones 1, so neighbours look opposite ways. The
            // bitmap belongs to this callback, which disposes it after drawing.
            using var portrait = Portray(picture.Name, picture.Mood, number % 2 * 2 - 1);
            canvas.DrawBitmap(portrait, -Size / 2, -Size / 2, SKSamplingOptions.Default);
        })
        { Frame = SKRect.Create(-Size / 2, -Size / 2, Size, Size), Scale = 1 }),
    ]);

    /// <summary>Draws the ground with rays, dots or waves, in turn.</summary>
    private static void DrawGround(SKCanvas canvas, Tone tone, int number)
    {
        canvas.Fill(Rect(-Size, -Size, Size * 2, Size * 2), Radial(0, 0, Size * .7f, tone.Light, tone.Base));
        // One loop serves all three patterns, and passes that a pattern doesn't need fill an empty
        // path. Rays use 10 passes, 36 degrees apart. Dots use all 36 as six rows of six, with odd
        // rows shifted by 25, half a column. Waves use five, each cut by a copy 22 units lower so
        // that only a strip remains.
        for (var i = 0; i < 36; i++)
            canvas.Fill((number % 3) switch
            {
                0 when i < 10 => Polygon(0, 0, -32, -200, 32, -200).Turned(i * 36, 0, 0),
                1 => Circle(i % 6 * 50 - 135 + i / 6 % 2 * 25, i / 6 * 46 - 116, 11),
                2 when i < 5 => Wave(-150, i * 56 - 120, 300, 7, 70, 40).Without(Wave(-150, i * 56 - 98, 300, 7, 70, 60)),
                _ => new SKPath(),
            }, White.Alpha(.3f));
    }

    private static SKBitmap Portray(string name, Expression mood, int side)
    {
        var camera = new Camera { Width = Size, Height = Size, Scale = 250, Centre = new(0, 0.69f), Yaw = side * 12, Pitch = 4, LiveLight = true, Samples = 2 };
        var pose = Poses.Stand.Copy().Turn(Characters.Solids.Bone.Head, 0, 0, side * 6);
        if (Character.All.FirstOrDefault(one => one.Name == name) is { } who)
        {
            // Wide heads are drawn smaller, so that they fit into a round frame.
            var painter = new FigurePainter(who.Build(who.Cloth), new FaceImage(who.Face, 512), who.Team);
            // The limit takes effect above a HeadReach of 0.448: a reach of 0.56 gives a scale of
            // 200 instead of 250.
            return painter.Draw(pose, mood, camera with { Outline = 0.018f, Scale = MathF.Min(camera.Scale, 112 / painter.HeadReach) });
        }
        // Only names that no character has get here. First throws if no creature has the name
        // either. The fresh pose below leaves out the head tilt, but the camera's yaw still
        // applies.
        var pet = Creature.All.First(one => one.Name == name);
        return new FigurePainter(pet.Build(default), new FaceImage(pet.Face, 512))
            .Draw(new(), mood, camera with { Scale = 440, Centre = new(0, 0.27f), Outline = 0.011f });
    }
}
