using Kiv.Simulation.Players;
using Kiv.Tables.Economy;

namespace Kiv.Server;

/// <summary>
/// Each use of a basic skill costs one of its tickets, or money when no tickets are left. Setting off a bubble that the skill has placed
/// costs nothing more. Computer players use skills for free.
/// </summary>
internal static class SkillFees
{
    public static bool IsDue(Account account, Viewer viewer, Player player, int skillId) =>
        viewer.Seat is { Player.Skills: { } skills } seat && seat.Slot == player.UID && (skillId == skills.BasicSkillId01 || skillId == skills.BasicSkillId02)
        && !player.SetsOffBubble(skillId) && SkillChoice.TakesTickets(viewer.Match.Order.Mode, viewer.Match.Order.Room.is_treasure_island)
        && !IsFree(account, viewer.Match.Order.Room.hottime_buff_info, skillId);

    /// <summary>The season pass can make all basic skills free, and a hot time some or all of them for players of certain levels.</summary>
    public static bool IsFree(Account account, HottimeBuffInfo? buffs, int skillId) =>
        account.Inventory.Count((int)EBubblePassIds.kFreePassToken) > 0 || buffs?.free_pass.Exists(pass => (pass.all_pass || pass.skill_id == skillId)
            && pass.level_min <= account.Profile.Level && account.Profile.Level <= pass.level_max) == true;

    public static List<int> FreeSkillsOf(Account account, Viewer viewer) => viewer.Seat?.Player.Skills is not { } skills ? []
        : [.. new[] { skills.BasicSkillId01, skills.BasicSkillId02 }.Where(skill => IsFree(account, viewer.Match.Order.Room.hottime_buff_info, skill))];

    public static bool CanPay(Inventory inventory, int skillId) =>
        inventory.Count(skillId) > 0 || SkillChoice.PriceOf(skillId) is var (money, price) && (price == 0 || inventory.Count(money) >= price);

    public static void Pay(Inventory inventory, int skillId)
    {
        if (inventory.Count(skillId) > 0)
            inventory.Take(skillId, 1);
        else if (SkillChoice.PriceOf(skillId) is (var money, > 0 and var price))
            inventory.Charge(money, price);
    }

    [Listener]
    private static void OnEnded(Call call, MatchEnded ended)
    {
        foreach (var seat in ended.People)
            TellRest(call, seat, ended.Result);
    }

    [Listener]
    private static void OnQuit(Call call, MatchQuit quit) => TellRest(call, quit.Seat, quit.Result);

    /// <summary>Adds the true balances to the result, since the client has only counted by itself during the match.</summary>
    private static void TellRest(Call call, MatchSeat seat, SCMatchResult result)
    {
        if (seat.IsBot || call.Find(seat.OpenId) is not { } account)
            return;
        var own = result.results[seat.Slot];
        own.skill_info = account.DescribeSkills();
        own.virir = account.Inventory.Virir;
        own.cash = account.Inventory.Cash;
    }
}
