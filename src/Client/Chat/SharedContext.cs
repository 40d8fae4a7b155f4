using Kiv.Client.Widgets;
using Kiv.Tables.Chat;
using static Kiv.Client.Net.KivGameServerManager;

namespace Kiv.Client.Chat;

/// <summary>The chat's data that stays when the player changes the stage. Each login begins with new data.</summary>
public sealed class SharedContext : DisposableSingleton<SharedContext>
{
    /// <summary>
    /// One history for each tab except the friends' tab. The channel's history also holds the lines of all other tabs, for the mini log.
    /// </summary>
    public Queue<ChatMessage>[] ChatMessages { get; } = [[], [], []];

    /// <summary>The chat with the newest line comes first.</summary>
    public List<FriendChatSession> FriendChatSessions { get; } = [];

    /// <summary>Whether a tab has unread lines. The index is the tab's number.</summary>
    public bool[] HasUnread { get; } = new bool[(int)ChatTarget_ChatWnd.kMax];

    public ChatChannel Channel { get; } = new();
    public ChatPace Pace { get; } = new();
    public Cooltime InputCooltime { get; } = new();

    /// <summary>The pause after a phrase from the window. The small log has its own.</summary>
    public Cooltime MacroCooltime { get; } = new();

    public Cooltime FriendListCooltime { get; } = new();

    /// <summary>Forgets the oldest lines. This happens when the window or the small log closes, or when a list is full.</summary>
    public void FlushOldChatMessages()
    {
        foreach (var history in ChatMessages.Concat(FriendChatSessions.Select(static session => session.Messages)))
            while (history.Count > ChatPrefs.MaxHistoryLines)
                history.Dequeue();
    }
}

public sealed class FriendChatSession(string ownerLoginId)
{
    public string SessionOwnerLoginId => ownerLoginId;
    public Queue<ChatMessage> Messages { get; } = [];
    public string Nickname { get; set; } = "";
    public PlayerPicture Picture { get; set; }
    public bool IsOnline { get; set; }
    public bool Focused { get; set; }
    public bool IsNew => Messages.LastOrDefault() is { New: true, Type: not KivGameServerManager.ChatType.kLocal };
}

public sealed class Cooltime
{
    // The start and the length are stored apart, because a rounded end time could show one second too many.
    private double _start, _seconds;

    public int SecondsLeft => (int)Math.Ceiling(Math.Max(0, _seconds - (Uptime.ElapsedSeconds - _start)));
    public bool IsRunning => SecondsLeft > 0;
    public string Label => IsRunning ? I18N.Format("COMMON:WORD_SECOND", SecondsLeft) : "";

    public void Start(double seconds) => (_start, _seconds) = (Uptime.ElapsedSeconds, seconds);
}

/// <summary>The chat's settings. Times are in seconds.</summary>
internal static class ChatPrefs
{
    public static int ChannelNoBegin => Read("ChannelNoBegin");
    public static int InputCooltimeChannelChat => Read("ChannelChatCooltime");
    public static int MegaphoneNotificationExposingDuration => Read("MegaphoneNotificationExposingDuration");
    public static int MegaphoneNotificationLastMessageMultiplier => Read("MegaphoneNotificationLastMessageMultiplier");
    public static int MaxHistoryLines => Read("MaxHistoryLines");
    public static int MaxCharactersInputChatText => Read("MaxCharactersInputLimit");

    public static int ChannelNoEnd(I18N.Localization language) => ChatChannelPreferencesTable.Get()?.GetFor(language, "ChannelNoEnd") ?? Read("ChannelNoEnd");

    private static int Read(string key) => ChatChannelPreferencesTable.Get()?.GetDefault(key) ?? 0;
}
