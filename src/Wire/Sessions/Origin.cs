using System.Net;
using System.Net.Sockets;

namespace Kiv.Wire;

/// <summary>
/// An address from which clients connect. What is scarce is divided between the addresses, since anybody can open many connections and make
/// many accounts. So if many clients share an address, they take from each other only.
/// </summary>
public sealed class Origin
{
    public Origin(IPAddress address)
    {
        var plain = Plain(address);
        Networks = plain.AddressFamily == AddressFamily.InterNetworkV6 ? [Cut(plain, 48), Cut(plain, 56), Cut(plain, 64)] : [new IPNetwork(plain, 32)];
    }

    /// <summary>
    /// The networks to which the address belongs, the largest first. With IPv4, it is the address alone. With IPv6, a home gets a network of
    /// 64, 56 or 48 bits from its provider, and can use any address in it.
    /// </summary>
    public IReadOnlyList<IPNetwork> Networks { get; }

    /// <summary>Whatever has the same value here counts as one address.</summary>
    public IPNetwork Share => Networks[0];

    /// <summary>The address that the operator sees and can ban. With IPv6, it stands for the whole <see cref="Share"/>.</summary>
    public IPAddress Address => Share.BaseAddress;

    /// <summary>
    /// Returns the items of the address that has the most of them, in the same order. With IPv6, it is the largest crowd in the largest network.
    /// If several crowds are equal, the one of the first item counts.
    /// </summary>
    public static List<T> CrowdIn<T>(IEnumerable<T> items, Func<T, Origin> originOf, Func<T, long>? sizeOf = null)
    {
        var crowd = items.ToList();
        for (var level = 0; crowd.Count > 1 && level < originOf(crowd[0]).Networks.Count; level++)
            crowd = [.. crowd.GroupBy(item => originOf(item).Networks[level]).MaxBy(group => sizeOf == null ? group.Count() : group.Sum(sizeOf))!];
        return crowd;
    }

    /// <summary>The sockets also accept IPv4, but show its addresses in the form of IPv6. This changes them back.</summary>
    internal static IPAddress Plain(IPAddress address) => address.IsIPv4MappedToIPv6 ? address.MapToIPv4() : address;

    private static IPNetwork Cut(IPAddress address, int bits)
    {
        var bytes = address.GetAddressBytes();
        bytes.AsSpan(bits / 8).Clear();
        return new IPNetwork(new IPAddress(bytes), bits);
    }
}
