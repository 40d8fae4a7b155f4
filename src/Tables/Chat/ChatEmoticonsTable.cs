namespace Kiv.Tables.Chat;

/// <summary>Small pictures within chat texts.</summary>
public sealed class ChatEmoticonsTable()
    : ListTable<ChatEmoticonsTable, ChatEmoticonsTable.ChatEmoticonsData>("ChatEmoticons", "vk_chat_emoticons.json")
{
    public sealed class ChatEmoticonsData
    {
        /// <summary>Its decimal text names the icon in texts; players are offered those below 1000.</summary>
        public int ID { get; init; }
        /// <summary>Picture below "UI/Icons/Emoticons/image/slice/".</summary>
        public string Path { get; init; } = "";
    }
}
