namespace Kiv.Tables.Skills;

public static class SkillBuffTableExtension
{
    public static EBuffType GetBuffType(this SkillBuffTable.SkillBuffData? row) =>
        row is { BuffType: >= 1 and <= 30000 } ? (EBuffType)row.BuffType : EBuffType.kNone;

    public static int GetDefaultAnimState(this SkillBuffTable.SkillBuffData? row) => row?.AnimState ?? 0;

    /// <summary>
    /// Returns the path of the buff's icon, or null if it has none. The icons of good buffs are among the items of the map's theme.
    /// </summary>
    public static string? GetIconSprite(this SkillBuffTable.SkillBuffData? row, string mapTheme) => row switch
    {
        null or { IconSpriteName: "" } => null,
        { IsGoodBuff: true } => $"ingame/Map/{mapTheme}/item/{row.IconSpriteName}",
        _ => $"UI/Icons/Skills/image/slice/{row.IconSpriteName}",
    };
}

public static class KiVObjectExtension
{
    public static ESkillObjectType GetObjectType(this SkillObjectTable.SkillObjectData? row) =>
        row is { ObjectType: >= 0 and < (int)ESkillObjectType.kMax } ? (ESkillObjectType)row.ObjectType : ESkillObjectType.kNone;
}
