using System.Collections;
using Kiv.Client.Figures;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;
using R3;
using static Kiv.Client.Minigames.MinigameHelper;

namespace Kiv.Client.Minigames;

/// <summary>
/// The player must pop swimmers before they have crossed the board. The swimmers get faster, and the game ends when five of them have
/// escaped.
/// </summary>
public sealed class MinigameCatchVop : PlayedMinigame
{
    private const int Life = 5, FirstParkingColumn = 5, SpawnColumn = 14;
    private const int FeatherCyclone = 1015011, Arrow = 2006011, Scuba = 2017011;

    private static readonly Level[] DefaultLevels =
        [new(0, 5, 0), new(30, 6, 300), new(50, 6, 300), new(100, 7, 0), new(150, 7, 200), new(200, 8, 0), new(250, 8, 100)];

    private readonly ReactiveProperty<int> _score = new();
    private readonly List<Player> _swimmers = [];
    private readonly Queue<Player> _waiting = [], _spareVops = [], _spareDodus = [];
    private Spawner[] _spawners = [];

    public override EMinigameType MinigameType => EMinigameType.kCatchVop;
    public int Score => _score.Value;
    public int MissingVopCount { get; private set; }
    public int CurrentLevel { get; private set; }
    public int ClearScore => IntFromTable("ClearScore", 100);

    protected override LetterBoard Board => Boards.Swimmers;
    protected override string Music => "match-beach";
    protected override bool IsCleared => Score >= ClearScore;

    protected override bool IsClearedOnLeaving => IsCleared;

    /// <summary>The levels from the three lists in the table. If the lists have different lengths, the default levels are used.</summary>
    private Level[] Levels => field ??=
        IntListFromTable("LevelByScore", [.. DefaultLevels.Select(static level => level.Score)]) is var scores
        && IntListFromTable("ScubaMovingSpeed", [.. DefaultLevels.Select(static level => level.Speed)]) is var speeds
        && IntListFromTable("RespawnCooltime", [.. DefaultLevels.Select(static level => level.SoonerInMs)]) is var sooner
        && scores.Length == speeds.Length && scores.Length == sooner.Length
            ? [.. scores.Select((score, i) => new Level(score, speeds[i], sooner[i]))]
            : DefaultLevels;

    protected override void SetPlayers()
    {
        var me = SummonMe((7, 4));
        SetupCustomizedPlayerSkills(me, (Purify, SecondsFromTable("Gameitem1Cooltime", 5000)), (Arrow, SecondsFromTable("Gameitem2Cooltime", 10000)),
            (FeatherCyclone, SecondsFromTable("SuperSkillCooltime", 5000)), hasOwnSkill: false);
        SetStats(me, bubbles: 0, power: 2, IntFromTable("UserSpeed", 7));
        AddSwimmers(_waiting, 10, ECharacterIds.kVop, team: 1);
        AddSwimmers(_spareVops, 5, ECharacterIds.kVop, team: 1);
        AddSwimmers(_spareDodus, 5, ECharacterIds.kDodu, team: 4);
        foreach (var dodu in _spareDodus)
            SetupCustomizedPlayerSkills(dodu);

        int[] rows = [3, 4, 5, 6, 7];
        Random.Shuffle(rows);
        var shortest = 4 - SecondsFromTable("InitialDecreaseCooltime", 1500);
        _spawners = [.. rows.Select((row, i) => new Spawner((SpawnColumn, row)) { CoolTime = shortest + i })];
        Screens.ShowScore(_score);
    }

    protected override IEnumerator Play()
    {
        _swimmers.ForEach(SetPlayerDisableTouch);
        InPlay(Core.Events.RegisterEventCallback<PlayerDeathEventData>(_ => OnCatchNpc()));
        Meanwhile(SendSwimmers());
        while (MissingVopCount < Life)
        {
            yield return null;
            foreach (var spawner in _spawners)
                spawner.ElapsedTime += Host.Clock.Delta;
        }
    }

    protected override IEnumerator End()
    {
        _swimmers.ForEach(ForceOutOfBalloon);
        _swimmers.ForEach(Game.StopNpcMoving);
        yield return Wait.Seconds(1);
        Run(_swimmers.Where(static swimmer => !IsOut(swimmer)).Select(Dance).GetEnumerator());
    }

    protected override IEnumerator ShowResult(bool isCleared)
    {
        ResultUI.SetWithScore("BINGO:MSG_RESULT_TARGET_SCORE", ClearScore, "BINGO:MSG_RESULT_MY_SCORE", Score);
        yield return Wait.Seconds(ResultPause);
        yield return ResultUI.WaitForAnyClick();
    }

    private void AddSwimmers(Queue<Player> queue, int count, ECharacterIds character, int team)
    {
        for (var i = 0; i < count; i++)
        {
            var swimmer = SummonHidden(character, team);
            KeepTrapped(swimmer);
            _swimmers.Add(swimmer);
            queue.Enqueue(swimmer);
        }
    }

    private void SetPlayerDisableTouch(Player swimmer) => AppendBuffs(swimmer, EBuffType.kDisableTouch);

    private void OnCatchNpc()
    {
        _score.Value++;
        if (CurrentLevel + 1 >= Levels.Length || Score < Levels[CurrentLevel + 1].Score)
            return;
        var level = Levels[++CurrentLevel];
        Core.ScubaSpeedLevel = level.Speed;
        foreach (var spawner in _spawners.Where(spawner => level.SoonerInMs / 1000f < spawner.CoolTime))
            spawner.CoolTime -= level.SoonerInMs / 1000f;
        if (CurrentLevel == IntFromTable("DoduSpawnLevel", 2))
            CallUp(_spareDodus);
    }

    private void CallUp(Queue<Player> spares)
    {
        if (spares.TryDequeue(out var spare))
            _waiting.Enqueue(spare);
    }

    private IEnumerator SendSwimmers()
    {
        yield return Wait.Seconds(1.5f);
        for (var attempt = 0; attempt < _spawners.Length; attempt++)
            if (TrySend())
                yield return Wait.Seconds(0.5f);
        yield return Wait.Seconds(1);
        for (; ; TrySend())
            yield return null;
    }

    private bool TrySend()
    {
        if (Array.Find(_spawners, static spawner => spawner.ElapsedTime >= spawner.CoolTime) is not { } ready)
            return false;
        ready.ElapsedTime = 0;
        if (_waiting.TryDequeue(out var swimmer))
            Meanwhile(Swim(swimmer, ready.Coordinate));
        return true;
    }

    private IEnumerator Swim(Player swimmer, StCellCoord start)
    {
        yield return Launch(swimmer, start);
        var walk = Meanwhile(Game.Move(swimmer, (0, start.Y), cancelInBubbleState: false));
        yield return Until(() => IsOut(swimmer) || swimmer.TargetCoord.X == 0);
        walk.Stop();
        Game.StopNpcMoving(swimmer);
        if (!swimmer.Role!.HasNextState)
            ForceOutOfBalloon(swimmer);
        SetPlayerDisableTouch(swimmer);
        yield return Wait.Seconds(0.5f);
        yield return IsOut(swimmer) ? HandleCatchNpc(swimmer) : HandleMissNpc(swimmer);
    }

    private IEnumerator Launch(Player swimmer, StCellCoord start)
    {
        Game.SetPosition(swimmer, start);
        if (IsOut(swimmer))
            Core.ChangePlayerStateForcibly<Player.PlayerSpawnState>(swimmer);
        yield return null;
        TutorialController_Game.Turn(swimmer, EDirectionType.kLeft);
        yield return null;
        Game.SetPlayerVisible(swimmer, true);
        Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(swimmer);
        yield return Until(() => swimmer.IsInBalloonState || IsOut(swimmer));
        swimmer.HoldCaptureTimeLeft();
        CastSkill(swimmer, Scuba);
        yield return Wait.Seconds(0.5f);
    }

    private IEnumerator HandleCatchNpc(Player swimmer)
    {
        Game.SetPlayerVisible(swimmer, false);
        Game.SetPosition(swimmer, (0, 0));
        yield return Wait.Seconds(2);
        _waiting.Enqueue(swimmer);
    }

    private IEnumerator HandleMissNpc(Player swimmer)
    {
        if (MissingVopCount < Life)
        {
            Game.SetPosition(swimmer, (FirstParkingColumn + MissingVopCount, 0));
            MissingVopCount++;
        }
        yield return Wait.Seconds(0.5f);
        TutorialController_Game.Turn(swimmer, EDirectionType.kDown);
        SetPlayerDisableTouch(swimmer);
        yield return Wait.Seconds(1);
        SoundClipController.Instance.PlayFXClip($"emo_praise_{CharacterTable.GetTableRow(swimmer.CharacterType)?.Name}");
        PlayPlayerAnimation(swimmer, JOVMeshCharacter.EState.kLevelUp);
        CallUp(swimmer.CharacterType == (int)ECharacterIds.kDodu ? _spareDodus : _spareVops);
    }

    /// <param name="SoonerInMs">How much earlier each new swimmer appears from this level on, in milliseconds.</param>
    private sealed record Level(int Score, int Speed, int SoonerInMs);

    private sealed record Spawner(StCellCoord Coordinate)
    {
        public float CoolTime { get; set; }
        public float ElapsedTime { get; set; }
    }
}
