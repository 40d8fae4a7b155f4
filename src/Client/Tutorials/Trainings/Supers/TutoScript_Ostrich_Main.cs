/*
 * Teaches a ride and its dash, then sets an obstacle run past two rivals. Lesson asks for the cast
 * and the dash before it repeats the run, during which one rival throws bubbles and the other
 * fires a beam along row 0. CalmDown removes the danger after an attempt, and BackToStart then
 * puts the player back on the ride.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingOstrich)]
internal sealed class TutoScript_Ostrich_Main : SuperSkillTraining
{
    private const int Ostrich = 1017011, Dash = 1017012, OstrichItem = 3058;

    protected override LetterBoard Board => new("forest", """
        bb..x#.#.......
        b.#..#.....#...
        ....##x.x..#...
        x.x..#.....#...
        .....#.....#...
        x.x..#.....#...
        .....#x.x.##...
        b.#..#######...
        bb.............
        """);

    protected override string Lines => "OSTRICH";
    protected override string Closing => "TRAINING:MSG_OSTRICH_SCRIPT_11";
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (0, 4), Ostrich);
        var thrower = Summon(kVop, team: 1, (14, 3), facing: kUp);
        var gunner = Summon(kVop, team: 1, (2, 0), WaterBeam, facing: kRight);
        thrower.CanThrow = true;
        yield return Countdown();

        yield return Say(1);
        yield return Ask("TRAINING:MSG_OSTRICH_SCRIPT_2", Cast(Ostrich));
        yield return InTurn(Seconds(1), Say(3, 4));
        Turn(Me, kRight);
        yield return Ask("TRAINING:MSG_OSTRICH_SCRIPT_5", Later(Cast(Dash), 0.5f));
        yield return InTurn(Seconds(1.5f), Say(6, 7));

        // The route waits for a splash to pass at (4, 0) and again near (12, 8). The wall in
        // column 11 fills rows 1 to 7, so the goal at (10, 3) can be entered only by way of row 8.
        Deed[] ride =
        [
            new Go((4, 1)), .. AfterSplash((4, 0)), new Go((5, 0)), new Lean(kRight), new Press(kSuperSkill),
            new Go((12, 5)), .. AfterSplash((12, 8)), new Go((10, 3)),
        ];
        yield return Repeat("TRAINING:MSG_OSTRICH_SCRIPT_8", win: Reach((10, 3), orTrapped: false).Opening(kSuperSkill).By(ride),
            lose: ThrownOff(), seconds: 19,
            meanwhile: () =>
            [
                Forever(() => InTurn(Until(() => thrower.BubbleLeft > 0), Throw(thrower), Seconds(3.4f))),
                Forever(() => InTurn(Use(gunner, WaterBeam), Seconds(3))),
            ],
            again: () => InTurn(CalmDown(thrower), Do(BackToStart)), comfort: "TRAINING:MSG_OSTRICH_SCRIPT_9");
        yield return InTurn(CalmDown(thrower), Say(10));
    }

    /// <summary>
    /// Bursts stay on hold until the thrower's last bubble has been looked up and removed, so it
    /// cannot go off during the pause. If there is no bubble at that cell, nothing is removed.
    /// </summary>
    private IEnumerator CalmDown(Player thrower)
    {
        using var held = HoldBursts();
        yield return Seconds(1);
        if (GameCon.GetBubble(thrower.TargetCoord) is { } bubble)
            GameCon.Remove(bubble);
    }

    /// <summary>
    /// A retry begins at (3, 4) and already mounted, so the player need not cast the skill again.
    /// </summary>
    private void BackToStart()
    {
        Restore(Me);
        Place(Me, (3, 4), kRight);
        Mount(OstrichItem);
    }
}
