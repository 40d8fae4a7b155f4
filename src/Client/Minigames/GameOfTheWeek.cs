using Kiv.Client.Widgets;
using Kiv.Tables.Match;

namespace Kiv.Client.Minigames;

/// <summary>The minigame that the server chooses every week. Players try to beat their own record in it.</summary>
internal static class GameOfTheWeek
{
    private const int Difficulty = 2;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>The key of the text that explains the game.</summary>
    public static string HowToPlay => MinigameLoadingTutorialTable.GetTableRow(DataManager.User.ServerData.CurruentMiniGameType)?.Description ?? "";

    /// <summary>A text with the player's record. Empty before the first one.</summary>
    public static string Record =>
        DataManager.User.ServerData.MiniGameTopRecord.Value is > 0 and var record ? I18N.Format("MINIGAME:WORD_RECORD", record) : "";

    /// <summary>Starts the game. At its end the player returns to the current screen.</summary>
    public static void Play() => Server.SendCSSCStartMiniGame(UISceneManager.IfStillHere<SCStartMiniGame>(static game =>
    {
        if (Tell.Succeeded(game.result, 2))
            UISceneManager.MoveNext(StageEnum.kMinigame, new GameStageMinigame.MinigameStageOption
            {
                MinigameType = (Minigame.EMinigameType)game.mini_game_type, Difficulty = Difficulty, OnFinished = Report,
            });
    }, otherwise: static () => Server.SendCSSCFinishMiniGame(new())));

    private static void Report(Minigame game)
    {
        var (score, before) = (game.Score, DataManager.User.ServerData.MiniGameTopRecord.Value);
        Server.SendCSSCFinishMiniGame(new() { score = score }, reply =>
        {
            if (Tell.Succeeded(reply.result, 2))
                Tell.Words(I18N.Format(score > before ? "MINIGAME:MSG_NEW_RECORD" : "BINGO:MSG_RESULT_MY_SCORE", score), 3, isModal: false);
        });
    }
}
