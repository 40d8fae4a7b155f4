/*
 * Sends lines of chat to the server and hands arriving lines to the event for their type. Lines to
 * friends and with a megaphone are sent with Ask and get their result through a callback; the
 * other kinds are only sent, and a refusal reaches the player through the general handler of
 * SCChatResult. ListenersOf maps types to events for all arriving lines. Whether anyone has
 * subscribed matters: lines from friends and match rooms without a listener wait in MissedChat,
 * while other kinds without one are not kept.
 */
using static Kiv.Protocol.ChatType;

namespace Kiv.Client.Net;

// All chat except that of the public channels.
public sealed partial class KivGameServerManager
{
    /// <summary>Also raised for lines to the player's own team in a room.</summary>
    public event Action<ChatMessage>? OnReceivedPartyChatMessage;
    /// <summary>
    /// While nobody has subscribed, lines of this kind go to MissedChat, as do those from friends.
    /// </summary>
    public event Action<ChatMessage>? OnReceivedMatchroomChatMessage;
    public event Action<ChatMessage>? OnReceivedFriendChatMessage;
    public event Action<ChatMessage>? OnReceivedPlazaChatMessage;
    public event Action<ChatMessage>? OnReceivedIngameChatMessage;
    public event Action<ChatMessage>? OnReceivedMegaphoneChatMessage;

    /// <summary>
    /// Lines from friends that arrived while no stage showed chat, for example during a match. The next chat window shows them.
    /// </summary>
    public Queue<(Protocol.ChatType Type, ChatMessage Line)> MissedChat { get; } = [];

    public IDisposable SendPartyChat(ChatMessage line) => Send(CreateChat(CT_PARTY, line));

    /// <summary>
    /// Has its own type on the wire, but arriving team lines raise the event for party chat.
    /// </summary>
    public IDisposable SendMatchroomTeamChat(ChatMessage line) => Send(CreateChat(CT_MATCH_TEAM, line));

    public IDisposable SendMatchroomChat(ChatMessage line) => Send(CreateChat(CT_GAMEROOM, line));

    public IDisposable SendIngameChat(ChatMessage line) => Send(CreateChat(CT_INGAME, line, ChatMessageType.CMT_CHAR_EMOTICON));

    public IDisposable SendPlazaChat(ChatMessage line) => Send(CreateChat(CT_PLAZA, line));

    /// <summary>
    /// The receiver's id must be set on the line, because the request takes its target from there.
    /// </summary>
    public IDisposable SendFriendChat(ChatMessage line, Action<ErrorCode>? onResult = null)
    {
        var request = CreateChat(CT_FRIEND, line);
        request.to_open_id = line.LoginIdReceiver;
        return Ask<SCChatResult>(request, reply => onResult?.Invoke(reply.result));
    }

    public IDisposable SendMegaphoneChat(ChatMessage line, Action<ErrorCode>? onResult = null)
    {
        var request = CreateChat(CT_MEGAPHONE, line);
        request.megaphone_type = ChatMegaphoneType.GOLD_MEGAPHONE;
        return Ask<SCChatResult>(request, reply => onResult?.Invoke(reply.result), onAny: reply =>
        {
            // Not every reply carries the item. Without one, the inventory keeps its value.
            if (reply.megaphone != null)
                DataManager.Inventory.ServerData.AddedMegaphoneItemInfo.Value = reply.megaphone;
        });
    }

    /// <summary>Sends a developer's command: a sign, the command and its arguments, such as "/give 1001 5".</summary>
    public IDisposable SendCheatMessage(string text)
    {
        // The first character is dropped whatever it is, so "/give 1001 5" becomes the command
        // "give" with the arguments "1001" and "5". Two spaces in a row produce an empty argument.
        var words = text.Split(' ');
        var request = new CSCheatMessage { cheat_cmd = string.Concat(words[0].Skip(1)) };
        request.cheat_params.AddRange(words.Skip(1));
        return Send(request);
    }

    [PacketBind(MessageType.sc_cheat_message)]
    private void OnPacketReceived(SCCheatMessage message)
    {
        if (message.result)
            Debug.Log(message.msg);
        else
            Debug.LogWarning(message.msg);
    }

    private static CSChatMessage CreateChat(Protocol.ChatType type, ChatMessage line, ChatMessageType kind = ChatMessageType.CMT_TEXT) =>
        new() { chat_type = type, chat_msg = TranslateChatMessage(kind, line) };

    [PacketBind(MessageType.sc_chat_message)]
    private void OnPacketReceived(SCChatMessage message)
    {
        // A message has one line in its own fields and may have more in two parallel lists. The
        // single line goes first, and Zip ignores entries without a partner: two types with one
        // text give one pair.
        foreach (var (type, tiny) in message.chat_types.Zip(message.chat_msgs).Prepend((message.chat_type, message.chat_msg)))
        {
            // The single line may be missing while the lists are filled.
            if (tiny == null)
                continue;
            var line = TranslateChatMessage(tiny, type == CT_MEGAPHONE ? ChatType.kMegaphone : ChatType.kRemote);
            // Only these two types are kept for later. The type is stored with the line, so that
            // the reader of the queue can tell them apart.
            if (type is CT_FRIEND or CT_GAMEROOM && ListenersOf(type) == null)
                MissedChat.Enqueue((type, line));
            else
                ListenersOf(type).SafeInvoke(line);
        }
    }

    [PacketBind(MessageType.sc_chat_result)]
    private void OnPacketReceived(SCChatResult message)
    {
        // A friend who is offline doesn't count as a failure here. The sender still learns of it
        // through the callback of SendFriendChat.
        if (message.result is ErrorCode.EC_OK or ErrorCode.EC_FRIEND_CHAT_TARGET_NOT_CONNECTED)
            return;
        Debug.LogWarning($"chat message failed, error_code:{message.result}");
        // A line to a friend or with a megaphone waits for this message, and shows its own text.
        if (!ExpectingReplies.Contains(MessageType.sc_chat_result))
            Notifier.ShowLine(message.result.ConvertToI18N());
    }

    [PacketBind(MessageType.sc_notify_chat_banned)]
    private void OnPacketReceived(SCNotifyChatBanned message) => DataManager.User.ServerData.ChatBannedUntilTs.Value = message.chat_banned_until_ts;

    /// <summary>
    /// Null means either that nobody has subscribed or that the type has no event. Lines of a type
    /// missing here are dropped without a message, so a new type needs an entry.
    /// </summary>
    private Action<ChatMessage>? ListenersOf(Protocol.ChatType type) => type switch
    {
        CT_GAMEROOM => OnReceivedMatchroomChatMessage,
        CT_INGAME => OnReceivedIngameChatMessage,
        CT_PARTY or CT_MATCH_TEAM => OnReceivedPartyChatMessage,
        CT_FRIEND => OnReceivedFriendChatMessage,
        CT_MEGAPHONE => OnReceivedMegaphoneChatMessage,
        CT_PLAZA => OnReceivedPlazaChatMessage,
        _ => null,
    };
}
