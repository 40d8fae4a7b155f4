/*
 * Runs the spring lesson on a board that rows and columns of X split into pockets. The player
 * first casts the skill once as its own task, then has to cross the remaining walls to (7, 0) in a
 * single goal. Hop supplies the deeds with which the automatic player gets over one wall.
 */
using System.Collections;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingSpring)]
internal sealed class TutoScript_Spring_Main : BasicTraining
{
    protected override string Closing => "TRAINING:MSG_SPRING_SCRIPT_7";

    protected override LetterBoard Board => new("sea", """
        ..X.....X....bb
        ..X..b..X..#..b
        XXX.....X......
        ....XXXXXXXXXXX
        .b..X.....X..b.
        XXXXX..#..X....
        ....XXXXXXXXXXX
        b#...X...X...#b
        bb...X...X...bb
        """);

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (1, 7), basic1: Spring);
        yield return Countdown();

        yield return Speak("TRAINING:MSG_SPRING_SCRIPT_1");
        yield return Ask("TRAINING:MSG_SPRING_SCRIPT_2", Cast(Spring).Opening(kJoyStick));
        yield return Seconds(2.5f);
        yield return Speak("TRAINING:MSG_SPRING_SCRIPT_3", "TRAINING:MSG_SPRING_SCRIPT_4");
        GameCon.ReSetPlayerSkills(Me, 0, Spring, 0, coolTime: 1);
        // Rows count from the bottom, so the hop right from (3, 4) passes the X at (4, 4) and the
        // hop down from (6, 3) passes the one at (6, 2).
        yield return Ask(null,
            Reach((7, 0)).Opening(kSkill1).By([.. Hop((3, 4), kRight), .. Hop((6, 3), kDown), new Deed.Go((7, 0))]));
        yield return Seconds(2);
        yield return Speak("TRAINING:MSG_SPRING_SCRIPT_5", "TRAINING:MSG_SPRING_SCRIPT_6");
    }

    private static Deed[] Hop(StCellCoord from, EDirectionType way) => [new Deed.Go(from), new Deed.Lean(way), new Deed.Press(kSkill1), new Deed.Rest(1)];
}
