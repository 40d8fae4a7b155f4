/*
 * Contains the popups for acquiring, upgrading and grinding a super skill, for listing its levels,
 * and for showing the result of a change. In the first three, Open keeps the piece ID and the
 * callback, fills the view that Prepare returns and shows the popup; Confirm then sends the
 * request and passes the server's answer to the callback. The result popups send nothing: they
 * keep a piece and a level, from which their overrides fill the view.
 */
using Kiv.Client.Widgets;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Skills;
using static Kiv.Client.Widgets.ProxyData_UpgradePopup;

namespace Kiv.Client.Growth;

/// <summary>
/// Acquiring a skill is its first upgrade, so Confirm sends the same request as UpgradeSkillPopup.
/// </summary>
public sealed class AcquireSkillPopup : SharedAcquirementPopup
{
    private int _pieceId;
    private Action<ErrorCode>? _closeCallback;

    public void Open(int skillPieceId, int pieceCount, Action<ErrorCode>? closeCallback)
    {
        (_pieceId, _closeCallback) = (skillPieceId, closeCallback);
        // Without a growth plan the popup doesn't open, and so the callback isn't called either.
        if (GrowthPlan.OfSkillPiece(skillPieceId) is not { } plan)
            return;
        var description = Prepare<ProxyData_SkillDescription>(EIcon.kSkill, plan, pieceCount);
        // Level 0 makes the helper describe level 1. The tag is left out because it would only
        // show a 0.
        SkillPopupHelper.SetSkillDescription(description, skillPieceId, pieceCount, level: 0, hasTag: false);
        Proxy.DescText.Value = I18N.Format("PIECE:SKILL_UPGRADE_POP_DESC", plan.MaxLevel);
        Open(description.SkillNameString);
    }

    /// <summary>
    /// The request names just the piece, not the level. The callback gets only the result code and
    /// has to read the new level itself.
    /// </summary>
    protected override void Confirm() => KivGameServerManager.Instance.SendCSSkillUpgrade(new() { piece_id = _pieceId },
        CloseOn<SCSkillUpgrade>(Proxy.AcquireButton, reply => _closeCallback?.Invoke(reply.result)));
}

public sealed class UpgradeSkillPopup : SharedUpgradePopup
{
    private int _pieceId;
    private Action<ErrorCode>? _closeCallback;

    public void Open(int skillPieceId, int pieceCount, int level, Action<ErrorCode>? closeCallback)
    {
        (_pieceId, _closeCallback) = (skillPieceId, closeCallback);
        if (GrowthPlan.OfSkillPiece(skillPieceId) is not { } plan)
            return;
        // Prepare returns two views, which the next lines fill for the current level and the one
        // after it.
        var (current, next) = Prepare<ProxyData_SkillDescription>(EIcon.kSkill, plan, level, pieceCount);
        SkillPopupHelper.SetSkillDescription(current, skillPieceId, pieceCount, level);
        // At level 3 this shows level 4 with its changed numbers highlighted. The null hides the
        // piece count, which belongs to the current level only. The screen disables its upgrade
        // button at the maximum level, where there is no next level to show.
        SkillPopupHelper.SetSkillDescription(next, skillPieceId, null, level + 1, isCompared: true);
        Open();
    }

    protected override void Confirm() => KivGameServerManager.Instance.SendCSSkillUpgrade(new() { piece_id = _pieceId },
        CloseOn<SCSkillUpgrade>(Proxy.UpgradeButton, reply => _closeCallback?.Invoke(reply.result)));
}

public sealed class GrindSkillPopup : SharedGrindingPopup
{
    private int _pieceId;
    /// <summary>
    /// Receives the whole reply rather than the result code, because the screen also needs its
    /// money_result to show the powder gained.
    /// </summary>
    private Action<SCSkillPieceGrind>? _closeCallback;

    public void Open(int skillPieceId, int pieceCount, int level, Action<SCSkillPieceGrind>? closeCallback)
    {
        (_pieceId, _closeCallback) = (skillPieceId, closeCallback);
        if (GrowthPlan.OfSkillPiece(skillPieceId) is not { } plan)
            return;
        SkillPopupHelper.SetSkillIcon(Prepare<ProxyData_SkillIcon>(EIcon.kSkill, plan, level, pieceCount), skillPieceId, pieceCount, level);
        Open();
    }

    protected override void Confirm(int count) =>
        KivGameServerManager.Instance.SendCSSkillPiecsGrind(new() { piece_id = _pieceId, piece_amount = count }, CloseOn(Proxy.ExtractButton, _closeCallback));
}

public sealed class GrowthInfoSkillPopup : SharedGrowthInfoPopup
{
    /// <summary>
    /// Takes the ID of the skill, unlike the other popups here, which take that of its piece. A
    /// skill without a piece gives the ID 0, and nothing opens unless there is a plan for it.
    /// </summary>
    public void Open(int skillId, int level)
    {
        if (GrowthPlan.OfSkillPiece(SkillPopupHelper.PieceOf(skillId)) is not { } plan)
            return;
        // The callback turns each level into its text and whether to emphasize it. A level without
        // a data row gets an empty text and no emphasis.
        Open(GrowthInfoScrollItemData.EMode.kSkill, plan, level, "COMMON:MSG_UPGRADE_DESC", UIResourceWrapper.LoadSkillSlotSprite(skillId), step =>
            SkillLevelExtension.GetSkillLevelData(skillId, step) is { } row ? (row.GetSkillLevelExplanationForGrowthList(), row.EmphasizeOnGrowthList)
                : ("", false));
    }
}

public sealed class AcquireSkillResultPopup : SharedAcuirerementResultPopup
{
    private (int PieceId, int Level) _skill;

    protected override EIcon PopupType => EIcon.kSkill;

    public void Open(int skillPieceId, int level)
    {
        // Must be set before the two calls below, since ShowItem reads it when the view is built.
        _skill = (skillPieceId, level);
        InitializeUI();
        Open();
    }

    /// <summary>
    /// The null count hides the pieces, and isDescribed adds the description, which the upgrade
    /// result leaves out.
    /// </summary>
    protected override void ShowItem() =>
        SkillPopupHelper.SetSkillDescription(ShowView<ProxyData_SkillDescription>(), _skill.PieceId, null, _skill.Level, isDescribed: true);
}

public sealed class UpgradeResultSkillPopup : SharedUpgradeResultPopup
{
    private (int PieceId, int Level) _skill;

    protected override EIcon PopupType => EIcon.kSkill;

    /// <param name="level">The level after the change.</param>
    public void Open(int skillPieceId, int level)
    {
        _skill = (skillPieceId, level);
        InitializeUI();
        Open();
    }

    /// <summary>
    /// Since the stored level is the new one, the previous one is derived from it: after an upgrade
    /// to level 5, this shows 4 and ShowItem shows 5.
    /// </summary>
    protected override void ShowPrevItem() =>
        SkillPopupHelper.SetSkillDescription(ShowView<ProxyData_SkillDescription>(), _skill.PieceId, null, _skill.Level - 1);

    protected override void ShowItem() => SkillPopupHelper.SetSkillDescription(ShowView<ProxyData_SkillDescription>(), _skill.PieceId, null, _skill.Level);
}
