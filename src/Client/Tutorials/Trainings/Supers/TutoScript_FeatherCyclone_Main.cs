/*
 * Plays a scripted lesson about one super skill on a fixed board. Lesson sets up the trainee, a
 * teammate and two rivals, then runs as a coroutine whose yielded steps finish in order. The first
 * half has bubbles laid around the others and asks for a cast twice. The second half hides the
 * teammate, revives both rivals elsewhere and ends once the player has popped them.
 */
using System.Collections;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingFeatherCyclone)]
internal sealed class TutoScript_FeatherCyclone_Main : SuperSkillTraining
{
    private const int FeatherCyclone = 1015011, Spring = 2004011;

    protected override LetterBoard Board => new("sea", """
        bx..#.bbb.#..xb
        x.............,
        ..#..x.#.x..#..
        b..............
        b...........(.b
        b.............b
        ............#..
        x.............x
        bx..#.bbb.#..xb
        """);

    protected override string Lines => "FEATHER_CYCLONE";
    protected override LessonSetup Setup => new()
    {
        Rules = static rules =>
        {
            EvenProtection(rules);
            // Set after EvenProtection, so this value stands whatever that call does to the rules.
            // The list has one entry, a bubble time of 1000 ms.
            rules.BubbleDurationInMs = [1000];
        },
    };

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (3, 3), FeatherCyclone);
        var friend = Summon(kPemmo, team: 0, (1, 3));
        var first = Summon(kVop, team: 1, (4, 4));
        var second = Summon(kVop, team: 1, (5, 4), basic1: Spring);
        KeepTrapped(friend, first, second);
        Levels(friend, bubbles: 3);
        Levels(first, power: 7, bubbles: 3);
        Levels(second, power: 7, bubbles: 3);
        // The hold is not tied to a using block here, so it still covers the bubbles laid in the
        // second half.
        HoldBursts();
        yield return Countdown();

        yield return Say(1);
        yield return Together(Bombs(friend, (2, 2), (2, 1)), Bombs(first, (2, 4), (2, 5)), Bombs(second, (5, 2), (4, 2)));
        yield return Seconds(1);
        yield return Ask("TUTORIAL_1:MISSION_TITLE_38", Cast(FeatherCyclone));
        yield return InTurn(Caught(friend), Caught(first), Caught(second), Seconds(1));
        yield return Ask("TUTORIAL_1:MISSION_TITLE_38", Cast(FeatherCyclone));
        yield return InTurn(Seconds(1), Say(3));

        GameCon.SetPlayerVisible(friend, false);
        yield return Together(Revive(first, (10, 3)), Revive(second, (14, 6)));
        yield return InTurn(Seconds(1), Bombs(first, (9, 2), (9, 3), (9, 4)), Walk(first, (10, 4), (10, 3)), Say(5));
        yield return Ask("TRAINING:MSG_SCUBA_SCRIPT_9", Pop(first, second).Unmarked().Opening(kSuperSkill)
            .By(new Go((8, 5)), new Press(kSuperSkill), new Rest(1), new Press(kSuperSkill), new Go((12, 5)), new Press(kSuperSkill)));
        yield return Say(4);
    }

    /// <summary>
    /// Select is lazy, so the step for a cell is created only when the one before it has finished.
    /// The order of the cells is therefore the order of laying.
    /// </summary>
    private IEnumerator Bombs(Player who, params StCellCoord[] cells) => cells.Select(cell => Bomb(who, cell)).GetEnumerator();
}
