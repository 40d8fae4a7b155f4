/*
 * Teaches the mode in which players collect pearls for points and make a rival drop hers. The
 * lesson stages the course of the match: it tells the scores itself through TellScores at fixed
 * points, while Guide waits for the player's part. The rival collects three pearls, Ambush has the
 * player trap and pop her, and two pearls then spill onto the board. A new rival is summoned
 * afterwards, and the remaining texts explain the spilled pearls and the score.
 */
using System.Collections;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Match;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kDumplingBasic)]
internal sealed class TutoScript_DumplingBasic_Main : BasicTraining
{
    private const int Pearl = 3051, GoalScore = 5;

    private static readonly StCellCoord[] Spilled = [(3, 3), (6, 5)];

    protected override LessonSetup Setup => new() { GameType = EGameModeType.kClover, ScoringMatchType = ScoringMatchType.SMT_TEAM_EAT_DUMPLING };

    protected override LetterBoard Board => new("forest", """
        bb..x..#..x..bb
        b.#.........#.b
        ....x...x......
        .x...........x.
        ...............
        .x...........x.
        ....x.....x....
        b.#.........#.b
        bb..x..#..x..bb
        """);

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (5, 3));
        var enemy = Summon(kVop, team: 1, (9, 3));
        KeepTrapped(enemy);
        yield return Countdown();

        yield return Speak(Line(1), Line(2));
        GameCon.SetGameTypeForUI(EGameModeType.kClover);
        TellScores(0, enemy, 0);
        GameCon.SummonItem(Pearl, (7, 2));
        yield return Seconds(1);
        yield return Guide("TUTORIAL_1:MISSION_TITLE_42", Take(Pearl, (7, 2)));
        TellScores(1, enemy, 0);
        yield return InTurn(Seconds(1), Show("SCORE_BUBBLE_ME", 3), Show("CLOVER_SCORE_BUBBLE_LEFT", 4));
        yield return Speak(Line(5));
        yield return Collect(enemy, (11, 3), (11, 4), (11, 5));
        yield return Ambush(enemy);

        // The player gains one point for the pop and the rival falls from 3 to 1, which matches
        // the two cells in Spilled. Change these numbers together.
        TellScores(2, enemy, 1);
        // The pearls are due one second from now, so the two-second wait below lasts until after
        // they appear.
        Core.Events.SendEvent(new PublishItemEventData([.. Spilled.Select(cell => new PublishItemEventData.StReservation(
            cell, Pearl, Core.NewItemUID(), Core.CurrentTime + 1, EItemDropReason.kSpitout, enemy.Position))]));
        yield return Seconds(2);
        enemy = Summon(kVop, team: 1, (12, 3));
        yield return Seconds(2);
        // The personal scores are stored by UID, so they are sent again for the newly summoned
        // rival.
        TellScores(2, enemy, 1);
        yield return Show("SCORE_BUBBLE_ME", 6);
        using (UICon.FocusToGameView(GameCon.SpriteView, Spilled[0].Center, null, new() { WithTouchMsg = false }))
            yield return Seconds(1);
        yield return UICon.Explain(UICon.FocusToGameView(GameCon.SpriteView, Spilled[1].Center, Line(7), new() { TouchMsgDelay = 1 }));
        yield return Show("SCORE_BUBBLE", 8);
        yield return Speak(Line(9), Line(10));
    }

    private static string Line(int index) => $"TRAINING:MSG_DUMPLING_BASIC_{index}";

    /// <summary>
    /// The highlight is created by the call to FocusToUI. Later delays that call until its turn;
    /// otherwise two of these inside one InTurn would both be created at the start.
    /// </summary>
    private IEnumerator Show(string tag, int line) => Later(() => UICon.Explain(UICon.FocusToUI(tag, Line(line), new() { Scale = 1.25f })));

    /// <summary>
    /// Both scores are totals, not gains, and they replace nothing but what this event carries:
    /// each call must give the player's and the rival's full score.
    /// </summary>
    private void TellScores(uint mine, Player enemy, uint hers) => Core.Events.SendEvent(new ScoreInfoEventData
    {
        GoalScore = GoalScore, TeamScoreMap = { [0] = mine, [1] = hers }, UserScoreMap = { [Me.UID] = mine, [enemy.UID] = hers },
        Timestamp = Core.CurrentTimestamp,
    });

    /// <summary>Gives the player a task. If they hesitate, it first says how to walk, and then encourages them.</summary>
    private IEnumerator Guide(string key, Goal goal)
    {
        // The help runs beside the task and is disposed with this method, so it ends as soon as
        // the goal is reached.
        using var help = Meanwhile(InTurn(Encourage(MoveTask), Encourage()));
        yield return Ask(key, goal);
    }

    private IEnumerator Collect(Player enemy, params StCellCoord[] cells)
    {
        Array.ForEach(cells, cell => GameCon.SummonItem(Pearl, cell));
        yield return Seconds(2);
        var count = 0u;
        foreach (var cell in cells)
        {
            yield return Walk(enemy, cell);
            TellScores(1, enemy, ++count);
        }
        yield return Seconds(1);
    }

    private IEnumerator Ambush(Player enemy)
    {
        yield return Guide(PutTask, Reach((10, 5)));
        GameCon.UnlockGameRule(EGameRuleType.kWarningOnBurst);
        // The bubble can't burst until this block ends, which is after the player has reached (8,
        // 4). That cell shares neither row nor column with the bubble at (10, 5).
        using (HoldBursts())
        {
            yield return Ask(null, Put((10, 5)));
            GameCon.SpriteView.Danger.WarningTilePaintingSpeed = 0.5f;
            // The stick is opened here so that the player can already walk during the half second
            // before the task appears.
            using (Open(kJoyStick))
            {
                yield return Seconds(0.5f);
                yield return Guide("TUTORIAL:MISSION_AVOID_EXPLOSION", Reach((8, 4)));
            }
        }
        GameCon.SpriteView.Danger.ResetWarningTileSpeed();
        // With bursts released, the bubble at (10, 5) can catch the rival, who stopped beside it
        // at (11, 5) after her last pearl.
        yield return InTurn(Caught(enemy), Seconds(1));
        yield return Guide(PopTask, Pop(enemy));
    }
}
