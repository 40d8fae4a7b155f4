using Kiv.Engine.Input;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

public enum ESpectateMode { kNot, kTeammates, kOtherPlayers }

/// <summary>
/// Lets a user who is out of the match, or never played in it, watch other players. When the user's own player returns, the camera goes
/// back to that player.
/// </summary>
[HudSystem(EGameUISystemType.kObserver)]
public sealed class InGameObserverUISystem : GameUISystem
{
    /// <summary>Used for spectators if the game mode doesn't list this part.</summary>
    public static readonly GamePlayUITable.GamePlayUIData DefaultRow = new()
    {
        Strings = ["GAMEMODE:WORD_SURVIVAL_DESC_5"], Flags = [true, false, false], Integers = [(int)ENicknameColorType.kTeamColor],
    };

    private readonly Dictionary<uint, int> _ranks = [];
    private InGameObserverUIView _view = null!;
    private ObserverInputController _input = null!;
    private List<Player> _targets = [];
    private ESpectateMode _mode;

    /// <summary>The player who is watched first: the one who popped the user, or the friend whom the user came to watch.</summary>
    private Player? _first;
    private bool _isListStale;
    private bool _isOver;

    /// <summary>The watched player. Null while the user watches nobody.</summary>
    public Player? Spectated { get; private set; }

    public void OnClickWatch(ESpectateMode mode)
    {
        _mode = mode == ESpectateMode.kTeammates ? mode : ESpectateMode.kOtherPlayers;
        _targets = _mode == ESpectateMode.kTeammates
            ? [.. Core.GetMyTeamPlayers().Where(static player => !player.IsMe)]
            : [.. Core.Players.OrderBy(player => player != _first)];
        _view.Show();
        ChangeSpectator(_targets.Find(IsAlive) ?? _targets.FirstOrDefault());
    }

    public void OnDeadWindowOpen() => _view.Hide();

    public override void OnMatchEnd()
    {
        _isOver = true;
        _view.Hide();
    }

    public override void Update(float delta)
    {
        if (_isOver || !IsActivated)
            return;
        if (Core.MyPlayer == null && _mode == ESpectateMode.kNot)
        {
            _first = FindFriend();
            _view.SetAsObserver(canQuit: Token.Server != null);
            OnClickWatch(ESpectateMode.kOtherPlayers);
        }
        if (_mode == ESpectateMode.kNot)
            return;
        if (Core.MyPlayer is { } me && IsAlive(me))
            SetAsControllableMode(me);
        else if (_view.IsShown)
            Follow();
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        if (row.Strings is not [var leaveMessage, ..])
            throw new ArgumentException("[InGameObserverUISystem] Param error - Strings[0]");
        if (row.Flags is not [var hasList, var canRevive, var isFeverOnly, ..])
            throw new ArgumentException($"[InGameObserverUISystem] Param error - Flags[{row.Flags.Count()}]");
        if (row.Integers is not [var nameColor, ..])
            throw new ArgumentException("[InGameObserverUISystem] Param error - Integer[0]");
        _view = new InGameObserverUIView(Token, (ENicknameColorType)nameColor, hasList, canRevive && Token.Server != null,
            new(Step, ChangeSpectator, Leave: () => Leave(isSure => AfterDeath.AskToLeave(Token, leaveMessage, isSure)),
                // A user who watches from a custom room also leaves the room.
                Quit: () => Leave(isSure => AfterDeath.Leave(QuitWatching, isSure && DataManager.User.CustomData.IsWatching))));
        _input = new ObserverInputController(Token.View.Host, Token.View)
        {
            PanningEnabled = Core.CurrentGameMode != GameMode.GM_CLASSIC && !Core.CurrentGameMode.IsZorevuroCoop()
                && !Token.View.Options.KeepsWholeBoard,
        };
        Listen<PlayerDeathEventData>(death => OnDeath(death, isFeverOnly));
        Listen<PlayerInitiallyDeadEventData>(_ => _isListStale = true);
        Listen<PlayerReviveEventData>(_ => _isListStale = true);
        Listen<RespawnEventData>(_ => _isListStale = true);
        Listen<PlayerSkillChangedEventData>(_ => _isListStale = true);
        Listen<PlayerLeftEventData>(_ => _isListStale = true);
    }

    /// <summary>
    /// The back key first closes the large map. It never leaves at once, because a moment ago it did something else in the match.
    /// </summary>
    private void Leave(Action<bool> leave)
    {
        var input = Token.View.Host.Input;
        var isBackKey = input.WasPressed(Key.Escape) || input.WasPressed(PadButton.East);
        if (isBackKey && Hud.Find<CentermapUISystem>() is { IsShown: true })
            Core.Events.SendEvent(new ActiveMinimapEventData(true));
        else
            leave(!isBackKey);
    }

    private void QuitWatching()
    {
        DataManager.Match.CustomData.Data.Value.ExitDuringGame = true;
        Hold(GameStageGamePlay.QuitRoom(new(), GameStageGamePlay.GoToLobby));
    }

    private Player? FindFriend()
    {
        var user = DataManager.User.CustomData;
        return user.IsWatching ? Core.Players.Find(player => Token.FindSlot(player)?.OpenId == user.WatchingTarget) : null;
    }

    private bool IsAlive(Player player) => player.State is not Player.PlayerDeadState && Core.IsPlayerExists(player.UID);

    private void OnDeath(PlayerDeathEventData death, bool isFeverOnly)
    {
        if (Core.CurrentGameMode.IsSurvival())
            _ranks.TryAdd(death.DeadPlayer.UID, Core.PlayerCount - _ranks.Count);
        _isListStale = true;
        if (death.DeadPlayer.IsMe && (!isFeverOnly || Core.EnabledFeverMode))
            _first = death.PlayerWhoKilled;
    }

    private void Follow()
    {
        _input.Update();
        if (Spectated is { } watched && !IsAlive(watched) && _targets.Exists(IsAlive))
            Step(1);
        if (_isListStale)
            ShowList();
        if (Spectated != null)
            _view.ShowValues(Spectated);
    }

    /// <summary>Watches the next or previous living player. If no other player is alive, it keeps the current one.</summary>
    private void Step(int direction)
    {
        var start = Spectated == null ? -1 : _targets.IndexOf(Spectated);
        var around = Enumerable.Range(1, _targets.Count).Select(steps => _targets[(start + direction * steps + 2 * _targets.Count) % _targets.Count]);
        ChangeSpectator(around.FirstOrDefault(IsAlive) ?? Spectated);
    }

    private void ChangeSpectator(Player? target)
    {
        Spectated = target;
        LetGoOfCamera();
        Core.Events.SendEvent(new ChangePlayerToSpectateEventData(target != null, target?.UID ?? 0));
        if (target != null)
            Token.ChangeSpectateTarget?.Invoke(target);
        _view.ShowTarget(target);
        ShowList();
    }

    /// <summary>
    /// Fills the list of players to watch. In a survival match the living players come first, then the popped ones by their rank.
    /// </summary>
    private void ShowList()
    {
        _isListStale = false;
        _targets.RemoveAll(player => !Core.IsPlayerExists(player.UID));
        if (Core.CurrentGameMode.IsSurvival())
            _targets = [.. _targets.OrderBy(GetRank).ThenBy(static player => player.UID)];
        _view.ShowList(_targets, Spectated);
    }

    /// <summary>
    /// Returns the rank of a player for the order of the list. Players who were popped before the user joined have no known rank, so they
    /// come last.
    /// </summary>
    private int GetRank(Player player) => _ranks.TryGetValue(player.UID, out var rank) ? rank : IsAlive(player) ? 0 : int.MaxValue;

    private void SetAsControllableMode(Player me)
    {
        (_mode, Spectated) = (ESpectateMode.kNot, null);
        LetGoOfCamera();
        Core.Events.SendEvent(new ChangePlayerToSpectateEventData(false, 0));
        Token.View.Camera.Follow(me.UID);
        // Resets the zoom, which the user may have changed while watching.
        Token.View.Camera.ReturnToPlayer();
        _view.Hide();
    }

    private void LetGoOfCamera()
    {
        _input.Clear();
        Token.View.Camera.IsSteered = false;
    }
}
