namespace Kiv.Tables.Chat;

/// <summary>Small pictures inside chat texts.</summary>
public sealed class ChatEmoticonsTable()
    : ListTable<ChatEmoticonsTable, ChatEmoticonsTable.ChatEmoticonsData>("ChatEmoticons", "vk_chat_emoticons.json")
{
    public sealed class ChatEmoticonsData
    {
        /// <summary>Texts name the picture by this number. Players can choose those below 1000.</summary>
        public int ID { get; init; }
        [ResourcePath("UI/Icons/Emoticons/image/slice/{0}")] public string Path { get; init; } = "";
    }
}
