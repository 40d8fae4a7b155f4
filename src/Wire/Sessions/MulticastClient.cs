namespace Kiv.Wire;

/// <summary>The chat channels of one session. A redirect ends all memberships.</summary>
public sealed class MulticastClient
{
    private readonly ClientSession _session;
    private readonly Dictionary<string, Action<ChannelMessage>> _channels = [];

    public MulticastClient(ClientSession session)
    {
        _session = session;
        session.Received += OnReceived;
        session.SessionEvent += (type, _) =>
        {
            if (type is SessionEventType.kRedirectStarted or SessionEventType.kClosed)
                _channels.Clear();
        };
    }

    /// <summary>Channel and member.</summary>
    public event Action<string, string>? Joined, Left;

    /// <summary>The membership in that channel is over, or never began.</summary>
    public event Action<string, ChannelMessage.ChannelError>? Error;

    public event Action<List<ChannelListMessage>>? ChannelList;

    /// <summary>The own name in every channel.</summary>
    public string Sender { get; set; } = "";

    public bool InChannel(string channel) => _channels.ContainsKey(channel);

    /// <summary>False without a connection, and for a member.</summary>
    public bool JoinChannel(string channel, Action<ChannelMessage> onLine) =>
        _session.IsConnected && _channels.TryAdd(channel, onLine) && Send(new ChannelMessage { channel = channel, join = true });

    /// <summary>Raises <see cref="Left"/> before it returns.</summary>
    public bool LeaveChannel(string channel)
    {
        if (!_session.IsConnected || !_channels.Remove(channel))
            return false;
        Send(new ChannelMessage { channel = channel, leave = true });
        Left.SafeInvoke(channel, Sender);
        return true;
    }

    public bool SendToChannel(ChannelMessage line) => InChannel(line.channel) && Send(line);

    public bool RequestChannelList() => Send(new ChannelMessage());

    private bool Send(ChannelMessage message)
    {
        if (!_session.IsConnected)
            return false;
        message.sender = Sender;
        _session.Send(SessionEnvelope.Of(message));
        return true;
    }

    private void OnReceived(SessionEnvelope envelope)
    {
        if (envelope.Type != MessageType.multicast || envelope.ReadMessage() is not ChannelMessage message)
            return;
        if (!message.ShouldSerializechannel())
        {
            ChannelList.SafeInvoke(message.channels);
        }
        else if (message.ShouldSerializeerror_code())
        {
            // A client that gets "joined already" is a member, and must be able to leave.
            if (message.error_code != ChannelMessage.ChannelError.EC_ALREADY_JOINED)
                _channels.Remove(message.channel);
            Error.SafeInvoke(message.channel, message.error_code);
        }
        else if (_channels.TryGetValue(message.channel, out var onLine))
        {
            OnMemberMessage(message, onLine);
        }
    }

    private void OnMemberMessage(ChannelMessage message, Action<ChannelMessage> onLine)
    {
        if (message.join)
            Joined.SafeInvoke(message.channel, message.sender);
        else if (!message.leave)
            onLine.SafeInvoke(message);
        else if (message.sender != Sender)
            Left.SafeInvoke(message.channel, message.sender);
    }
}
