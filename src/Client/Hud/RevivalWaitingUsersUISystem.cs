using Kiv.Client.Ui.Framework.Binding;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;

namespace Kiv.Client.Hud;

/// <summary>The heads of both sides; whoever was popped is dimmed until it comes back.</summary>
public sealed class RevivalWaitingUsersUISystem : GameUISystem
{
    private const int Blinking = 3;

    private readonly List<(Player Player, ProxyData_RevivalWaitingUsersUI.Head Head)> _heads = [];
    private ProxyData_RevivalWaitingUsersUI _model = null!;

    public override bool IsActivated
    {
        get => _model.Shown;
        set => _model.Shown.Value = value;
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        _model = Load<ProxyData_RevivalWaitingUsersUI>(Info.RevivalWaitingUsersUI);
        Add(_model.Left, Token.MyTeam);
        Add(_model.Right, Token.OtherTeam);
    }

    public override void Update(float delta)
    {
        foreach (var (player, head) in _heads)
        {
            var isOut = player.State is Player.PlayerDeadState;
            var left = isOut ? (int)Math.Ceiling(((long)player.LastReservedRevivalTs - Core.CurrentTimestamp) / 1000f) : 0;
            head.Waiting.Value = isOut && (left is <= 0 or > Blinking || Core.CurrentTime % 0.4f < 0.25f);
            // In the last phase nobody shall be able to wait for somebody.
            head.Seconds.Value = left > 0 && !Core.EnabledFeverMode ? $"{left}" : "";
        }
    }

    private void Add(ProxyData_RevivalWaitingUsersUI.Head[] heads, int team)
    {
        var players = Core.Players.Where(player => player.Team == team).Take(heads.Length).ToList();
        for (var i = 0; i < players.Count; i++)
        {
            heads[i].Shown.Value = true;
            heads[i].Picture.Value = Pictures.Head(players[i].CharacterType, HudToken.GetColor(team));
            _heads.Add((players[i], heads[i]));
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
        public readonly SpriteField Picture = new();
        public readonly BoolField Waiting = new();
        public readonly StringField Seconds = new();
    }
}
