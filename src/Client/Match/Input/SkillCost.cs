using Kiv.Engine.Drawing;

namespace Kiv.Client.Match;

/// <summary>
/// The price of using one skill once: a ticket, or money if the user has no tickets left. The functions are called in every frame.
/// </summary>
public sealed record SkillCost(int Skill, Func<int> GetTicketCount, Func<long> GetAlterCost, Func<long> GetMyAlterMoney)
{
    public enum ECostMode { kNone, kTicket, kFreePass, kAlternative, kLocked }

    public Sprite? AlterIcon { get; init; }

    /// <summary>The icon of the pass that makes the skill free at the moment. Null without such a pass.</summary>
    public Sprite? FreePassIcon { get; init; }

    /// <summary>True while the next press belongs to a use that the user has paid for, such as setting off a bubble.</summary>
    public Func<bool> IsPaid { get; init; } = static () => false;

    public ECostMode Mode => FreePassIcon != null ? ECostMode.kFreePass
        : IsPaid() ? ECostMode.kNone
        : GetTicketCount() > 0 ? ECostMode.kTicket
        : GetMyAlterMoney() < GetAlterCost() ? ECostMode.kLocked : ECostMode.kAlternative;
}
