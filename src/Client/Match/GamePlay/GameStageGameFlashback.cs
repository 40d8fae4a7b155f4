namespace Kiv.Client.Match;

/// <summary>
/// Plays the best moments that <see cref="GamePlayData"/> holds, then goes on to the result. A recording that fails to play is skipped.
/// </summary>
[Stage(StageEnum.kGameFlashback)]
public sealed class GameStageGameFlashback : GameStage
{
    private ProxyData_Flashback? _view;

    public GameReplayComponent? Replayer { get; private set; }

    public override void EnterStage(StageContext? context)
    {
        base.EnterStage(context);
        var data = DataManager.GamePlay.CustomData;
        var cast = new MatchCast(DataManager.Match.CustomData.BackUpData);
        try
        {
            Replayer = GameReplayComponent.Create(GameReplayContext.ParseProtobuf(data.FlashbackPlayData ?? []), data.FlashbackPlayConfigure);
            Replayer.Initialize(Host, MatchFiles.OpenMaps(Host), new() { View = cast.ToViewOptions(), HudRows = [], Explains = false, ShowsStats = false });
            // The camera is so close that names and numbers would cover the players. The line at the top names the star.
            Replayer.Presentation.View.Players.ShowsSigns = false;
            Replayer.Play(GoToResult, Skip);
        }
        catch (Exception error) when (error is FormatException or ArgumentException or FileNotFoundException)
        {
            Skip(error);
            return;
        }
        _view = KivUIs.Instance.Open<ProxyData_Flashback>(UISlotType.kInGame_Flashback);
        _view.Star.Value = cast.Slots.Find(slot => slot.UID == data.FlashbackPlayConfigure.Entries?[0].FocusPlayerUID)?.Name;
        _view.SkipButton.Value = GoToResult;
    }

    public override void ExitStage()
    {
        base.ExitStage();
        Replayer?.Dispose();
        _view?.Unload();
        (Replayer, _view, DataManager.GamePlay.CustomData.FlashbackPlayData) = (null, null, null);
    }

    public override bool TakeBackKey()
    {
        GoToResult();
        return true;
    }

    private void Skip(Exception error)
    {
        Debug.LogWarning($"The flashback can't be played: {error.Message}");
        GoToResult();
    }

    /// <summary>
    /// Does nothing if the stage is already about to change. A double click, or a click at the end of the film, would otherwise show the whole
    /// result from its beginning.
    /// </summary>
    private void GoToResult()
    {
        if (UISceneManager.GetLastScene() != this)
            return;
        if (!UISceneManager.Rewind(StageEnum.kGameScoreResult) && !UISceneManager.MoveNext(StageEnum.kGameScoreResult))
            UISceneManager.Rewind(StageEnum.kLobby);
    }
}

public sealed class ProxyData_Flashback : ProxyData
{
    public readonly ButtonField SkipButton = new();

    /// <summary>The name of the player whose moments these are.</summary>
    public readonly StringField Star = new();
}
