using System.Collections;
using static Kiv.Client.Stages.NetworkUIComponent;

namespace Kiv.Client.MonsterMode;

/// <summary>A stage that plays one run at each visit, and then returns to the mode's lobby.</summary>
public abstract class GameStageMMRun : GameStage
{
    private const float SettleSeconds = 0.5f;

    private MMLevelTransitionPopup? _transition;
    private IDisposable? _pause;

    /// <summary>The launcher of the current run.</summary>
    public MMGameLauncher? Launcher { get; private set; }

    public override InviteAnswer? AnswerToInvitations => InviteAnswer.INVITE_REFUSE_IN_MINIGAME;

    protected static MMGameLauncher.StConfig OwnHero
    {
        get
        {
            var character = DataManager.MMUser.ServerData.CurrentCharacterId.Value;
            return new() { CharacterID = character, CharacterDecorations = DataManager.Characters.GetLocalCharacterData(character)?.PartIDs ?? [] };
        }
    }

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        KivUIs.Instance.InactivateSlot(UISlotType.kGlobal_TopUserInfo);
        _transition = (context as RunArgs)?.Transition;
        Launcher = MMGameLauncher.Create(Configure(context));
        StartRoutine(Play(Launcher));
    }

    /// <summary>
    /// Pauses the run while a message about the connection, or the question whether to quit, is open. The message also gets the Escape key.
    /// </summary>
    public override void UpdateStage()
    {
        base.UpdateStage();
        if (PopupImplQuitApplication.IsOpen || NetworkUIView!.DisplayingUIType is ENetworkUIType.kReconnectConfirmation or ENetworkUIType.kSessionInvalidation)
            _pause ??= Host.Clock.Pause();
        else
            DisposableHelper.Emptify(ref _pause);
    }

    public override void ExitStage()
    {
        base.ExitStage();
        DisposableHelper.Emptify(ref _pause);
        if (_transition is { AlreadyUnloaded: false })
            _transition.Unload();
        Launcher?.Dispose();
        (Launcher, _transition) = (null, null);
    }

    protected static IEnumerator MoveBehindTransition(StageEnum stage, RunArgs args)
    {
        yield return (args.Transition = new MMLevelTransitionPopup()).ShowAsync();
        if (!UISceneManager.MoveNext(stage, args))
            yield return args.Transition.HideAsync();
    }

    protected abstract MMGameLauncher.StConfig Configure(StageContext? context);

    private IEnumerator Play(MMGameLauncher launcher)
    {
        if (_transition != null)
        {
            yield return Wait.RealSeconds(SettleSeconds);
            yield return _transition.HideAsync();
        }
        launcher.Begin();
        yield return Wait.Until(() => launcher.GameResult != null);
        if (!UISceneManager.Rewind(StageEnum.kMMLobby))
            UISceneManager.Rewind(StageEnum.kLobby);
    }

    public class RunArgs : StageContext
    {
        /// <summary>The popup that already covers the screen. The stage closes it.</summary>
        public MMLevelTransitionPopup? Transition { get; set; }
    }
}
