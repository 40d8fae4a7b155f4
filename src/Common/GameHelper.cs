namespace Kiv.Common;

/// <summary>Finds out the shape of the screen, on which the margins of the cameras depend.</summary>
public static class GameHelper
{
    private const float Ratio1609 = 16 / 9f;
    private const float Ratio1610 = 16 / 10f;

    public enum EScreenType
    {
        kOver1609 = 0,
        k1609 = 1,
        kFrom1610To1609 = 2,
        k1610 = 3,
        kUnder1610 = 4,
    }

    /// <param name="aspectRatio">The width divided by the height.</param>
    public static EScreenType GetScreenType(float aspectRatio)
    {
        if (FloatUtil.EQ(aspectRatio, Ratio1609))
            return EScreenType.k1609;
        if (aspectRatio > Ratio1609)
            return EScreenType.kOver1609;
        if (FloatUtil.EQ(aspectRatio, Ratio1610))
            return EScreenType.k1610;
        return aspectRatio > Ratio1610 ? EScreenType.kFrom1610To1609 : EScreenType.kUnder1610;
    }
}
