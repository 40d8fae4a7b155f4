/*
 * Ties a toggle button, a popup and a list of emoji to one input field; nothing responds until
 * Serve has been called with that field.
 */
using Kiv.Client.Match;
using Kiv.Client.Widgets;

namespace Kiv.Client.Chat;

/// <summary>The popup with small pictures, which are added to the text as codes: <c>use UI/Chat/Parts/emoji</c>.</summary>
public sealed class EmojiPicker
{
    private const int CHARACTER_COUNT_FOR_EMOJI_CODE = 3;

    public readonly ProxyData.ButtonField Toggle = new();
    public readonly ProxyData.BoolField IsOpen = new();
    public readonly ProxyData.ItemDataListField EmojiDataList = new();
    public readonly ProxyData.MiniPopupField Area = new();

    public void Serve(ProxyData.InputField input)
    {
        Area.Value = () => IsOpen.Value &= InputHelper.IsCurrentInputIgnoreMiniPopup();
        Toggle.Value = () =>
        {
            // A disabled input keeps the popup from opening, but an open popup can still be
            // closed. The list is built anew each time, so it follows the currently permitted
            // emoji.
            IsOpen.Value = !IsOpen && input.Enable;
            EmojiDataList.Value = [.. JOVEmojiSpriteProvider.UserPermittedEmojis.Select(RowOf)];
        };

        EmojiListScrollItemData RowOf(JOVEmojiSpriteProvider.IconName emoji) => new()
        {
            EmojiSprite = emoji.Sprite,
            OnClick = () =>
            {
                // Needs room for three characters: with a limit of 100 and 98 typed, 2 are left,
                // so the click only returns the focus.
                if (ChatPrefs.MaxCharactersInputChatText - input.Value.Length >= CHARACTER_COUNT_FOR_EMOJI_CODE)
                    input.InsertText?.Invoke($"%{emoji.Name}");
                input.SetFocus?.Invoke();
            },
        };
    }
}
