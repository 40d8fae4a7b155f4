/*
 * Teaches a charging run that ends in a stamp. A rival first traps the friend, and the player
 * tries the run once. Then the rival lays a row of bubbles, two hidden rivals appear behind it,
 * and the player must run through and stamp so that all three are stunned. The attempt is judged
 * by a flag set in an event callback and by the stun state of the rivals.
 */
using System.Collections;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Client.Tutorials.Deed;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingCharge)]
internal sealed class TutoScript_Charge_Main : SuperSkillTraining
{
    private const int Stampede = 1012011, Stamp = 1012013, Collision = 5002011;

    /// <summary>A rival whom the player runs over is still stunned when the player stamps near the edge.</summary>
    private const int CollisionStunInMs = 1600;

    protected override LetterBoard Board => new("sea", """
        bb..x..#..x..bb
        b.#.........#.b
        ...............
        ...............
        ...............
        x.x.........x..
        ....#.x.x.#....
        b.#.........#.b
        bb..x..#..x..bb
        """);

    protected override string Lines => "CHARGE";

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (1, 5), Stampede, facing: kRight);
        var friend = Summon(kPemmo, team: 0, (13, 5));
        var vop = Summon(kVop, team: 1, (6, 5), WaterBeam);
        Player[] rivals = [vop, Summon(kVop, team: 1, (2, 6), WaterBeam, hidden: true), Summon(kVop, team: 1, (2, 4), WaterBeam, hidden: true)];
        Levels(vop, speed: 4, power: 1, bubbles: 4);
        KeepTrapped(friend, vop);
        // Keeps the three bubbles at X = 7 from bursting, so that they still bar the way when the
        // run starts.
        HoldBursts();
        yield return Countdown();

        // The rival at (6, 5) must face right before he uses the beam, because the friend stands
        // in the same row at (13, 5).
        Turn(vop, kRight);
        yield return InTurn(Use(vop, WaterBeam), Caught(friend), Seconds(2), Say(1));
        Turn(Me, kRight);
        yield return Ask("TUTORIAL_1:MISSION_TITLE_30", Cast(Stampede));
        using (Meanwhile(Walk(vop, (10, 5))))
        {
            yield return Until(() => IsFree(friend));
            yield return Walk(friend, (14, 5), (14, 3));
            yield return Until(() => !vop.HasDisableMove);
            Turn(vop, kDown);
            yield return InTurn(Say(2), Say(6));
        }

        Turn(Me, kLeft);
        yield return InTurn(Walk(vop, (7, 5)), Bomb(vop, (7, 6)), Bomb(vop, (7, 5)), Bomb(vop, (7, 4)), Walk(vop, (6, 4)), Walk(vop, (4, 5), kDown));
        GameCon.SetPlayerVisible(rivals[1], true);
        GameCon.SetPlayerVisible(rivals[2], true);
        yield return InTurn(Seconds(0.5f), Say(7, 8));
        Lasting(Me, Collision, CollisionStunInMs);
        var hasStamped = false;
        // Only a release of the skill button while the player is giant counts as the second press.
        // Each round clears the flag first, so a press from a failed attempt can't pass the next
        // one.
        Own(Core.Events.RegisterEventCallback<UserSkillButtonUpEventData>(_ => hasStamped |= Me.HasGiantization));
        // This goal is never reached by itself. It supplies the open button, the pointer and the
        // actions, while isPassed decides the result.
        var stamp = When(static () => false).Opening(kSuperSkill).Marked(() => Meanwhile(InTurn(PointUntilUsed(Stamp), Do(GameCon.HideObjective))))
            .By(new Press(kSuperSkill), new Await(() => Me.Position.X < 4.4f), new Press(kSuperSkill), new Rest(1));
        // At the edge, the run ends with a stamp by itself. It doesn't count, because the exercise is about the second press.
        yield return Attempt("TRAINING:MSG_CHARGE_COMMON_1", stamp, [new Press(kSuperSkill), new Rest(3)],
            round: () => InTurn(Do(() => hasStamped = false), WaitFor(Casts(Me, Stamp)), Seconds(0.5f)),
            isPassed: () => hasStamped && rivals.All(static rival => rival.HasStun), again: () => Do(() => PutBack(vop)));
        yield return InTurn(Seconds(0.5f), Say(5));
    }

    private void PutBack(Player vop)
    {
        // A stunned player couldn't place bubbles, so the stun must end first.
        vop.RemoveAllAbnormalityFromSkill(Stamp);
        vop.RemoveAllAbnormalityFromSkill(Collision);
        // Fills only the gaps at (7, 6), (7, 5) and (7, 4), since some bubbles may have survived
        // the failed run.
        for (var y = 6; y >= 4; y--)
        {
            if (GameCon.GetBubble((7, y)) == null)
                GameCon.CreateBubble(vop, (7, y));
        }
        Place(Me, (14, 5), kLeft);
    }
}
