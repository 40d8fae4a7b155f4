using System.Collections;
using Kiv.Client.Platform;
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using Kiv.Tables.Economy;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Client.Lobby;

/// <summary>
/// The popups that open when the player enters the lobby or returns from a screen. They open one at a time, in the order of a table.
/// </summary>
internal sealed class EntryPopups(GameStageLobby lobby)
{
    /// <summary>The seconds to wait for the store, so that it can't block the lobby.</summary>
    private const float StorePatience = 3;

    private Routine? _opening;

    /// <summary>The popup that is open now.</summary>
    private (UISlotType Slot, Action<Action> Show)? _open;

    public bool IsBusy => _opening is { IsDone: false } || Queue.InOperation;

    private static UserData.CustomDataDef User => DataManager.User.CustomData;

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

    /// <summary>
    /// Stops the queue. Popups that the player hasn't closed yet wait until they enter the lobby again. If there is nothing left to show by
    /// then, they don't open.
    /// </summary>
    public void Suspend()
    {
        Queue.Suspended = true;
        if (_open is var (slot, show))
        {
            // The event center counts as shown from when it opens.
            User.IsEventCenterPopupShown.Value &= slot != kEventCenter;
            Reserve(slot, show);
        }
        _open = null;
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

    private static bool IsDue(UISlotType slot) => slot switch
    {
        kAttendance => !User.IsAttendancePopupShown && EUnlockIdForContents.kEventCenter.IsUnlock(),
        kEventCenter => !User.IsEventCenterPopupShown,
        kSeason_SeasonClosedPopup => IsFirst(User.IsSeasonClosedPopupOpend),
        kAttendanceForReturnedUserPopup => IsFirst(User.IsAttendanceForReturnedUserPopupShown) && EUnlockIdForContents.kEventCenter.IsUnlock(),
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
        if (!User.IsGuxBannerOpendAtLobby)
            Reserve(kGuxBanner_EnterLobby, next => Promotions.ShowBanner((() => User.IsGuxBannerOpendAtLobby.Value = true) + next));
        ReservePromotion(kGuxPromotion_EnterLobby, "enter_lobby", User.IsGuxPromotion1OpendAtLobby);
        ReservePromotion(kGuxPromotion_EnterLobby2, "enter_lobby2", User.IsGuxPromotion2OpendAtLobby);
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

    private void ReservePromotion(UISlotType slot, string id, DataField<bool> wasOpened)
    {
        if (wasOpened)
            return;
        Reserve(slot, next =>
        {
            wasOpened.Value = true;
            Promotions.Show(id, next, cover: slot);
        });
    }

    private void RegisterTutorialFlow()
    {
        if (!StageTutorials.AreDue(StageEnum.kLobby))
            return;
        if (LobbyTutorials.NeedsPlayerAlone)
            StageImplParty.CSPairingQuit();
        Reserve(kTutorial_Main, next =>
        {
            // If the player leaves the lobby during a tutorial, the next visit adds those that are due then.
            _open = null;
            lobby.StartRoutine(Run(next));
        });

        IEnumerator Run(Action next)
        {
            yield return StageTutorials.Current!.Run(StageEnum.kLobby, lobby.Disposables);
            if (LobbyTutorials.LetOthersFollow)
            {
                next();
                yield break;
            }
            // The other popups wait for the next visit, because they would cover what the tutorial has led to.
            Queue.Suspended = true;
            lobby.ShowGains();
        }
    }

    /// <summary>Adds a popup to the queue. When it has closed, or couldn't open, the queue continues once.</summary>
    private void Reserve(UISlotType slot, Action<Action> show) => Queue.Reserve(slot, () =>
    {
        var (hasEnded, isOpening) = (false, true);
        _open = (slot, show);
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

        void Next()
        {
            if (hasEnded)
                return;
            (hasEnded, _open) = (true, null);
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
        else
            Queue.OpenNext();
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
        Queue.OpenFirst(forceOffSuspended: true);
    }
}
