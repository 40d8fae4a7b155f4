namespace Kiv.Tables.Economy.Passes;

/// <summary>The settings of the season pass. The game server brings it up to date.</summary>
public sealed class ConfigBubblePassTable()
    : KeyedTable<ConfigBubblePassTable, string, ConfigBubblePassTable.ConfigBubblePassData>("ConfigBubblePass", "vk_config_bubble_pass.json", row => row.ID)
{
    /// <summary>Without a readable date the season never starts.</summary>
    public DateTime GetStart() => TableDate.Parse(GetRow("StartDate")?.StringValue) ?? DateTime.MaxValue;

    /// <summary>Without a readable date the season is over.</summary>
    public DateTime GetEnd() => TableDate.Parse(GetRow("EndDate")?.StringValue) ?? DateTime.MinValue;

    /// <summary>Points that a rank takes; 0 when nothing is set.</summary>
    public int GetPointsPerRank() => GetInt("NeedBubblePoint");

    /// <summary>The points that lead to a rank.</summary>
    public int GetPointsToRank(int rank) => GetPointsPerRank() * Math.Max(rank - 1, 0);

    /// <summary>What a number of points costs.</summary>
    public (EMoneyType Money, long Price) GetPointPrice(int points) =>
        ((EMoneyType)GetInt("BubblePointPriceType"), (long)GetInt("BubblePointPrice") * points);

    /// <summary>In diamonds.</summary>
    public (int Premium, int Plus) GetPremiumPrices() => (GetInt("PremiumPrice"), GetInt("PremiumPlusPrice"));

    /// <summary>Points beyond the highest rank that open a box.</summary>
    public int GetPointsPerBox() => GetInt("BubblePointToOpenBox", int.MaxValue);

    /// <summary>How much more a player may earn a day; the better token counts alone.</summary>
    public int GetVirirLimitRaise(bool hasToken1, bool hasToken2) =>
        hasToken2 ? GetInt("VirirLimitUpValue2") : hasToken1 ? GetInt("VirirLimitUpValue1") : 0;

    /// <summary>Diamonds in place of a pass that the player has already.</summary>
    public int GetPremiumPassCompensation() => GetInt("PremiumPassTicketInsteadPrice");

    private int GetInt(string name, int fallback = 0) => GetRow(name)?.IntValue ?? fallback;

    public sealed class ConfigBubblePassData
    {
        public string ID { get; init; } = "";
        public string StringValue { get; init; } = "";
        public int IntValue { get; init; }
    }
}
