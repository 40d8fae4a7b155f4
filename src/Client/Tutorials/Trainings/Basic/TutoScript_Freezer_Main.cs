/*
 * Teaches the freezer skill in two rounds, first against a bubble laid next to the player and then
 * against one farther away with an enemy beside it. In both rounds Lesson holds back the bursts
 * while the player acts, then releases them to show the effect. After the second round the player
 * has to pop the enemy. KeepRescuing looks after the player from the first speech to the end.
 */
using System.Collections;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kTrainingFreezer)]
internal sealed class TutoScript_Freezer_Main : TrainingScript
{
    private const int Freezer = 2018011;

    protected override LetterBoard Board => new("forest", """
        bb..x.....x..bb
        b.#...#.#...#.b
        ....x.....x....
        .#...#...#...#.
        ...............
        .#...#...#...#.
        ....x.....x....
        b.#...#.#...#.b
        bb..x.....x..bb
        """);

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (2, 4), basic1: Freezer);
        var vop = Summon(kVop, team: 1, (7, 4));
        Summon(kZeviz, team: 0, (1, 4));
        KeepTrapped(Players);
        yield return Countdown();

        using var care = Meanwhile(KeepRescuing(Me));
        yield return Speak("TRAINING:MSG_FREEZER_SCRIPT_1");
        yield return Walk(vop, (3, 4));
        // The player may take any time to cast, so the bubble must not burst before. Leaving this
        // block releases it, after one more second in which the frozen bubble can be seen.
        using (HoldBursts())
        {
            yield return PutBubble(vop);
            yield return Walk(vop, (7, 4));
            yield return Ask("TUTORIAL_1:MISSION_TITLE_45", Cast(Freezer));
            yield return Seconds(1);
        }
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_FREEZER_SCRIPT_2", "TRAINING:MSG_FREEZER_SCRIPT_3");
        yield return Walk(vop, (11, 4));
        using (HoldBursts())
        {
            yield return PutBubble(vop);
            yield return Ask("TRAINING:MSG_MAGNET_SCRIPT_2", Reach((8, 4)));
            yield return Ask("TUTORIAL_1:MISSION_TITLE_45", Cast(Freezer));
            // The enemy has to stand at (10, 4), next to the bubble at (11, 4), before the hold
            // ends. If the bursts were released first, the water would come too early for them.
            yield return Walk(vop, (9, 4), (10, 4));
            yield return Seconds(1);
        }
        yield return Ask("TRAINING:MSG_MAGNET_SCRIPT_9", Pop(vop));
        yield return Seconds(1);
        yield return Speak("TRAINING:MSG_FREEZER_SCRIPT_4");
    }
}
