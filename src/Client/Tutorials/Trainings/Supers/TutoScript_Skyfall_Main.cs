/*
 * Teaches the leap of GREAT_DESCENT. After a bubble exercise the player charges it once for each
 * rival's starting cell, then has to hit both moving rivals with one landing inside Repeat.
 * BringBack sets up the rivals for the first round and for later ones, and MoveAlongRandomX keeps
 * them moving during a round.
 */
using System.Collections;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingSkyfall)]
internal sealed class TutoScript_Skyfall_Main : SuperSkillTraining
{
    private const int GREAT_DESCENT = 1001011, GREAT_DESCENT_DOWN = 1001012;
    private const string Leap = "TUTORIAL_1:MISSION_TITLE_12";

    protected override LetterBoard Board => new("beach", """
        #bb.x.x.x.x.bb#
        b.............b
        .,#.x..........
        ..............x
        ...............
        x.....).......x
        ..#.x.#.#.x.#..
        b.............b
        #bb.x.x.x.x.bb#
        """);

    protected override string Lines => "SKYFALL";
    protected override LessonSetup Setup => new() { Rules = EvenProtection };

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (7, 6), GREAT_DESCENT);
        Player[] rivals = [Summon(kVop, team: 1, (1, 5)), Summon(kVop, team: 1, (13, 4))];
        KeepTrapped(rivals);
        yield return Countdown();

        yield return Say(1, 2, 3);
        yield return GuideToMove((7, 3));
        // Held before the bubble is asked for, so that it can't burst before the player has
        // reached (9, 4).
        HoldBursts();
        yield return Ask("TUTORIAL_1:MISSION_TITLE_2", Put((7, 3)));
        yield return GuideToAvoid((9, 4));
        yield return Together(LetBurst(), Caught(rivals[0]));
        yield return Say(5);
        foreach (var cell in new StCellCoord[] { (1, 5), (13, 4) })
        {
            yield return Ask(Leap, Charged(Casts(Me, GREAT_DESCENT), GREAT_DESCENT, cell, 0.6f, Leap));
            yield return Seconds(3);
        }

        yield return Say(6, 7, 9);
        using (Objective(StunBoth))
        {
            yield return BringBack(rivals);
            // The movement keys are unlocked, because they turn the player and also move the target while the skill is charged.
            var both = (Buffed(rivals[0], Me, GREAT_DESCENT_DOWN) & Buffed(rivals[1], Me, GREAT_DESCENT_DOWN))
                .Opening(kJoyStick, kSuperSkill).Marked(() => Meanwhile(PointUntilUsed(GREAT_DESCENT)));
            // A landing decides the round: the win needs the buff on both rivals, and the loss
            // comes only 1 second after the cast, so a hit on both is seen first. The deeds given
            // for the loss aim at (13, 7), away from the rivals around column 7.
            yield return Repeat("", win: both.By(new Go((10, 4)), new Lean(kLeft), new Charge((7, 4), 0.6f), new Rest(2)),
                lose: Later(Casts(Me, GREAT_DESCENT_DOWN), 1).By(new Lean(kUp), new Charge((13, 7), 0.6f), new Rest(2)),
                meanwhile: () => [.. rivals.Select(MoveAlongRandomX)], again: () => Together(Revive(Me, (13, 4)), BringBack(rivals)));
            yield return Seconds(1);
        }
        yield return Say(10);
    }

    private IEnumerator BringBack(Player[] rivals) => Together(Revive(rivals[0], (7, 4)), Revive(rivals[1], (7, 5)));

    /// <summary>
    /// The lambda runs anew for each lap, so the column and the pause are drawn again; a draw of 7
    /// means 0.7 seconds. The row is kept, which leaves the rivals in rows 4 and 5.
    /// </summary>
    private IEnumerator MoveAlongRandomX(Player rival) =>
        Forever(() => InTurn(Walk(rival, (GlobalRandom.Range(6, 9), rival.TargetCoord.Y)), Seconds(GlobalRandom.Range(0, 10) / 10f)));
}
