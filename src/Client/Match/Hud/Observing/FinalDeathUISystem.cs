using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Guides;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// Asks a player who is out for good whether to watch the team. Once the whole team is out, it asks whether to watch the other players.
/// </summary>
[HudSystem(EGameUISystemType.kFinalDeath)]
public sealed class FinalDeathUISystem : AfterDeathUISystem
{
    private ESpectateMode _mode;
    private bool _isFeverOnly;
    private bool _hasOneLife;

    public override void Update(float delta)
    {
        base.Update(delta);
        // The window would cover the board for the others who still play on this screen, and *Leave* would end the match for them.
        if (!IsActivated || Core.MyPlayer is not { } me || Core.Players.Exists(player => Token.View.IsPlayedHere(player) && !IsOut(player)))
            return;
        var hasMates = Core.Players.Exists(player => player.Team == me.Team && player != me);
        var mode = Core.Players.Exists(player => player.Team == me.Team && !IsOut(player)) ? ESpectateMode.kTeammates : ESpectateMode.kOtherPlayers;
        if (mode <= _mode || _isFeverOnly && mode != ESpectateMode.kTeammates)
            return;
        _mode = mode;
        Model.KeepsReward.Value = mode == ESpectateMode.kOtherPlayers && Token.Server != null && !Core.CurrentGameMode.IsCustomType();
        var isTeamOut = mode == ESpectateMode.kOtherPlayers && hasMates;
        Show(isTeamOut ? "GAMEMODE:WORD_SURVIVAL_DESC_6" : "GAMEMODE:WORD_SURVIVAL_DESC_4",
            mode == ESpectateMode.kTeammates ? "COMMON:WORD_OBSERVE_TEAM_BUTTON" : "COMMON:WORD_OBSERVE_MATCH");
    }

    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        if (row.Flags is not [var isFeverOnly, ..])
            throw new ArgumentException("[FinalDeathUISystem] Param error - Flags[0]");
        (_isFeverOnly, _hasOneLife) = (isFeverOnly, new ModeGoal(Core).HasOneLife);
        Load(Info.SurvivalAfterDeathUIHolder, () => _mode);
        Model.LeaveActive.Value = true;
        // Between two teams, the result shows the player's own place instead of the team's, so the warning names no place.
        var warning = Core.CurrentGameMode.TeamCount() == 2 ? "GAMEMODE:MSG_LEAVE_TEAM_AS_LOSS" : "GAMEMODE:WORD_SURVIVAL_DESC_5";
        Model.LeaveButton.Value = () => AfterDeath.AskToLeave(Token, warning);
    }

    /// <summary>Whether the player is out of the match. A player who still has a life only waits to return.</summary>
    private bool IsOut(Player player) =>
        player.State is Player.PlayerDeadState && (_isFeverOnly ? Core.EnabledFeverMode : _hasOneLife || player.Life < 1);
}

/// <summary>Congratulates a player who escaped from the hunters, and offers to watch the other players.</summary>
[HudSystem(EGameUISystemType.kEscapeSuccessUI)]
public sealed class EscapeSuccessUISystem : AfterDeathUISystem
{
    protected override void OnInitialize(GamePlayUITable.GamePlayUIData row)
    {
        Load(Info.EscapeSuccessUIHolder, static () => ESpectateMode.kOtherPlayers);
        Listen<ZombieWarpPlayerEscapedEventData>(escape =>
        {
            if (!escape.Player.IsMe)
                return;
            Token.HasEscaped = true;
            if (!Token.View.Options.KeepsWholeBoard)
                Show("WATCH:MSG_ESCAPED", "COMMON:WORD_OBSERVE_MATCH");
        });
    }
}
