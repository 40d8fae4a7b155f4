using System.Net;

namespace Kiv.Server;

/// <summary>The network that a player plays from. It is stored while other players in that network may find the player.</summary>
[Stored("whereabouts", IsTransient = true)]
public sealed class Whereabouts
{
    public string Network { get; set; } = "";

    /// <summary>
    /// Returns the players in the same network, who can then find this player too. A player who wants to hide gets an empty list.
    /// </summary>
    public static List<Account> FindNear(Call call, bool isHiding)
    {
        var me = call.Me;
        var network = me.Get<Whereabouts>().Network = isHiding ? "" : NetworkOf(call.Client.Session.Address);
        return isHiding ? [] :
        [
            .. call.FindAll(call.Server.Online.Select(static client => client.OpenId!))
                .Where(other => other.Get<Whereabouts>().Network == network)
                .Where(other => other != me && !me.Blocks(other) && !other.Blocks(me)),
        ];
    }

    /// <summary>All private addresses count as the server's own network.</summary>
    public static string NetworkOf(IPAddress address) => address.IsPrivate() ? "home" : $"{new Origin(address).Networks[^1]}";

    [Listener]
    private static void OnLogout(Call call, LoggedOut logout) => logout.Account.Get<Whereabouts>().Network = "";
}
