/*
 * Sells permanent upgrades and lists the add-ons that they give. Train checks price and free
 * points, lets Choose or Draw pick the skill, charges for it and then raises its level. Levels is
 * the only state; Depth, the number of upgrades so far, follows from it and selects the price.
 */
using Kiv.Tables.Monster;

namespace Kiv.Server;

/// <summary>Skills that last for all runs. Each level of the account allows one upgrade.</summary>
[Stored("monster training")]
public sealed class Training
{
    private const int BonusSkill = 10;
    private const int BonusStep = 10;

    /// <summary>The level of each skill.</summary>
    public Dictionary<int, int> Levels { get; set; } = [];

    public int Depth => Levels.Values.Sum();

    /// <summary>
    /// A skill whose level has no row in the table yields 0 and is filtered out.
    /// </summary>
    public IEnumerable<int> GetAddOns() => Levels.Select(skill => MMAccountAddOnTable.Get()!.GetRow(skill.Key, skill.Value)?.AddOnID ?? 0).Where(id => id > 0);

    [Handler]
    private static SCUpgradePassiveSkill Train(Call call, CSUpgradePassiveSkill request)
    {
        var training = call.Me.Get<Training>();
        var inventory = call.Me.Inventory;
        var isChosen = request.ShouldSerializeskill_id();
        var price = MMAccountAddOnPriceTable.GetTableRow(training.Depth + 1) ?? throw new Refusal(EC_PASSIVE_SKILL_NO_SKILL_TO_UPGRADE);
        // An account of level 5 can hold five upgrades, so a sixth is refused.
        Refusal.Unless(training.Depth < Hunter.Of(call.Me).Level, EC_PASSIVE_SKILL_NO_SKILL_POINT);
        // The skill is picked before the charge, since both ways can refuse and must then cost
        // nothing.
        var skill = isChosen ? training.Choose(request.skill_id) : training.Draw(call.Random);
        inventory.Charge((EMoneyType)(isChosen ? price.SelectPriceID : price.RandomPriceID), isChosen ? price.SelectPriceValue : price.RandomPriceValue);
        training.Levels[skill] = training.Levels.GetValueOrDefault(skill) + 1;
        return new()
        {
            updated_skills = { new() { skill_id = skill, skill_level = training.Levels[skill] } }, passive_skill_depth = training.Depth,
            diamond = inventory.Count(EMoneyType.kDiamond), red_virir = inventory.Count(EMoneyType.kRedVirir),
        };
    }

    /// <summary>
    /// A skill without an entry counts as level 0, so this looks for its row of level 1.
    /// </summary>
    private bool CanRise(int skill) => MMAccountAddOnTable.Get()!.GetRow(skill, Levels.GetValueOrDefault(skill) + 1) != null;

    private int Choose(int skill)
    {
        Refusal.Unless(Levels.ContainsKey(BonusSkill) && skill != BonusSkill, EC_MM_PASSIVE_SELECT_NOT_AVAILABLE);
        Refusal.Unless(CanRise(skill), EC_PASSIVE_SKILL_MAX_LEVEL);
        return skill;
    }

    private int Draw(Random random)
    {
        // At a depth of 9 the draw isn't random. Choose is refused until this skill is owned, so
        // the tenth upgrade is sure to come through here.
        if (Depth + 1 == BonusStep)
            return BonusSkill;
        var skills = MMAccountAddOnTable.Get()!.Rows.Select(row => row.AccountAddOnSlotIndex).Distinct();
        int[] open = [.. skills.Where(skill => CanRise(skill) && (skill != BonusSkill || Levels.ContainsKey(skill)))];
        Refusal.If(open.Length == 0, EC_PASSIVE_SKILL_NO_SKILL_TO_UPGRADE);
        return open[random.Next(open.Length)];
    }
}
