using System.Net;

namespace Kiv.Server;

/// <summary>How many accounts an address may still make. All players of a school can begin at once; after that it takes time.</summary>
internal sealed class SignupQuota
{
    private const int AtOnce = 60;
    private static readonly TimeSpan TimeForOne = TimeSpan.FromMinutes(2);

    /// <summary>When each address will have its whole quota again.</summary>
    private readonly Dictionary<IPAddress, TimeSpan> _recovered = [];

    /// <summary>A router or a container may show all players under one private address, and operators know the people in their own network.</summary>
    public bool IsUsedUp(IPAddress address, TimeSpan now) =>
        !address.IsPrivate() && _recovered.GetValueOrDefault(address) > now + (AtOnce - 1) * TimeForOne;

    public void Use(IPAddress address, TimeSpan now)
    {
        foreach (var (other, _) in _recovered.Where(entry => entry.Value <= now).ToArray())
            _recovered.Remove(other);
        _recovered[address] = _recovered.GetValueOrDefault(address, now) + TimeForOne;
    }
}
