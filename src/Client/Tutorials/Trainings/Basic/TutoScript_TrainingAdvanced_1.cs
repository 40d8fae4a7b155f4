using System.Collections;
using Kiv.Tables.Match;
using static Kiv.Client.Tutorials.GameTipEvent.EType;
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

    protected override LessonSetup Setup => new() { Rules = BurstSoon };

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (0, 5));
        using var held = HoldBursts();
        GameCon.UnlockGameRule(EGameRuleType.kWarningOnBurst);
        yield return GameCon.WaitUntilLoadingUIDone();
        GameCon.ShowCharactersManually();

        // The lines stand below the tasks, so that nobody has to wait for a speech.
        yield return InTurn(LeadToPut((3, 3), Line(2)), LeadToShelter((4, 5), Line(4)), LetBurst(Burst()));
        yield return Present(BubbleItem, (4, 3), Line(5), kGameEatBalloon, new("TUTORIAL:POPUP_TITLE_BALLOON", "TUTORIAL:POPUP_DESC_BALLOON", "Item01", 1));
        yield return InTurn(LeadToPut((4, 1), "BEGINNER:MSG_BUBBLE"), LeadToPut((5, 1)), LeadToShelter((6, 3)), LetBurst(Burst()));
        yield return Present(PowerItem, (6, 1), Line(7), kGameEatPower, new("TUTORIAL:POPUP_TITLE_POWER", "TUTORIAL:POPUP_DESC_POWER", "Item02", 1));
        yield return InTurn(LeadToPut((6, 5), "BEGINNER:MSG_POWER"), LeadToPut((8, 5)), LeadToShelter((10, 3), Line(9)), LetBurst(Burst()));

        var friend = Summon(kVop, team: 0, (7, 4));
        Levels(friend, speed: 7);
        using (Objective(Line(10)))
            yield return InTurn(Walk(friend, (7, 3), (9, 3)), Bomb(friend, (9, 2)));
        yield return Together(Walk(friend, (10, 2), (10, 5), (11, 5)), InTurn(LeadToPut((9, 3), Line(11)), LeadToShelter((10, 5))));
        yield return LetBurst(Burst());
        using (Objective(Line(12)))
            yield return InTurn(Bomb(friend, (12, 5)), Walk(friend, (10, 5)));
        yield return Together(Walk(friend, (10, 3), (8, 3)), InTurn(LeadToPut((11, 5), Line(13)), LeadToShelter((9, 3))));
        yield return LetBurst(Burst());
        LeaveUp(Line(14));
    }

    private static string Line(int number) => $"TUTORIAL_TRAINING:SCRIPT_{number}";

    private IEnumerator Burst() => InTurn(Until(() => !GameCon.CheckAnyBubbleExist()), Seconds(Core.InGame.BubbleBurstDurationInSec() + 0.1f));

    /// <summary>Lets the player pick up an item. Players who have picked up one in a match need no page about it.</summary>
    private IEnumerator Present(int item, StCellCoord cell, string task, GameTipEvent.EType known, StGuidePopupContents page)
    {
        GameCon.SummonItem(item, cell);
        yield return Urge(task, Reach(cell));
        if (!BeginnerTipsUISystem.HasMet(known))
            yield return GameCon.GuidePopup(page);
    }
}
