/*
 * Runs a two-scene lesson on one cast, the skill in Wall. Lesson is a coroutine that plays from
 * top to bottom. In the first scene the learner casts beside a rival and then pops it; in the
 * second, beside a teammate. CornerOneself moves the computer's player into place for both.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingWall)]
internal sealed class TutoScript_Wall_Main : SuperSkillTraining
{
    private const int Wall = 1002011;

    protected override LetterBoard Board => new("beach", """
        xx.bb.#.#.bb.xx
        x.............x
        ...#.#.x.#.#...
        .#..........##.
        ..............#
        .#..........##.
        ...#.#.x.#.#...
        x..#.#........x
        xx.b#.#.#.bb.xx
        """);

    protected override string Lines => "WALL";

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (7, 5), Wall);
        var friend = Summon(kPemmo, team: 0, (11, 4));
        var vop = Summon(kVop, team: 1, (4, 4));
        KeepTrapped(vop);
        yield return Countdown();
        yield return InTurn(Seconds(1), Say(1, 2), Seconds(1));

        using (HoldBursts())
        {
            yield return CornerOneself(vop, bubble: (4, 1), (4, 2));
            yield return Urge(GoThere, Reach((7, 3), kLeft));
            LeaveUp("TUTORIAL_1:MISSION_TITLE_23");
            yield return Ask(null, Later(Cast(Wall), 1));
        }
        // Caught waits for the trap and then stops the bubble from opening by itself, so a slow
        // learner can still pop the rival.
        yield return InTurn(Caught(vop), Seconds(1));
        yield return Ask(PopRival, Pop(vop));
        yield return InTurn(Walk(Me, (4, 2)), Seconds(2));

        yield return Say(3, 4);
        HoldBursts();
        yield return CornerOneself(friend, bubble: (12, 4), (13, 4));
        yield return InTurn(Seconds(1.5f), Say(5));
        yield return InTurn(Urge(GoThere, Reach((7, 4))), Seconds(0.5f));
        Turn(Me, kRight);
        yield return Ask("TUTORIAL_1:MISSION_TITLE_23", Cast(Wall));
        yield return InTurn(Seconds(5), Say(6), Seconds(1));
    }

    /// <summary>
    /// The bubble goes down where the player stands, so the step to the other cell must come last.
    /// For the friend that cell is (13, 4), whose neighbours are # cells except (12, 4), where the
    /// bubble lies.
    /// </summary>
    private IEnumerator CornerOneself(Player who, StCellCoord bubble, StCellCoord beside) =>
        InTurn(Walk(who, bubble), Seconds(1), PutBubble(who), Seconds(1), Walk(who, beside), Seconds(1));
}
