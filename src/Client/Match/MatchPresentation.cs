using System.Collections;
using Kiv.Client.Widgets;
using Kiv.Engine.Ui;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.Match;

public sealed record MatchPresentationOptions
{
    /// <summary>Names, colours and what is worn.</summary>
    public MatchViewOptions View { get; init; } = new();

    /// <summary>A hidden view that was made in an earlier frame, and that its maker disposes; null to make one with <see cref="View"/>.</summary>
    public MatchView? Board { get; init; }

    /// <summary>Null where nobody can play, as in a replay.</summary>
    public GamePadView.StConfig? Pad { get; init; } = new();

    /// <summary>Rows of the table of HUD parts; null for the mode's own: those for replays when there is no pad.</summary>
    public IReadOnlyList<int>? HudRows { get; init; }

    public IReadOnlyDictionary<int, PlayerSlotData> SlotsByPlaceIndex { get; init; } = new Dictionary<int, PlayerSlotData>();
    public MatchPushes? Server { get; init; }
    public Action? LeaveGameAction { get; init; }
    public ISuperSkillChoice? SuperSkills { get; init; }

    /// <summary>Shows the goal, the keys and the user's own pops and rescues; lessons explain these themselves.</summary>
    public bool Explains { get; init; } = true;

    /// <summary>The portrait and values of the own player.</summary>
    public bool ShowsStats { get; init; } = true;

    /// <summary>A sound clip; null leaves the music as it is.</summary>
    public string? Music { get; init; }
}

/// <summary>
/// One match as the user meets it: picture, interface, input, sounds, start and end. It runs its source once a frame by itself.
/// A host calls <see cref="Begin"/> and waits for <see cref="Finished"/>; a script takes the pieces one by one.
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
        // The parts of the interface switch on the marks that their mode has.
        foreach (var kind in Enum.GetValues<ENavigationType>())
            View.Guides.Show(kind, false);
        _sounds = Own(new GameSoundPlayer(View));
        Pad = options.Pad == null ? null : Own(new GamePadView(host, View, options.Pad));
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
        if (Pad != null && Core.MyPlayer == null && !Hud.Has(EGameUISystemType.kObserver))
            Hud.Add<InGameObserverUISystem>(row: InGameObserverUISystem.DefaultRow);
        _own = Own(new OwnPanels(token, options.SuperSkills, options.Explains) { ShowsStats = options.ShowsStats });
        _watching = Hud.Has(EGameUISystemType.kObserver) ? null : Own(new Watching(host, View));
        StartShow = Own(new StartShow(token));
        if (options.Music != null)
            SoundClipController.Instance.PlayBGM(options.Music);
        EventSystem.Current?.UsesKeys = Pad == null;
        Own(host.On(FramePhase.Match, Update));
    }

    /// <summary>The result has been shown; the board stays until this is disposed.</summary>
    public event Action? Finished;

    /// <summary>A frame has thrown; the error is logged.</summary>
    public event Action? Failed;

    public GameCore Core => _source.Core;
    public MatchView View { get; }
    public ProxyData_InGameInfo Info { get; }
    public MatchHud Hud { get; }
    public GamePadView? Pad { get; }
    public StartShow StartShow { get; }
    public MatchEnding Ending { get; }

    /// <summary>Whether the interface and the pad are shown; off until the countdown is over and again at the result.</summary>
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

    /// <summary>Counts down, starts the source and lets the user play.</summary>
    /// <param name="seconds">Until the start, where a server sets it; the show is joined that far from its end, and 0 skips it.</param>
    /// <param name="before">Runs first, such as a card with the rules.</param>
    public void Begin(float seconds = StartShow.CountdownSeconds, IEnumerator? before = null)
    {
        _show?.Stop();
        _show = _host.StartRoutine(RunStart(seconds, before));
    }

    /// <summary>For a match that breaks off without a result: the countdown, the pad and the interface go, and the keys work the menus again.</summary>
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
        // The question whether to leave would hide the result.
        SharedOkCancelMessagebox.Instance.Flush();
        foreach (var system in Hud.Systems)
            system.OnMatchEnd();
    }

    private IEnumerator RunStart(float seconds, IEnumerator? before)
    {
        if (before != null)
            yield return before;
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
        // A result that fails to show must not keep the user in a match that is over.
        yield return Ending.Run(end, Hud).Catch(static error => Debug.LogException(error));
        EventSystem.Current?.UsesKeys = true;
        Finished?.Invoke();
    }
}
