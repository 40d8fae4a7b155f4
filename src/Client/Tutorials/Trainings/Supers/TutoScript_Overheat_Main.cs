/*
 * Teaches a super skill in a duel against a rival backed by three guards. Lesson first shows the
 * rival using it, gives the player a few seconds to try the buttons, and then repeats the duel
 * until the rival is popped. Two paths bring the player back: a background loop revives one who
 * was popped, and PutBack frees one who is still trapped.
 */
using System.Collections;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingOverheat)]
internal sealed class TutoScript_Overheat_Main : SuperSkillTraining
{
    private const int Overheat = 1028011, RemoteBubble = 2005011, Shield = 2003011, TeamShield = 1008011;

    protected override LetterBoard Board => new("sea", """
        bb..x..#..x.~bb
        b.#.........~.b
        ....#.x.x.#.~..
        x.x.........~..
        ............~..
        x.x.........~..
        ....#.x.x.#.~..
        b.#.........~.b
        bb..x..#..x.~bb
        """);

    protected override string Lines => "OVERHEAT";
    protected override string Narrator => "Vop";
    protected override string Closing => "TRAINING:MSG_END_VOP";

    protected override IEnumerator Lesson()
    {
        TraineeAsVop(VopsTeam, (4, 4), Overheat, RemoteBubble, Shield);
        var pemmo = Summon(kPemmo, 1 - VopsTeam, (9, 4), Overheat);
        // The spread runs the query once and stores the three guards, so later loops reuse them
        // instead of summoning more.
        Player[] guards = [.. new StCellCoord[] { (14, 2), (14, 4), (14, 6) }.Select(cell => Summon(kPemmo, 1 - VopsTeam, cell, TeamShield))];
        // Runs beside the lesson from here on, so a popped player returns to (4, 4) after three
        // seconds in any later scene.
        Own(Meanwhile(Forever(() => InTurn(Until(() => IsPopped(Me)), Seconds(3), Revive(Me, (4, 4))))));
        yield return Countdown();

        yield return InTurn(Say(1), Seconds(1), Use(pemmo, Overheat), Seconds(3.5f));
        using (Open(kSkill1, kSkill2, kSuperSkill))
            yield return Seconds(4);
        yield return InTurn(Say(2), Say(3), Seconds(1));

        // Objective, buttons and guards span all attempts. The guards shield one after another
        // with pauses of 2.4 seconds, so a round takes at least 3 × 2.4 = 7.2 seconds.
        using (Objective("TRAINING:MSG_OVERHEAT_COMMON"))
        using (Open(TutorialController_Game.AllParts))
        using (Meanwhile(Caught(pemmo), Forever(() => guards.Select(static guard => InTurn(Use(guard, TeamShield), Seconds(2.4f))).GetEnumerator())))
        {
            yield return Repeat("", win: Pop(pemmo).Unmarked().Opening(kLaunchBubble, kSkill1, kSkill2, kSuperSkill)
                    .By(new Press(kSuperSkill), new Go((8, 4)), new Press(kLaunchBubble), new Go((7, 3)), new Rest(3), new Touch(pemmo)),
                lose: MeTrapped().By(new Press(kLaunchBubble), new Rest(4)), again: () => InTurn(Seconds(1), Do(PutBack)), winsTie: true);
        }
        yield return InTurn(Seconds(1), Say(4));
    }

    private void PutBack()
    {
        // A player who was popped is no longer trapped and is left to the revival loop in Lesson.
        if (!IsTrapped(Me))
            return;
        Restore(Me);
        Place(Me, (4, 4), kDown);
    }
}
