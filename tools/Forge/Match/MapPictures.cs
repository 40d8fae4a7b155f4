using System.Text.Json;
using Kiv.Common;
using Kiv.Forge.Drawing;
using SkiaSharp;

namespace Kiv.Forge.Match;

/// <summary>Small pictures of all maps and modes, from which players choose.</summary>
static class MapPictures
{
    const float LongestSide = 420;

    [Forge("maps", "tools/Forge/Drawing", "content/ingame/map")]
    static void Make(ForgeContext context)
    {
        var sprites = new SpriteSet(MatchArt.Sprites());
        SpriteWriter.Write(context,
        [
            .. ReadMaps().Select(file => Draw(file.Path, file.Map, sprites)),
            ModeIcons.RandomMap("ui/jovscenes/matchingroom/custommap/image/slice/custom_map_01", sprites),
            .. ModeIcons.Pictures("ui/commons/modes/image/slice", sprites),
            .. ModeIcons.PracticePictures("ui/jovscenes/lobby/image/prefab/nonpacked", sprites),
        ]);
    }

    public static IEnumerable<(string Path, JsonElement Map)> ReadMaps()
    {
        var source = FolderTextSource.OfProject();
        return from theme in MatchArt.Themes
               from path in source.PathsBelow($"ingame/map/{theme.Name}/map/")
               select (path, JsonDocument.Parse(source.Read(path)).RootElement);
    }

    static Sprite Draw(string path, JsonElement map, SpriteSet sprites)
    {
        const float cell = 64, hedge = 26;
        float width = map.GetProperty("cols").GetInt32() * cell + 2 * hedge, height = map.GetProperty("rows").GetInt32() * cell + 2 * hedge;
        return new($"ui/commons/maps/image/slice/{Path.GetFileName(path)}", canvas =>
        {
            using (canvas.Inside(Shapes.Edges(-hedge, -hedge, width - hedge, height - hedge, 44)))
                BoardPicture.FromMap(new SpriteStage(canvas, sprites), map).Draw();
        })
        { Frame = SKRect.Create(-hedge, -hedge, width, height), Scale = LongestSide / MathF.Max(width, height) };
    }
}
