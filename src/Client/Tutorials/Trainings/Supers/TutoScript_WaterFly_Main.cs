/*
 * Shows one skill, WaterFly, in three situations that follow each other in Lesson: it traps the
 * learner too, a friend's shield protects the learner, and finally the learner gets free first and
 * pops both rivals. Each part starts from the state that the previous one left, so Restore has to
 * free everybody in between.
 */
using System.Collections;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingWaterFly)]
internal sealed class TutoScript_WaterFly_Main : SuperSkillTraining
{
    private const int WaterFly = 1019011, TeamShield = 1008011;

    protected override LetterBoard Board => new("beach", """
        bx..#.bbb.#..xb
        x.............x
        ..#..x...x..#..
        b.............b
        b..#.......#..b
        b.............b
        ..#..x...x..#..
        x.............x
        bx..#.bbb.#..xb
        """);

    protected override string Lines => "WATERFLY";
    protected override string Closing => "TRAINING:MSG_WATERFLY_SCRIPT_12";
    /// <summary>
    /// The value is in milliseconds, so a bubble lasts 20 seconds.
    /// </summary>
    protected override LessonSetup Setup => new() { Rules = static rules => rules.BubbleDurationInMs = [20000] };
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (7, 4), WaterFly);
        var (left, right) = (Summon(kVop, team: 1, (4, 4)), Summon(kVop, team: 1, (10, 4)));
        var friend = Summon(kPemmo, team: 0, (7, 7), TeamShield);
        Levels(left, speed: 5, power: 3);
        Levels(right, speed: 5, power: 3);
        KeepTrapped(Players);
        yield return Countdown();

        yield return InTurn(Say(1, 2), CallFlies(), Until(() => IsTrapped(Me)), Seconds(1), Say(4, 5));
        Restore(Players);
        yield return InTurn(CallFlies(), Seconds(2), Use(friend, TeamShield));
        yield return InTurn(Until(() => IsTrapped(left) && IsTrapped(right)), Seconds(1), Say(6, 7));

        // On a slow computer the shield may have come too late, so all players are freed.
        Restore(Players);
        var role = TutorialController_Game.RoleOf(Me);
        using (HoldBursts())
        {
            yield return Together(InTurn(Bomb(left, (6, 4)), Walk(left, (4, 4), (4, 7))), InTurn(Bomb(right, (8, 4)), Walk(right, (10, 4), (10, 1))));
            yield return InTurn(Seconds(1), Say(8), CallFlies());
            // Set while the bursts are still held, so that it already applies when the learner is
            // trapped after this block.
            role.BallonOutDuration = 10;
        }
        yield return Until(() => IsTrapped(Me));
        role.IsAutoEscapeEnabled = true;
        yield return Seconds(2);
        // The walks bring the rivals back towards the middle, and are cut off as soon as both are
        // trapped.
        using (Meanwhile(Walk(left, (4, 4), (6, 4)), Walk(right, (10, 4), (8, 4))))
            yield return Until(() => IsTrapped(left) && IsTrapped(right));
        yield return Seconds(1);
        // The solution first waits until the learner is free, because a trapped player can't go
        // and touch the rivals.
        yield return Ask("TRAINING:MSG_WATERFLY_SCRIPT_9", Pop(left, right).Unmarked().By(new Await(() => IsFree(Me)), new Touch(left), new Touch(right)));
        yield return InTurn(Seconds(1), Say(10, 11));
    }

    /// <summary>
    /// Ends with the cast and not with its effect, so each caller adds the wait that it needs.
    /// </summary>
    private IEnumerator CallFlies() => Ask("TRAINING:MSG_WATERFLY_SCRIPT_3", Cast(WaterFly));
}
