using System.Net;

namespace Kiv.Server;

/// <summary>
/// Limits how many accounts are created from one address. A whole school can sign up at once, and after that one player every few minutes.
/// </summary>
internal sealed class SignupQuota
{
    private const int AtOnce = 60;
    private static readonly TimeSpan TimeForOne = TimeSpan.FromMinutes(2);

    /// <summary>The time at which each address may create the full number of accounts again.</summary>
    private readonly Dictionary<IPAddress, TimeSpan> _recovered = [];

    /// <summary>
    /// Private addresses have no limit. A router or a container may show all players under one of them, and operators know the people in
    /// their own network.
    /// </summary>
    public bool IsUsedUp(IPAddress address, TimeSpan now) =>
        !address.IsPrivate() && _recovered.GetValueOrDefault(address) > now + (AtOnce - 1) * TimeForOne;

    public void Use(IPAddress address, TimeSpan now)
    {
        foreach (var (other, _) in _recovered.Where(entry => entry.Value <= now).ToArray())
            _recovered.Remove(other);
        _recovered[address] = _recovered.GetValueOrDefault(address, now) + TimeForOne;
    }
}
