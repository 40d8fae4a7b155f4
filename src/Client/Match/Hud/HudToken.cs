using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using R3;

namespace Kiv.Client.Match;

/// <summary>What each part of the interface receives when it is created.</summary>
public sealed record HudToken(MatchView View, ProxyData_InGameInfo Info)
{
    public GameCore Core => View.Core;
    public StTeamColorData TeamColorData => View.TeamColorData;
    public IReadOnlyDictionary<uint, string> NameByUID => View.Options.Names;

    /// <summary>Null if the user can't play, as in a replay.</summary>
    public GamePadView? PadView { get; init; }

    /// <summary>Null in a match without a server.</summary>
    public MatchPushes? Server { get; init; }

    /// <summary>Changes the watched player and returns the slot of the new one. Null if the user can't choose a player.</summary>
    public Func<Player, PlayerSlotData?>? ChangeSpectateTarget { get; init; }

    /// <summary>The players by their place. Empty for a match without a room.</summary>
    public IReadOnlyDictionary<int, PlayerSlotData> SlotsByPlaceIndex { get; init; } = new Dictionary<int, PlayerSlotData>();

    public Action? LeaveGameAction { get; init; }

    /// <summary>
    /// A part that shows the result by itself calls this when it is created. The match then waits until <see
    /// cref="ReportResultUIFinished"/> is called.
    /// </summary>
    public Action? RegisterResultUI { get; init; }
    public Action? ReportResultUIFinished { get; init; }

    /// <summary>Lessons can set the colours of the two sides of the scoreboard. Otherwise the teams' own colours are used.</summary>
    public (int Left, int Right)? SideColors { get; init; }

    /// <summary>Whether the user has escaped from the hunters, and so has won already and only watches.</summary>
    public bool HasEscaped { get; set; }

    /// <summary>Whether a window asks the user, who is out, what to do. It covers the line that names the watched player.</summary>
    public bool AsksToWatch { get; set; }

    /// <summary>The player from whose point of view the match is shown.</summary>
    public Player? Watched => View.Focus ?? Core.GetMyPlayerOrFirstPlayer();

    /// <summary>The user's team, or the first player's team if the user only watches.</summary>
    public int MyTeam => (Core.GetMyPlayerOrFirstPlayer() ?? Core.Players.FirstOrDefault())?.Team ?? 0;

    /// <summary>The first team that isn't the user's.</summary>
    public int OtherTeam => Core.Players.FirstOrDefault(player => player.Team != MyTeam)?.Team ?? 0;

    public int MyTeamColor => SideColors?.Left ?? TeamColorData.ColorOfTeam(MyTeam);
    public int AnyOtherTeamColor => SideColors?.Right ?? TeamColorData.ColorOfTeam(OtherTeam);

    public string GetName(Player player) => NameByUID.GetValueOrDefault(player.UID, "");

    public PlayerSlotData? FindSlot(Player player) => SlotsByPlaceIndex.Values.FirstOrDefault(slot => slot.UID == player.UID);

    public int GetColor(Player player) => View.ColorOf(player);
}

/// <summary>The messages from the server that only the interface needs.</summary>
public sealed record MatchPushes(Observable<SCMatchWinningEstimate> WinningEstimates, Observable<SCMatchAchieveHonor> Honors, Observable<SCQuitMatch> Quits)
{
    public Observable<KivGameServerManager.ChatMessage>? Chat { get; init; }
}
