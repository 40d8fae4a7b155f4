namespace Kiv.Wire;

/// <summary>The chat channels of a session. The client leaves all of them when it moves to another server.</summary>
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

    /// <summary>The arguments are the channel and the member.</summary>
    public event Action<string, string>? Joined, Left;

    /// <summary>Raised when the client isn't in this channel any more, or couldn't join it.</summary>
    public event Action<string, ChannelMessage.ChannelError>? Error;

    public event Action<List<ChannelListMessage>>? ChannelList;

    /// <summary>The name of this client's player in every channel.</summary>
    public string Sender { get; set; } = "";

    public bool InChannel(string channel) => _channels.ContainsKey(channel);

    /// <summary>Asks to join a channel. Returns false if there is no connection, or if the client is already in the channel.</summary>
    public bool JoinChannel(string channel, Action<ChannelMessage> onLine) =>
        _session.IsConnected && _channels.TryAdd(channel, onLine) && Send(new ChannelMessage { channel = channel, join = true });

    /// <summary>Leaves a channel. <see cref="Left"/> is raised before this returns.</summary>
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
            // After the answer "joined already", the client is in the channel and must be able to leave it.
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
