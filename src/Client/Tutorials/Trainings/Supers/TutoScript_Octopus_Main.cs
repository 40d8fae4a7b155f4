/*
 * Teaches a ride that fires several bubbles in quick succession. Lesson prepares seven hidden
 * rivals and hands two to ShootTwo and five to ShootFive. Both methods place their targets, send
 * the player to a firing cell and repeat the attempt until it succeeds. A retry goes through
 * Remount, which puts the player back on the ride without a new cast. The number of start cells in
 * Walkers also sets the number of rivals and the bubble limit, so these change together.
 */
using System.Collections;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingOctopus)]
internal sealed class TutoScript_Octopus_Main : SuperSkillTraining
{
    private const int Octopus = 1018011, OctopusItem = 3059, BubbleItem = 3009, PowerItem = 3010;

    /// <summary>
    /// Start cells of the five walkers, in rows 0 and 5. Patrols from row 0 go to row 4 and those
    /// from row 5 go to row 1, so all of them cross row 2, where the player shoots from (12, 2).
    /// </summary>
    private static readonly StCellCoord[] Walkers = [(4, 5), (3, 0), (2, 5), (1, 0), (0, 5)];

    protected override LetterBoard Board => new("forest", """
        bb..#..##.x..bb
        b.#.#.........#
        #########.#....
        .....#........x
        .....#....#.#.#
        .....########.#
        ..............#
        ............#.#
        .......#..x..#.
        """);

    protected override string Lines => "TANK";
    protected override string Closing => "TRAINING:MSG_TANK_SCRIPT_10";
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (5, 7), Octopus);
        // The limit must be high enough for all five items to add a bubble.
        Levels(Me, bubbles: Walkers.Length);
        // Comes after the limit is raised, so the player starts with one bubble. One bubble item
        // lies at (7, 7) and ShootFive adds three, which makes 1 + 1 + 3 = 5, one for each walker.
        Me.BubbleLevel = 1;
        var rivals = Enumerable.Range(0, 2 + Walkers.Length).Select(_ => Summon(kVop, team: 1, (14, 0), hidden: true)).ToArray();
        KeepTrapped(rivals);
        yield return Countdown();

        GameCon.SummonItem(BubbleItem, (7, 7));
        GameCon.SummonItem(PowerItem, (6, 7));
        yield return Say(1);
        yield return Ask("TRAINING:MSG_TANK_SCRIPT_2", Cast(Octopus));
        yield return Seconds(1);
        yield return ShootTwo(rivals[..2]);
        yield return ShootFive(rivals[2..]);
        yield return Say(9);
    }

    private static Deed[] Shots(int count) => Times(count, new Press(kLaunchBubble), new Rest(0.12f));

    private IEnumerator ShootTwo(Player[] targets)
    {
        yield return InTurn(Appear(targets[0], (13, 5)), Appear(targets[1], (12, 5)), Seconds(1), Say(3));
        yield return Ask("TRAINING:MSG_TANK_SCRIPT_4", Reach((8, 7)));
        // Winning takes both targets, while losing the ride ends the attempt. A retry waits a
        // second, remounts the player at (8, 7) facing right and then restores the targets.
        yield return Repeat("TRAINING:MSG_TANK_SCRIPT_5",
            win: Pop(targets).Unmarked().Opening(kLaunchBubble)
                .By([new Go((8, 7)), new Lean(kRight), .. Shots(2), new Rest(3.2f), .. targets.Select(static vop => new Touch(vop))]),
            lose: ThrownOff().By(new Lean(kUp), new Press(kLaunchBubble), new Rest(4)),
            meanwhile: () => [Forever(() => BubbleGuide(targets)), .. targets.Select(Caught)],
            again: () => InTurn(Seconds(1), Do(() => Remount((8, 7), kRight)), Do(() => Restore(targets))));
        GameCon.RemoveAllBubbles();
    }

    private IEnumerator ShootFive(Player[] walkers)
    {
        yield return walkers.Zip(Walkers, Appear).GetEnumerator();
        for (var y = 4; y >= 2; y--)
            GameCon.SummonItem(BubbleItem, (13, y));
        GameCon.SummonItem(PowerItem, (12, 2));
        yield return Say(6);
        yield return Ask("TRAINING:MSG_TANK_SCRIPT_7", Reach((12, 2)));
        using var task = Objective("TRAINING:MSG_TANK_SCRIPT_8");
        // The same reset is used before the first attempt and before a retry, so they begin alike.
        yield return LineUp(walkers);
        // The first trapped walker, or a fall from the ride, starts a delay of one second before
        // the attempt is lost. All five must be trapped by then. The listed solution rests 5 ×
        // 0.12 = 0.6 seconds between its shots, which fits.
        yield return Repeat("", win: When(() => walkers.All(IsTrapped)).Opening(kJoyStick, kLaunchBubble).By([.. Shots(walkers.Length), new Rest(4)]),
            lose: Later(When(() => walkers.Any(IsTrapped)) | ThrownOff(), 1).By([.. Shots(1), new Rest(4)]),
            meanwhile: () => [.. walkers.Zip(Walkers, (vop, start) => Patrol(vop, (start.X, start.Y == 0 ? 4 : 1), start))], again: () => LineUp(walkers));
        yield return Seconds(1);
    }

    /// <summary>Marks the bubble button while the player can shoot and not both rivals are trapped.</summary>
    private IEnumerator BubbleGuide(Player[] targets)
    {
        // Runs once through waiting, showing and hiding. The caller wraps it in Forever, so the
        // mark returns when a bubble is available again.
        yield return Until(IsOfUse);
        using (GameCon.ShowGuidePoint(kLaunchBubble))
            yield return Until(() => !IsOfUse());

        bool IsOfUse() => Me.BubbleLeft > 0 && !targets.All(IsTrapped);
    }

    private IEnumerator LineUp(Player[] walkers)
    {
        // Positions are reset before the walkers are restored, so they come back to life at their
        // start cells.
        foreach (var (vop, start) in walkers.Zip(Walkers))
            Place(vop, start);
        Restore(walkers);
        Remount((12, 2), kLeft);
        GameCon.RemoveAllBubbles();
        yield return Seconds(1);
    }

    private IEnumerator Appear(Player vop, StCellCoord cell)
    {
        // The null yield leaves one frame between moving and showing the rival, so that she does
        // not flash up at her waiting cell.
        Place(vop, cell);
        yield return null;
        GameCon.SetPlayerVisible(vop, true);
    }

    private void Remount(StCellCoord cell, EDirectionType facing)
    {
        // The player is freed and placed before mounting. The item gives the ride directly, so no
        // skill use is needed.
        Restore(Me);
        Place(Me, cell, facing);
        Mount(OctopusItem);
    }
}
