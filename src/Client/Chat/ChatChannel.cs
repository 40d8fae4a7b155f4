using static Kiv.Tables.Texts.I18N.Localization;

namespace Kiv.Client.Chat;

/// <summary>
/// Keeps the player in a chat channel while a stage shows the chat. A move to another game server ends the membership, so it is renewed
/// when it is missing.
/// </summary>
public sealed class ChatChannel
{
    public const int UNKNOWN_CHANNEL_NO = -1;
    private const float RetrySeconds = 0.5f, PatienceSeconds = 5, RestSeconds = 30;

    private readonly Cooltime _pause = new();

    /// <summary>Counts the attempts to join, so that a late reply to an earlier attempt is ignored.</summary>
    private int _attempt;
    private (I18N.Localization Language, int Number)? _wish;

    /// <summary>True during the pause after a refusal. The player can choose another channel then.</summary>
    private bool _isRefused;

    /// <summary>
    /// Raised with a line for the channel's tab. The second value says whether the line may be the same as the one before it.
    /// </summary>
    public event Action<string, bool>? Told;

    public int CurrentChannel { get; private set; } = UNKNOWN_CHANNEL_NO;
    public I18N.Localization CurrentChannelLanguage { get; private set; } = I18N.Locale is kSimplifiedChinese ? kEnglish : I18N.Locale;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    public static string GetChannelLang(I18N.Localization language) => language switch
    {
        kKorean => "KOR",
        kTraditionalChinese => "TCH",
        kSpanish => "SPA",
        kPortuguese => "POR",
        kVietnamese => "VIE",
        kThai => "THA",
        kIndonesian => "IND",
        _ => "ENG",
    };

    /// <param name="number"><see cref="UNKNOWN_CHANNEL_NO"/> joins any channel that is not full.</param>
    public void JoinToChannel(I18N.Localization language, int number)
    {
        // While the player is still joining a channel, another choice is ignored.
        if (!Server.IsCurrentlyJoinedIn && !_isRefused)
            return;
        LeaveFromChannel();
        _wish = (language, number);
    }

    public void LeaveFromChannel()
    {
        (_attempt, _wish) = (_attempt + 1, null);
        _pause.Start(0);
        Server.LeaveChannel();
    }

    public void Update()
    {
        if (Server.IsCurrentlyJoinedIn || !Server.IsLoggedIn || !Server.CanSendMessage || _pause.IsRunning)
            return;
        var ((language, number), attempt) = (_wish ?? (CurrentChannelLanguage, CurrentChannel), ++_attempt);
        _isRefused = false;
        _pause.Start(PatienceSeconds);
        if (number != UNKNOWN_CHANNEL_NO)
            Join(number);
        else if (!MulticastChannelLoadBalancer.RequestChooseChannel(GetChannelLang(language), ChatPrefs.ChannelNoEnd(language), Join))
            _pause.Start(RetrySeconds);

        void Join(int chosen)
        {
            chosen = Math.Min(Math.Max(chosen, ChatPrefs.ChannelNoBegin), ChatPrefs.ChannelNoEnd(language));
            var id = MulticastChannelLoadBalancer.GetChannelId(GetChannelLang(language), chosen);
            if (attempt == _attempt && !Server.JoinChannel(id, () => OnJoined(language, chosen), _ => OnRefused(chosen)))
                _pause.Start(RetrySeconds);
        }
    }

    private void OnJoined(I18N.Localization language, int number)
    {
        var hasMoved = (language, number) != (CurrentChannelLanguage, CurrentChannel);
        (CurrentChannelLanguage, CurrentChannel, _wish) = (language, number, null);
        _pause.Start(0);
        Told?.Invoke(I18N.Format("CHATTING:MSG_ENTRY_CHANNEL_NUMBER", number), hasMoved);
    }

    /// <summary>
    /// Runs when the channel is full. Tries the previous channel, then any channel; if all are full, tries again after a pause.
    /// </summary>
    private void OnRefused(int number)
    {
        _isRefused = true;
        _pause.Start(_wish == null && CurrentChannel == UNKNOWN_CHANNEL_NO ? RestSeconds : 0);
        if (_wish == null)
            CurrentChannel = UNKNOWN_CHANNEL_NO;
        _wish = null;
        Told?.Invoke(I18N.Format("CHATTING:MSG_CHANNEL_FULL", number), false);
    }
}
