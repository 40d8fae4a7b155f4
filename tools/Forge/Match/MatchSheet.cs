using Kiv.Forge.Drawing;
using SkiaSharp;

namespace Kiv.Forge.Match;

/// <summary>Shows a moment of a match in each theme, by which you can judge the pictures.</summary>
static class MatchSheet
{
    [Sheet("match")]
    static void DrawSprites(ForgeContext context) => ContactSheet.Write(context, MatchArt.Sprites());

    [Sheet("scene")]
    static void DrawScenes(ForgeContext context)
    {
        var sprites = new SpriteSet(MatchArt.Sprites());
        Parallel.ForEach(MatchArt.Themes, theme =>
        {
            using var picture = new SKBitmap(2560, 1440, SKColorType.Rgba8888, SKAlphaType.Premul);
            using var canvas = new SKCanvas(picture);
            canvas.Scale(2);
            canvas.Translate(160, 58); // room for scenery and interface
            Scene.Draw(new SpriteStage(canvas, sprites), theme.Name);
            context.WritePng($"scene-{theme.Name}.png", picture);
        });
    }
}
