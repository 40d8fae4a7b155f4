namespace Kiv.Tables;

/// <summary>How skills and characters grow, for pieces and money. Entry n of a list is for rising from level n.</summary>
internal static class Growth
{
    // The kinds of money with which players can pay.
    private const int Virir = 1;
    private const int Cash = 2;

    public static int Step(int[]? perLevel, int level) => perLevel != null && level >= 0 && level < perLevel.Length ? perLevel[level] : 0;

    public static bool CanPay(int? moneyType, int price, long virir, long cash) => moneyType switch
    {
        Virir => virir >= price,
        Cash => cash >= price,
        _ => false,
    };
}
