using Kiv.Client.Launch;
using Kiv.Client.Stages;
using Kiv.Client.Tutorials;
using Kiv.Engine.Scene;

namespace Kiv.Lab.Tutorials;

internal static class TutorialScenes
{
    /// <summary>The match of the tutorial whose name ends so, such as <c>--name Freezer</c> or <c>--name Tutorial1</c>.</summary>
    [LabScene("Tutorial/Play")]
    private static void Play(Host host)
    {
        GameStart.Prepare(host, ["en"]);
        var name = LabOptions.OfScene.ElementAtOrDefault(1) ?? "Freezer";
        var type = Tutorial.All.First(one => $"{one}".EndsWith(name, StringComparison.OrdinalIgnoreCase));
        var step = Tutorial.Factory.Create(type, isForce: true)!.Steps.First(static step => step.Container == StageEnum.kTutorial);
        var script = TutorialScript.Factory.Create(step.ScriptType, type);
        script.StartRoutine(script.Run());
    }
}
