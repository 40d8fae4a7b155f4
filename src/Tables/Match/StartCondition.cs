using Kiv.Protocol;

namespace Kiv.Tables.Match;

/// <summary>
/// Whether the players in a room can start a match. The client disables its buttons by this, and the server decides by it.
/// </summary>
public static class StartCondition
{
    private const int MostPlayers = 16, MostTeams = 8;

    /// <param name="IsReady">The owner of a custom room always counts as ready.</param>
    public sealed record Member(int Team, bool IsReady, bool IsHuman);

    public static bool IsMet(GameMode mode, IReadOnlyList<Member> members)
    {
        var teams = members.CountBy(member => member.Team).Select(team => team.Value).ToList();
        if (teams.Count < 2 || !members.All(member => member.IsReady) || !members.Any(member => member.IsHuman))
            return false;
        if (mode.HasFreeTeams())
            return members.Count <= MostPlayers && teams.Count <= MostTeams;
        if (mode.IsSurvival())
            return teams.Max() == Math.Max(1, mode.TeamMemberCount());
        return mode.PlayerCount() != 2 && teams.Min() == teams.Max();
    }

    /// <summary>
    /// Whether a match in a scoring room will start. From then on nobody can take back that they are ready, except a player who
    /// is alone with computer players.
    /// </summary>
    public static bool IsMetForScoring(IReadOnlyList<Member> members) =>
        members.DistinctBy(member => member.Team).Count() >= 2 && members.Count(member => member.IsHuman) >= 2 && members.All(member => member.IsReady);
}
