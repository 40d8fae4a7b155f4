namespace Kiv.Tables.Economy.Passes;

/// <summary>The settings of the season pass. The game server sends the latest ones.</summary>
[Served(CanReload = true)]
public sealed class ConfigBubblePassTable()
    : KeyedTable<ConfigBubblePassTable, string, ConfigBubblePassTable.ConfigBubblePassData>("ConfigBubblePass", "vk_config_bubble_pass.json", row => row.ID)
{
    /// <summary>If the date can't be read, the season never starts.</summary>
    public DateTime GetStart() => TableDate.Parse(GetRow("StartDate")?.StringValue) ?? DateTime.MaxValue;

    /// <summary>If the date can't be read, the season is already over.</summary>
    public DateTime GetEnd() => TableDate.Parse(GetRow("EndDate")?.StringValue) ?? DateTime.MinValue;

    /// <summary>Returns how many points each rank needs. Returns 0 if there is no setting.</summary>
    public int GetPointsPerRank() => GetInt("NeedBubblePoint");

    /// <summary>Returns how many points a player needs to reach a rank.</summary>
    public int GetPointsToRank(int rank) => GetPointsPerRank() * Math.Max(rank - 1, 0);

    /// <summary>Returns the price of a number of points.</summary>
    public (EMoneyType Money, long Price) GetPointPrice(int points) =>
        ((EMoneyType)GetInt("BubblePointPriceType"), (long)GetInt("BubblePointPrice") * points);

    /// <summary>Returns the prices of the two premium passes, in diamonds.</summary>
    public (int Premium, int Plus) GetPremiumPrices() => (GetInt("PremiumPrice"), GetInt("PremiumPlusPrice"));

    /// <summary>Returns how many points open a box, when the player has already reached the highest rank.</summary>
    public int GetPointsPerBox() => GetInt("BubblePointToOpenBox", int.MaxValue);

    /// <summary>Returns how much more money a player can earn in a day. If they have both tokens, only the better one counts.</summary>
    public int GetVirirLimitRaise(bool hasToken1, bool hasToken2) =>
        hasToken2 ? GetInt("VirirLimitUpValue2") : hasToken1 ? GetInt("VirirLimitUpValue1") : 0;

    /// <summary>Returns how many diamonds a player gets if they win a pass that they already have.</summary>
    public int GetPremiumPassCompensation() => GetInt("PremiumPassTicketInsteadPrice");

    private int GetInt(string name, int fallback = 0) => GetRow(name)?.IntValue ?? fallback;

    public sealed class ConfigBubblePassData
    {
        public string ID { get; init; } = "";
        public string StringValue { get; init; } = "";
        public int IntValue { get; init; }
    }
}
