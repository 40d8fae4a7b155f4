using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// Plays a run as a person would: it stands and shoots, avoids the dangers that it has had time to notice, and visits every NPC.
/// </summary>
/// <param name="attention">
/// The chance that the bot notices a danger when it looks. With 1 it is hardly ever hit. With 0 it stands still while there is a monster to
/// shoot at.
/// </param>
public sealed class MMBot(MMRun run, float attention = 1)
{
    /// <summary>The attention of a new player. The numbers in the tables are balanced for it.</summary>
    public const float Newcomer = 0.3f;

    private const int StepsBetweenLooks = 12;
    private const float ShootingDistance = 7;
    private const float LongestStage = 300;

    private static readonly Vector2[] Moves = [Vector2.Zero, .. Enumerable.Range(0, 12).Select(i => MMMath.FromAngle(30 * i))];

    private static readonly EAddOnType[] Favourites =
    [
        EAddOnType.kMultiShot, EAddOnType.kFrontArrow, EAddOnType.kDigonalArrow, EAddOnType.kReviveTicket, EAddOnType.kRicochet, EAddOnType.kAttackBoost,
        EAddOnType.kPoisonBullet,
        EAddOnType.kAttackSpeedBoost, EAddOnType.kHealthBoost, EAddOnType.kIceBullet, EAddOnType.kCritBoost, EAddOnType.kLightningBullet,
    ];

    private readonly MMDangers _dangers = new(new(run.Random.State), attention);
    private readonly bool _standsStill = attention == 0;
    private Vector2 _move;

    public bool BuysRevivals { get; init; }

    private MMGameLevel Level => run.Level;

    private MMPlayer Hero => Level.Player;

    /// <summary>Plays the run to the end, from the stage that has been started. The run's hooks must answer at once.</summary>
    /// <returns>How many seconds of game time this took.</returns>
    /// <exception cref="TimeoutException">A stage doesn't end.</exception>
    public float PlayToTheEnd()
    {
        for (var seconds = 0f; ; run.StartNextStage())
        {
            while (Level.Result == null)
            {
                if (Level.Time > LongestStage || Level.IsFrozen && run.Prompt == null)
                    throw new TimeoutException($"stage {Level.Map.Stage.ID} is stuck in {Level.Phase}, the hero at {Hero.Position}");
                if (run.Prompt is { } prompt)
                    run.Answer(Choose(prompt));
                run.Step(Think());
                run.Records.Clear();
            }
            seconds += Level.Time;
            if (run.IsOver)
                return seconds;
        }
    }

    /// <summary>Returns what the hero does in the next step.</summary>
    public MMInput Think()
    {
        if (Level.Phase != MMGameLevel.EPhase.Fighting)
            return new(FindWayOn());
        if (_standsStill && Level.FindTarget(Hero.Position) != null)
            return default;
        if (Level.Tick % StepsBetweenLooks != 0)
            return new(_move);
        _dangers.LookAt(Level);
        var wish = FindWayInFight();
        _move = Moves.Append(wish).MinBy(move => _dangers.Rate(Hero, move) + Vector2.Distance(move, wish));
        var hasTarget = Level.FindTarget(Hero.Position) != null;
        var wantsSkill = Hero.Skill?.SkillType == MMPlayerSkillTable.ESkillType.kHaeil ? hasTarget : _dangers.Rate(Hero, _move) >= MMDangers.Hit;
        return new(_move, wantsSkill, hasTarget, hasTarget);
    }

    public int Choose(MMPrompt prompt) => prompt switch
    {
        MMLevelUpPrompt levelUp => ChooseAddOn(levelUp.AddOnIDs),
        MMAngelPrompt angel => ChooseAddOn(angel.AddOnIDs),
        MMDevilPrompt devil => run.Context.CurrentStageIndex > 0 && Rank(devil.AddOnID) < Favourites.Length ? 1 : 0,
        MMRevivePrompt => BuysRevivals ? 1 : 0,
        _ => 0,
    };

    private int ChooseAddOn(IReadOnlyList<int> offer) => offer.Index().MinBy(choice => Rank(choice.Item)).Index;

    private int Rank(int addOnID) => MMAddOn.Create(addOnID)?.AddOnType switch
    {
        EAddOnType.kHeal => Hero.Health.Lost > 0.45f ? -1 : Favourites.Length + 1,
        { } type when Favourites.Contains(type) => Array.IndexOf(Favourites, type),
        _ => Favourites.Length,
    };

    private Vector2 FindWayInFight()
    {
        if (Level.FindTarget(Hero.Position) is not { } target)
            return Level.Monsters.Where(monster => monster.IsInBalloon).MinBy(Hero.DistanceTo) is { } trapped ? HeadFor(trapped.Position) : Vector2.Zero;
        var isInReach = Hero.DistanceTo(target) <= ShootingDistance && Level.Board.IsInView(Hero.Position, target.Position);
        if (!isInReach)
            return HeadFor(target.Position);
        // A hero keeps the same target until they move. If that target has gone behind a block, the hero has to move.
        return Hero.AttackTarget is { } held && !Level.Board.IsInView(Hero.Position, held.Position) ? HeadFor(target.Position) : Vector2.Zero;
    }

    private Vector2 FindWayOn()
    {
        if (Level.Things.FirstOrDefault(thing => thing is MMNPC { IsLeaving: false }) is { } npc)
            return HeadFor(npc.Position);
        if (Level.Phase != MMGameLevel.EPhase.StairOpen)
            return Vector2.Zero;
        var door = Level.Board.Corridor.Offset(-1, 0);
        return new StMMCellCord(Hero.Position) is var cell && cell.Y == door.Y && cell.X >= door.X
            ? (door.Offset(3, 0).Center - Hero.Position).Unit()
            : HeadFor(door.Center);
    }

    /// <summary>Returns the direction of the shortest path. If there is no path, it is the direct way to the goal.</summary>
    private Vector2 HeadFor(Vector2 goal)
    {
        var path = Level.Board.GetShortestPath(new(Hero.Position), new(goal), Hero.Passage);
        return ((path.Count > 1 ? path[1].Center : goal) - Hero.Position).Unit();
    }
}
