using Kiv.Common;
using Kiv.Simulation.MonsterMode;
using Kiv.Tables.Monster;

namespace Kiv.Bench;

/// <summary>Measures how fast the rules of Monster Mode run without a window, and how far the bot gets with different equipment.</summary>
internal static class MonsterRunBench
{
    private const int Characters = 12;
    private const int Runs = 120;

    /// <summary>The weapon that every new player gets.</summary>
    private const int FirstWeapon = 310100;

    private static readonly FolderTextSource Texts = FolderTextSource.OfProject();

    /// <summary>The attention of a player in their first runs, who still learns what hurts the hero.</summary>
    private const float Beginner = 0.1f;

    private const float StandingStill = 0;

    /// <summary>In the first seconds, a new player only learns the moves of a boss.</summary>
    private const int TimeToLearn = 15;

    /// <summary>The chapter, the attack and HP that equipment and training add, and the player's attention.</summary>
    private static readonly (int Chapter, int Attack, int HP, float Attention)[] Gear =
    [
        (1, 0, 0, StandingStill), (1, 15, 0, StandingStill), (1, 0, 0, Beginner), (1, 15, 0, Beginner), (1, 35, 100, Beginner), (1, 60, 200, Beginner),
        (1, 0, 0, MMBot.Newcomer), (1, 15, 0, MMBot.Newcomer), (1, 35, 100, MMBot.Newcomer), (1, 60, 200, MMBot.Newcomer),
        (2, 100, 500, MMBot.Newcomer), (2, 200, 1000, MMBot.Newcomer), (3, 260, 1400, MMBot.Newcomer), (3, 340, 2000, MMBot.Newcomer),
    ];

    [Bench("monster")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        float PlayAll() => Enumerable.Range(1, 3).Sum(chapter => Play(chapter, 100 * chapter, 100_000, seed: chapter).Seconds);
        // Warms up first, since the runtime replaces precompiled code by faster code after a while.
        Report.MedianMs(10, () => PlayAll());
        report.Add("monster.realtime_factor", PlayAll() * 1000 / Report.MedianMs(5, () => PlayAll()), "x");
        report.Add("monster.crowd_step_ms", MeasureCrowd(), "ms");
    }

    [Bench("monsterbalance")]
    private static void MeasureBalance(Report report)
    {
        Tournament.LoadTables();
        foreach (var (chapter, attack, hp, attention) in Gear)
        {
            var runs = Enumerable.Range(0, Runs).AsParallel().Select(seed => Play(chapter, attack, hp, seed, attention)).ToList();
            var minutes = runs.Where(run => run.IsWon).Average(run => (float?)run.Seconds / 60);
            var lost = runs.Where(run => !run.IsWon).CountBy(run => run.Stage + 1).OrderBy(room => room.Key).Select(room => $"{room.Key}: {room.Value}");
            report.Add($"monster.chapter_{chapter}.attack_{attack}.hp_{hp}.attention_{attention * 100:0}", 100.0 * runs.Count(run => run.IsWon) / Runs,
                $"% won, in {minutes:0.0} min; of {Runs} runs, lost in room {string.Join(", ", lost)}");
        }
    }

    /// <summary>
    /// Measures the first run of a new account, room by room up to the first boss: how much HP each room costs, and how often the hero falls before
    /// the player has had time to learn what hurts.
    /// </summary>
    [Bench("monsterstart")]
    private static void MeasureStart(Report report)
    {
        Tournament.LoadTables();
        foreach (var (inRooms, atBoss) in ((float, float)[])[(0, 0), (MMBot.Newcomer, 0), (Beginner, Beginner), (MMBot.Newcomer, MMBot.Newcomer)])
        {
            var runs = Enumerable.Range(0, 3 * Runs).AsParallel().Select(seed => PlayToFirstBoss(seed, inRooms, atBoss)).ToList();
            foreach (var room in runs.SelectMany(rooms => rooms).GroupBy(room => room.Stage).OrderBy(room => room.Key))
                report.Add($"monster.start.attention_{inRooms * 100:0}_{atBoss * 100:0}.room_{room.Key + 1}",
                    100.0 * room.Count(one => one.Health > 0) / room.Count(),
                    $"% won of {room.Count()}, in {room.Average(one => one.Seconds):0} s; {100 * room.Average(one => one.Lost):0} % of HP lost, "
                    + $"by {100.0 * room.Count(one => one.Lost <= 0) / room.Count():0} % none; "
                    + $"{100.0 * room.Count(one => one.Health <= 0 && one.Seconds < TimeToLearn) / room.Count():0} % fall in the first {TimeToLearn} s");
        }
    }

    /// <summary>Measures one step with 30 monsters and 300 bullets.</summary>
    private static double MeasureCrowd()
    {
        const int Steps = 100;
        var context = MMGameContext.Create(1, 1, 1)!;
        context.PlayerData = context.PlayerData with { MaxHP = int.MaxValue, HP = int.MaxValue, BaseAD = 0 };
        var run = new MMRun(context, null, null, Texts, 1);
        run.StartNewStage(10);
        var (level, boss) = (run.Level, run.Level.Monsters[0]);
        for (var i = 1; i < 30; i++)
            level.Spawn(20001 + i % 6, new(4 + i % 10, 2 + i / 10 * 3));
        for (var i = 0; i < 300; i++)
            MMBullet.Fire(MMBulletsTable.GetTableRow(11)!, boss.Position, MMMath.FromAngle(i * 1.2f),
                new(boss, null, i % 2 == 0 ? EMMSide.Player : EMMSide.Monsters, 4, 0) { BounceLifetime = int.MaxValue, PierceTarget = true });
        return Report.MedianMs(25, () =>
        {
            for (var step = 0; step < Steps; step++)
                run.Step(default);
            run.Records.Clear();
        }) / Steps;
    }

    private static List<(int Stage, float Seconds, float Health, float Lost)> PlayToFirstBoss(int seed, float inRooms, float atBoss)
    {
        var (character, stat) = (seed % Characters + 1, MMStat.GetStatFromPartsItem([FirstWeapon]));
        var context = MMGameContext.Create(1, 1, character)!;
        context.PlayerData = context.PlayerData with { BaseAD = stat.CalulateBaseStat(character).Attack, AddOnIDs = [.. stat.AddOnIDs] };
        var run = new MMRun(context, null, null, Texts, (ulong)seed);
        List<(int, float, float, float)> rooms = [];
        for (run.StartNewStage(0); ; run.StartNextStage())
        {
            var isBoss = context.CurrentStageInfo.IsBoss;
            var (bot, seconds, health) = (new MMBot(run, isBoss ? atBoss : inRooms), 0f, 0f);
            var before = (float)run.Level.Player.HP / run.Level.Player.MaxHP;
            while (run.Level.Result == null)
            {
                if (run.Prompt is { } prompt)
                    run.Answer(bot.Choose(prompt));
                run.Step(bot.Think());
                run.Records.Clear();
                if (run.Level.Phase == MMGameLevel.EPhase.Fighting)
                    (seconds, health) = (run.Level.Time, (float)run.Level.Player.HP / run.Level.Player.MaxHP);
            }
            rooms.Add((context.CurrentStageIndex, seconds, health, before - health));
            if (isBoss || run.IsOver)
                return rooms;
        }
    }

    private static (bool IsWon, int Stage, float Seconds) Play(int chapter, int attack, int hp, int seed, float attention = MMBot.Newcomer)
    {
        var context = MMGameContext.Create(chapter, 1, seed % Characters + 1)!;
        var hero = context.PlayerData;
        context.PlayerData = hero with { BaseAD = hero.BaseAD + attack, MaxHP = hero.MaxHP + hp, HP = hero.HP + hp };
        var run = new MMRun(context, null, null, Texts, (ulong)seed);
        run.StartNewStage(0);
        var seconds = new MMBot(run, attention).PlayToTheEnd();
        return (run.Level.Result == EGameLevelResult.kCleared, context.CurrentStageIndex, seconds);
    }
}
