/*
 * Teaches silence in two halves that share one trapped friend and one rival. In the first the
 * player casts it, opens a way to the friend with two bubbles and frees him; in the second the
 * player casts it again, catches the rival and pops her. Bursts are held from the start, and the
 * steps let them go at chosen moments with LetBurst.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingSilence)]
internal sealed class TutoScript_Silence_Main : SuperSkillTraining
{
    private const int Silence = 1011011, SilenceEffect = 1011012, Needle = 2002011;

    protected override LetterBoard Board => new("beach", """
        bx..#.bbb.#..xb
        x.............x
        ..#..x.#.x..#..
        b.....###.....b
        b.....#.#.....b
        b.....xxx.....b
        ..#...##....#..
        x.............x
        bx..#.bbb.#..xb
        """);

    protected override string Lines => "SILENCE";

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (4, 3), Silence);
        var friend = Summon(kPemmo, team: 0, (7, 4));
        var vop = Summon(kVop, team: 1, (11, 4), basic1: Needle);
        KeepTrapped(friend, vop);
        HoldBursts();
        yield return Countdown();

        Lasting(Me, SilenceEffect);
        ForceIntoBubble(friend);
        yield return Say(1);
        yield return Seconds(1);
        yield return Walk(vop, (11, 3), (9, 3));
        yield return InTurn(PutBubble(vop), Until(GameCon.CheckAnyBubbleExist));
        yield return Together(LetBurst(), InTurn(Walk(vop, (9, 2)), Walk(vop, (8, 2), kDown)));
        yield return Say(2);
        yield return GuideToUseSilence();
        // The board has an x at (6, 3) and (7, 3), between the player and the friend at (7, 4).
        // The first bubble stands beside (6, 3), and the second goes on that cell once it is open.
        yield return GuideToPutBubbleAndAvoid((5, 3), (3, 4));
        yield return GuideToPutBubbleAndAvoid((6, 3), (4, 4));
        yield return Ask(FreeFriend, Free(friend));
        yield return Seconds(1);

        // Lasting was called without a scope, so the lesson takes the effect off her here, before
        // she uses Needle.
        vop.RemoveAllAbnormalityFromSkill(SilenceEffect);
        yield return Say(3);
        yield return GuideToPutBubbleAndAvoid((9, 2), (11, 2));
        yield return Use(vop, Needle);
        yield return Until(() => vop.State is Player.PlayerNeutralState);
        yield return Seconds(0.5f);

        yield return Say(4);
        yield return GuideToUseSilence();
        // Caught runs beside the guide, so it is already waiting when LetBurst comes.
        yield return Together(GuideToPutBubbleAndAvoid((9, 2), (11, 2)), Caught(vop));
        LeaveUp(PopRival);
        yield return Ask(null, Pop(vop));
        yield return Seconds(1.5f);
        yield return Say(5);
    }

    private IEnumerator GuideToUseSilence() => Ask("TUTORIAL_1:MISSION_TITLE_20", Cast(Silence));

    private IEnumerator GuideToPutBubbleAndAvoid(StCellCoord bubble, StCellCoord shelter) =>
        InTurn(GuideToPutBubble(bubble), GuideToAvoid(shelter), LetBurst());
}
