using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Platform;
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>
/// Begins the second tutorial, a whole team match against computer players from the search in the lobby to the reward. It comes only once,
/// also for a player who leaves it.
/// </summary>
[TutorialOrder(ETutorialType.kTutorial2, 1, StageEnum.kLobby)]
internal sealed class TutoScript_Tutorial2_Entry : GuideScript
{
    public const string StartedTimeKey = "Tutorial2StartedTime", LevelBeforeKey = "Tutorial2LevelBefore";

    protected override IEnumerator MainRoutine()
    {
        UICon.UnblockTouch();
        Manager.StepOverStorage[StartedTimeKey] = (float)Uptime.ElapsedSeconds;
        Manager.StepOverStorage[LevelBeforeKey] = DataManager.User.ServerData.Level.Value;
        yield return Speak("GUIDE:MSG_WELCOME_01", "GUIDE:MSG_WELCOME_02");
        yield return UICon.Prompt("GUIDE:MISSION_PLAY_MATCH_BASIC", UICon.Click("RandomMatch", new() { AllowOriginalLogic = false }), shift: -115);
        yield return Cover();
        JOVHandHeld.Vibrate();
    }

    /// <summary>
    /// Ends the tutorial and reports it as skipped, so that it never comes again. The player can still play the same match as a
    /// training.
    /// </summary>
    public static void GiveUp()
    {
        if (!Manager.IsRunning)
            return;
        Manager.ReportTutorialSkipped(ETutorialType.kTutorial2);
        Manager.StopCurrentTutorial();
        Manager.StepOverStorage.Clear();
        if (GameStageContainer.Instance.CurrentStage != StageEnum.kLobby)
            UISceneManager.Rewind(StageEnum.kLobby);
    }

    protected override void Leave()
    {
        GiveUp();
        Dispose();
    }

    /// <summary>
    /// Covers the screen with a transition. The next screen removes it. If the player never gets there, it is removed here.
    /// </summary>
    private IEnumerator Cover()
    {
        var (cover, isWhite) = (new PopupImplCrossTransition(), false);
        cover.Load();
        Own(Disposable.Create(() => UISceneManager.WaitThenRun(static () => HasStartedSceneMoving, () =>
        {
            if (isWhite && GameStageContainer.Instance.CurrentStage == StageEnum.kGuideMatchingRoom)
                return;
            GameStageGuideMatchingRoom.TransitionFinalizer = null;
            cover.Unload();
        })));
        Own(cover.ShowAsync().Subscribe(_ => isWhite = true));
        yield return Wait.Until(() => isWhite);
        GameStageGuideMatchingRoom.TransitionFinalizer = cover.HideAsync().Do(_ => cover.Unload());
    }
}

[TutorialOrder(ETutorialType.kTutorial2, 2, StageEnum.kGuideMatchingRoom)]
internal sealed class TutoScript_Tutorial2_MatchingRoom : TutorialScript
{
    private const float HesitationSeconds = 5;

    private static GameStageGuideMatchingRoom Room => (GameStageGuideMatchingRoom)GameStageContainer.GetScene(StageEnum.kGuideMatchingRoom)!;

    protected override IEnumerator InitializeRoutine()
    {
        var players = TutoScript_Tutorial2_MatchingData.CreateMatchingData();
        Room.SetQuickSlot(players[0]);
        players.ForEach(static player => Room.SetPlayer(player, player.SlotIndex, JOVMeshCharacter.EState.kStand));
        players[1..].ForEach(static player => Room.SetReady(player.SlotIndex));
        yield break;
    }

    protected override IEnumerator MainRoutine()
    {
        Own(TutorialKeys.OnBack(TutoScript_Tutorial2_Entry.GiveUp));
        Own(TutorialController_UI.ShowLeaveButton(TutoScript_Tutorial2_Entry.GiveUp, static button => button.LiesBelowTopBar));
        yield return Speak("GUIDE:MSG_MATCHROOM_01", "GUIDE:MSG_MATCHROOM_02");
        yield return ClickReady();
        UICon.BlockTouch();
        Room.SetReady(0);
        yield return Room.ShowStartGame();
    }

    private IEnumerator ClickReady()
    {
        var hesitates = false;
        yield return UICon.SetTargetButton("Button_Ready", new() { AllowOriginalLogic = false, ShowArrowAfter = null });
        yield return UICon.WaitForTargetButtonClicked(HesitationSeconds, isLate => hesitates = isLate);
        // The hand is above the button, between the names of two rivals.
        if (hesitates)
            yield return UICon.Click("Button_Ready", new() { AllowOriginalLogic = false, ArrowOffset = new(0.02f, 0.15f) });
    }
}
