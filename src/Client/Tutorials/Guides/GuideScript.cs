using System.Collections;
using Kiv.Client.Lobby;

namespace Kiv.Client.Tutorials;

/// <summary>
/// A script that guides the player through several screens. At first nothing can be clicked; later the player can click the highlighted
/// control. In the lobby, Escape, the button Skip and the arrow for going back end the guide at any step. It then counts as skipped and isn't
/// offered again.
/// </summary>
public abstract class GuideScript : TutorialScript
{
    /// <summary>In seconds. How long to wait for a screen or for the server.</summary>
    private const float Patience = 10;

    protected static GameStageLobby Lobby => GameStageLobby.Instance;

    protected sealed override IEnumerator InitializeRoutine()
    {
        UICon.BlockTouch();
        if (GameStageContainer.Instance.CurrentStage == StageEnum.kLobby)
        {
            Own(TutorialKeys.OnBack(Leave));
            Own(UICon.OnLockedBackArrow(Leave));
            Own(TutorialController_UI.ShowLeaveButton(
                Leave, button => TutorialType == ETutorialType.kGuidePartner ? button.LiesAtRight : button.LiesInTopBar));
        }
        yield break;
    }

    /// <summary>Blocks all clicks on the screens until these steps have ended.</summary>
    protected IEnumerator Blocked(IEnumerator steps)
    {
        UICon.BlockTouch();
        yield return steps;
        UICon.UnblockTouch();
    }

    protected IEnumerator Pause(float seconds) => Blocked(new[] { Wait.Seconds(seconds) }.GetEnumerator());

    /// <summary>
    /// Waits until the condition is true, but not longer than the timeout. The caller must check the condition again if it matters.
    /// </summary>
    protected IEnumerator Await(Func<bool> condition) => Blocked(KivGameServerManager.Instance.WaitFor(condition, Patience));

    protected IEnumerator ReportClear(ETutorialType? type = null) => Blocked(Manager.ReportCleared(type ?? TutorialType));

    /// <summary>Keeps a text or a highlight until the player has had time to notice it, and then clicks or presses a key.</summary>
    protected IEnumerator Read(IDisposable shown) => Blocked(UICon.Explain(shown));

    protected IEnumerator ClickBack() => UICon.Click("TopUserInfo_BackButton");

    protected IEnumerator ClickRow(string listName, int contentsId)
    {
        yield return SetTargetRow(listName, contentsId);
        yield return UICon.WaitForTargetButtonClicked();
    }

    protected virtual void Leave()
    {
        if (!Manager.IsTutorialCleared(TutorialType))
            Manager.ReportTutorialSkipped(TutorialType);
        Dispose();
    }

    /// <summary>Scrolls a list to the row of a character, skill or core, and highlights this row.</summary>
    protected IEnumerator SetTargetRow(string listName, int contentsId, TargetOptions? options = null)
    {
        yield return Await(() => List() != null);
        var rows = List()?.DataListField;
        var index = rows?.Value?.FindIndex(row => row.ContentsItemId == contentsId) ?? -1;
        if (index >= 0)
            rows!.JumpDataIndex(index, centerFocusing: true);
        yield return UICon.SetTargetScrollButton(listName, index, options: options);

        JOVScrollView? List() => TutorialController_UI.Find(listName)?.Get<JOVScrollView>();
    }
}
