using System.Net;

namespace Kiv.Server;

/// <summary>What the server's operator decides. Restrictions and bans are stored; the rest holds until the server stops.</summary>
public sealed class Switches
{
    /// <summary>With that many players logged in, launchers wait in the login queue; 0 holds everybody there, null nobody.</summary>
    public int? Capacity { get; set; }

    /// <summary>Clients of another version are turned away.</summary>
    public int ProtocolVersion { get; set; } = (int)KivProtocolVersion.KIV_PROTOCOL_VERSION;

    /// <summary>Nobody can log in. <see cref="BeginMaintenance"/> also sends away those who are.</summary>
    public bool IsUnderMaintenance { get; set; }

    public HashSet<MaintenanceContent> ClosedContents { get; } = [];

    /// <summary>With IPv6, each stands for its network. Changed by <see cref="Ban"/> only.</summary>
    public HashSet<IPAddress> BannedAddresses { get; } = [];

    /// <summary>Closes all connections of the address, and takes no more; or lets it in again.</summary>
    public static void Ban(Call call, IPAddress address, bool isBanned = true)
    {
        var (banned, network) = (call.Server.Switches.BannedAddresses, Origin.AddressOf(address));
        if (isBanned)
            call.Data.Put($"{network}", new BannedAddress());
        else
            call.Data.Remove<BannedAddress>($"{network}");
        call.AfterCommit(() =>
        {
            if (!isBanned)
                banned.Remove(network);
            else if (banned.Add(network))
                call.Server.Expel(network);
        });
    }

    public static void BeginMaintenance(Call call)
    {
        call.AfterCommit(() => call.Server.Switches.IsUnderMaintenance = true);
        foreach (var client in call.Server.Online)
            call.Dismiss(client, ForceQuitReason.FQR_MAINTENANCE);
    }

    /// <summary>Disconnects the player and bans the account for that time, or for good without one; a time of zero lifts the ban.</summary>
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
    private static void Recall(Call call, ServerStarted started) =>
        call.Server.Switches.BannedAddresses.UnionWith(call.Data.Keys<BannedAddress>().Select(IPAddress.Parse));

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
