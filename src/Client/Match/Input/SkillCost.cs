using Kiv.Engine.Drawing;

namespace Kiv.Client.Match;

/// <summary>What one use of a skill costs: a ticket, or money once the tickets are gone. The counts are asked for every frame.</summary>
public sealed record SkillCost(Func<int> GetTicketCount, Func<long> GetAlterCost, Func<long> GetMyAlterMoney)
{
    public enum ECostMode { kNone, kTicket, kFreePass, kAlternative, kLocked }

    public Sprite? AlterIcon { get; init; }

    /// <summary>The badge of the pass that makes the skill free for now; null without one.</summary>
    public Sprite? FreePassIcon { get; init; }

    public ECostMode Mode => FreePassIcon != null ? ECostMode.kFreePass
        : GetTicketCount() > 0 ? ECostMode.kTicket
        : GetMyAlterMoney() < GetAlterCost() ? ECostMode.kLocked : ECostMode.kAlternative;
}
