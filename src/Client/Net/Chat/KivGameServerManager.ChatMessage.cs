using System.Globalization;
using System.Text.RegularExpressions;

namespace Kiv.Client.Net;

// A line of chat, and how it is sent.
public sealed partial class KivGameServerManager
{
    // A text that begins with one of these prefixes and the separator holds data instead of plain text.
    public const char MESSAGE_PREFIX_SEPARATOR = '«';
    public const string MESSAGE_PREFIX_VOICE_MEMO = "»vmemo";
    public const string MESSAGE_PREFIX_EMOJI_CHAT = "»emoji";

    public enum ChatType { kLocal, kRemote, kMegaphone, kSystem }

    public enum ChatTarget_ChatLog { kUndefined = -1, kChannel, kParty, kMatchroom, kMax }

    public enum ChatTarget_ChatWnd { kUndefined = -1, kChannel, kParty, kMatchroom, kFriend, kMax }

    /// <summary>Returns the line as it is sent, with banned words hidden. The original line stays unchanged.</summary>
    public static TinyChatMessage TranslateChatMessage(ChatMessageType type, ChatMessage line)
    {
        var tiny = new TinyChatMessage
        {
            msg_type = type,
            from_name = line.Nickname,
            from_open_id = line.LoginIdSender,
            msg = PackText(line),
            timestamp = (uint)ServerTime.UtcNow.Ticks,
            from_origin = (int)I18N.Locale,
            // Empty texts become null, so that the message leaves them out.
            from_platform_picture = line.ProfileImageUrl.ReplaceIfNullOrEmpty(null),
            uploaded_picture_url = line.UploadedImageUrl.ReplaceIfNullOrEmpty(null),
            to_open_id = line.LoginIdReceiver.ReplaceIfNullOrEmpty(null),
        };
        if (line.Gender != Gender.GENDER_NONE)
            tiny.from_gender = line.Gender;
        if (line.Level >= 0)
            tiny.from_level = (uint)line.Level;
        if (line.ProfileImageIdx >= 0)
            tiny.from_profile_image_idx = line.ProfileImageIdx;
        if (line.ProfileBorderIdx >= 0)
            tiny.from_profile_border = line.ProfileBorderIdx;
        if (line.FixedMacroId > 0)
            tiny.fixed_macro = line.FixedMacroId;
        return tiny;
    }

    public static ChatMessage TranslateChatMessage(TinyChatMessage tiny, ChatType type)
    {
        var line = new ChatMessage
        {
            New = true,
            Type = type,
            LoginIdSender = tiny.from_open_id ?? "",
            LoginIdReceiver = tiny.to_open_id,
            Nickname = tiny.from_name ?? "",
            ChatText = tiny.msg ?? "",
            Gender = tiny.from_gender,
            ProfileImageUrl = tiny.from_platform_picture,
            UploadedImageUrl = tiny.uploaded_picture_url,
            Level = tiny.ShouldSerializefrom_level() ? (int)tiny.from_level : -1,
            ProfileImageIdx = tiny.ShouldSerializefrom_profile_image_idx() ? tiny.from_profile_image_idx : -1,
            ProfileBorderIdx = tiny.ShouldSerializefrom_profile_border() ? tiny.from_profile_border : -1,
            FixedMacroId = tiny.ShouldSerializefixed_macro() ? tiny.fixed_macro : -1,
            Locale = EnumUtility.CastEnumOrDefault(tiny.ShouldSerializefrom_origin() ? tiny.from_origin : -1, I18N.Localization.kMaxLocal),
        };
        TryParseVoiceMemoMessage(line);
        return line;
    }

    /// <summary>Moves the voice memo from the line's text into its own fields. A memo that can't be read stays plain text.</summary>
    public static bool TryParseVoiceMemoMessage(ChatMessage line)
    {
        if (VoiceMemoPattern().Match(line.ChatText) is not { Success: true } memo)
            return false;
        line.VoiceFileId = memo.Groups["id"].Value;
        line.ChatText = memo.Groups["text"].Value;
        line.NewVoiceFile = true;
        line.VoiceFileLengthInSec = float.Parse(memo.Groups["seconds"].ValueSpan, CultureInfo.InvariantCulture);
        return true;
    }

    /// <summary>Filters only what the player wrote, never an id or a number.</summary>
    private static string PackText(ChatMessage line)
    {
        var text = EmojiPattern().IsMatch(line.ChatText) ? line.ChatText : HideBannedWords(line.ChatText);
        return string.IsNullOrEmpty(line.VoiceFileId) ? text : string.Create(CultureInfo.InvariantCulture,
            $"{MESSAGE_PREFIX_VOICE_MEMO}{MESSAGE_PREFIX_SEPARATOR}{line.VoiceFileId}:{text}:{line.VoiceFileLengthInSec:0.###}");
    }

    private static string HideBannedWords(string text)
    {
        if (!BannedWordManager.Instance.IsInitiailzed)
            BannedWordManager.Instance.Initialize();
        return BannedWordManager.Instance.ReplaceBannedWordToAsterisk(text);
    }

    // The id comes from another player and ends up in a file name and an address. So it must be a plain name and never a path.
    [GeneratedRegex(@"^»vmemo«(?<id>[A-Za-z0-9_-][A-Za-z0-9_.-]{0,127}):(?<text>.*):(?<seconds>[0-9]{1,4}(\.[0-9]+)?)\z", RegexOptions.Singleline)]
    private static partial Regex VoiceMemoPattern();

    [GeneratedRegex(@"^»emoji«[0-9]+(:[0-9]+)?\z")]
    private static partial Regex EmojiPattern();

    /// <summary>Numbers that the sender left out are -1, and texts are empty.</summary>
    public sealed class ChatMessage
    {
        public ChatType Type { get; set; }
        public ChatTarget_ChatLog TargetLog { get; set; }
        public ChatTarget_ChatWnd TargetWnd { get; set; }
        public string LoginIdSender { get; set; } = "";
        public string LoginIdReceiver { get; set; } = "";
        public string Nickname { get; set; } = "";
        public string ChatText { get; set; } = "";
        public int FixedMacroId { get; set; } = -1;
        public Gender Gender { get; set; }
        public int Level { get; set; } = -1;
        public string ProfileImageUrl { get; set; } = "";
        public string UploadedImageUrl { get; set; } = "";
        public int ProfileImageIdx { get; set; } = -1;
        public int ProfileBorderIdx { get; set; } = -1;
        public bool New { get; set; }

        /// <summary>Whether the line was written on a plaza. Such lines appear in the same tab and history as those of a room.</summary>
        public bool IsFromPlaza { get; set; }

        /// <summary>The id of a voice memo's file, or empty if the line is no voice memo.</summary>
        public string VoiceFileId { get; set; } = "";
        public float VoiceFileLengthInSec { get; set; }
        public bool NewVoiceFile { get; set; }
        public I18N.Localization Locale { get; set; } = I18N.Localization.kMaxLocal;

        public ChatMessage Clone() => (ChatMessage)MemberwiseClone();
    }
}
