/*
 * Teaches the stun bullet in three steps: one shot at two rivals in line, a shot after the other
 * three have been caught by bubbles, and shots at two rivals who patrol different rows. Only the
 * last step uses the long stun. There WatchStuns and the goal share areBothStunned: the watcher
 * sets it, and Ask ends once the goal reads it as true.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingStunBullet)]
internal sealed class TutoScript_StunBullet_Main : SuperSkillTraining
{
    private const int StunBullet = 1024011;

    /// <summary>The stun lasts long enough for a second shot. It would take luck to hit both rivals with a single one.</summary>
    private const int LongStunInMs = 6000;

    protected override LetterBoard Board => new("forest", """
        bx..#.b.b.#..xb
        x.............x
        ..#..x...x..#..
        b.............b
        b.............b
        b.............b
        ..#.........#..
        x.............x
        bx..#.b.b.#..xb
        """);

    protected override string Lines => "STUNBULLET";
    protected override string Closing => "TRAINING:MSG_STUNBULLET_SCRIPT_6";
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (7, 0), StunBullet);
        var near = Summon(kVop, team: 1, (7, 3));
        var friend = Summon(kPemmo, team: 0, (7, 5));
        var far = Summon(kVop, team: 1, (7, 7));
        Levels(Me, speed: 8);
        Levels(near, speed: 6, power: 1);
        Levels(friend, speed: 7);
        Levels(far, speed: 5, power: 2);
        yield return Countdown();

        yield return Say(1);
        // The friend and both rivals stand above the player in column 7, so one shot upward can
        // meet both rivals.
        Turn(Me, kUp);
        yield return Ask("TRAINING:MSG_STUNBULLET_COMMON_1", BySuper(Stunned(near) & Stunned(far)));
        yield return Seconds(1);
        // The stuns are taken off by hand, because the next steps need all three others to put
        // bubbles.
        Players.ForEach(static player => player.RemoveAllAbnormalityFromSkill(StunBullet));
        yield return Say(2);

        yield return InTurn(PutBubble(near), PutBubble(friend), PutBubble(far), Caught(near), Caught(friend), Caught(far), Seconds(1), Say(3));
        yield return Ask("TRAINING:MSG_STUNBULLET_COMMON_1", Cast(StunBullet));
        yield return Seconds(3);
        GameCon.SetPlayerVisible(friend, false);
        foreach (var rival in new[] { near, far })
            Core.ChangePlayerStateForcibly<Player.PlayerRespawnState>(rival);
        yield return InTurn(Seconds(1), Say(4));

        using (Objective("TRAINING:MSG_STUNBULLET_COMMON_2"))
        {
            Place(Me, (7, 0));
            Place(near, (7, 3));
            Place(far, (7, 7));
            yield return Seconds(1);
            var areBothStunned = false;
            using (Lasting(Me, StunBullet, LongStunInMs))
            using (Meanwhile(WatchStuns(), Patrol(near, (11, 3), (3, 3)), Patrol(friend, (3, 5), (11, 5)), Patrol(far, (11, 7), (3, 7))))
            {
                yield return Ask(null, When(() => areBothStunned).Opening(kJoyStick, kSuperSkill).By([.. FireAlongRow(near), .. FireAlongRow(far)]));
            }
            yield return Seconds(1);

            // Both must still be stunned half a second later.
            IEnumerator WatchStuns()
            {
                while (!areBothStunned)
                {
                    // Waiting for far first works in either order. If near is hit at 0 seconds and
                    // far at 3, the second wait ends at once, and the check at 3.5 finds near
                    // still within its 6 seconds. If a stun has run out by then, the loop starts
                    // over.
                    yield return InTurn(Until(() => far.HasStun), Until(() => near.HasStun), Seconds(0.5f));
                    areBothStunned = near.HasStun && far.HasStun;
                }
            }
        }
        yield return Say(5);
    }

    /// <summary>
    /// The row is read when the list is built and stays right, because a patrol keeps to its row;
    /// Position is read during the wait. The player stands in column 2, left of both patrols, which
    /// span columns 3 to 11.
    /// </summary>
    private static Deed[] FireAlongRow(Player runner) =>
        [new Go((2, runner.TargetCoord.Y)), new Lean(kRight), new Await(() => runner.Position.X < 7), new Press(kSuperSkill), new Rest(0.5f)];
}
