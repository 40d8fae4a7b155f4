/*
 * Teaches the team purification in two steps. First Shockwave stuns the player and the friend, and
 * the player has to clear both; then the friend walks to a trapped rival while four casters hinder
 * him, and the player keeps freeing him until she is popped. In the second step InTurns and
 * GoForHer loop beside the Ask until their scope ends.
 */
using System.Collections;
using Kiv.Simulation.Players;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingTeamPurify)]
internal sealed class TutoScript_TeamPurify_Main : SuperSkillTraining
{
    private const int TeamPurify = 1020011, Shockwave = 1003011, Bombing = 1004011, SummonDevil = 1010011;

    // The rock in row 4 stops the friend when the imp sends him back. So the player's skill can still reach him.
    protected override LetterBoard Board => new("sea", """
        #bb.x.x.x.x.bb#
        b.............b
        ..#.x.#.#.x....
        x..............
        .............#.
        x..............
        ..#.x.#.#...#..
        b.............b
        #bb.x.x.x.x.bb#
        """);

    protected override string Lines => "TEAMPURIFY";
    protected override string Closing => "TRAINING:MSG_TEAMPURIFY_SCRIPT_4";

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (2, 4), TeamPurify);
        var east = Summon(kVop, team: 1, (12, 7), Shockwave, facing: kDown);
        var north = Summon(kVop, team: 1, (7, 7), Shockwave, facing: kDown);
        var target = Summon(kVop, team: 1, (6, 4), Shockwave);
        var south = Summon(kVop, team: 1, (10, 1), Shockwave);
        var devil = Summon(kVop, team: 1, (5, 1), SummonDevil);
        var friend = Summon(kPemmo, team: 0, (12, 4), Bombing);
        KeepTrapped(target);
        Levels(friend, speed: 5);
        yield return Countdown();

        yield return Say(1);
        // The target at (6, 4) now faces the player at (2, 4), while east looks down column 12 at
        // the friend at (12, 4). Their two casts thus stun both.
        Turn(target, kLeft);
        using (Lasting(east))
        using (Lasting(target))
            yield return Together(Use(east, Shockwave), Use(target, Shockwave), WaitFor(Stunned(Me, friend)));
        yield return Ask("TRAINING:MSG_TEAMPURIFY_COMMON_1", Cast(TeamPurify) & When(() => !Me.HasStun && !friend.HasStun));
        yield return InTurn(Seconds(1), Use(friend, Bombing), Seconds(1));
        // Use leaves the skill waiting for a cell, so the cell can be given only after it.
        friend.CastSkillIfWaitForSelectedCell(Bombing, target.TargetCoord);
        yield return InTurn(Caught(target), Say(2));

        Turn(south, kUp);
        using (Objective("TRAINING:MSG_TEAMPURIFY_COMMON_2"))
        using (Open(kSuperSkill))
        {
            // East, north and south cast along columns 12, 7 and 10, which cross row 4 on the
            // friend's way. A round of these three takes at least 6 seconds, since each cast is
            // followed by a pause of 2.
            using (Meanwhile(InTurns(SummonDevil, devil), InTurns(Shockwave, east, north, south), Forever(() => GoForHer(friend, target.TargetCoord))))
            {
                yield return Ask(null, When(() => IsPopped(target)).Opening(kSuperSkill)
                    .By([new Rest(6), .. Times(40, new Await(() => friend.HasStun || friend.HasReverseController), new Press(kSuperSkill))]));
            }
            yield return Seconds(1);
        }
        yield return Say(3);
    }

    /// <summary>
    /// Forever gets a lambda because an enumerator can't be rewound, so each round needs a new one.
    /// Select builds a caster's routine only when its turn comes.
    /// </summary>
    private static IEnumerator InTurns(int skill, params Player[] casters) =>
        Forever(() => casters.Select(caster => InTurn(Use(caster, skill), Seconds(2))).GetEnumerator());

    /// <summary>Lets the friend walk to a cell. If an imp reverses his controls on the way, he walks back until the imp is gone.</summary>
    private IEnumerator GoForHer(Player friend, StCellCoord cell)
    {
        // Arrival doesn't end this wait. Once the imp has come and gone the method ends, and
        // Forever calls it again to send him to the cell.
        using (Meanwhile(Walk(friend, cell)))
            yield return Until(() => friend.HasReverseController);
        using (Meanwhile(Walk(friend, (14, 4))))
            yield return Until(() => !friend.HasReverseController);
    }
}
