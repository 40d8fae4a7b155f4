namespace Kiv.Tables.Match;

public sealed class InGameConfigTable()
    : RecordTable<InGameConfigTable, InGameConfigTable.InGameData>("InGameConfig", "vk_in_game_config.json", "in_game")
{
    public InGameData InGame => Row;

    [SnakeCase]
    public sealed class InGameData
    {
        public int BubbleBurstDurationInMs { get; set; }
        public int BubbleExpireInMs { get; set; }
        /// <summary>How long a trap holds, by tenth of the match. Needs an entry.</summary>
        public int[] BubbleDurationInMs { get; set; } = [];
        /// <summary>What is added, by how often the player was trapped before. Needs an entry.</summary>
        public int[] BubbleDurationPenaltyInMs { get; set; } = [];
        /// <summary>Invulnerability after a respawn, indexed by the team's respawn count. Needs an entry.</summary>
        public int[] ReviveSupermanExpireInMs { get; set; } = [];
        public int RideInvulExpireInMs { get; set; }
        public int RemoveRideInvulExpireInMs { get; set; }
        public int EscapeBubbleInvulExpireInMs { get; set; }
        public int GloveThrowFirstLength { get; set; }
        public int GloveThrowFirstElapsedInMs { get; set; }
        public int GloveThrowElapsedInMs { get; set; }
        public int KickedBubbleSpeed { get; set; }
        /// <summary>Cells, between 0 and 1.</summary>
        public float PlayerMoveColliderSize { get; set; }
        /// <summary>Thousandths of a cell.</summary>
        public int PlayerTouchColliderRadius { get; set; }
        /// <summary>Thousandths of a cell a second by speed level, level 0 first.</summary>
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
        /// <summary>Milliseconds.</summary>
        public int SkillBombLostInvulExpire { get; set; }
        public int TreasureIslandDicePurchaseType { get; set; }
        public int TreasureIslandDicePurchaseValue { get; set; }
        public int SendLatencyIntervalInMs { get; set; }
        public int CheckDisconnectThreshold { get; set; }
        public int TerminateGameWaitInMs { get; set; }
        /// <summary>The first entry counts.</summary>
        public int[] ReviveDiamondCost { get; set; } = [];
    }
}
