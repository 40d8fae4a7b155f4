using Kiv.Forge.Drawing;
using SkiaSharp;

namespace Kiv.Forge.Interface;

/// <summary>All pictures of the interface. They are drawn in canvas units and saved at twice that size.</summary>
static class InterfaceArt
{
    [Forge("interface", "tools/Forge/Drawing", "tools/Forge/Match")]
    static void Make(ForgeContext context) => SpriteWriter.Write(context, Sprites());

    [Sheet("interface")]
    static void DrawSheets(ForgeContext context) => ContactSheet.Write(context, Sprites());

    public static IEnumerable<Sprite> Sprites() =>
    [
        .. Kit.Sprites(),
        .. Panels.Sprites(),
        .. Catalogue.Sprites(),
        .. Landscape.Sprites("ui/scene"),
        .. Enum.GetValues<Icon>().Select(icon => new Sprite($"ui/icon/{icon.ToString().ToLowerInvariant()}", canvas => canvas.DrawIcon(icon, 0, 0, 1))
            { Frame = new SKRect(-36, -36, 36, 36) }),
        .. new[] { Good.Duckling, Good.Crab, Good.Flower }
            .Select(good => new Sprite($"ui/goods/{good.ToString().ToLowerInvariant()}", canvas => Goods.Draw(canvas, good, 0, 0, 1))),
    ];
}
