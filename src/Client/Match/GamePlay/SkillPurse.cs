using Kiv.Client.Widgets;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables;
using Kiv.Tables.Economy;

namespace Kiv.Client.Match;

/// <summary>
/// The user's tickets and money during a match. The skill buttons show them and check whether the user can pay. The server keeps the real
/// counts.
/// </summary>
public sealed class SkillPurse
{
    private readonly Dictionary<int, int> _tickets = [];
    private readonly Dictionary<EMoneyType, long> _money = [];
    private readonly Player _me;

    public SkillPurse(GameCore core, Player me)
    {
        _me = me;
        me.ExFactorsForCheckSkillUsability.Add((_, skill) =>
            !_tickets.TryGetValue(skill, out var tickets) || tickets > 0 || CanPay(skill) || me.SetsOffBubble(skill));
        core.Events.RegisterEventCallback<UseSkillEventData>(use =>
        {
            if (use.CasterUID == me.UID)
                Pay(use.CastedSkillId);
        });
    }

    /// <summary>
    /// Charges the user for this skill from now on, unless it is free. Returns null if the skill's button has no price to show.
    /// </summary>
    public SkillCost? Charge(int skill, bool isFree)
    {
        var (money, price) = SkillChoice.PriceOf(skill);
        var pass = UIResourceWrapper.LoadFreePassIcon(DataManager.Match.CheckInFreePass(skill, DataManager.User.ServerData.Level));
        if (skill == 0 || isFree && pass == null)
            return null;
        _money.TryAdd(money, DataTableWrapper.GetMoneyQuantity(money));
        if (!isFree)
            _tickets[skill] = DataManager.Inventory.GetSkillCount(skill);
        return new SkillCost(skill, () => _tickets.GetValueOrDefault(skill), () => price, () => _money[money])
        {
            AlterIcon = UIResourceWrapper.LoadItemSprite(money.ToItemID()), FreePassIcon = isFree ? pass : null,
            IsPaid = () => _me.SetsOffBubble(skill),
        };
    }

    private bool CanPay(int skill) => SkillChoice.PriceOf(skill) is var (money, price) && _money[money] >= price;

    private void Pay(int skill)
    {
        if (!_tickets.TryGetValue(skill, out var tickets))
            return;
        var (money, price) = SkillChoice.PriceOf(skill);
        if (tickets > 0)
            _tickets[skill]--;
        else
            _money[money] -= price;
    }
}
