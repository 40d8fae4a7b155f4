namespace Kiv.Tables.Match;

public sealed class InGameConfigTable()
    : RecordTable<InGameConfigTable, InGameConfigTable.InGameData>("InGameConfig", "vk_in_game_config.json", "in_game")
{
    public InGameData InGame => Row;

    [SnakeCase]
    public sealed class InGameData
    {
        /// <summary>How long a burst stays on the tiles.</summary>
        public int BubbleBurstDurationInMs { get; set; }
        /// <summary>Time from placing a bubble until it bursts; 2.5 s when a core has no constants.</summary>
        public int BubbleExpireInMs { get; set; }
        /// <summary>Time a trapped player stays in the bubble, by tenth of the match.</summary>
        public int[] BubbleDurationInMs { get; set; } = [];
        /// <summary>Time added to it by the number of times the player was trapped.</summary>
        public int[] BubbleDurationPenaltyInMs { get; set; } = [];
        /// <summary>Invulnerability after revival, by the revival count of the player's team.</summary>
        public int[] ReviveSupermanExpireInMs { get; set; } = [];
        /// <summary>Invulnerability after getting on a vehicle.</summary>
        public int RideInvulExpireInMs { get; set; }
        /// <summary>Invulnerability after losing the vehicle.</summary>
        public int RemoveRideInvulExpireInMs { get; set; }
        /// <summary>Invulnerability after escaping a bubble.</summary>
        public int EscapeBubbleInvulExpireInMs { get; set; }
        public int GloveThrowFirstLength { get; set; }
        public int GloveThrowFirstElapsedInMs { get; set; }
        public int GloveThrowElapsedInMs { get; set; }
        public int KickedBubbleSpeed { get; set; }
        /// <summary>Size of a player's movement collider in tiles; a value not strictly between 0 and 1 is replaced by 0.6.</summary>
        public float PlayerMoveColliderSize { get; set; }
        /// <summary>Touch radius of a player in thousandths of a tile; a radius of zero or below is replaced by 0.3 tiles.</summary>
        public int PlayerTouchColliderRadius { get; set; }
        /// <summary>Move speed of each speed level (level 0 first); the value × 0.001 is the speed the core moves with.</summary>
        public int[] UserSpeed { get; set; } = [];
        public int BubbledUserSpeed { get; set; }
        /// <summary>Duration of the ultra bubble item effect.</summary>
        public int UltraBubbleExpireInMs { get; set; }
        /// <summary>Duration of the red devil item effect.</summary>
        public int RedDevilExpireInMs { get; set; }
        /// <summary>Duration of the superman item effect.</summary>
        public int SupermanExpireInMs { get; set; }
        /// <summary>Duration of the ghost cape item effect.</summary>
        public int GhostExpireInMs { get; set; }
        /// <summary>Time without received moves after which the local player's networked role counts the moves as stalled.</summary>
        public int ReceiveMoveStallThresholdInMs { get; set; }
        /// <summary>Cool-down reduction of the small cool-down drinks (super skill and normal skills).</summary>
        public int TimeDrinkEffectInMs { get; set; }
        /// <summary>Cool-down reduction of the large cool-down drinks.</summary>
        public int LargeTimeDrinkEffectInMs { get; set; }
        public int TimestampDiffThresholdInMs { get; set; }
        public int StartingUserShieldInMs { get; set; }
        /// <summary>Time over which the airplane event drops its items.</summary>
        public int AirplaneItemDropDurationInMs { get; set; }
        /// <summary>Speed of the airplane of the airplane event.</summary>
        public int AirplaneSpeed { get; set; }
        public int TcpDetachedWaitInMs { get; set; }
        /// <summary>Delay before a popped player respawns.</summary>
        public int ReviveDurationInMs { get; set; }
        /// <summary>Invulnerability in milliseconds after a player loses a skill bomb.</summary>
        public int SkillBombLostInvulExpire { get; set; }
        /// <summary>Money type of the price of one treasure-island die.</summary>
        public int TreasureIslandDicePurchaseType { get; set; }
        /// <summary>Price of one treasure-island die.</summary>
        public int TreasureIslandDicePurchaseValue { get; set; }
        public int SendLatencyIntervalInMs { get; set; }
        public int CheckDisconnectThreshold { get; set; }
        public int TerminateGameWaitInMs { get; set; }
        /// <summary>Diamond prices of a revival in the cooperative mode; the first entry is the current price.</summary>
        public int[] ReviveDiamondCost { get; set; } = [];
    }
}
