/*
 * Sends the player on to one of two lobbies, often without showing anything. EnterStage decides by
 * the previous stage and the last play mode, and opens the popup only if these leave the choice
 * open. Buttons and automatic choices use the same two methods, which tell the server the mode
 * before they change the stage or start a tutorial.
 */
using System.Collections;
using Kiv.Client.Figures;
using R3;

namespace Kiv.Client.Launch;

/// <summary>Lets the player choose between the two lobbies, and remembers the choice.</summary>
public class GameStageModeSelect : GameStage
{
    private readonly CompositeDisposable _disposables = [];
    private ProxyData_ModeSelect _ui = null!;

    public override void EnterStage(StageContext? context)
    {
        ArgumentNullException.ThrowIfNull(context);
        base.EnterStage(context);
        _ui = KivUIs.Instance.GetProxyBySlotType<ProxyData_ModeSelect>(UISlotType.kModeSelect_Popup)!;
        _ui.PvPModeButton.Value = CheckTutorialToRun;
        _ui.PvEModeButton.Value = GoToPvELobbyStage;
        MeshesStorage.Instance.DestroyStoredMeshes();
        // Coming from one lobby leads to the other, whatever mode is stored. After a login the
        // stored mode decides, and the popup appears only if it is neither PVP nor PVE.
        switch (context.PrevStage, DataManager.User.ServerData.LastPlayMode.Value)
        {
            case (StageEnum.kMMLobby, _) or (StageEnum.kLogin, PlayMode.PlayMode_PVP):
                CheckTutorialToRun();
                break;
            case (StageEnum.kLobby, _) or (StageEnum.kLogin, PlayMode.PlayMode_PVE):
                GoToPvELobbyStage();
                break;
            case (StageEnum.kLogin, _):
                KivUIs.Instance.ActivateSlot(UISlotType.kModeSelect_Popup);
                break;
        }
    }

    public override void ExitStage()
    {
        base.ExitStage();
        _disposables.Clear();
        KivUIs.Instance.UnloadUI(UISlotType.kModeSelect_Popup);
    }

    private static void Choose(PlayMode mode) => KivGameServerManager.Instance.SendCSSwitchPlayMode(mode);

    private void CheckTutorialToRun()
    {
        Choose(PlayMode.PlayMode_PVP);
        if (StageTutorials.Current is { } tutorials && tutorials.HasScriptToRun(MyStage))
            StartRoutine(RunFirstTutorial(tutorials));
        else
            UISceneManager.MoveNext(StageEnum.kLobby, new StageContext { PrevStage = MyStage });
    }

    private void GoToPvELobbyStage()
    {
        Choose(PlayMode.PlayMode_PVE);
        UISceneManager.MoveNext(StageEnum.kMMLobby, new StageContext { PrevStage = MyStage });
    }

    /// <summary>
    /// The screen is black before the loading screen opens, and that has a frame to appear before
    /// the tutorial starts. It is in _disposables, so ExitStage removes it.
    /// </summary>
    private IEnumerator RunFirstTutorial(IStageTutorials tutorials)
    {
        DataManager.User.ServerData.LastPlayMode.Value = PlayMode.PlayMode_PVP;
        _ui.ActiveBlocker.Value = true;
        yield return _ui.BlockerSprite.FadeToBlack();
        _disposables.Add(tutorials.ShowLoadingScreen());
        yield return null;
        yield return tutorials.Run(MyStage, _disposables);
    }
}
