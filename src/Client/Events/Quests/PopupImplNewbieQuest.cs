using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Passes;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Items;

namespace Kiv.Client.Events;

/// <summary>The quests for new players, with a slot for each of the first days.</summary>
[LobbyScreen(ELobbyScreen.kNewbieQuest)]
public sealed class PopupImplNewbieQuest() : LobbyPopup<ProxyData_NewbieQuestPopup>(UISlotType.kQuest_NewbieQuestPopup)
{
    protected override void OnOpened(ProxyData_NewbieQuestPopup view)
    {
        view.CloseButton.Value = () => Close();
        Server.SendCSSCNewbieQuestInfo(_ => FillUIWithDataManager());
    }

    private void FillUIWithDataManager() => View?.QuestSlots.Redraw(DataManager.Quest.CustomData.NewbieQuestInfo.Value.SlotInfos.Select(slot =>
        new NewbieQuestScrollItemData(slot, CreateQuestUIInfo(slot.MainQuestInfo), CreateQuestUIInfo(slot.BonusQuestInfo))));

    private QuestScrollItemData? CreateQuestUIInfo(NewbieQuestModel.NewbieQuestInfo? info)
    {
        if (info == null || QuestsTable.GetTableRow(info.QuestID) is not { } quest)
            return null;
        return new(quest, info.CurrentClearCount, QuestScrollItemData.StateOf(info.CurrentClearCount >= quest.Count, info.IsRewarded))
        {
            CountText = $"{info.CurrentClearCount}/{quest.Count}",
            GoTo = QuestScreens.Shortcut(quest) is { } go ? (() => Close()) + go : null,
            ReceiveReward = quest.GetRewards().Exists(static reward => reward.ItemID == (int)EBubblePassIds.kPreminumPass)
                ? () => StartPass(info) : () => QuestScreens.Claim(info, FillUIWithDataManager),
        };
    }

    /// <summary>
    /// The premium pass starts at once, and the player may want to keep it for the next season. So it is claimed only after a confirmation.
    /// </summary>
    private void StartPass(NewbieQuestModel.NewbieQuestInfo info)
    {
        var instead = I18N.Format("COMMON:MSG_PREMIUM_PASS_TICKET_DIA_INSTEAD", ConfigBubblePassTable.Get()!.GetPremiumPassCompensation());
        SharedOkCancelMessagebox.Instance.Add(I18N.Get("POPUP:WORD_NOTIFICATION"),
            I18N.Format("COMMON:MSG_PREMIUM_PASS_TICKET_CONFIRM", StageImplBubblePass.LeftTimeText),
            () => QuestScreens.Claim(info, FillUIWithDataManager), null, new() { ActiveAdditionalMessage = true, AdditionalMessage = instead });
    }
}

public sealed class ProxyData_NewbieQuestPopup : ProxyData
{
    public readonly ButtonField CloseButton = new();
    public readonly ItemDataListField QuestSlots = new();
}

public sealed class NewbieQuestScrollItemData(NewbieQuestModel.StSlotInfo slot, QuestScrollItemData? main, QuestScrollItemData? bonus) : JOVScrollItemData
{
    public NewbieQuestModel.StSlotInfo Slot => slot;

    public override object? Subject => slot.SlotNumber;

    public QuestScrollItemData? MainQuestInfo => main;

    public QuestScrollItemData? BonusQuestInfo => bonus;
}

public sealed class NewbieQuestScrollItem : JOVScrollItem<NewbieQuestScrollItemData>, IUpdate
{
    public QuestScrollItem MainQuestBundle = null!, BonusQuestBundle = null!;
    public JOVImage MainImage = null!, BonusImage = null!;
    public SceneObject NotOpenGroup = null!, ClearedGroup = null!;
    public JOVText OpenDayLabel = null!, TitleLabel = null!;

    public override void Init()
    {
        MainQuestBundle.Init();
        BonusQuestBundle.Init();
    }

    public void Update()
    {
        if (Data?.Slot is not { } slot)
            return;
        // The cover only blocks the mouse, so disable the buttons for keys and game pads too.
        foreach (var bundle in new[] { MainQuestBundle, BonusQuestBundle })
        {
            bundle.BtnShortCut.Interactable = slot.IsOpenedNow;
            bundle.BtnReceiveReward.Interactable = slot.IsOpenedNow && bundle.Data?.IsDue == true;
        }

        if (NotOpenGroup.ActiveSelf = !slot.IsOpenedNow)
        {
            var left = ServerTime.Until(slot.OpenTs);
            OpenDayLabel.Text = left.TotalMinutes <= ConfigGlobalTable.GetInt("Quest:NewbiePackageOpenIntervalTime")
                ? I18N.Format("QUEST:WORD_UNTIL_RELEASE", DateTimeUtility.LeftTimeToString(left))
                : I18N.Get("QUEST:WORD_TO_BE_RELEASED");
        }
        else if (!NewbieQuestModel.IsSlotRead(slot.SlotNumber))
        {
            NewbieQuestModel.SetSlotRead(slot.SlotNumber);
            DataManager.Quest.CustomData.NewbieQuestInfo.Renotify();
        }
    }

    protected override void Show(NewbieQuestScrollItemData data)
    {
        var pictures = QuestPackageNewbieTable.Get()!.GetSlot(data.Slot.SlotNumber);
        TitleLabel.Text = I18N.Format("QUEST:WORD_QUEST_NUMBER", data.Slot.SlotNumber);
        ClearedGroup.ActiveSelf = data.Slot.MainQuestInfo.IsRewarded && data.Slot.BonusQuestInfo?.IsRewarded != false;
        MainImage.Sprite = JOVResources.Load<Sprite>(pictures?.MainQuestImage);
        BonusImage.Sprite = JOVResources.Load<Sprite>(pictures?.BonusQuestImage);
        foreach (var (bundle, quest) in new[] { (MainQuestBundle, data.MainQuestInfo), (BonusQuestBundle, data.BonusQuestInfo) })
        {
            if (!(bundle.Object.ActiveSelf = quest != null))
                continue;
            bundle.RefreshItemView(quest);
            // The bar ends with the quest. A claimed reward leaves its button, which can't be pressed any more.
            bundle.SliderProgress.Object.ActiveSelf = quest!.State == EQuestState.kInProgress;
            bundle.BtnReceiveReward.Object.ActiveSelf = quest.State != EQuestState.kInProgress;
            bundle.Complete.ActiveSelf = false;
        }
        Update();
    }
}
