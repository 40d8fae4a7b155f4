using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

public sealed record MatchPresentationOptions
{
    /// <summary>The names, colours and clothes of the players.</summary>
    public MatchViewOptions View { get; init; } = new();

    /// <summary>
    /// A hidden view that was created in an earlier frame. The caller disposes it. Null creates a new view from <see cref="View"/>.
    /// </summary>
    public MatchView? Board { get; init; }

    /// <summary>Null if the user can't play, as in a replay.</summary>
    public GamePadView.StConfig? Pad { get; init; } = new();

    /// <summary>
    /// The table rows of the parts that the interface shows. Null uses the parts that the mode lists; without a pad, these are the mode's
    /// parts for replays.
    /// </summary>
    public IReadOnlyList<int>? HudRows { get; init; }

    public IReadOnlyDictionary<int, PlayerSlotData> SlotsByPlaceIndex { get; init; } = new Dictionary<int, PlayerSlotData>();
    public MatchPushes? Server { get; init; }
    public Action? LeaveGameAction { get; init; }
    public ISuperSkillChoice? SuperSkills { get; init; }

    /// <summary>
    /// Shows the goal, the keys and the user's own pops and rescues. Lessons switch this off, because they explain these things themselves.
    /// </summary>
    public bool Explains { get; init; } = true;

    /// <summary>Shows the portrait and the stats of the user's player.</summary>
    public bool ShowsStats { get; init; } = true;

    /// <summary>The name of the music. Null keeps the music that is playing.</summary>
    public string? Music { get; init; }
}

/// <summary>
/// One match as the user experiences it: picture, interface, input, sounds, start and end. It updates its source once a frame by itself.
/// Most callers call <see cref="Begin"/> and wait for <see cref="Finished"/>. Scripts can also use its parts one by one.
/// </summary>
public sealed class MatchPresentation : IDisposable
{
    private readonly Host _host;
    private readonly IMatchSource _source;
    private readonly Stack<IDisposable> _parts = [];
    private readonly MatchBehindPanels _behindPanels;
    private readonly GameSoundPlayer _sounds;
    private readonly OwnPanels _own;
    private readonly Watching? _watching;
    private Routine? _show;
    private bool _isEnding;

    public MatchPresentation(Host host, IMatchSource source, MatchPresentationOptions options)
    {
        (_host, _source) = (host, source);
        Info = KivUIs.Instance.Open<ProxyData_InGameInfo>(UISlotType.kInGame_InGameInfo);
        View = options.Board ?? Own(new MatchView(host, source.Core, options.View with { StartsHidden = true }));
        _behindPanels = KivUIs.Instance.Object.Add<MatchBehindPanels>();
        _behindPanels.View = View;
        // Hides all marks at the edge of the screen. The parts of the interface then show those that the mode needs.
        foreach (var kind in Enum.GetValues<ENavigationType>())
            View.Guides.Show(kind, false);
        _sounds = Own(new GameSoundPlayer(View));
        Pad = options.Pad == null ? null : Own(new GamePadView(host, View, options.Pad));
        View.Fog.IsActivated = Pad != null;
        Ending = Own(new MatchEnding(host));
        var token = new HudToken(View, Info)
        {
            PadView = Pad,
            Server = options.Server,
            SlotsByPlaceIndex = options.SlotsByPlaceIndex,
            LeaveGameAction = options.LeaveGameAction,
            ChangeSpectateTarget = Pad == null ? null : Watch,
            RegisterResultUI = () => Ending.NeedToWaitResultUISystem = true,
            ReportResultUIFinished = () => Ending.NeedToWaitResultUISystem = false,
        };
        var mode = new ModeGoal(Core).Mode;
        Hud = Own(new MatchHud(token, options.HudRows ?? (Pad == null ? mode?.GameReplayUIs : mode?.GamePlayUIs) ?? []));
        if (Core.Type == EGameModeType.kJuggernaut)
            Hud.Add<JuggernautUISystem>();
        if (Pad != null && mode != null && Core.MyPlayer == null && !Hud.Has(EGameUISystemType.kObserver))
            Hud.Add<InGameObserverUISystem>(row: InGameObserverUISystem.DefaultRow);
        _own = Own(new OwnPanels(token, options.SuperSkills, options.Explains) { ShowsStats = options.ShowsStats });
        _watching = Hud.Has(EGameUISystemType.kObserver) ? null : Own(new Watching(host, View));
        StartShow = Own(new StartShow(token));
        if (options.Music != null)
            SoundClipController.Instance.PlayBGM(options.Music);
        EventSystem.Current?.UsesKeys = Pad == null;
        Own(host.On(FramePhase.Match, Update));
        if (Pad != null && options.Server == null)
            Own(new FocusPause(host));
    }

    /// <summary>Raised when the result has been shown. The board stays visible until this object is disposed.</summary>
    public event Action? Finished;

    /// <summary>Raised after an error in a frame. The error has been logged.</summary>
    public event Action? Failed;

    public GameCore Core => _source.Core;
    public MatchView View { get; }
    public ProxyData_InGameInfo Info { get; }
    public MatchHud Hud { get; }
    public GamePadView? Pad { get; }
    public StartShow StartShow { get; }
    public MatchEnding Ending { get; }

    /// <summary>
    /// Whether the interface and the pad are visible. They are hidden until the countdown is over, and again when the result is shown.
    /// </summary>
    public bool IsActivated
    {
        get => Hud.IsActivated;
        set
        {
            Hud.IsActivated = _own.IsActivated = value;
            Pad?.IsActivated = value;
        }
    }

    /// <inheritdoc cref="MatchPresentationOptions.ShowsStats"/>
    public bool ShowsStats
    {
        get => _own.ShowsStats;
        set => (_own.ShowsStats, _own.IsActivated) = (value, _own.IsActivated);
    }

    /// <summary>Runs the countdown, then starts the match and unlocks the user's input.</summary>
    /// <param name="seconds">The time until the match starts, if a server decides that. The start sequence is shortened to this time; 0
    /// skips it.</param>
    /// <param name="showsCountdown">False to wait for this time without the start sequence.</param>
    public void Begin(float seconds = StartShow.CountdownSeconds, bool showsCountdown = true)
    {
        _show?.Stop();
        _show = _host.StartRoutine(RunStart(seconds, showsCountdown));
    }

    /// <summary>
    /// Ends a match that gets no result. The countdown, the pad and the interface disappear, and the keys operate the menus again.
    /// </summary>
    public void Halt()
    {
        _show?.Stop();
        StartShow.Dispose();
        Pad?.Lock();
        IsActivated = false;
        TellOfEnd();
        EventSystem.Current?.UsesKeys = true;
    }

    public void Dispose()
    {
        _show?.Stop();
        _behindPanels.Destroy();
        while (_parts.TryPop(out var part))
            part.Dispose();
        EventSystem.Current?.UsesKeys = true;
        KivUIs.Instance.UnloadUI(UISlotType.kInGame_InGameInfo);
    }

    private T Own<T>(T part) where T : IDisposable
    {
        _parts.Push(part);
        return part;
    }

    private PlayerSlotData? Watch(Player player)
    {
        Core.Events.SendEvent(new ChangeSpectatorEventData(player.UID));
        View.Camera.Follow(player.UID);
        return Hud.Token.FindSlot(player);
    }

    private void Update()
    {
        if (_host.Clock.IsPaused)
            return;
        try
        {
            Update(_host.Clock.Delta);
        }
        catch (Exception error)
        {
            Debug.LogException(error);
            Failed?.Invoke();
        }
    }

    private void Update(float delta)
    {
        Pad?.Update();
        _source.Update(delta);
        _sounds.Update();
        Hud.Update(delta);
        _own.Update(delta);
        if (_isEnding)
            return;
        _watching?.Update();
        if (_source.End is not { } end)
            return;
        _isEnding = true;
        _show?.Stop();
        StartShow.Dispose();
        _show = _host.StartRoutine(RunEnd(end));
    }

    private void TellOfEnd()
    {
        // Closes an open question whether to leave the match, because it would cover the result.
        SharedOkCancelMessagebox.Instance.Flush();
        foreach (var system in Hud.Systems)
            system.OnMatchEnd();
    }

    private IEnumerator RunStart(float seconds, bool showsCountdown)
    {
        while (!showsCountdown && seconds > 0)
        {
            yield return null;
            seconds = StartShow.CountDown(seconds);
        }
        yield return StartShow.Run(seconds);
        _source.Start();
        IsActivated = true;
        Pad?.Unlock();
    }

    private IEnumerator RunEnd(MatchEnd end)
    {
        Pad?.Lock();
        Pad?.IsActivated = false;
        _own.IsActivated = false;
        TellOfEnd();
        // If the result can't be shown, the error is only logged, so that the user can still leave the match.
        yield return Ending.Run(end, Hud).Catch(static error => Debug.LogException(error));
        EventSystem.Current?.UsesKeys = true;
        Finished?.Invoke();
    }
}
