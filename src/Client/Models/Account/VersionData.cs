namespace Kiv.Client.Models;

/// <summary>The version of the server's content, and the player's place in the queue for login.</summary>
public static class VersionData
{
    public readonly record struct StWaitingQueueInfo(int WaitingCount, ErrorCode ServerResult);

    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<SCTryLoginWithTicket> TryLoginWithTicket = new(Manager.Callbacks.UpdateLoginTicket, true);
        public readonly DataField<StWaitingQueueInfo> RemainWaitingCount = new();

        public int ContentVersion { get; set; } = 1;
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        public readonly DataField<int> KnownMinEntryWaitingCount = new(int.MaxValue, false);

        public void ResetWaitingCount() => KnownMinEntryWaitingCount.Value = int.MaxValue;
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        /// <summary>Whether the content that belongs to this version has been released.</summary>
        public bool IsReleased(int contentsVersion) => contentsVersion <= ServerData.ContentVersion;

        /// <summary>Does nothing, because the version server sends these values before the session opens.</summary>
        public override void Reset()
        {
        }

        internal static class Callbacks
        {
            /// <summary>Shows the lowest count so far, so that the number never rises.</summary>
            public static void UpdateLoginTicket(SCTryLoginWithTicket reply)
            {
                var lowest = DataManager.Version.CustomData.KnownMinEntryWaitingCount;
                var count = 0;
                if (reply.ShouldSerializewaiting_count())
                    lowest.Value = count = Math.Min(lowest, reply.waiting_count);
                DataManager.Version.ServerData.RemainWaitingCount.Value = new StWaitingQueueInfo(count, reply.result);
            }
        }
    }
}
