/*
 * Lists the first-clear rewards, highlights the one that comes next and lets the player claim it.
 * NextReward works this out from the table and the claimed history, and the selected row, the
 * button and the hint all follow from it. RefreshUI rebuilds the whole screen on opening and again
 * through the callback of the reward popup after a claim, when the list scrolls from the old row
 * to the new one. Each row's data is a set of fixed values that MMStageRewardScrollItem draws.
 */
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Items;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>The rewards for reaching each stage for the first time. The player must claim them in their order.</summary>
[ScreenOf(StageEnum.kMMLobby)]
public sealed class StageImplMMStageReward() : MMScreen<ProxyData_MMStageReward>(UISlotType.kMMStageReward, "MM_ACHIEVEMENT:WORD_TITLE")
{
    private const float ScrollSeconds = 0.5f;

    /// <summary>
    /// The row selected by the previous refresh, from which the next scroll starts. The first
    /// refresh writes it before anything reads it.
    /// </summary>
    private int _dataIndexBefore;

    public static MMFirstClearRewardTable.MMFirstClearRewardData? NextReward =>
        MMFirstClearRewardTable.Get()?.GetNext(Me.StageClearRewardHistory.Value.ToHashSet());

    /// <summary>
    /// With no next reward the comparison is null == true, which gives false. It needs no open
    /// screen.
    /// </summary>
    public static bool CheckRewardAvailable() => NextReward?.IsAvailable(Me.MaxChapter, Me.MaxStage) == true;

    protected override void InitializeUI(ProxyData_MMStageReward view, StageContext? context) => RefreshUI(isInit: true);

    private void RefreshUI(bool isInit)
    {
        var rows = MMFirstClearRewardTable.Get()!.Rows.OrderBy(row => row.ID).ToList();
        // Rows with chapter 0 stay in the list, but their item hides its contents, so they can't
        // be the last visible one. With chapters 1, 2 and 0, the row of chapter 2 is the last.
        var last = rows.FindLast(row => row.Chapter != 0);
        // Once no reward is left, the last real row stays selected. Without such a row there is
        // nothing to show.
        if (Proxy is not { } view || (NextReward ?? last) is not { } selected)
            return;
        var isAvailable = CheckRewardAvailable();
        // Only the selected row can be marked as available, which keeps the claims in order even
        // if the player has already reached later stages.
        view.ItemListStage.Value =
        [
            .. rows.Select(row => new MMStageRewardScrollItemData
            {
                ChapterId = row.Chapter, StageId = row.Stage, IsForClearing = row.IsForClearing(), IsLast = row == last, IsSelected = row == selected,
                IsRewardAvailable = row == selected && isAvailable,
                Rewards = string.Join('\n', row.GetRewards().Select(static item => LateAnswers.NameOf(ItemTable.GetTableRow(item.ItemID)!, item.Count))),
            }),
        ];
        // The list has just been refilled, so it is first put back at the old row; the jump below
        // then scrolls from there. The index may be overwritten only after this.
        if (!isInit)
            view.ItemListStage.JumpDataIndex(_dataIndexBefore, centerFocusing: true);
        _dataIndexBefore = rows.IndexOf(selected);
        view.ItemListStage.JumpDataIndex(_dataIndexBefore, true, 0, isInit ? ETweenType.kImmediate : ETweenType.kLinear, ScrollSeconds);
        // The button and the hint exclude each other: the player sees either the claim or what is
        // still to be reached.
        view.BoolButtonReceive.Value = isAvailable;
        view.BoolStringNextStageInfo.Value = !isAvailable;
        view.StringNextStageInfo.Value = selected.IsForClearing()
            ? I18N.Format("MM_ACHIEVEMENT:MSG_NEXT_CLEAR", selected.Chapter)
            : I18N.Format("MM_ACHIEVEMENT:MSG_NEXT_STAGE", selected.Chapter, selected.Stage);
        view.ItemListReward.Value = [.. selected.GetRewards().Select(item => MailRewardSlotScrollItemData.Create(item.ItemID, item.Count))];
        // The handler holds the selected row, so each refresh has to set it again, or a click
        // would claim the previous reward. The refresh is handed to the reward popup and not run
        // directly in the reply.
        view.ButtonReceive.Value = () => Server.SendCSSCMMFirstClearReward(new() { chapter = selected.Chapter, stage = selected.Stage }, reply =>
            new PopupImplCommonReward(reply.rewards, () => RefreshUI(isInit: false), I18N.Get("MAILBOX:WORD_RECEIVE_SUCCESS"), canPlaySound: false).Show());
    }
}

public sealed class ProxyData_MMStageReward : ProxyData
{
    public readonly ItemDataListField ItemListStage = new(), ItemListReward = new();
    public readonly BoolField BoolButtonReceive = new(), BoolStringNextStageInfo = new();
    public readonly ButtonField ButtonReceive = new();
    public readonly StringField StringNextStageInfo = new();
}

/// <summary>
/// A refresh creates new objects and doesn't change these, as all values are set at creation.
/// </summary>
public sealed class MMStageRewardScrollItemData : JOVScrollItemData
{
    public int ChapterId { get; init; }
    public int StageId { get; init; }
    public bool IsForClearing { get; init; }
    public bool IsLast { get; init; }
    public bool IsSelected { get; init; }
    public bool IsRewardAvailable { get; init; }
    /// <summary>
    /// One line of text for each reward, joined by line breaks for the tooltip.
    /// </summary>
    public required string Rewards { get; init; }
}

public sealed class MMStageRewardScrollItem : JOVScrollItem<MMStageRewardScrollItemData>
{
    public JOVText TextChapter = null!, TextStage = null!;
    public JOVImage Picture = null!;
    public SceneObject Contents = null!, ObjectSelected = null!, ObjectRewardAvailable = null!, ObjectLine = null!;
    public JOVButtonEx Explain = null!;

    public override void Init()
    {
        // Data is read when the hold begins, so the tooltip belongs to the row that the item shows
        // at that moment.
        Explain.OnPointerHoldHandler = () =>
            SharedTooltip.OpenContentsTooltip(JOVResources.Load<Sprite>("UI/Icon/gift"), I18N.Get("MM_ACHIEVEMENT:WORD_TITLE"), Data.Rewards);
        Explain.OnPointerReleaseHandler = SharedTooltip.CloseTooltip;
    }

    protected override void Show(MMStageRewardScrollItemData data)
    {
        // Chapter 0 marks an entry without a visible stage. The lines below still run for it,
        // which is why the chapter's table row may be null.
        Contents.ActiveSelf = data.ChapterId != 0;
        TextChapter.Text = I18N.Format("MM_ACHIEVEMENT:WORD_STAGE_INFO_1", data.ChapterId);
        TextStage.Text = data.IsForClearing ? I18N.Get("MM_ACHIEVEMENT:WORD_CLEAR") : I18N.Format("MM_ACHIEVEMENT:WORD_STAGE_INFO_2", data.StageId);
        Picture.Sprite = UIResourceWrapper.LoadChapterSprite(MMChaptersTable.GetTableRow(data.ChapterId)?.ImagePath);
        (ObjectLine.ActiveSelf, ObjectSelected.ActiveSelf) = (!data.IsLast, data.IsSelected);
        ObjectRewardAvailable.ActiveSelf = data.IsRewardAvailable;
    }
}
