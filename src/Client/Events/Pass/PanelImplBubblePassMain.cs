/*
 * Fills the pass tab from the player's record and the reward table, and lets the player try
 * rewards on. OnShown connects the buttons and listens to the pass data, so a change of rank or
 * status runs UpdateUI, which rebuilds both lists. RecordOf gives each rank a click handler
 * leading to OnClickItem, which dresses the character beside the ranks and opens a preview;
 * FocusReward takes the same way from outside. BubblePassRankScrollItem draws a single rank by
 * comparing its grade with the player's.
 */
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Items;
using static Kiv.Protocol.BubblePassStatus;

namespace Kiv.Client.Events;

/// <summary>The tab with the rewards of all ranks, on a free and a premium track. The top rank is shown separately.</summary>
public sealed class PanelImplBubblePassMain() : TabPanel(UISlotType.kBubblePass_Panel_Main)
{
    private ProxyData_BubblePass_Main View => (ProxyData_BubblePass_Main)ProxyRef!;

    /// <summary>
    /// The code relies on the rows being sorted by grade, starting at 1: the last row is taken as
    /// the top rank, and a grade minus 1 is its index in the list.
    /// </summary>
    private static IReadOnlyList<RewardBubblePassTable.RewardBubblePassData> Ranks => RewardBubblePassTable.Get()!.Rows;

    /// <summary>Shows the rank's set on the character, and scrolls to the rank.</summary>
    public void FocusReward(int rewardID)
    {
        if (RewardBubblePassTable.GetTableRow(rewardID) is not { } rank || !rank.GetPreview().Any())
            return;
        OnClickItem(rank, rank.GetPreview().First());
        // The top rank is not in RankList, so it scrolls to the rank before it. With 30 ranks,
        // grade 30 gives index 28, the last one in the list, and grade 5 gives index 4.
        View.RankList.JumpDataIndex(Math.Min(rank.Grade, Ranks.Count - 1) - 1);
    }

    protected override void OnShown()
    {
        View.ButtonPurchasePremiumPass.Value = OfferPremiumPass;
        View.ButtonPassInfo.Value = () => ShowPassInfo(StageImplBubblePass.Record.status);
        // BUBBLE_PASS_NORMAL stands for closed here, as ShowPassInfo then hides both the dim layer
        // and the premium plus part.
        View.ButtonCloseInfo.Value = View.InfoArea.Value = () => ShowPassInfo(BUBBLE_PASS_NORMAL);
        View.ButtonOpenBubblePointTooltip.Value = () => View.ActiveBubblePointTooltip.Value = true;
        View.ButtonCloseBubblePointTooltip.Value = View.BubblePointTooltipArea.Value = () => View.ActiveBubblePointTooltip.Value = false;
        new FittingStand(View.HolderPlayer).ShowPlayer();
        Disposables.Add(DataManager.BubblePass.ServerData.BubblePassInfo.Listen(UpdateUI));
        // Draws the current state explicitly, so the tab does not depend on a later change of the
        // data.
        UpdateUI();
    }

    private void UpdateUI()
    {
        var record = StageImplBubblePass.Record;
        var isInSeason = DataManager.BubblePass.IsInSeason;
        var isPremium = DataManager.BubblePass.IsPremium;
        var isPlus = record.status == BUBBLE_PASS_PREMIUM_PLUS;
        // A premium player still sees the button, labelled as an upgrade; it goes away with
        // premium plus or outside the season.
        View.ActiveButtonPurchasePremiumPass.Value = isInSeason && !isPlus;
        View.ActiveCurrentPass.Value = isInSeason && isPremium;
        View.LabelPurchasePremiumPass.Value = I18N.Get(isPremium ? "BPASS:WORD_PREMIUM_PASS_UPGRADE" : "COMMON:WORD_NOW_PURCHASE");
        View.ActivePremiumPassBenefitInfo.Value = View.ActiveLockPremiumRewards.Value = !isPremium;
        View.ActiveIconPremiumPlusPass.Value = isPlus;
        View.LabelCurrentPassName.Value = I18N.Get(isPlus ? "BPASS:WORD_PREMIUM_PLUS" : "BPASS:WORD_PREMIUM_PASS");
        View.RankList.Redraw(Ranks.SkipLast(1).Select(RecordOf));
        View.TopRankList.Value = [RecordOf(Ranks[^1])];
        // Skips grade 0, which has no entry, and the top grade, which is outside this list. With
        // 30 ranks, grades 1 to 29 scroll to indices 0 to 28.
        if (record.grade > 0 && record.grade < Ranks.Count)
            View.RankList.JumpDataIndex(record.grade - 1);
    }

    /// <summary>
    /// The last rank in the scrolling list has the grade Ranks.Count - 1, since the top rank is
    /// shown apart. BubblePassRankScrollItem leaves out its line on the right.
    /// </summary>
    private BubblePassRankScrollItemData RecordOf(RewardBubblePassTable.RewardBubblePassData rank) =>
        new(rank, isLast: rank.Grade == Ranks.Count - 1, reward => OnClickItem(rank, reward));

    private void OnClickItem(RewardBubblePassTable.RewardBubblePassData rank, ItemCount reward)
    {
        if (!FittingStand.CanShow(reward.ItemID))
            return;
        // A reward from the rank's preview is tried on together with the rest of that preview; any
        // other is shown alone.
        List<ItemCount> set = rank.GetPreview().Contains(reward) ? [.. rank.GetPreview()] : [reward];
        // The character beside the ranks shows the reward, too, and keeps wearing it.
        new FittingStand(View.HolderPlayer).TryOn(reward, set, isSilent: true);
        Own(new PopupImplBubblePassRewardPreview(reward, set)).Show();
    }

    /// <summary>
    /// Plain premium turns on only the dim layer; premium plus turns on both.
    /// </summary>
    private void ShowPassInfo(BubblePassStatus status)
    {
        View.ActiveInfoDim.Value = status != BUBBLE_PASS_NORMAL;
        View.ActiveInfoPremiumPlusPass.Value = status == BUBBLE_PASS_PREMIUM_PLUS;
    }
}

public sealed class ProxyData_BubblePass_Main : ProxyData
{
    public readonly BoolField ActiveBubblePointTooltip = new(), ActiveButtonPurchasePremiumPass = new(), ActivePremiumPassBenefitInfo = new(),
        ActiveLockPremiumRewards = new(), ActiveCurrentPass = new(), ActiveIconPremiumPlusPass = new(), ActiveInfoPremiumPlusPass = new(), ActiveInfoDim =
            new();
    public readonly ButtonField ButtonOpenBubblePointTooltip = new(), ButtonCloseBubblePointTooltip = new(), ButtonPurchasePremiumPass = new(),
        ButtonPassInfo = new(), ButtonCloseInfo = new();
    public readonly MiniPopupField BubblePointTooltipArea = new(), InfoArea = new();
    public readonly StringField LabelPurchasePremiumPass = new(), LabelCurrentPassName = new();
    public readonly ItemDataListField RankList = new(), TopRankList = new();
    public readonly GameControlHolderField HolderPlayer = new();
}

public sealed class BubblePassRankScrollItemData(RewardBubblePassTable.RewardBubblePassData rank, bool isLast, Action<ItemCount> onClick) : JOVScrollItemData
{
    public RewardBubblePassTable.RewardBubblePassData Rank => rank;

    public override object? Subject => rank.Grade;

    public bool IsLastItem => isLast;

    public Action<ItemCount> OnClickButton => onClick;
}

public sealed class BubblePassRankScrollItem : JOVScrollItem<BubblePassRankScrollItemData>
{
    public SceneObject Highlight = null!, NoNormalReward = null!, RightLine = null!, Dim = null!;
    public JOVText TextRank = null!;
    public RewardIcons BubbleReward = null!, PremiumRewards = null!;

    protected override void Show(BubblePassRankScrollItemData data)
    {
        var rank = data.Rank;
        var grade = StageImplBubblePass.Record.grade;
        // A premium pass counts only during the season; outside it, the premium rewards are drawn
        // as for a player without one.
        var isPremium = DataManager.BubblePass is { IsInSeason: true, IsPremium: true };
        TextRank.Text = $"{rank.Grade}";
        // At grade 7, ranks from 8 on are dimmed, rank 7 is highlighted, and the free rewards of
        // ranks 1 to 7 are marked as received.
        Dim.ActiveSelf = grade < rank.Grade;
        Highlight.ActiveSelf = grade == rank.Grade;
        NoNormalReward.ActiveSelf = rank.RewardItemID1 < 1;
        RightLine.ActiveSelf = !data.IsLastItem;
        BubbleReward.Show(rank.GetRewards(), isReceived: grade >= rank.Grade, onClick: data.OnClickButton);
        // Premium rewards count as received only if the player has the premium pass and has
        // reached the rank. The two excluded token ids never appear in this row.
        PremiumRewards.Show(
            rank.GetPremiumRewards()
                .Where(reward => (EBubblePassIds)reward.ItemID is not (EBubblePassIds.kVirirLimitToken1 or EBubblePassIds.kVirirLimitToken2)),
            !isPremium, isPremium && grade >= rank.Grade, data.OnClickButton);
    }
}
