using System.Net;

namespace Kiv.Server;

/// <summary>The operator's settings. Bans and other restrictions are stored, and everything else lasts until the server stops.</summary>
public sealed class Switches
{
    /// <summary>When this many players are logged in, new ones wait in the login queue. If it is null, nobody has to wait.</summary>
    public int? Capacity { get; set; }

    /// <summary>Clients with another version can't log in.</summary>
    public int ProtocolVersion { get; set; } = (int)KivProtocolVersion.KIV_PROTOCOL_VERSION;

    /// <summary>
    /// While this is set, nobody can log in. <see cref="BeginMaintenance"/> also disconnects the players who are logged in.
    /// </summary>
    public bool IsUnderMaintenance { get; set; }

    public HashSet<MaintenanceContent> ClosedContents { get; } = [];

    /// <summary>The banned addresses. An IPv6 address stands for its whole network. Change them only through <see cref="Ban"/>.</summary>
    public HashSet<IPAddress> BannedAddresses { get; } = [];

    /// <summary>Bans an address and closes all its connections, or lifts the ban.</summary>
    public static void Ban(Call call, IPAddress address, bool isBanned = true)
    {
        var (banned, network) = (call.Server.Switches.BannedAddresses, new Origin(address).Address);
        if (isBanned)
            call.Data.Put($"{network}", new BannedAddress());
        else
            call.Data.Remove<BannedAddress>($"{network}");
        foreach (var client in call.Server.Online.Where(client => isBanned && client.Session.Origin.Address.Equals(network)))
            call.Dismiss(client, ForceQuitReason.FQR_GM);
        call.AfterCommit(() =>
        {
            if (!isBanned)
                banned.Remove(network);
            else if (banned.Add(network))
                call.Server.Expel(network);
        });
    }

    /// <summary>Sends all players away. They can't come back to what they play, so it doesn't count.</summary>
    public static void BeginMaintenance(Call call)
    {
        call.AfterCommit(() => call.Server.Switches.IsUnderMaintenance = true);
        call.AfterCommit(call.Server.Service<Matches>().CallOff);
        foreach (var client in call.Server.Online)
        {
            call.Dismiss(client, ForceQuitReason.FQR_MAINTENANCE);
            // Nobody is to blame for leaving the others now.
            call.Data.Remove<Absences>(client.OpenId!);
        }
    }

    /// <summary>
    /// Disconnects the player and bans the account for this time, or for good if there is no time. A time of zero lifts the ban.
    /// </summary>
    public static void Restrict(Account account, TimeSpan? time, UserBanReason reason = UserBanReason.UBR_VIOLATE_POLICY)
    {
        var access = account.Get<Access>();
        access.BanReason = reason;
        access.BannedUntil = time is not { } limit ? DateTimeOffset.MaxValue.ToUnixTimeSeconds()
            : limit > TimeSpan.Zero ? account.Call.Now + (long)limit.TotalSeconds : 0;
        if (access.BannedUntil == 0)
            return;
        Moderation.Close(account, account, report => report.target is ReportAbuseTarget.RAT_INGAME or ReportAbuseTarget.RAT_CHATTING, isFounded: true);
        Kick(account);
    }

    public static void Kick(Account account)
    {
        if (account.Client is { } client)
            account.Call.Dismiss(client, ForceQuitReason.FQR_GM);
    }

    [Listener]
    private static void Recall(Call call, ServerStarted started)
    {
        foreach (var address in call.Data.Keys<BannedAddress>())
        {
            // Earlier versions banned smaller networks.
            call.Data.Remove<BannedAddress>(address);
            Ban(call, IPAddress.Parse(address));
        }
    }

    [Handler]
    private static SCCheckContentMaintenance ListClosed(Call call, CSCheckContentMaintenance request)
    {
        var reply = new SCCheckContentMaintenance();
        reply.content_list.AddRange(call.Server.Switches.ClosedContents.Order().Select(content => (int)content));
        return reply;
    }

    [Stored("banned-address")]
    private sealed class BannedAddress;
}
