using static Kiv.Tables.Match.InGameConfigTable;

namespace Kiv.Tables.Match;

/// <summary>Converts the constants of a match into other units. If the row is missing, the methods return 0.</summary>
public static class InGameConfigExtension
{
    public const int INVALID_PARAM = -1;
    public const int INVALID_RESULT = -1;

    public static float MsToSec(this int ms) => ms * 0.001f;

    public static float MsToSec(this uint ms) => ms * 0.001f;

    public static float MsToSec(this long ms) => ms * 0.001f;

    public static float MsToSec(this ulong ms) => ms * 0.001f;

    /// <summary>
    /// Converts seconds to milliseconds, without fractions. Match time has 32 bits, so a negative time becomes a large number.
    /// </summary>
    public static uint SecToMs(this float seconds) => unchecked((uint)(long)(seconds * 1000));

    public static float ToPercentage(this int percent) => percent * 0.01f;

    public static float SerialRangeToEngineRange(this int thousandths) => thousandths * 0.001f;

    public static float PerMilleToRatio(this int perMille) => perMille * 0.001f;

    /// <summary>Whether the value is between the two limits, and not equal to one of them.</summary>
    public static bool IsBetween<T>(this T value, T low, T high) where T : IComparable<T> =>
        value.CompareTo(low) > 0 && value.CompareTo(high) < 0;

    public static float BubbleBurstDurationInSec(this InGameData? row) => MsToSec(row?.BubbleBurstDurationInMs ?? 0);

    public static float RideInvulExpireInSec(this InGameData? row) => MsToSec(row?.RideInvulExpireInMs ?? 0);

    public static float RemoveRideInvulExpireInSec(this InGameData? row) => MsToSec(row?.RemoveRideInvulExpireInMs ?? 0);

    public static float EscapeBubbleInvulExpireInSec(this InGameData? row) => MsToSec(row?.EscapeBubbleInvulExpireInMs ?? 0);

    public static float UltraBubbleExpireInSec(this InGameData? row) => MsToSec(row?.UltraBubbleExpireInMs ?? 0);

    public static float RedDevilExpireInSec(this InGameData? row) => MsToSec(row?.RedDevilExpireInMs ?? 0);

    public static float SupermanExpireInSec(this InGameData? row) => MsToSec(row?.SupermanExpireInMs ?? 0);

    public static float GhostExpireInSec(this InGameData? row) => MsToSec(row?.GhostExpireInMs ?? 0);

    public static float ReceiveMoveStallThresholdInSec(this InGameData? row) => MsToSec(row?.ReceiveMoveStallThresholdInMs ?? 0);

    public static float TimeDrinkEffectInSec(this InGameData? row) => MsToSec(row?.TimeDrinkEffectInMs ?? 0);

    public static float LargeTimeDrinkEffectInSec(this InGameData? row) => MsToSec(row?.LargeTimeDrinkEffectInMs ?? 0);

    public static float SkillBombLostInvulExpireinSec(this InGameData? row) => MsToSec(row?.SkillBombLostInvulExpire ?? 0);

    public static int MaxUseSpeedLevel(this InGameData? row) => row == null ? 0 : row.UserSpeed.Length - 1;

    /// <summary>
    /// Returns the speed for a speed level, in cells a second. A level beyond the end of the list counts as the last one there.
    /// </summary>
    public static float GetUserSpeed(this InGameData? row, int level) =>
        row is { UserSpeed: [_, ..] speeds } ? speeds[Math.Clamp(level, 0, row.MaxUseSpeedLevel())] * 0.001f : 0;
}
