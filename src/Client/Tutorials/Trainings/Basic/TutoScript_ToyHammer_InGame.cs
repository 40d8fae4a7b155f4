/*
 * Runs the toy hammer lesson in three exercises: hit one rival, hit two rivals together, then win
 * a duel against a rival who swings back. The rivals for later exercises are summoned hidden in
 * the corner at the start; CallIn brings each one on and Dismiss takes them off again. Hit is the
 * shared test for success and looks for the hammer's buff on a target with a given player as its
 * source. The items on the board are removed between exercises and before a retry.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingToyHammer)]
internal sealed class TutoScript_ToyHammer_InGame : BasicTraining
{
    private const int Hammer = 2011011, HAMMER_HIT_ID = 2011012, HitsToWin = 3;

    protected override LetterBoard Board => new("sea", """
        bb..x.....x..bb
        b.#.........#.b
        ...............
        .x...........x.
        ...............
        .x...........x.
        ...............
        b.#.........#.b
        .b..x.....x..bb
        """);

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (3, 4), basic1: Hammer);
        var fast = Summon(kVop, team: 1, (7, 4));
        var strong = Summon(kVop, team: 1, (0, 0), hidden: true);
        var rich = Summon(kVop, team: 1, (0, 0), hidden: true);
        var duellist = Summon(kVop, team: 1, (0, 0), basic1: Hammer, hidden: true);
        fast.SpeedLevel++;
        GameCon.StartStatView();
        yield return Countdown();

        yield return Speak("TRAINING:MSG_TOYHAMMER_SCRIPT_1", "TRAINING:MSG_TOYHAMMER_SCRIPT_2");
        yield return Ask("TRAINING:MSG_TOYHAMMER_SCRIPT_3", Hit(fast).By(SwingAt((6, 4))));
        yield return TidyUp(after: 2);
        yield return Speak("TRAINING:MSG_TOYHAMMER_SCRIPT_5", "TRAINING:MSG_TOYHAMMER_SCRIPT_6");
        yield return InTurn(Dismiss(fast), CallIn(strong, (6, 6)), CallIn(rich, (8, 3)));
        yield return HitBoth(strong, rich);
        yield return Speak("TRAINING:MSG_TOYHAMMER_SCRIPT_10");

        yield return InTurn(Dismiss(strong), Dismiss(rich), CallIn(duellist, (10, 4)), Seconds(1), Use(duellist, Hammer), Seconds(1));
        yield return Speak("TRAINING:MSG_TOYHAMMER_SCRIPT_11");
        yield return Duel(duellist);
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_TOYHAMMER_SCRIPT_14", "TRAINING:MSG_TOYHAMMER_SCRIPT_15");
    }

    private static Deed[] SwingAt(StCellCoord cell) => [new Deed.Go(cell), new Deed.Press(kSkill1), new Deed.Rest(0.5f)];

    private Goal Hit(Player target) => Buffed(target, Me, HAMMER_HIT_ID).Opening(kJoyStick, kSkill1);

    private IEnumerator TidyUp(float after) => InTurn(Seconds(after), Do(GameCon.RemoveAllItem));

    private IEnumerator HitBoth(Player strong, Player rich)
    {
        // The raised levels are worked out once, before the first attempt. Equip assigns these
        // same totals on each retry, so the levels don't climb: a Power of 1 becomes 2, and is set
        // to 2 again after a failure.
        var (power, bubbles) = (strong.Power + 1, rich.BubbleLevel + 1);
        Equip();
        // When both rivals are hit, the losing condition holds too, because it needs just one of
        // them. winsTie decides that case for the player.
        yield return Repeat("TRAINING:MSG_TOYHAMMER_SCRIPT_7", win: (Hit(strong) & Hit(rich)).By(SwingAt((7, 4))),
            lose: (Hit(strong) | Hit(rich)).By(SwingAt((4, 6))),
            again: () => InTurn(Seconds(2), Speak("TRAINING:MSG_TOYHAMMER_SCRIPT_8"), Do(Equip), TidyUp(after: 0)), winsTie: true);
        yield return TidyUp(after: 2);

        void Equip() => (strong.Power, rich.BubbleLevel) = (power, bubbles);
    }

    private IEnumerator Duel(Player rival)
    {
        // Negative infinity makes the time since the last swing infinite, so the Await below can't
        // pass before the rival has swung once.
        var (hits, swungAt) = (0, float.NegativeInfinity);
        // The automatic player steps in just after a swing. If the rival's swing is noted at 10
        // seconds, it leaves (7, 4) between 10.5 and 11 and strikes from (8, 4).
        Deed[] dart = [new Deed.Go((7, 4)), new Deed.Await(() => Core.CurrentTime - swungAt is > 0.5f and < 1), .. SwingAt((8, 4))];
        // The two loops in meanwhile feed the conditions: one notes the time of each rival swing,
        // the other counts hits. The count goes back to 0 before a retry, so three hits are needed
        // within one attempt.
        return Repeat("TRAINING:MSG_TOYHAMMER_SCRIPT_12", args: () => [hits],
            win: When(() => hits >= HitsToWin).Opening(kJoyStick, kSkill1).By(dart),
            lose: Buffed(Me, rival, HAMMER_HIT_ID).By(new Deed.Go((9, 4)), new Deed.Rest(4)),
            meanwhile: () =>
            [
                Forever(() => InTurn(Seconds(3), Use(rival, Hammer), Do(() => swungAt = Core.CurrentTime))),
                Forever(() => InTurn(WaitFor(Hit(rival)), Do(() => hits++))),
            ],
            again: () => InTurn(Do(() => hits = 0), Do(() => Levels(Me, speed: 6, power: 2, bubbles: 2)), TidyUp(after: 1)),
            comfort: "TRAINING:MSG_TOYHAMMER_SCRIPT_13");
    }
}
