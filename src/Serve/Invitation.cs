/*
 * Builds the text that tells the operator where the server listens and gives a friend a line of
 * JSON with which to reach it. The port and public key come from the running server's address, so
 * the server must have started before this is called. When the server listens on all addresses,
 * the machine's network interfaces are searched for one that can be handed out.
 */
using System.Net;
using System.Net.NetworkInformation;
using System.Text.Json;
using Kiv.Server;

namespace Kiv.Serve;

/// <summary>The text that a friend needs to find this server.</summary>
internal static class Invitation
{
    public static string For(ServerAddress server, TimeSpan zone, Arguments arguments)
    {
        var address = arguments.Listen.Equals(IPAddress.Any) || arguments.Listen.Equals(IPAddress.IPv6Any) ? OwnAddress(arguments.Listen) : null;
        var entry = new
        {
            DefineName = Environment.MachineName,
            ID = 1,
            RegionType = 1,
            TimeZoneOffset = zone,
            Address = address ?? server.Host,
            server.Port,
            server.PublicKey,
        };
        return $"""
            Kiv listens on {arguments.Listen}, port {server.Port}, with the accounts in {arguments.Folder}.
            To play here, save this line as host_runtime.json in Kiv's user folder, beside preferences.json:

            {JsonSerializer.Serialize(new[] { entry })}
            """;
    }

    /// <summary>Prefers a network with a connection to the outside, since friends can't reach networks for virtual machines.</summary>
    private static string? OwnAddress(IPAddress any) =>
        (from link in NetworkInterface.GetAllNetworkInterfaces()
         where link.OperationalStatus == OperationalStatus.Up
         orderby link.GetIPProperties().GatewayAddresses.Count == 0
         from own in link.GetIPProperties().UnicastAddresses
         where own.Address.AddressFamily == any.AddressFamily && !IPAddress.IsLoopback(own.Address) && !own.Address.IsIPv6LinkLocal
         select own.Address.ToString()).FirstOrDefault();
}
