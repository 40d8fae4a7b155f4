/*
 * Teaches the clam trap from both sides: the player lays traps that catch the rival, then has to
 * avoid one. LaunchTrap handles laying a trap and stepping away from it, and the lesson then walks
 * the rival onto that cell and waits until she is caught. In the second half the rival leaves a
 * trap in the only passage, and the player takes a vehicle to get to her. Failed attempts are
 * rebuilt by the again steps, so each starts from the same situation.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingTrap)]
internal sealed class TutoScript_Trap_Main : BasicTraining
{
    private const int Saucer = 3014;

    /// <summary>
    /// Column 11 holds # in each row except that of Bush, and Gate has # above and below it.
    /// Whoever goes from Refuge to the left half must therefore pass Gate and then Bush.
    /// </summary>
    private static readonly StCellCoord Bush = (11, 4), Gate = (12, 4), Refuge = (14, 4), Hangar = (13, 5);

    protected override LetterBoard Board => new("forest", """
        bb..x..#..b#.bb
        b.#........#..b
        ....#.x.#..#x..
        .x.........##..
        ...........b...
        .x.........##..
        ...........#x..
        b.#...#.#..#..b
        bb..x.....b#.bb
        """);

    protected override LessonSetup Setup => new()
    {
        Rules = static rules =>
        {
            KeepSteady(rules.BubbleDurationInMs);
            KeepSteady(rules.ReviveSupermanExpireInMs);
        },
    };

    protected override IEnumerator Lesson()
    {
        TutorialController_Game.RoleOf(Trainee(kPemmo, (5, 4), basic1: ClamTrap)).RespawnBuff = SinglePlayerRole.RespawnBuffType.kNone;
        var enemy = Summon(kVop, team: 1, (9, 4), basic1: ClamTrap);
        KeepTrapped(enemy);
        yield return Countdown();

        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_TRAP_SCRIPT_1", "TRAINING:MSG_TRAP_SCRIPT_2");
        yield return LaunchTrap((7, 2), avoid: (5, 2), stepOff: (6, 2));
        yield return InTurn(Walk(enemy, (9, 2), (7, 2)), Caught(enemy));
        yield return Ask(PopTask, Pop(enemy).Unmarked());
        yield return Seconds(0.5f);
        yield return Speak("TRAINING:MSG_TRAP_SCRIPT_3", "TRAINING:MSG_TRAP_SCRIPT_4");

        yield return Revive(enemy, Hangar);
        yield return LaunchTrap(Bush, avoid: Refuge, stepOff: Gate);
        // The order matters: the rival uses her trap while standing on Gate and only then walks on
        // to Bush, where the player's trap catches her. Her own trap is left between her and the
        // player.
        yield return InTurn(Walk(enemy, (13, 4), Gate), Seconds(0.5f), Use(enemy, ClamTrap), Seconds(0.5f), Walk(enemy, Bush), Caught(enemy));
        // The bush would hide the trapped rival.
        if (GameCon.GetTileObject(Bush) is { } bush)
            GameCon.Remove(bush);
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_TRAP_SCRIPT_5", "TRAINING:MSG_TRAP_SCRIPT_6");
        GameCon.SummonItem(Saucer, Hangar);
        yield return Seconds(1);
        // A player who walks into Gate is put back at Refuge and a trap is created on Gate again,
        // so the next attempt can't simply walk through.
        yield return Repeat("TUTORIAL_1:MISSION_TITLE_15",
            win: When(() => Me.State is Player.PlayerInVehicleState).Opening(kJoyStick).By(new Deed.Go(Hangar)),
            lose: When(() => IsTrapped(Me)).By(new Deed.Go(Gate)),
            again: () => InTurn(Seconds(1), PutBack(Me, Refuge), Do(() => GameCon.CreateItemMadeBySkill(Me, Gate, ClamTrap)), Seconds(0.5f)));
        yield return Urge(MoveTask, Pop(enemy));
        yield return Seconds(0.5f);
        yield return Speak("TRAINING:MSG_TRAP_SCRIPT_7");
        yield return Seconds(1);
    }

    /// <summary>Asks the player to place a trap and then leave it. If the player steps into the trap, the exercise is repeated.</summary>
    private IEnumerator LaunchTrap(StCellCoord cell, StCellCoord avoid, StCellCoord stepOff)
    {
        yield return Set();
        // The player stands on the trap's cell after casting. To fail on purpose, the automatic
        // player has to step off to the neighbouring cell and come back.
        yield return Repeat(MoveTask, win: Reach(avoid, orTrapped: false),
            lose: When(() => IsTrapped(Me)).By(new Deed.Go(stepOff), new Deed.Go(cell), new Deed.Rest(1)),
            meanwhile: () => [Encourage()], again: () => InTurn(Until(() => Me.State is Player.PlayerNeutralState), Do(Replant), Set()));

        IEnumerator Set() => InTurn(LeadTo(cell), Ask("TUTORIAL_1:MISSION_TITLE_14", Cast(ClamTrap)));

        void Replant()
        {
            // Only the second exercise uses the bush cell. If its bush is gone after a failed
            // attempt, it is put back before the trap is laid again.
            if (cell == Bush && GameCon.GetTileObject(cell) == null)
                GameCon.SummonBush(cell);
        }
    }
}
