using Kiv.Simulation.Players;
using Kiv.Tables.Guides;

namespace Kiv.Client.Match;

/// <summary>
/// The window for a popped player in the two-player match against the spouts. The player can return for gems, watch the partner or leave.
/// </summary>
[HudSystem(EGameUISystemType.kZorevuroFinalDeath)]
public sealed class ZorevuroCoopAfterDeathUISystem : AfterDeathUISystem
{
    private const float DEFAULT_DEAD_UI_SHOW_DELAY = 0.5f;

    private bool _isDead;
    private float? _opensIn;

    public override void Update(float delta)
    {
        base.Update(delta);
        if (!IsActivated || IsResultNotified)
            return;
        if (_isDead != Core.MyPlayer?.State is Player.PlayerDeadState)
            SetDead(!_isDead);
        if ((_opensIn -= delta) is not <= 0)
            return;
        (_opensIn, Model.ReviveCostLabel.Value) = (null, $"{AfterDeath.ReviveCost}");
        Show("GAMEMODE:WORD_SURVIVAL_DESC_4", "COMMON:WORD_OBSERVE_TEAM_BUTTON");
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        Load(Info.DeathmatchAfterDeathUIHolder, static () => ESpectateMode.kTeammates);
        (Model.LeaveActive.Value, Model.ReviveActive.Value) = (true, Token.Server != null);
        Model.LeaveButton.Value = () => AfterDeath.AskToLeave(Token, "SPOUT:MSG_WARNING_QUIT_NOW");
        Model.ReviveButton.Value = AfterDeath.Revive;
        if (Core.InGame.ReviveDiamondCost is [var cost, ..])
            DataManager.Match.CustomData.CurrentReviveDiamondRequires.Value = cost;
    }

    private void SetDead(bool isDead)
    {
        (_isDead, _opensIn) = (isDead, isDead ? DEFAULT_DEAD_UI_SHOW_DELAY : null);
        if (isDead)
        {
            Token.PadView?.Lock();
            return;
        }
        Hide();
        Token.PadView?.Unlock();
    }
}
