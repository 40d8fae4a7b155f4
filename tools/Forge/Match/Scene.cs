using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;

namespace Kiv.Forge.Match;

/// <summary>Draws a moment of a match from single sprites, on a board of 15 x 11 cells.</summary>
static class Scene
{
    const float Cell = 64;

    /// <summary>The board as text: S is a solid block, B one that breaks, and U a bush.</summary>
    static readonly string[] Map =
    [
        "..BU.......UB..",
        ".S.B.S...S.B.S.",
        "B..............",
        ".BS.B.....B.SB.",
        "U.....S.S.....U",
        "UB............U",
        "..SB.S.U.S.BS..",
        "UB...........BU",
        "U....S...S.....",
        ".BS.B.....B.SB.",
        "B......B......B",
    ];

    static float X(float column) => BoardPicture.Middle(column, 0).X;
    static float Y(float row) => BoardPicture.Middle(0, row).Y;

    public static void Draw(SpriteStage stage, string theme) =>
        new BoardPicture(stage, theme, Map[0].Length, Map.Length)
        {
            Floor = (column, row) =>
            {
                int chance = (int)(Scatter(column * 31 + row * 7) * 15);
                return $"floor_{((column + row) % 2 == 0 ? "a" : "b")}{(chance is > 0 and < 8 ? $"_{chance + 1}" : "")}";
            },
            Objects = Objects,
            DrawWater = () => DrawWater(stage),
            DrawRow = row => DrawRow(stage, row),
        }.Draw();

    static readonly (float X, float Y, float Power, (Way Way, float Length, bool Blocked)[] Arms)[] Bursts =
    [
        (5, 5, 1, [(Way.Right, 3, false), (Way.Left, 3, false), (Way.Up, 2, false), (Way.Down, .62f, true)]),
        (8, 5, 1.1f, [(Way.Right, 2.55f, false), (Way.Down, 1.62f, false), (Way.Up, .62f, true)]),
    ];

    static void DrawWater(SpriteStage stage)
    {
        foreach (var (x, y) in new[] { (11, 8), (12, 8), (13, 8), (10, 8), (11, 7), (11, 9) })
            stage.Put("ingame/mark/danger", X(x), Y(y));

        foreach (var layer in new[] { "edge", "foam", "stream" })
            foreach (var burst in Bursts)
            {
                foreach (var arm in burst.Arms)
                    PutArm(stage, X(burst.X), Y(burst.Y), arm.Way, arm.Length, burst.Power, $"{(arm.Blocked ? "blocked" : "arm")}_{arm.Way}_{layer}");
                stage.Put($"ingame/burst/centre_{layer}", X(burst.X), Y(burst.Y), burst.Power);
            }
        foreach (var burst in Bursts)
            foreach (var arm in burst.Arms)
                PutFront(stage, X(burst.X), Y(burst.Y), arm.Way, arm.Length, burst.Power, arm.Blocked);
    }

    static void DrawRow(SpriteStage stage, int row)
    {
        foreach (var (column, team, fuse, heat) in BubblesIn(row))
            PutBubble(stage, X(column), Y(row), team, fuse, heat);
        foreach (var burst in Bursts.Where(burst => burst.Y == row))
            stage.Put("ingame/burst/crown", X(burst.X), Y(burst.Y), burst.Power == 1 ? 1 : 1.14f);
    }

    static (int Column, int Team, float Fuse, float Heat)[] BubblesIn(int row) => row switch
    {
        2 => [(2, 3, .82f, 0), (11, 0, .42f, 0)],
        8 => [(7, 1, .93f, 0), (11, 2, .07f, .75f)],
        _ => [],
    };

    static void PutArm(SpriteStage stage, float x, float y, Way way, float length, float power, string sprite)
    {
        float run = length * Cell;
        var (stepX, stepY) = Step(way);
        var behind = way switch
        {
            Way.Right => new SKRect(-run, -99, 99, 99),
            Way.Left => new SKRect(-99, -99, run, 99),
            Way.Down => new SKRect(-99, -run, 99, 99),
            _ => new SKRect(-99, -99, 99, run),
        };
        stage.Put("ingame/burst/" + sprite.ToLowerInvariant(), x + stepX * run, y + stepY * run, stepX == 0 ? power : 1, stepY == 0 ? power : 1, part: behind);
    }

    static void PutFront(SpriteStage stage, float x, float y, Way way, float length, float power, bool blocked)
    {
        float run = length * Cell;
        var (stepX, stepY) = Step(way);
        float turn = way switch { Way.Up => 0, Way.Right => 90, Way.Down => 180, _ => 270 };
        stage.Put("ingame/burst/streaks", x + stepX * run, y + stepY * run, power, 1, turn, part: new SKRect(-99, blocked ? 12 : -4, 99, run));
        stage.Put($"ingame/burst/{(blocked ? "splash" : "tip")}_{way.ToString().ToLowerInvariant()}", x + stepX * run, y + stepY * run);
    }

    static (int X, int Y) Step(Way way) => way switch { Way.Right => (1, 0), Way.Left => (-1, 0), Way.Up => (0, -1), _ => (0, 1) };

    static IEnumerable<string> Objects(int column, int row)
    {
        int seed = column * 5 + row * 3;
        string Variant(int index) => index == 0 ? "" : $"_{index + 1}";
        switch (Map[row][column])
        {
            case 'S': yield return "object/rock" + Variant(seed % 3); break;
            case 'B': yield return "object/box" + (seed % 4 == 1 ? "_2" : ""); break;
            case 'U': yield return "object/bush" + Variant(seed % 3); break;
        }
        if ((column, row) is (2, 4))
            yield return "item/speed";
        if ((column, row) is (8, 2) or (3, 8))
            yield return "item/power";
        if ((column, row) is (7, 9) or (7, 1))
            yield return "item/bubble";
        if ((column, row) is (12, 5))
            yield return "item/superman";
    }

    static void PutBubble(SpriteStage stage, float x, float y, int team, float fuse, float heat = 0)
    {
        void Sparks()
        {
            for (int side = -1; side < 2; side += 2)
            {
                var (sin, cos) = Shapes.SinCos(90 + side * Math.Min(179.9f, 180 * fuse));
                stage.Put("ingame/bubble/spark", x + 29 * cos, y - 1 + 22.5f * sin, 1, turn: side * 20);
            }
        }
        stage.Put("ingame/bubble/shadow", x, y);
        stage.Put($"ingame/bubble/fuse_{(int)((1 - fuse) * 32):00}", x, y);
        if (fuse > .62f)
            Sparks();
        float scale = heat > 0 ? 1.1f : 1;
        stage.Put($"ingame/bubble/ball_{team}", x, y, scale);
        if (heat > 0)
            stage.Put($"ingame/bubble/ball_{team}_hot", x, y, scale, alpha: heat);
        if (fuse <= .62f)
            Sparks();
    }
}
