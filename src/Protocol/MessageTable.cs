namespace Kiv.Protocol;

/// <summary>
/// Names, classes and replies of the message types. All follow from the names in the schema's enum MessageType:
/// cs_login is the class CSLogin and is answered by sc_login. What doesn't follow the rule is listed here.
/// </summary>
public static class MessageTable
{
    private static readonly Type?[] Classes = new Type?[1 + (int)Enum.GetValues<MessageType>().Max()];

    private static readonly string[] CapitalWords = ["cs", "sc", "mm", "udp", "qa", "hp", "npc"];

    private static readonly Lazy<Dictionary<string, MessageType>> TypesByClassName =
        new(() => Enum.GetValues<MessageType>().ToDictionary(ClassName));

    /// <summary>What the client asks on its way into the lobby.</summary>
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

    /// <summary>The name in the schema, or the empty text for a number that is no message type.</summary>
    public static string Lookup(MessageType type) => Enum.GetName(type) ?? "";

    public static MessageType? Find(string name) => Enum.TryParse<MessageType>(name, out var type) && Lookup(type) == name ? type : null;

    /// <summary>The class of the message; null for other numbers and for the session's own messages.</summary>
    public static Type? GetType(MessageType type)
    {
        if ((uint)type >= (uint)Classes.Length)
            return null;
        // The session's own messages begin with an underscore.
        return Classes[(int)type] ??= Lookup(type).StartsWith('_') ? null : typeof(MessageTable).Assembly.GetType($"Kiv.Protocol.{ClassName(type)}");
    }

    /// <summary>The type of the messages of a class.</summary>
    public static MessageType TypeOf(Type messageClass) => TypesByClassName.Value.TryGetValue(messageClass.Name, out var type)
        ? type
        : throw new ArgumentException($"{messageClass.Name} is no message.");

    /// <summary>The class of what travels over a chat channel; null for the session's own chat message.</summary>
    public static Type? GetType(MulticastMessageType type) =>
        type == MulticastMessageType.tiny_chat_message ? typeof(TinyChatMessage) : null;

    /// <summary>The message that answers a request, or null when nothing does.</summary>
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
            // The server's messages of the same names are pushes, not replies.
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
