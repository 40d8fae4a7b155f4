/*
 * Teaches the summoned devil from both sides: first the player casts it while the rival stands
 * near her own bubble, then the rival casts it before the player has to place a bubble and take
 * shelter. Both times the burst is held until the moves are done, and the lesson then waits for
 * the catch and asks for the pop.
 */
using System.Collections;
using Kiv.Simulation.Movement;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingSummonDevil)]
internal sealed class TutoScript_SummonDevil_Main : SuperSkillTraining
{
    private const int SummonDevil = 1010011, DevilEffect = 1010012;

    protected override LetterBoard Board => new("beach", """
        #bb.x.x.x.x.bb#
        b.............b
        ..#.x.#.#.x.#..
        x.............x
        ..#.........#..
        x.............x
        ..#.x.......#..
        b.............b
        #bb.x.x.x.x.bb#
        """);

    protected override string Lines => "SUMMONDEVIL";
    protected override LessonSetup Setup => new() { Rules = EvenProtection };

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (5, 4), SummonDevil);
        var vop = Summon(kVop, team: 1, (10, 4), SummonDevil);
        KeepTrapped(vop);
        yield return Countdown();
        yield return InTurn(Seconds(1), Say(1, 2), Seconds(1));

        using (HoldBursts())
        {
            yield return InTurn(PutBubble(vop), Seconds(0.5f), Walk(vop, (8, 4)), Seconds(1));
            LeaveUp("TUTORIAL_1:MISSION_TITLE_24");
            yield return Ask(null, Cast(SummonDevil));
            yield return Seconds(1);
            // Starts her moving right from (8, 4), towards the bubble she left at (10, 4). This
            // movement belongs to no Walk, so StopMoving has to end it after the catch.
            vop.SetFacingAngle(StFacingAngle.Right, stopped: false);
            yield return Seconds(1.5f);
        }
        yield return Caught(vop);
        vop.StopMoving();
        yield return Ask(PopRival, Pop(vop));
        yield return InTurn(Seconds(1), Say(3), Seconds(0.5f));

        yield return InTurn(Revive(vop, (6, 2)), Seconds(1));
        Lasting(vop, DevilEffect);
        yield return InTurn(Use(vop, SummonDevil), Seconds(1.5f));
        using (HoldBursts())
        {
            // One text covers both asks, which therefore get null. The goal of Put is copied with
            // a mark of its own, a spot at (7, 2).
            using (Objective("TUTORIAL_1:MISSION_TITLE_3"))
                yield return InTurn(Ask(null, Reach((7, 2))), Ask(null, Put((7, 2)) with { Marks = [() => GameCon.SummonSpot((7, 2))] }));
            yield return GuideToAvoid((6, 4));
        }
        yield return Caught(vop);
        yield return Ask(PopRival, Pop(vop));
        yield return InTurn(Seconds(1.5f), Say(4), Seconds(1));
    }
}
