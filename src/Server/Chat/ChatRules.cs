using System.Text.RegularExpressions;
using Kiv.Tables.Chat;

namespace Kiv.Server;

/// <summary>The checks that every chat line must pass, and the account's rate limit.</summary>
[Stored("chat-pace", IsTransient = true)]
internal sealed partial class ChatRules
{
    private const int MostPartners = 50;

    public ChatPace Pace { get; set; } = new();

    /// <summary>To whom the player has written private lines, the latest last.</summary>
    public List<string> Partners { get; set; } = [];

    private static int LongestText => ChatChannelPreferencesTable.Get()!.GetDefault("MaxCharactersInputLimit", 100);

    /// <summary>
    /// Replaces the line by one that may be sent to others. It contains only what the server has checked or knows itself. This returns a
    /// refusal instead of throwing it, since most senders wait for no reply.
    /// </summary>
    public static ErrorCode Admit(Account sender, ref TinyChatMessage? line, string? receiverId = null)
    {
        if (line?.msg == null)
            return EC_CHAT_EMPTY_MESSAGE;
        if (sender.IsMuted)
        {
            sender.Push(new SCNotifyChatBanned { chat_banned_until_ts = sender.Profile.ChatBannedUntil });
            return EC_REPORT_ABUSE_CHAT_BLOCKED;
        }
        var (pace, now) = (sender.Get<ChatRules>().Pace, sender.Call.Server.WallclockInMs / 1000.0);
        if (!pace.HasTurn(now))
            return EC_CHAT_SEND_FAILED;
        pace.TakeTurn(now);
        if (CleanMessage(sender, line.msg) is not { } message)
            return EC_CHAT_INVALID_MESSAGE;
        line = Sign(sender, line, message, receiverId ?? sender.OpenId);
        return EC_OK;
    }

    /// <summary>Whether the receiver has nothing to do with the sender: doesn't follow them, and hasn't written to them.</summary>
    public static bool IsStranger(Account sender, Account receiver) =>
        sender != receiver && !receiver.IsComputer && !receiver.Follows(sender) && !receiver.Get<ChatRules>().Partners.Contains(sender.OpenId);

    /// <summary>
    /// Whether the receiver has blocked the sender, or an account of the same address if the sender is new. Somebody who is blocked could
    /// otherwise go on with another account. Older accounts of the address belong to other people.
    /// </summary>
    public static bool IsBlocked(Account sender, Account receiver) => receiver.Blocks(sender) || (Complaints.IsNewcomer(sender)
        && receiver.Get<Circle>().Blocked.Exists(blocked => new Account(sender.Call, blocked).Share() == sender.Share()));

    /// <summary>Counts an invitation to a party or a room. Refuses it if a stranger's address has sent too many to this player.</summary>
    public static ErrorCode AdmitInvitation(Account inviter, Account invitee)
    {
        if (!IsStranger(inviter, invitee))
            return EC_OK;
        if (IsBlocked(inviter, invitee))
            return EC_DENY_INVITE;
        var (quota, key, now) = (inviter.Call.Server.Service<Quotas>().Invitations, (inviter.Share(), invitee.OpenId), inviter.Call.Server.Uptime);
        if (quota.IsUsedUp(key, now))
            return EC_NOT_PASSED_MSG_INTERVAL;
        quota.Use(key, now);
        return EC_OK;
    }

    public void NotePartner(string openId)
    {
        Partners.Remove(openId);
        Partners.Add(openId);
        if (Partners.Count > MostPartners)
            Partners.RemoveAt(0);
    }

    private static string? CleanMessage(Account sender, string message)
    {
        if (!message.StartsWith("»vmemo«", StringComparison.Ordinal))
            return message.StartsWith("»emoji«", StringComparison.Ordinal) ? CheckEmotion(sender, message) : CleanText(sender.Call, message);
        var memo = MemoPattern().Match(message);
        return memo.Success && VoiceMemos.PublicIdOf(sender, memo.Groups[1].Value) is { } id && CleanText(sender.Call, memo.Groups[2].Value) is { } text
            ? $"»vmemo«{id}:{text}:{memo.Groups[3].Value}"
            : null;
    }

    private static string? CheckEmotion(Account sender, string message) =>
        ChatBubbleEmojisTable.Get()!.Rows.FirstOrDefault(row => message == $"»emoji«{row.CharacterID}:{row.EmojiID}") is { } emoji
        && (emoji.IsBuiltIn || Emoticons.Owns(sender, emoji)) ? message : null;

    private static string? CleanText(Call call, string text)
    {
        if (text.Length > LongestText)
            return null;
        text = Unprintable().Replace(text, " ");
        return string.IsNullOrWhiteSpace(text) ? null : call.Words().ReplaceBannedWordToAsterisk(text);
    }

    private static TinyChatMessage Sign(Account sender, TinyChatMessage line, string message, string receiverId)
    {
        var profile = sender.Profile;
        var signed = new TinyChatMessage
        {
            msg_type = line.msg_type,
            msg = message,
            timestamp = line.timestamp,
            to_open_id = receiverId,
            from_open_id = sender.OpenId,
            from_name = profile.Nickname,
            from_gender = profile.Gender,
            from_level = (uint)profile.Level,
            from_profile_image_idx = profile.Image,
            from_profile_border = profile.Border,
            uploaded_picture_url = profile.PhotoId == null ? null : Album.PhotoOf(sender),
        };
        if (line.ShouldSerializefrom_origin())
            signed.from_origin = line.from_origin;
        if (line.ShouldSerializefixed_macro())
            signed.fixed_macro = line.fixed_macro;
        return signed;
    }

    [GeneratedRegex(@"^»vmemo«([0-9a-f]{32}):(.*):(10|[0-9](?:\.[0-9]{1,3})?)\z", RegexOptions.Singleline)]
    private static partial Regex MemoPattern();

    /// <summary>Control characters, surrogates, line breaks, and marks that change the direction of writing.</summary>
    [GeneratedRegex(@"[\p{Cc}\p{Cs}\p{Zl}\p{Zp}\u202A-\u202E\u2066-\u2069\uFFFC]")]
    private static partial Regex Unprintable();
}
