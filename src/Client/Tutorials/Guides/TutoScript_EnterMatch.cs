using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Client.Tutorials;

/// <summary>Leads a new player into the first real match. It counts as cleared when the player is back from it.</summary>
[TutorialOrder(kTutorialEnterMatch, 0, StageEnum.kLobby)]
internal sealed class TutoScript_EnterMatch_Entry : GuideScript
{
    /// <summary>If no search has started after this many seconds, none is going to.</summary>
    private const float Grace = 1;

    private static readonly TargetOptions Choice = new() { ShowArrowAfter = null };

    // Of the ways into a match only Play is pointed out.
    private static readonly TargetOptions Lit = Choice with { IsFramed = false }, Allowed = Lit with { IsLit = false };

    /// <summary>The player invites a friend, has accepted an invitation, or looks for the settings first, and so needs no guide.</summary>
    private bool _goesOwnWay;

    private static bool IsOnTheWay => Lobby.Matching.IsUnderWay || DataManager.Match.CustomData.State == MatchData.EStageID.kMatchingRoom;
    private static bool IsAsking => KivGameServerManager.Instance.IsWaitingReply || SharedOkCancelMessagebox.Instance.IsShowing;

    /// <summary>What the Play button starts: a mode, or a group of them.</summary>
    private static GameMode Chosen
    {
        get => (GameMode)DevicePreferences.Instance.LastMatchMode;
        set => DevicePreferences.Instance.LastMatchMode = (int)value;
    }

    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        using var party = DataManager.Invitations.CustomData.HasParty.Listen(_ =>
        {
            _goesOwnWay = true;
            UICon.RemoveTargetButtons();
        });
        yield return Speak("GUIDE:MSG_NARATION_01", "GUIDE:MSG_NARATION_02");
        if (!_goesOwnWay)
            yield return ChooseMatch();
        DataManager.User.CustomData.IsTutorialEnterMatchStarted.Value = true;
        // Or friends would see the player in a tutorial until the first match is over.
        Manager.ReportTutorialForceQuitted(TutorialType, isTraining: false);
        if (!_goesOwnWay)
            yield return WaitForRoom();
        // The guide that clears this one must not follow now, but on the return from the match, even if it takes another search to find one.
        Manager.StopCurrentTutorial();
    }

    /// <summary>A match that the player finds without the guide counts, too.</summary>
    protected override void Leave()
    {
        DataManager.User.CustomData.IsTutorialEnterMatchStarted.Value = true;
        Manager.ReportTutorialForceQuitted(TutorialType, isTraining: false);
        base.Leave();
    }

    private static bool IsGentle(GameMode mode) => mode.CurrentMode().Row() is { IsGentle: true };

    private IEnumerator ChooseMatch()
    {
        var wantsToChoose = false;
        if (!IsGentle(Chosen) && IsGentle(GameMode.GM_21_REVIVAL_MODE))
        {
            Chosen = GameMode.GM_21_REVIVAL_MODE;
            Lobby.MarkAsUpdateLobbyUI();
        }
        // The server makes a newcomer's random match a gentle one.
        var play = IsGentle(Chosen) ? new TargetOptions() : new() { AllowOriginalLogic = false, OnClick = Lobby.MatchEntry.OnTryRandomMatch };
        yield return UICon.SetTargetButton("PlayMatch", play);
        yield return UICon.SetTargetButton("RandomMatch", Lit);
        yield return UICon.SetTargetButton("MatchSelect_L", Lit with { OnClick = () => wantsToChoose = true });
        yield return UICon.SetTargetButton("InviteFriend", Allowed with { OnClick = () => _goesOwnWay = true });
        yield return UICon.SetTargetButton("Menu", Allowed with { OnClick = () => _goesOwnWay = true });
        yield return UICon.WaitForTargetButtonClicked();
        if (!wantsToChoose)
            yield break;
        yield return UICon.SetTargetButton("ModeBtn_Casual", Choice);
        yield return UICon.SetTargetButton("ModeBtn_Rebirth", Choice);
        yield return UICon.SetTargetButton("ModeBtn_Survival", Choice);
        yield return UICon.WaitForTargetButtonClicked();
    }

    /// <summary>Ends too when the search is refused or given up. The window of a found match lies above the blocker.</summary>
    private IEnumerator WaitForRoom()
    {
        using var focus = UICon.FocusToUI("Enter_Match", null, new() { WithTouchMsg = false });
        UICon.BlockTouch();
        for (var idle = 0f; idle < Grace && !HasStartedSceneMoving; idle = IsOnTheWay || IsAsking ? 0 : idle + Host.Clock.UnscaledDelta)
            yield return null;
    }
}

/// <summary>Pays for the first match. A line says so, since the offer that follows is the one window of this visit.</summary>
[TutorialOrder(kTutorialEnterMatchReward, 0, StageEnum.kLobby)]
internal sealed class TutoScript_EnterMatchReward_Entry : TutorialScript
{
    private const float SecondsToRead = 2;

    protected override IEnumerator MainRoutine()
    {
        PbItem? reward = null;
        UICon.BlockTouch();
        yield return Manager.ReportCleared(kTutorialEnterMatch, reply => reward = reply.reward?.item);
        UICon.UnblockTouch();
        if (reward == null)
            yield break;
        Tell.Words(I18N.Format("GUIDE:MSG_FIRST_MATCH_PAID", reward.count_delta), SecondsToRead, isModal: false);
        yield return Wait.Seconds(SecondsToRead);
    }
}
