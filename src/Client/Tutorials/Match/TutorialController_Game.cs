using System.Collections;
using System.Text.Json;
using Kiv.Client.Match;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using R3;

namespace Kiv.Client.Tutorials;

/// <summary>The settings of a match that a script plays.</summary>
public sealed record LessonSetup
{
    /// <summary>The match doesn't end after this time. It only decides when waves of bubbles and the last phase begin.</summary>
    public float GameDuration { get; init; } = 180;

    public EGameModeType GameType { get; init; } = EGameModeType.kRevival;
    public GameMode TargetMode { get; init; } = GameMode.GM_STANDARD;
    public ScoringMatchType ScoringMatchType { get; init; }

    /// <summary>True if the match must wait until <see cref="TutorialController_Game.StartGameLogic"/> is called.</summary>
    public bool StartLater { get; init; }

    /// <summary>The names above the players' heads. The UIDs are numbered from 0 in the order in which the players are added.</summary>
    public IReadOnlyDictionary<uint, string> UIDToName { get; init; } = new Dictionary<uint, string>();

    /// <summary>Changes the constants of this match only.</summary>
    public Action<InGameConfigTable.InGameData>? Rules { get; init; }
}

/// <summary>A match on this computer that a script controls. Players only score, return or win if the script says so.</summary>
/// <param name="flow">The component that runs the routines of this object.</param>
public sealed partial class TutorialController_Game(Component flow, TutorialController_UI ui, ulong seed) : IMatchSource, IDisposable
{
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

    /// <summary>Whether the players have their signs above them during play, such as marks and calls.</summary>
    public bool ShowsSigns { get; set; } = true;

    /// <summary>False pauses the match and its clock. Everything else keeps running.</summary>
    public bool GameCoreUpdate { get; set; } = true;

    public bool IsGameTimeOver => _gameTimer <= 0;

    /// <summary>Created when it is first used. It only reports events that happen after that.</summary>
    public GameTipEventProvider TipEvents => _tips ??= new(GameLogic);

    GameCore IMatchSource.Core => GameLogic;
    MatchEnd? IMatchSource.End => null;

    private Host Host => flow.Host;
    private ProxyData_InGameInfo Info => Presentation.Info;

    /// <summary>
    /// Shows a loading screen. It disappears when the match has loaded and the minimum time is over, or at the latest when the countdown
    /// starts.
    /// </summary>
    /// <param name="isForBeginner">True to show the page with the basics of the game instead of a tip.</param>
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

    /// <summary>Shows the arrival of the players and the countdown, and ends after it.</summary>
    public IEnumerator GameStartCountdown()
    {
        _loading?.Dispose();
        yield return Presentation.StartShow.Run();
        ShowCharactersManually();
        yield return Wait.Seconds(0.9f);
    }

    /// <summary>Starts without a countdown. The players, the buttons and the panels appear at once.</summary>
    public void ShowCharactersManually()
    {
        SpriteView.ShowPlayers(withEffect: false);
        HideLatecomers();
        SpriteView.Players.ShowsSigns &= ShowsSigns;
        Presentation.IsActivated = true;
    }

    public PlayerView GetPlayerView(Player player) => SpriteView.Players.Find(player.UID)!;

    /// <summary>Shows a clock that counts down from this time, as soon as the match has started. It doesn't depend on the clock of the match.</summary>
    public void TimeUIActivate(float gameTime)
    {
        (_gameTimer, Info.TimeActive.Value) = (gameTime, true);
        ShowTime(gameTime);
    }

    public void SetGameCoreTime(float time) => GameLogic.AdvanceTime(time - GameLogic.UnbufferedCurrentTime);

    /// <summary>
    /// Repeats some waves of bubbles that the map defines. It sets the clock of the match to a moment shortly before the first of them. A
    /// negative index ends all waves.
    /// </summary>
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
        IsOver = true;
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
        if (!GameCoreUpdate)
            return;
        GameLogic.Update(delta);
        _tips?.Update();
        if (GameLogic.HasStarted && (_gameTimer -= delta) is { } left)
            ShowTime(left);
    }

    private void ShowTime(float seconds) => Info.RemainTime.Value = TimerUISystem.Format(TimerUISystem.SecondsOf(seconds));
}
