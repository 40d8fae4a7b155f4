using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

public enum EGameLevelResult { kFailed, kCleared }

/// <summary>One stage: its board, everything on it, and its clock.</summary>
public sealed partial class MMGameLevel
{
    private const float ZoomOutHeight = 8;
    private const float TargetRange = 10;

    private readonly List<MMThing> _things = [];
    private readonly List<MMMonster> _monsters = [];
    private readonly List<MMRoutine> _routines = [];
    private readonly List<MMPrompt> _prompts = [];
    private readonly MMEncounters _encounters;

    internal MMGameLevel(MMRun run, MMMapLoader map, bool isCleared)
    {
        (Run, Map, Board) = (run, map, new(map.File));
        StageExp = map.Stage.IngameMinEXP + Random.Next(map.Stage.IngameMaxEXP - map.Stage.IngameMinEXP + 1);
        (LootingSystem, LevelUpSystem, _encounters) = (new(this), new(this), new(this));
        if (!isCleared)
            SpawnMonsters();
        Player = Add(new MMPlayer(this, Context.PlayerData, map.PlayerStartPosition));
        Player.ApplyLastingEffects();
        if (!isCleared)
            SpawnEventMonster();
        Player.CheckLevelChanged();
        Report(new MMMusic(Context.CurrentStageInfo.BGM));
        Player.HandleDead();
    }

    public MMRun Run { get; }

    public MMMapLoader Map { get; }

    public MMBoard Board { get; }

    /// <summary>The hero. Each revival replaces this object.</summary>
    public MMPlayer Player { get; private set; }

    /// <summary>Everything on the board, with the hero and the monsters, in the order in which it appeared.</summary>
    public IReadOnlyList<MMThing> Things => _things;

    /// <summary>All monsters, also those that are trapped or dying.</summary>
    public IReadOnlyList<MMMonster> Monsters => _monsters;

    /// <summary>Whether all monsters are trapped or popped, so that nothing is left to shoot at.</summary>
    public bool IsCalm => _monsters.TrueForAll(static monster => monster.IsInBalloon || monster.IsDead);

    public int Tick { get; private set; }

    /// <summary>Seconds since the stage began.</summary>
    public float Time => Tick * MMRun.StepTime;

    /// <summary>How fast the steps follow each other; below 1 for slow motion.</summary>
    public float TimeScale { get; internal set; } = 1;

    public MMPrompt? Prompt => _prompts.Count > 0 ? _prompts[^1] : null;

    public bool IsFrozen => _isAwaitingRevival || Result == EGameLevelResult.kFailed || _prompts.Exists(prompt => prompt.FreezesGame);

    public MMMonster? BossMonster => Context.CurrentStageInfo.IsBoss ? _monsters.Find(monster => monster is { IsBoss: true, IsDead: false }) : null;

    /// <summary>Whether the camera must move away, because a unit is near the upper end of the room.</summary>
    public bool NeedCameraZoomOut =>
        Player.Position.Y > ZoomOutHeight || _monsters.Exists(static monster => monster is { IsDead: false, Position.Y: >= ZoomOutHeight });

    public bool IsZoomWithBoss { get; internal set; }

    public float MonsterMissileSpeedScaler { get; internal set; } = 1;

    public int StageExp { get; }

    public int PlayerDamageCount { get; internal set; }

    public bool IsPlayerDamaged => PlayerDamageCount > 0;

    public int HitGoldGgomulCount { get; internal set; }

    internal MMGameContext Context => Run.Context;

    internal SimRandom Random => Run.Random;

    internal MMLootingSystem LootingSystem { get; }

    internal MMLevelUpSystem LevelUpSystem { get; }

    /// <summary>Returns null if the monster has no row.</summary>
    public MMMonster? Spawn(int monsterID, Vector2 position, int angle = MMMapCell.DefaultAngle) =>
        MMMonsterTable.GetTableRow(monsterID) is { } row ? Add(new MMMonster(this, row, position, angle)) : null;

    /// <summary>
    /// Returns the nearest monster that can be seen from here, or simply the nearest one if none of those is near enough.
    /// </summary>
    public MMMonster? FindTarget(Vector2 from)
    {
        MMMonster? best = null;
        var bestRank = float.MaxValue;
        foreach (var monster in _monsters)
        {
            var distance = Vector2.Distance(from, monster.Position);
            if (!monster.CanBeTargeted || distance >= bestRank)
                continue;
            var rank = IsInSight(from, monster) ? distance : distance + 1000;
            if (rank < bestRank)
                (best, bestRank) = (monster, rank);
        }
        return best;
    }

    internal bool IsInSight(Vector2 from, MMMonster monster) =>
        Vector2.Distance(from, monster.Position) <= TargetRange && Board.IsInView(from, monster.Position);

    internal void Step(MMInput input)
    {
        if (IsFrozen)
            return;
        Tick++;
        foreach (var thing in _things)
            thing.PreviousPosition = thing.Position;
        Player.Control(Result == null ? input : default);
        // A foreach would fail here, because updates can add to both lists.
        for (var i = 0; i < _routines.Count; i++)
            _routines[i].Advance();
        for (var i = 0; i < _things.Count; i++)
            if (!_things[i].IsGone)
                _things[i].Update();
        SeparateMonsters();
        WatchProgress();
        _routines.RemoveAll(routine => routine.IsDone);
        _things.RemoveAll(thing => thing.IsGone);
        _monsters.RemoveAll(monster => monster.IsGone);
        SaveIfChanged();
    }

    internal void Answer(int index)
    {
        if (Prompt is not { } prompt || index < 0 || index >= prompt.AnswerCount)
            return;
        _prompts.Remove(prompt);
        prompt.OnAnswer(index);
    }

    internal void Ask(MMPrompt prompt, Action<int> onAnswer)
    {
        prompt.OnAnswer = onAnswer;
        _prompts.Add(prompt);
    }

    internal T Add<T>(T thing) where T : MMThing
    {
        _things.Add(thing);
        if (thing is MMMonster monster)
            _monsters.Add(monster);
        return thing;
    }

    /// <summary>Starts a routine. It runs at once until it has to wait for the first time.</summary>
    internal MMRoutine Start(IEnumerable<float> waits, MMThing? owner = null)
    {
        var routine = new MMRoutine(this, waits, owner);
        _routines.Add(routine);
        routine.Advance();
        return routine;
    }

    internal MMRoutine After(float seconds, MMThing? owner, Action action)
    {
        return Start(Wait(), owner);

        IEnumerable<float> Wait()
        {
            yield return seconds;
            action();
        }
    }

    internal MMRoutine Every(float seconds, MMThing owner, Action action)
    {
        return Start(Repeat(), owner);

        IEnumerable<float> Repeat()
        {
            while (true)
            {
                yield return Math.Max(seconds, MMRoutine.NextStep);
                action();
            }
        }
    }

    internal void Report(MMRecord record) => Run.Records.Add(record);

    internal void PlaySound(string? name)
    {
        // Don't play the same sound twice in a row, so that a ring of bullets sounds like one shot.
        if (!string.IsNullOrEmpty(name) && (Run.Records is not [.., MMSound last] || last.Name != name))
            Report(new MMSound(name));
    }

    private void SpawnMonsters()
    {
        foreach (var cell in Board.Cells)
            Spawn(Map.File[cell].Monster, cell.Center, Map.File[cell].Angle);
        if (_monsters.Count == 0)
            return;
        foreach (var drop in Run.Status.next_drop_item_list)
            Random.Pick(_monsters).DropItems.Add(new(drop.reward_item_id, drop.reward_item_amount));
        var (share, rest) = Math.DivRem(Run.Status.earned_red_virir, _monsters.Count);
        foreach (var (index, monster) in _monsters.Index())
            monster.DropItems.Add(new(MMLootingSystem.RedVirirItem, share + (index == 0 ? rest : 0)));
    }

    private void SpawnEventMonster()
    {
        if (!Run.Status.has_crumb || Context.CurrentStageInfo is { IsAngel: true } or { IsBoss: true }
            || MMMonsterTable.GetTableRow(MMGoldGgomul.MonsterID) is not { } row || Map.GetEventMonsterPositions() is not [_, ..] places)
            return;
        var monster = Add(new MMGoldGgomul(this, row, Random.Pick(places)));
        if (Run.Status.crumb_reward is { reward_item_id: > 0 } reward)
            monster.DropItems.Add(new(reward.reward_item_id, reward.reward_item_amount));
        Context.HasGoldGgomulAppeared = true;
    }

    private void SeparateMonsters()
    {
        for (var i = 0; i < _monsters.Count; i++)
            if (_monsters[i].IsSolid)
                for (var j = i + 1; j < _monsters.Count; j++)
                    _monsters[i].PushApart(_monsters[j]);
    }
}
