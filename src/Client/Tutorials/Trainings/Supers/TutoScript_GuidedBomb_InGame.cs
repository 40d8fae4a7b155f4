/*
 * Teaches a super skill whose drop lands some time after its use. Lesson asks for a plain cast
 * first, then BreakHerShield shows a drop meeting a shielded rival, and PickHerOut makes the
 * player hit that rival while two others move about. The scenes share the same rivals and must run
 * in this order, since each later one begins by letting the trapped rival out through LetOut.
 * FlightSeconds comes from the skill table and times both the shield and the pacing.
 */
using System.Collections;
using Kiv.Simulation.Players;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingGuidedBomb)]
internal sealed class TutoScript_GuidedBomb_InGame : SuperSkillTraining
{
    private const int GuidedBomb = 1014011;
    private const string Task = "TRAINING:MSG_GUIDEDBOMB_SCRIPT_14";

    private static SkillTable.SkillData Row => SkillTable.GetTableRow(GuidedBomb)!;

    /// <summary>The seconds from the use of the skill until the drop lands.</summary>
    private static float FlightSeconds => (Row.BuffTime01 + SkillTable.GetTableRow(Row.NextSkillId01)!.DelayTimeAfterCharging).MsToSec();

    protected override LetterBoard Board => new("beach", """
        bb..x..#..x..bb
        b.#.........#.b
        ........x.#....
        x.x.........x.x
        ....#.....#....
        x.x.........x.x
        ....#.x.x.#....
        b.............b
        bb..x..#..x..bb
        """);

    protected override string Lines => "GUIDEDBOMB";
    protected override string Closing => "TRAINING:MSG_GUIDEDBOMB_SCRIPT_13";
    /// <summary>
    /// Keeps only the first of the existing bubble times, so a list such as [a, b, c] becomes [a].
    /// </summary>
    protected override LessonSetup Setup => new() { Rules = static rules => rules.BubbleDurationInMs = [rules.BubbleDurationInMs[0]] };
    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (7, 1), GuidedBomb);
        var vop = Summon(kVop, team: 1, (1, 6));
        // The last two rivals wait hidden on one cell until PickHerOut places and shows them.
        Player[] rivals = [vop, Summon(kZeviz, team: 2, (13, 7), hidden: true), Summon(kLumi, team: 3, (13, 7), hidden: true)];
        Array.ForEach(rivals, static rival => Levels(rival, speed: 6));
        KeepTrapped(rivals);
        yield return Countdown();

        yield return Say(1, 2, 3);
        yield return Ask(Task, Cast(GuidedBomb));
        yield return InTurn(Caught(vop), Seconds(1), Say(4, 5));
        yield return BreakHerShield(vop);
        yield return PickHerOut(vop, rivals[1], rivals[2]);
    }

    private IEnumerator BreakHerShield(Player vop)
    {
        yield return LetOut(vop);
        yield return Ask(Task, Cast(GuidedBomb));
        // The shield lasts one second longer than the flight, so it is still up when the drop
        // arrives. It is added after the cast is complete, when the flight has already begun.
        Core.AppendBuffs(vop, skillId: 0, EBuffGoodness.kNeutral, FlightSeconds + 1, Core.CurrentTimestamp, EBuffType.kShield);
        yield return Seconds(Row.BuffTime01.MsToSec() / 2);
        yield return Walk(vop, (7, 6), kDown);
        GameCon.GetPlayerView(vop).Pose = EPlayerAnimState.kDancing;
        yield return Caught(vop);
        GameCon.GetPlayerView(vop).Pose = null;
        SoundClipController.Instance.PlayFXClip("emo_sad_vop");
        yield return InTurn(Seconds(1), Say(6, 7, 8));
    }

    private IEnumerator PickHerOut(Player vop, Player zeviz, Player lumi)
    {
        // Both are moved while still hidden, so the player first sees them at their new cells.
        Place(zeviz, (5, 1));
        Place(lumi, (9, 1));
        yield return LetOut(vop);
        foreach (var other in new[] { zeviz, lumi })
        {
            GameCon.SetPlayerVisible(other, true);
            other.ApplySpawnBuffs(Core.CurrentTimestamp + 1000);
        }
        // The objective stays up for the whole block, which is why the inner Ask gets null instead
        // of a key.
        using (Objective(Task))
        {
            yield return Seconds(1);
            // The three walk out, wait one flight time, walk back and wait again. A drop sent when
            // the rival reaches her cell thus has time to land before she leaves. The pacing stops
            // with the enclosing block.
            using var others = Meanwhile(Caught(zeviz), Caught(lumi), Forever(() => InTurn(
                Together(Walk(zeviz, (2, 1)), Walk(lumi, (12, 1)), Walk(vop, (7, 3))), Seconds(FlightSeconds),
                Together(Walk(zeviz, (5, 1)), Walk(lumi, (9, 1)), Walk(vop, (7, 6))), Seconds(FlightSeconds))));
            // The goal counts only if this one rival is trapped by the super skill. The listed
            // moves wait until she heads for row 3, the near end of her path, and fire then.
            yield return Ask(null, BySuper(When(() => IsTrapped(vop))).Marked(() => GameCon.ShowArrowToCharacter(vop))
                .By(new Await(() => vop.TargetCoord.Y == 3), new Press(kSuperSkill), new Rest(4)));
        }
        yield return InTurn(Caught(vop), Seconds(0.5f), Say(10, 11, 12));
    }

    /// <summary>
    /// Restore is wrapped in Do so that it runs when the sequence is played, not when it is built.
    /// Waiting for the neutral state keeps later walks from being ordered too early.
    /// </summary>
    private IEnumerator LetOut(Player vop) => InTurn(Do(() => Restore(vop)), Until(() => vop.State is Player.PlayerNeutralState));
}
