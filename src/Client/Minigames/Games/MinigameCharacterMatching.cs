using System.Collections;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;
using R3;
using static Kiv.Client.Minigames.MinigameHelper;

namespace Kiv.Client.Minigames;

/// <summary>
/// Pairs of equal characters are disguised as blocks. A character is visible while it is trapped. The player must find all pairs before the
/// time is over.
/// </summary>
public sealed class MinigameCharacterMatching : PlayedMinigame
{
    private const int CastSize = 12, RemoteBubble = 2005011, Camouflage = 2019011, LookOfCrate = 80800;

    private static readonly int[] Columns = [2, 5, 8, 11];
    private static readonly int[][] RowsByLevel = [[4], [3, 6], [1, 3, 5, 7]];

    private readonly Queue<Player> _cast = [];
    private readonly List<Player> _dealt = [], _bubbled = [];
    private readonly ReactiveProperty<int> _found = new();
    private int _foundInLevel;

    public override EMinigameType MinigameType => EMinigameType.kCharacterMatching;
    public IReadOnlyList<Player> Dealt => _dealt;

    protected override LetterBoard Board => Boards.Cards;
    protected override string Music => "match-beach";
    protected override bool IsCleared => _found.Value == PairCount;

    /// <summary>The layouts that are played one after the other. There are enough characters for twelve pairs in total.</summary>
    private int[] Levels => field ??= IntListFromTable("Levels", [0, 1]);

    private int PairCount => Levels.Sum(static level => GetSpawnPositions(level).Count / 2);

    protected override void SetPlayers()
    {
        var me = SummonMe((5, 3));
        SetupCustomizedPlayerSkills(me, (RemoteBubble, 0.5f));
        SetStats(me, bubbles: 2, power: 1, IntFromTable("UserSpeed", 7));
        KeepTrapped(me);
        for (var i = 0; i < 2 * CastSize; i++)
        {
            var card = SummonHidden((ECharacterIds)(1 + i / 2), team: 1 + i / 2);
            KeepTrapped(card);
            // All cards look the same, although the skill usually chooses one of several blocks. The disguise ends when the character is trapped.
            card.CustomizeBuffParameters = static (_, _, buffs) =>
                buffs.BuffIds.Count == 0 ? buffs : buffs with { BuffIds = [LookOfCrate], DurationInMs = -1 };
            _cast.Enqueue(card);
        }
        Screens.ShowScore(_found);
        TopClockUI.SetTime((int)SecondsFromTable("Duration", 150000));
    }

    protected override IEnumerator Play()
    {
        // Otherwise the player would pop trapped characters by touching them.
        AppendBuffs(MyPlayer, EBuffType.kShield, EBuffType.kDisableTouch);
        InPlay(Core.Events.RegisterEventCallback<InBubbledEventData>(trapped => _bubbled.Add(trapped.TargetPlayer)));
        Meanwhile(PlayLevels());
        Meanwhile(MatchingRuler());
        InPlay(TopClockUI.StartTimer());
        yield return Until(() => IsCleared || TopClockUI.IsOver);
    }

    protected override IEnumerator End()
    {
        _bubbled.ForEach(ForceOutOfBalloon);
        if (IsCleared)
            Run(Dance(MyPlayer));
        yield return Wait.Seconds(1);
    }

    private static List<StCellCoord> GetSpawnPositions(int level) => [.. from x in Columns from y in RowsByLevel[level] select new StCellCoord(x, y)];

    private IEnumerator PlayLevels()
    {
        foreach (var level in Levels)
        {
            SpawnCharacterSet(GetSpawnPositions(level));
            yield return Until(() => _foundInLevel == _dealt.Count / 2);
            yield return Wait.Seconds(1.5f);
            foreach (var card in _dealt)
            {
                Game.SetPlayerVisible(card, false);
                Game.SetPosition(card, (0, 0));
            }
        }
    }

    private void SpawnCharacterSet(List<StCellCoord> cells)
    {
        _foundInLevel = 0;
        _dealt.Clear();
        _dealt.AddRange(cells.Select(_ => _cast.Dequeue()));
        var shuffled = _dealt.ToArray();
        Random.Shuffle(shuffled);
        foreach (var (card, cell) in shuffled.Zip(cells))
            Meanwhile(SpawnAndChange(card, cell));
    }

    private IEnumerator SpawnAndChange(Player card, StCellCoord cell)
    {
        yield return Appear(card, cell);
        yield return Wait.Seconds(0.5f);
        yield return Hide(card);
    }

    /// <summary>
    /// Disguises a character as a block. It can't use the skill immediately after it has appeared or been trapped, so this waits. If it is
    /// trapped again meanwhile, <see cref="MatchingRuler"/> decides whether it hides.
    /// </summary>
    private static IEnumerator Hide(Player card)
    {
        while (!card.HasCamouflageBuff && !card.IsInBalloonState)
        {
            if (!card.HasAnyActiveSkill)
                CastSkill(card, Camouflage);
            yield return null;
        }
    }

    /// <summary>
    /// Frees the trapped characters in pairs. If the two are different, they are disguised again. A third trapped character waits until a
    /// fourth one is trapped.
    /// </summary>
    private IEnumerator MatchingRuler()
    {
        while (true)
        {
            yield return Until(() => _bubbled.Count >= 2);
            yield return Wait.Seconds(0.5f);
            var turned = _bubbled[..2];
            turned.ForEach(ForceOutOfBalloon);
            yield return Until(() => !turned.Exists(static card => card.IsInBalloonState));
            if (turned[0].CharacterType == turned[1].CharacterType)
            {
                turned.ForEach(card => AppendBuffs(card, EBuffType.kShield));
                turned.ForEach(card => Run(Dance(card)));
                _foundInLevel++;
                _found.Value++;
            }
            else
            {
                yield return Wait.Seconds(1);
                turned.ForEach(card => Meanwhile(Hide(card)));
            }
            _bubbled.RemoveRange(0, 2);
        }
    }
}
