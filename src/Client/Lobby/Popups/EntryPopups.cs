using System.Collections;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Client.Lobby;

/// <summary>
/// The popups that open when the player enters the lobby or returns from a screen. They open one at a time, in the order of a table.
/// </summary>
internal sealed class EntryPopups(GameStageLobby lobby)
{
    /// <summary>The seconds to wait for the store, so that it can't block the lobby.</summary>
    private const float StorePatience = 3;

    /// <summary>
    /// In seconds. If an entry ends sooner than this, or while the client waits for the server, it has shown no window and has only asked
    /// whether there was something to show.
    /// </summary>
    private const float AnswerSeconds = 0.2f;

    private Routine? _opening;

    public bool IsBusy => _opening is { IsDone: false } || Queue.InOperation;

    private static UserData.CustomDataDef User => DataManager.User.CustomData;

    /// <summary>True if the player has come from a match and hasn't opened a screen of the lobby since then.</summary>
    public bool FollowsMatch { get; set; }

    /// <summary>
    /// Whether the next popup may open now. Events, notices and offers wait until after the next match if the player has already met another
    /// window. Offers never open right after a match, when the player wants to play again. Guides have their own rule,
    /// and the day's gift also follows the one for players who were away for long.
    /// </summary>
    private bool MayOpenNext => Queue.Next is kTutorial_Main or kAttendance || LobbyPace.MayAnnounce && Queue.Next switch
    {
        kEventCenter or kNotice_NoticePopup => !LobbyPace.HasInterrupted,
        kBubblePass_SeasonStartPopup or kGuxPromotion_EnterLobby or kGuxPromotion_EnterLobby2 or kGuxPromotion_Level5Market =>
            !LobbyPace.HasInterrupted && !FollowsMatch,
        _ => true,
    };

    private PopupUIFlowController Queue => field ??= PopupUIFlowController.For(
        nameof(StageEnum.kLobby), ConfigPopupFlowRuleTable.Get()?.Rows.Select(row => (row.StageEnum, row.UISlotType)) ?? []);

    /// <summary>Once in a session, finds unfinished payments and sends them to the server.</summary>
    public void RestorePurchases()
    {
        if (DataManager.Billing.CustomData.PreBillingProcess)
            return;
        PlatformManager.Instance.BillingRequestProducts(DataManager.Billing.GetPids(), _ =>
        {
            if (lobby.IsMyStageEnabled() && lobby.Screens.All<IPurchaseRestorer>().FirstOrDefault() is { } restorer)
                restorer.Restore(Done);
            else if (lobby.IsMyStageEnabled())
                Done();
        });

        static void Done() => DataManager.Billing.CustomData.PreBillingProcess.Value = true;
    }

    public void StartOpeningModalPopups()
    {
        RegisterModalPopups();
        if (_opening is not { IsDone: false })
            _opening = lobby.StartRoutine(StartOpeningModalRoutine());
    }

    /// <summary>Stops the queue. Popups that haven't opened wait until the player enters the lobby again.</summary>
    public void Suspend()
    {
        Queue.Suspended = true;
        if (_opening is { IsDone: false })
            UISceneManager.UnBlockScreenTouch();
        _opening?.Stop();
        _opening = null;
    }

    /// <summary>
    /// Empties the queue when a session ends. The next session may belong to another player, and otherwise adds the popups again.
    /// </summary>
    public void Forget() => Queue.FlushAll();

    /// <summary>Returns true only for the first call in a session.</summary>
    private static bool IsFirst(DataField<bool> wasShown) => !wasShown && (wasShown.Value = true);

    /// <summary>
    /// The level from which a player sees this popup. The levels differ, so that new players get one new thing at a time.
    /// </summary>
    private static int FirstLevelOf(UISlotType news) => news switch
    {
        kBubblePass_SeasonStartPopup => 3,
        kSeason_SeasonBeganPopup => 8,
        _ => 5,
    };

    private static bool IsDue(UISlotType slot) => slot switch
    {
        kEventCenter or kSeason_SeasonBeganPopup or kBubblePass_SeasonStartPopup
            when DataManager.User.ServerData.Level < FirstLevelOf(slot) || StageTutorials.AreDue(StageEnum.kLobby) => false,
        kAttendance => !User.IsAttendancePopupShown,
        kEventCenter => !User.IsEventCenterPopupShown,
        kSeason_SeasonClosedPopup => IsFirst(User.IsSeasonClosedPopupOpend),
        kAttendanceForReturnedUserPopup => IsFirst(User.IsAttendanceForReturnedUserPopupShown),
        _ => true,
    };

    private void ShowMessageSkillExpired(Action next)
    {
        var hasExpired = DataManager.Inventory.CustomData.HasNoticeSkillExpired;
        if (hasExpired)
            Tell.Line("HOTTIME:MSG_EVENT_RENEWED");
        hasExpired.Value = false;
        next();
    }

    private void RegisterModalPopups()
    {
        // Don't interrupt a tutorial that continues in the lobby. All popups wait for the next visit.
        if (StageTutorials.Current is { IsRunning: true })
        {
            RegisterTutorialFlow();
            return;
        }
        if (IsFirst(User.IsNoticeOpendAtLobby) && I18N.Locale != I18N.Localization.kKorean)
            Reserve(kGuxNotice_EnterLobby, next => PlatformManager.Instance.ShowNotice(Promotions.Cover(kGuxNotice_EnterLobby, next)));
        if (IsFirst(User.IsGuxBannerOpendAtLobby))
            Reserve(kGuxBanner_EnterLobby, Promotions.ShowBanner);
        if (IsFirst(User.IsGuxPromotion1OpendAtLobby))
            Reserve(kGuxPromotion_EnterLobby, next => Promotions.Show("enter_lobby", next, cover: kGuxPromotion_EnterLobby));
        if (IsFirst(User.IsGuxPromotion2OpendAtLobby))
            Reserve(kGuxPromotion_EnterLobby2, next => Promotions.Show("enter_lobby2", next, cover: kGuxPromotion_EnterLobby2));
        if (Promotions.IsOnWinningStreak)
            Reserve(kGuxPromotion_Level5Market, next => Promotions.Show("level5_market", next));
        if (Promotions.IsAnniversary)
            Reserve(kGuxPromotion_CharacterCreate_1YearOld, Promotions.ShowAnniversary);
        Reserve(kGlobal_MessageBox_NotModal, ShowMessageSkillExpired);
        foreach (var popup in lobby.Screens.All<IEntryPopup>())
            foreach (var slot in popup.EntrySlots.Where(IsDue))
                Reserve(slot, next => popup.ShowAtEntry(slot, next));
        RegisterTutorialFlow();
    }

    private void RegisterTutorialFlow()
    {
        if (!StageTutorials.AreDue(StageEnum.kLobby))
            return;
        Reserve(kTutorial_Main, next => lobby.StartRoutine(Run(next)));

        IEnumerator Run(Action next)
        {
            yield return StageTutorials.Current!.Run(StageEnum.kLobby, lobby.Disposables);
            next();
        }
    }

    /// <summary>Adds a popup to the queue. When it has closed, or couldn't open, the queue continues once.</summary>
    private void Reserve(UISlotType slot, Action<Action> show) => Queue.Reserve(slot, () =>
    {
        var (hasEnded, isOpening) = (false, true);
        try
        {
            show(Next);
        }
        catch (Exception error)
        {
            Debug.LogException(error);
            Next();
        }
        isOpening = false;
        // Guides note themselves that they interrupt the player, and may follow the calendar of a new day. The other tutorials only need an
        // answer from the server.
        if (!hasEnded && slot != kTutorial_Main && Queue.Next != kTutorial_Main)
            lobby.StartRoutine(Note());

        IEnumerator Note()
        {
            do
                yield return Wait.Seconds(AnswerSeconds);
            while (lobby.NetworkUIView!.IsReplyDue);
            if (!hasEnded)
                LobbyPace.OnInterrupted();
        }

        void Next()
        {
            if (hasEnded)
                return;
            hasEnded = true;
            // Most popups have nothing to show. The queue then continues at once.
            if (isOpening)
                GoOn();
            else if (!Queue.Suspended)
                lobby.StartRoutine(GoOnAfterLink());
        }
    });

    /// <summary>
    /// Continues the queue after a popup has closed. Waits first, because a link in the popup may open a screen, perhaps after a request to
    /// the server.
    /// </summary>
    private IEnumerator GoOnAfterLink()
    {
        yield return null;
        while (lobby.NetworkUIView!.IsReplyDue)
            yield return null;
        GoOn();
    }

    /// <summary>Opens the next popup. If the player has followed a link to a screen, the queue waits until they return.</summary>
    private void GoOn()
    {
        if (UISceneManager.GetLastScene() != lobby || lobby.StageImpls.Any(static screen => screen is StagePopup { IsVisible: true }))
            Queue.Suspended = true;
        else if (MayOpenNext)
            Queue.OpenNext();
        else
            Rest();
    }

    /// <summary>Keeps the other popups in the queue until after the next match.</summary>
    private void Rest()
    {
        Queue.Suspended = true;
        lobby.ShowGains();
    }

    private IEnumerator StartOpeningModalRoutine()
    {
        UISceneManager.BlockScreenTouch();
        // Wait until the change to the lobby is complete, because a popup may start another change.
        yield return null;
        yield return KivGameServerManager.Instance.WaitFor(static () => DataManager.Billing.CustomData.PreBillingProcess, StorePatience);
        yield return Wait.Until(static () => KivUIs.Instance.GetSlotStatus(kLogin_Main) == UISlotStatus.kUnloaded);
        UISceneManager.UnBlockScreenTouch();
        if (UISceneManager.GetLastScene() != lobby)
            yield break;
        Queue.AttachFinishedCallback(lobby.ShowGains);
        // Guides are in the queue too, and have their own rule for when they may open.
        if (LobbyPace.MayAnnounce || StageTutorials.AreDue(StageEnum.kLobby))
            Queue.OpenFirst(forceOffSuspended: true);
        else if (!Queue.InOperation)
            Rest();
    }
}
