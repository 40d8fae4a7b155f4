using Kiv.Forge.Drawing;
using SkiaSharp;

namespace Kiv.Forge.Supplies;

/// <summary>The pictures of everything that players own but don't wear, and the marks that widgets put on them.</summary>
static class SupplyArt
{
    public const string Common = "ui/commons/unclassified/image/slice/";

    [Forge("supplies", "tools/Forge/Drawing", "tools/Forge/Interface")]
    static void Make(ForgeContext context) => SpriteWriter.Write(context, Sprites());

    [Sheet("supplies")]
    static void DrawSheets(ForgeContext context) => ContactSheet.Write(context, Sprites());

    /// <summary>Describes a picture in a box of 72 units. It is sharp enough for a card in the shop.</summary>
    public static Sprite Boxed(string path, Action<SKCanvas> draw) => new(path, draw) { Frame = new(-36, -36, 36, 36), Scale = 3 };

    static IEnumerable<Sprite> Sprites() =>
    [
        .. Money.Pictures.Concat(Tickets.Pictures).Concat(Presents.Pictures).Select(item => Boxed(Common + item.Key, item.Value)),
        .. Cores.Sprites(),
        .. Tiers.Sprites(),
        .. Medals.Sprites(),
        .. Eggs.Sprites(),
        .. Talents.Sprites(),
        .. Marks.Pictures.Concat(Features.Pictures).Select(mark => Boxed("ui/mark/" + mark.Key, mark.Value)),
        .. Plates.Sprites(),
    ];
}
