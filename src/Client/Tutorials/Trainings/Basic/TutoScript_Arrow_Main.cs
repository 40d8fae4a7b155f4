/*
 * Runs a lesson in which the player uses LongArm first on one trapped enemy and then on enemies
 * that swim across the board. Lesson summons the whole cast at the start, mostly hidden, and
 * reveals them when needed. For the second task it starts one KeepSwimming routine per swimmer,
 * which brings the swimmer back after each pop, while a death callback counts towards
 * KillsToClear. The counter, the callback and the routines belong to that one task.
 */
using System.Collections;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingArrow)]
internal sealed class TutoScript_Arrow_Main : BasicTraining
{
    /// <summary>
    /// There are only five swimmers, so ten kills can be reached only because KeepSwimming brings
    /// popped ones back.
    /// </summary>
    private const int KillsToClear = 10;

    protected override string Closing => "TRAINING:MSG_ARROW_SCRIPT_9";

    protected override LetterBoard Board => new("beach", """
        bb.x..#.#..x.bb
        b...x.....x...b
        ...............
        ...............
        ...............
        ...............
        ...............
        ...............
        ..x.b.....b.x..
        """);

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Levels(Trainee(kPemmo, (7, 0), basic1: LongArm), speed: 8);
        var vop = Summon(kVop, team: 1, (7, 3), hidden: true);
        // The swimmers get the rows 6, 5, 4, 3 and 2, each starting in column 0.
        Player[] swimmers = [.. Enumerable.Range(0, 5).Select(i => Summon(kVop, team: 1, (0, 6 - i), basic1: Flippers, hidden: true))];
        var friend = Summon(kPemmo, team: 0, (7, 5), hidden: true);
        KeepTrapped(Players.Skip(1));
        yield return Countdown();

        yield return Speak("TRAINING:MSG_ARROW_SCRIPT_1", "TRAINING:MSG_ARROW_SCRIPT_2", "TRAINING:MSG_ARROW_SCRIPT_3");
        GameCon.SetPlayerVisible(vop, true);
        GameCon.SetPlayerVisible(friend, true);
        // The bubble lies between the enemy at (7, 3) and the friend at (7, 5), so one burst can
        // trap both. All of them share column 7 with the player, who is then turned towards them.
        GameCon.CreateBubble(Me, (7, 4));
        yield return Together(Caught(vop), Caught(friend));
        Turn(Me, kUp);
        yield return Ask("TRAINING:MSG_ARROW_SCRIPT_4", Cast(LongArm));
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_ARROW_SCRIPT_5");
        yield return Dismiss(friend);

        GameCon.ReSetPlayerSkills(Me, 0, LongArm, 0, coolTime: 1);
        var kills = 0;
        // The condition reads the captured counter anew at each check. The listed deeds wait for a
        // trapped swimmer in the player's own column before pressing the skill.
        var shoot = When(() => kills >= KillsToClear).Opening(kJoyStick, kSkill1).By(
            new Deed.Go((7, 0)), new Deed.Lean(kUp, 0),
            new Deed.Await(() => swimmers.Any(one => IsTrapped(one) && one.TargetCoord.X == Me.TargetCoord.X)), new Deed.Press(kSkill1));
        // Registered only now, so the earlier enemy's death doesn't count, and disposed together
        // with the swimmers' routines when the task ends.
        using (Core.Events.RegisterEventCallback<PlayerDeathEventData>(_ => kills++))
        using (Meanwhile(swimmers.Zip([0, 1, 3, 5, 3], (swimmer, delay) => InTurn(Seconds(delay), KeepSwimming(swimmer, swimmer.TargetCoord.Y)))))
            yield return Ask("TRAINING:MSG_ARROW_SCRIPT_6", shoot, () => [kills]);
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_ARROW_SCRIPT_8");
    }

    /// <summary>
    /// The row is passed in once, so the swimmer returns to the same row after each pop.
    /// </summary>
    private IEnumerator KeepSwimming(Player swimmer, int row)
    {
        while (true)
        {
            yield return PutBack(swimmer, (0, row));
            GameCon.SetPlayerVisible(swimmer, true);
            yield return Enclose(swimmer);
            yield return Seconds(0.5f);
            yield return Use(swimmer, Flippers);

            // This is a separate routine, so that the remaining swimmers keep moving during the final speech.
            var lengths = Meanwhile(Forever(() => InTurn(SwimTo(14), SwimTo(0))));
            // The swimming must be stopped before the loop starts over. Otherwise the old routine
            // would go on moving the swimmer while PutBack returns them to column 0.
            yield return Until(() => IsPopped(swimmer));
            lengths.Dispose();
            yield return Seconds(3);
        }

        IEnumerator SwimTo(int x) => GameCon.Move(swimmer, (x, row), cancelInBubbleState: false);
    }
}
