/*
 * Teaches a toad ride past water beams and throwers. Lesson has the player cast Toad, hop once and
 * watch one volley, then starts gunners and throwers that keep going during the ride to (14, 4).
 * When the player is thrown off, Repeat uses BackToStart to mount the toad again, while the
 * gunners go on.
 */
using System.Collections;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingToad)]
internal sealed class TutoScript_Toad_Main : SuperSkillTraining
{
    private const int Toad = 1016011, Hop = 1016012, ToadItem = 3057;

    protected override LetterBoard Board => new("beach", """
        b#..x.x#x....b#
        .#.....#......b
        .#..x.###......
        .#.....#.......
        .#.....#.......
        .#.....#.......
        .#..x.###......
        .#.....#......b
        b#..x.x#x....b#
        """);

    protected override string Lines => "TOAD";
    protected override LessonSetup Setup => new() { Rules = static rules => rules.BubbleExpireInMs = 3000 };
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (0, 4), Toad);
        Player[] gunners = [Rival((5, 0), kUp, WaterBeam), Rival((9, 8), kDown, WaterBeam), Rival((10, 0), kUp, WaterBeam)];
        Player[] throwers = [Thrower((12, 8), kDown), Thrower((12, 0), kUp)];
        yield return Countdown();

        yield return Say(1);
        yield return Ask("TRAINING:MSG_TOAD_SCRIPT_2", Cast(Toad));
        yield return InTurn(Seconds(1), Say(3));
        // The board has a # at (1, 4), right beside the player's start, and this hop leads over
        // it. Later rounds begin beyond it, at (2, 4).
        yield return Ask("TRAINING:MSG_TOAD_SCRIPT_4", Buffed(Me, Me, Hop).Opening(kJoyStick).By(new Lean(kRight, 1)));
        yield return InTurn(Seconds(1), Say(5, 6));
        using (Objective("TRAINING:MSG_TOAD_SCRIPT_7"))
            yield return InTurn(Together([.. gunners.Select(static gunner => Use(gunner, WaterBeam))]), Seconds(1));

        // The gunners in columns 9 and 10 rest equally long, and 1.75 is half of 3.5, so their
        // shots alternate. The one in column 5 has a shorter rhythm of its own.
        using (Meanwhile(UseWaterWave(gunners[0], 1, 2.5f), UseWaterWave(gunners[1], 0, 3.5f), UseWaterWave(gunners[2], 1.75f, 3.5f)))
        using (Meanwhile(throwers.Select(static thrower => Forever(() => InTurn(Throw(thrower), Seconds(3.5f))))))
        {
            // The ride waits for a splash before it crosses a line of fire. The lean to the right
            // hops over the # at (7, 4).
            Deed[] ride =
            [
                new Go((4, 4)), .. AfterSplash((5, 4)), new Lean(kRight, 1), new Rest(0.6f), new Go((8, 4)),
                .. AfterSplash((10, 4)), new Go((11, 4)), .. AfterSplash((12, 4)), new Go((14, 4)),
            ];
            Own(GameCon.SummonArrow((14, 4)));
            yield return Repeat(
                "", win: Reach((14, 4), orTrapped: false).Unmarked().By(ride), lose: ThrownOff().By(new Go((5, 4)), new Rest(5)), again: BackToStart);
        }
        yield return Say(10);
    }

    private static IEnumerator UseWaterWave(Player gunner, float delay, float interval) =>
        InTurn(Seconds(delay), Forever(() => InTurn(Use(gunner, WaterBeam), Seconds(interval))));

    /// <summary>
    /// Mount comes last, so the player is restored, placed and told the line before riding again.
    /// Column 2 lies outside the columns of fire, which are 5, 9, 10 and 12.
    /// </summary>
    private IEnumerator BackToStart()
    {
        yield return Seconds(1);
        Restore(Me);
        Place(Me, (2, 4), kRight);
        yield return Say(9);
        Mount(ToadItem);
    }

    private Player Rival(StCellCoord cell, EDirectionType facing, int super = 0) => Summon(kVop, team: 1, cell, super, facing: facing);

    /// <summary>
    /// These rivals get no skill, as super stays 0. Lesson makes them throw instead, which is why
    /// CanThrow is set.
    /// </summary>
    private Player Thrower(StCellCoord cell, EDirectionType facing)
    {
        var vop = Rival(cell, facing);
        vop.InitializeStats(new(vop.CharacterType, 3, 3, 1, 1, 4, 4));
        vop.CanThrow = true;
        return vop;
    }
}
