/*
 * Teaches the shockwave in three exercises that reuse the same rival: a stun beside her own
 * bubble, a stun that lets a friend catch her, and a stun for two rivals. Lesson runs them in this
 * order, and the player's place carries over, so StunForFriend relies on the walk to (4, 1) before
 * it. At the end Lesson shows the clear result, then reports a guide as cleared while touch is
 * blocked.
 */
using System.Collections;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingShockwave)]
internal sealed class TutoScript_Shockwave_Main : SuperSkillTraining
{
    private const int Shockwave = 1003011, StunInMs = 2000;

    protected override LetterBoard Board => new("forest", """
        #bb.x.x.x.x.bb#
        b..............
        ..#.x.#.#......
        x..............
        ..#...x.x......
        x.............x
        ..#.x.......#..
        b.............b
        #bb.x.......bb#
        """);

    protected override string Lines => "SHOCKWAVE";
    /// <summary>
    /// Lesson calls ShowResultClear itself, because the report of the guide has to follow it.
    /// </summary>
    protected override bool ShowsClear => false;
    protected override LessonSetup Setup => new() { Rules = EvenProtection };

    protected override IEnumerator Lesson()
    {
        if (!Manager.IsTutorialCleared(TutorialType))
            Track("A07. STGuide_SKILL_Training_Shockwave");
        Trainee(kPemmo, (1, 7), Shockwave);
        var vop = Summon(kVop, team: 1, (1, 2));
        KeepTrapped(vop);
        yield return Countdown();
        yield return InTurn(Seconds(1), Say(1), Seconds(1.5f));
        yield return StunBesideHerBubble(vop);
        yield return InTurn(Say(2, 3), Seconds(1), GuideToMove((4, 1)));
        yield return StunForFriend(vop);
        yield return StunTwoAtOnce(vop);
        yield return InTurn(Say(4), Seconds(0.5f), GameCon.ShowResultClear());

        // This training is the last part of a guide for new players, so the guide is cleared here.
        UICon.BlockTouch();
        yield return Manager.ReportCleared(ETutorialType.kGuideGainSkillAndTrainingMenu);
        UICon.UnblockTouch();
        if (!Manager.IsTutorialCleared(ETutorialType.kTrainingWaterBeamAndArrow))
            Track("A08. FNGuide_SKILL_Training_Shockwave");
    }

    private IEnumerator StunBesideHerBubble(Player vop)
    {
        // Bursts are held until this scope ends, so the bubble she leaves at (1, 2) waits for the
        // cast, however long the player takes.
        using (HoldBursts())
        using (Lasting(Me, Shockwave))
        {
            yield return InTurn(PutBubble(vop), Seconds(1), Walk(vop, (1, 4)), Seconds(1));
            Turn(Me, kDown);
            yield return Ask("TUTORIAL_1:MISSION_TITLE_33", Cast(Shockwave));
            yield return Seconds(1);
        }
        yield return InTurn(Caught(vop), Seconds(1), Ask(PopRival, Pop(vop)), Seconds(1));
    }

    private IEnumerator StunForFriend(Player vop)
    {
        yield return Revive(vop, (8, 1));
        var friend = Summon(kPemmo, team: 0, (9, 1));
        yield return Seconds(2);
        Turn(Me, kRight);
        // She crosses the player's row at (8, 1) and rests there for a second, which is the moment
        // to cast. The stun is set to 5000, since the friend's pauses after it alone add up to 2.2
        // seconds, more than StunInMs.
        using (Meanwhile(InTurn(Seconds(1), Stroll(vop, (8, 0), (8, 1), (8, 2)))))
        using (Lasting(Me, Shockwave, 5000))
            yield return Ask("TUTORIAL_1:MISSION_TITLE_33", BySuper(Stunned(vop)).By(new Await(() => vop.TargetCoord == (8, 1)), new Press(kSuperSkill)));
        yield return InTurn(Seconds(0.5f), Walk(friend, (8, 1)), Seconds(0.5f));
        // The burst waits until the friend has left row 1 for (10, 2).
        using (HoldBursts())
            yield return InTurn(PutBubble(friend), Seconds(0.5f), Walk(friend, (10, 1)), Seconds(0.5f), Walk(friend, (10, 2)), Seconds(0.2f));
        yield return InTurn(Caught(vop), Seconds(0.2f), Ask(PopRival, Pop(vop)), Seconds(2.5f));
    }

    private IEnumerator StunTwoAtOnce(Player vop)
    {
        yield return Revive(vop, (13, 4));
        var second = Summon(kVop, team: 1, (13, 7));
        yield return Seconds(3);
        // The two set out in opposite directions but rest in column 13 at about the same time.
        // From (13, 3) both (13, 4) and (13, 7) then lie straight above the player.
        using (Meanwhile(StrollAgain(vop, (12, 4), (13, 4), (14, 4)), StrollAgain(second, (14, 7), (13, 7), (12, 7))))
        using (Lasting(Me, Shockwave, StunInMs))
        {
            yield return Ask(StunBoth, Stunned(vop, second).Opening(kJoyStick, kSuperSkill)
                .By(new Go((13, 3)), new Lean(kUp), new Press(kSuperSkill), new Rest(0.5f)));
        }
        yield return Seconds(1);
    }

    /// <summary>Walks to and fro, and rests for a moment in the middle, where the player has time to react.</summary>
    private IEnumerator Stroll(Player who, StCellCoord first, StCellCoord middle, StCellCoord last) =>
        Forever(() => InTurn(Walk(who, first, middle), Seconds(1), Walk(who, last, middle), Seconds(1)));

    /// <summary>Begins the way anew after each stun.</summary>
    private IEnumerator StrollAgain(Player who, StCellCoord first, StCellCoord middle, StCellCoord last)
    {
        yield return Seconds(1);
        while (true)
        {
            // Leaving the scope drops the interrupted walk, and the next pass builds a new one
            // that starts at first. Two rivals stunned together therefore set out together again.
            using (Meanwhile(Stroll(who, first, middle, last)))
                yield return Until(() => who.HasStun);
            yield return Until(() => !who.HasStun);
        }
    }
}
