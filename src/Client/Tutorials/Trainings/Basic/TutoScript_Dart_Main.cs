/*
 * Teaches the dart in three scenes: bursting a bubble beside an enemy, bursting a ring of bubbles
 * around the player, and kicking a bubble between two enemies before hitting it. Lesson plays the
 * first scene itself and then calls Approach, BreakOut and KickAndThrow, each of which relies on
 * where the previous one left the player. Bursts are held for the whole lesson, so the bubbles
 * wait for the player's dart.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingDart)]
internal sealed class TutoScript_Dart_Main : BasicTraining
{
    private const int Dart = 2001011;

    private static readonly StCellCoord Stand = (5, 4), VopCell = (7, 4);

    /// <summary>The cell on which the kicked bubble stops.</summary>
    private static readonly StCellCoord Landing = (14, 4);

    /// <summary>
    /// Offsets of the eight neighbours, listed as a loop so that each cell touches the next. The
    /// enemy can lay the bubbles in one walk around the player.
    /// </summary>
    private static readonly StCellCoord[] Ring = [(1, 0), (1, 1), (0, 1), (-1, 1), (-1, 0), (-1, -1), (0, -1), (1, -1)];

    protected override string Closing => Line(14);

    protected override LetterBoard Board => new("forest", """
        bb..#..x..#..bb
        b.x.........x.b
        ..........#....
        .#..........#..
        ...............
        .#..........#..
        ..........#....
        b.x.........x.b
        bb..#..x..#..bb
        """);

    protected override IEnumerator Lesson()
    {
        Levels(Trainee(kPemmo, (1, 4), basic1: Dart), speed: 5);
        var vop = SummonStrong(VopCell, kLeft);
        using var held = HoldBursts();
        yield return Countdown();

        yield return InTurn(Speak(Line(1)), Speak(Line(2)));
        GameCon.CreateBubble(vop, (6, 4));
        yield return InTurn(Throw(3), Caught(vop), Seconds(1));
        yield return Approach();
        yield return BreakOut(vop);
        yield return KickAndThrow();
    }

    private static string Line(int index) => $"TRAINING:MSG_DART_SCRIPT_{index}";

    private Player SummonStrong(StCellCoord cell, EDirectionType facing)
    {
        var vop = Summon(kVop, team: 1, cell, basic1: Pin, facing: facing);
        // Eight bubbles are just enough for Ring, whose bubbles all lie on the board at the same
        // time. A power of 3 covers the two cells between Landing and each of the last two
        // enemies.
        Levels(vop, speed: 8, power: 3, bubbles: 8);
        KeepTrapped(vop);
        return vop;
    }

    /// <summary>
    /// The turn is wrapped in Do, so it happens when the sequence reaches it and not when the
    /// routine is created.
    /// </summary>
    private IEnumerator Throw(int task) => InTurn(Do(() => Turn(Me, kRight)), Ask(Line(task), Cast(Dart)));

    /// <summary>
    /// Asks the player to walk to the marked cell. If the player leaves the path near its end, they walk the rest automatically.
    /// </summary>
    private IEnumerator Approach()
    {
        yield return Speak(Line(4));
        // The task also ends when the player strays near the goal: (4, 3) ends it, while (3, 3)
        // and (4, 4) don't. Travel and Walk then cover the rest, so the next scene starts at
        // Stand, facing right.
        var path = When(() => Me.TargetCoord == Stand || Me.TargetCoord.X >= Stand.X - 1 && Me.TargetCoord.Y != Stand.Y)
            .Opening(kJoyStick).By(new Deed.Go(Stand));
        using (Objective(Line(5)))
        using (GameCon.SummonArrow(Stand))
        using (ShowWay(Stand))
            yield return InTurn(Ask(null, path), GameCon.Travel(Me, Stand), Walk(Me, Stand, kRight));
    }

    private IEnumerator BreakOut(Player vop)
    {
        // Waits until Pin has really freed the enemy, who can't lay bubbles before that.
        yield return InTurn(Use(vop, Pin), Until(() => vop.State is Player.PlayerNeutralState));
        foreach (var offset in Ring)
            yield return Bomb(vop, Stand + offset);
        yield return InTurn(Walk(vop, VopCell - (0, 1)), Walk(vop, VopCell, kLeft));
        yield return Speak(Line(6));

        // The player stands in the middle of the bubbles, so a barrier must protect them from the water.
        var barrier = Meanwhile(Forever(() => Do(() => Me.ApplySpawnBarrier(Core.CurrentTimestamp + 200))));
        yield return Throw(7);
        // The barrier is renewed until one second after the enemy is trapped, which lets the water
        // pass first.
        using (Objective(Line(8)))
        using (Meanwhile(InTurn(Until(() => IsTrapped(vop)), Seconds(1), Do(barrier.Dispose))))
            yield return InTurn(Caught(vop), Ask(null, Pop(vop)));
        // Needed if the enemy is popped within that second. The routine above is then disposed
        // before it can end the barrier.
        barrier.Dispose();
        yield return Walk(Me, VopCell);
    }

    private IEnumerator KickAndThrow()
    {
        yield return InTurn(Speak(Line(9)), Speak(Line(10)));
        var (upper, lower) = (SummonStrong(Landing + (0, 2), kDown), SummonStrong(Landing - (0, 2), kDown));
        yield return Until(() => upper.State is Player.PlayerNeutralState);
        GameCon.CreateBubble(upper, VopCell + (2, 0));
        // The shoes at (8, 4) lie between the player at (7, 4) and the bubble at (9, 4), so
        // walking right picks them up before the kick. The kick counts only when a bubble lies on
        // Landing and has stopped moving; with no bubble there, the comparison with null is false.
        yield return AskForKick(Line(11), VopCell + (2, 0), kRight, upper, () => GameCon.SummonItem(Shoes, VopCell + (1, 0)),
            () => GameCon.GetBubble(Landing)?.CheckKicked(Core) == false);
        yield return InTurn(Throw(12), Together(Caught(upper), Caught(lower)));
        yield return Speak(Line(13));
    }
}
