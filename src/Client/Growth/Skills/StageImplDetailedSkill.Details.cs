/*
 * Fills the details of the selected skill and handles their buttons. Open calls BindDetails to set
 * the handlers; after that, Refresh calls ShowDetails, which passes on to ShowGrowth and
 * ShowTraining, and Select calls PlayImages when the selection changes. The upgrade and grind
 * popups report back through TakeResult, which selects the skill again and so refreshes the
 * screen. The methods share _selectedId, mostly through Selected, which builds a new item on each
 * read.
 */
using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;
using Kiv.Tables.Skills;
using static Kiv.Tables.Economy.ContentsUnlockTable;

namespace Kiv.Client.Growth;

// The details of the selected skill: its effect, its training, and the buttons for using its pieces.
public sealed partial class StageImplDetailedSkill
{
    /// <summary>
    /// Seconds for which each image of the selected skill stays visible.
    /// </summary>
    private const float CONST_PAGINGTIME = 1;

    /// <summary>
    /// The running slide show, or null if the skill has no images.
    /// </summary>
    private Routine? _images;

    /// <summary>
    /// The handlers look up the selected skill when they are clicked, so they needn't be bound
    /// again when the selection changes.
    /// </summary>
    private void BindDetails()
    {
        _view.OnClickGachaButton.Value = () => GoToGacha(EGachaIds.kGachaOneSkill);
        _view.OnClickUpgradeButton.Value = OnClickUpgradeButton;
        _view.OnClickLevelInfoButton.Value = () => Own(new GrowthInfoSkillPopup()).Open(_selectedId, Selected.SkillLevel);
        _view.OnClickGrindButton.Value = () =>
        {
            Own(new GrindSkillPopup()).Open(Selected.PieceId, Selected.SkillPieceCount, Selected.SkillLevel, ResponseSkillGrind);
            GuideGrinding();
        };
        _view.UnlockSkillButton.Value = () => ChangeSkillLock(false);
        // Locking asks for confirmation first, while unlocking takes effect at once. Locking the
        // super skill that is in the slot also makes ChangeSkillLock put another one there.
        _view.LockSkillButton.Value = () => SharedOkCancelMessagebox.Instance.Add(I18N.Get("SKILL:WORD_LOCK_SUPERSKILL"),
            I18N.Get("SKILL:MSG_CONFIRM_SUPERSKILL_LOCK"), () => ChangeSkillLock(true));
    }

    private void ShowDetails(DetailSkillItemData skill)
    {
        _view.SuperSkillActive.Value = skill.IsSuper;
        _view.NormalSkillActive.Value = !skill.IsSuper;
        // For an unknown skill only the two group flags above change; the other controls keep
        // their values.
        if (DataTableWrapper.GetSkill(skill.ContentsItemId) is not { } row)
            return;
        _view.SelectedFace.Show(skill);
        _view.SkillNameString.Value = I18N.Get(row.Name);
        _view.SkillDescriptionString.Value = SteeringDevice.Describe(row);
        _view.SkillTypeString.Value = I18N.Get(row.GetI18NSkillTypeKey());
        _view.SkillTypeBackground.ColorValue = row.GetSkillTypeColor();
        // A skill at level 0 is described with the numbers of level 1.
        var level = Math.Max(skill.SkillLevel, 1);
        _view.SelectedReusedCooltimeString.Value = SkillLevelExtension.GetSkillCoolTimeString(SkillTable.GetTableRow(row.ID).GetCooltimeInSec(level, 0));
        // Basic skills have no level data, so step is null for them and the two explanation
        // methods below have to accept null.
        var step = skill.IsSuper ? SkillLevelExtension.GetSkillLevelData(row.ID, level) : null;
        _view.SelectedSkillMsg01String.Value = step.GetSkillLevelExplanation02(false);
        _view.SelectedSkillMsg02String.Value = step.GetSkillLevelExplanation03(false);
        _view.ArmedSpriteActive.Value = IsArmed(row.ID);
        _view.UnlockLevelActive.Value = skill.IsLocked;
        _view.UnlockLevelString.Value =
            I18N.Format("GROWTH:MSG_OPENS_AT", ContentsUnlockTable.GetDefault().GetContentUnlockConditionValue(EContentType.kSkill, row.ID));
        ShowGrowth(skill);
        ShowTraining(row.TrainingID);
    }

    private void ShowGrowth(DetailSkillItemData skill)
    {
        (_view.SelectedSkillPieceSlider.Value, _view.SelectedSkillPieceCountString.Value) = skill.Pieces;
        // The button is disabled only at the maximum level. With too few pieces it still opens the
        // popup, and just the highlight below is missing.
        _view.OnClickUpgradeButton.Enable = !skill.IsMaxLevel;
        ShowGrinding(_view.OnClickGrindButton, skill.SkillPieceCount);
        _view.OnClickUpgradeButton.IsDefault.Value = _view.UpgradableEffectActive.Value = skill.IsUpgradable;
        // The maximum is checked first, then level 0, which means that the skill is still to be
        // acquired; any level between them gets the text for an upgrade.
        _view.UpgradeButtonString.Value =
            I18N.Get(skill.IsMaxLevel ? "COMMON:WORD_SKILL_UPGRADE_3" : skill.SkillLevel < 1 ? "COMMON:WORD_SKILL_UPGRADE_1" : "COMMON:WORD_SKILL_UPGRADE_2");
        var isLocked = SkillLockWrapper.GetSkillLock(skill.ContentsItemId);
        // A skill at level 0 that isn't locked shows neither button, one at level 1 or above shows
        // the lock button, and a locked one shows the unlock button.
        _view.LockSkillButtonActive.Value = skill.SkillLevel > 0 && !isLocked;
        _view.UnlockSkillButtonActive.Value = isLocked;
    }

    private void ShowTraining(int trainingId)
    {
        var training = StageImplTrainingMenu.Offered.FirstOrDefault(row => row.ID == trainingId) is { } row ? new TrainingEntryScrollItemData(row) : null;
        // Comparing with false and true, rather than negating, hides both buttons when training is
        // null. Otherwise exactly one is active, depending on the reward.
        _view.GoTrainingRoomButtonActive.Value = training?.HasReward == false;
        _view.GoTrainingRoomButtonMoneyActive.Value = training?.HasReward == true;
        if (training == null)
            return;
        _view.GoTrainingRoomRewardItemSprite.Value = training.RewardIcon;
        _view.GoTrainingRoomMoneyRewardString.Value = $"{training.RewardAmount}";
        _view.GoTrainingRoomLevelActive.Value = training.IsLocked;
        _view.GoTrainingRoomLevelString.Value = training.LockText;
        foreach (var button in new[] { _view.OnClickGoTrainingRoom, _view.OnClickGoTrainingRoomMoney })
        {
            button.Value = () => Lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenTrainingRoom, new TrainingRoomCommandArgs(trainingId));
            // Matching or a party disables the button but leaves the command in Refused. A locked
            // training clears it, so that a press can't open the room.
            button.Refused = training.IsLocked ? null : button.Value;
            button.Enable = !training.IsLocked && !Lobby.Matching.IsUnderWay && !Lobby.Party.IsEngaged;
        }
    }

    private void PlayImages(int skillId)
    {
        // The old routine loops without end, so it has to stop before another one starts, or both
        // would write to the same texture.
        _images?.Stop();
        // The resource is a comma-separated list of names, and empty entries are dropped: "a,,b"
        // gives two images. An unknown skill gives none.
        var names = DataTableWrapper.GetSkill(skillId)?.VideoClipResource.Split(',', StringSplitOptions.RemoveEmptyEntries) ?? [];
        _view.SelectedSkillMovieTextureActive.Value = names.Length > 0;
        // Turn reads names[index] at once, so it may start only with at least one name.
        _images = names.Length > 0 ? _view.StartRoutine(Turn()) : null;

        IEnumerator Turn()
        {
            // With three images the index runs 0, 1, 2, 0 and so on, and the number shown is one
            // higher.
            for (var index = 0;; index = (index + 1) % names.Length)
            {
                _view.SelectedSkillMovieTexture.Value = UIResourceWrapper.LoadSkillDescriptionImage(names[index]);
                _view.SkillMovieFrameNumberString.Value = $"{index + 1}";
                yield return Wait.Seconds(CONST_PAGINGTIME);
            }
        }
    }

    private void OnClickUpgradeButton()
    {
        // The level is read before the request, so that OnAnswer can still tell an acquisition
        // from an upgrade after the level has risen.
        var (skill, level) = (Selected, Selected.SkillLevel);
        if (level < 1)
            Own(new AcquireSkillPopup()).Open(skill.PieceId, skill.SkillPieceCount, OnAnswer);
        else
            Own(new UpgradeSkillPopup()).Open(skill.PieceId, skill.SkillPieceCount, level, OnAnswer);

        void OnAnswer(ErrorCode result)
        {
            // TakeResult comes first so that the marks are updated even if the screen is hidden by
            // now. The result popup opens only after a success on a visible screen.
            if (!TakeResult(result) || !IsVisible)
                return;
            // After an acquisition, closing the result leads the player on to the next step, such
            // as putting the skill into a slot.
            if (level < 1)
                Own(new AcquireSkillResultPopup { OnClosed = LeadOn }).Open(skill.PieceId, skill.SkillLevel);
            else
                Own(new UpgradeResultSkillPopup()).Open(skill.PieceId, skill.SkillLevel);
        }
    }

    private void ResponseSkillGrind(SCSkillPieceGrind reply)
    {
        if (TakeResult(reply.result))
            ShowDust(EMoneyType.kSuperSkillPowder, reply.money_result);
    }

    private bool TakeResult(ErrorCode result)
    {
        // This and the new selection below happen after a failure too, so the screen shows the
        // current inventory whatever the answer was.
        Inventory.UpdateSkillNewTags();
        // Selects the skill as if the player had clicked it, which brings back the arrows at the
        // slots that it fits.
        if (IsVisible)
            FocusSkillListTo(_selectedId);
        return Succeeded(result);
    }
}
