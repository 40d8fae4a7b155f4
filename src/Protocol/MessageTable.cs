namespace Kiv.Protocol;

/// <summary>
/// The names, classes and replies of all message types. They follow from the names in the enum MessageType of the schema: cs_login has the
/// class CSLogin, and sc_login is its reply. The exceptions are listed here.
/// </summary>
public static class MessageTable
{
    private static readonly Type?[] Classes = new Type?[1 + (int)Enum.GetValues<MessageType>().Max()];

    private static readonly string[] CapitalWords = ["cs", "sc", "mm", "udp", "qa", "hp", "npc"];

    private static readonly Lazy<Dictionary<string, MessageType>> TypesByClassName =
        new(() => Enum.GetValues<MessageType>().ToDictionary(ClassName));

    /// <summary>The requests that the client sends between the login and the lobby.</summary>
    public static IReadOnlyList<MessageType> LoginRequests { get; } =
    [
        MessageType.cs_version, MessageType.cs_login, MessageType.cs_get_user_setting_info, MessageType.cs_booster_list,
        MessageType.cs_skill_piece_list, MessageType.cs_character_piece_list, MessageType.cs_show_quest, MessageType.cs_show_bubble_pass,
        MessageType.cs_pet_list, MessageType.cs_check_content_maintenance, MessageType.cs_show_special_event_shop, MessageType.cs_friend_list,
        MessageType.cs_mail_list, MessageType.cs_event_center_data, MessageType.cs_show_core_lab, MessageType.cs_timed_event_data,
        MessageType.cs_check_ranking_season, MessageType.cs_check_club_ranking_reward, MessageType.cs_show_event_shop,
        MessageType.cs_get_money_shop_history, MessageType.cs_daily_shop_info, MessageType.cs_get_ignore_list, MessageType.cs_timed_event_show,
        MessageType.cs_show_time_reward, MessageType.cs_check_weekly_ranking_reward, MessageType.cs_show_partner,
    ];

    /// <summary>Returns the name in the schema. If the number isn't a message type, returns an empty text.</summary>
    public static string Lookup(MessageType type) => Enum.GetName(type) ?? "";

    public static MessageType? Find(string name) => Enum.TryParse<MessageType>(name, out var type) && Lookup(type) == name ? type : null;

    /// <summary>
    /// Returns the class of the message. Returns null for the messages of the session itself, and for numbers that aren't message types.
    /// </summary>
    public static Type? GetType(MessageType type)
    {
        if ((uint)type >= (uint)Classes.Length)
            return null;
        // The names of the session's own messages begin with an underscore.
        return Classes[(int)type] ??= Lookup(type).StartsWith('_') ? null : typeof(MessageTable).Assembly.GetType($"Kiv.Protocol.{ClassName(type)}");
    }

    /// <summary>Returns the message type of a class.</summary>
    public static MessageType TypeOf(Type messageClass) => TypesByClassName.Value.TryGetValue(messageClass.Name, out var type)
        ? type
        : throw new ArgumentException($"{messageClass.Name} is no message.");

    /// <summary>Returns the class of the data in a chat channel. Returns null for the session's own chat message.</summary>
    public static Type? GetType(MulticastMessageType type) =>
        type == MulticastMessageType.tiny_chat_message ? typeof(TinyChatMessage) : null;

    /// <summary>Returns the message that answers a request, or null if it has no reply.</summary>
    public static MessageType? GetReply(MessageType request)
    {
        switch (request)
        {
            case MessageType.cs_cancel_join_match: return MessageType.sc_match_join_failure;
            case MessageType.cs_match_change_team: return MessageType.sc_match_room_update_team;
            case MessageType.cs_match_get_item: return MessageType.sc_match_get_item_failure;
            case MessageType.cs_match_touch: return MessageType.sc_match_touch_failure;
            case MessageType.cs_match_kick_bubble: return MessageType.sc_match_push_bubble;
            case MessageType.cs_chat_message: return MessageType.sc_chat_result;
            // The server also has messages with these names, but it sends them on its own and not as replies.
            case MessageType.cs_match_confirm:
            case MessageType.cs_check_waiting_pairing:
            case MessageType.cs_pairing_answer:
            case MessageType.cs_pairing_cancel_match:
            case MessageType.cs_pairing_invite:
            case MessageType.cs_pairing_quit:
            case MessageType.cs_match_loading_complete:
            case MessageType.cs_quit_match:
            case MessageType.cs_match_move:
            case MessageType.cs_match_spawn_monster:
            case MessageType.cs_udp_match_move:
            case MessageType.cs_check_alive:
            case MessageType.cs_waiting_count:
            case MessageType.cs_reset_expired_skill: return null;
        }
        var name = Lookup(request);
        return name.StartsWith("cs_", StringComparison.Ordinal) ? Find("sc_" + name[3..]) : null;
    }

    private static string ClassName(MessageType type) => type switch
    {
        MessageType.multicast => nameof(ChannelMessage),
        MessageType._sc_redirect => nameof(SessionRedirectMessage),
        MessageType.cs_pairing_show_update => nameof(CSShowPairingUpdate),
        MessageType.sc_match_spawn_monster => nameof(SCMatchSPawnMonster),
        MessageType.cs_get_server_wallclock => nameof(CSGetServerWallClock),
        MessageType.sc_get_server_wallclock => nameof(SCGetServerWallClock),
        MessageType.cs_udp_get_server_wallclock => nameof(CSUDPGetServerWallClock),
        MessageType.sc_udp_get_server_wallclock => nameof(SCUDPGetServerWallClock),
        MessageType.cs_unfollow_user => nameof(CSUnFollowUser),
        MessageType.sc_unfollow_user => nameof(SCUnFollowUser),
        MessageType.sc_notify_unfollow => nameof(SCNotifyUnFollow),
        MessageType.sc_magnetic_field_status => nameof(SCMagneticFieldSatus),
        _ => string.Concat(Lookup(type).Split('_', StringSplitOptions.RemoveEmptyEntries).Select(word =>
            CapitalWords.Contains(word) ? word.ToUpperInvariant() : char.ToUpperInvariant(word[0]) + word[1..])),
    };
}
