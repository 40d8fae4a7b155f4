using System.Collections;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Tables.Menus;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>The stage for scripted matches. It plays any script, and returns to the previous stage if no other script follows.</summary>
[Stage(StageEnum.kTutorial)]
public sealed class GameStageTutorial : GameStage
{
    private const UISlotType TopBar = UISlotType.kGlobal_TopUserInfo;

    private readonly CompositeDisposable _disposables = [];

    public static GameStageTutorial Instance => (GameStageTutorial)GameStageContainer.GetScene(StageEnum.kTutorial)!;

    public TutorialScript? TutoScriptInRun { get; private set; }
    public override bool HasAsyncLoadSequence => true;

    private static TutorialManager Manager => TutorialManager.Instance;

    /// <summary>Ignores a key press that has just answered a message box.</summary>
    private bool WantsToQuit =>
        Host.Input.WasStopPressed() && !SharedOkCancelMessagebox.Instance.IsShowing && EventSystem.Current is { WasCancelTaken: false };

    /// <summary>
    /// Whether the player has clicked the Back button. An explanation may cover the button, so only the position of the click counts.
    /// </summary>
    private bool WasBackClicked => Host.Input.Touches is [{ Phase: TouchPhase.Ended } touch]
        && GuideMark.AreaOf(TutorialController_UI.Find("TopUserInfo_BackButton")) is { } button
        && Array.TrueForAll([touch.StartPosition, touch.Position], pixel => button.Contains(Host.Screen.ToCanvas(pixel) - Host.Screen.CanvasSize / 2));

    public override void InitializeOnceAtStartup()
    {
        StageTutorials.Current = Manager;
        Manager.AddCondition(StageEnum.kLobby, LobbyTutorials.Allows);
        KivGameServerManager.Instance.AutoRefuse += static () => Manager.IsRunning
            ? Manager.IsTraining ? InviteAnswer.INVITE_REFUSE_IN_TRIAL : InviteAnswer.INVITE_REFUSE_IN_TUTORIAL
            : GameStageContainer.Instance.CurrentStageComponent?.AnswerToInvitations;
    }

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        // The first tutorial runs before the login. Messages about the connection must not interrupt it.
        NetworkUIView!.Active = KivGameServerManager.Instance.IsLoggedIn;
        StartRoutine(MainRoutine(context as InitToken ?? new()));
    }

    public override void ExitStage()
    {
        base.ExitStage();
        StopRoutines();
        _disposables.Clear();
        TutoScriptInRun = null;
    }

    private IEnumerator MainRoutine(InitToken token)
    {
        KivUIs.Instance.InactivateSlot(TopBar);
        TutoScriptInRun = Manager.GetTutorialScriptToRun(MyStage);
        if (token.IsTraining && TutoScriptInRun != null)
            SetGlobalUIs(TutoScriptInRun, token.IsDisableBackButton);
        yield return Manager.TutorialRoutineForGameStage(TutoScriptInRun, _disposables, token, CompleteLoadSequence);
        // The change to this stage must have finished before the next change can start.
        while (UISceneManager.MoveState != UISceneManager.EMoveState.kNotMoving)
            yield return null;
        UISceneManager.ForgetPopups();
        if (KivGameServerManager.Instance.IsLoggedIn)
            UISceneManager.MoveBack();
        else
            UISceneManager.Rewind(StageEnum.kLogin);
    }

    private void SetGlobalUIs(TutorialScript script, bool isDisableBackButton)
    {
        var bar = KivUIs.Instance.Open<ProxyData_TopUserInfo>(TopBar);
        var hadBack = bar.BackStageActive.Value;
        bar.InactivateMoneyInfoAll();
        bar.SetAsShopMode(TutorialTable.GetTableRow((int)script.TutorialType) is { } row ? I18N.Get(row.Name) : "");
        bar.MailButtonActive.Value = bar.InvitationCenterButtonActive.Value = bar.MenuButtonActive.Value = bar.ChatButtonActive.Value = false;
        bar.BackStageActive.Value = !isDisableBackButton;
        bar.OnBackStage.Value = () => AskToQuit(script);
        if (!isDisableBackButton)
            _disposables.Add(Observable.EveryUpdate().Where(_ => WantsToQuit || WasBackClicked).Subscribe(_ => AskToQuit(script)));
        // The title gets a plate instead of the bar's background, because the lesson shows its scores in the same place.
        (bar.BackgroundActive.Value, bar.TitlePlateActive.Value) = (false, true);
        _disposables.Add(Disposable.Create(() =>
        {
            (bar.BackStageActive.Value, bar.BackgroundActive.Value, bar.TitlePlateActive.Value) = (hadBack, true, false);
            KivUIs.Instance.InactivateSlot(TopBar);
        }));
    }

    private void AskToQuit(TutorialScript script)
    {
        // The lesson ends by itself in a moment. A player who left it now would lose the reward.
        if (!IsMyStageEnabled() || SharedOkCancelMessagebox.Instance.IsShowing || script is MatchScript { GameCon.IsOver: true })
            return;
        _disposables.Add(PausedQuestion.Ask(I18N.Get("TRAINING:TITLE_RETURN"), I18N.Get("TRAINING:MSG_RETURN_CONFIRM"), () =>
        {
            Manager.StopCurrentTutorial();
            Manager.ReportTutorialForceQuitted(script.TutorialType, isTraining: true);
            script.IsEnded = true;
        }));
    }

    public sealed class InitToken : StageContext
    {
        /// <summary>True for a training. The top bar shows its name and the button with which the player can leave it.</summary>
        public bool IsTraining { get; init; }

        /// <summary>True if the player must play the training to its end.</summary>
        public bool IsDisableBackButton { get; init; }
    }
}
