/*
 * Gathers the sprites of six classes in one list, which Make writes out and DrawSheets lays out on
 * contact sheets, so a class added to Sprites reaches both.
 */
using Kiv.Forge.Drawing;

namespace Kiv.Forge.MonsterMode;

/// <summary>The flat pictures of a run of Monster Mode.</summary>
static class MonsterModeArt
{
    [Forge("monstermode", "tools/Forge/Drawing", "tools/Forge/Skills/SignPen.cs", "tools/Forge/Supplies", "tools/Forge/Interface")]
    static void Make(ForgeContext context) => SpriteWriter.Write(context, Sprites());

    [Sheet("monstermode")]
    static void DrawSheets(ForgeContext context) => ContactSheet.Write(context, Sprites());

    static IEnumerable<Sprite> Sprites() =>
        [.. Rooms.Sprites(), .. Shots.Sprites(), .. AddOnIcons.Sprites(), .. GearIcons.Sprites(), .. EventPictures.Sprites(), .. ShopPictures.Sprites()];
}
