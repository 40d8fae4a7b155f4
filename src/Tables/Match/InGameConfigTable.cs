namespace Kiv.Tables.Match;

[Served(AtLogin = true, CanReload = true)]
public sealed class InGameConfigTable()
    : RecordTable<InGameConfigTable, InGameConfigTable.InGameData>("InGameConfig", "vk_in_game_config.json", "in_game")
{
    public InGameData InGame => Row;

    [SnakeCase]
    public sealed class InGameData
    {
        public int BubbleBurstDurationInMs { get; set; }
        public int BubbleExpireInMs { get; set; }
        /// <summary>How long players stay trapped, for each tenth of the match. At least one entry is needed.</summary>
        [NotEmpty] public int[] BubbleDurationInMs { get; set; } = [];
        /// <summary>
        /// How much longer players stay trapped if they were trapped before. Entry n is for a player who was trapped n times
        /// before. At least one entry is needed.
        /// </summary>
        [NotEmpty] public int[] BubbleDurationPenaltyInMs { get; set; } = [];
        /// <summary>
        /// How long a player can't be hurt after they have come back. The index is how often players of the team have come
        /// back. At least one entry is needed.
        /// </summary>
        [NotEmpty] public int[] ReviveSupermanExpireInMs { get; set; } = [];
        public int RideInvulExpireInMs { get; set; }
        public int RemoveRideInvulExpireInMs { get; set; }
        public int EscapeBubbleInvulExpireInMs { get; set; }
        public int GloveThrowFirstLength { get; set; }
        public int GloveThrowFirstElapsedInMs { get; set; }
        public int GloveThrowElapsedInMs { get; set; }
        public int KickedBubbleSpeed { get; set; }
        /// <summary>In cells, between 0 and 1.</summary>
        public float PlayerMoveColliderSize { get; set; }
        /// <summary>In thousandths of a cell. From 400 on, players would reach those behind a bubble or wall that they lean against.</summary>
        public int PlayerTouchColliderRadius { get; set; }
        /// <summary>The speed at each speed level from 0 on, in thousandths of a cell a second.</summary>
        public int[] UserSpeed { get; set; } = [];
        public int BubbledUserSpeed { get; set; }
        public int UltraBubbleExpireInMs { get; set; }
        public int RedDevilExpireInMs { get; set; }
        public int SupermanExpireInMs { get; set; }
        public int GhostExpireInMs { get; set; }
        public int ReceiveMoveStallThresholdInMs { get; set; }
        public int TimeDrinkEffectInMs { get; set; }
        public int LargeTimeDrinkEffectInMs { get; set; }
        public int TimestampDiffThresholdInMs { get; set; }
        public int StartingUserShieldInMs { get; set; }
        public int AirplaneItemDropDurationInMs { get; set; }
        public int AirplaneSpeed { get; set; }
        public int TcpDetachedWaitInMs { get; set; }
        public int ReviveDurationInMs { get; set; }
        /// <summary>In milliseconds.</summary>
        public int SkillBombLostInvulExpire { get; set; }
        [ValueOf<EMoneyType>] public int TreasureIslandDicePurchaseType { get; set; }
        public int TreasureIslandDicePurchaseValue { get; set; }
        public int SendLatencyIntervalInMs { get; set; }
        public int CheckDisconnectThreshold { get; set; }
        public int TerminateGameWaitInMs { get; set; }
        /// <summary>The prices of the revivals that a player buys in one match. The last entry is also the price of all that follow.</summary>
        public int[] ReviveDiamondCost { get; set; } = [];
    }
}
