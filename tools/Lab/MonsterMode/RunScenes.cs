using Kiv.Client.Launch;
using Kiv.Client.MonsterMode;
using Kiv.Engine.Scene;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Lab.MonsterMode;

/// <summary>A run without server or lobby. <c>--chapter 2 --stage 6 --character 3</c> choose where and who; after its end it begins again.</summary>
internal static class RunScenes
{
    [LabScene("Monster/Run")]
    private static void Play(Host host) => Start(host, _ => { });

    [LabScene("Monster/Bot")]
    private static void Watch(Host host) => Start(host, launcher =>
    {
        var bot = new MMBot(launcher.Run!);
        launcher.Pilot = _ => bot.Think();
    });

    private static void Start(Host host, Action<MMGameLauncher> prepare)
    {
        GameStart.Prepare(host, ["en"]);
        MMGameLauncher? launcher = null;
        host.On(FramePhase.Match, () =>
        {
            if (launcher is { GameResult: null })
                return;
            launcher?.Dispose();
            launcher = MMGameLauncher.Create(new() { ChapterID = Option("--chapter"), StageID = Option("--stage"), CharacterID = Option("--character") });
            prepare(launcher);
            launcher.Begin();
        });
    }

    private static int Option(string name) => LabOptions.OfScene.SkipWhile(word => word != name).Skip(1).Select(int.Parse).FirstOrDefault(1);
}
