using Kiv.Simulation.Players;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// Shows the heads of all players of both sides, with a heart while they are in the match. Popped players are dimmed until they return, and
/// crossed out if they don't.
/// </summary>
[HudSystem(EGameUISystemType.kRevivalWaitingUsers)]
public sealed class RevivalWaitingUsersUISystem : GameUISystem
{
    private const int Blinking = 3, MostSeconds = 999;

    private readonly List<(Player Player, ProxyData_RevivalWaitingUsersUI.Head Head)> _heads = [];
    private ProxyData_RevivalWaitingUsersUI _model = null!;
    private bool _hasOneLife;

    public override bool IsActivated
    {
        get => _model.Shown;
        set => _model.Shown.Value = value;
    }

    public override void Update(float delta)
    {
        foreach (var (player, head) in _heads)
        {
            var isPopped = player.State is Player.PlayerDeadState;
            var left = isPopped ? (int)Math.Ceiling(((long)player.LastReservedRevivalTs - Core.CurrentTimestamp) / 1000f) : 0;
            head.Out.Value = isPopped && (player.Life is { } lives ? lives < 1 : _hasOneLife);
            head.Waiting.Value = isPopped && (left is <= 0 or > Blinking || Core.CurrentTime % 0.4f < 0.25f);
            // In the last phase the seconds until a player's return are hidden. Otherwise rivals could wait at the spawn point.
            head.Seconds.Value = left is > 0 and <= MostSeconds && !Core.EnabledFeverMode ? left.ToString() : "";
            head.HeartShown.Value = !isPopped;
        }
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        _model = Info.RevivalWaitingUsersUI.Open<ProxyData_RevivalWaitingUsersUI>();
        _hasOneLife = new ModeGoal(Core).HasOneLife;
        Add(_model.Left, Token.MyTeam);
        if (Token.OtherTeam != Token.MyTeam)
            Add(_model.Right, Token.OtherTeam);
    }

    private void Add(ProxyData_RevivalWaitingUsersUI.Head[] heads, int team)
    {
        foreach (var (head, player) in heads.Zip(Core.Players.Where(player => player.Team == team)))
        {
            var color = Token.GetColor(player);
            (head.Shown.Value, head.IsMe.Value) = (true, player.IsMe);
            head.Picture.Value = Pictures.Head(player.CharacterType, color);
            head.Frame.ColorValue = Pictures.TeamColor(color);
            _heads.Add((player, head));
        }
    }
}

public sealed class ProxyData_RevivalWaitingUsersUI : ProxyData
{
    public readonly BoolField Shown = new();

    [FieldCapacity(8)]
    public readonly Head[] Left = Populate<Head>(8);

    [FieldCapacity(8)]
    public readonly Head[] Right = Populate<Head>(8);

    public sealed class Head
    {
        public readonly BoolField Shown = new();
        public readonly BoolField IsMe = new();
        public readonly SpriteField Frame = new();
        public readonly SpriteField Picture = new();
        public readonly BoolField Waiting = new();
        public readonly StringField Seconds = new();
        public readonly BoolField Out = new();
        public readonly BoolField HeartShown = new();
    }
}
