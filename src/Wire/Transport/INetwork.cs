using System.Net;

namespace Kiv.Wire;

/// <summary>Sockets, or what stands in for them. Nothing here blocks: both ends poll from their own loop.</summary>
public interface INetwork
{
    IStreamLink Connect(string host, int port);

    /// <summary>Port 0 takes a free one. Throws a <see cref="System.Net.Sockets.SocketException"/> when the port is in use.</summary>
    IStreamListener Listen(IPEndPoint address);

    IDatagramSocket OpenDatagrams(IPEndPoint address);
}

/// <summary>A TCP connection. Its methods throw an <see cref="IOException"/> once it has failed or the peer has closed it.</summary>
public interface IStreamLink : IDisposable
{
    /// <summary>Known from the start where the connection was accepted, and otherwise once bytes have arrived.</summary>
    IPEndPoint Local { get; }

    /// <inheritdoc cref="Local"/>
    IPEndPoint Remote { get; }

    /// <summary>Returns how many bytes were there, which may be none.</summary>
    int Receive(Span<byte> buffer);

    /// <summary>Returns how many bytes were taken, which may be none.</summary>
    int Send(ReadOnlySpan<byte> bytes);
}

public interface IStreamListener : IDisposable
{
    int Port { get; }

    IStreamLink? Accept();
}

public interface IDatagramSocket : IDisposable
{
    /// <summary>False when no datagram waits.</summary>
    bool TryReceive(Span<byte> buffer, out int length, out IPEndPoint from);

    /// <summary>A datagram that can't be sent is lost, like any other.</summary>
    void Send(ReadOnlySpan<byte> datagram, IPEndPoint to);
}
