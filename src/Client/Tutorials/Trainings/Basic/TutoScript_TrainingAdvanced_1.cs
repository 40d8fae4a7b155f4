/*
 * Teaches placing bubbles and getting away from them, first alone and then beside a friend.
 * Bursting is held for the whole lesson, so bubbles wait however slowly the player walks; LetBurst
 * switches it on just for the pauses after the player has reached the refuge. PutAt, LeadTo and
 * BurstPause form the repeated round, and Present adds an item with its explanation between
 * rounds.
 */
using System.Collections;
using Kiv.Tables.Match;
using R3;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingAdvanced)]
internal sealed class TutoScript_TrainingAdvanced_1 : BasicTraining
{
    private const int BubbleItem = 3009, PowerItem = 3010;

    protected override string Closing => "TUTORIAL_TRAINING:SCRIPT_15";

    protected override LetterBoard Board => new("forest", """
        bb.#.x...#..#bb
        b.....x.x.....b
        .#.#...#...#.#.
        ..........x..xx
        .#.......x.#.#.
        ....x..........
        .#.x........#.b
        b.....x..x.x..b
        bb.#x###.x...bb
        """);

    private float BurstSeconds => Core.InGame.BubbleBurstDurationInSec();

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (0, 5));
        using var held = HoldBursts();
        GameCon.UnlockGameRule(EGameRuleType.kWarningOnBurst);
        yield return GameCon.WaitUntilLoadingUIDone();
        GameCon.ShowCharactersManually();

        yield return Say(1, 2, 3, 4);
        // Each refuge shares neither row nor column with the bubbles of its round, here (4, 5)
        // against (3, 3). Keep to this when you move a cell.
        yield return InTurn(PutAt((3, 3)), LeadTo((4, 5)), BurstPause());
        yield return Present(BubbleItem, (4, 3), Say(5, 6), new("TUTORIAL:POPUP_TITLE_BALLOON", "TUTORIAL:POPUP_DESC_BALLOON", "Item01", 1));
        yield return InTurn(PutAt((4, 1)), PutAt((5, 1)), LeadTo((6, 3)), BurstPause());
        yield return Present(PowerItem, (6, 1), Say(7, 8), new("TUTORIAL:POPUP_TITLE_POWER", "TUTORIAL:POPUP_DESC_POWER", "Item02", 1));
        yield return InTurn(PutAt((6, 5)), PutAt((8, 5)), LeadTo((10, 3)), LetBurst(InTurn(Seconds(BurstSeconds + 1.5f), Until(IsDry))));

        yield return Say(9, 10, 11);
        var friend = Summon(kVop, team: 0, (7, 4));
        yield return Seconds(1.75f);
        // The friend's bubble stays at (9, 2) while bursts are held, so it goes off together with
        // the one that the player puts at (9, 3).
        yield return InTurn(Walk(friend, (7, 3), (9, 3)), Bomb(friend, (9, 2)), Walk(friend, (10, 2), (10, 5), (11, 5)));
        yield return InTurn(PutAt((9, 3)), LeadTo((10, 5)), BurstPause());
        yield return Say(12, 13);
        yield return InTurn(Bomb(friend, (12, 5)), Walk(friend, (10, 5), (10, 3), (8, 3)));
        yield return InTurn(PutAt((11, 5)), LeadTo((9, 3)), BurstPause());
        yield return Say(14);
    }

    private bool IsDry() => !GameCon.CheckAnyBubbleExist();

    private IEnumerator Say(params int[] lines) => Speak([.. lines.Select(static line => $"TUTORIAL_TRAINING:SCRIPT_{line}")]);

    private IEnumerator PutAt(StCellCoord cell) => InTurn(LeadTo(cell), Ask("TUTORIAL_1:MISSION_TITLE_2", Put(cell)));

    /// <summary>
    /// No bubble left on the board doesn't mean that the last burst is over, so this also waits for
    /// the burst's duration and a small margin before bursting is held again.
    /// </summary>
    private IEnumerator BurstPause() => LetBurst(InTurn(Until(IsDry), Seconds(BurstSeconds + 0.1f)));

    private IEnumerator Present(int item, StCellCoord cell, IEnumerator speech, StGuidePopupContents page) =>
        InTurn(Do(() => GameCon.SummonItem(item, cell)), Seconds(1), speech, Ask("TRAINING:MSG_GET_ITEM", Reach(cell)), GameCon.GuidePopup(page));
}
