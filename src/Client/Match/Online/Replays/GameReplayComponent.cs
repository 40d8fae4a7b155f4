using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// Plays one replay on the screen. Call <see cref="Create"/>, <see cref="Initialize"/> and then <see cref="Play"/>. The scale of the host's
/// clock sets the speed and pauses the replay.
/// </summary>
public sealed partial class GameReplayComponent : IMatchSource, IDisposable
{
    private const float FocusZoom = 2.5f;
    private const float ZoomSeconds = 0.3f;
    private const float SkipStep = 0.1f;

    private readonly StPlayConfigure _playOptions;
    private Host? _host;
    private float _timeScaleAtEnter = 1;
    private bool _isTimeScaleSpecified;
    private uint? _focus;
    private Action? _onComplete;
    private Action<Exception>? _onError;

    private GameReplayComponent(GameReplayContext replayContext, StPlayConfigure configuration)
    {
        ReplayContext = replayContext;
        GameReplayer = new(replayContext);
        _playOptions = configuration;
    }

    public GameReplayContext ReplayContext { get; }
    public GameReplayContext.Replayer GameReplayer { get; }
    public GameReplayContext.StMetaInfo ReplayMetaInfo => ReplayContext.MetaInfo;

    /// <summary>The core and the presentation exist after <see cref="Initialize"/> has been called.</summary>
    public RemoteGameCore GameLogic { get; private set; } = null!;

    public MatchPresentation Presentation { get; private set; } = null!;

    /// <summary>
    /// A replay doesn't contain the result. The caller sets the result when the replay is over, and the presentation then shows it.
    /// </summary>
    public MatchEnd? End { get; set; }

    public bool IsDisposed { get; private set; }

    GameCore IMatchSource.Core => GameLogic;

    private bool IsOver => _playOptions.EndTimeInMs is { } end ? GameReplayer.ElapsedTimeInMs >= end : !ReplayContext.HasMessages || IsOut;

    /// <summary>
    /// In the old survival modes the replay ends when its player is out, and with a partner when both are. In the present ones the players
    /// see the match to its end, and so does the replay.
    /// </summary>
    private bool IsOut =>
        ReplayMetaInfo.GameMode is GameMode.GM_SURVIVAL_INDIV or GameMode.GM_SURVIVAL_INDIV_CUSTOM
            or GameMode.GM_SURVIVAL_TEAM or GameMode.GM_SURVIVAL_TEAM_CUSTOM
        && GameLogic.MyPlayer is { } me && GameLogic.Players.TrueForAll(player => player.Team != me.Team || player.State is Player.PlayerDeadState);

    public static GameReplayComponent Create(GameReplayContext replayContext, StPlayConfigure configuration = default)
    {
        configuration.AssertIfInvalid();
        return new(replayContext, configuration);
    }

    /// <summary>Creates a core in the state at the start of the recording. It receives its messages from the replayer.</summary>
    /// <exception cref="FormatException">The recording doesn't contain a complete match.</exception>
    public static RemoteGameCore CreateGame(GameReplayContext.Replayer replayer, string mapJson)
    {
        var (meta, init) = (replayer.Context.MetaInfo, replayer.Context.InitializerToken);
        if (init?.match_snapshot == null || meta.SlotInfos == null)
            throw new FormatException("the replay has no beginning");
        var core = RemoteGameCore.Create(mapJson, InGameConfigTable.Get()!, meta.MapID);
        try
        {
            core.SubscribeSessionMessagesFrom(replayer);
            var configure = RemoteGameCore.Configure(meta.GameMode, init) with
            {
                SuperSkillChargeSpeedRatio = meta.MatchConfig.SuperSkillChargeSpeedRatio,
                BasicSkillChargeSpeedRatio = meta.MatchConfig.BasicSkillChargeSpeedRatio,
                ScoringMatchType = meta.MatchConfig.ScoringMatchType,
            };
            core.SetUp(configure, init, slot => Math.Max(0, Array.Find(meta.SlotInfos, info => info.UID == slot).CharacterID), meta.MySlotIndex, true);
        }
        catch (Exception error)
        {
            core.Dispose();
            throw new FormatException($"the replay's players make no match: {error.Message}", error);
        }
        replayer.Start(core.PlayStart);
        core.SetCurrentTimeGetterDelegate(() => replayer.ElapsedTimeInSec);
        return core;
    }

    /// <summary>
    /// Creates the match and its presentation. The clothes and the music come from the replay, and there is no pad. The team colours also
    /// come from the replay unless the options set them. All other options are used as they are.
    /// </summary>
    /// <exception cref="FormatException">The recording doesn't contain a complete match.</exception>
    /// <exception cref="FileNotFoundException">The map of the recording doesn't exist here, or it has changed since.</exception>
    public void Initialize(Host host, GameMapManager maps, MatchPresentationOptions? options = null)
    {
        ObjectDisposedException.ThrowIf(IsDisposed, this);
        if (_host != null)
            throw new InvalidOperationException("GameReplayComponent is already initialized");
        (_host, _timeScaleAtEnter) = (host, host.Clock.Scale);
        GameLogic = CreateGame(GameReplayer, FindMap(maps));
        var seated = ReplayMetaInfo.SlotInfos.Where(info => info.UID >= 0 && GameLogic.IsPlayerExists((uint)info.UID) && info.CharacterID >= 0).ToList();
        options ??= new();
        Presentation = new(host, this, options with
        {
            Pad = null,
            Music = MapsTable.GetTableRow(ReplayMetaInfo.MapID)?.BGM,
            View = options.View with
            {
                // The recording doesn't contain the colours of single players.
                TeamColorData = options.View.TeamColorData != default ? options.View.TeamColorData : TeamColorHelper.CalculateTeamColors(
                    ReplayMetaInfo.GameMode, seated.Select(info => (PlayerSlotData)info), ReplayMetaInfo.MySlotIndex, isTreasureIsland: false),
                Slots = [.. seated.Select(info => (options.View.Slots.FirstOrDefault(slot => slot.UID == info.UID) ?? new((uint)info.UID)) with
                {
                    PartIDs = info.Equipments ?? [],
                })],
            },
        });
    }

    public IDisposable Play(Action onComplete, Action<Exception> onError)
    {
        ObjectDisposedException.ThrowIf(IsDisposed, this);
        if (_onComplete != null)
            throw new InvalidOperationException("Play can be triggered only once");
        (_onComplete, _onError) = (onComplete, onError);
        Presentation.Begin(seconds: 0);
        return this;
    }

    /// <summary>Sets the speed of the replay; 0 pauses it. Afterwards the speeds of the single parts are ignored.</summary>
    public void SetTimeScale(float timeScale) => (_host!.Clock.Scale, _isTimeScaleSpecified) = (timeScale, true);

    public void UnsetTimeScale() => _isTimeScaleSpecified = false;

    public void RestoreTimeScale() => _host?.Clock.Scale = _timeScaleAtEnter;

    public void Dispose()
    {
        if (IsDisposed)
            return;
        IsDisposed = true;
        RestoreTimeScale();
        Presentation?.Dispose();
        GameLogic?.Dispose();
        GameReplayer.Dispose();
    }

    void IMatchSource.Start() => GameLogic.Start(GameLogic.PlayStart);

    void IMatchSource.Update(float delta)
    {
        if (GameLogic is not { HasStarted: true, IsFinished: false })
            return;
        try
        {
            Advance(delta);
            if (!IsOver)
                return;
        }
        catch (Exception error)
        {
            GameLogic.Finish();
            _onError.SafeInvoke(error);
            return;
        }
        GameLogic.Finish();
        GameLogic.Update(0);
        _onComplete.SafeInvoke();
    }

    private void Advance(float delta)
    {
        var (step, scale) = _isTimeScaleSpecified ? new(delta, _host!.Clock.Scale) : _playOptions.GetTimeDelta(GameReplayer.ElapsedTimeInSec, delta);
        _host!.Clock.Scale = scale;
        if (step > GameConfig.StopMovingAfterInSec)
            Presentation.View.Skip(() => Skip(step));
        else
            Run(step, delta);
        if (!_playOptions.TryGetEntry(GameReplayer.ElapsedTimeInSec, out var window) || window.FocusPlayerUID == _focus)
            return;
        _focus = window.FocusPlayerUID;
        var camera = Presentation.View.Camera;
        camera.Zoom(_focus == null ? 1 : FocusZoom, ZoomSeconds, EJOVEasingType.kBackOut);
        if (_focus is { } uid)
            camera.Follow(uid);
        else
            camera.StopFollowing();
    }

    private void Skip(float seconds)
    {
        for (; seconds > 0; seconds -= SkipStep)
            Run(MathF.Min(seconds, SkipStep), SkipStep);
        Run(0, 0);
    }

    private void Run(float step, float delta)
    {
        GameReplayer.Update(step);
        GameLogic.Update(Math.Min(delta, GameConfig.StopMovingAfterInSec));
    }

    /// <summary>
    /// Finds the map of the replay. Its name comes from another player's file, but the map manager only accepts names without a path.
    /// </summary>
    private string FindMap(GameMapManager maps)
    {
        var name = Path.GetFileNameWithoutExtension(ReplayMetaInfo.MapName) ?? "";
        var hash = ReplayMetaInfo.MapHash ?? [];
        try
        {
            if (maps.TryGetMapFileAuto(name, hash, out var map))
                return map;
        }
        catch (Exception error) when (error is ArgumentException or FileNotFoundException)
        {
            // Neither of the two attempts has found the map.
        }
        throw new FileNotFoundException($"map patch failed: {name} ({Convert.ToHexString(hash)})");
    }
}
