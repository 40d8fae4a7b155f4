using System.Net;
using System.Net.Sockets;

namespace Kiv.Wire;

// How a session sends and receives datagrams. They use the keys of the TCP connection. The socket is opened for the first datagram. If it
// fails, the TCP connection isn't affected.
public sealed partial class ClientSession
{
    /// <summary>In seconds. During a match, datagrams arrive many times a second.</summary>
    private const double DatagramPatience = 2;

    private byte[]? _datagramBuffer;
    private IDatagramSocket? _udp;
    private int _udpPort;

    /// <summary>When the last datagram arrived at this socket; null if none has.</summary>
    private double? _datagramHeard;

    /// <summary>Whether datagrams arrive at the moment. If not, a network between client and server may block them.</summary>
    public bool HearsDatagrams => Now - _datagramHeard < DatagramPatience;

    /// <summary>Closes the socket, so that the next datagram uses a new port. This helps if a router has forgotten the old one.</summary>
    public void CloseUdp()
    {
        _udp?.Dispose();
        (_udp, _datagramHeard) = (null, null);
    }

    private void SendDatagram(SessionEnvelope envelope)
    {
        if (!IsConnected || _udpPort == 0)
            return;
        var datagram = _connection!.Cipher!.Seal(_datagramHeard != null ? envelope : envelope with { sid = _id }, isDatagram: true).ToBytes();
        if (datagram.Length > Frame.MaxDatagramLength)
            return;
        try
        {
            _udp ??= option.Network.OpenDatagrams(new IPEndPoint(_connection.Link.Local.Address, 0));
            _udp.Send(datagram, new IPEndPoint(_connection.Link.Remote.Address, _udpPort));
        }
        catch (SocketException error)
        {
            TransportError.SafeInvoke(TransportProtocol.kUdp, error.Message);
        }
    }

    private void ReceiveDatagrams()
    {
        while (_udp != null && _udp.TryReceive(_datagramBuffer ??= new byte[ushort.MaxValue], out var length, out _))
        {
            try
            {
                if (Frame.Read(_datagramBuffer.AsSpan(0, length), length, out _) is not { } frame)
                    continue;
                var envelope = _connection!.Cipher!.Open(frame, isDatagram: true);
                _datagramHeard = _lastHeard = Now;
                Received.SafeInvoke(envelope);
            }
            catch (WireException error)
            {
                TransportError.SafeInvoke(TransportProtocol.kUdp, error.Message);
            }
        }
    }
}
