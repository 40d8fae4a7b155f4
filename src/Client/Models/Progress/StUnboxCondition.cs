using Kiv.Tables.Economy.Events;
using Kiv.Tables.Economy.Growth;
using static Kiv.Tables.Economy.Events.EBoxConditionType;

namespace Kiv.Client.Models;

/// <summary>
/// A condition for earning or opening a box. Its progress is calculated at each call, so that waiting times run down between the server's
/// replies.
/// </summary>
/// <param name="VanillaFactor">The progress that the server reported. For a waiting time these are the remaining seconds.</param>
/// <param name="VanillaSatisfaction">The target from the table. For experience it is the number of levels to gain.</param>
/// <param name="MarkUptime">The time at which the server's report arrived, in Unix seconds. It also counts while the computer sleeps.</param>
public readonly record struct StUnboxCondition(bool IsValid, EBoxConditionType Type, long VanillaFactor, long VanillaSatisfaction, long MarkUptime)
{
    public bool IsRatioAvailable => Type is kLevel or kStarBalloon or kExp or kVictory;

    public float Ratio => IsRatioAvailable && GetSatisfaction() != 0 ? GetFactor() / (float)GetSatisfaction() : 0;

    public long SatisfiedCount => Type switch
    {
        _ when !IsValid => 0,
        kLevel or kTime or kExp => GetFactor() > GetSatisfaction() ? 1 : 0,
        kStarBalloon => GetSatisfaction() == 0 ? 0 : GetFactor() / GetSatisfaction(),
        kVictory => GetFactor() >= GetSatisfaction() ? 1 : 0,
        _ => 0,
    };

    public bool IsSatisfied => Type == kUndefined || SatisfiedCount > 0;

    private static int Level => DataManager.User.ServerData.Level;

    public long GetFactor() => Type switch
    {
        _ when !IsValid => 0,
        kLevel => Level,
        kTime => ServerTime.UtcNow.ToTimestamp() - MarkUptime,
        kExp => DataManager.User.ServerData.Exp.Value - (UserExpTable.GetTableRow(Level)?.AccrueExp ?? 0),
        _ => VanillaFactor,
    };

    public long GetSatisfaction() => Type switch
    {
        kTime => VanillaFactor,
        kExp => UserExpTable.GetTableRow(Level + (int)VanillaSatisfaction)?.NeedExp ?? 0,
        _ => VanillaSatisfaction,
    };
}
