/*
 * Teaches a bubble that the player sets off by a second press of the skill key. Lesson practises
 * laying and setting off one at a time, then summons a rival who walks a fixed round and repeats
 * the hunt until he is popped. Being popped herself costs the player the round, and she is revived
 * for another.
 */
using System.Collections;
using Kiv.Simulation.Events;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingRemoteBubble)]
internal sealed class TutoScript_RemoteBubble_Main : BasicTraining
{
    protected override LetterBoard Board => new("beach", """
        bb..x..#..x..bb
        b.#.........#.b
        ...............
        ..##x##.##x##..
        ...............
        .#...#...#...#.
        ...x.......x...
        b.#.........#.b
        bb..x.....x..bb
        """);

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (7, 0), basic1: RemoteBubble);
        yield return Countdown();

        yield return Seconds(1);
        yield return Speak(Line(1), Line(2), Line(3));
        yield return LeadTo((7, 1));
        yield return Ask("TUTORIAL_1:MISSION_TITLE_5", Cast(RemoteBubble));
        yield return LeadTo((6, 0));
        // The same skill is asked for again, but this time its remote state is what counts.
        yield return Ask("TUTORIAL_1:MISSION_TITLE_6", Cast(RemoteBubble, ESkillStateType.kSuccessRemote));
        yield return Seconds(1);
        yield return Speak(Line(4));

        var enemy = Summon(kVop, team: 1, (7, 4));
        KeepTrapped(enemy);
        yield return Speak(Line(5));
        // One deed is shared by both solutions. The winning one fires as the rival passes (8, 4),
        // close to the bubble on (7, 3). The losing one stays on (7, 6) with its own bubble and
        // fires when he is far off on (2, 6).
        var press = new Deed.Press(kSkill1);
        using (Objective(TrapTask))
        using (Meanwhile(Patrol(enemy, (1, 4), (1, 6), (13, 6), (13, 4)), Caught(enemy)))
            yield return Repeat("",
                win: Pop(enemy).Unmarked().Opening(kSkill1).By(new Deed.Go((7, 3)), press, new Deed.Go((6, 2)), Passes((8, 4)), press, new Deed.Rest(1),
                    new Deed.Touch(enemy)),
                lose: When(() => IsPopped(Me)).By(new Deed.Go((7, 6)), press, Passes((2, 6)), press, new Deed.Rest(5)),
                again: () => InTurn(Seconds(3), Revive(Me, (7, 1))));
        yield return Seconds(1);
        yield return Speak(Line(6));
        yield return Seconds(1);

        // The cell is compared anew while waiting, so the deed ends when the rival gets there, not
        // if he was there before.
        Deed Passes(StCellCoord cell) => new Deed.Await(() => enemy.TargetCoord == cell);
    }

    private static string Line(int index) => $"TRAINING:MSG_REMOTEBOMB_SCRIPT_{index}";
}
