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

    protected override LessonSetup Setup => new() { Rules = BurstSoon };

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (7, 3));
        Player[] enemies = [Summon(kVop, team: 1, (0, 5)), Summon(kVop, team: 1, (7, 1)), Summon(kVop, team: 1, (14, 5))];
        KeepTrapped(enemies);
        using var held = HoldBursts();
        GameCon.SummonItem(Glove, (7, 5));
        yield return Countdown();

        yield return Urge("TUTORIAL_1:MISSION_TITLE_27", Take(Glove, (7, 5)), "TRAINING:MSG_GLOVE_SCRIPT_1");
        yield return ThrowAt(enemies[0], from: (5, 5), kLeft);
        yield return ThrowAt(enemies[1], from: (7, 5), kUp, "TRAINING:MSG_GLOVE_SCRIPT_2");
        yield return ThrowAt(enemies[2], from: (7, 5), kRight, "TRAINING:MSG_GLOVE_SCRIPT_3");
        LeaveUp("TRAINING:MSG_GLOVE_SCRIPT_4");
    }

    private IEnumerator ThrowAt(Player enemy, StCellCoord from, EDirectionType facing, string? hint = null)
    {
        yield return LeadToPut(from, hint);
        yield return LetAim(from, facing);
        yield return Ask("TUTORIAL_1:MISSION_TITLE_28", Put(enemy.TargetCoord).By(new Deed.Press(kLaunchBubble), new Deed.Rest(2)));
        using (Open(kJoyStick))
        {
            yield return LetBurst(Caught(enemy));
            yield return Ask(PopTask, Pop(enemy));
        }
    }

    /// <summary>Asks the player to turn towards an arrow. The player can't walk off the bubble meanwhile.</summary>
    private IEnumerator LetAim(StCellCoord cell, EDirectionType facing)
    {
        yield return Settle(cell, kDown);
        using (Meanwhile(Forever(() => Do(() => Place(Me, cell)))))
        {
            yield return Ask("TRAINING:MSG_GLOVE_AIM", When(() => Me.Facing == facing).Opening(kJoyStick)
                .Marked(() => GameCon.SummonArrow(cell + facing.ToCellCoord())).By(new Deed.Lean(facing, 0.1f)));
        }
    }
}
