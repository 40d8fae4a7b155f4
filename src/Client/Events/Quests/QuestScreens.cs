using Kiv.Client.Lobby;
using Kiv.Client.Shops;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Items;
using Kiv.Tables.Menus;

namespace Kiv.Client.Events;

/// <summary>Methods that the screens of quests, events and the pass share.</summary>
internal static class QuestScreens
{
    public static ELobbyCommandType CommandOf(string quickLink) => LobbyCommandUtility.TryGetCommandType(quickLink, out var command) ? command : default;

    /// <summary>The level gifts that the player can claim.</summary>
    public static IEnumerable<int> WaitingLevels => DataManager.Quest.CustomData.MainQuestContext.Value.AvailableRewards;

    /// <summary>The daily quests whose rewards the player can claim.</summary>
    public static IEnumerable<int> WaitingDailies => DataManager.Quest.CustomData.DailyQuestContext.Value.AvailableRewards;

    /// <summary>The action that follows the link; null if the link names no command.</summary>
    public static Action? Shortcut(string quickLink, LobbyCommandArgs? args = null) => CommandOf(quickLink) is var command and not ELobbyCommandType.kUndefined
        ? () => Run(command, args)
        : null;

    /// <summary>The action that leads to where the quest can be done. For a training quest it opens that training.</summary>
    public static Action? Shortcut(QuestsTable.QuestsData quest) => Shortcut(quest.QuickLink,
        quest.Type == (int)EQuestType.kTraining && TrainingMenuTable.Get()?.Rows.FirstOrDefault(row => row.TutorialID == quest.Cond1) is { } training
            ? new TrainingRoomCommandArgs(training.ID)
            : null);

    /// <summary>The label of a button that claims this many quests.</summary>
    public static string ClaimLabel(int count) => I18N.Get(count > 1 ? "ATTENDANCE:WORD_CLAIM_ALL" : "MAILBOX:WORD_RECEIVE_REWARD");

    /// <summary>
    /// Claims the rewards of one list and shows them together. If they bring a new rank of the pass, the rank is announced afterwards.
    /// </summary>
    /// <param name="then">Runs after the rewards. Gets the object that delays the announcement until it is disposed.</param>
    /// <param name="onPaid">Runs as soon as the player can go on: at once, or after the window of a rare reward.</param>
    public static void ClaimAll(
        IEnumerable<int> quests, Action<IDisposable>? then = null, Action? onPaid = null, IEnumerable<NewbieQuestModel.NewbieQuestInfo>? steps = null)
    {
        var hold = PopupImplBubblePassRankUp.Hold();
        then ??= static held => held.Dispose();
        var server = KivGameServerManager.Instance;
        var (waiting, waitingSteps) = (quests.ToList(), steps?.ToList() ?? []);
        var (rewards, open) = (new List<PbAddedItem>(), waiting.Count + waitingSteps.Count);
        foreach (var id in waiting)
            server.SendCSSCGetQuestReward(new CSGetQuestReward { quest_id = id }, reply => Take(reply.rewards));
        foreach (var step in waitingSteps)
        {
            server.SendCSSCNewbieQuestReward(new CSNewbieQuestReward { slot_number = step.SlotNumber, is_bonus = step.IsBonus },
                reply => Take(reply.rewards), _ => Take([]));
        }
        if (open == 0)
            then(hold);

        void Take(IEnumerable<PbAddedItem> paid)
        {
            rewards.AddRange(paid);
            if (--open == 0)
                ShowRewards();
        }

        void ShowRewards()
        {
            if (rewards.Count == 0)
            {
                then(hold);
                return;
            }
            PopupImplCommonReward popup = null!;
            popup = new(rewards, () =>
            {
                then(hold);
                if (!popup.IsLine)
                    onPaid?.Invoke();
            }) { IsPassing = true };
            ShowToWear(popup, rewards);
            if (popup.IsLine)
                onPaid?.Invoke();
        }
    }

    public static IEnumerable<NewbieQuestModel.NewbieQuestInfo> WaitingSteps =>
        DataManager.Quest.CustomData.NewbieQuestInfo.Value.Due.Where(static step => !PaysPass(step));

    public static bool PaysPass(NewbieQuestModel.NewbieQuestInfo step) =>
        QuestsTable.GetTableRow(step.QuestID)?.GetRewards().Exists(static reward => reward.ItemID == (int)EBubblePassIds.kPreminumPass) == true;

    public static void ShowReceived(List<PbAddedItem> rewards, Action? onClose = null) =>
        ShowToWear(new(rewards, onClose, I18N.Get("MAILBOX:WORD_RECEIVE_SUCCESS")) { IsPassing = true }, rewards);

    /// <summary>Replaces the rows of a list without changing its scroll position.</summary>
    public static void Redraw(this ProxyData.ItemDataListField list, IEnumerable<JOVScrollItemData> records)
    {
        List<JOVScrollItemData> fresh = [.. records];
        if (list.Value?.Count != fresh.Count)
        {
            list.Value = fresh;
            return;
        }
        list.Value.Clear();
        list.Add(fresh, keepPosition: true);
        list.RefreshVisibleItemViews();
    }

    /// <summary>
    /// If no visible row has a reward to claim, scrolls to the first one that has. Otherwise nothing moves below the player's mouse.
    /// </summary>
    public static void ScrollToClaim<T>(this ProxyData.ItemDataListField list, Func<T, bool> isDue) where T : JOVScrollItemData
    {
        var due = list.Value!.Index().Where(row => isDue((T)row.Item)).Select(static row => row.Index).ToList();
        var (first, last) = (list.GetStartDataIndexInCurrentView?.Invoke(), list.GetEndDataIndexInCurrentView?.Invoke());
        if (due.Count > 0 && !due.Exists(index => index >= first && index <= last))
            list.JumpDataIndex(due[0], centerFocusing: true);
    }

    /// <summary>Shows the rewards, and lets the player put new clothes on at once.</summary>
    private static void ShowToWear(PopupImplCommonReward popup, List<PbAddedItem> rewards)
    {
        // A line would cover the words of a guide.
        ShopPurchaseRoutines.OfferToWear(0, rewards, wear => popup.PutOn = wear, popup.CloseIfOpen, tells: !UISceneManager.IsTutorialRunning());
        popup.Show();
    }

    private static void Run(ELobbyCommandType command, LobbyCommandArgs? args)
    {
        var lobby = GameStageLobby.Instance;
        if (command == ELobbyCommandType.kOpenInvitation && lobby.Party.IsEngaged)
        {
            Tell.Line("COMMON:MSG_CANNOT_USE_IN_PARTY");
            return;
        }

        // The invitation popup must open over the lobby itself, so close the other screens first.
        if (command == ELobbyCommandType.kOpenInvitation && EUnlockIdForContents.kFriendInvitation.IsUnlock())
            lobby.Screens.ResetAllStageImpls();
        lobby.ExecuteLobbyCommand(command, args);
    }

    public static void Remember(string key, int value)
    {
        Host.Current.Preferences.Set(key, value);
        Host.Current.Preferences.Save();
    }
}
