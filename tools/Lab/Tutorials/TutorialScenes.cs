using Kiv.Client.Launch;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Tutorials;

internal static class TutorialScenes
{
    /// <summary>
    /// Starts the match of the tutorial whose name ends with this word, such as <c>--name Freezer</c> or <c>--name Tutorial1</c>.
    /// </summary>
    [LabScene("Tutorial/Play")]
    private static void Play(Host host)
    {
        GameStart.Prepare(host, [LabOptions.Language]);
        var type = LabOptions.Pick(LabOptions.Find("--name") ?? "Freezer", Tutorial.All.Where(static one => MatchOf(one) != null));
        var script = TutorialScript.Factory.Create(MatchOf(type)!.ScriptType, type);
        script.StartRoutine(script.Run());
    }

    private static TutorialStep? MatchOf(ETutorialType type) =>
        Tutorial.Factory.Create(type, isForce: true)!.Steps.FirstOrDefault(static step => step.Container == StageEnum.kTutorial);
}
