using System.Net;
using System.Net.Sockets;

namespace Kiv.Wire;

/// <summary>
/// An address from which clients connect. The server divides its places, time and memory between the addresses. So if many clients share an
/// address, they take these only from each other.
/// </summary>
public sealed class Origin
{
    internal Origin(IPAddress address) => Address = address;

    public IPAddress Address { get; }

    /// <summary>How many seconds of the server's time the clients of this address have used recently.</summary>
    internal double Load { get; set; }

    /// <summary>Returns the address that counts. With IPv6, each home has a whole network, which counts as one address.</summary>
    public static IPAddress AddressOf(IPAddress address)
    {
        var plain = Plain(address);
        if (plain.AddressFamily != AddressFamily.InterNetworkV6)
            return plain;
        var bytes = plain.GetAddressBytes();
        bytes.AsSpan(8).Clear();
        return new IPAddress(bytes);
    }

    /// <summary>The sockets also accept IPv4, but show its addresses in the form of IPv6. This changes them back.</summary>
    internal static IPAddress Plain(IPAddress address) => address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address;
}
