/*
 * Teaches kicking bubbles with the shoes, first to get out of a dead end and then as an attack.
 * Lesson has the rival shut the player in with a bubble that she must kick away, then has her lay
 * one of her own and kick it along a row at him. Bursting is held for the whole lesson, and
 * LetBurst releases it at chosen moments, so slow players lose nothing.
 */
using System.Collections;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingShoes)]
internal sealed class TutoScript_Shoes_Main : BasicTraining
{
    private static readonly StCellCoord FirstBubble = (10, 2), OwnBubble = (7, 5);

    protected override LetterBoard Board => new("beach", """
        bb..x..#.#.#.bb
        b.....x.......b
        ............x..
        ...............
        .#..#.......#..
        ...............
        ..x...#..#.#.x.
        b...x....#.#..b
        bb.....x.#.#.bb
        """);

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (10, 3));
        var enemy = Summon(kVop, team: 1, (8, 3));
        Levels(enemy, speed: 7, power: 2);
        KeepTrapped(enemy);
        using var held = HoldBursts();
        GameCon.SummonItem(Shoes, (10, 0));
        yield return Countdown();

        yield return Speak("TRAINING:MSG_SHOES_SCRIPT_1", "TRAINING:MSG_SHOES_SCRIPT_2");
        yield return Ask("TUTORIAL_1:MISSION_TITLE_29", Take(Shoes, (10, 0)));
        // The shoes lie at the end of an alley with walls on x = 9 and 11. The bubble on (10, 2)
        // closes it, so the player on (10, 0) has to kick it upwards to get out.
        yield return InTurn(Walk(enemy, (10, 3)), Bomb(enemy, FirstBubble), Walk(enemy, (10, 5)));
        var kick = When(() => GameCon.GetBubble(FirstBubble) == null).Opening(kJoyStick)
            .Marked(() => GameCon.SummonArrow(FirstBubble, isTargetCharacter: true)).By(new Deed.Lean(kUp, 1));
        using (Open(kJoyStick))
            yield return Together(Walk(enemy, (1, 5)), InTurn(Ask("TUTORIAL_1:MISSION_TITLE_25", kick), LeadTo((9, 3))));
        yield return InTurn(LetBurst(Until(() => !GameCon.CheckAnyBubbleExist())), Seconds(1));
        yield return Speak("TRAINING:MSG_SHOES_SCRIPT_3");

        // The rival's bubble on (1, 5) blocks row 5, so the one kicked from (7, 5) comes to rest
        // on (2, 5), next to the rival on (2, 6).
        yield return InTurn(PutBubble(enemy), Walk(enemy, (2, 5), (2, 6)));
        // Without kicking, the player can't push her bubble away by accident before she is on the
        // right side of it. It is switched on again just before the task that needs it.
        Me.CanKick = false;
        using (Meanwhile(Forever(() => Do(KeepRight))))
            yield return InTurn(LeadToPut(OwnBubble), LeadTo((9, 5)));
        Me.CanKick = true;
        yield return AskForKick("TUTORIAL_1:MISSION_TITLE_26", OwnBubble, kLeft, Me);
        using (Open(kJoyStick))
            yield return InTurn(Seconds(0.5f), Until(IsAllAtRest), LetBurst(Caught(enemy)), Do(() => LeaveUp(PopTask)), Ask(null, Pop(enemy)));
        yield return Seconds(1.5f);
        yield return Speak("TRAINING:MSG_SHOES_SCRIPT_4");
    }

    /// <summary>Whether all bubbles have stopped moving. A bubble whose time is over would burst before it reaches the rival.</summary>
    private bool IsAllAtRest() => !Core.GetAllBubbles().Exists(bubble => bubble.CheckKicked(Core));

    /// <summary>
    /// Runs over and over while the player walks to (9, 5). An x of 6.8 is set back to 7, so she
    /// can't end up left of the bubble that she is to kick left.
    /// </summary>
    private void KeepRight()
    {
        if (Me.Position.X < OwnBubble.X)
            Me.Position = Me.Position with { X = OwnBubble.X };
    }
}
