using Kiv.Engine.Drawing;
using Kiv.Tables.Characters;

namespace Kiv.Client.Tactics;

/// <summary>The pictures of the board game, which are those of the match.</summary>
internal static class ResourceReference
{
    private const string Theme = "Ingame/Map/forest";

    private static readonly Color LeftTeamColor = Color.Parse("#F0564F"), RightTeamColor = Color.Parse("#2F8BF0");

    public static Color ColorOf(int team) => team == 0 ? LeftTeamColor : RightTeamColor;

    public static Sprite? BubbleOf(int team) => Load($"Ingame/Bubble/ball_{team}");

    public static Sprite? FloorAt(int coord) =>
        Load($"{Theme}/tile/floor_{((TurnTacticsLogic.GetLogicColumn(coord) + TurnTacticsLogic.GetLogicRow(coord)) % 2 == 0 ? 'a' : 'b')}");

    public static Sprite? Of(CharacterType type) => Load($"UI/Commons/Characters/image/slice/{CharacterTable.GetTableRow((int)type + 1)?.SlotImage}");

    public static Sprite? Of(SkillType skill) => Load("UI/Icons/Skills/image/slice/" + skill switch
    {
        SkillType.ST_SHIELD => "umbrella",
        SkillType.ST_PURIFY => "shake_off",
        SkillType.ST_NEEDLE => "pin",
        SkillType.ST_SHOCKWAVE => "shockwave",
        SkillType.ST_WATERCANNON => "beam",
        SkillType.ST_TRAP => "trap",
        _ => "remote_bubble",
    });

    public static Sprite? Of(ObjectType type) => Load(type switch
    {
        ObjectType.OT_BLOCK_BREAKABLE => $"{Theme}/object/box",
        ObjectType.OT_BLOCK_UNBREAKABLE => $"{Theme}/object/rock",
        ObjectType.OT_STATUE => "Ingame/Map/sea/object/rock",
        ObjectType.OT_POWER => $"{Theme}/item/power",
        ObjectType.OT_BUBBLE => $"{Theme}/item/bubble",
        ObjectType.OT_SPEED => $"{Theme}/item/speed",
        ObjectType.OT_ACTION => $"{Theme}/item/drink",
        _ => null,
    });

    private static Sprite? Load(string? path) => JOVResources.Load<Sprite>(path);
}
