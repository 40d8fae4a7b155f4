using Kiv.Client.Launch;
using Kiv.Client.MonsterMode;
using Kiv.Engine.Scene;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;

namespace Kiv.Lab.MonsterMode;

/// <summary>
/// Shows a run without a server or a lobby. After its end it begins again. <c>--chapter 2 --stage 6 --character 3</c> choose the place and
/// the hero. <c>--strength 300</c> triples the hero's health and attack, and <c>--stages 102,106,111</c> plays only these stages.
/// </summary>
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

    /// <summary>Cells with a yellow mark are blocked, those with a cyan one are water.</summary>
    [LabScene("Monster/Gizmos")]
    private static void ShowGizmos(Host host) => Start(host, launcher => MMGizmosView.Create(launcher));

    private static void Start(Host host, Action<MMGameLauncher> prepare)
    {
        GameStart.Prepare(host, [LabOptions.Language]);
        MMGameLauncher? launcher = null;
        host.On(FramePhase.Match, () =>
        {
            if (launcher is { GameResult: null })
                return;
            launcher?.Dispose();
            launcher = MMGameLauncher.Create(new()
            {
                ChapterID = Option("--chapter") ?? 1, StageID = Option("--stage") ?? 1, CharacterID = Option("--character") ?? 1,
                Strength = Option("--strength"),
                StageInfoOverrides = [.. LabOptions.Find("--stages")?.Split(',').Select(id => StStageInfo.Of(MMStagesTable.GetTableRow(int.Parse(id))!)) ?? []],
            });
            prepare(launcher);
            launcher.Begin();
        });
    }

    private static int? Option(string name) => LabOptions.Find(name) is { } value ? int.Parse(value) : null;
}
