/*
 * Teaches Ginseng through a race to a trapped friend and then a fight with the same rival. Both
 * parts use Repeat, which runs the rival beside the task and, after a loss, rebuilds the scene
 * through its again routine. The player has to cast Ginseng before each attempt, so TakeGinseng
 * stands before each Repeat and also inside each again routine. The rival follows a fixed route in
 * the race and is driven by an AI in the fight.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingGinseng)]
internal sealed class TutoScript_Ginseng_Main : BasicTraining
{
    private const int Ginseng = 2012011, AI_TYPE = 1, AI_LEVEL = 900, AI_TIME = 900;

    private static readonly StCellCoord MyStart = (1, 5), VopStart = (12, 5), AllyCell = (7, 1), FightStart = (12, 6);

    // The rival has a longer way than the player. Otherwise nobody could be faster than she is.
    protected override LetterBoard Board => new("sea", """
        b.............b
        .#..#######.#..
        ....x.....#....
        ..........#....
        .#........#.#..
        ....#...#.####.
        .#........#..x.
        ..........#x...
        ..x.b....b#..xb
        """);

    protected override LessonSetup Setup => new()
    {
        Rules = static rules =>
        {
            // Sets the duration to one second for each entry, so the bubbles burst quickly in both
            // parts.
            Array.Fill(rules.BubbleDurationInMs, 1000);
            KeepSteady(rules.ReviveSupermanExpireInMs);
        },
    };

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Lasting(Trainee(kPemmo, MyStart, basic1: Ginseng));
        var ally = Summon(kPemmo, team: 0, AllyCell);
        var vop = Summon(kVop, team: 1, VopStart, super: Cloudburst);
        vop.InitializeStats(new(vop.CharacterType, 0, 5, 2, 5, 2, 7));
        // With no bubbles of her own, the rival can't trap the player by laying them.
        Levels(vop, speed: 4, power: 2, bubbles: 0);
        KeepTrapped(ally, vop);
        yield return Countdown();

        yield return InTurn(Use(vop, Cloudburst), Seconds(1), Drop(vop, static () => AllyCell), Caught(ally), Seconds(1));
        yield return Speak("TRAINING:MSG_GINSENG_SCRIPT_1", "TRAINING:MSG_GINSENG_SCRIPT_2");
        yield return TakeGinseng();
        // If the friend is freed and popped at the same moment, the player wins. After a loss the
        // old effect is removed first and the cast comes last, so the next race starts with a
        // fresh Ginseng and all three players in place.
        yield return Repeat("TUTORIAL_1:MISSION_TITLE_21", win: Free(ally).Unmarked(), lose: When(() => IsPopped(ally)).By(new Deed.Rest(1)), winsTie: true,
            meanwhile: () => [GameCon.Travel(vop, AllyCell)],
            again: () => InTurn(WearOff(), PutBack(Me, MyStart), PutBack(vop, VopStart), PutBack(ally, AllyCell), Enclose(ally), TakeGinseng()));
        yield return WearOff();
        Place(Me, AllyCell, kDown);
        yield return Dismiss(ally);
        yield return Speak("TRAINING:MSG_GINSENG_SCRIPT_3");

        Place(vop, FightStart, kDown);
        Levels(Me, bubbles: 3);
        // Comes before the AI is created, so the rival stands still while the player casts.
        yield return TakeGinseng();
        Levels(vop, speed: 6);
        GameCon.CreateAIView(vop, AI_TYPE, AI_TIME, AI_LEVEL);
        LeaveUp(TrapTask);
        // After a loss the rival is stopped first, and the next attempt sets her moving again
        // because RunAndRest begins by activating the AI. The task text is put up again at the
        // end, since TakeGinseng shows a text of its own.
        using (Meanwhile(Caught(vop)))
            yield return Repeat("", win: Pop(vop).Unmarked().Opening(kLaunchBubble), lose: Soaked, meanwhile: () => [RunAndRest(vop)],
                again: () => InTurn(Do(() => CallOff(vop)), Seconds(1), PutBack(Me, AllyCell), TakeGinseng(), Do(() => LeaveUp(TrapTask))));
        GameCon.HideObjective();
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_GINSENG_SCRIPT_4");
    }

    /// <summary>
    /// Lets the rival catch her breath every few seconds. She only dodges, so without these rests it takes minutes to trap her.
    /// </summary>
    private IEnumerator RunAndRest(Player vop) => Forever(() => InTurn(
        Do(() => GameCon.TryActivateAIView(vop, true)), Seconds(3), Do(() => GameCon.TryActivateAIView(vop, false)), Seconds(3)));

    /// <summary>Stops the rival, because she must not attack while the player can't move yet.</summary>
    private void CallOff(Player vop)
    {
        GameCon.TryActivateAIView(vop, false);
        // A trapped rival stays where she is, so the player keeps that progress after a loss.
        if (IsFree(vop))
            Place(vop, FightStart, kDown);
    }

    /// <summary>
    /// Builds a new routine at each call, since a finished one can't be run again.
    /// </summary>
    private IEnumerator TakeGinseng() => Ask("TUTORIAL_1:MISSION_TITLE_35", Cast(Ginseng));

    /// <summary>
    /// The effect is made to last for this player, so it ends only when it is removed here.
    /// </summary>
    private IEnumerator WearOff() => InTurn(Seconds(1), Do(() => Me.RemoveAllAbnormalityFromSkill(Ginseng)));
}
