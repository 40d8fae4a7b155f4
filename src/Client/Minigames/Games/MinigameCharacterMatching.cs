using System.Collections;
using Kiv.Client.Tutorials;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;

namespace Kiv.Client.Minigames;

/// <summary>The pieces of a memory game: pairs hide as blocks, and are trapped two at a time. It has no clock and no end; only the Lab opens it.</summary>
public sealed class MinigameCharacterMatching : Minigame
{
    private const int CastSize = 12, RemoteBubble = 2005011, Camouflage = 2019011;

    private static readonly int[] Columns = [2, 5, 8, 11];
    private static readonly int[][] RowsByLevel = [[4], [3, 6], [1, 3, 5, 7]];

    private readonly List<Player> _pairs = [], _bubbled = [];

    public override EMinigameType MinigameType => EMinigameType.kCharacterMatching;
    public int CurrentLevel { get; init; }

    protected override LetterBoard Board => Boards.Cards;

    public List<StCellCoord> GetSpawnPositions() => [.. from x in Columns from y in RowsByLevel[CurrentLevel] select new StCellCoord(x, y)];

    /// <summary>Deals shuffled pairs onto the cells of the level.</summary>
    public void SpawnCharacterSet()
    {
        var cells = GetSpawnPositions();
        Player[] cards = [.. _pairs.Take(cells.Count)];
        Random.Shuffle(cards);
        foreach (var (card, cell) in cards.Zip(cells))
            Run(SpawnAndChange(card, cell));
    }

    /// <summary>Whenever two cards are trapped, frees them, and hides them again unless they match.</summary>
    public IEnumerator MatchingRuler()
    {
        while (true)
        {
            yield return Until(() => _bubbled.Count >= 2);
            yield return Wait.Seconds(0.5f);
            var turned = _bubbled[..2];
            turned.ForEach(ForceOutOfBalloon);
            if (turned[0].CharacterType != turned[1].CharacterType)
            {
                yield return Wait.Seconds(1);
                turned.ForEach(static card => CastSkill(card, Camouflage));
            }
            _bubbled.Clear();
        }
    }

    protected override IEnumerator MainRoutine()
    {
        SetupGame();
        var me = SummonMe((5, 3));
        me.SpeedLevel = IntFromTable("UserSpeed", 7);
        SetupCustomizedPlayerSkills(me, (RemoteBubble, 0.5f));
        KeepTrapped(me);
        for (var i = 0; i < 2 * CastSize; i++)
        {
            var card = SummonHidden((ECharacterIds)(1 + i / 2), team: 1 + i / 2);
            KeepTrapped(card);
            // A card stays face down until it is turned.
            card.CustomizeBuffParameters = static (_, _, buffs) => buffs with { DurationInMs = -1 };
            _pairs.Add(card);
        }
        Game.ShowCharactersManually();
        StartMatch();
        AppendBuff(me, EBuffType.kShield);
        Own(Core.Events.RegisterEventCallback<InBubbledEventData>(trapped => _bubbled.Add(trapped.TargetPlayer)));
        yield return null;
        RaiseLoadFinished();
    }

    private IEnumerator SpawnAndChange(Player card, StCellCoord cell)
    {
        yield return Appear(card, cell);
        yield return Wait.Seconds(0.5f);
        CastSkill(card, Camouflage);
    }
}
