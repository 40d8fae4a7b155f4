using Kiv.Client.Match;
using Kiv.Protocol;
using Kiv.Simulation.Referee;

namespace Kiv.Journeys.Board;

/// <summary>
/// Starts a match as it is played alone, with players who do nothing by themselves. The first
/// player is the user's, and the teams take turns.
/// </summary>
internal static class Boards
{
    public static readonly string[] Open =
    [
        "..B.........B..",
        ".S...S...S...S.",
        "...............",
        "...............",
        "B.............B",
        "...............",
        "...............",
        ".S...S...S...S.",
        "..B.........B..",
    ];

    public static Stage Board(this Driver game, string[] board, int players = 4, string theme = "forest", MatchViewOptions? options = null) =>
        game.Board(new LocalMatchSettings { Mode = GameMode.GM_STANDARD, Map = Stage.CreateMap(theme, board), Players = Players(players) }, options);

    public static Stage Board(this Driver game, GameMode mode, int map, int players, int teams = 2, MatchViewOptions? options = null) =>
        game.Board(new LocalMatchSettings { Mode = mode, MapID = map, Players = Players(players, teams) }, options);

    public static Stage Board(this Driver game, LocalMatchSettings settings, MatchViewOptions? options = null)
    {
        game.Prepare();
        var stage = new Stage(game.Host, settings, options);
        game.Ended += stage.View.Dispose;
        game.Run(0.1f);
        return stage;
    }

    public static MatchPlayer[] Players(int count, int teams = 2) =>
        [.. Enumerable.Range(0, count).Select(i => new MatchPlayer(i % 12 + 1, i % teams) { IsMe = i == 0 })];

    /// <summary>Places the players in a row, two cells apart.</summary>
    public static void LineUp(this Stage stage, int row = 4)
    {
        for (var i = 0; i < stage.Core.PlayerCount; i++)
            stage.Stand(i, 2 + 2 * (i % 6), row + 3 * (i / 6));
    }

    public static bool Shows(this Stage stage, EEffect effect) =>
        stage.View.Effects.Playing.Any(one => one.Id == effect && one is { IsSeen: true, IsStopped: false });

    /// <summary>Returns a list that collects the sounds which the view plays from now on.</summary>
    public static List<string> Sounds(this Stage stage)
    {
        List<string> heard = [];
        stage.Core.Events.RegisterEventCallback<Simulation.Events.PlayGameSoundEventData>(sound => heard.Add(sound.SoundClipName));
        return heard;
    }
}
