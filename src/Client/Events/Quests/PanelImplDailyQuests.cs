using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;

namespace Kiv.Client.Events;

/// <summary>The tab with today's quests.</summary>
public sealed class PanelImplDailyQuests() : TabPanel(UISlotType.kGrowthGuide_Panel_DailyQuests)
{
    private ProxyDataGrowthGuide_DailyQuests View => (ProxyDataGrowthGuide_DailyQuests)ProxyRef!;

    public void SetFocus(int questId)
    {
        if (View.QuestScrollData.Value?.FindIndex(row => ((QuestScrollItemData)row).Quest.ID == questId) is >= 0 and var place)
            View.QuestScrollData.JumpDataIndex(place, centerFocusing: true);
    }

    private bool _hadPremium;

    protected override void OnShown()
    {
        RememberScrollOf(View.QuestScrollData);
        View.BtnPurchasePremiumPass.Value = OfferPremiumPass;
        Disposables.Add(DataManager.Quest.CustomData.DailyQuestContext.Listen(HandleQuestUI));
        Disposables.Add(DataManager.BubblePass.ServerData.BubblePassInfo.Listen(HandleQuestUI));
        HandleQuestUI();
    }

    protected override void EachSecond()
    {
        var pass = DataManager.BubblePass;
        View.LabelDailypointExpires.Value = DateTimeUtility.DailyResetLeftTimeToString();
        View.LabelWeeklypointExpires.Value = DateTimeUtility.WeeklyResetLeftTimeToString();
        View.ActivePurchasePremiumPassButton.Value =
            pass.IsInSeason && pass.ServerData.BubblePassInfo.Value.status != BubblePassStatus.BUBBLE_PASS_PREMIUM_PLUS;
        View.LabelPurchasePremiumPass.Value = I18N.Get(pass.IsPremium ? "BPASS:WORD_PREMIUM_PASS_UPGRADE" : "BPASS:WORD_PURCHASE_PREMIUM_PASS");
        View.ActiveLockPurchasePremiumPassButton.Value = !EUnlockIdForContents.kBubblePass.IsUnlock();
        View.LabelBubblePassLimitLevel.Value = ModeAccess.LimitText(EUnlockIdForContents.kBubblePass.RequiredLevel());
        // The season may end while the list is open. The premium quests then lose their buttons.
        if (_hadPremium != pass.HasPremium)
            HandleQuestUI();
    }

    private void HandleQuestUI()
    {
        _hadPremium = DataManager.BubblePass.HasPremium;
        View.QuestScrollData.Redraw(QuestScrollItemData.Dailies(static quest => QuestScreens.Claim(quest), ExplainPremiumQuests));
        EachSecond();
    }
}

public sealed class ProxyDataGrowthGuide_DailyQuests : ProxyData
{
    public readonly ItemDataListField QuestScrollData = new();
    public readonly StringField LabelDailypointExpires = new(), LabelWeeklypointExpires = new();
    public readonly StringField LabelPurchasePremiumPass = new(), LabelBubblePassLimitLevel = new();
    public readonly ButtonField BtnPurchasePremiumPass = new();
    public readonly BoolField ActivePurchasePremiumPassButton = new(), ActiveLockPurchasePremiumPassButton = new();
}
