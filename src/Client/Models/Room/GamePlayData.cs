using Kiv.Client.Match;

namespace Kiv.Client.Models;

/// <summary>What one stage of play hands to the next.</summary>
public static class GamePlayData
{
    public sealed class ServerDataDef : ServerDataBase;

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>The replay file of the flashback to play. It is no part of the account, and stays over resets.</summary>
        public byte[]? FlashbackPlayData { get; set; }

        public GameReplayComponent.StPlayConfigure FlashbackPlayConfigure { get; set; }

        public bool IsFlashbackPlayDataSpecified => FlashbackPlayData != null;
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>;
}
