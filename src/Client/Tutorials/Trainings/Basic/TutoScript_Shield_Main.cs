/*
 * Teaches the shield against three kinds of attack: thrown bubbles, a cloudburst and a shockwave.
 * Lesson shows them one by one, each time having the player raise the shield before the danger
 * strikes. It then traps a friend and runs RescueUnderFire, where two rivals attack without a
 * break until the player has freed him. Both rivals need their bubbles and the right to throw
 * before the first volley.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingShield)]
internal sealed class TutoScript_Shield_Main : BasicTraining
{
    private const int Shield = 2003011, UmbrellaInMs = 4000;

    /// <summary>
    /// The friend's cell (14, 7) has walls above and below, so the doorstep is the cell from which
    /// the player gets to him.
    /// </summary>
    private static readonly StCellCoord Restart = (9, 4), Doorstep = (13, 7);

    protected override LetterBoard Board => new("forest", """
        bb.....#.....##
        ...............
        b.....#.#....##
        ...............
        .#....#.#.....b
        ..............b
        b....#...#...#.
        ...............
        bb...x...x...bb
        """);

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (1, 7), basic1: Shield);
        var friend = Summon(kPemmo, team: 0, (14, 7));
        var bomber = Summon(kVop, team: 1, (3, 1), super: Cloudburst);
        var stamper = Summon(kVop, team: 1, (11, 1), super: Shockwave);
        foreach (var enemy in new[] { bomber, stamper })
        {
            // Three bubbles each, because the volleys below throw three.
            Levels(enemy, power: 3, bubbles: 3);
            enemy.CanThrow = true;
        }
        KeepTrapped(friend);
        // The thrown bubbles lie still until the shield has been raised, however long the player
        // takes. Leaving the block lets them burst.
        using (HoldBursts())
        {
            yield return Countdown();
            yield return Speak(Line(1));
            Turn(bomber, kUp);
            yield return InTurn(Volley(bomber, 3), Seconds(1), RaiseShield(), Seconds(1));
        }
        yield return InTurn(Until(() => bomber.UsedBubbleCount == 0), Seconds(1));

        // The bomber starts charging here but drops the cloud in the next step, after the shield
        // is up. The fixed target (4, 5) is the cell to which the player was just led.
        yield return InTurn(LeadTo((4, 5)), Seconds(1), Use(bomber, Cloudburst), Seconds(1));
        using (Lasting(Me, milliseconds: UmbrellaInMs))
            yield return InTurn(RaiseShield(), Seconds(0.5f), Drop(bomber, static () => (4, 5)), Seconds(2));
        yield return Speak(Line(2));

        yield return InTurn(LeadTo((7, 1)), Seconds(0.5f), Do(() => Turn(stamper, kLeft)), Seconds(0.5f));
        yield return Speak(Line(3));
        yield return InTurn(RaiseShield(), Seconds(0.5f), Use(stamper, Shockwave), Seconds(2));
        yield return InTurn(Speak(Line(4)), Speak(Line(5)));

        yield return LeadTo(Restart);
        Turn(stamper, kUp);
        // The rescue can't start before the friend is trapped, so the volley is followed by a wait
        // for that.
        yield return InTurn(Volley(stamper, 3), Caught(friend), Seconds(1));
        LeaveUp("TUTORIAL_1:MISSION_TITLE_21");
        yield return RescueUnderFire(friend, bomber, stamper);
        // Keeps all bubbles from bursting until the end of the lesson, so that no water reaches the player behind the final banner.
        HoldBursts();
        yield return Seconds(1);
        yield return Speak(Line(6));
    }

    private static string Line(int index) => $"TRAINING:MSG_SHIELD_SCRIPT_{index}";

    private IEnumerator RaiseShield() => Ask("TUTORIAL_1:MISSION_TITLE_34", Cast(Shield));

    private IEnumerator RescueUnderFire(Player friend, Player bomber, Player thrower)
    {
        Lasting(Me, milliseconds: UmbrellaInMs);
        // The bomber charges ahead and holds the cloud until the player is past x = 12, then drops
        // it on the doorstep. The thrower starts a new volley when none of his bubbles are left.
        using var fire = Meanwhile(
            Forever(() => InTurn(Use(bomber, Cloudburst), Until(() => Me.Position.X > 12), Drop(bomber, static () => Doorstep), Seconds(1))),
            Forever(() => InTurn(Until(() => thrower.UsedBubbleCount == 0), Volley(thrower, 3))));
        // A tie goes to the player: freeing the friend in the same moment as being trapped still
        // wins. The winning solution raises the shield on (11, 4) and walks on under it, while the
        // losing one waits on the doorstep without it.
        yield return Repeat("",
            win: Free(friend).Unmarked().Opening(kSkill1).By(new Deed.Go((11, 4)), new Deed.Press(kSkill1), new Deed.Touch(friend)),
            lose: When(() => IsTrapped(Me)).By(new Deed.Go(Doorstep), new Deed.Rest(5)), again: () => InTurn(Seconds(1), PutBack(Me, Restart)), winsTie: true);
    }
}
