using Kiv.Forge.Drawing;
using SkiaSharp;

namespace Kiv.Forge.Skills;

/// <summary>
/// The signs of skills, and the things that skills put on the board. Both use the same drawing, so that players
/// recognise on the board what the button showed.
/// </summary>
static class SkillArt
{
    static readonly Dictionary<string, Action<SKCanvas>> Signs = new([.. Blows.Pictures, .. Tricks.Pictures, .. Gadgets.Pictures, .. Mounts.Pictures]);

    /// <summary>Signs that also appear in a match, with their size there.</summary>
    static readonly Dictionary<string, float> Sizes = new()
    {
        ["bombing"] = 1, ["stink"] = .8f, ["devil"] = 1, ["silence"] = 1, ["guided"] = 1, ["overheat"] = 1, ["hammer"] = 1, ["water_fly"] = 1,
        ["stun_shot"] = 1, ["remote_bubble"] = .98f, ["remote_bomb"] = 1.05f, ["spike"] = .8f, ["trap"] = .9f, ["banana"] = .85f, ["warp"] = 1.05f,
        ["spring"] = .9f, ["ginseng"] = .9f, ["scuba"] = .8f, ["robe"] = 1,
    };

    [Forge("skills", "tools/Forge/Drawing")]
    static void Make(ForgeContext context) => SpriteWriter.Write(context, Sprites());

    [Sheet("skills")]
    static void DrawSheet(ForgeContext context) => ContactSheet.Write(context, Sprites());

    public static IEnumerable<Sprite> Sprites() =>
    [
        .. Signs.Select(sign => new Sprite($"ui/icons/skills/image/slice/{sign.Key}", sign.Value)),
        .. Sizes.Select(size => new Sprite($"ingame/skill/{size.Key}", canvas =>
        {
            canvas.Scale(size.Value);
            Signs[size.Key](canvas);
        })),
        .. BoardThings.Pictures.Select(thing => new Sprite($"ingame/skill/{thing.Key}", thing.Value)),
    ];
}
