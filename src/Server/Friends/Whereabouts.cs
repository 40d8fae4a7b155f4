using System.Net;
using System.Net.Sockets;

namespace Kiv.Server;

/// <summary>From which network a player plays, while they let others there find them.</summary>
[Stored("whereabouts", IsTransient = true)]
public sealed class Whereabouts
{
    public string Network { get; set; } = "";

    /// <summary>A player who looks becomes visible too, unless they ask to be hidden.</summary>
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

    /// <summary>People in one home share a public address, or its first half. All who come from private addresses are in the server's own.</summary>
    public static string NetworkOf(IPAddress address) =>
        address.IsPrivate()
            ? "home"
            : address.AddressFamily == AddressFamily.InterNetworkV6 ? Convert.ToHexString(address.GetAddressBytes().AsSpan(0, 8)) : $"{address}";

    [Listener]
    private static void OnLogout(Call call, LoggedOut logout) => logout.Account.Get<Whereabouts>().Network = "";
}
