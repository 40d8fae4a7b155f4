using System.Net;

namespace Kiv.Wire;

/// <summary>
/// The network, or a replacement for tests. None of the methods wait. The client and the server call them again and again.
/// </summary>
public interface INetwork
{
    IStreamLink Connect(string host, int port);

    /// <summary>
    /// Opens a port, or any free port if the number is 0. Throws a <see cref="System.Net.Sockets.SocketException"/> if the port is in use.
    /// </summary>
    IStreamListener Listen(IPEndPoint address);

    IDatagramSocket OpenDatagrams(IPEndPoint address);
}

/// <summary>
/// A TCP connection. Its methods throw an <see cref="IOException"/> if it has failed, or if the other side has closed it.
/// </summary>
public interface IStreamLink : IDisposable
{
    /// <summary>Known at once for a connection that was accepted, and otherwise when the first bytes have arrived.</summary>
    IPEndPoint Local { get; }

    /// <inheritdoc cref="Local"/>
    IPEndPoint Remote { get; }

    /// <summary>Returns how many bytes have arrived. It can be 0.</summary>
    int Receive(Span<byte> buffer);

    /// <summary>Returns how many bytes were accepted. It can be 0.</summary>
    int Send(ReadOnlySpan<byte> bytes);

    /// <summary>What has arrived stays unread for now, and doesn't end the next wait for the network.</summary>
    void Rest()
    {
    }
}

public interface IStreamListener : IDisposable
{
    int Port { get; }

    IStreamLink? Accept();
}

public interface IDatagramSocket : IDisposable
{
    /// <summary>Returns false if no datagram has arrived.</summary>
    bool TryReceive(Span<byte> buffer, out int length, out IPEndPoint from);

    /// <summary>Sends a datagram. If that isn't possible, the datagram is lost without an error.</summary>
    void Send(ReadOnlySpan<byte> datagram, IPEndPoint to);
}
