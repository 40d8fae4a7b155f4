/*
 * Teaches the urchin, on which a bubble bursts as soon as it gets there. Lesson has the player lay
 * one between three guards and kick a bubble onto it, then lay another and throw a bubble onto it
 * while a walker passes. KickOntoIt and ThrowOntoIt each repeat until the right rivals are
 * trapped, and RestoreUrchin brings the urchin back for every new try. The shoes and the glove are
 * placed on cells that the player must cross anyway.
 */
using System.Collections;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingSpike)]
internal sealed class TutoScript_Spike_Main : BasicTraining
{
    private const int Urchin = 2015011;

    /// <summary>
    /// The guards stand two cells above, below and to the right of the crossing. Landing is five
    /// cells left of it, for the throw.
    /// </summary>
    private static readonly StCellCoord Crossing = (11, 4), KickOff = (5, 4), Landing = (6, 4);

    protected override string Closing => "TRAINING:MSG_SPIKE_SCRIPT_5";

    protected override LetterBoard Board => new("forest", """
        bb..#..b..#.#bb
        b.#......#....b
        ....#.b...#.#..
        ###.....###.###
        ...............
        ###.....###.###
        ....#.b...#.#..
        b.#......#....b
        .b..#..b..#.#bb
        """);

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Levels(Trainee(kPemmo, (8, 4), basic1: Urchin), power: 3);
        Player[] guards = [Summon(kVop, team: 1, (11, 6)), Summon(kVop, team: 1, (13, 4)), Summon(kVop, team: 1, (11, 2))];
        var walker = Summon(kVop, team: 1, (0, 0), hidden: true);
        // Skips the trainee, who was created first, so this has to come after all rivals are
        // summoned.
        KeepTrapped(Players.Skip(1));
        yield return Countdown();

        // Row 4 is walled on both sides here, so the way from (8, 4) to the crossing on x = 11
        // leads over the shoes.
        GameCon.SummonItem(Shoes, (9, 4));
        yield return Speak("TRAINING:MSG_SPIKE_SCRIPT_1");
        yield return LayUrchin(Crossing, thenTo: KickOff);
        LeaveUp("TRAINING:MSG_SPIKE_SCRIPT_2");
        yield return KickOntoIt(guards);
        // The water of another bubble could destroy the glove on the board.
        GameCon.RemoveAllBubbles();
        // A bubble that was kicked at the last moment bursts on the urchin and leaves it. Then there would be no room for the glove.
        if (GameCon.GetSkillObject(Crossing) is { } urchin)
            GameCon.Remove(urchin);
        // The glove goes onto the same cell, so the removal has to have taken effect first.
        yield return Until(() => !HasUrchin(Crossing));

        foreach (var guard in guards)
        {
            yield return Force<Player.PlayerOutBalloonState>(guard);
            GameCon.SetPlayerVisible(guard, false);
        }
        GameCon.SummonItem(Glove, Crossing);
        yield return CallIn(walker, (0, 4));
        yield return Speak("TRAINING:MSG_SPIKE_SCRIPT_3");
        yield return LayUrchin(Landing, thenTo: Crossing);
        yield return ThrowOntoIt(walker);
        yield return Speak("TRAINING:MSG_SPIKE_SCRIPT_4");
    }

    private IEnumerator LayUrchin(StCellCoord cell, StCellCoord thenTo) => InTurn(
        Ask("TRAINING:MSG_SPIKE_COMMON_1", Reach(cell, orTrapped: false)), Ask("TRAINING:MSG_SPIKE_COMMON_2", Cast(Urchin)),
        Ask("TRAINING:MSG_SPIKE_COMMON_1", Reach(thenTo, orTrapped: false)),
        // If the player takes long, the urchin is gone by now.
        RestoreUrchin(cell));

    private bool HasUrchin(StCellCoord cell) => GameCon.GetSkillObject(cell) != null;

    /// <summary>
    /// Does nothing to an urchin that is still there. The pause of one step lets the removal of the
    /// bubbles take effect before the cell is checked, and the last wait lets callers count on the
    /// urchin being in place.
    /// </summary>
    private IEnumerator RestoreUrchin(StCellCoord cell)
    {
        GameCon.RemoveAllBubbles();
        yield return null;
        if (!HasUrchin(cell))
            GameCon.CreateItemMadeBySkill(Me, cell, Urchin);
        yield return Until(() => HasUrchin(cell));
    }

    private IEnumerator KickOntoIt(Player[] guards)
    {
        // Keeps the guards' cells from before the first try, as later tries put them back there.
        var posts = Array.ConvertAll(guards, static guard => guard.TargetCoord);
        var isSoakedFirst = false;
        Turn(Me, kRight);
        // The goal is never met by itself and just opens the controls and holds the solution: lay
        // a bubble on (6, 4), step back to (5, 4) and lean right to kick it along the row.
        var kick = When(static () => false).Opening(kJoyStick, kLaunchBubble)
            .By(new Deed.Go(KickOff + (1, 0)), new Deed.Press(kLaunchBubble), new Deed.Go(KickOff), new Deed.Lean(kRight, 0.35f), new Deed.Rest(4));
        // Who was trapped is noted before the last second of the round. If the player is trapped
        // by then, the try is lost, even if the guards are caught in the same moment or soon
        // after. It also fails if one guard stays free.
        return Attempt("", kick, [.. Soaked.Solution],
            round: () => InTurn(Until(() => IsTrapped(Me) || guards.Any(IsTrapped) || !HasUrchin(Crossing)),
                Do(() => isSoakedFirst = IsTrapped(Me)), Seconds(1)),
            isPassed: () => !isSoakedFirst && !guards.Any(IsFree),
            again: () => Together([PutBack(Me, KickOff, kRight), RestoreUrchin(Crossing), .. guards.Zip(posts, (guard, post) => PutBack(guard, post))]));
    }

    private IEnumerator ThrowOntoIt(Player walker)
    {
        Turn(Me, kLeft);
        // Both solutions throw when the walker is on x = 2. Heading right, he is coming towards
        // the urchin on x = 6 and gets caught. Heading left, he is on his way to x = 0 and
        // escapes.
        return Attempt("TRAINING:MSG_SPIKE_COMMON_3", When(static () => false).Opening(kLaunchBubble).By(ThrowAs(kRight)), ThrowAs(kLeft),
            round: () => InTurn(Pace(), Do(EndTask), Seconds(1)), isPassed: () => IsTrapped(walker), again: () => RestoreUrchin(Landing));

        // Closes the key as soon as the urchin is gone, so that no further bubble is laid while
        // the result is awaited.
        void EndTask()
        {
            GameCon.LockGamepadComponent(kLaunchBubble);
            GameCon.HideObjective();
        }

        Deed[] ThrowAs(EDirectionType heading) =>
        [
            new Deed.Press(kLaunchBubble), new Deed.Await(() => walker.Facing == heading && walker.TargetCoord.X == 2), new Deed.Press(kLaunchBubble),
            new Deed.Rest(4),
        ];

        // The round lasts until the urchin is used up, whether the walker was hit or not. Leaving
        // the scope stops his walk.
        IEnumerator Pace()
        {
            using var busy = Meanwhile(Patrol(walker, KickOff, (0, 4)), Forever(HoldWhileInHand));
            yield return Until(() => !HasUrchin(Landing));
        }
    }

    /// <summary>Keeps bubbles from bursting while the player holds one, so that the player can wait for the right moment.</summary>
    private IEnumerator HoldWhileInHand()
    {
        // A bubble on the player's own cell counts as held, so one that she has just laid is kept
        // from bursting too.
        yield return Until(() => GameCon.GetBubble(Me.TargetCoord) != null);
        using var held = HoldBursts();
        yield return Until(() => GameCon.GetBubble(Me.TargetCoord) == null);
    }
}
