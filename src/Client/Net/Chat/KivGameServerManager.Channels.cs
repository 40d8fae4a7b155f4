using Kiv.Wire;
using static Kiv.Protocol.ChannelMessage;

namespace Kiv.Client.Net;

// The public chat channels. The player is in one channel at a time.
public sealed partial class KivGameServerManager
{
    private const float ChatKeepsConnectionSeconds = 16;

    private MulticastClient? _listenedMulticaster;

    /// <summary>The channel that the player wants to be in, or null after they left it or the server refused them.</summary>
    private ChannelJoin? _join;
    private Action<List<ChannelListMessage>?>? _onChannelList;

    public event Action<ChatMessage>? OnReceivedChannelChatMessage;

    /// <summary>The server's id of the account, which differs from the platform's id.</summary>
    public string MulticastSenderId => DataManager.User.ServerData.LoginID;

    public bool HasAllocatedMulticaster => Multicaster != null;

    /// <summary>The last channel that the player has joined, or empty after the player has left it.</summary>
    public string JoinedChannelId { get; private set; } = "";

    /// <summary>A redirect to another server or a new session ends the membership without a notification.</summary>
    public bool IsCurrentlyJoinedIn => _join is { IsConfirmed: true } && Multicaster?.InChannel(_join.Channel) == true;

    /// <summary>Returns false if the client can't send the request now. The caller then tries again later.</summary>
    /// <param name="onFailed">Runs when the server refuses, for example because the channel is full. The caller then chooses another
    /// channel.</param>
    public bool JoinChannel(string channelId, Action? onSucceeded = null, Action<ChannelError>? onFailed = null)
    {
        if (ListenToChannels() is not { } channels)
            return false;
        if (_join != null && _join.Channel != channelId)
            channels.LeaveChannel(_join.Channel);
        _join = new ChannelJoin(channelId) { OnSucceeded = onSucceeded, OnFailed = onFailed };
        return Enter(channels, channelId);
    }

    public bool LeaveChannel(Action? onSucceeded = null)
    {
        if (!IsCurrentlyJoinedIn || !Multicaster!.LeaveChannel(JoinedChannelId))
            return false;
        (_join, JoinedChannelId) = (null, "");
        onSucceeded.SafeInvoke();
        return true;
    }

    /// <param name="onList">Receives null if the session closes before the list arrives.</param>
    public bool RequestChannelList(Action<List<ChannelListMessage>?> onList)
    {
        if (ListenToChannels()?.RequestChannelList() != true)
            return false;
        _onChannelList += onList;
        return true;
    }

    public void SendChannelChat(ChatMessage line)
    {
        SendMulticastMessage(TranslateChatMessage(ChatMessageType.CMT_TEXT, line));
        SetConnectionEnsureUntil(ChatKeepsConnectionSeconds);
    }

    /// <summary>
    /// Returns false if the line can't be sent at once. If only the membership was lost, the client joins again and then sends the line.
    /// </summary>
    public bool SendMulticastMessage(TinyChatMessage line)
    {
        if (IsCurrentlyJoinedIn)
            return Multicaster!.SendToChannel(new ChannelMessage { channel = JoinedChannelId, bounce = true, tiny_chat_message = line });
        if (_join is not { } join || JoinedChannelId == "")
            return false;
        join.OnSucceeded += () => SendMulticastMessage(line);
        if (ListenToChannels() is { } channels && !channels.InChannel(join.Channel))
            Enter(channels, join.Channel);
        return false;
    }

    private MulticastClient? ListenToChannels()
    {
        if (Multicaster is not { } channels || IsRedirecting)
            return null;
        channels.Sender = MulticastSenderId;
        if (channels == _listenedMulticaster)
            return channels;
        _listenedMulticaster = channels;
        channels.Joined += OnUserJoinedChannel;
        channels.Error += OnChannelError;
        channels.ChannelList += OnChannelList;
        DisposablesOnSessionInvalidated.AddDisposer(() =>
        {
            // The next session may belong to another account, which must not send these lines.
            _join?.OnSucceeded = null;
            OnChannelList(null);
        });
        return channels;
    }

    private bool Enter(MulticastClient channels, string channel)
    {
        _join!.IsConfirmed = false;
        channels.LeaveChannel(channel);
        return channels.JoinChannel(channel, OnReceivedChannelMessage);
    }

    private void OnUserJoinedChannel(string channel, string sender)
    {
        if (sender != MulticastSenderId || _join is not { IsConfirmed: false } join || join.Channel != channel)
            return;
        var onSucceeded = join.OnSucceeded;
        join.IsConfirmed = true;
        join.HasRetried = false;
        join.OnSucceeded = null;
        JoinedChannelId = channel;
        onSucceeded.SafeInvoke();
    }

    private void OnChannelError(string channel, ChannelError error)
    {
        if (_join is not { } join || join.Channel != channel)
            return;
        if (error is ChannelError.EC_CLOSED or ChannelError.EC_ALREADY_LEFT or ChannelError.EC_ALREADY_JOINED && !join.HasRetried)
        {
            join.HasRetried = true;
            Enter(Multicaster!, channel);
            return;
        }
        (_join, JoinedChannelId) = (null, "");
        join.OnFailed.SafeInvoke(error);
    }

    private void OnChannelList(List<ChannelListMessage>? list)
    {
        var waiting = _onChannelList;
        _onChannelList = null;
        waiting.SafeInvoke(list);
    }

    private void OnReceivedChannelMessage(ChannelMessage message)
    {
        if (message.tiny_chat_message != null)
            OnReceivedChannelChatMessage.SafeInvoke(TranslateChatMessage(message.tiny_chat_message, ChatType.kRemote));
    }

    private sealed class ChannelJoin(string channel)
    {
        public string Channel => channel;
        public Action? OnSucceeded { get; set; }
        public Action<ChannelError>? OnFailed { get; init; }
        public bool IsConfirmed { get; set; }
        public bool HasRetried { get; set; }
    }
}
