/*
 * Renders the film frame by frame and writes it as a video clip. Every frame depends only on its
 * time: Tiko, Pebble and Twirla map that time to an actor, and Shoot draws scenery, water, actors,
 * drops and logo over each other. That independence lets the frames render in parallel. They share
 * the two background bitmaps and the caches of painters and painted figures, because painting a
 * figure anew for each frame would repeat much work.
 */
using System.Collections.Concurrent;
using Kiv.Engine.Drawing;
using Kiv.Forge.Characters.Faces;
using Kiv.Forge.Characters.Motion;
using Kiv.Forge.Characters.Pictures;
using Kiv.Forge.Drawing;
using Kiv.Forge.Interface;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Title;

/// <summary>
/// The film at the first start, which shows the game in ten seconds. Tiko leaves a bubble that catches Pebble, and Twirla frees Pebble.
/// </summary>
static class Opening
{
    /// <summary>
    /// Rate is in frames per second and also sets the pace of the running poses in Run.
    /// </summary>
    const int Rate = 15, Strides = 6;
    /// <summary>
    /// Seconds from the start, in rising order. OpeningSound reads them too, so moving one moves
    /// picture and sound together. The plain numbers in the actors' timelines do not follow: Placed
    /// + .5 has to stay below 3, Burst above 3.6 and Freed above 5.5.
    /// </summary>
    public const float Length = 10, Placed = 1.7f, Burst = 4.3f, Freed = 6.6f, LogoComes = 7.4f;
    const float PictureScale = .8f;
    const float Ground = 620, Height = 270, BubbleX = 640, CaughtX = 790;

    /// <summary>Places beyond the left and right edge of the widest window.</summary>
    const float OutLeft = -330, OutRight = 1610;

    /// <summary>
    /// The area that is drawn. The 1280 x 720 units in its middle are always visible, and the rest fills wider and higher windows.
    /// </summary>
    static readonly SKRect Whole = new(-200, -120, 1480, 840);

    /// <summary>
    /// Built once, so that all runners share these six poses, which are part of the key in Figures.
    /// </summary>
    static readonly Pose[] Running = [.. Enumerable.Range(0, Strides).Select(Stride)];
    static readonly ConcurrentDictionary<string, Lazy<FigurePainter>> Painters = [];
    /// <summary>
    /// GetOrAdd may call its factory twice when threads race, but only one Lazy is stored, so each
    /// figure is painted once. Frames share these bitmaps, so no frame may dispose one.
    /// </summary>
    static readonly ConcurrentDictionary<(string, Pose, Expression, float), Lazy<SKBitmap>> Figures = [];

    [Forge("opening", "tools/Forge/Drawing", "tools/Forge/Interface/Landscape.cs", "tools/Forge/Interface/Props.cs", "tools/Forge/Characters/Cast")]
    static void Make(ForgeContext context)
    {
        using var beach = SpriteWriter.Render(new("beach", TitleArt.DrawScenery) { Frame = Whole, Scale = PictureScale }, out _);
        using var logo = SpriteWriter.Render(new("logo", Logo.Draw) { Frame = new(-320, -180, 320, 180), Scale = 1 }, out _);
        // Makes 150 frames, from 0 to about 9.93 seconds. The query is lazy and runs when the clip
        // collects it, while both bitmaps are still alive, and AsOrdered keeps the frames in
        // sequence.
        var frames = Enumerable.Range(0, (int)(Length * Rate)).AsParallel().AsOrdered().Select(frame => Shoot((float)frame / Rate, beach, logo));
        using var file = context.Create("video/opening" + VideoClip.Extension);
        new VideoClip(Rate, [.. frames]).Write(file);
    }

    /// <summary>
    /// The cosine gives shares of 0, .25, .75, 1, .75 and .25, so the legs swing to the mirrored
    /// pose and back, and step 5 leads into step 0 without a jump.
    /// </summary>
    static Pose Stride(int step) => Pose.Lerp(Poses.Run, Poses.Run.Mirror(), (1 - MathF.Cos(step * MathF.Tau / Strides)) / 2);

    /// <summary>
    /// Progress from 0 to 1, held at the ends: Share(4.65, 4.3, 5) is .5. The two times must
    /// differ, since their difference is the divisor.
    /// </summary>
    static float Share(float time, float from, float to) => Math.Clamp((time - from) / (to - from), 0, 1);

    static byte[] Shoot(float time, SKBitmap beach, SKBitmap logo)
    {
        using var picture = SpriteWriter.Render(new("frame", Draw) { Frame = Whole, Scale = PictureScale }, out _);
        using var encoded = picture.Encode(SKEncodedImageFormat.Jpeg, 80);
        return encoded.ToArray();

        void Draw(SKCanvas canvas)
        {
            var smooth = new SKSamplingOptions(SKFilterMode.Linear);
            canvas.DrawBitmap(beach, Whole, smooth);
            DrawWater(canvas, time);
            foreach (var actor in new[] { Pebble(time), Twirla(time), Tiko(time) })
                TitleArt.Put(canvas, actor, Paint(actor));
            DrawDrops(canvas, BubbleX, Ground - 40, Share(time, Burst, Burst + .7f));
            DrawDrops(canvas, CaughtX, Ground - 170, Share(time, Freed, Freed + .7f));
            var come = time - LogoComes;
            // A damped swing: the scale starts at 0, overshoots to about 1.17 after a quarter of a
            // second and settles at .9. Before its time the logo has scale 0, because the formula
            // would grow wildly for negative values.
            using (canvas.At(640, 170, come < 0 ? 0 : .9f * (1 - MathF.Exp(-come * 5) * MathF.Cos(come * 13))))
                canvas.DrawBitmap(logo, new SKRect(-320, -180, 320, 180), smooth);
            // Black covers the picture fully at time 0, is gone by .4, and returns during the last
            // half second.
            canvas.Fill(Whole, SKColors.Black.Alpha(1 - Share(time, 0, .4f) + Share(time, Length - .5f, Length - .05f)));
        }
    }

    /// <summary>
    /// The first matching arm wins, so each one begins where the arm above ends. Each also starts
    /// at the x where the last one stopped (530, 200, 450), or Tiko would jump.
    /// </summary>
    static TitleArt.Actor Tiko(float time) => time switch
    {
        < Placed - .2f => Run("tiko", time, OutLeft, BubbleX - 110, 0, Placed - .2f),
        < Placed + .5f => Stand("tiko", Poses.HandsOnHips, Expression.Wink, BubbleX - 110, 20),
        < 3 => Run("tiko", time, BubbleX - 110, 200, Placed + .5f, 3),
        < Burst => Stand("tiko", Poses.Shy, Expression.Smug, 200, 35),
        < Freed => Hop(Stand("tiko", Poses.Cheer, Expression.Laugh, 200, 25), time - Burst),
        < Freed + .4f => Stand("tiko", Poses.Stand, Expression.Surprise, 200, 35),
        < LogoComes + .4f => Run("tiko", time, 200, 450, Freed + .4f, LogoComes + .4f),
        _ => Hop(Stand("tiko", Poses.Wave, Expression.Wink, 450, 8), time - LogoComes - .4f),
    };

    static TitleArt.Actor Pebble(float time) => time switch
    {
        < 3.6f => Run("pebble", time, OutRight, CaughtX, 2.1f, 3.6f),
        < Burst + .1f => Stand("pebble", Poses.Stand, Expression.Surprise, CaughtX, -35),
        < Freed => Stand("pebble", Poses.Trapped, Expression.Dizzy, CaughtX, -15) with
        {
            IsAfloat = true, Y = Ground - 70 * Share(time, Burst, Burst + .6f) + 12 * MathF.Sin((time - Burst) * 5),
        },
        _ => Hop(Stand("pebble", Poses.Cheer, Expression.Laugh, CaughtX - 110 * Share(time, Freed, LogoComes), -6), time - Freed + .2f),
    };

    static TitleArt.Actor Twirla(float time) => time < Freed
        ? Run("twirla", time, OutRight, 950, 5.5f, Freed)
        : Stand("twirla", Poses.HandsOnHips, Expression.Joy, 950 - 50 * Share(time, Freed, Freed + .3f), -18);

    static TitleArt.Actor Stand(string name, Pose pose, Expression face, float x, float yaw) => new(name, pose, face, x, Ground, Height, yaw);

    static TitleArt.Actor Run(string name, float time, float fromX, float toX, float from, float to) =>
        Stand(name, Running[(int)(time * Rate * .75f) % Strides], Expression.Joy, float.Lerp(fromX, toX, Share(time, from, to)), toX > fromX ? 62 : -62) with
        {
            Lift = 10 * MathF.Abs(MathF.Sin(time * 16)),
        };

    static TitleArt.Actor Hop(TitleArt.Actor actor, float time) => actor with { Lift = 34 * MathF.Abs(MathF.Sin(time * 7.2f)) };

    /// <summary>
    /// The key holds what changes the painted figure; place, lift and bubble are added later by
    /// TitleArt.Put. Height is left out because Stand gives every actor the same one.
    /// </summary>
    static SKBitmap Paint(TitleArt.Actor actor) => Figures.GetOrAdd((actor.Name, actor.Pose, actor.Face, actor.Yaw), _ => new(() =>
    {
        var painter = Painters.GetOrAdd(actor.Name, static name => new(() => TitleArt.PainterOf(name))).Value;
        // Threads may want different figures of one character at once, so they take turns with its
        // painter. Different characters can still be painted side by side.
        lock (painter)
            return TitleArt.Paint(painter, actor, .75f);
    })).Value;

    /// <summary>Draws the bubble, which swells faster and faster until its water runs out to both sides.</summary>
    static void DrawWater(SKCanvas canvas, float time)
    {
        if (time is >= Placed and < Burst)
        {
            var age = time - Placed;
            // The wobble's phase grows with the square of the age, so it gets ever quicker. The
            // centre lies one radius above the ground, which keeps the bubble standing on it.
            var radius = 48 * Share(age, 0, .15f) * (1 + .05f * age + .07f * MathF.Sin(age * (5 + 3 * age)));
            canvas.Fill(Oval(BubbleX, Ground, radius, 12), Shade.Alpha(.3f), 4);
            Props.Bubble(canvas, BubbleX, Ground - radius, radius + 1, Blue, 4);
        }
        if (time is < Burst or >= Burst + .8f)
            return;
        // The water spreads to 300 units on each side within .15 seconds, past Pebble at 150 but
        // short of Tiko at 440, and sinks between .4 and .8. The ovals lie at most 60 units apart
        // with a radius of 46, so they join into one band.
        var (reach, depth) = (70 + 230 * Share(time, Burst, Burst + .15f), 4 + 44 * (1 - Share(time, Burst + .4f, Burst + .8f)));
        canvas.Toy(Union(Enumerable.Range(-5, 11).Select(i =>
            Oval(BubbleX + i * reach / 5, Ground - depth, 46, depth * (1 + .25f * MathF.Sin(i * 2 + time * 22))))), Blue, 4, 8);
    }

    static void DrawDrops(SKCanvas canvas, float x, float y, float share)
    {
        // Draws nothing at a share of 0 or 1, that is, before and after the splash. The drops fan
        // out over the upper half, shrink as they fly, and fall with the square of the share.
        for (var i = 0; i < 16 && share is > 0 and < 1; i++)
        {
            var (sin, cos) = SinCos(-190 + i * 13);
            var reach = (220 + 200 * Scatter(i)) * share;
            Props.Bubble(canvas, x + cos * reach, y + sin * reach + 170 * share * share, 3 + (10 + 12 * Scatter(i + 30)) * (1 - share), Blue, 2);
        }
    }
}
