using Kiv.Common;
using static Kiv.Tables.Skills.SkillTable;

namespace Kiv.Tables.Skills;

/// <summary>The animations, sounds, camera movements, words and colours of skills.</summary>
public static partial class SkillTableExtension
{
    public static int GetPlayerCastAnimState(this SkillData? row) => row?.CastAnimState ?? 0;

    public static int GetPlayerChargingAnimState(this SkillData? row) => row?.ChargingAnimState ?? 0;

    public static int GetPlayerChargingCancelAnimState(this SkillData? row) => row?.ChargingCancelAnimState ?? 0;

    public static int GetPlayerCastAnimState(this SkillData? row, bool isRiding) => GetPlayerCastAnimState(row?.CastAnimState ?? 0, isRiding);

    /// <summary>Returns the animation of the character's mesh for an animation state of the player.</summary>
    public static int GetPlayerCastAnimState(int animState, bool isRiding)
    {
        var row = PlayerAnimStateTable.GetTableRow(animState);
        return (isRiding ? row?.RidingCharacterAnimation : row?.CharacterAnimation) ?? 0;
    }

    public static int GetVehicleAnimState(int animState) => PlayerAnimStateTable.GetTableRow(animState)?.VehicleAnimation ?? 0;

    // These methods read the four ids in the group value. Each has three digits, and the first id is on the right.

    public static int GetSkillSFXValue(this SkillData? row) => (int)((row?.SkillGroupValue ?? 0) / 1_000_000_000);

    public static int GetSkillCameraShakeId(this SkillData? row) => (int)((row?.SkillGroupValue ?? 0) % 1_000_000_000 / 1_000_000);

    public static int GetSkillCameraZoomDirectId(this SkillData? row) => (int)((row?.SkillGroupValue ?? 0) % 1_000_000 / 1_000);

    public static int GetSkillHitCameraShakeId(this SkillData? row) => (int)((row?.SkillGroupValue ?? 0) % 1_000);

    /// <summary>Returns how far the camera moves back while the player aims the skill, or when they cast it.</summary>
    public static bool TryGetCameraZoomDirectData(this SkillData? row, bool forCast, out float scrollZoomRatio)
    {
        scrollZoomRatio = 0;
        if (SkillCameraZoomDirectTable.GetTableRow(row.GetSkillCameraZoomDirectId()) is not { } zoom || forCast && !zoom.ActiveWhenCast)
            return false;
        scrollZoomRatio = (zoom.ZoomOutRatio + 100) / 100f;
        return true;
    }

    public static string ToI18NKey(this ESkillType type) => type switch
    {
        ESkillType.kAssault => "COMMON:WORD_SKILLTYPE_ASSAULT",
        ESkillType.kDefend => "COMMON:WORD_SKILLTYPE_DEFEND",
        ESkillType.kDisturb => "COMMON:WORD_SKILLTYPE_DISTURB",
        ESkillType.kInstall => "COMMON:WORD_SKILLTYPE_INSTALL",
        ESkillType.kDistinct => "COMMON:WORD_SKILLTYPE_DISTINCT",
        _ => "",
    };

    public static Color ToColor(this ESkillType type) => type switch
    {
        ESkillType.kAssault => Rgb(0xDF, 0x39, 0x39),
        ESkillType.kDefend => Rgb(0x00, 0x8A, 0xFF),
        ESkillType.kDisturb => Rgb(0x28, 0xC7, 0x00),
        ESkillType.kInstall => Rgb(0xFF, 0xBF, 0x1A),
        ESkillType.kDistinct => Rgb(0xA4, 0x2F, 0xFF),
        _ => Color.Clear,
    };

    private static Color Rgb(int red, int green, int blue) => new(red / 255f, green / 255f, blue / 255f);
}
