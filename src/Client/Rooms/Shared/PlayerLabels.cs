/*
 * Translates a player's data and the mode's table row into the labels, icons and colours of a
 * place. ShowName, ShowCostumePoint and ShowSkills each fill their own part of the same label set
 * and can be called separately. The small helpers answer whether a skill is banned, how it is
 * tinted, whether a slot is open at a level and which skill level to show. Nothing is remembered
 * between calls, so callers pass in everything that belongs to the place.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Profile;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using R3;
using Labels = Kiv.Client.Widgets.ProxyData_GameControl_MatchPlayerSlot_InformationSet;

namespace Kiv.Client.Rooms;

/// <summary>The texts and icons around a player in a room.</summary>
internal static class PlayerLabels
{
    /// <summary>
    /// Super skill first, then the two item slots, the same order as GameItemSlots in ShowSkills.
    /// </summary>
    public static readonly EUnlockIdForContents[] SkillSlots =
        [EUnlockIdForContents.kSuperSkillSlot, EUnlockIdForContents.kGameItemSlot1, EUnlockIdForContents.kGameItemSlot2];

    private static readonly Color Banned = Color.Parse("#323232A9"), Night = Color.Parse("#141C48");

    public static bool IsBanned(GameMode mode, int skillId) => mode.Bans(SkillTable.GetTableRow(skillId));

    public static Color TintOf(bool isBanned) => isBanned ? Banned : Color.White;

    public static bool IsOpenAt(this EUnlockIdForContents feature, int level) =>
        ContentsUnlockTable.GetDefault().IsUnlock(ContentsUnlockTable.EContentType.kContents, (int)feature, level);

    /// <returns>False if the skill has no level to show.</returns>
    public static bool ShowSkillLevel(int skillId, int ownedLevel, bool isInRotation, ProxyData.StringField label, ProxyData.SpriteField plate)
    {
        // StSkillLevel.Of combines the owned level with the rotation. If the result is 0 or the
        // skill has no row, label and plate keep their old content, so the caller must hide them
        // when this returns false.
        var (level, isLent) = InventoryData.StSkillLevel.Of(ownedLevel, isInRotation);
        if (level == 0 || SkillTable.GetTableRow(skillId) == null)
            return false;
        UIResourceWrapper.GetSkillLevelDispAndLoadBgSprite(skillId, level, isLent, out var text, out var sprite);
        (label.Value, plate.Value) = (text, sprite);
        return true;
    }

    /// <summary>
    /// Fills the general labels first, then the one name set that the mode uses.
    /// </summary>
    public static void ShowName(this Labels labels, PlayerSlotData player, GameMode mode, int colorIndex)
    {
        // For a mode without a row, a default row supplies the settings.
        var row = GameModesTable.GetTableRow((int)mode) ?? new();
        var tier = UIResourceWrapper.LoadLadderSprite(player.LadderTier);
        labels.LadderInfoActivation.Value = !row.HideLadderRating;
        labels.LadderRating.Value = $"{player.LadderRating}";
        labels.TierWithLadderRatingActivation.Value = !row.HideLadderTier && tier != null;
        labels.TierWithLadderRating.Value = tier;
        labels.LevelLabelActive.Value = !row.HideLevel;
        labels.LevelLabel.Value = I18N.Format("COMMON:WORD_LV", player.UserLevel);
        labels.ProfileButton.LeadTo(player);
        labels.ClubLabel.Value = player.ClubName;
        // A custom room also shows its settings, so 16 places are small there.
        labels.ActiveLargeLetters.Value = mode.IsCustomType() && mode.PlayerCount() > 12;

        // MeSlotIndex selects the name set. The others are switched off, because the widgets may
        // still show an earlier player or mode.
        foreach (var (index, set) in labels.NameSets.Index())
            set.Active.Value = index == row.MeSlotIndex;
        // An index outside the list leaves all name sets off, and the club label and the colours
        // below stay untouched.
        if (labels.NameSets.ElementAtOrDefault(row.MeSlotIndex) is not { } name)
            return;
        var colors = GraphicConstant.Instance;
        // The tier moves beside the name only when the mode hides the rating but not the tier, and
        // a sprite exists.
        name.TierMarkActive.Value = row.HideLadderRating && !row.HideLadderTier && tier != null;
        name.Tier.Value = tier;
        name.Name.Value = player.Name;
        // With two teams, the sides show the team, so there is room for the level of a computer player.
        name.Team.Value = row.MeSlotIndex == (int)ENameSetType.kMultiTeamMode ? DataTableWrapper.GetTeamColorString(player.Team)
            : !ComputerAccount.Is(player.OpenId) ? ""
            : mode.IsCustomType() ? player.State.AIDifficulty.GetAIDifficultyString() : I18N.Get("ROOM:WORD_COMPUTER");
        labels.ClubLabelActive.Value = player.ClubName != null;
        // A colour index outside the table gives the default colour instead of an exception.
        name.Name.ColorValue = name.Team.ColorValue = colors.TeamTextColor.ElementAtOrDefault(colorIndex);
        name.Name.OutlineColorValue = name.Team.OutlineColorValue = colors.TeamTextOutlineColor.ElementAtOrDefault(colorIndex);
        // The plate is darker than the team's colour, so that it is visible in front of the ring and the sea.
        name.TeamBg.ColorValue = Color.Lerp(colors.TeamBgColors.ElementAtOrDefault(colorIndex), Night, 0.15f);
    }

    /// <param name="best">The highest number of points in the room. All players who have it wear a crown.</param>
    public static void ShowCostumePoint(this Labels labels, int points, int best)
    {
        // With best = 30, a player with 30 points wears the crown and one with 20 doesn't. With
        // best = 0 nobody does, so a room without points shows no crowns.
        var isBest = best > 0 && points >= best;
        // Set 0 is the one with the crown. It is active for the best players, and the remaining
        // sets for everyone else.
        foreach (var (index, set) in labels.CostumePointSets.Index())
            (set.Active.Value, set.PointLabel.Value) = (isBest == (index == 0), $"{points}");
    }

    public static void ShowSkills(this Labels labels, PlayerSlotData player, bool allowsSuperSkill, Func<int, bool> isBanned)
    {
        var (skill, super) = (player.Skill, labels.GameItemSlots[0]);
        // Uses the level of the player shown, who needn't be the local one.
        var isInRotation = DataManager.Match.CheckInRotation(skill.SuperSkill, player.UserLevel);
        // Needs both the caller's permission and a high enough level. The item slots below depend
        // on the level alone.
        super.Active.Value = allowsSuperSkill && EUnlockIdForContents.kSuperSkillSlot.IsOpenAt(player.UserLevel);
        ShowPicture(super, skill.SuperSkill);
        super.ActiveRotationSkill.Value = isInRotation;
        // ShowSkillLevel fills the label and plate, and its result decides whether they are
        // visible.
        super.ActiveSkillLevel.Value = ShowSkillLevel(skill.SuperSkill, skill.SuperSkillLevel, isInRotation, super.SkillLevelLabel, super.SkillLevelBgSprite);
        Show(labels.GameItemSlots[1], skill.Slot1, EUnlockIdForContents.kGameItemSlot1);
        Show(labels.GameItemSlots[2], skill.Slot2, EUnlockIdForContents.kGameItemSlot2);

        void Show(Labels.GameItemSlotSet set, int id, EUnlockIdForContents feature)
        {
            set.Active.Value = feature.IsOpenAt(player.UserLevel);
            ShowPicture(set, id);
        }

        // A banned skill keeps its picture, but gets the ban mark and the dark tint. Both are set
        // every time, so they disappear again when the skill changes to an allowed one.
        void ShowPicture(Labels.GameItemSlotSet set, int id)
        {
            set.Image.Value = UIResourceWrapper.LoadSkillSlotSprite(id);
            (set.ActiveBanMark.Value, set.Image.ColorValue) = (isBanned(id), TintOf(isBanned(id)));
        }
    }
}
