/*
 * Teaches one super skill in two scenes. First the player casts it and catches a pacing rival with
 * a bubble, then the rival uses the same skill and the player must find and free a trapped
 * teammate. Lesson runs the scenes in sequence and finally clears the effect from the player.
 */
using System.Collections;
using Kiv.Simulation.Events;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingFog)]
internal sealed class TutoScript_Fog_Main : SuperSkillTraining
{
    private const int Fog = 1013011;

    protected override LetterBoard Board => new("sea", """
        xx.bb.#.#.bb.xx
        x.............x
        ...#.#.x.#.#...
        ...............
        ....x..#..x....
        .#...........#.
        .......x.#.#...
        x.............x
        xx......#.bb.xx
        """);

    protected override string Lines => "FOG";

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (1, 5), Fog);
        var friend = Summon(kPemmo, team: 0, (14, 6));
        var vop = Summon(kVop, team: 1, (5, 0), Fog);
        KeepTrapped(friend, vop);
        Lasting(Me);
        Lasting(vop);
        yield return Countdown();

        yield return Say(1);
        yield return Ask("TUTORIAL_1:MISSION_TITLE_31", Cast(Fog));
        using (Meanwhile(Forever(() => InTurn(Walk(vop, (5, 1)), Seconds(0.2f), Walk(vop, (5, 0)), Seconds(0.2f)))))
        {
            // The hold covers only the laying of the bubble and the retreat to (3, 2). It has to
            // end before Caught is awaited, because a burst is what traps the rival. The pacing
            // goes on until then.
            using (HoldBursts())
                yield return InTurn(GuideToPutBubble((5, 0)), GuideToAvoid((3, 2)));
            yield return Caught(vop);
        }
        yield return Ask(PopRival, Pop(vop));
        yield return InTurn(Seconds(1), Say(2));

        yield return Revive(vop, (12, 5));
        yield return InTurn(Walk(vop, (14, 5)), Bomb(vop, (14, 6)), Walk(vop, (14, 5), (12, 5)));
        yield return InTurn(Caught(friend), Seconds(1), Use(vop, Fog));
        // Fog covers the arrows on the board, so this arrow is drawn on the interface.
        yield return Urge(GoThere, Free(friend).Unmarked().Marked(() => GameCon.SummonArrowOnUI(friend.TargetCoord)));
        // The effect is removed in two places: this call clears it from the player's state, and
        // the view task below hides the smoke that is drawn for the same player.
        Me.RemoveAllAbnormalityFromSkill(Fog);
        Core.PushViewTask(new PlayerViewSmokeHideTask(Me.UID));
        yield return Say(3);
    }
}
