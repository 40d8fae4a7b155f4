/*
 * Subscribes to the server's chat events for as long as a visit lasts, with one handler per kind
 * of line. Channel, party, matchroom and friend lines go through Receive; megaphone and plaza
 * lines have their own paths. Blocked senders are dropped first, then emotions are taken out where
 * they can occur, and AddNewChatMessage files what remains. System lines skip these checks and go
 * straight to AddNewChatMessage.
 */
using Kiv.Client.Lobby;
using Kiv.Tables.Chat;
using static Kiv.Client.Net.KivGameServerManager;
using static Kiv.Client.Net.KivGameServerManager.ChatTarget_ChatWnd;
using ChatType = Kiv.Client.Net.KivGameServerManager.ChatType;

namespace Kiv.Client.Chat;

/// <summary>Receives every chat line from the server, and passes it on to the history, the lists and the speaker's bubble.</summary>
internal sealed class ChatIntake : IDisposable
{
    private readonly ChatVisit _chat;

    public ChatIntake(ChatVisit chat)
    {
        _chat = chat;
        Server.OnReceivedChannelChatMessage += OnChannel;
        Server.OnReceivedMegaphoneChatMessage += OnMegaphone;
        Server.OnReceivedPartyChatMessage += OnParty;
        Server.OnReceivedMatchroomChatMessage += OnMatchroom;
        Server.OnReceivedFriendChatMessage += OnFriend;
        Server.OnReceivedPlazaChatMessage += OnPlaza;
        chat.Shared.Channel.Told += OnChannelNews;
        // Handles the lines that were queued while nobody listened. The handlers run at once and
        // use the visit's Friends, Window, Log and Banner, so ChatVisit must create those before
        // this object.
        while (Server.MissedChat.TryDequeue(out var missed))
        {
            if (missed.Type == Protocol.ChatType.CT_FRIEND)
                OnFriend(missed.Line);
            else
                OnMatchroom(missed.Line);
        }
    }

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public static bool IsBlockedUser(string loginID) => DataManager.Preferences.ServerData.ChatUserBlacklist.Value.ContainsKey(loginID);

    public void AddSystemLine(string text, ChatTarget_ChatWnd target, bool mayRepeat = false)
    {
        // Compares with the latest system line in the log, even if players have written since.
        // ChatChannel passes true only after a real move, so renewing the membership of channel 5
        // doesn't announce channel 5 again.
        if (mayRepeat || _chat.Shared.ChatMessages[(int)target].LastOrDefault(static line => line.Type == ChatType.kSystem)?.ChatText != text)
            AddNewChatMessage(new ChatMessage { Type = ChatType.kSystem, ChatText = text }, target);
    }

    /// <summary>
    /// Must undo each subscription of the constructor. The server manager outlives the visit, so a
    /// handler left behind would keep filing lines into a stage that the player has left.
    /// </summary>
    public void Dispose()
    {
        Server.OnReceivedChannelChatMessage -= OnChannel;
        Server.OnReceivedMegaphoneChatMessage -= OnMegaphone;
        Server.OnReceivedPartyChatMessage -= OnParty;
        Server.OnReceivedMatchroomChatMessage -= OnMatchroom;
        Server.OnReceivedFriendChatMessage -= OnFriend;
        Server.OnReceivedPlazaChatMessage -= OnPlaza;
        _chat.Shared.Channel.Told -= OnChannelNews;
    }

    /// <summary>
    /// The server sends the player's own lines to a friend back to the player. Marks such a line as local, and swaps sender and receiver,
    /// so that it belongs to the friend's chat.
    /// </summary>
    private static void TreatMessageAsLocalIfBounced(ChatMessage message)
    {
        // The right side is read in full before anything is assigned, so the swap needs no
        // temporary. From here on, AuthorId must be used to find who wrote the line.
        if (DataManager.User.IsMe(message.LoginIdSender))
            (message.Type, message.LoginIdSender, message.LoginIdReceiver) = (ChatType.kLocal, message.LoginIdReceiver, message.LoginIdSender);
    }

    private void OnChannelNews(string text, bool mayRepeat) => AddSystemLine(text, kChannel, mayRepeat);

    private void OnChannel(ChatMessage message) => Receive(message, kChannel);

    private void OnParty(ChatMessage message) => Receive(message, kParty);

    private void OnMatchroom(ChatMessage message) => Receive(message, kMatchroom);

    private void OnFriend(ChatMessage message)
    {
        // Runs after Receive, because the friend's chat is found by LoginIdSender, which holds the
        // friend's id only after the swap.
        if (Receive(message, kFriend))
            _chat.Friends.AddNewFriendMessage(message);
    }

    private void OnMegaphone(ChatMessage message)
    {
        if (IsBlockedUser(message.LoginIdSender))
            return;
        AddNewChatMessage(message, kChannel);
        // The window's megaphone gets lines in all languages, but the banner only those for the
        // player's language. AddNewChatMessage applies the same language test before it keeps a
        // line.
        _chat.Window.Megaphone?.Announce(message);
        if (message.IsForMyLanguage())
            _chat.Banner.Announce(message);
    }

    private void OnPlaza(ChatMessage message)
    {
        if (IsBlockedUser(message.LoginIdSender) || TakeEmotion(message, isTeamChat: false))
            return;
        // Plaza lines share the matchroom tab, so the flag must be set before the lists receive
        // the line.
        message.IsFromPlaza = true;
        AddNewChatMessage(message, kMatchroom);
        Server.ReceivedPlazaChat(message);
    }

    private bool Receive(ChatMessage message, ChatTarget_ChatWnd target)
    {
        // Both tests need the real sender, so they come before the swap. Afterwards, the player's
        // own line to a friend would be judged by the friend's id.
        if (IsBlockedUser(message.LoginIdSender) || TakeEmotion(message, target == kParty, isShown: target is kParty or kMatchroom))
            return false;
        TreatMessageAsLocalIfBounced(message);
        AddNewChatMessage(message, target);
        return true;
    }

    /// <summary>
    /// Shows an emotion on its sender's character, and not as a chat line. The player's own emotion was already shown when it was sent.
    /// </summary>
    private bool TakeEmotion(ChatMessage message, bool isTeamChat, bool isShown = true)
    {
        // True means that the line is used up, even if the emotion can't be parsed or isn't shown.
        // Emotions in channel and friend chat thus vanish without a trace.
        if (!Emotions.IsEmotion(message.ChatText))
            return false;
        if (isShown && !DataManager.User.IsMe(message.LoginIdSender) && Emotions.Parse(message.ChatText) is { } emotion)
            _chat.Host.ShowChatBubble?.Invoke(message.LoginIdSender, "", isTeamChat, Emotions.ActingOf(emotion));
        return true;
    }

    private void AddNewChatMessage(ChatMessage message, ChatTarget_ChatWnd target)
    {
        message.TargetWnd = target;
        // Friend lines have no log of their own and go to the channel log. The other targets are
        // cast, which relies on both enums having the same values for them.
        message.TargetLog = target == kFriend ? ChatTarget_ChatLog.kChannel : (ChatTarget_ChatLog)target;
        // A preset phrase travels as an id, and its text is looked up here. Without a matching
        // preset, the text that was sent stays.
        message.ChatText = ChatSettingsFixedPresetTable.GetText(message.FixedMacroId) ?? message.ChatText;
        var isKept = message.Type != ChatType.kMegaphone || message.IsForMyLanguage();
        // Also clears the unread mark when the window is showing this tab. The player's own lines
        // change nothing.
        if (target != kFriend && !DataManager.User.IsMe(message.LoginIdSender))
            _chat.Shared.HasUnread[(int)target] = message.New = !_chat.Window.Shows(target);
        if (!isKept)
            return;
        _chat.Shared.ChatMessages[(int)message.TargetLog].Enqueue(message);
        // The channel log collects the lines of the other logs too. A party line is therefore
        // stored twice, a friend line once.
        if (message.TargetLog != ChatTarget_ChatLog.kChannel)
            _chat.Shared.ChatMessages[(int)ChatTarget_ChatLog.kChannel].Enqueue(message);
        _chat.Log.Append(message);
        // Friend lines reach their list through OnFriend instead.
        if (target != kFriend)
            _chat.Window.Append(message);
        if (target is kParty or kMatchroom && message.Type != ChatType.kSystem)
            ShowBubble(message);
    }

    private void ShowBubble(ChatMessage message)
    {
        var isTeamChat = message.TargetWnd == kParty;
        var hasPartner = DataManager.Invitations.CustomData.InvitationStatus.Value
            is InvitationData.EPartySlotStatus.kInParty or InvitationData.EPartySlotStatus.kMatchingInProgress;
        // Only a team line in the lobby without a partner gets no bubble. With a partner there, or
        // in another stage, it does.
        if (!isTeamChat || hasPartner || _chat.Host.Stage is not GameStageLobby)
            _chat.Host.ShowChatBubble?.Invoke(message.AuthorId(), message.ChatText, isTeamChat, Emotions.DetectAnimStateFromChatText(message.ChatText));
    }
}
