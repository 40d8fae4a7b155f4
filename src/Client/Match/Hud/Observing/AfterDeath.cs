using Kiv.Client.Widgets;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>The actions that all windows for eliminated players share.</summary>
internal static class AfterDeath
{
    private const float RefusalSeconds = 2;

    public static int ReviveCost => DataManager.Match.CustomData.CurrentReviveDiamondRequires.Value ?? 0;

    public static List<Player> GetMyTeamPlayers(this GameCore core) => core.MyPlayer is { } me ? core.FindTeamPlayers(me) : [];

    /// <param name="token">The token of the match that the player leaves.</param>
    /// <param name="warning">The text key of the warning that appears while the player's team still plays. The text may contain the place
    /// that the player gets.</param>
    /// <param name="isSure">False to ask even a player who has nothing to lose.</param>
    public static void AskToLeave(HudToken token, string warning, bool isSure = true)
    {
        if (token.HasEscaped || token.Core.GetMyTeamPlayers().TrueForAll(IsOut))
            Leave(token.LeaveGameAction, isSure && !token.Core.CurrentGameMode.IsCustomType());
        else
            Ask(I18N.Format(warning, I18N.Format("COMMON:WORD_RESULT_ORDER", CountSides(token.Core))), token.LeaveGameAction);
    }

    /// <param name="isSure">False to ask first.</param>
    public static void Leave(Action? leave, bool isSure)
    {
        if (isSure)
            leave.SafeInvoke();
        else
            Ask(I18N.Get("COMMON:MSG_EXIT_MATCH_TO_LOBBY_CONFIRM"), leave);
    }

    private static void Ask(string message, Action? leave) =>
        SharedOkCancelMessagebox.Instance.Add(I18N.Get("COMMON:WORD_EXIT"), message, leave, optionalParam: new() { PrefersCancel = true });

    /// <summary>Counts the teams that are still in the match. A player who leaves now gets the last place among them.</summary>
    private static int CountSides(GameCore core) =>
        core.Players.Where(static player => !IsOut(player)).DistinctBy(static player => player.Team).Count();

    /// <summary>Whether the player is out of the match. A popped player who still has a life comes back.</summary>
    private static bool IsOut(Player player) => player is { State: Player.PlayerDeadState, Life: not > 0 };

    /// <summary>Buys the revival. The player's return itself arrives as a message of the match.</summary>
    public static void Revive() => KivGameServerManager.Instance.SendCSSCReviveByDiamond(new CSReviveByDiamond(), static reply =>
    {
        if (reply.result != ErrorCode.EC_OK)
            Tell.Line(reply.result, RefusalSeconds);
        else if (reply.ShouldSerializenext_revive_cost())
            DataManager.Match.CustomData.CurrentReviveDiamondRequires.Value = reply.next_revive_cost;
    });
}
