/*
 * Builds rows of phrases and emotions, and sends one when its row is clicked. The click handlers
 * end in TrySend, which asks for the chat's target at that moment, hands the text to the visit's
 * sender and, on success, starts the pause and calls onSent. An emotion also shows a bubble over
 * the player, and the click for an expired one goes to the shop offer instead.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Widgets;
using Kiv.Tables.Chat;
using Kiv.Tables.Economy.Shops;
using static Kiv.Client.Net.KivGameServerManager;
using EmojiRow = Kiv.Tables.Chat.ChatBubbleEmojisTable.ChatBubbleEmojisData;

namespace Kiv.Client.Chat;

/// <summary>
/// The rows of phrases that the player can send with one click: the player's own macros, the fixed phrases, and the character's emotions.
/// </summary>
internal sealed class QuickChat(ChatVisit chat, Func<ChatTarget_ChatWnd> target, Cooltime pause, Action onSent)
{
    private const float CooltimeSeconds = 1.5f;
    private const int EmoticonShelf = 1;

    public List<JOVScrollItemData> Macros(bool showsCodes = false) =>
        [.. DataManager.Preferences.CustomData.ChatMacro.Value.Values.Select(phrase => Macro(phrase, showsCodes: showsCodes))];

    public List<JOVScrollItemData> FixedMacros() => [.. ChatSettingsFixedPresetTable.Get()!.Rows.Select(row => Macro(I18N.Get(row.TextKey), row.ID))];

    /// <summary>
    /// Descending order puts true before false, so built-in emotions come first. The sort is
    /// stable, so both groups keep the order of EmojiList.
    /// </summary>
    public List<JOVScrollItemData> EmotionRows() =>
    [
        .. EmojiBalloonController.EmojiList.Where(static row => row.CharacterID == DataManager.Characters.ServerData.CurrentCharacterID)
            .OrderByDescending(static row => row.IsBuiltIn).Select(Emotion),
    ];

    /// <summary>
    /// The ID stays -1 for a phrase that is not from the fixed table.
    /// </summary>
    private MacroListScrollItemData Macro(string phrase, int fixedMacroId = -1, bool showsCodes = false) =>
        new() { ChatText = phrase, ShowsCodes = showsCodes, OnClick = () => TrySend(phrase, fixedMacroId) };

    /// <summary>
    /// A built-in emotion is never locked; another one is locked only if the inventory has no entry
    /// for it. An entry that has expired is thus not locked, and the row learns of it through
    /// ExpireTime.
    /// </summary>
    private IngameEmoticonListScrollItemData Emotion(EmojiRow row)
    {
        var isOwned = DataManager.Inventory.CustomData.Emoticons.Value.TryGetValue(row.ID, out var owned);
        return new()
        {
            ContentsItemId = row.ID,
            EmojiSprite = Emoji.Of(row).LoadSingleFrame(1),
            ExpireTime = isOwned ? owned!.ExpireTime : null,
            IsLocked = !row.IsBuiltIn && !isOwned,
            CanUseAfterExpired = isOwned && owned!.CanUseAfterExpire,
            OnClickExpired = OfferShop,
            OnClick = () =>
            {
                // The bubble depends on the send, so a click during the pause shows nothing.
                if (TrySend(Emotions.TextOf(row)))
                    chat.Host.ShowChatBubble?.Invoke(DataManager.User.ServerData.LoginID, "", false, Emotions.ActingOf(row));
            },
        };
    }

    /// <summary>
    /// A failed send returns before the pause starts, so the player can try again at once.
    /// </summary>
    private bool TrySend(string text, int fixedMacroId = -1)
    {
        if (pause.IsRunning || !chat.Sender.Send(target(), text, fixedMacroId: fixedMacroId))
            return false;
        pause.Start(CooltimeSeconds);
        onSent();
        return true;
    }

    private void OfferShop()
    {
        // Rooms load the chat without a shop, so the player gets a message there.
        if (chat.Host.OpenShop is not { } openShop)
        {
            Tell.Line("COMMON:MSG_LOCKED_EMOTICON");
            return;
        }
        SharedOkCancelMessagebox.Instance.Add(I18N.Get("COMMON:WORD_PURCHASE_EMOTICON"), I18N.Get("COMMON:MSG_POPUP_PURCHASE_EMOTICON"),
            () => openShop(new StOpenShopData(EShopMode.kShop, ShopTableEnums.ECategory.kGameItem, EmoticonShelf)));
    }
}
