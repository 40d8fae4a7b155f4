using System.Net;
using System.Net.Sockets;

namespace Kiv.Wire;

/// <summary>
/// An address from which clients come. The server shares out its places, time and memory by address first, so that a crowd behind one address
/// takes them only from itself.
/// </summary>
public sealed class Origin
{
    internal Origin(IPAddress address) => Address = address;

    public IPAddress Address { get; }

    /// <summary>Seconds of the server's time that its clients have taken of late.</summary>
    internal double Load { get; set; }

    /// <summary>With IPv6 each home has a whole network, whose addresses count as one.</summary>
    public static IPAddress AddressOf(IPAddress address)
    {
        var plain = Plain(address);
        if (plain.AddressFamily != AddressFamily.InterNetworkV6)
            return plain;
        var bytes = plain.GetAddressBytes();
        bytes.AsSpan(8).Clear();
        return new IPAddress(bytes);
    }

    /// <summary>A socket for both families shows the addresses of IPv4 as those of IPv6.</summary>
    internal static IPAddress Plain(IPAddress address) => address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address;
}
