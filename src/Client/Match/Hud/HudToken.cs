using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using R3;

namespace Kiv.Client.Match;

/// <summary>What every part of the interface over a match is made with.</summary>
public sealed record HudToken(MatchView View, ProxyData_InGameInfo Info)
{
    public GameCore Core => View.Core;
    public StTeamColorData TeamColorData => View.TeamColorData;
    public IReadOnlyDictionary<uint, string> NameByUID => View.Options.Names;

    /// <summary>Null where nobody can play, as in a replay.</summary>
    public GamePadView? PadView { get; init; }

    /// <summary>Null without a server.</summary>
    public MatchPushes? Server { get; init; }

    /// <summary>Watches that player from now on, and returns its slot. Null where the user can't choose.</summary>
    public Func<Player, PlayerSlotData?>? ChangeSpectateTarget { get; init; }

    /// <summary>Who sits where; empty for a match without a room.</summary>
    public IReadOnlyDictionary<int, PlayerSlotData> SlotsByPlaceIndex { get; init; } = new Dictionary<int, PlayerSlotData>();

    public Action? LeaveGameAction { get; init; }

    /// <summary>A part that shows the result itself says so when it is made; the match then waits for its report.</summary>
    public Action? RegisterResultUI { get; init; }
    public Action? ReportResultUIFinished { get; init; }

    /// <summary>Colours for the two sides of a scoreboard in place of those of their teams, for lessons.</summary>
    public (int Left, int Right)? SideColors { get; init; }

    /// <summary>The player from whose point of view the match is shown.</summary>
    public Player? Watched => View.Focus ?? Core.GetMyPlayerOrFirstPlayer();

    /// <summary>The user's team; that of the first player when the user only watches.</summary>
    public int MyTeam => (Core.GetMyPlayerOrFirstPlayer() ?? Core.Players.FirstOrDefault())?.Team ?? 0;

    /// <summary>The first team that isn't the user's.</summary>
    public int OtherTeam => Core.Players.FirstOrDefault(player => player.Team != MyTeam)?.Team ?? 0;

    public int MyTeamColor => SideColors?.Left ?? TeamColorData.ColorOfTeam(MyTeam);
    public int AnyOtherTeamColor => SideColors?.Right ?? TeamColorData.ColorOfTeam(OtherTeam);

    public string GetName(Player player) => NameByUID.GetValueOrDefault(player.UID, "");

    public PlayerSlotData? FindSlot(Player player) => SlotsByPlaceIndex.Values.FirstOrDefault(slot => slot.UID == player.UID);

    public int GetColor(Player player) => View.ColorOf(player);
}

/// <summary>What a server sends for the interface, beside the records of the match.</summary>
public sealed record MatchPushes(Observable<SCMatchWinningEstimate> WinningEstimates, Observable<SCMatchAchieveHonor> Honors, Observable<SCQuitMatch> Quits)
{
    public Observable<KivGameServerManager.ChatMessage>? Chat { get; init; }
}
