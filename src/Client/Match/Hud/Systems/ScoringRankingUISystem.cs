using Kiv.Engine.Ui;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using R3;

namespace Kiv.Client.Match;

/// <summary>
/// A list of players ordered by score. When it is folded, it shows the leader, the user and the players next to the user. A click unfolds the
/// list to the best eight players.
/// </summary>
[HudSystem(EGameUISystemType.kRankingBoard)]
public sealed class ScoringRankingUISystem : GameUISystem
{
    private const int MIN_SLOT_COUNT = 4;

    private readonly HashSet<uint> _out = [], _left = [];
    private ProxyData_RankingScoreboard _model = null!;
    private ENicknameColorType _nameColor;
    private bool _isCollapsed = true;

    public override bool IsActivated
    {
        get => _model.Shown;
        set => _model.Shown.Value = value;
    }

    public override void Update(float delta)
    {
        // Tab moves the focus in a menu over the match, but not between the buttons of a user who watches. The arrows lead there.
        var isWatching = Token.PadView == null || Hud.Find<InGameObserverUISystem>() is { Spectated: not null };
        EventSystem.Current?.UsesTab = !IsActivated || !isWatching;
        if (IsActivated && (isWatching || EventSystem.Current is not { UsesKeys: true }) && Token.View.Host.Input.WasTabPressed())
            Fold();
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        if (row.Integers is not [var nameColor, ..])
            throw new ArgumentException("[ScoringRankingUISystem] Param error - Integers");
        _nameColor = (ENicknameColorType)nameColor;
        _model = Info.RankingScoreboardHolder.Open<ProxyData_RankingScoreboard>();
        _model.BoardButton.OnPointerDown = Fold;
        Hold(Disposable.Create(static () => EventSystem.Current?.UsesTab = true));
        Listen<ScoreInfoEventData>(_ => HandleView());
        Listen<PlayerDeathEventData>(death => Note(death.DeadPlayer, death.IsPermanentDeathEvent));
        Listen<PlayerInitiallyDeadEventData>(death => Note(death.DeadPlayer, death.IsPermanentDeathEvent));
        Listen<PlayerReviveEventData>(revive => Note(revive.RevivePlayer, isOut: false));
        Hold(Token.Server?.Quits.Subscribe(quit =>
        {
            _left.Add((uint)quit.id);
            HandleView();
        }));
        HandleView();
    }

    private void Note(Player player, bool isOut)
    {
        if (isOut ? _out.Add(player.UID) : _out.Remove(player.UID))
            HandleView();
    }

    private void HandleView()
    {
        var players = Core.Players.OrderBy(player => Core.GetUserScore(player.UID)).Reverse().ToList();
        // The folded list always contains the user's row, even if the user isn't among the best eight players.
        var me = players.FindIndex(static player => player.IsMe);
        var first = Math.Clamp(me - 1, 1, Math.Max(1, players.Count - MIN_SLOT_COUNT + 1));
        var shown = _isCollapsed ? [.. players.Take(1), .. players.Skip(first).Take(MIN_SLOT_COUNT - 1)] : players;
        _model.ActiveExpandArrow.Value = players.Count > MIN_SLOT_COUNT && _isCollapsed;
        _model.ActiveCollapseArrow.Value = players.Count > MIN_SLOT_COUNT && !_isCollapsed;
        for (var i = 0; i < _model.RankingEntries.Length; i++)
        {
            _model.RankingEntries[i].Shown.Value = i < shown.Count;
            if (i < shown.Count)
                Show(_model.RankingEntries[i], shown[i]);
        }
    }

    private void Show(ProxyData_RankingScoreboard.Entry entry, Player player)
    {
        var color = Token.GetColor(player);
        entry.Ranking.Value = $"{Core.GetScorePlace(player)}";
        entry.Nickname.Value = Token.GetName(player);
        entry.Score.Value = $"{Core.GetUserScore(player.UID)}";
        entry.IsMe.Value = Token.View.IsPlayedHere(player);
        (entry.Nickname.ColorValue, entry.Nickname.OutlineColorValue) = Pictures.NameColors(_nameColor, color);
        entry.CharacterIcon.Value = Pictures.Head(player.CharacterType, color);
        entry.Frame.ColorValue = Pictures.TeamColor(color);
        entry.Exited.Value = _left.Contains(player.UID);
        entry.Watching.Value = _out.Contains(player.UID) && !entry.Exited;
    }

    private void Fold()
    {
        _isCollapsed = !_isCollapsed;
        HandleView();
    }
}

public sealed class ProxyData_RankingScoreboard : ProxyData
{
    public const int RANK_CAPACITY = 8;

    public readonly BoolField Shown = new();
    public readonly ButtonField BoardButton = new();
    public readonly BoolField ActiveCollapseArrow = new();
    public readonly BoolField ActiveExpandArrow = new();

    [FieldCapacity(RANK_CAPACITY)]
    public readonly Entry[] RankingEntries = Populate<Entry>(RANK_CAPACITY);

    public sealed class Entry
    {
        public readonly BoolField Shown = new();
        public readonly BoolField IsMe = new();
        public readonly StringField Ranking = new();
        public readonly SpriteField Frame = new();
        public readonly SpriteField CharacterIcon = new();
        public readonly StringField Nickname = new();
        public readonly StringField Score = new();
        public readonly BoolField Watching = new();
        public readonly BoolField Exited = new();
    }
}
