using Kiv.Client.View.Map;
using Kiv.Protocol;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using R3;

namespace Kiv.Client.Hud;

/// <summary>What every part of the interface over a match is made with.</summary>
public sealed record HudToken(GameCore Core, MatchView View)
{
    public required IReadOnlyDictionary<uint, string> NameByUID { get; init; }

    /// <summary>What a server tells of a win to come; null without a server.</summary>
    public Observable<SCMatchWinningEstimate>? WinningEstimates { get; init; }

    public string GetName(Player player) => NameByUID.GetValueOrDefault(player.UID, "");

    /// <summary>Index into the colours and pictures that belong to teams.</summary>
    public static int GetColor(int team) => (team % 8 + 8) % 8;

    /// <summary>The user's team; that of the first player when the user only watches.</summary>
    public int MyTeam => (Core.MyPlayer ?? Core.Players.FirstOrDefault())?.Team ?? 0;

    /// <summary>The first team that isn't the user's.</summary>
    public int OtherTeam => Core.Players.FirstOrDefault(player => player.Team != MyTeam)?.Team ?? 0;
}
