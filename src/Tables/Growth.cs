namespace Kiv.Tables;

/// <summary>Growth by pieces and money, the same for skills and characters: entry n of a list is the step from level n.</summary>
internal static class Growth
{
    // The money types in which a step can be paid.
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
