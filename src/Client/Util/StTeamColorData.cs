using Kiv.Simulation.Players;

namespace Kiv.Client.Util;

/// <summary>
/// The colour of each player in a match, as an index into the colours of <see cref="GraphicConstant"/>. Figures, the interface and the
/// results all use it. A player who isn't listed gets the colour with their team's number, so the default value is valid too.
/// </summary>
public readonly record struct StTeamColorData(
    IReadOnlyDictionary<int, int>? ColorsByUID, IReadOnlyDictionary<int, int>? TeamColorByTeamID, int MyTeamColor = 0, int AnyOtherTeamColor = 0)
{
    /// <summary>
    /// Blue for team 0 and red for team 1. In modes without a choice of sides, team 0 is the player's team. In tag it contains the runners.
    /// </summary>
    public static readonly StTeamColorData BlueFirst = new(null, new Dictionary<int, int> { [0] = 1, [1] = 0 });

    /// <summary>In tag, the colour only shows whether a player is a hunter.</summary>
    public static int ColorInTag(bool isHunter) => BlueFirst.ColorOfTeam(isHunter ? 1 : 0);

    public int ColorOf(Player player) => ColorOf(player.UID, player.Team);

    public int ColorOf(uint uid, int team) => ColorsByUID != null && ColorsByUID.TryGetValue((int)uid, out var color) ? Wrap(color) : ColorOfTeam(team);

    public int ColorOfTeam(int team) => Wrap(TeamColorByTeamID != null && TeamColorByTeamID.TryGetValue(team, out var color) ? color : team);

    private static int Wrap(int color) => (color % GraphicConstant.DEFAULT_MAX_TEAM + GraphicConstant.DEFAULT_MAX_TEAM) % GraphicConstant.DEFAULT_MAX_TEAM;
}
