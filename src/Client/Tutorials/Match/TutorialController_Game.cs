using System.Collections;
using System.Text.Json;
using Kiv.Client.Match;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>What kind of match a script plays.</summary>
public sealed record LessonSetup
{
    /// <summary>Doesn't end the match; it only times the waves and the fever phase.</summary>
    public float GameDuration { get; init; } = 180;

    public EGameModeType GameType { get; init; } = EGameModeType.kRevival;
    public GameMode TargetMode { get; init; } = GameMode.GM_STANDARD;
    public ScoringMatchType ScoringMatchType { get; init; }

    /// <summary>The match waits for <see cref="TutorialController_Game.StartGameLogic"/>.</summary>
    public bool StartLater { get; init; }

    /// <summary>Over the heads; UIDs count from 0 in the order of summoning.</summary>
    public IReadOnlyDictionary<uint, string> UIDToName { get; init; } = new Dictionary<uint, string>();

    /// <summary>Changes the numbers of this match alone.</summary>
    public Action<InGameConfigTable.InGameData>? Rules { get; init; }
}

/// <summary>A match on this machine without a referee: nobody scores, comes back or wins unless the script says so.</summary>
/// <param name="flow">Runs the controller's routines.</param>
public sealed partial class TutorialController_Game(Component flow, TutorialController_UI ui, ulong seed = 1) : IMatchSource, IDisposable
{
    /// <summary>After a long frame the match runs a little slower rather than jump.</summary>
    private const float LongestTick = 1 / 20f;

    private readonly CompositeDisposable _disposables = [];
    private LoadingUI? _loading;
    private MatchPresentation? _presentation;
    private ProxyData_TutorialUI _tutorialUI = null!;
    private GameTipEventProvider? _tips;
    private float? _gameTimer;

    public SingleGameCore GameLogic { get; } = new(new SimEnvironment(seed));
    public MatchPresentation Presentation => _presentation ?? throw new InvalidOperationException("The match isn't loaded yet.");
    public MatchView SpriteView => Presentation.View;
    public GamePadView PadView => Presentation.Pad!;
    public List<Player> Players => GameLogic.Players;

    /// <summary>When false, the match and its clock are paused while everything else keeps running.</summary>
    public bool GameCoreUpdate { get; set; } = true;

    public bool IsGameTimeOver => _gameTimer <= 0;

    /// <summary>Created on first use, and reports events from then on.</summary>
    public GameTipEventProvider TipEvents => _tips ??= new(GameLogic);

    GameCore IMatchSource.Core => GameLogic;
    MatchEnd? IMatchSource.End => null;

    private Host Host => flow.Host;
    private ProxyData_InGameInfo Info => Presentation.Info;
    private float Tick => MathF.Min(Host.Clock.Delta, LongestTick);

    /// <summary>It goes when the match is loaded and its time is over, or with the countdown.</summary>
    /// <param name="isForBeginner">The page that teaches the basics, in place of a tip.</param>
    public void ShowLoadingUI(int duration = 0, bool isForBeginner = false) => _disposables.Add(
        _loading ??= isForBeginner ? LoadingUIWithTutorial.Create(LoadingUIWithTutorial.BasicPage, duration) : LoadingUIForTutorial.Create(duration));

    public IEnumerator WaitUntilLoadingUIDone()
    {
        while (_loading is { IsDisposed: false })
            yield return null;
    }

    public void LoadGame(JsonElement map, LessonSetup setup)
    {
        var constants = InGameConfigTable.Get()!.Copy();
        setup.Rules?.Invoke(constants.InGame);
        GameLogic.LoadMap(map, constants);
        StartRebirthUI(seconds: 0);
        GameLogic.Initialize(GameCore.StInitializerConfigure.Default with
        {
            GameDuration = setup.GameDuration, GameType = setup.GameType, CurrentGameMode = setup.TargetMode, ScoringMatchType = setup.ScoringMatchType,
        });
        _presentation = new MatchPresentation(Host, this, new()
        {
            View = new() { Names = setup.UIDToName }, HudRows = [], Explains = false, ShowsStats = false,
        });
        _presentation.StartShow.ShowsRule = false;
        _presentation.StartShow.OnStep += _ => HideLatecomers();
        _marks = new SceneObject("Marks", SpriteView.Root).Add<BoardMarks>();
        _tutorialUI = KivUIs.Instance.Open<ProxyData_TutorialUI>(UISlotType.kTutorial_Main);
        _loading?.IsLoadingFinished = true;
        if (!setup.StartLater)
            StartGameLogic();
    }

    public void StartGameLogic() => GameLogic.Start(0);

    /// <summary>The players arrive, and the show counts down to its end.</summary>
    public IEnumerator GameStartCountdown()
    {
        _loading?.Dispose();
        yield return Presentation.StartShow.Run();
        ShowCharactersManually();
        yield return Wait.Seconds(0.9f);
    }

    /// <summary>Begins without a countdown: players, pad and panels are there at once.</summary>
    public void ShowCharactersManually()
    {
        SpriteView.ShowPlayers(withEffect: false);
        HideLatecomers();
        Presentation.IsActivated = true;
    }

    public PlayerView GetPlayerView(Player player) => SpriteView.Players.Find(player.UID)!;

    /// <summary>Shows a clock of the script's own, which counts down from now.</summary>
    public void TimeUIActivate(float gameTime)
    {
        (_gameTimer, Info.TimeActive.Value) = (gameTime, true);
        ShowTime(gameTime);
    }

    public void SetGameCoreTime(float time) => GameLogic.AdvanceTime(time - GameLogic.UnbufferedCurrentTime);

    /// <summary>Plays some of the map's waves again: the clock is put just before the first. An index outside the list ends all waves.</summary>
    public void ResetSpoutWaveDataListAndCoreTime(int beginIndex, int count)
    {
        var waves = beginIndex < 0 ? [] : GameLogic.GetSortedSpoutWaveDataList.Skip(beginIndex).Take(count).ToList();
        GameLogic.Events.SendEvent(new ResetSpoutWaveEventData(waves));
        if (waves.Count == 0)
            return;
        var left = waves.Find(static wave => wave.TimePct >= 0)?.TimePct ?? 0;
        SetGameCoreTime(Math.Max(0, (1 - left) * GameLogic.GameDuration - GameLogic.GameModeConfig.CloverSpoutChargeTime / 1000f));
    }

    public void StartFeverMode(EFeverModeReason reason)
    {
        if (reason == EFeverModeReason.kNone || Presentation.Hud.Find<FeverModeUISystem>() != null)
            return;
        Presentation.Hud.Add<FeverModeUISystem>().StartFeverMode();
        if (reason != EFeverModeReason.kTime)
            return;
        Info.FeverTimeWarningEffectActive.Value = true;
        SoundClipController.Instance.PlayFXClip("fire_alarm");
    }

    public void Dispose()
    {
        _disposables.Dispose();
        KivUIs.Instance.UnloadUI(_tutorialUI);
        _presentation?.Dispose();
        _presentation = null;
        GameLogic.Dispose();
    }

    void IMatchSource.Start() => StartGameLogic();

    void IMatchSource.Update(float delta)
    {
        PlaceObjective();
        UpdateTick(delta);
        if (!GameCoreUpdate)
            return;
        GameLogic.Update(Tick);
        _tips?.Update();
        if ((_gameTimer -= delta) is { } left)
            ShowTime(left);
    }

    private void ShowTime(float seconds) => Info.RemainTime.Value = TimerUISystem.Format((int)Math.Max(0, seconds));
}
