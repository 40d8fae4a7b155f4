/*
 * Teaches the player to leave a decoy, hide, and let the rival walk into it. The first round shows
 * the trick with a rival who is led to the decoy, and the second has the player place one on the
 * route of a patrolling rival, who is then caught and popped. LeaveDecoy handles the cast and the
 * hiding, WalkIntoDecoy the rival's approach.
 */
using System.Collections;
using Kiv.Simulation.Players;
using Kiv.Tables.Match;
using R3;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingDummyBomb)]
internal sealed class TutoScript_DummyBomb_Main : SuperSkillTraining
{
    private const int Decoy = 1021011, Vanish = 1021012, Toad = 1016011;

    protected override LetterBoard Board => new("forest", """
        xx.bb.#.#.bb.xx
        x.............x
        ...............
        .#...........#.
        ....x..........
        .#...........#.
        ...............
        x.............x
        xx.bb.#.#.bb.xx
        """);

    protected override string Lines => "DUMMYBOMB";
    protected override string Narrator => "Vop";
    protected override string Closing => "TRAINING:MSG_END_VOP";
    protected override LessonSetup Setup => new() { GameType = EGameModeType.kClover, Rules = EvenProtection };
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        TraineeAsVop(VopsTeam, (3, 4), Decoy);
        var pemmo = Summon(kPemmo, 1 - VopsTeam, (10, 4), Toad);
        // The player stays vanished until Reappear removes the effect, however long the hiding
        // takes.
        Lasting(Me, Vanish);
        HoldBursts();
        yield return Countdown();

        yield return InTurn(Say(1), Use(pemmo, Toad), Seconds(1));
        yield return LeaveDecoy(at: (3, 4), hideout: (5, 2));
        yield return WalkIntoDecoy(pemmo, (3, 4));
        yield return InTurn(Seconds(0.7f), Walk(pemmo, (3, 4)), Do(Reappear), Seconds(1), Say(2, 3));

        StCellCoord[] round = [(5, 6), (6, 4), (4, 3), (3, 4)];
        // Each cycle builds a new walk around the four cells. The patrol ends with this block, so
        // it can't compete with the walk into the decoy that follows.
        using (Meanwhile(Forever(() => round.Select(cell => InTurn(GameCon.Travel(pemmo, cell), Seconds(0.5f))).GetEnumerator())))
        {
            yield return Ask("TUTORIAL_1:MISSION_TITLE_47", Reach((10, 4)));
            yield return LeaveDecoy(at: (10, 4), hideout: (8, 2));
        }
        yield return InTurn(GameCon.Travel(pemmo, (6, 5)), WalkIntoDecoy(pemmo, (10, 4)), Do(Reappear), Caught(pemmo), Seconds(1));
        yield return Ask(PopRival, Pop(pemmo));
        yield return Say(4);
    }

    /// <summary>
    /// Asks the player to place a decoy and then hide. If the player touches the decoy, it bursts and the exercise is repeated.
    /// </summary>
    private IEnumerator LeaveDecoy(StCellCoord at, StCellCoord hideout)
    {
        // Recorded before the cast, so that a retry can bring back blocks that were broken during
        // the attempt.
        var blocks = GameCon.GetCurrentBreakableBlocks();
        yield return Ask("TUTORIAL_1:MISSION_TITLE_46", Cast(Decoy));
        // The decoy must exist before the exercise starts, because a missing decoy at this cell
        // counts as a loss.
        yield return KeepDecoy(at);
        yield return Repeat("TRAINING:MSG_MAGNET_SCRIPT_2", win: Reach(hideout, orTrapped: false),
            lose: When(() => !IsFree(Me) || GameCon.GetSkillObject(at) == null).By(new Go(at.Offset(0, -1)), new Lean(kUp, 0.3f), new Rest(2)), again: Again);

        IEnumerator Again()
        {
            yield return Seconds(1.5f);
            Restore(Me);
            yield return Seconds(1);
            // The player must stand on the old cell before using the skill again, as KeepDecoy
            // waits for a decoy at exactly that cell.
            Place(Me, at);
            GameCon.RestoreBreakableBlocks(blocks);
            yield return InTurn(Use(Me, Decoy), KeepDecoy(at));
        }
    }

    private IEnumerator KeepDecoy(StCellCoord cell)
    {
        yield return Until(() => GameCon.GetSkillObject(cell) != null);
        var decoy = GameCon.GetSkillObject(cell)!;
        decoy.LeftTime = float.MaxValue;
        yield return null;
        GameCon.SpriteView.HoldCharacterBombBubbleEffect(decoy.UID);
    }

    private IEnumerator WalkIntoDecoy(Player pemmo, StCellCoord cell)
    {
        // The walk is cancelled as soon as the decoy is gone, so the rival may stop short of the
        // cell.
        using (Meanwhile(Walk(pemmo, cell)))
            yield return Until(() => GameCon.GetSkillObject(cell) == null);
    }

    private void Reappear() => Me.RemoveAllAbnormalityFromSkill(Vanish);
}
