/*
 * Teaches a pair of skills that are aimed by turning: one button traps the targets, another pops
 * them. Lesson plays two rounds from the same cell, first against three rivals, then with a friend
 * among them who must be trapped and freed as well. Towards builds the goals for both rounds,
 * including the solution that turns and presses once for each direction.
 */
using System.Collections;
using Kiv.Client.Match;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingWaterBeamAndArrow)]
internal sealed class TutoScript_WaterbeamAndArrow_Main : SuperSkillTraining
{
    private const int Arrow = 2006011;

    protected override LetterBoard Board => new("beach", """
        bb..x..#..x..bb
        b.#.........#.b
        ....#.x.x.#....
        ...............
        ....#.....#....
        x.x.........x.x
        ....#.x.x.#....
        b.#.........#.b
        bb..x..#..x..bb
        """);

    protected override string Lines => "WATERBEAM&ARROW";
    protected override string Closing => "TRAINING:MSG_WATERBEAM&ARROW_SCRIPT_10";
    protected override LessonSetup Setup => new() { Rules = EvenProtection };
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (7, 5), WaterBeam, Arrow);
        // Seen from the learner at (7, 5), the rivals stand below, to the left and to the right,
        // as in the directions passed to Towards. Rows count upwards, so (7, 2) is below.
        Player[] rivals = [Summon(kVop, team: 1, (7, 2)), Summon(kVop, team: 1, (1, 5)), Summon(kVop, team: 1, (13, 5))];
        KeepTrapped(Players);
        GameCon.UnlockGameRule(EGameRuleType.kWarningOnBurst);
        yield return Countdown();

        yield return Say(1, 2, 3);
        yield return GameCon.GuidePopup(new StGuidePopupContents(
            "TUTORIAL:POPUP_TITLE_SKILL_DIRECTION", "TUTORIAL:POPUP_SCRIPT_SKILL_DIRECTION", "SuperSkill_WaterWave", MinTimeToDisplay: 1.8f));
        // From here the learner can only turn, which keeps the rivals in line with them for both
        // rounds.
        TutorialController_Game.RoleOf(Me).IsMoveLocked = true;
        // Holds each rival's bubble as soon as it closes, so that the first can't open while the
        // learner still aims at the others.
        using (Meanwhile(rivals.Select(Caught)))
            yield return Ask("TUTORIAL_1:MISSION_TITLE_8", Towards(Trap(rivals), kSuperSkill, kDown, kLeft, kRight));
        yield return Seconds(2);
        yield return Say(4, 5);
        yield return Ask("TUTORIAL_1:MISSION_TITLE_9", Towards(Pop(rivals), kSkill1, kDown, kLeft, kRight));
        yield return Seconds(2);

        yield return Say(6, 7, 8);
        var friend = Summon(kPemmo, team: 0, (1, 5));
        KeepTrapped(friend);
        // The first rival now stands next to the friend on the left and the other two on the
        // right, so two directions are enough.
        yield return InTurn(Revive(rivals[0], (2, 5)), Revive(rivals[1], (12, 5)), Revive(rivals[2], (13, 5)));
        using (Meanwhile(rivals.Append(friend).Select(Caught)))
            yield return Ask("TUTORIAL_1:MISSION_TITLE_8", Towards(Trap(rivals) & When(() => IsTrapped(friend)), kSuperSkill, kLeft, kRight));
        yield return Ask("TUTORIAL_1:MISSION_TITLE_10", Towards(Pop(rivals) & Free(friend), kSkill1, kLeft, kRight));
        yield return Seconds(1.25f);
        yield return Say(9);
    }

    /// <summary>
    /// Each direction gives three deeds: lean for 0.1 seconds, press, rest for 0.6. Three
    /// directions therefore make nine deeds, in the order of the arguments.
    /// </summary>
    private Goal Towards(Goal goal, GamepadComponentType button, params EDirectionType[] ways) => goal.Opening(button)
        .Marked(() => GameCon.ShowGuidePoint(button)).By([.. ways.SelectMany(way => new Deed[] { new Lean(way, 0.1f), new Press(button), new Rest(0.6f) })]);
}
