using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;
using static Kiv.Forge.Drawing.Palette;
using static Kiv.Forge.Drawing.Shapes;

namespace Kiv.Forge.Match;

enum Way { Up, Left, Right, Down }

/// <summary>
/// The water of a burst. An arm is one long strip with its pivot in the middle of its last cell. The game shows only the
/// part that the water has reached. When several bursts join, each layer is drawn for all their arms before the next
/// one, so that no outlines appear between them.
/// </summary>
static class Water
{
    const float Cell = 64;

    /// <summary>The number of cells from the middle of a burst to its last one, for the strongest bubble.</summary>
    public const int LongestArm = 9;

    /// <summary>Keeps strips smaller than 1024 pixels. Larger pictures can't share a texture with others.</summary>
    const float StripScale = 1.5f;

    static readonly SKColor Line = Mix(Blue.Dark, Ink, .42f);
    static readonly SKColor Wall = Rgb(0x58C3F3);
    static readonly int[] Sides = [-1, 1];

    /// <summary>A direction. With it, the code can draw every arm as if it ran to the right.</summary>
    readonly record struct Ray(SKPoint Start, Way Way)
    {
        int StepX => Way switch { Way.Right => 1, Way.Left => -1, _ => 0 };
        int StepY => Way switch { Way.Down => 1, Way.Up => -1, _ => 0 };

        /// <summary>Creates a ray that ends in the pivot.</summary>
        public static Ray To(Way way, float length)
        {
            var ray = new Ray(default, way);
            return ray with { Start = ray.Point(-length) };
        }

        public SKPoint Point(float along, float across = 0) =>
            new(Start.X + StepX * along - StepY * across, Start.Y + StepY * along + StepX * across);

        public SKPath Circle(float along, float across, float radius)
        {
            var middle = Point(along, across);
            return Shapes.Circle(middle.X, middle.Y, radius);
        }

        public SKPath Bar(float length, float radius)
        {
            var end = Point(length);
            return Edges(Math.Min(Start.X, end.X) - radius, Math.Min(Start.Y, end.Y) - radius,
                Math.Max(Start.X, end.X) + radius, Math.Max(Start.Y, end.Y) + radius, radius);
        }
    }

    // ---- the list of sprites

    public static IEnumerable<Sprite> Sprites(string folder)
    {
        foreach (var way in Enum.GetValues<Way>())
        {
            var name = way.ToString().ToLowerInvariant();
            foreach (var blocked in new[] { false, true })
            {
                const float length = (LongestArm + 2) * Cell; // a little more than is kept, or the round start would show
                var ray = Ray.To(way, length);
                var foam = Union(Foam(ray, length, blocked));
                var channel = Channel(ray, length, blocked);
                var file = $"{folder}/{(blocked ? "blocked" : "arm")}_{name}";
                yield return new(file + "_edge", canvas => DrawEdge(canvas, foam)) { Frame = Strip(way), Scale = StripScale };
                yield return new(file + "_foam", canvas => DrawFoam(canvas, foam)) { Frame = Strip(way), Scale = StripScale };
                yield return new(file + "_stream", canvas => DrawChannel(canvas, channel)) { Frame = Strip(way), Scale = StripScale };
            }
            yield return new($"{folder}/tip_{name}", canvas => DrawTip(canvas, way));
            yield return new($"{folder}/splash_{name}", canvas => DrawSplash(canvas, way));
        }
        yield return new(folder + "/streaks", DrawStreaks) { Frame = new(-16, -Cell, 16, LongestArm * Cell), Scale = StripScale };

        var (flower, heart) = (Union(Flower(35, 34, 13, 22.345f)), Union(Flower(29, 23, 11, 0)));
        yield return new(folder + "/centre_edge", canvas => DrawEdge(canvas, flower));
        yield return new(folder + "/centre_foam", canvas => DrawFoam(canvas, flower));
        yield return new(folder + "/centre_stream", canvas => DrawChannel(canvas, heart));
        yield return new(folder + "/crown", DrawCrown);
        for (int i = 1; i <= 4; i++)
        {
            int seed = i;
            yield return new($"{folder}/puddle_{i}", canvas => DrawPuddle(canvas, seed));
        }
        yield return new(folder + "/drop", canvas => Drop(canvas, 0, 0, 5));
    }

    /// <summary>The frame for the longest arm, from the middle of the burst to a little beyond the last cell.</summary>
    static SKRect Strip(Way way)
    {
        const float back = LongestArm * Cell, ahead = 52, up = 44, down = 60, aside = 50;
        return way switch
        {
            Way.Right => new(-back, -up, ahead, down),
            Way.Left => new(-ahead, -up, back, down),
            Way.Down => new(-aside, -back, aside, ahead + 12),
            _ => new(-aside, -ahead, aside, back),
        };
    }

    // ---- shapes

    static IEnumerable<SKPath> Flower(float radius, float distance, float lobe, float turn)
    {
        yield return Circle(0, 0, radius);
        for (int i = 0; i < 8; i++)
        {
            var (sin, cos) = SinCos(turn + i * 45);
            yield return Circle(distance * cos, distance * sin, lobe);
        }
    }

    /// <summary>The white outline of an arm. Its lobes repeat after each cell.</summary>
    static IEnumerable<SKPath> Foam(Ray ray, float length, bool blocked)
    {
        yield return ray.Bar(length - 8, 20);

        float[] lobes = [9.5f, 7.5f, 10.5f, 8];
        int step = 0;
        for (float along = 24; along < length - 8; along += 16, step++)
            foreach (int side in Sides)
            {
                int lobe = (step + (side > 0 ? 2 : 0)) % 4;
                yield return ray.Circle(along, side * (16.5f + lobe % 2 * 1.5f), lobes[lobe]);
            }

        if (blocked)
            foreach (var (across, radius) in new[] { (-1.9f, 7.5f), (-1, 11), (0, 12), (1, 11), (1.9f, 7.5f) })
                yield return ray.Circle(length - 4, across * 13, radius);
        else
        {
            yield return ray.Circle(length - 2, 0, 25);
            foreach (int side in Sides)
            {
                yield return ray.Circle(length - 14, side * 18, 14);
                yield return ray.Circle(length + 12, side * 13, 12.5f);
            }
            yield return ray.Circle(length + 20, 0, 10);
        }
    }

    /// <summary>The blue water inside an arm. Its edge is a little uneven.</summary>
    static SKPath Channel(Ray ray, float length, bool blocked)
    {
        const float radius = 14.5f;
        length -= blocked ? 12 : 2;
        List<SKPath> parts = [ray.Bar(length, radius)];
        int side = 3;
        for (float along = 28; along < length - 4; along += 32, side = -side)
            parts.Add(ray.Circle(along, side, radius + .5f));
        if (!blocked)
            parts.Add(ray.Circle(length, 0, radius + 1.5f));
        return Union(parts);
    }

    // ---- layers

    /// <summary>The foam with a side wall that is 8 units high, which makes the water look heavy.</summary>
    static SKPath Raised(SKPath foam) => Union(foam, foam.Moved(0, 4), foam.Moved(0, 8));

    static void DrawEdge(SKCanvas canvas, SKPath foam)
    {
        canvas.Fill(foam.Moved(6, 13), GroundShade.Alpha(.34f), 4);
        canvas.Stroke(foam, Blue.Light.Alpha(.65f), 16, 5); // wet ground
        canvas.Stroke(Raised(foam), Line, 5.2f);
    }

    static void DrawFoam(SKCanvas canvas, SKPath foam)
    {
        canvas.Fill(Raised(foam), Wall);
        var top = foam.Moved(0, -1);
        canvas.Fill(top, FoamWhite);
        canvas.Rim(top, -1.5f, -4, 2.2f, Rgb(0x7FD4F7, .922f));
        canvas.Rim(top, -.5f, -1.2f, .5f, Rgb(0x9ADFFB));
    }

    static void DrawChannel(SKCanvas canvas, SKPath channel)
    {
        canvas.Stroke(channel, Rgb(0x55C4F4), 3.5f);
        canvas.Fill(channel, Blue);
        canvas.Rim(channel, 2, 5, 2.4f, Blue.Dark.Alpha(.85f));
        canvas.Rim(channel, -1.5f, -3, 1.6f, Rgb(0x7FE0FF, .785f));
    }

    // ---- what moves over an arm

    /// <summary>
    /// Draws streaks in three lanes, which repeat after each cell. They have different lengths,
    /// since equal ones would look like a conveyor belt.
    /// </summary>
    static void DrawStreaks(SKCanvas canvas)
    {
        var pale = Rgb(0x9FE8FF);
        (float Head, float Across, float Tail, float Radius, SKColor Color)[] streaks =
        [
            (30, -8, 24, 2.6f, pale), (62, 7.5f, 30, 2.8f, pale),
            (48, -1, 34, 4.2f, White), (76, -8.5f, 20, 3, White), (33, 8.5f, 17, 2.4f, White),
        ];
        for (float cell = -LongestArm - 2; cell <= 2; cell++)
            foreach (var streak in streaks)
                using (canvas.At(streak.Across, -cell * Cell - streak.Head, 1, -90))
                    canvas.Fill(Streak(streak.Tail, streak.Radius), streak.Color);
    }

    /// <summary>A streak with a round head and a long tail, which shows where the water runs.</summary>
    static SKPath Streak(float tail, float radius) => Build(path =>
    {
        path.MoveTo(-tail, 0);
        path.CubicTo(-tail * .5f, -radius * .5f, -radius * 1.5f, -radius, 0, -radius);
        path.ArcTo(new SKRect(-radius, -radius, radius, radius), -90, 180, false);
        path.CubicTo(-radius * 1.5f, radius, -tail * .5f, radius * .5f, -tail, 0);
        path.Close();
    });

    /// <summary>Draws the white front of an open arm, and the drops that fly ahead of it.</summary>
    static void DrawTip(SKCanvas canvas, Way way)
    {
        var ray = new Ray(default, way);
        var front = ray.Point(1);
        using (canvas.At(front.X, front.Y, 1, TurnFromRight(way)))
            canvas.Fill(Circle(-4, 0, 13.5f).Without(Circle(-9.5f, 0, 14.5f)), White);
        foreach (var (ahead, across, radius) in new[]
            { (35, -13, 4.6f), (41, 3, 5.6f), (33, 17, 3.6f), (50, -6, 3), (47, 14, 2.6f), (17, -30, 3), (12, 30, 3.4f) })
        {
            var place = ray.Point(ahead, across);
            Drop(canvas, place.X, place.Y - 3, radius);
        }
    }

    /// <summary>Draws drops that fly off the object which has stopped the water.</summary>
    static void DrawSplash(SKCanvas canvas, Way way)
    {
        var ray = new Ray(default, way);
        for (int i = 0; i < 4; i++)
        {
            float chance = Scatter((int)way * 17 + i * 3.3f);
            var place = ray.Point(-14 - chance * 8, (i - 1.5f) * 19);
            Drop(canvas, place.X, place.Y - 8, 2.6f + chance * 2.6f);
        }
    }

    static float TurnFromRight(Way way) => way switch { Way.Right => 0, Way.Down => 90, Way.Left => 180, _ => 270 };

    static void Drop(SKCanvas canvas, float x, float y, float radius)
    {
        canvas.Fill(Oval(x + 2, y + 8, radius, radius * .5f), GroundShade.Alpha(.25f), 1);
        canvas.Fill(Circle(x, y, radius + 1.5f), Mix(Blue.Dark, Ink, .3f));
        canvas.Fill(Circle(x, y, radius), Rgb(0x7BDCFF));
        canvas.Fill(Circle(x - radius * .25f, y - radius * .3f, radius * .5f), White);
    }

    // ---- the centre

    /// <summary>Draws a raised flower of foam with a bright middle, seen from above.</summary>
    static void DrawCrown(SKCanvas canvas)
    {
        const float y = 3;
        canvas.Fill(Circle(0, y - 4, 54), Rgb(0xF2FDFF, .667f), 8);
        var foam = CrownShape(0, y, 34, 11.5f, 8, .06f);
        var top = foam.Moved(0, -9);
        var body = Union(foam, top, foam.Moved(0, -4));
        canvas.Stroke(body, Line, 5.4f);
        canvas.Fill(body, Wall);
        canvas.Fill(top, White);
        canvas.Rim(top, -1.5f, -4, 2.2f, Rgb(0x8FDCFA, .922f));
        DrawHeart(canvas, 0, y - 9);

        foreach (var (right, down, radius) in new[]
        {
            (-47, -30, 6), (-22, -52, 4.4f), (9, -55, 6.4f), (40, -41, 4.8f), (52, -22, 3.4f),
            (-57, -12, 3.4f), (45, 30, 5), (-44, 31, 4.4f), (-33, -45, 2.8f), (25, -57, 3),
        })
            Drop(canvas, right, y - 9 + down + 6, radius);
    }

    static void DrawHeart(SKCanvas canvas, float x, float y)
    {
        var water = CrownShape(x, y, 24, 6.5f, 22, .05f);
        canvas.Stroke(water, Rgb(0x55C4F4), 3);
        canvas.Fill(water, Radial(x, y, 30, [White, Rgb(0xC9F4FF), Blue, Rgb(0x1F96DF)], [.12f, .4f, .8f, 1]));
        for (int i = 0; i < 12; i++)
        {
            var (sin, cos) = SinCos(i * 30 + 8);
            bool strong = i % 2 == 0;
            float inner = 11, outer = strong ? 25 : 20, middle = (inner + outer) / 2;
            var ray = Curve(
                x + inner * cos, y + inner * .9f * sin,
                x + middle * cos, y + middle * .9f * sin,
                x + outer * cos, y + outer * .9f * sin);
            canvas.Stroke(ray, White, strong ? 4.4f : 3);
        }
        canvas.Fill(Circle(x, y, 13), White, 2);
        canvas.Fill(Circle(x, y, 7), Rgb(0xFFF2A8), 2.5f);
    }

    /// <summary>
    /// Creates a shape of twelve lobes. Every second one is larger and farther out. The shape is a
    /// little flat, since the ground is seen at an angle.
    /// </summary>
    static SKPath CrownShape(float x, float y, float radius, float lobe, float turn, float uneven)
    {
        List<SKPath> parts = [Oval(x, y, radius, radius * .9f)];
        for (int i = 0; i < 12; i++)
        {
            var (sin, cos) = SinCos(turn + i * 30);
            float distance = i % 2 == 0 ? 1 + uneven : 1 - uneven;
            parts.Add(Circle(x + radius * distance * cos, y + radius * distance * .9f * sin, lobe * (i % 2 == 0 ? 1.12f : .9f)));
        }
        return Union(parts);
    }

    // ---- after the burst

    /// <summary>Draws a puddle. It has no outline, since it is harmless.</summary>
    static void DrawPuddle(SKCanvas canvas, int seed)
    {
        float x = Scatter(seed) * 8 - 4, y = Scatter(seed + 3) * 6 - 2;
        int side = seed % 2 == 0 ? 1 : -1;
        var water = Union(
            Oval(x, y, 25, 18),
            Oval(x + 15 * side, y + 9, 14, 10),
            Oval(x - 16 * side, y - 8, 12, 8),
            Circle(x + 30 * side, y - 11, 3.6f),
            Oval(x + 4 * side, y - 11, 13, 9));
        canvas.Stroke(water, White.Alpha(.85f), 5);
        canvas.Fill(water, Rgb(0x7FD8FA));
        canvas.Rim(water, 2, 3.2f, 1.6f, Rgb(0x2D9FE0, .667f));
        canvas.Rim(water, -1.5f, -2, .9f, White.Alpha(.9f));
        canvas.Fill(Oval(x - 9, y - 5, 7, 2.8f, -15), White.Alpha(.95f));
        canvas.Fill(Circle(x + 3, y - 7, 1.7f), White.Alpha(.95f));
    }
}
