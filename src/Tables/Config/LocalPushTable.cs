namespace Kiv.Tables.Config;

/// <summary>Notifications for players who stay away.</summary>
public sealed class LocalPushTable()
    : KeyedTable<LocalPushTable, int, LocalPushTable.LocalPushData>("LocalPush", "vk_local_push.json", row => row.ID)
{
    private const int AtOnce = 2;

    public sealed class LocalPushData
    {
        public int ID { get; init; }
        [TextKey] public string Title { get; init; } = "";
        [TextKey] public string Message { get; init; } = "";
        /// <summary>2 at once, without the delay; any other number after it.</summary>
        public int PushType { get; init; }
        /// <summary>Seconds from registration to the notification.</summary>
        public int Duration { get; init; }

        public int Delay => PushType == AtOnce ? 0 : Duration;
    }
}
