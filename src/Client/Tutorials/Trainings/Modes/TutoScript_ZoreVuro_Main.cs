using System.Collections;
using System.Text.Json.Nodes;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Tables.Match;
using R3;
using static Kiv.Client.Match.GamepadComponentType;
using static Kiv.Tables.Characters.ECharacterIds;

namespace Kiv.Client.Tutorials;

[Training(ETutorialType.kZoreVuro)]
internal sealed class TutoScript_ZoreVuro_Main : BasicTraining
{
    private const float CLEAR_SPOUT_LAND_DURATION = 20;

    private static readonly StCellCoord DryCell = (3, 4);
    private static readonly StCellCoord[] Spitters = [(7, 8), (7, 0)];

    /// <summary>
    /// The cells that each wave of bubbles hits. The first wave is only a demonstration: it hits the start, but not the shelter.
    /// </summary>
    private static readonly StCellCoord[][] Waves =
    [
        [(1, 6), (1, 2), (7, 4)],
        [(5, 4), (2, 6), (9, 2), (12, 5)],
        [(3, 3), (1, 5), (7, 6), (10, 4), (13, 2)],
        [(4, 5), (2, 2), (6, 3), (9, 6), (11, 1), (13, 4)],
        [(1, 4), (3, 7), (5, 2), (7, 5), (10, 3), (12, 6), (8, 1)],
        [(2, 3), (4, 6), (6, 4), (3, 1), (9, 5), (11, 2), (13, 6), (10, 7)],
    ];

    private double _end;

    protected override LetterBoard Board
    {
        get
        {
            var board = new LetterBoard("sea", """
                ##...........##
                #.............#
                ...............
                ...............
                ...............
                ...............
                ...............
                #.............#
                ##...........##
                """);
            for (var i = 0; i < Spitters.Length; i++)
                board.Put(Spitters[i], "spout", $"spitter_{i}");
            board.Content["waves"] = new JsonArray([.. Waves.Select(static (cells, i) => new JsonObject
            {
                ["time_pct"] = 90 - 2 * i, ["bubbles"] = new JsonArray([.. cells.Select(Describe)]),
            })]);
            return board;
        }
    }

    /// <summary>Shows the tasks of this training in the text box of the guide, together with the remaining seconds.</summary>
    protected override IDisposable Objective(string key, params object[] args) => Disposable.Combine(
        Meanwhile(Forever(() => Do(() => UICon.ShowGuideTextbox(key, args: [Math.Max(0, (int)(_end - Host.Clock.Time))])))),
        Disposable.Create(UICon.HideGuideTextbox));

    protected override bool ShowsSigns => false;

    protected override IEnumerator Lesson()
    {
        Trainee(kPemmo, (1, 4));
        EndWaves();
        yield return Countdown();

        yield return Speak("TRAINING:MSG_SPOUT_SCRIPT_1");
        GameCon.ResetSpoutWaveDataListAndCoreTime(0, 1);
        yield return WaitFor(On<FireSpitBubbleEventData>());
        using (HoldBursts())
            yield return Ask("TRAINING:MSG_SPOUT_COMMON_1", Reach(DryCell));
        yield return InTurn(Speak("TRAINING:MSG_SPOUT_SCRIPT_2"), Speak("TRAINING:MSG_SPOUT_SCRIPT_5"));

        yield return Restart();
        using (Objective("TRAINING:MSG_SPOUT_COMMON_2"))
        {
            yield return Repeat("",
                win: When(() => Host.Clock.Time > _end).Opening(kJoyStick).By(new Deed.Await(GameCon.CheckAnyBubbleExist), new Deed.Dodge()),
                lose: When(() => IsTrapped(Me)).By(new Deed.Rest(1)),
                // A bubble that is thrown later would still be in the air at the pause, and land in the next attempt.
                again: () => InTurn(Do(EndWaves), Seconds(1), Do(() => GameCon.GameCoreUpdate = false), Speak("TRAINING:MSG_SPOUT_SCRIPT_3"), Restart()));
        }
        EndWaves();
        yield return Speak("TRAINING:MSG_SPOUT_SCRIPT_4");

        IEnumerator Restart()
        {
            // The clock of the match will be set back. Water and escapes that have begun before would then last much longer, so they must
            // end first.
            GameCon.RemoveAllBubbles();
            GameCon.GameCoreUpdate = true;
            yield return Seconds(Core.InGame.BubbleBurstDurationInSec());
            GameCon.ResetSpoutWaveDataListAndCoreTime(1, int.MaxValue);
            var before = Core.CurrentTime;
            yield return Until(() => Core.CurrentTime != before);
            yield return PutBack(Me, DryCell);
            _end = Host.Clock.Time + CLEAR_SPOUT_LAND_DURATION;
        }
    }

    private static JsonNode Describe(StCellCoord cell, int index) => new JsonObject
    {
        ["skin_id"] = Bubble.PlainBubble, ["power"] = 3, ["col"] = cell.X, ["row"] = cell.Y, ["delay"] = 40 * index, ["tag"] = cell.Y >= 4 ? "0" : "1",
    };

    private void EndWaves() => GameCon.ResetSpoutWaveDataListAndCoreTime(-1, 0);
}
