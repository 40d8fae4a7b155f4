using Kiv.Forge.Drawing;
using SkiaSharp;
using static Kiv.Forge.Drawing.Painting;

namespace Kiv.Forge.Match;

/// <summary>A moment of a match put together from single sprites, and all sprites beside each other.</summary>
static class MatchSheet
{
    const float Cell = 64, Left = 160, Top = 58;

    /// <summary>S is solid, B breakable, U a bush.</summary>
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
        ".S.B.S...S.B.S.",
    ];

    [Sheet("scene")]
    static void DrawScenes(ForgeContext context)
    {
        var sprites = MatchArt.Sprites().ToList();
        Parallel.ForEach(MatchArt.Themes, theme =>
        {
            using var picture = new SKBitmap(2560, 1440, SKColorType.Rgba8888, SKAlphaType.Premul);
            using var canvas = new SKCanvas(picture);
            canvas.Scale(2);
            DrawScene(canvas, new SpriteStage(canvas, sprites), theme.Name);
            context.WritePng($"scene-{theme.Name}.png", picture);
        });
    }

    static float X(float column) => Left + (column + .5f) * Cell;
    static float Y(float row) => Top + (row + .5f) * Cell;

    static void DrawScene(SKCanvas canvas, SpriteStage stage, string theme)
    {
        int rows = Map.Length, columns = Map[0].Length;
        DrawScenery(stage, theme, columns, 11);
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
            {
                int chance = (int)(Scatter(column * 31 + row * 7) * 15);
                stage.Put($"ingame/map/{theme}/tile/floor_{((column + row) % 2 == 0 ? "a" : "b")}{(chance is > 0 and < 8 ? $"_{chance + 1}" : "")}", X(column), Y(row));
            }
        stage.Put($"ingame/map/{theme}/deco/light_15x11", X(7), Y(5));

        foreach (var (x, y, turn) in new[] { (12, 8, 90), (13, 8, 90), (10, 8, -90), (11, 7, 0), (11, 9, 180) })
        {
            stage.Put("ingame/mark/danger", X(x), Y(y));
            stage.Put("ingame/mark/danger_arrow", X(x), Y(y), turn: turn);
        }
        stage.Put("ingame/mark/danger", X(11), Y(8));

        (float X, float Y, float Power, (Way Way, float Length, bool Blocked)[] Arms)[] bursts =
        [
            (5, 5, 1, [(Way.Right, 3, false), (Way.Left, 3, false), (Way.Up, 2, false), (Way.Down, .62f, true)]),
            (8, 5, 1.1f, [(Way.Right, 2.55f, false), (Way.Down, 1.62f, false), (Way.Up, .62f, true)]),
        ];
        foreach (var layer in new[] { "edge", "foam", "stream" })
            foreach (var burst in bursts)
            {
                foreach (var arm in burst.Arms)
                    PutArm(stage, X(burst.X), Y(burst.Y), arm.Way, arm.Length, burst.Power, $"{(arm.Blocked ? "blocked" : "arm")}_{arm.Way}_{layer}");
                stage.Put($"ingame/burst/centre_{layer}", X(burst.X), Y(burst.Y), burst.Power);
            }
        foreach (var burst in bursts)
            foreach (var arm in burst.Arms)
                PutFront(stage, X(burst.X), Y(burst.Y), arm.Way, arm.Length, burst.Power, arm.Blocked);

        for (int row = 0; row < rows; row++)
        {
            for (int column = 0; column < columns; column++)
                PutCell(stage, theme, column, row);
            foreach (var burst in bursts.Where(burst => burst.Y == row))
                stage.Put("ingame/burst/crown", X(burst.X), Y(burst.Y), burst.Power == 1 ? 1 : 1.14f);
        }
    }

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

    static void PutCell(SpriteStage stage, string theme, int column, int row)
    {
        float x = X(column), y = Y(row);
        int seed = column * 5 + row * 3;
        var folder = $"ingame/map/{theme}/object/";
        switch (Map[row][column])
        {
            case 'S': stage.Put(folder + "rock" + (seed % 3 == 0 ? "" : $"_{seed % 3 + 1}"), x, y); break;
            case 'B': stage.Put(folder + "box" + (seed % 4 == 1 ? "_2" : ""), x, y); break;
            case 'U': stage.Put(folder + "bush" + (seed % 3 == 0 ? "" : $"_{seed % 3 + 1}"), x, y); break;
        }
        var item = (column, row) switch
        {
            (2, 4) => "speed", (8, 2) or (3, 8) => "power", (7, 9) or (7, 1) => "bubble", (12, 5) => "superman", _ => null,
        };
        if (item != null)
        {
            stage.Put($"ingame/map/{theme}/item/shadow_00", x, y);
            stage.Put($"ingame/map/{theme}/item/{item}", x, y);
        }
        switch (column, row)
        {
            case (2, 2): PutBubble(stage, x, y, 3, .82f); break;
            case (11, 2): PutBubble(stage, x, y, 0, .42f); break;
            case (7, 8): PutBubble(stage, x, y, 1, .93f); break;
            case (11, 8): PutBubble(stage, x, y, 2, .07f, .75f); break;
        }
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

    /// <summary>Reads the template back, so that the sheet shows what the game will.</summary>
    static void DrawScenery(SpriteStage stage, string theme, int columns, int rows)
    {
        var template = MatchArt.Themes.Single(one => one.Name == theme).Scenery.Template(columns, rows);
        foreach (var line in template.Split('\n', StringSplitOptions.RemoveEmptyEntries).Skip(1))
        {
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries).Skip(1).Select(word => word.Split('=')).ToDictionary(word => word[0], word => word[1]);
            var at = words.GetValueOrDefault("at", "0,0").Split(',').Select(float.Parse).ToArray();
            stage.Put(words["sprite"].ToLowerInvariant(), Left + columns * Cell / 2 + at[0] * Cell, Top + rows * Cell / 2 - at[1] * Cell, float.Parse(words.GetValueOrDefault("scale", "1")));
        }
    }
}
