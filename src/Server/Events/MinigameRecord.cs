namespace Kiv.Server;

/// <summary>
/// An account's best score in the minigame of the week. It pays nothing, since the server can't check the scores that clients report.
/// </summary>
[Stored("minigame-record")]
public sealed class MinigameRecord
{
    /// <summary>The number of minigames for one player. Their types count from 1.</summary>
    private const int Games = 4;

    /// <summary>The best scores by type of game.</summary>
    public Dictionary<int, long> Best { get; set; } = [];

    /// <summary>The type of the game that the player has started but not finished.</summary>
    public int? Playing { get; set; }

    private static int GameOfTheWeek(Call call) => 1 + (call.Calendar.Week.Number % Games + Games) % Games;

    [Listener]
    private static void Describe(Call call, LoggedIn login)
    {
        var game = login.User.mini_game_type = GameOfTheWeek(call);
        login.User.mini_game_top_record = login.Account.Get<MinigameRecord>().Best.GetValueOrDefault(game);
    }

    [Handler(MaintenanceContent.MC_MINI_GAME)]
    private static SCStartMiniGame Start(Call call, CSStartMiniGame request)
    {
        var (record, game) = (call.Me.Get<MinigameRecord>(), GameOfTheWeek(call));
        record.Playing = game;
        SoloActivity.Begin(call.Me, PlayerStatus.PS_MINI_GAME_PLAY);
        return new() { mini_game_type = game, top_record = record.Best.GetValueOrDefault(game) };
    }

    [Handler(MaintenanceContent.MC_MINI_GAME)]
    private static SCFinishMiniGame Finish(Call call, CSFinishMiniGame request)
    {
        var record = call.Me.Get<MinigameRecord>();
        Refusal.If(request.score < 0 || record.Playing == null, EC_WRONG_ARGUMENT);
        var game = record.Playing.Value;
        record.Playing = null;
        SoloActivity.End(call.Me);
        record.Best[game] = Math.Max(record.Best.GetValueOrDefault(game), request.score);
        return new() { mini_game_type = game, top_record = record.Best[game] };
    }
}
