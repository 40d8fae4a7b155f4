using System.Collections;
using R3;

namespace Kiv.Client.Stages;

/// <summary>The functions that stages and the platform need from the tutorials.</summary>
public interface IStageTutorials
{
    bool IsRunning { get; }

    /// <summary>Whether a tutorial has a step to run in this stage.</summary>
    bool HasScriptToRun(StageEnum stage);

    /// <summary>Runs the tutorial's next step in this stage, if there is one. The step may change the stage.</summary>
    /// <param name="owner">Gets the objects that must be disposed when the stage is left.</param>
    IEnumerator Run(StageEnum stage, CompositeDisposable owner);

    /// <summary>Shows the loading screen of a tutorial, without a tip and a progress bar, until the result is disposed.</summary>
    IDisposable ShowLoadingScreen();

    /// <summary>Lets the first lesson begin again at the login, because a new player has come to this computer.</summary>
    void RepeatFirstLesson();

    /// <summary>Ends the current tutorial, because the program returns to the launcher.</summary>
    void Abandon();
}

public static class StageTutorials
{
    /// <summary>The tutorials. They set this when the program starts.</summary>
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
