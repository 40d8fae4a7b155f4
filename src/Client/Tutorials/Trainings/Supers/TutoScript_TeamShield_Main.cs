/*
 * Teaches the team shield: everybody is first soaked without it, then the player puts a bubble and
 * casts the shield before the burst, and the friend pops the rival.
 */
using System.Collections;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingTeamShield)]
internal sealed class TutoScript_TeamShield_Main : TeamSkillTraining
{
    private const int TeamShield = 1008011;

    protected override string Lines => "TEAMSHIELD";

    protected override IEnumerator Lesson()
    {
        yield return Begin(TeamShield);
        yield return InTurn(Say(1), Say(2));
        yield return SoakEverybody();
        yield return Seconds(1);
        yield return Say(3);
        // Undoes the soaking before the second try.
        Restore(Players);
        // The burst waits until 1 second after the cast.
        using (HoldBursts())
        {
            yield return GuideToPutBubble((7, 4));
            yield return Seconds(1);
            yield return Ask("TUTORIAL_1:MISSION_TITLE_16", Cast(TeamShield));
            yield return Seconds(1);
        }
        yield return Seconds(1);
        yield return FriendPopsRival();
        yield return Seconds(2);
        yield return Say(4);
    }
}
