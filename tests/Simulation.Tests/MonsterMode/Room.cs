using System.Numerics;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.MonsterMode;
using Xunit;

namespace Kiv.Simulation.Tests.MonsterMode;

/// <summary>A fight without chance: the hero has 1,000 HP and an attack of 100, and neither dodges nor makes critical hits.</summary>
internal sealed class Room
{
    public static readonly FolderTextSource Texts = FolderTextSource.OfProject();

    /// <summary>A room of 15 x 9 cells with the hero at (2, 4).</summary>
    public static readonly string[] Open = [.. Enumerable.Range(0, 9).Select(row => row == 4 ? "..S............" : "...............")];

    /// <param name="rows">The room as text. A 1 stands for a dummy.</param>
    public Room(string[]? rows = null, int character = 1, ulong seed = 1, IMMRunHooks? server = null, PbMMInGameStatus? status = null, int[]? addOns = null)
    {
        TestTables.Load();
        var context = MMGameContext.Create(1, 2, character)!;
        context.PlayerData = context.PlayerData with { HP = 1000, MaxHP = 1000, BaseAD = 100, BaseDodge = 0, BaseMoveSpeed = 4, AddOnIDs = addOns ?? [] };
        Run = new(context, server, status, Texts, seed);
        Run.StartNewStage(1, map: MMMapFile.Parse($"sketch forest {TestTables.Dummy}\n{string.Join('\n', rows ?? Open)}"));
        Hero.CritPercent = -1;
    }

    public MMRun Run { get; }

    public MMGameLevel Level => Run.Level;

    public MMPlayer Hero => Level.Player;

    public IEnumerable<T> All<T>() => Level.Things.OfType<T>();

    public List<T> Seen<T>() => [.. Run.Records.OfType<T>()];

    public List<int> DamageTo(MMUnit unit) => [.. Seen<MMDamaged>().Where(hit => hit.Unit == unit).Select(hit => hit.Damage.Damage)];

    /// <summary>Adds a monster this many cells to the right of the hero and above.</summary>
    public MMMonster Add(float x, float y = 0, int id = TestTables.Dummy)
    {
        var monster = Level.Spawn(id, Hero.Position + new Vector2(x, y))!;
        monster.CritPercent = -1;
        return monster;
    }

    /// <summary>Stops the hero from shooting.</summary>
    public Room Disarmed()
    {
        Hero.AddAbnormality(new(EAbnormalityType.kUncontrollable, 0));
        return this;
    }

    public Room Play(float seconds, MMInput input = default)
    {
        for (var steps = MMRun.ToSteps(seconds); steps > 0; steps--)
            Run.Step(input);
        return this;
    }

    /// <returns>How many seconds it took.</returns>
    public float Until(Func<bool> isReached, Func<MMInput>? input = null)
    {
        var steps = 0;
        for (; !isReached(); steps++)
        {
            Assert.True(steps < 1500, $"not within 30 s; the level is {Level.Phase}");
            Run.Step(input?.Invoke() ?? default);
        }
        return steps * MMRun.StepTime;
    }

    public void Hit(MMMonster monster, int damage) => monster.OnTryHit(new(EAttackMethod.kBullet, Hero, damage));

    public void Kill(MMMonster monster)
    {
        Hit(monster, monster.HP);
        if (monster.IsInBalloon)
            monster.OnPopBalloon();
    }

    /// <returns>How many HP the hero has lost.</returns>
    public int Hurt(int damage, MMMonster? attacker = null, EAttackMethod method = EAttackMethod.kBullet)
    {
        var before = Hero.HP;
        Hero.OnTryHit(new(method, attacker, damage));
        return before - Hero.HP;
    }
}
