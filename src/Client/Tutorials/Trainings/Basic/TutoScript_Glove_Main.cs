/*
 * Teaches the glove as a coroutine in which the player takes the item from the board and then
 * throws a bubble at one rival after another. Lesson builds the scene before the countdown and
 * yields its steps in turn, so that a step starts when the one before it has ended. ThrowAt is the
 * repeated step, and it counts on the hold on bursting that Lesson takes first.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingGlove)]
internal sealed class TutoScript_Glove_Main : BasicTraining
{
    protected override LetterBoard Board => new("beach", """
        bb.x.......x.bb
        b....#...#....b
        ..x............
        ..#x........##.
        ..x............
        .....#...#.....
        ...x.......x...
        b....x...x....b
        bb...........bb
        """);

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (7, 3));
        Player[] enemies = [Summon(kVop, team: 1, (0, 5)), Summon(kVop, team: 1, (7, 1)), Summon(kVop, team: 1, (14, 5))];
        KeepTrapped(enemies);
        using var held = HoldBursts();
        GameCon.SummonItem(Glove, (7, 5));
        yield return Countdown();

        yield return Speak("TRAINING:MSG_GLOVE_SCRIPT_1");
        yield return Ask("TUTORIAL_1:MISSION_TITLE_27", Take(Glove, (7, 5)));
        yield return ThrowAt(enemies[0], from: (5, 5), kLeft);
        yield return Speak("TRAINING:MSG_GLOVE_SCRIPT_2");
        yield return ThrowAt(enemies[1], from: (7, 5), kUp);
        yield return Speak("TRAINING:MSG_GLOVE_SCRIPT_3");
        yield return ThrowAt(enemies[2], from: (7, 5), kRight);
        yield return Speak("TRAINING:MSG_GLOVE_SCRIPT_4", "TRAINING:MSG_GLOVE_SCRIPT_5");
    }

    /// <summary>
    /// The cell has to be in line with the rival in the given direction: from (5, 5), kLeft points
    /// at the rival on (0, 5).
    /// </summary>
    private IEnumerator ThrowAt(Player enemy, StCellCoord from, EDirectionType facing)
    {
        yield return LeadToPut(from);
        Turn(Me, facing);
        yield return Ask("TUTORIAL_1:MISSION_TITLE_28", Put(enemy.TargetCoord).Unmarked().Marked(() => GameCon.ShowGuidePoint(kLaunchBubble))
            .By(new Deed.Press(kLaunchBubble), new Deed.Rest(2)));
        // The stick is open for the catch and the pop, and leaving the block closes it again.
        using (Open(kJoyStick))
        {
            yield return LetBurst(Caught(enemy));
            yield return Ask(PopTask, Pop(enemy));
        }
        yield return Seconds(1.5f);
    }
}
