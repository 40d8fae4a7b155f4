namespace Kiv.Tables.Config;

/// <summary>Notifications for players who haven't played for a while.</summary>
public sealed class LocalPushTable()
    : KeyedTable<LocalPushTable, int, LocalPushTable.LocalPushData>("LocalPush", "vk_local_push.json", row => row.ID)
{
    private const int AtOnce = 2;

    public sealed class LocalPushData
    {
        public int ID { get; init; }
        [TextKey] public string Title { get; init; } = "";
        [TextKey] public string Message { get; init; } = "";
        /// <summary>2 for a notification without a delay. All other numbers mean that the delay counts.</summary>
        public int PushType { get; init; }
        /// <summary>The delay before the notification, in seconds.</summary>
        public int Duration { get; init; }

        public int Delay => PushType == AtOnce ? 0 : Duration;
    }
}
