/*
 * Teaches a super skill that turns the player into a flying bomb. Lesson uses it to reach and free
 * a teammate, BurstBetweenTwo has the player stop between two rivals and release it, and
 * FlyThroughBubbles sends the player through a row of bubbles at a third. The scenes run in
 * sequence on one board, so each clears or hides its characters before the next needs the space.
 * Rival creates the opponents for the last two.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingPolymorphBomb)]
internal sealed class TutoScript_PolymorphBomb_Main : SuperSkillTraining
{
    private const int PolymorphBomb = 1005011, POLYMORPHYING_ID = 1005012, RELEASING_POLYMOPH_ID = 1005013, SummonDevil = 1010011;

    protected override LetterBoard Board => new("beach", """
        bb..x#.......bb
        b.#..#####..#.b
        ....#.x.x......
        x...........x.x
        ....#.....#....
        x.x.........x.x
        ....#.x...#....
        b.#.........#.b
        bb..x.....x..bb
        """);

    protected override string Lines => "TRANSFORMBOMB";

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (1, 5), PolymorphBomb);
        KeepTrapped(Me);
        Lasting(Me, POLYMORPHYING_ID);
        yield return Countdown();
        yield return Seconds(1);

        yield return Say(1, 2);
        var friend = Summon(kPemmo, team: 0, (8, 0), PolymorphBomb);
        KeepTrapped(friend);
        yield return Seconds(1);
        // The teammate has only just been summoned, so the script waits for the neutral state
        // before ordering a bubble.
        yield return Until(() => friend.State is Player.PlayerNeutralState);
        yield return InTurn(PutBubble(friend), Caught(friend), Seconds(1));
        yield return Ask("TUTORIAL_1:MISSION_TITLE_22", Cast(PolymorphBomb));
        yield return Ask(FreeFriend, Free(friend));
        yield return Seconds(1);
        yield return Say(3);
        GameCon.SetPlayerVisible(friend, false);
        yield return Seconds(0.5f);
        yield return BurstBetweenTwo();
        yield return FlyThroughBubbles();
        yield return InTurn(Seconds(1), Say(10, 11), Seconds(1));
    }

    private IEnumerator BurstBetweenTwo()
    {
        // The goal (9, 5) lies midway between these two, two cells from either.
        Player[] rivals = [Rival((7, 5)), Rival((11, 5))];
        yield return InTurn(Seconds(1), Say(7), Seconds(0.5f));
        // A player who flies into a rival bursts too early and must try again.
        yield return Repeat(GoThere, win: Reach((9, 5)).By(new Go((9, 1)), new Go((9, 5))),
            lose: When(() => !Me.IsTransformBomb).By(new Go((7, 5)), new Rest(2)), meanwhile: () => [Encourage()], again: () => FlyAgain(rivals));
        yield return Ask(null, Cast(RELEASING_POLYMOPH_ID));
        yield return InTurn(Seconds(1), Say(8), Seconds(0.5f));
        // Clears both rivals away before the next scene summons its own.
        Array.ForEach(rivals, GameCon.KillPlayer);
    }

    /// <summary>
    /// Transforms the player on their behalf and waits until it has taken effect. Without that wait
    /// the losing condition, not being transformed, would already hold when the new attempt starts.
    /// </summary>
    private IEnumerator FlyAgain(Player[] rivals)
    {
        yield return Seconds(1.5f);
        Restore(rivals);
        Place(Me, (9, 1));
        yield return InTurn(Use(Me, PolymorphBomb), Until(() => Me.IsTransformBomb));
    }

    private IEnumerator FlyThroughBubbles()
    {
        // Keeps the two bubbles laid below standing while the player listens and then flies
        // through them.
        HoldBursts();
        var vop = Rival((6, 8));
        Levels(vop, bubbles: 5);
        yield return Seconds(0.5f);
        // Leaves bubbles at (9, 8) and (8, 8) and the rival at (6, 8). Coming from (10, 8) and
        // leaning left, the player crosses both bubbles before reaching her.
        yield return InTurn(Bomb(vop, (9, 8)), Bomb(vop, (8, 8)), Walk(vop, (6, 8), kDown));
        yield return Ask(null, Cast(PolymorphBomb));
        yield return InTurn(Seconds(1), Say(9), Seconds(0.5f));
        yield return Ask(null, Pop(vop).By(new Go((10, 8)), new Lean(kLeft, 4)));
    }

    private Player Rival(StCellCoord cell)
    {
        var vop = Summon(kVop, team: 1, cell, SummonDevil);
        KeepTrapped(vop);
        return vop;
    }
}
