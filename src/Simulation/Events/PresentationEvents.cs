namespace Kiv.Simulation.Events;

/// <summary>A player shows an emoji of their character, or an item shows one for them.</summary>
public sealed record SendInGameEmojiEventData(uint SenderPlayerUID, int EmojiID, int CharacterID, int ItemID, bool WithSound) : IKivEventData
{
    public SendInGameEmojiEventData(uint senderPlayerUID, int emojiID, int characterID, bool withSound)
        : this(senderPlayerUID, emojiID, characterID, -1, withSound)
    {
    }

    public SendInGameEmojiEventData(uint senderPlayerUID, int itemID, bool withSound)
        : this(senderPlayerUID, -1, 0, itemID, withSound)
    {
    }
}
