/*
 * Teaches carrying a flag home, stopping a rival who has it, and fetching one from behind her.
 * Fetch and CarryHome are the two halves of a round: the first waits until the player holds the
 * flag, the second until they no longer do, and then sets the score. Between the rounds the rival
 * takes the flag herself and is stopped with the beam. Explanations are shown while the player is
 * at rest or the clock is paused.
 */
using System.Collections;
using System.Numerics;
using Kiv.Tables.Match;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingDumplingFlag)]
internal sealed class TutoScript_DumplingFlag_Main : BasicTraining
{
    private static readonly StCellCoord Home = (1, 4), Middle = (7, 4), Gate = (11, 4), VopStart = (12, 4), FarEnd = (14, 4);

    // The only way to the acorn on the right leads through the cell of the trapped rival.
    protected override LetterBoard Board => new("forest", """
        bb..x..#..x#.bb
        b.#........#..b
        ....x...x..#.Q.
        .....#...#.#...
        .P.............
        .....#...#.#...
        ....x...x..#.x.
        b.#........#..b
        bb..x..#..x#.bb
        """);

    protected override LessonSetup Setup => new()
    {
        TargetMode = GameMode.GM_21_TEAM_MOVE_DUMPLING, ScoringMatchType = ScoringMatchType.SMT_TEAM_MOVE_DUMPLING,
        Rules = static rules => KeepSteady(rules.ReviveSupermanExpireInMs),
    };

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (3, 4), super: WaterBeam);
        var vop = Summon(kVop, team: 1, VopStart);
        KeepTrapped(vop);
        GameCon.SetGameTypeForUI(EGameModeType.kCaptureTheFlag);
        yield return Countdown();

        yield return Speak(Line(1), Line(2));
        GameCon.RegenFlag(Middle);
        yield return InTurn(Fetch(Middle), ComeToRest());
        yield return Show(Me.TargetCoord.Center + Vector2.UnitY, 3, EHelpBoxPosition.kTop);
        yield return ShowFullHands();
        yield return CarryHome(score: 1);
        yield return UICon.Explain(UICon.FocusToUI("FLAG_SCORE_LEFT", Line(5), new() { BoxPosition = EHelpBoxPosition.kBottom }));
        yield return Speak(Line(6));

        GameCon.RegenFlag(Middle);
        // The rival must hold the flag before she walks on to Gate, so her pickup is awaited and
        // not assumed from her position.
        yield return InTurn(Seconds(1), Walk(vop, Middle), Until(() => vop.HasFlag), Walk(vop, Gate));
        Turn(Me, kRight);
        // The task is complete when the rival is trapped, not when the skill is cast. She stands
        // at Gate, in the same row as Home, so the player is turned right to face her.
        yield return InTurn(Ask("TUTORIAL_1:MISSION_TITLE_44", Cast(WaterBeam) with { Watch = _ => () => IsTrapped(vop) }), Caught(vop));
        GameCon.RegenFlag(FarEnd);
        // The rival's position is read here, before the one-second wait. That works because she is
        // already caught and stays where she is.
        yield return InTurn(Seconds(1), FocusUntilTouch(vop.Position, 7, EHelpBoxPosition.kTop));
        // The texts aren't played in the order of their numbers: 10 comes between 7 and 8.
        yield return InTurn(Seconds(1), FocusUntilTouch(FarEnd.Center, 10, EHelpBoxPosition.kLeftTop), Seconds(1));
        // One opening spans both tasks, so the stick stays usable between the pop and the walk to
        // the flag.
        using (Open(kJoyStick))
            yield return InTurn(Ask(PopTask, Pop(vop)), Fetch(FarEnd));
        yield return Revive(vop, VopStart);
        yield return Show(VopStart.Center + Vector2.UnitY / 2, 8, EHelpBoxPosition.kLeftTop);
        yield return CarryHome(score: 2);
        yield return Speak(Line(9));
    }

    private static string Line(int index) => $"TRAINING:MSG_DUMPLING_FLAG_{index}";

    private IEnumerator Fetch(StCellCoord cell) =>
        Ask("TUTORIAL_1:MISSION_TITLE_42", When(() => Me.HasFlag).Opening(kJoyStick).By(new Deed.Go(cell)));

    /// <summary>
    /// Later reads the target cell when the step's turn comes. Without it, CarryHome would take the
    /// cell where the player stood before setting off and walk them back there.
    /// </summary>
    private IEnumerator ComeToRest() => InTurn(Later(() => Walk(Me, Me.TargetCoord)), Seconds(1));

    /// <summary>
    /// Call this only while the player holds the flag, since the goal is simply that they have
    /// none. The score is the new total, 1 and then 2, not an increase.
    /// </summary>
    private IEnumerator CarryHome(int score) => InTurn(
        Ask("TUTORIAL_1:MISSION_TITLE_43", When(() => !Me.HasFlag).Opening(kJoyStick).By(new Deed.Go(Home))),
        Do(() => GameCon.SetScore(score, 0)), ComeToRest());

    /// <summary>
    /// The highlight is created as soon as this is called, so yield it directly or call it from an
    /// iterator, as FocusUntilTouch does.
    /// </summary>
    private IEnumerator Show(Vector2 place, int line, EHelpBoxPosition box) =>
        UICon.Explain(UICon.FocusToGameView(GameCon.SpriteView, place, Line(line), new() { BoxPosition = box, TouchMsgDelay = 1 }));

    private IEnumerator FocusUntilTouch(Vector2 place, int line, EHelpBoxPosition box)
    {
        using var frozen = Host.Clock.Pause();
        yield return Show(place, line, box);
    }

    /// <summary>Highlights all buttons to explain them. They have no effect meanwhile.</summary>
    private IEnumerator ShowFullHands()
    {
        GameCon.SetProhibitionMark(kSuperSkill, true);
        // The buttons are opened below just to be shown, so placing bubbles is switched off first
        // and allowed again once the explanation has closed.
        Me.DisablePutBubbleProgrammatically = true;
        using (Open(kLaunchBubble, kSkill1, kSkill2))
        using (UICon.AddFocusOnlyToUI("PAD_ALL", EFocusingShape.kCircle))
            yield return UICon.Explain(UICon.FocusToUI("PAD_BUBBLE", Line(4),
                new() { Shape = EFocusingShape.kCircle, BoxPosition = EHelpBoxPosition.kLeftTop }));
        Me.DisablePutBubbleProgrammatically = false;
        GameCon.SetProhibitionMark(kSuperSkill, false);
    }
}
