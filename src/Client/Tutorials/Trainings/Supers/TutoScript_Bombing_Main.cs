/*
 * Teaches the charged bombing skill in three rounds, one for each charge level. Each round sets
 * the highest level, has the player trap a rival with a charged shot at a fixed cell, and then
 * asks for the rival to be popped. A shot that traps nobody repeats the round.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingBombing)]
internal sealed class TutoScript_Bombing_Main : SuperSkillTraining
{
    private const int Bombing = 1004011;

    protected override LetterBoard Board => new("sea", """
        bx..#.bbb.#..xb
        x.............x
        ...............
        ..............b
        ...#..........b
        b.............b
        ..#..x.#.x..#..
        x.............x
        bx....bbb.#..xb
        """);

    protected override string Lines => "BOMBING";
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (4, 0), Bombing);
        Player[] rivals = [Summon(kVop, team: 1, (1, 5)), Summon(kVop, team: 1, (6, 4)), Summon(kVop, team: 1, (11, 4))];
        KeepTrapped(rivals);
        GameCon.UnlockGameRule(EGameRuleType.kWarningOnBurst);
        yield return Countdown();

        yield return Say(1);
        yield return GuideToBombAndKill(rivals[0], (1, 5), level: 1);
        yield return Say(2);
        // The target (5, 5) lies diagonally next to the rival at (6, 4), so the shot has to reach
        // beyond its own cell. The early shot charges for 0.4 s, while the winning one takes 0.6 *
        // 2 = 1.2 s.
        yield return GuideToBombAndKill(rivals[1], (5, 5), level: 2, miss: [new Charge((5, 5), 0.4f), new Rest(2)]);
        yield return GuideToBombAndKill(rivals[2], (10, 4), level: 3);
        yield return Say(4);
    }

    /// <param name="miss">The actions with which the player uses the skill too early. The exercise is then repeated.</param>
    private IEnumerator GuideToBombAndKill(Player rival, StCellCoord cell, int level, params Deed[] miss)
    {
        const string Task = "TUTORIAL_1:MISSION_TITLE_32";
        Core.ForceChargingMaxLevel = level;
        // The attempt is lost only 1.5 s after the cast, which leaves the shot time to trap the
        // rival first.
        yield return Repeat(Task, win: Charged(When(() => IsTrapped(rival)), Bombing, cell, 0.6f * level, Task),
            lose: Later(Casts(Me, Bombing), 1.5f).By(miss));
        yield return InTurn(Caught(rival), Seconds(1.25f));
        yield return Ask(PopRival, Pop(rival));
        yield return Seconds(1);
    }
}
