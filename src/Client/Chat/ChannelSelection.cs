/*
 * Wires the buttons and fields of the channel popup to its own handlers when it is constructed.
 * Open starts from the current channel's language, Select records a choice without joining, and
 * Join hands the language and number to ChatChannel, whose Update makes the actual attempt later.
 */
using Kiv.Client.Match;
using Kiv.Client.Widgets;

namespace Kiv.Client.Chat;

/// <summary>The popup in which the player chooses a channel's language and number.</summary>
internal sealed class ChannelSelection
{
    private readonly ProxyData_ChatWindow _view;
    private readonly ChatChannel _channel;
    private I18N.Localization _selectedChannelLang;

    public ChannelSelection(ProxyData_ChatWindow view, ChatChannel channel)
    {
        (_view, _channel) = (view, channel);
        view.OpenSelectChannelPopup.Value = Open;
        view.ToggleChannelDropdownPopup.Value = ToggleLanguages;
        view.JoinSelectedChannel.Value = Join;
        // The &= can close the dropdown or leave it as it is, but never open it.
        view.ChannelDropdownArea.Value = () => view.ShowChannelDropdownPopup.Value &= InputHelper.IsCurrentInputIgnoreMiniPopup();
        view.SelectedChannelNo.OnChangeNotify = (_, hasEnded) =>
        {
            if (ChatEntry.IsSubmitted(hasEnded))
                Join();
        };
    }

    /// <summary>
    /// The range check drops kMaxLocal and whatever lies beyond it. GetChannelLang has no code of
    /// its own for Simplified Chinese and would return "ENG".
    /// </summary>
    private static IEnumerable<I18N.Localization> Languages => Enum.GetValues<I18N.Localization>()
        .Where(static language =>
        language is >= 0 and < I18N.Localization.kMaxLocal and not I18N.Localization.kSimplifiedChinese && !I18N.IsDeprecated(language));

    private void Open()
    {
        _view.ChannelPopup.Show();
        _view.SelectedChannelNo.Value = "";
        Select(_channel.CurrentChannelLanguage);
    }

    private void Select(I18N.Localization language)
    {
        _selectedChannelLang = language;
        _view.SelectedChannelLanguage.Value = I18N.GetName(language);
        _view.ShowChannelDropdownPopup.Value = false;
        _view.SelectChannelNoPlaceholder.Value =
            I18N.Format("CHATTING:MSG_INPUT_CHANNEL_NUMBER_WISHED", ChatPrefs.ChannelNoBegin, ChatPrefs.ChannelNoEnd(language));
    }

    private void ToggleLanguages()
    {
        _view.ShowChannelDropdownPopup.Value = !_view.ShowChannelDropdownPopup;
        // Rebuilt at each toggle, so that the Selected mark follows the latest choice.
        _view.ChannelLanguageItemdDataList.Value =
        [
            .. Languages.Select(language => new SimpleFilterScrollItemData
            {
                NameText = I18N.GetName(language), Selected = language == _selectedChannelLang, OnSelected = _ => Select(language),
            }),
        ];
    }

    private void Join()
    {
        var number = ChatChannel.UNKNOWN_CHANNEL_NO;
        // The player can correct a number that is too long.
        if (_view.SelectedChannelNo.Value != "" && !int.TryParse(_view.SelectedChannelNo.Value, out number))
            return;
        // An empty field leaves the number at UNKNOWN_CHANNEL_NO, so it joins only if the language
        // has changed. In channel 5, typing 5 with the same language just closes the popup, while
        // typing 7 joins.
        if (_selectedChannelLang != _channel.CurrentChannelLanguage || number != ChatChannel.UNKNOWN_CHANNEL_NO && number != _channel.CurrentChannel)
            _channel.JoinToChannel(_selectedChannelLang, number);
        _view.ChannelPopup.ClosePopup();
    }
}
