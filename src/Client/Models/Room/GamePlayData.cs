using Kiv.Client.Match;

namespace Kiv.Client.Models;

/// <summary>Data that one stage of play passes to the next.</summary>
public static class GamePlayData
{
    public sealed class ServerDataDef : ServerDataBase;

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>The replay file of the flashback that plays next. It doesn't belong to the account, so a reset keeps it.</summary>
        public byte[]? FlashbackPlayData { get; set; }

        public GameReplayComponent.StPlayConfigure FlashbackPlayConfigure { get; set; }

        public bool IsFlashbackPlayDataSpecified => FlashbackPlayData != null;
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>;
}
