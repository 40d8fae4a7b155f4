namespace Kiv.Tables.Config;

/// <summary>Notifications for players who stay away.</summary>
public sealed class LocalPushTable()
    : KeyedTable<LocalPushTable, int, LocalPushTable.LocalPushData>("LocalPush", "vk_local_push.json", row => row.ID)
{
    public sealed class LocalPushData
    {
        public int ID { get; init; }
        [TextKey] public string Title { get; init; } = "";
        [TextKey] public string Message { get; init; } = "";
        /// <summary>0 at a date, 1 after a delay, 2 at once.</summary>
        public int PushType { get; init; }
        /// <summary>Seconds from registration to the notification.</summary>
        public int Duration { get; init; }
    }
}
