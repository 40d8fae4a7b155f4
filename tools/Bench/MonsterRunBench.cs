using Kiv.Common;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Bench;

/// <summary>How fast the Monster Mode's rules run without a window, and how far the bot gets with which gear.</summary>
internal static class MonsterRunBench
{
    private const int Characters = 12;
    private const int Runs = 120;

    private static readonly FolderTextSource Texts = FolderTextSource.OfProject();

    /// <summary>Chapter, and the attack and HP that equipment and training add.</summary>
    private static readonly (int Chapter, int Attack, int HP)[] Gear =
        [(1, 15, 0), (1, 40, 130), (1, 70, 260), (2, 70, 260), (2, 160, 800), (2, 220, 1100), (3, 220, 1100), (3, 340, 2000)];

    [Bench("monster")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        float PlayAll() => Enumerable.Range(1, 3).Sum(chapter => Play(chapter, 100 * chapter, 100_000, seed: chapter).Seconds);
        // Precompiled code is replaced by optimised code only after a while.
        Report.MedianMs(10, () => PlayAll());
        report.Add("monster.realtime_factor", PlayAll() * 1000 / Report.MedianMs(5, () => PlayAll()), "x");
    }

    [Bench("monsterbalance")]
    private static void MeasureBalance(Report report)
    {
        Tournament.LoadTables();
        foreach (var (chapter, attack, hp) in Gear)
        {
            var runs = Enumerable.Range(0, Runs).AsParallel().Select(seed => Play(chapter, attack, hp, seed)).ToList();
            var (stage, minutes) = (runs.Average(run => run.Stage), runs.Where(run => run.IsWon).Average(run => (float?)run.Seconds / 60));
            report.Add($"monster.chapter_{chapter}.attack_{attack}.hp_{hp}", 100.0 * runs.Count(run => run.IsWon) / Runs,
                $"% won, in {minutes:0.0} min; ends in room {stage:0.0}");
        }
    }

    private static (bool IsWon, int Stage, float Seconds) Play(int chapter, int attack, int hp, int seed)
    {
        var context = MMGameContext.Create(chapter, 1, seed % Characters + 1)!;
        var hero = context.PlayerData;
        context.PlayerData = hero with { BaseAD = hero.BaseAD + attack, MaxHP = hero.MaxHP + hp, HP = hero.HP + hp };
        var run = new MMRun(context, null, null, Texts, (ulong)seed);
        run.StartNewStage(0);
        var seconds = new MMBot(run).PlayToTheEnd();
        return (run.Level.Result == EGameLevelResult.kCleared, context.CurrentStageIndex, seconds);
    }
}
