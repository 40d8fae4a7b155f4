using Kiv.Protocol;

namespace Kiv.Tables.Match;

/// <summary>What depends on the mode of a match. Most answers come from the table, so that new modes need no code.</summary>
public static class GameModeEnumExtension
{
    public static int PlayerCount(this GameMode mode) => Row(mode)?.PlayerCount ?? 0;

    public static int TeamCount(this GameMode mode) => Row(mode)?.TeamCount ?? 0;

    public static int TeamMemberCount(this GameMode mode) => mode.TeamCount() == 0 ? 0 : mode.PlayerCount() / mode.TeamCount();

    public static bool IsIndividualMatch(this GameMode mode) => mode.TeamMemberCount() < 2;

    /// <summary>
    /// Whether a party can enter the mode, although all its players then play against each other. Other modes
    /// without teams don't accept parties.
    /// </summary>
    public static bool BreaksUpParty(this GameMode mode) => mode.IsSurvival() && mode.IsIndividualMatch() && !mode.IsCustomType();

    public static bool RefusesParty(this GameMode mode) => mode.IsIndividualMatch() && !mode.BreaksUpParty();

    public static bool IsAgainstComputer(this GameMode mode) => mode is >= GameMode.GM_AI_EASY and <= GameMode.GM_AI_HARD_1V1;

    public static bool IsStandard(this GameMode mode) => Row(mode)?.GameRule == (int)GameRule.GR_STANDARD;

    public static bool IsSurvival(this GameMode mode) => Row(mode)?.GameRule == (int)GameRule.GR_SURVIVAL;

    /// <summary>Whether two players hold out together against the computer.</summary>
    public static bool IsZorevuroCoop(this GameMode mode) => Row(mode)?.GameRule == (int)GameRule.GR_ZOREVURO_COOP;

    /// <summary>Two players who hold out together can't use skills that put an object on the board.</summary>
    public static bool Bans(this GameMode mode, SkillTable.SkillData? skill) =>
        mode.IsZorevuroCoop() && skill?.SkillType == (int)ESkillType.kInstall;

    public static bool IsScoring(this GameMode mode) => Row(mode)?.GameRule == (int)GameRule.GR_SCORING;

    public static bool CanReviveAfterDeath(this GameMode mode) => Row(mode)?.ReviveAfterDeath ?? false;

    public static bool IsCustomType(this GameMode mode) => mode != GameMode.GM_21_RANDOM_MODE && Row(mode)?.GameType == (int)GameType.GT_CUSTOM;

    /// <summary>Whether the players of a custom room divide into teams of any size, and hold out against the other teams.</summary>
    public static bool HasFreeTeams(this GameMode mode) => mode.IsSurvival() && mode.IsCustomType() && !mode.IsIndividualMatch();

    public static bool IsSuperSkillEnabled(this GameMode mode) => Row(mode)?.EnableSuperSkill ?? true;

    /// <summary>Returns false if players find their super skill only during the match.</summary>
    public static bool IsSuperSkillBrought(this GameMode mode) => mode.IsSuperSkillEnabled() && Row(mode)?.IsSuperSkillFarmingGame != true;

    public static bool IsPetEnabled(this GameMode mode) => mode == GameMode.GM_21_RANDOM_MODE || (Row(mode)?.EnablePet ?? true);

    /// <summary>
    /// Says whether players can use super skills and pets in a mode. If the mode has no row, both are
    /// allowed, and the method returns false.
    /// </summary>
    public static bool GetSuperSkillAndPetEnabled(this GameMode mode, out bool superSkillEnabled, out bool petEnabled)
    {
        var row = Row(mode);
        (superSkillEnabled, petEnabled) = (row?.EnableSuperSkill ?? true, row?.EnablePet ?? true);
        return row != null;
    }

    /// <summary>Whether a custom room needs another layout when its mode changes.</summary>
    public static bool IsRequiredProxySwitch(this GameMode mode, GameMode newMode) =>
        mode != GameMode.GM_INVALID && newMode != GameMode.GM_INVALID && mode.IsSurvival() != newMode.IsSurvival();

    public static bool CheckNeedFillBubbleUp(this GameMode mode) => Row(mode)?.NeedFillBubbleUp ?? false;

    private static GameModesTable.GameModesData? Row(GameMode mode) => GameModesTable.GetTableRow((int)mode);
}

public static class CustomAiModeEnumExtension
{
    public static bool Upgradeable(this CustomAiMode mode) => mode is not (CustomAiMode.CAM_NONE or CustomAiMode.CAM_HARD);

    public static bool Downgradeable(this CustomAiMode mode) => mode is not (CustomAiMode.CAM_NONE or CustomAiMode.CAM_EASY);
}
