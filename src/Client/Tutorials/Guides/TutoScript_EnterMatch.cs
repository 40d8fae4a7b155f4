using System.Collections;
using Kiv.Client.Widgets;
using static Kiv.Client.Tutorials.ETutorialType;

namespace Kiv.Client.Tutorials;

/// <summary>Leads a new player into the first real match. The guide counts as cleared when the player returns from the match.</summary>
[TutorialOrder(kTutorialEnterMatch, 0, StageEnum.kLobby)]
internal sealed class TutoScript_EnterMatch_Entry : GuideScript
{
    /// <summary>In seconds. If no search for a match has started after this time, the player isn't going to start one.</summary>
    private const float Grace = 1;

    private static readonly TargetOptions Choice = new() { ShowArrowAfter = null };

    private static bool IsOnTheWay => Lobby.Matching.IsUnderWay || DataManager.Match.CustomData.State == MatchData.EStageID.kMatchingRoom;
    private static bool IsAsking => KivGameServerManager.Instance.IsWaitingReply || SharedOkCancelMessagebox.Instance.IsShowing;

    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        yield return Speak("GUIDE:MSG_NARATION_01", "GUIDE:MSG_NARATION_02");
        yield return ChooseMatch();
        DataManager.User.CustomData.IsTutorialEnterMatchStarted.Value = true;
        // Otherwise friends would see that the player is in a tutorial until the first match is over.
        Manager.ReportTutorialForceQuitted(TutorialType, isTraining: false);
        yield return WaitForRoom();
        // The guide with the reward must not start now, but after the match. The player may need another search until a match is found.
        Manager.StopCurrentTutorial();
    }

    private IEnumerator ChooseMatch()
    {
        var wantsToChoose = false;
        yield return UICon.SetTargetButton("PlayMatch", Choice);
        yield return UICon.SetTargetButton("RandomMatch", Choice);
        yield return UICon.SetTargetButton("MatchSelect_L", Choice with { OnClick = () => wantsToChoose = true });
        yield return UICon.WaitForTargetButtonClicked();
        if (!wantsToChoose)
            yield break;
        yield return UICon.SetTargetButton("ModeBtn_Casual", Choice);
        yield return UICon.SetTargetButton("ModeBtn_Rebirth", Choice);
        yield return UICon.SetTargetButton("ModeBtn_Survival", Choice);
        yield return UICon.WaitForTargetButtonClicked();
    }

    /// <summary>
    /// Waits until the player enters the room of the match. It also ends if the search is refused or cancelled. The player can still use
    /// the window of a found match, because it is above the blocker.
    /// </summary>
    private IEnumerator WaitForRoom()
    {
        using var focus = UICon.FocusToUI("Enter_Match", null, new() { WithTouchMsg = false, WithSound = false });
        UICon.BlockTouch();
        for (var idle = 0f; idle < Grace && !HasStartedSceneMoving; idle = IsOnTheWay || IsAsking ? 0 : idle + Host.Clock.UnscaledDelta)
            yield return null;
    }
}

/// <summary>Reports the first guide as cleared when the player has come back from the match.</summary>
[TutorialOrder(kTutorialEnterMatchReward, 0, StageEnum.kLobby)]
internal sealed class TutoScript_EnterMatchReward_Entry : TutorialScript
{
    protected override IEnumerator MainRoutine()
    {
        UICon.BlockTouch();
        yield return Manager.ReportCleared(kTutorialEnterMatch);
        UICon.UnblockTouch();
    }
}
