/*
 * Teaches a ride and the water gun that comes with it. Lesson lets the player mount and trap one
 * rival, then repeats a timed attempt to pop two more from the saddle. SetHippoState makes sure
 * the player is riding before an attempt, and CalmDown clears the board after one. Between
 * attempts, Again puts back the blocks, the player and the rivals saved or created by Lesson.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingHippo)]
internal sealed class TutoScript_Hippo_Main : SuperSkillTraining
{
    private const int Hippo = 1022011, WaterGun = 1022013;

    protected override LetterBoard Board => new("forest", """
        #bb.x.x.x.x.bb#
        b.............b
        .xx.x.#.#.x.#..
        x.x...........x
        ..#...xxx...#..
        x............xx
        ..#.x.#.#.x..x.
        b..............
        #bb.x.....x.bb#
        """);

    protected override string Lines => "HIPPO";
    protected override string Narrator => "Vop";
    protected override string Closing => "TRAINING:MSG_END_VOP";
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        // A cooldown of almost nothing lets the player fire, and the script remount, without a
        // long wait.
        GameCon.SkillCoolTime = 0.01f;
        // The rivals below use 1 - VopsTeam, which turns team 0 into 1 and team 1 into 0.
        TraineeAsVop(VopsTeam, (7, 3), Hippo);
        var first = Summon(kPemmo, 1 - VopsTeam, (7, 0));
        Player[] others = [Summon(kPemmo, 1 - VopsTeam, (1, 5), hidden: true), Summon(kPemmo, 1 - VopsTeam, (14, 2), hidden: true)];
        yield return Countdown();

        yield return Say(1);
        yield return Ask("TUTORIAL_1:MISSION_TITLE_51", Cast(Hippo));
        yield return Seconds(1);
        yield return Ask("TUTORIAL_1:MISSION_TITLE_52", Cast(WaterGun));
        // Waits until the water of the player's own gun has disappeared. Otherwise the player could ride into it.
        yield return InTurn(Caught(first), Seconds(0.6f));
        yield return Ask(PopRival, Pop(first));
        yield return InTurn(Say(2), Say(3));

        // Recorded after the first rival is popped, so a retry returns to the board as it stands
        // now and not to the one at the start of the lesson.
        var (start, blocks) = (Me.TargetCoord, GameCon.GetCurrentBreakableBlocks());
        // Riding has to be established first, because being thrown off is the losing condition of
        // the attempt.
        yield return SetHippoState();
        Array.ForEach(others, pemmo => GameCon.SetPlayerVisible(pemmo, true));
        yield return Repeat("TUTORIAL_1:MISSION_TITLE_53",
            win: Pop(others).Unmarked().Opening(kLaunchBubble, kSuperSkill)
                .By([.. Shoot(others[0], from: (4, 5), kLeft), .. Shoot(others[1], from: (11, 2), kRight)]),
            lose: ThrownOff().By(new Press(kLaunchBubble), new Rest(4)), seconds: 40, again: Again);
        yield return InTurn(CalmDown(), Say(4));

        IEnumerator Again()
        {
            // Old bubbles must be gone before the blocks return, or they could burst and break
            // them again. The rivals are restored last, once the player is riding.
            yield return CalmDown();
            GameCon.RestoreBreakableBlocks(blocks);
            Place(Me, start, kDown);
            yield return SetHippoState();
            Restore(others);
        }
    }

    /// <summary>
    /// Lines the player up, fires and then touches the trapped rival. For the first rival at (1, 5)
    /// that means standing at (4, 5) and leaning left, three cells away in the same row.
    /// </summary>
    private static Deed[] Shoot(Player pemmo, StCellCoord from, EDirectionType way) =>
        [new Go(from), new Lean(way), new Press(kSuperSkill), new Rest(1.2f), new Touch(pemmo)];

    /// <summary>
    /// Does nothing if the player is already riding.
    /// </summary>
    private IEnumerator SetHippoState()
    {
        // The player's own bubble may still trap them after the attempt, so this is repeated until the player is riding.
        while (Me.Riding is Simulation.Board.EmptyVehicle)
            yield return InTurn(Do(() => Restore(Me)), Until(() => Me.State is Player.PlayerNeutralState), Use(Me, Hippo), Seconds(1));
    }

    private IEnumerator CalmDown() => InTurn(Until(() => Me.State is Player.PlayerNeutralState), Seconds(1), Do(GameCon.RemoveAllBubbles));
}
