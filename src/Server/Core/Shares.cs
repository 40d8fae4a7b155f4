namespace Kiv.Server;

/// <summary>
/// What is scarce is divided between addresses, because one person can make many accounts: all accounts of one public address have one
/// share. Behind a private address, each account has its own, because a router or a container may show all players under that address.
/// </summary>
internal static class Shares
{
    /// <summary>The name of the share that an account uses if it plays from this address.</summary>
    public static string Of(Origin origin, string openId) => origin.Address.IsPrivate() ? openId : $"{origin.Share}";

    /// <summary>The name of the share that the account has used since its last login.</summary>
    public static string Share(this Account account) => account.Get<Access>().Share ?? account.OpenId;

    /// <summary>Chooses what has to go when there is too much: the first item of the share that has the most.</summary>
    public static T ChooseSurplus<T>(this IEnumerable<T> items, Func<T, string> shareOf) =>
        items.GroupBy(shareOf).MaxBy(static share => share.Count())!.First();

    [Listener]
    private static void WarnOfProxy(Call call, LoggedIn login)
    {
        const int enough = 30;
        var (quotas, online, address) = (call.Server.Service<Quotas>(), call.Server.Online, call.Client.Session.Origin.Address);
        if (quotas.HasWarned || online.Count < enough || !address.IsPrivate()
            || online.Count(client => client.Session.Origin.Address.Equals(address)) <= online.Count / 2)
            return;
        quotas.HasWarned = true;
        Debug.LogWarning($"Most players come from {address}, the address of a router, proxy or container. So the server can't protect them from each other.");
    }
}

/// <summary>
/// Limits how often something may happen for each key: this many times at once, and then once in each <paramref name="timeForOne"/>.
/// </summary>
internal sealed class Quota<TKey>(int atOnce, TimeSpan timeForOne) where TKey : notnull
{
    private static readonly TimeSpan SweepInterval = TimeSpan.FromMinutes(1);

    /// <summary>The time from which the full number is available again.</summary>
    private readonly Dictionary<TKey, TimeSpan> _recovered = [];

    private TimeSpan _nextSweep;

    public bool IsUsedUp(TKey key, TimeSpan now) => _recovered.GetValueOrDefault(key) > now + (atOnce - 1) * timeForOne;

    public void Use(TKey key, TimeSpan now)
    {
        if (now >= _nextSweep)
        {
            _nextSweep = now + SweepInterval;
            foreach (var (other, _) in _recovered.Where(entry => entry.Value <= now).ToArray())
                _recovered.Remove(other);
        }
        var recovered = _recovered.GetValueOrDefault(key);
        _recovered[key] = (recovered > now ? recovered : now) + timeForOne;
    }
}

/// <summary>What each address or player may do only so often.</summary>
internal sealed class Quotas
{
    public bool HasWarned { get; set; }

    /// <summary>New accounts. Two school classes can sign up at once, and after that one player every two minutes.</summary>
    public Quota<string> Signups { get; } = new(60, TimeSpan.FromMinutes(2));

    /// <summary>How often a player can follow the same other one, who learns of it each time.</summary>
    public Quota<(string Fan, string Idol)> Follows { get; } = new(3, TimeSpan.FromHours(8));

    /// <summary>Private lines that the players of one share write to a player who doesn't know them.</summary>
    public Quota<(string Share, string To)> Whispers { get; } = new(5, TimeSpan.FromSeconds(10));

    /// <summary>Invitations from the players of one share to a player who doesn't know them.</summary>
    public Quota<(string Share, string To)> Invitations { get; } = new(5, TimeSpan.FromSeconds(10));

    /// <summary>Lines of one share in public channels. Five friends can all write as fast as their clients let them, for ten seconds.</summary>
    public Quota<string> ChannelLines { get; } = new(30, TimeSpan.FromMilliseconds(400));

    /// <summary>Messages that one share causes at another player, such as chat lines, invitations and notices about new fans.</summary>
    public Quota<(string Share, string To)> Messages { get; } = new(200, TimeSpan.FromMilliseconds(50));

    /// <summary>Reports about the delays in a match. A room of 16 friends can all send one at once.</summary>
    public Quota<string> Delays { get; } = new(20, TimeSpan.FromSeconds(10));
}
