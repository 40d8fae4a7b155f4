/*
 * Teaches the team needle: everybody is soaked, the player casts the skill, then the friend pops
 * the rival.
 */
using System.Collections;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingTeamNeedle)]
internal sealed class TutoScript_TeamNeedle_Main : TeamSkillTraining
{
    private const int TeamNeedle = 1007011;

    protected override string Lines => "TEAMNEEDLE";

    protected override IEnumerator Lesson()
    {
        yield return Begin(TeamNeedle);
        yield return Say(1, 2);
        yield return SoakEverybody();
        // Held before the pause and the ask, so that the capture time doesn't run out while the
        // player is slow to cast.
        Players.ForEach(static player => player.HoldCaptureTimeLeft());
        yield return Seconds(1);
        yield return Ask("TUTORIAL_1:MISSION_TITLE_19", Cast(TeamNeedle).Unmarked());
        yield return Seconds(1);
        yield return FriendPopsRival();
        yield return Seconds(1);
        yield return Say(3);
    }
}
