using Kiv.Client.Figures;
using Kiv.Client.Widgets;
using Kiv.Tables.Chat;

namespace Kiv.Client.Lobby;

// Shows chat lines above their speakers. The character also plays the line's emotion if its player owns it.
public sealed partial class LobbyFigures
{
    /// <param name="key">The speaker's login id. Only lines from the player and the partner appear here; the chat window shows all
    /// others.</param>
    /// <param name="emojiID">The emotion that belongs to the line; null for none.</param>
    /// <param name="withBubble">Whether the emotion's picture is shown too.</param>
    public void OnShowChatBubble(string key, string text, int? emojiID = null, bool withBubble = false)
    {
        var isMine = key == _loginID;
        var speaker = isMine ? PlayerCharacterDeco : key == _lobby.Party.FriendId ? FriendCharacterDeco : null;
        if (speaker?.GetCharacter() == null)
            return;
        (isMine ? _view.PlayerChatBubbble : _view.FriendChatBubble).SetText(text);
        var emoji = EmojiBalloonController.EmojiList.FirstOrDefault(row => row.CharacterID == speaker.GetcharacterID() && row.EmojiID == emojiID);
        if (emoji == null || !(emoji.IsBuiltIn || (isMine ? PlayerOwns(emoji) : FriendOwns(emoji))))
            return;
        if (withBubble)
            (isMine ? _view.OnEventShowEmoticonMe : _view.OnEventShowEmoticonFriend)
                .Invoke(EmojiBalloonController.BalloonDirection.kNoDirection, emoji.CharacterID, emoji.EmojiID, false);
        if (Enum.TryParse<JOVMeshCharacter.EState>(emoji.AnimationState, ignoreCase: true, out var pose))
            speaker.PlayAnimation(pose);
        if (emoji.SoundClip != "")
            _lobby.Disposables.Add(EmoteSoundManager.Instance.Play(isMine, emoji.SoundClip));
    }

    private static bool Lasts(long? expiry) => !(expiry <= ServerTime.UtcNow.ToTimestamp());

    private static bool PlayerOwns(ChatBubbleEmojisTable.ChatBubbleEmojisData emoji) => DataManager.Inventory.CustomData.Emoticons.Value.Values
        .Any(owned => owned.CharacterID == emoji.CharacterID && owned.EmojiType == emoji.EmojiID && Lasts(owned.ExpireTime));

    private static bool FriendOwns(ChatBubbleEmojisTable.ChatBubbleEmojisData emoji) =>
        DataManager.Friend.CustomData.PairingPlayerInfo.Value?.Emoticons.Exists(owned => InventoryData.EmoticonItemInfo.FindEmoji(owned.emoticon_id) == emoji
            && Lasts(owned.ShouldSerializeemoticon_expires() ? owned.emoticon_expires : null)) == true;
}
