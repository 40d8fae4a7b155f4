using System.Text.Json;
using Kiv.Forge.Drawing;

namespace Kiv.Forge.Match;

/// <summary>Draws a board from sprites as the game does, with its upper left corner at 0, 0.</summary>
sealed class BoardPicture(SpriteStage stage, string theme, int columns, int rows)
{
    const float Cell = 64;

    /// <summary>Returns null if water covers the cell.</summary>
    public required Func<int, int, string?> Floor { get; init; }
    public required Func<int, int, IEnumerable<string>> Objects { get; init; }

    /// <summary>Called after the floor is drawn, and before the things on it.</summary>
    public Action? DrawWater { get; init; }

    /// <summary>Called after the objects of each row are drawn.</summary>
    public Action<int>? DrawRow { get; init; }

    public static BoardPicture FromMap(SpriteStage stage, JsonElement map)
    {
        int columns = map.GetProperty("cols").GetInt32(), rows = map.GetProperty("rows").GetInt32();
        var tiles = map.GetProperty("tiles");
        JsonElement Tile(int column, int row) => tiles[(rows - 1 - row) * columns + column]; // files begin with the lowest row
        return new BoardPicture(stage, map.GetProperty("theme").GetString()!, columns, rows)
        {
            Floor = (column, row) => Tile(column, row).TryGetProperty("visual", out var visual) ? visual.GetString() : null,
            Objects = (column, row) => Tile(column, row).TryGetProperty("objects", out var objects)
                ? objects.EnumerateArray().Select(one => "object/" + one.GetProperty("key").GetString()) : [],
            DrawRow = row =>
            {
                for (int column = 0; column < columns; column++)
                {
                    if (column + 1 < columns)
                        PutFence(column + .5f, row, (column + 1, row, "left"), (column, row, "right"), "fence_side", "gate_right", "gate_left", "bunting_side");
                    if (row + 1 < rows)
                        PutFence(column, row + .5f, (column, row + 1, "up"), (column, row, "down"), "fence", "gate_down", "gate_up", "bunting");
                }
            },
        };

        bool IsOpen((int Column, int Row, string Side) entry, string sides) =>
            !Tile(entry.Column, entry.Row).TryGetProperty(sides, out var open) || open.GetString()!.Split(' ').Contains(entry.Side);

        void PutFence(float column, float row, (int, int, string) entry, (int, int, string) back, string fence, string there, string here, string bunting)
        {
            var (isOpenThere, isOpenBack) = (IsOpen(entry, "ground_open"), IsOpen(back, "ground_open"));
            if (!isOpenThere || !isOpenBack)
                Put(isOpenThere ? there : isOpenBack ? here : fence);
            if (!IsOpen(entry, "air_open") || !IsOpen(back, "air_open"))
                Put(bunting);

            void Put(string name) =>
                stage.Put($"ingame/map/{map.GetProperty("theme").GetString()}/object/{name}", Middle(column, row).X, Middle(column, row).Y);
        }
    }

    public static (float X, float Y) Middle(float column, float row) => ((column + .5f) * Cell, (row + .5f) * Cell);

    public void Draw()
    {
        DrawScenery();
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
                if (Floor(column, row) is { } floor)
                    stage.Put($"ingame/map/{theme}/tile/{floor}", Middle(column, row).X, Middle(column, row).Y);
        stage.Put($"ingame/map/{theme}/deco/light_{columns}x{rows}", columns * Cell / 2, rows * Cell / 2);
        for (int row = 0; row < rows; row++)
            for (int column = 0; column < columns; column++)
                if (Objects(column, row).Contains("object/edge"))
                    stage.Put($"ingame/map/{theme}/object/edge_shore", Middle(column, row).X, Middle(column, row).Y);
        DrawWater?.Invoke();
        for (int row = 0; row < rows; row++)
        {
            for (int column = 0; column < columns; column++)
                foreach (var name in Objects(column, row))
                {
                    var (x, y) = Middle(column, row);
                    if (name.StartsWith("item/", StringComparison.Ordinal))
                        stage.Put($"ingame/map/{theme}/item/shadow_00", x + 3, y + 18, .7f);
                    stage.Put($"ingame/map/{theme}/{name}", x, y);
                }
            DrawRow?.Invoke(row);
        }
    }

    /// <summary>Reads the template of the scenery from its file, so that the pictures look like the game.</summary>
    void DrawScenery()
    {
        var template = MatchArt.Themes.Single(one => one.Name == theme).Scenery.Template(columns, rows);
        foreach (var line in template.Split('\n', StringSplitOptions.RemoveEmptyEntries).Skip(1))
        {
            var words = line.Split(' ', StringSplitOptions.RemoveEmptyEntries).Skip(1).Select(word => word.Split('='))
                .ToDictionary(word => word[0], word => word[1]);
            var at = words.GetValueOrDefault("at", "0,0").Split(',').Select(float.Parse).ToArray();
            stage.Put(words["sprite"].ToLowerInvariant(), (columns / 2f + at[0]) * Cell, (rows / 2f - at[1]) * Cell,
                float.Parse(words.GetValueOrDefault("scale", "1")));
        }
    }
}
