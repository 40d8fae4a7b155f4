/*
 * Asks the player to stun two patrolling rivals with one throw of the stink bomb. Lesson starts
 * both patrols, which run on while the goal from TwoWithOneThrow collects stun events and Ask
 * waits for its check to succeed.
 */
using System.Collections;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Skills;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingStinkBomb)]
internal sealed class TutoScript_StinkBomb_Main : SuperSkillTraining
{
    private const int StinkBomb = 1026011, STINKBOMB_HIT_ID = 1026013;

    protected override LetterBoard Board => new("forest", """
        bx..#.bbb.#..xb
        x.............x
        ..#b.b#..x..#..
        b.b...b.......b
        b..........#..b
        b.b...b.......b
        ..#b.b#..x..#..
        x.............x
        bx..#.bbb.#..xb
        """);

    protected override string Lines => "STINKBOMB";
    protected override string Closing => "TRAINING:MSG_STINKBOMB_SCRIPT_4";

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (4, 4), StinkBomb);
        var (first, second) = (Summon(kVop, team: 1, (1, 1)), Summon(kVop, team: 1, (7, 7)));
        Levels(Me, speed: 8);
        // Both rivals need the same speed. Each has six cells to walk to (1, 7), one up column 1
        // and one along row 7, so they meet at that corner, where the throw is aimed.
        Levels(first, speed: 7);
        Levels(second, speed: 7);
        yield return Countdown();

        yield return InTurn(Say(1), Say(2));
        Own(Meanwhile(Patrol(first, (1, 7), (7, 7), (7, 1), (1, 1)), Patrol(second, (1, 7), (1, 1), (7, 1), (7, 7))));
        LeaveUp("TRAINING:MSG_STINKBOMB_COMMON_1");
        yield return Ask(null, TwoWithOneThrow().Opening(kJoyStick, kSuperSkill).By(
            new Go((4, 7)), new Lean(kLeft), new Await(() => first is { Facing: kUp, TargetCoord.Y: 3 }), new Charge((1, 7), 0.3f), new Rest(1)));
        yield return InTurn(Seconds(1), Say(3), Seconds(0.5f));
    }

    private Goal TwoWithOneThrow() => new(bag =>
    {
        HashSet<Player> hit = [];
        bag.Add(Core.Events.RegisterEventCallback<ActivatedBuffTaskEventData>(buff =>
        {
            if (buff is { InvokedSkillId: STINKBOMB_HIT_ID, ActivatedBuffTask.Type: EBuffType.kStun })
                hit.Add(buff.TargetPlayer);
        }));
        // Each call counts the rivals stunned since the last one and then forgets them. Hits at
        // two separate times give 1 and 1, not 2, and a rival stunned twice counts once in the
        // set. The check changes its own state, so an extra call elsewhere would lose hits.
        return () =>
        {
            var count = hit.Count;
            hit.Clear();
            return count == 2;
        };
    });
}
