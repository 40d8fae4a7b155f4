using System.Collections;
using Kiv.Client.Lobby;

namespace Kiv.Client.Tutorials;

/// <summary>
/// A script that guides the player through screens. Clicks are blocked from its start, except on the control that it offers. In the lobby Escape ends
/// it at any time; it is offered once more later.
/// </summary>
public abstract class GuideScript : TutorialScript
{
    /// <summary>The timeout in seconds for a screen or the server.</summary>
    private const float Patience = 10;

    protected static GameStageLobby Lobby => GameStageLobby.Instance;

    protected sealed override IEnumerator InitializeRoutine()
    {
        UICon.BlockTouch();
        DataManager.User.CustomData.HasMetGuide.Value = true;
        if (GameStageContainer.Instance.CurrentStage == StageEnum.kLobby)
            Own(TutorialKeys.OnBack(Leave));
        yield break;
    }

    /// <summary>Blocks clicks on the screens while the steps run.</summary>
    protected IEnumerator Blocked(IEnumerator steps)
    {
        UICon.BlockTouch();
        yield return steps;
        UICon.UnblockTouch();
    }

    protected IEnumerator Pause(float seconds) => Blocked(new[] { Wait.Seconds(seconds) }.GetEnumerator());

    /// <summary>Waits for the condition, with a timeout. Check the condition again afterwards where it matters.</summary>
    protected IEnumerator Await(Func<bool> condition) => Blocked(KivGameServerManager.Instance.WaitFor(condition, Patience));

    protected IEnumerator ReportClear(ETutorialType? type = null) => Blocked(Manager.ReportCleared(type ?? TutorialType));

    /// <summary>Keeps a text or a spotlight for a second, and then until a click or a key.</summary>
    protected IEnumerator Read(IDisposable shown)
    {
        using (shown)
        {
            yield return Pause(1);
            yield return Blocked(UICon.WaitForTouchUp());
        }
    }

    protected IEnumerator ClickBack() => UICon.Click("TopUserInfo_BackButton");

    protected virtual void Leave()
    {
        var key = $"GuideLeft-{TutorialType}";
        if (PlayerPreferences.Has(key) && !Manager.IsTutorialCleared(TutorialType))
            Manager.ReportTutorialSkipped(TutorialType);
        PlayerPreferences.Set(key, 1);
        Dispose();
    }

    /// <summary>Brings the row of a character, skill or core into view and offers it.</summary>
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
