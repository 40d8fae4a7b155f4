/*
 * Routes a chat line to the player's or the partner's figure and drops it if the speaker is
 * neither. The text bubble is set first and needs no emoji. Balloon, animation and sound follow
 * only when the line carries acting, the emoji table has a row for the speaker's current
 * character, and that emoji is built in or owned by the speaker.
 */
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using Kiv.Tables.Chat;

namespace Kiv.Client.Lobby;

// Shows chat lines above their speakers. The character also plays the line's emotion if its player owns it.
public sealed partial class LobbyFigures
{
    /// <param name="key">The speaker's login id. Only lines from the player and the partner appear here; the chat window shows all
    /// others.</param>
    public void OnShowChatBubble(string key, string text, ChatActing? acting = null)
    {
        var isMine = key == _loginID;
        var speaker = isMine ? PlayerCharacterDeco : key == _lobby.Party.FriendId ? FriendCharacterDeco : null;
        if (speaker == null)
            return;
        (isMine ? _view.PlayerChatBubbble : _view.FriendChatBubble).SetText(text);
        var emoji = EmojiBalloonController.EmojiList.FirstOrDefault(row => row.CharacterID == speaker.GetcharacterID() && row.EmojiID == acting?.EmojiID);
        if (acting == null || emoji == null || !(emoji.IsBuiltIn || (isMine ? PlayerOwns(emoji) : FriendOwns(emoji))))
            return;
        if (acting.WithBubble)
            (isMine ? _view.OnEventShowEmoticonMe : _view.OnEventShowEmoticonFriend)
                .Invoke(EmojiBalloonController.BalloonDirection.kNoDirection, emoji.CharacterID, emoji.EmojiID, false);
        speaker.PlayAnimation(acting.AnimationState);
        if (acting.SoundOf(emoji.CharacterID) is { Length: > 0 } sound)
            _lobby.Disposables.Add(EmoteSoundManager.Instance.Play(isMine, sound));
    }

    /// <summary>
    /// A comparison with null is false, so after the negation an item without expiry lasts. An
    /// expiry equal to the current second has already run out: 100 at time 100 gives false.
    /// </summary>
    private static bool Lasts(long? expiry) => !(expiry <= ServerTime.UtcNow.ToTimestamp());

    private static bool PlayerOwns(ChatBubbleEmojisTable.ChatBubbleEmojisData emoji) => DataManager.Inventory.CustomData.Emoticons.Value.Values
        .Any(owned => owned.CharacterID == emoji.CharacterID && owned.EmojiType == emoji.EmojiID && Lasts(owned.ExpireTime));

    /// <summary>
    /// Without pairing info the chain yields null, and == true turns that into "not owned". An
    /// expiry field that was not set is passed as null, which Lasts takes as unlimited.
    /// </summary>
    private static bool FriendOwns(ChatBubbleEmojisTable.ChatBubbleEmojisData emoji) =>
        DataManager.Friend.CustomData.PairingPlayerInfo.Value?.Emoticons.Exists(owned => InventoryData.EmoticonItemInfo.FindEmoji(owned.emoticon_id) == emoji
            && Lasts(owned.ShouldSerializeemoticon_expires() ? owned.emoticon_expires : null)) == true;
}
