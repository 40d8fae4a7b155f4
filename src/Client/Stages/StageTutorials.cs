using System.Collections;
using R3;

namespace Kiv.Client.Stages;

/// <summary>What the stages need of the tutorials.</summary>
public interface IStageTutorials
{
    bool IsRunning { get; }

    /// <summary>Whether a step of a tutorial is due in that stage.</summary>
    bool HasScriptToRun(StageEnum stage);

    /// <summary>Runs the step that is due, if any. It may move on to another stage.</summary>
    /// <param name="owner">Takes what must end with the stage.</param>
    IEnumerator Run(StageEnum stage, CompositeDisposable owner);

    /// <summary>Shows the screen behind which a tutorial loads, without tip and progress, until the result is disposed.</summary>
    IDisposable ShowLoadingScreen();

    /// <summary>The program returns to the launcher: no tutorial is current any more.</summary>
    void Abandon();
}

public static class StageTutorials
{
    /// <summary>Set by the tutorials when the program starts.</summary>
    public static IStageTutorials? Current
    {
        get;
        set
        {
            field = value;
            if (value != null)
                Singletons.OnReset(static () => Current = null);
        }
    }

    public static bool AreDue(StageEnum stage) => Current?.HasScriptToRun(stage) == true;
}
