/*
 * Teaches the ghost skill as a way through bubbles and then as a way to reach trapped players. In
 * the first half an enemy blocks the player's path with bubbles, whose bursts are held until the
 * player has passed. In the second half the enemy and the friend trap each other at opposite ends
 * of the board, and the player has to pop one and free the other. Lesson runs all of this in
 * sequence.
 */
using System.Collections;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Common.EDirectionType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingGhost)]
internal sealed class TutoScript_Ghost_Main : BasicTraining
{
    private const int Ghost = 2009011;

    protected override LetterBoard Board => new("sea", """
        bb.x.......x.bb
        b....x...x....b
        ####.......####
        ...#.......#...
        ...............
        ...#.......#...
        ####..#.#..####
        b....#...#....b
        bb.x.#...#.x.bb
        """);

    protected override IEnumerator Lesson()
    {
        // The effect is made to last, so it doesn't end while the player is still between the
        // bubbles. It therefore has to be removed by hand after the crossing.
        Lasting(Trainee(kPemmo, (7, 0), basic1: Ghost));
        var friend = Summon(kPemmo, team: 0, (11, 4), Cloudburst, RemoteBubble);
        var enemy = Summon(kVop, team: 1, (7, 2), Cloudburst, RemoteBubble);
        Levels(enemy, speed: 7, power: 2, bubbles: 4);
        KeepTrapped(friend, enemy);
        using (HoldBursts())
        {
            yield return Countdown();
            yield return Speak("TRAINING:MSG_GHOST_SCRIPT_1");
            yield return Seconds(1);
            // Uses up the four bubbles granted above. They fill (6, 1), (7, 1), (8, 1) and (7, 2),
            // so the straight way from (7, 0) to (7, 6) leads through two of them. The enemy lays
            // the one at (7, 2) last, on the way out.
            yield return InTurn(Walk(enemy, (7, 1)), Bomb(enemy, (6, 1)), Bomb(enemy, (8, 1)), Bomb(enemy, (7, 1)), Bomb(enemy, (7, 2)));
            yield return InTurn(Walk(enemy, (7, 4)), Walk(enemy, (3, 4), kDown), Seconds(1));
            yield return Speak("TRAINING:MSG_GHOST_SCRIPT_2");
            yield return Ask("TUTORIAL_1:MISSION_TITLE_17", Cast(Ghost).Opening(kJoyStick));
            yield return Urge(MoveTask, Reach((7, 6)));
            Me.RemoveAllAbnormalityFromSkill(Ghost);
        }
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_GHOST_SCRIPT_3");

        yield return Together(Use(enemy, RemoteBubble), Use(friend, RemoteBubble));
        yield return Together(Walk(enemy, (1, 4)), Walk(friend, (13, 4)));
        yield return Seconds(0.2f);
        Turn(enemy, kRight);
        Turn(friend, kLeft);
        yield return Seconds(1);
        yield return Together(Use(enemy, Cloudburst), Use(friend, Cloudburst));
        // The targets are crossed: the enemy at (1, 4) aims at the friend's cell, and the friend
        // at (13, 4) aims at the enemy's. Both have to act together, because whoever was trapped
        // first could no longer strike back.
        yield return Together(Drop(enemy, static () => (13, 4)), Drop(friend, static () => (1, 4)));
        yield return Together(Caught(enemy), Caught(friend));
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_GHOST_SCRIPT_4");
        yield return Ask("TUTORIAL_1:MISSION_TITLE_17", Cast(Ghost));
        LeaveUp("TUTORIAL_1:MISSION_TITLE_18");
        // The two goals are joined, so both are part of one task. No text is passed here because
        // LeaveUp already shows it.
        yield return Ask(null, Pop(enemy).By(new Deed.Touch(enemy)) & Free(friend));
        yield return Seconds(1.5f);
        yield return Speak("TRAINING:MSG_GHOST_SCRIPT_5");
    }
}
