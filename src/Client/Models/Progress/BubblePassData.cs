using Kiv.Tables.Economy.Passes;

namespace Kiv.Client.Models;

/// <summary>The player's season pass.</summary>
public static class BubblePassData
{
    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<PbBubblePass> BubblePassInfo = new();
        public readonly DataField<PbPremiumPriceInfo> PriceInfo = new();

        public bool IsMaxRank() => RewardBubblePassTable.Get() is { Rows.Count: > 0 } rewards && BubblePassInfo.Value.grade >= rewards.GetMaxGrade();
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        /// <summary>The points that the lobby has already shown, or null before the player's first visit.</summary>
        public readonly DataField<long?> ShownPoints = new();
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        public DateTime SeasonStart => ConfigBubblePassTable.Get()?.GetStart() ?? DateTime.MaxValue;
        public DateTime SeasonEnd => ConfigBubblePassTable.Get()?.GetEnd() ?? DateTime.MinValue;
        public bool IsInSeason => SeasonStart < ServerTime.UtcNow && ServerTime.UtcNow < SeasonEnd;
        public bool IsPremium => ServerData.BubblePassInfo.Value.status != BubblePassStatus.BUBBLE_PASS_NORMAL;

        /// <summary>Whether the player can use the benefits of the premium pass, which end with the season.</summary>
        public bool HasPremium => IsInSeason && IsPremium;

        public int BubblePointToOpenBox => ConfigBubblePassTable.Get()?.GetPointsPerBox() ?? int.MaxValue;
        public bool CanOpenRewardBox => ServerData.BubblePassInfo.Value.surplus_exp >= BubblePointToOpenBox;
    }
}
