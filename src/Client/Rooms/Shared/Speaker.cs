using Kiv.Client.Widgets;
using static Kiv.Client.Widgets.EmojiBalloonController.BalloonDirection;

namespace Kiv.Client.Rooms;

/// <summary>Shows a player's chat lines above their character, and lets the character act them.</summary>
public sealed class Speaker(string openId, CharacterDecoration figure, ProxyData_GameControl_PlayerSlot_ChatBubbleSet talk)
{
    private int CharacterId => figure.GetcharacterID();

    /// <summary>Shows the line. Only team-mates see the words of a team's line, but all players see the character act.</summary>
    /// <param name="alwaysShowsEmoji">Whether the emoji also appears for words that the character only acts, such as "haha".</param>
    /// <returns>The sound that belongs to the line.</returns>
    public AudioPlayInfo? Say(string text, bool isTeamChat, bool isTeamMate, ChatActing? acting, bool alwaysShowsEmoji = false)
    {
        talk.Active.Value = true;
        talk.BubbleSet[0].Bubble.SetText(isTeamChat ? "" : TypedText.WithEmoji(text));
        if (isTeamMate)
            talk.BubbleSet[1].Bubble.SetText(isTeamChat ? TypedText.WithEmoji(text) : "");
        if (acting == null || !Owns(acting.EmojiID))
            return null;
        // The emoji's bubble itself is silent, because the character plays the sound in the lines below. Other players' sounds are half as
        // loud.
        if ((acting.WithBubble || alwaysShowsEmoji) && (isTeamMate || !isTeamChat))
        {
            (isTeamChat ? talk.OnEventShowEmoticonParty : talk.OnEventShowEmoticonAll)
                .Invoke(acting.WithBubble ? kNoDirection : kFromLeft, CharacterId, acting.EmojiID, false);
        }
        figure.GetCharacter()?.PlayAnimation(acting.AnimationState, usingPriority: true);
        return acting.SoundOf(CharacterId) is { Length: > 0 } sound ? EmoteSoundManager.Instance.Play(DataManager.User.IsMe(openId), sound) : null;
    }

    private bool Owns(int emojiId)
    {
        var row = EmojiBalloonController.EmojiList.FirstOrDefault(row => row.CharacterID == CharacterId && row.EmojiID == emojiId);
        return row != null && DataManager.Match.CustomData.EmoticonItemIDsByLoginID.Value.TryGetValue(openId, out var items)
            && (row.IsBuiltIn || items.Exists(item => InventoryData.EmoticonItemInfo.FindEmoji(item)?.ID == row.ID));
    }
}
