using System.Collections;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Skills;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingRainCloud)]
internal sealed class TutoScript_RainCloud_Main : SuperSkillTraining
{
    private const int Cloud = 1029011, CLOUD_BUFF_ID = 1029012, Downpour = 1029015;

    /// <summary>
    /// In seconds. How long a trapped rival stays in the bubble. It must be long, because the cloud can reach the second rival only once
    /// every few rounds.
    /// </summary>
    private const float SecondsInBubble = 20;

    private static readonly StCellCoord[] Lane = [(3, 7), (2, 7), (2, 1), (3, 1)];

    /// <summary>The corners of each rival's round. Each rival starts at the last corner.</summary>
    private static readonly StCellCoord[][] Rounds =
    [
        [(2, 7), (2, 5), (0, 5), (0, 7)], [(3, 4), (5, 4), (5, 7), (3, 7)], [(2, 1), (2, 4), (0, 4), (0, 1)], [(3, 3), (5, 3), (5, 1), (3, 1)],
    ];

    protected override LetterBoard Board => new("beach", """
        bx..#.bbb.#..xb
        ..............x
        .......#.x..#..
        ..............b
        ..............b
        ..............b
        .......#.x..#..
        ..............x
        bx..#.bbb.#..xb
        """);

    protected override string Lines => "RAINCLOUD";
    protected override string Closing => "TRAINING:MSG_RAINCLOUD_SCRIPT_7";
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (2, 4), Cloud);
        Levels(Me, speed: 8);
        Lasting(Me, CLOUD_BUFF_ID);
        Player[] throwers = [Thrower((11, 5)), Thrower((11, 4)), Thrower((11, 3))];
        yield return Countdown();

        yield return InTurn(Say(1), Say(2));
        yield return Ask("TRAINING:MSG_RAINCLOUD_COMMON_1", Later(Cast(Cloud), 0.5f));
        yield return InTurn(Seconds(1), Volley(throwers), Volley(throwers), Volley(throwers), Seconds(1.5f), Say(3));
        using (Meanwhile(Forever(() => Volley(throwers))))
        {
            yield return AskToWalk("TRAINING:MSG_RAINCLOUD_COMMON_2", Trap(throwers).By([.. throwers.Select(static vop => new Go(vop.TargetCoord))]));
            yield return InTurn(Seconds(0.5f), Say(4));
            yield return Ask("TRAINING:MSG_RAINCLOUD_COMMON_3", Later(Cast(Downpour), 0.5f));
            yield return AskToWalk("TRAINING:MSG_RAINCLOUD_COMMON_4", Pop(throwers));
        }
        yield return InTurn(Seconds(1), Say(5));
        yield return PickOutTwo();
        yield return InTurn(Seconds(1), Say(6));
    }

    private static IEnumerator Volley(Player[] throwers) =>
        InTurn([.. throwers.Select(static vop => InTurn(Do(() => Turn(vop, kLeft)), Throw(vop))), Seconds(0.8f)]);

    /// <summary>Gives the player a task that stays for another half second. The player can walk until then.</summary>
    private IEnumerator AskToWalk(string key, Goal goal)
    {
        using (Objective(key))
        using (Open(kJoyStick))
            yield return InTurn(Ask(null, goal.Unmarked()), Seconds(0.5f));
    }

    private IEnumerator PickOutTwo()
    {
        const string Task = "TRAINING:MSG_RAINCLOUD_COMMON_5";
        var others = Array.ConvertAll(Rounds, round => Runner(kVop, round[^1], speed: 5));
        Player[] wanted = [Runner(kVaziv, (2, 6), speed: 8), Runner(kVaziv, (3, 2), speed: 8)];
        KeepTrapped(others);
        Array.ForEach(wanted, static one => TutorialController_Game.RoleOf(one).BallonOutDuration = SecondsInBubble);
        using var apart = Meanwhile(Forever(() => Do(() => KeepFromFreeing([.. others, .. wanted]))));
        using var task = Objective(Task, 0);
        yield return Seconds(0.5f);
        using var running = Meanwhile([.. others.Zip(Rounds, RunRound),
            InTurn(Walk(wanted[0], (3, 1)), RunRound(wanted[0], Lane)), RunRound(wanted[1], Lane),
            Forever(() => Do(() => GameCon.SetObjective(Task, wanted.Count(static one => !IsFree(one)))))]);
        Deed[] dip = [new Await(() => others[1].TargetCoord == (3, 6)), .. Times(3, new Lean(kDown, 0.18f), new Lean(kUp, 0.18f))];
        yield return Repeat("", win: Trap(wanted).Unmarked().Opening(kSuperSkill).By([new Go((3, 8)), new Press(kSuperSkill), .. Times(30, dip)]),
            lose: When(() => others.Any(IsTrapped)).By([new Press(kSuperSkill), .. Times(30, new Go((5, 7)), new Go((5, 1)))]),
            meanwhile: () => [StayOnCloud()], again: () => Restart(others), winsTie: true);
        GameCon.SetObjective(Task, wanted.Length);
        KeepTrapped(wanted);
    }

    /// <summary>
    /// Lets a rival run from corner to corner. A rival who is trapped on the way continues to the next corner afterwards.
    /// </summary>
    private IEnumerator RunRound(Player runner, StCellCoord[] corners)
    {
        for (var i = 0; ; i = (i + (IsFree(runner) ? 1 : 0)) % corners.Length)
            yield return InTurn(Until(() => IsFree(runner)), Walk(runner, corners[i]));
    }

    private IEnumerator StayOnCloud() => InTurn(WaitFor(Casts(Me, Cloud)), Do(() => GameCon.LockGamepadComponent(kSuperSkill)));

    private IEnumerator Restart(Player[] others)
    {
        yield return Seconds(1);
        Restore(others);
        Place(Me, (9, 4), kDown);
        Me.CancelAllNextSkillInAbnormalityContainer(isBySilence: false);
        yield return Seconds(1);
    }

    private Player Runner(ECharacterIds character, StCellCoord cell, int speed)
    {
        var runner = Summon(character, team: 1, cell);
        Levels(runner, speed);
        return runner;
    }

    /// <summary>
    /// Keeps the rivals from freeing each other. Otherwise no rival would stay trapped, because their paths cross all the time. A rival
    /// who was trapped has lost the effect, and gets it again.
    /// </summary>
    private void KeepFromFreeing(Player[] runners)
    {
        foreach (var runner in runners.Where(static runner => IsFree(runner) && !runner.HasDisableTouchBuff))
            Core.AppendBuffs(runner, skillId: 0, EBuffGoodness.kNeutral, duration: 36000, Core.CurrentTimestamp, EBuffType.kDisableTouch);
    }

    private Player Thrower(StCellCoord cell)
    {
        var vop = Summon(kVop, team: 1, cell);
        Levels(vop, speed: 7, power: 2, bubbles: 3);
        KeepTrapped(vop);
        vop.CanThrow = true;
        return vop;
    }
}
