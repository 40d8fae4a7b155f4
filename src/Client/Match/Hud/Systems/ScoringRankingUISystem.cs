using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using R3;

namespace Kiv.Client.Match;

public enum EPlayerObservationStatus { kPlaying, kWatching, kLeft }

/// <summary>
/// A list of players ordered by score. When it is folded, it shows the leader, the user and the players next to the user. A click unfolds
/// the list to the best eight players.
/// </summary>
[HudSystem(EGameUISystemType.kRankingBoard)]
public sealed class ScoringRankingUISystem : GameUISystem
{
    private const int MIN_SLOT_COUNT = 4;

    private readonly Dictionary<uint, EPlayerObservationStatus> _status = [];
    /// <summary>The players who are out, in the order in which they left the match.</summary>
    private readonly List<uint> _out = [];
    private ProxyData_RankingScoreboard _model = null!;
    private ENicknameColorType _nameColor;
    private ScoreInfoEventData? _scores;
    private bool _hasOneLife;
    private bool _isCollapsed = true;

    public override bool IsActivated
    {
        get => _model.Shown;
        set => _model.Shown.Value = value;
    }

    public override void Update(float delta)
    {
        if (IsActivated && Token.View.Host.Input.WasTabPressed())
            Fold();
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        if (row.Integers is not [var nameColor, ..])
            throw new ArgumentException("[ScoringRankingUISystem] Param error - Integers");
        _nameColor = (ENicknameColorType)nameColor;
        _model = Info.RankingScoreboardHolder.Open<ProxyData_RankingScoreboard>();
        _hasOneLife = new ModeGoal(Core).HasOneLife;
        _model.BoardButton.OnPointerDown = Fold;
        Listen<ScoreInfoEventData>(scores =>
        {
            _scores = scores;
            HandleView();
        });
        Listen<PlayerDeathEventData>(death => OnPopped(death.DeadPlayer));
        Listen<PlayerInitiallyDeadEventData>(death => OnPopped(death.DeadPlayer));
        Listen<PlayerReviveEventData>(revive => SetStatus(revive.RevivePlayer.UID, EPlayerObservationStatus.kPlaying));
        Hold(Token.Server?.Quits.Subscribe(quit => SetStatus((uint)quit.id, EPlayerObservationStatus.kLeft)));
        HandleView();
    }

    private void OnPopped(Player player)
    {
        if (player.Life < 1 || _hasOneLife)
            SetStatus(player.UID, EPlayerObservationStatus.kWatching);
    }

    private void SetStatus(uint uid, EPlayerObservationStatus status)
    {
        if (_status.GetValueOrDefault(uid) != EPlayerObservationStatus.kLeft)
            _status[uid] = status;
        if (status == EPlayerObservationStatus.kPlaying)
            _out.Remove(uid);
        else if (!_out.Contains(uid))
            _out.Add(uid);
        HandleView();
    }

    private void HandleView()
    {
        var players = Core.Players.OrderBy(GetStanding).Reverse().ToList();
        // The folded list always contains the user's row, even if the user isn't among the best eight players.
        var first = Math.Clamp(players.FindIndex(static player => player.IsMe) - 1, 1, Math.Max(1, players.Count - MIN_SLOT_COUNT + 1));
        var shown = _isCollapsed ? [.. players.Take(1), .. players.Skip(first).Take(MIN_SLOT_COUNT - 1)] : players;
        _model.ActiveExpandArrow.Value = players.Count > MIN_SLOT_COUNT && _isCollapsed;
        _model.ActiveCollapseArrow.Value = players.Count > MIN_SLOT_COUNT && !_isCollapsed;
        for (var i = 0; i < _model.RankingEntries.Length; i++)
        {
            _model.RankingEntries[i].Shown.Value = i < shown.Count;
            if (i < shown.Count)
                Show(_model.RankingEntries[i], shown[i], players[0]);
        }
    }

    private void Show(ProxyData_RankingScoreboard.Entry entry, Player player, Player leader)
    {
        var score = GetScore(player);
        var color = Token.GetColor(player);
        var status = _status.GetValueOrDefault(player.UID);
        var isLevel = GetStanding(player) == GetStanding(leader);
        // Players with equal scores share the lower place. The leader gets a crown instead of a number.
        entry.Ranking.Value = isLevel ? "" : $"{Core.Players.Count(other => GetStanding(other).CompareTo(GetStanding(player)) >= 0)}";
        entry.Leads.Value = score > 0 && isLevel;
        entry.Nickname.Value = Token.GetName(player);
        entry.Score.Value = $"{score}";
        entry.IsMe.Value = player.IsMe;
        (entry.Nickname.ColorValue, entry.Nickname.OutlineColorValue) = Pictures.NameColors(_nameColor, color);
        entry.CharacterIcon.Value = Pictures.Head(player.CharacterType, color);
        entry.Frame.ColorValue = Pictures.TeamColor(color);
        entry.Watching.Value = status == EPlayerObservationStatus.kWatching;
        entry.Exited.Value = status == EPlayerObservationStatus.kLeft;
    }

    /// <summary>
    /// Returns a value by which players are ranked. If they have only one life, those who were popped earlier rank below those who lasted
    /// longer, as in the final result.
    /// </summary>
    private (int OutAs, uint Score) GetStanding(Player player) =>
        (_hasOneLife && _out.IndexOf(player.UID) is >= 0 and var place ? place : int.MaxValue, GetScore(player));

    private void Fold()
    {
        _isCollapsed = !_isCollapsed;
        HandleView();
    }

    private uint GetScore(Player player) => _scores?.GetUserScore(player.UID) ?? 0;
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
        public readonly BoolField Leads = new();
        public readonly StringField Ranking = new();
        public readonly SpriteField Frame = new();
        public readonly SpriteField CharacterIcon = new();
        public readonly StringField Nickname = new();
        public readonly StringField Score = new();
        public readonly BoolField Watching = new();
        public readonly BoolField Exited = new();
    }
}
