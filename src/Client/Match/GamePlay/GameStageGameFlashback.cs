namespace Kiv.Client.Match;

/// <summary>Plays the moments that <see cref="GamePlayData"/> holds, and goes on to the result; a recording that fails is skipped.</summary>
[Stage(StageEnum.kGameFlashback)]
public sealed class GameStageGameFlashback : GameStage
{
    public GameReplayComponent? Replayer { get; private set; }

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        var data = DataManager.GamePlay.CustomData;
        try
        {
            Replayer = GameReplayComponent.Create(GameReplayContext.ParseProtobuf(data.FlashbackPlayData ?? []), data.FlashbackPlayConfigure);
            Replayer.Initialize(Host, MatchFiles.OpenMaps(Host), new() { HudRows = [], Explains = false, ShowsStats = false });
            Replayer.Play(GoToResult, Skip);
        }
        catch (Exception error) when (error is FormatException or ArgumentException or FileNotFoundException)
        {
            Skip(error);
        }
    }

    public override void ExitStage()
    {
        base.ExitStage();
        Replayer?.Dispose();
        Replayer = null;
    }

    private static void Skip(Exception error)
    {
        Debug.LogWarning($"The flashback can't be played: {error.Message}");
        GoToResult();
    }

    private static void GoToResult()
    {
        if (!UISceneManager.MoveNext(StageEnum.kGameScoreResult))
            UISceneManager.Rewind(StageEnum.kLobby);
    }
}
