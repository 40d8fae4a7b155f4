using Kiv.Tables.Monster;

namespace Kiv.Simulation.MonsterMode;

/// <summary>
/// Draws the offers of all four events by their weights, on the server as well as in a run without one. The result is
/// empty if nothing is left to offer.
/// </summary>
/// <param name="heldCount">Returns how many add-ons with this id the hero has.</param>
public sealed class MMOffers(int chapter, int character, Func<int, int> heldCount, SimRandom random)
{
    public const int LevelUpChoices = 3;
    public const int RouletteSlots = 6;
    public const int RouletteHealID = 20201;

    public List<int> DrawLevelUp() => Draw(EMMAddOnEvent.LevelUp, LevelUpChoices);

    public List<int> DrawAngel() => [.. Draw(EMMAddOnEvent.Angel, 1), MMConfigGeneralTable.GetInt("MMAngel:HealAddOnID")];

    /// <summary>Returns 0 if the devil has nothing to offer.</summary>
    public int DrawDevil() => Draw(EMMAddOnEvent.Devil, 1).FirstOrDefault();

    public List<PbMMRouletteInfo> DrawRoulette(bool isFirstStage)
    {
        if (MMRouletteRewardTable.Get()?.GetRow(chapter, isFirstStage) is not { } row)
            return [];
        int[] amounts = [row.RewardMax1, row.RewardMax2, row.RewardMax3, row.RewardMax4, row.RewardMax5, row.RewardMax6];
        if (isFirstStage)
            return [.. amounts.Select(amount => Slot(ERouletteRewardType.kRedVirir, amount))];
        List<PbMMRouletteInfo> slots =
        [
            .. amounts[..3].Select(amount => Slot(ERouletteRewardType.kRedVirirAndExp, amount)),
            .. Draw(EMMAddOnEvent.Roulette, 2).Select(id => Slot(ERouletteRewardType.kAddOn, id)),
        ];
        while (slots.Count < RouletteSlots)
            slots.Add(Slot(ERouletteRewardType.kHeal, 0));
        return slots;
    }

    /// <summary>Draws several add-ons. The same one comes twice only if there aren't enough different ones.</summary>
    private List<int> Draw(EMMAddOnEvent addOnEvent, int count)
    {
        var all = MMAddonEventTable.Get()?.GetCandidates(addOnEvent, chapter, heldCount).FindAll(IsOfUse) ?? [];
        var drawn = new List<int>();
        while (all.Count > 0 && drawn.Count < count)
        {
            var left = all.FindAll(id => !drawn.Contains(id));
            drawn.Add(random.Pick(left.Count > 0 ? left : all));
        }
        return drawn;
    }

    /// <summary>
    /// Whether the hero could use the add-on. Lifting works only on stunned monsters, and some guns already shoot through monsters.
    /// </summary>
    private bool IsOfUse(int addOnID) => addOnID == IdOf(EAddOnType.kAerialAttack) ? heldCount(IdOf(EAddOnType.kStunAttack)) > 0
        : addOnID != IdOf(EAddOnType.kPierce) || MMPlayerCharacterTable.GetTableRow(character) is not { } hero
            || MMWeaponsTable.GetTableRow(hero.WeaponID) is not { Flags: [true, ..] };

    private static int IdOf(EAddOnType type) => (int)type * 100 + 1;

    private static PbMMRouletteInfo Slot(ERouletteRewardType type, int value) => new() { reward_type = (int)type, reward_value = value };
}
