using System.Text;
using Kiv.Common;
using Kiv.Simulation.Players;

namespace Kiv.Simulation.Tests.Matches;

/// <summary>
/// A match that is played from a script. Every line has a tick, counted from 1, a player, and what the player does just
/// before that tick: a direction to walk in, stop, bubble, respawn or water. "water 0.5" puts a bubble without reach on the
/// player's cell, which bursts after that many seconds.
/// </summary>
internal static class Story
{
    private static readonly Dictionary<Type, string> States = new()
    {
        [typeof(Player.PlayerSpawnState)] = "spawns",
        [typeof(Player.PlayerNeutralState)] = "free",
        [typeof(Player.PlayerInBalloonState)] = "trapped",
        [typeof(Player.PlayerOutBalloonState)] = "gets out",
        [typeof(Player.PlayerDeadState)] = "popped",
        [typeof(Player.PlayerRespawnState)] = "back",
        [typeof(Player.PlayerInVehicleState)] = "mounts",
        [typeof(Player.PlayerOutVehicleState)] = "thrown off",
        [typeof(Player.PlayerWarpReadyState)] = "sinks",
        [typeof(Player.PlayerWarpHideState)] = "gone",
        [typeof(Player.PlayerWarpShowState)] = "arrives",
    };

    /// <summary>Plays the script. Returns every change of a player's state and the tick in which it happened.</summary>
    public static string Play(TestMatch match, string script, int ticks)
    {
        var log = new StringBuilder();
        var tick = 0;
        foreach (var player in match.Core.Players)
            player.OnPlayerStateChanged += state => log.Append($"{tick} {LetterOf(player)} {States[state.GetType()]}\n");
        var steps = script.Split('\n').Select(line => line.Split(' ')).ToLookup(words => int.Parse(words[0]));
        while (++tick <= ticks)
        {
            foreach (var step in steps[tick])
                Act(match, step[1][0], step[2..]);
            match.Core.Update(TestMatch.Tick);
        }
        return log.ToString().TrimEnd();
    }

    private static char LetterOf(Player player) => (char)('A' + player.UID - 1);

    private static void Act(TestMatch match, char player, string[] deed)
    {
        switch (deed[0])
        {
            case "stop":
                match.Release(player);
                break;
            case "bubble":
                match.PressBubble(player);
                break;
            case "respawn":
                match.Core.RespawnPlayer(match[player]);
                break;
            case "water":
                match.AddBubble(player, match[player].TargetCoord, power: 0, float.Parse(deed[1]));
                break;
            default:
                match.Hold(player, Enum.Parse<EDirectionType>("k" + deed[0], ignoreCase: true));
                break;
        }
    }
}
