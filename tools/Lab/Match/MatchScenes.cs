using Kiv.Client.Match;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Journeys.Board;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables;

namespace Kiv.Lab.Match;

/// <summary>Shows whole matches with computer players. The arrow keys move the user's player, and space places a bubble.</summary>
internal static class MatchScenes
{
    private const float LongestTick = 1 / 30f;
    private static readonly (Key Key, float Angle)[] Arrows = [(Key.Up, 0), (Key.Right, 90), (Key.Down, 180), (Key.Left, 270)];

    [LabScene("Match/Duel")]
    private static void Duel(Host host) => Play(host, GameMode.GM_21_STANDARD_2V2, 1, 4);

    [LabScene("Match/Full")]
    private static void Full(Host host) => Play(host, GameMode.GM_STANDARD, 18, 16);

    /// <summary>Shows the closing field on the whole board. The field begins to close after 45 seconds.</summary>
    [LabScene("Match/Survival")]
    private static void Survival(Host host) => Play(host, GameMode.GM_21_INDIV_SURVIVAL_16, 5, 16, isWhole: true);

    [LabScene("Match/Acorns")]
    private static void Acorns(Host host) => Play(host, GameMode.GM_21_TEAM_MOVE_DUMPLING, 4, 8);

    [LabScene("Match/Sandbars")]
    private static void Sandbars(Host host) => Play(host, GameMode.GM_SCORING_TEAM, 11, 8);

    [LabScene("Match/Ball")]
    private static void Ball(Host host) => Play(host, GameMode.GM_21_TEAM_RUGBY_4V4, 16, 8);

    private static void Play(Host host, GameMode mode, int map, int players, bool isWhole = false)
    {
        LoadTables(host);
        var match = new LocalMatch(new LocalMatchSettings
        {
            Mode = mode, MapID = map, Seed = 7,
            Players = [.. Enumerable.Range(0, players).Select(i => new MatchPlayer(i % 4 + 1, i % 2) { IsMe = i == 0, AI = new AIPattern(1, 1, 3) })],
        });
        _ = new MatchView(host, match.Core, new MatchViewOptions { Names = Stage.NamesFor(players), StartsWithWholeBoard = isWhole });
        host.On(FramePhase.Match, () =>
        {
            Steer(host.Input, match.Core);
            match.Update(MathF.Min(host.Clock.Delta, LongestTick));
        });
    }

    public static void LoadTables(Host host)
    {
        GameTables.Load(host.Resources);
    }

    private static void Steer(InputState input, GameCore core)
    {
        foreach (var (key, angle) in Arrows)
            if (input.WasPressed(key) || input.WasReleased(key))
                core.Events.SendEvent(new UserMoveInputEventData(0, input.IsHeld(key), angle));
        if (input.WasPressed(Key.Space))
            core.Events.SendEvent(new UserBubbleButtonDownEventData(0));
    }
}
