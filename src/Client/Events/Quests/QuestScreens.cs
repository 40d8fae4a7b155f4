using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Menus;

namespace Kiv.Client.Events;

/// <summary>Methods that the screens of quests, events and the pass share.</summary>
internal static class QuestScreens
{
    public static ELobbyCommandType CommandOf(string quickLink) => LobbyCommandUtility.TryGetCommandType(quickLink, out var command) ? command : default;

    /// <summary>The action that follows the link; null if the link names no command.</summary>
    public static Action? Shortcut(string quickLink, LobbyCommandArgs? args = null) => CommandOf(quickLink) is var command and not ELobbyCommandType.kUndefined
        ? () => Run(command, args)
        : null;

    /// <summary>The action that leads to where the quest can be done. For a training quest it opens that training.</summary>
    public static Action? Shortcut(QuestsTable.QuestsData quest) => Shortcut(quest.QuickLink,
        quest.Type == (int)EQuestType.kTraining && TrainingMenuTable.Get()?.Rows.FirstOrDefault(row => row.TutorialID == quest.Cond1) is { } training
            ? new TrainingRoomCommandArgs(training.ID)
            : null);

    /// <summary>
    /// The action that opens a feature that was unlocked. The daily shop has no command, so its link in the table only leads to the item shop.
    /// </summary>
    public static Action? Shortcut(ContentsUnlockTable.ContentsUnlockData feature) => feature.DataId == (int)EUnlockIdForContents.kDailyShop
        ? static () => GameStageLobby.Instance.Screens.Open(ELobbyScreen.kDailyShop)
        : Shortcut(feature.QuickLink);

    /// <summary>Claims a quest's reward and shows it. If it brings a new rank of the pass, the rank is announced afterwards.</summary>
    /// <param name="then">Runs after the reward. Gets the object that delays the announcement until it is disposed.</param>
    public static void Claim(int quest, Action<IDisposable>? then = null)
    {
        var show = PrepareReward(then);
        KivGameServerManager.Instance.SendCSSCGetQuestReward(new CSGetQuestReward { quest_id = quest }, reply => show(reply.rewards));
    }

    /// <summary>Claims the reward of one of the first steps.</summary>
    /// <param name="onPaid">Runs when the reward has arrived, behind the window that shows it.</param>
    public static void Claim(NewbieQuestModel.NewbieQuestInfo step, Action onPaid)
    {
        var show = PrepareReward(then: null);
        KivGameServerManager.Instance.SendCSSCNewbieQuestReward(new CSNewbieQuestReward { slot_number = step.SlotNumber, is_bonus = step.IsBonus }, reply =>
        {
            show(reply.rewards);
            onPaid();
        }, _ => show([]));
    }

    public static void ShowReceived(IEnumerable<PbAddedItem> rewards, Action? onClose = null) =>
        new PopupImplCommonReward(rewards, onClose, I18N.Get("MAILBOX:WORD_RECEIVE_SUCCESS")).Show();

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

    /// <summary>Delays the news of a new rank until the player has closed the window with the rewards.</summary>
    /// <returns>Shows the rewards. Without any, goes on at once.</returns>
    private static Action<List<PbAddedItem>> PrepareReward(Action<IDisposable>? then)
    {
        var hold = PopupImplBubblePassRankUp.Hold();
        then ??= static held => held.Dispose();
        return rewards =>
        {
            if (rewards.Count == 0)
                then(hold);
            else
                new PopupImplCommonReward(rewards, () => then(hold)).Show();
        };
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
