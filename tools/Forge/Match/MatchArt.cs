using Kiv.Forge.Drawing;

namespace Kiv.Forge.Match;

/// <summary>All pictures of a match. A cell is drawn with 64 units, and the pictures are saved at twice that size.</summary>
static class MatchArt
{
    public static readonly Tiles[] Themes = [new ForestTiles(), new BeachTiles(), new DeepSeaTiles()];

    [Forge("match", "tools/Forge/Drawing", "tools/Forge/Skills/Mounts.cs", "tools/Forge/Skills/SignPen.cs")]
    static void Make(ForgeContext context) => SpriteWriter.Write(context, Things());

    /// <summary>Makes what lies around the boards, again whenever a board has changed.</summary>
    [Forge("scenery", "tools/Forge/Drawing", "content/ingame/map")]
    static void MakeScenery(ForgeContext context)
    {
        SpriteWriter.Write(context, Grounds());
        foreach (var theme in Themes)
            foreach (var (columns, rows) in Scenery.BoardSizes)
                context.WriteText($"ingame/map/{theme.Name}/deco/deco_{columns}x{rows}.ui", theme.Scenery.Template(columns, rows));
    }

    public static IEnumerable<Sprite> Sprites() => Things().Concat(Grounds());

    static IEnumerable<Sprite> Grounds() => Themes.SelectMany(theme => theme.Scenery.Grounds());

    static IEnumerable<Sprite> Things() =>
    [
        .. Themes.SelectMany(theme => theme.Sprites()),
        .. Themes.SelectMany(theme => ModeObjects.Sprites($"ingame/map/{theme.Name}/object")),
        .. Themes.SelectMany(theme => Hazards.Sprites($"ingame/map/{theme.Name}/object")),
        .. Bubbles.Sprites("ingame/bubble"),
        .. Water.Sprites("ingame/burst"),
        .. Marks.Sprites("ingame/mark"),
        .. Overheads.Sprites("ingame/mark"),
        .. Worms.Sprites("ingame/map/forest/monster"),
        .. Breaking.Sprites("ingame/effect"),
        .. ModeThings.Sprites("ingame/mode"),
        .. Hud.Sprites(),
        .. SkillIcons.Sprites("ui/icons/skills/image/slice"),
        .. SkillIcons.Things("ingame/skill"),
        .. ModeIcons.Sprites("ui/commons/modes/image/slice"),
    ];
}
