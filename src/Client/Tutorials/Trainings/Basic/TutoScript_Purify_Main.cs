/*
 * Teaches a skill that removes harmful effects such as stun and fog. Lesson first lets the player
 * cure a stun and step away from a bubble, then cure several effects at once, and finally hands
 * over to ClearMission. There the same three rivals keep up their tricks in background loops until
 * the player has broken both target tiles. The rivals and their lasting effects have to be set up
 * before any of these steps.
 */
using System.Collections;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingPurify)]
internal sealed class TutoScript_Purify_Main : BasicTraining
{
    /// <summary>
    /// Imp is the id that the rival uses, while ImpEffect is the separate id whose duration is
    /// prolonged.
    /// </summary>
    private const int Purify = 2013011, Imp = 1010011, ImpEffect = 1010012;

    /// <summary>
    /// These are the x cells at the left and right edge of the board. PointAt marks them, and
    /// breaking both ends the mission.
    /// </summary>
    private static readonly StCellCoord[] Targets = [(0, 5), (14, 5)];

    private Player _stamper = null!, _impKeeper = null!, _fogMaker = null!;

    protected override LessonSetup Setup => new() { Rules = static rules => KeepSteady(rules.BubbleDurationInMs) };

    protected override LetterBoard Board => new("sea", """
        bb..#.....#..bb
        b.............b
        #...#.....#...#
        x.............x
        #.............#
        ...#.......#...
        ...............
        b.#.........#.b
        bb...........bb
        """);

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (7, 1), basic1: Purify);
        _stamper = Summon(kVop, team: 1, (7, 8), super: Shockwave, facing: kDown);
        _impKeeper = Summon(kVop, team: 1, (4, 2), super: Imp);
        _fogMaker = Summon(kVop, team: 1, (10, 2), super: Fog);
        _stamper.CanThrow = true;
        Lasting(_stamper);
        Lasting(_impKeeper, ImpEffect);
        Lasting(_fogMaker);
        // The hold keeps the thrown bubble from bursting until the player is cured and has left
        // its column.
        using (HoldBursts())
        {
            yield return Countdown();
            yield return Speak("TRAINING:MSG_PURIFY_SCRIPT_1");
            yield return InTurn(Stamp(), Volley(_stamper, 1), Seconds(0.8f));
            // One objective covers both steps, which is why the tasks inside pass null as their
            // title.
            using (Objective("TUTORIAL_1:MISSION_TITLE_39"))
            {
                using (Open(kJoyStick))
                    yield return InTurn(Ask(null, Cast(Purify)), Seconds(1), Ask(null, When(() => Me.TargetCoord.X != 7).By(new Deed.Go((8, 1)))));
                yield return Walk(Me, Me.TargetCoord);
            }
        }
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_PURIFY_SCRIPT_2");

        // Moves the player back to the line. The shockwave spreads like a fan and would miss a player beside it.
        yield return InTurn(Until(() => !GameCon.CheckAnyBubbleExist()), Seconds(1), Later(() => PutBack(Me, Me.TargetCoord)), GameCon.Travel(Me, (7, 1)));
        // Waiting for the stun makes sure that the wave has hit before the other two effects are
        // added, so the next cure has all of them to remove.
        yield return InTurn(Use(_stamper, Shockwave), Until(() => Me.HasStun), Use(_impKeeper, Imp), Seconds(0.5f), Use(_fogMaker, Fog), Seconds(1));
        using (Objective("TUTORIAL_1:MISSION_TITLE_40"))
            yield return InTurn(Ask(null, Cast(Purify)), Seconds(1));
        yield return Speak("TRAINING:MSG_PURIFY_SCRIPT_3");
        yield return ClearMission();
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_PURIFY_SCRIPT_4");
    }

    private static Deed[] Burst(StCellCoord beside) => [new Deed.Go(beside), new Deed.Press(kLaunchBubble), new Deed.Dodge(), new Deed.Rest(3)];

    private IEnumerator Stamp() => InTurn(Use(_stamper, Shockwave), Seconds(1));

    /// <summary>
    /// Covers the columns 6, 7 and 8 around the stamper on x = 7.
    /// </summary>
    private bool IsInTheMiddle() => Me.TargetCoord.X is >= 6 and <= 8;

    /// <summary>
    /// A cell counts as broken when it holds no tile object.
    /// </summary>
    private bool IsBroken(StCellCoord target) => GameCon.GetTileObject(target) == null;

    private IEnumerator PointAt(StCellCoord target)
    {
        using var arrow = GameCon.SummonArrow(target);
        yield return Until(() => IsBroken(target));
    }

    private IEnumerator ClearMission()
    {
        // The wave comes once per visit to the middle, since its loop waits for the player to
        // leave. The imp waits for a cure before it is used again, and the fog follows each imp by
        // a second.
        using var tricks = Meanwhile(
        [
            Forever(() => InTurn(Until(IsInTheMiddle), Stamp(), Until(() => !IsInTheMiddle()))),
            Forever(() => InTurn(Seconds(3), Use(_impKeeper, Imp), WaitFor(Casts(Me, Purify)))),
            Forever(() => InTurn(WaitFor(Casts(_impKeeper, Imp)), Seconds(1), Use(_fogMaker, Fog))),
            KeepReviving(static () => (7, 1)),
            .. Targets.Select(PointAt),
        ]);
        LeaveUp("TUTORIAL_1:MISSION_TITLE_41");
        // The solution lays its bubbles on (1, 5) and (13, 5), each right beside a target, and
        // presses the skill key when there is an effect to remove.
        yield return Ask(null, When(() => Targets.All(IsBroken)).Opening(kJoyStick, kLaunchBubble, kSkill1)
            .By(new Deed.Wary(Me.HasPurifiableAbnormality, new Deed.Press(kSkill1), [.. Burst((1, 5)), .. Burst((13, 5))])));
    }
}
