using System.Net;

namespace Kiv.Common;

public static class AddressExtension
{
    private static readonly IPNetwork[] Private =
        [.. new[] { "0.0.0.0/8", "10.0.0.0/8", "172.16.0.0/12", "192.168.0.0/16", "169.254.0.0/16", "::/128" }.Select(IPNetwork.Parse)];

    /// <summary>Whether the address belongs to this machine or its own network, and not to the public internet.</summary>
    public static bool IsPrivate(this IPAddress address)
    {
        var plain = address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address;
        return IPAddress.IsLoopback(plain) || plain.IsIPv6UniqueLocal || plain.IsIPv6LinkLocal || Array.Exists(Private, range => range.Contains(plain));
    }
}
