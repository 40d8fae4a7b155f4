using Kiv.Simulation.Players;

namespace Kiv.Client.Util;

/// <summary>
/// The colour of each player in a match, as indices into the colours of <see cref="GraphicConstant"/>. Figures, interface and results all use
/// this. A player who isn't listed has the colour with its team's number, so the default value is valid too.
/// </summary>
public readonly record struct StTeamColorData(
    IReadOnlyDictionary<int, int>? ColorsByUID, IReadOnlyDictionary<int, int>? TeamColorByTeamID, int MyTeamColor = 0, int AnyOtherTeamColor = 0)
{
    /// <summary>Team 0 is the user's where sides aren't chosen, and the runners' in tag: blue, since red marks rivals and hunters.</summary>
    public static readonly StTeamColorData BlueFirst = new(null, new Dictionary<int, int> { [0] = 1, [1] = 0 });

    /// <summary>In tag all that counts is who hunts.</summary>
    public static int ColorInTag(bool isHunter) => BlueFirst.ColorOfTeam(isHunter ? 1 : 0);

    public int ColorOf(Player player) => ColorOf(player.UID, player.Team);

    public int ColorOf(uint uid, int team) => ColorsByUID != null && ColorsByUID.TryGetValue((int)uid, out var color) ? Wrap(color) : ColorOfTeam(team);

    public int ColorOfTeam(int team) => Wrap(TeamColorByTeamID != null && TeamColorByTeamID.TryGetValue(team, out var color) ? color : team);

    private static int Wrap(int color) => (color % GraphicConstant.DEFAULT_MAX_TEAM + GraphicConstant.DEFAULT_MAX_TEAM) % GraphicConstant.DEFAULT_MAX_TEAM;
}
