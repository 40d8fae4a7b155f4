/*
 * Teaches the magnet by having the player pull a trapped friend free and then drag the friend's
 * bubble to a pipe. The opening scene sets this up: the friend leaves a remote bubble, and the
 * rival traps them with a beam. Once the bubble lies at Inlet and the player has moved away, the
 * friend uses the skill again and the rival is caught at Outlet, ready to be popped.
 */
using System.Collections;
using Kiv.Client.Figures;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingMagnet)]
internal sealed class TutoScript_magnet_InGame : BasicTraining
{
    private const int Magnet = 2010011;

    private static readonly StCellCoord Inlet = (1, 1), Outlet = (13, 5);

    protected override LetterBoard Board => new("forest", """
        bb..#..b...#.bb
        b.#...........b
        .#.............
        ....#..#...#..(
        .#....#.....#.#
        ....#..#...#..b
        #...........#.b
        )..........#..b
        ##..b.#.....bbb
        """);

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (8, 1), basic1: Magnet);
        var friend = Summon(kPemmo, team: 0, (9, 7), basic1: RemoteBubble);
        var vop = Summon(kVop, team: 1, (13, 6), super: WaterBeam);
        KeepTrapped(friend, vop);
        yield return Countdown();

        // The friend stops in row 6 because the rival stands at (13, 6) and fires to the left
        // along that row.
        yield return InTurn(Use(friend, RemoteBubble), Walk(friend, (10, 7), (10, 6)));
        Turn(vop, kLeft);
        yield return InTurn(Use(vop, WaterBeam), Caught(friend), Seconds(0.5f));
        Act(Me, JOVMeshCharacter.EState.kSurprised);
        yield return Walk(vop, Outlet);
        Act(vop, JOVMeshCharacter.EState.kLevelUp);
        yield return Seconds(1);
        yield return Speak(Line(1));
        // From (10, 1) facing up, column 10 is clear as far as the friend at (10, 6).
        yield return Ask(Line(2), Reach((10, 1), kUp));
        // Casting alone doesn't complete this task. Watch replaces the test, so the goal is
        // reached when the friend is free.
        yield return Ask(Line(3), Cast(Magnet).Unmarked() with { Watch = _ => () => IsFree(friend) });
        yield return Seconds(1);
        yield return Speak(Line(4), Line(5));

        // Each stop lies in line with the one before, starting from the friend's cast at (9, 7):
        // down column 9 to (9, 2), left along row 2 to (4, 2) and (1, 2), then down to Inlet.
        yield return Ask(Line(6), When(() => GameCon.GetBubble(Inlet) != null).Opening(kJoyStick, kSkill1).Marked(() => GameCon.SummonSpot(Inlet))
            .By([.. Pull((9, 2), kUp), .. Pull((4, 2), kRight), .. Pull((1, 2), kRight), .. Pull(Inlet, kUp)]));
        // These are Inlet and its two open neighbours. The player must leave them before the
        // friend's next cast.
        StCellCoord[] wet = [Inlet, (2, 1), (1, 2)];
        yield return Ask(Line(7), When(() => !wet.Contains(Me.TargetCoord)).Opening(kJoyStick).By(new Deed.Go((3, 2))));

        // The magnet may have pulled the rival away from the pipe, so she walks back to it.
        yield return Together(Seconds(1), GameCon.Travel(vop, Outlet));
        yield return InTurn(Use(friend, RemoteBubble), Caught(vop), Seconds(1));
        yield return Speak(Line(8));
        yield return Ask(Line(9), Pop(vop).Opening(kSkill1));
        yield return Seconds(1);
        yield return Speak(Line(10));
    }

    private static string Line(int index) => $"TRAINING:MSG_MAGNET_SCRIPT_{index}";

    private static Deed[] Pull(StCellCoord to, EDirectionType facing) => [new Deed.Go(to), new Deed.Lean(facing), new Deed.Press(kSkill1), new Deed.Rest(1.2f)];
}
