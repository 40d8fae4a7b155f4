using System.Collections;
using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using Kiv.Tables.Economy;
using static Kiv.Client.Ui.UISlotType;

namespace Kiv.Client.Lobby;

/// <summary>What players see when they arrive in the lobby or return to it from a screen: one at a time, in the order of the rule table.</summary>
internal sealed class EntryPopups(GameStageLobby lobby)
{
    /// <summary>A store that doesn't answer must not block the lobby.</summary>
    private const float StorePatience = 3;

    /// <summary>What isn't over after so many seconds is a window, and no question to the platform that has come to nothing.</summary>
    private const float AnswerSeconds = 0.2f;

    private Routine? _opening;

    public bool IsBusy => _opening is { IsDone: false } || Queue.InOperation;

    private static UserData.CustomDataDef User => DataManager.User.CustomData;

    private PopupUIFlowController Queue => field ??= PopupUIFlowController.For(
        nameof(StageEnum.kLobby), ConfigPopupFlowRuleTable.Get()?.Rows.Select(row => (row.StageEnum, row.UISlotType)) ?? []);

    /// <summary>Once per session, finds unfinished payments and submits them.</summary>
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

    /// <summary>Popups that weren't opened stay queued until the lobby is entered again.</summary>
    public void Suspend()
    {
        Queue.Suspended = true;
        if (_opening is { IsDone: false })
            UISceneManager.UnBlockScreenTouch();
        _opening?.Stop();
        _opening = null;
    }

    /// <summary>What the last session left unopened may be another player's, and is due anew if it isn't.</summary>
    public void Forget() => Queue.FlushAll();

    /// <summary>True the first time it is asked in a session.</summary>
    private static bool IsFirst(DataField<bool> wasShown) => !wasShown && (wasShown.Value = true);

    /// <summary>A new player gets one novelty at a time. Later too they wait for a visit without a guide.</summary>
    private static int FirstLevelOf(UISlotType news) => news switch
    {
        kBubblePass_SeasonStartPopup => 3,
        kSeason_SeasonBeganPopup => 4,
        _ => 5,
    };

    private static bool IsDue(UISlotType slot) => slot switch
    {
        kEventCenter or kSeason_SeasonBeganPopup or kBubblePass_SeasonStartPopup
            when DataManager.User.ServerData.Level < FirstLevelOf(slot) || StageTutorials.AreDue(StageEnum.kLobby) => false,
        kAttendance => !User.IsAttendancePopupShown,
        kEventCenter => !User.IsEventCenterPopupShown,
        kSeason_SeasonClosedPopup => IsFirst(User.IsSeasonClosedPopupOpend),
        kAttendanceForReturnedUserPopup => IsFirst(User.IsAttendanceForReturnedUserPopupShown) && EUnlockIdForContents.kEventCenter.IsUnlock(),
        _ => true,
    };

    private static void ShowMessageSkillExpired(Action next)
    {
        var hasExpired = DataManager.Inventory.CustomData.HasNoticeSkillExpired;
        if (hasExpired)
            Tell.Line("HOTTIME:MSG_EVENT_RENEWED");
        hasExpired.Value = false;
        next();
    }

    private void RegisterModalPopups()
    {
        // A tutorial that goes on here isn't interrupted: all else waits for the next visit.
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

    /// <summary>A popup lets the queue go on once, also when it fails to open.</summary>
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
        if (!hasEnded)
            lobby.StartRoutine(Note());

        IEnumerator Note()
        {
            yield return Wait.Seconds(AnswerSeconds);
            User.HasMetWindow.Value |= !hasEnded;
        }

        void Next()
        {
            if (hasEnded)
                return;
            hasEnded = true;
            // Most have nothing to show, and so hold nobody up.
            if (isOpening)
                GoOn();
            else if (!Queue.Suspended)
                lobby.StartRoutine(GoOnAfterLink());
        }
    });

    /// <summary>A popup closes before its link has opened a screen or another window, which may ask the server first.</summary>
    private IEnumerator GoOnAfterLink()
    {
        yield return null;
        while (lobby.NetworkUIView!.IsReplyDue)
            yield return null;
        GoOn();
    }

    /// <summary>A player who has followed a link sees the rest on the way back from there.</summary>
    private void GoOn()
    {
        if (UISceneManager.GetLastScene() != lobby || lobby.StageImpls.Any(static screen => screen is StagePopup { IsVisible: true }))
            Queue.Suspended = true;
        else if (GameStageLobby.MayAnnounce)
            Queue.OpenNext();
        else
            Rest();
    }

    /// <summary>The others stay queued until after the next match.</summary>
    private void Rest()
    {
        Queue.Suspended = true;
        lobby.ShowGains();
    }

    private IEnumerator StartOpeningModalRoutine()
    {
        UISceneManager.BlockScreenTouch();
        // The move that brought the player here must be over before a popup may make another.
        yield return null;
        yield return KivGameServerManager.Instance.WaitFor(static () => DataManager.Billing.CustomData.PreBillingProcess, StorePatience);
        yield return Wait.Until(static () => KivUIs.Instance.GetSlotStatus(kLogin_Main) == UISlotStatus.kUnloaded);
        UISceneManager.UnBlockScreenTouch();
        if (UISceneManager.GetLastScene() != lobby)
            yield break;
        Queue.AttachFinishedCallback(lobby.ShowGains);
        // A guide comes first, and decides itself when it may.
        if (GameStageLobby.MayAnnounce || StageTutorials.AreDue(StageEnum.kLobby))
            Queue.OpenFirst(forceOffSuspended: true);
        else if (!Queue.InOperation)
            Rest();
    }
}
