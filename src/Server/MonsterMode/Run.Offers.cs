/*
 * Decides what a run offers between fights and carries out the player's choices. After a cleared
 * stage, PlaceEncounters fills the offers; Meet and LevelUp then check a choice against them,
 * apply it through Gain and ChangeHealth, and use the offer up. DescribeOffers copies the current
 * state for the client. PlaceEncounters must run after Cleared has advanced but before
 * PrepareStage replaces Map, because it reads the room that was just cleared.
 */
using Kiv.Simulation.MonsterMode;
using Kiv.Simulation.World;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Monster;

namespace Kiv.Server;

/// <summary>
/// Money is an item ID, not an EMoneyType, so the inventory can count it directly against Price.
/// </summary>
public sealed record Ware(int Item, int Money, int Price, bool IsSoldOut = false, int Count = 1);

// What the player may choose at a new level, and what the room that was just cleared offers. An empty offer doesn't exist or has been used.
public sealed partial class Run
{
    /// <summary>
    /// In percent: of the rolls 0 to 99, those below 25 bring the trader.
    /// </summary>
    private const int TraderChance = 25;

    public List<int> LevelUpOffer { get; set; } = [];
    public List<int> AngelOffer { get; set; } = [];
    /// <summary>
    /// The ID of a single add-on, or 0 for no offer.
    /// </summary>
    public int DevilOffer { get; set; }
    public List<StMMRouletteEntry> Wheel { get; set; } = [];
    /// <summary>
    /// The index in Wheel where it will stop. It is drawn together with the room and sent to the
    /// client, so Spin only looks up the result.
    /// </summary>
    public int WheelStop { get; set; }
    public List<Ware> Wares { get; set; } = [];
    /// <summary>
    /// Once this is true, PlaceEncounters brings no further trader in the run.
    /// </summary>
    public bool HadTrader { get; set; }

    /// <summary>
    /// Raises one level per call. If Exp is enough for level 5 and Level is 3, two calls succeed
    /// and a third is refused.
    /// </summary>
    public SCMMInGameLevelUp LevelUp(Random random, int addOnId)
    {
        Refusal.Unless(Level < MMInGameExpTable.Get()!.Rows.GetLevel(Exp), EC_MM_CHARACTER_CANNOT_LEVEL_UP);
        Refusal.Unless(LevelUpOffer.Contains(addOnId), EC_MM_INVALID_LEVEL_UP_ADD_ON_ID);
        Level++;
        Gain(addOnId);
        // Comes after Gain, so the healing works with the health and add-ons that the choice has
        // left.
        ChangeHealth(health => health.RestoreHPForLevelUp());
        LevelUpOffer = Offers(random).DrawLevelUp();
        var reply = new SCMMInGameLevelUp { level = Level, exp = Exp, current_hp = HP, max_hp = MaxHP };
        reply.level_up_addons.AddRange(LevelUpOffer);
        RedrawCapped(Offers(random), reply);
        return reply;
    }

    /// <summary>
    /// Each branch needs an offer that still exists and empties it, so a second meeting with the
    /// same object is refused. The wheel and the trader ignore the index.
    /// </summary>
    public SCMMEncounterNPC Meet(MMObjectType type, int index)
    {
        var reward = type switch
        {
            MMObjectType.MMO_ANGEL when AngelOffer.Count > 0 => MeetAngel(index),
            MMObjectType.MMO_DEVIL when DevilOffer != 0 => MeetDevil(index),
            MMObjectType.MMO_ROULETTE when Wheel.Count > 0 => Spin(),
            MMObjectType.MMO_BLACK_MARKET when Wares.Count > 0 => LeaveTrader(),
            _ => throw new Refusal(EC_MM_ENCOUNTER_OBJECT_INVALID_TYPE),
        };
        return new() { reward_type = (int)type, reward_value = reward, current_hp = HP, max_hp = MaxHP };
    }

    public IEnumerable<PbBlackMarketProduct> DescribeWares() => Wares.Select(ware => new PbBlackMarketProduct
    {
        reward_item_id = ware.Item, reward_item_amount = ware.Count, price_item_id = ware.Money, price = ware.Price, is_sold_out = ware.IsSoldOut,
    });

    /// <summary>
    /// The price grows with the square of the tier: 400 for tier 1 becomes 1600 for tier 2 and 3600
    /// for tier 3.
    /// </summary>
    private static Ware Stock(Random random, int tier, EMoneyType money, int priceOfFirstTier, int except = 0) =>
        new(Gear.Draw(random, tier, except).ID, money.ToItemID(), priceOfFirstTier * tier * tier);

    /// <summary>
    /// AddOns holds an ID once for each time it was gained, so this is the number of its stacks.
    /// </summary>
    private int CountOf(int addOnId) => AddOns.Count(id => id == addOnId);

    private MMOffers Offers(Random random) => new(Chapter, Character, CountOf, new SimRandom((ulong)random.NextInt64()));

    private IEnumerable<PbMMRouletteInfo> DescribeWheel() =>
        Wheel.Select(slot => new PbMMRouletteInfo { reward_type = (int)slot.RewardType, reward_value = slot.RewardValue });

    private void DescribeOffers(PbMMInGameStatus status)
    {
        status.angel_spawn = AngelOffer.Count > 0;
        status.black_market_spawn = Wares.Count > 0;
        (status.devil_spawn, status.devil_addon) = (DevilOffer != 0, DevilOffer);
        (status.roulette_spawn, status.roulette_reward_index) = (Wheel.Count > 0, WheelStop);
        status.level_up_addons.AddRange(LevelUpOffer);
        status.angel_addons.AddRange(AngelOffer);
        status.roulette_infos.AddRange(DescribeWheel());
        status.black_market_products.AddRange(DescribeWares());
    }

    private void PlaceEncounters(Call call, MMStagesTable.MMStagesData stage, bool isUnhurt)
    {
        var (random, offers) = (call.Random, Offers(call.Random));
        var room = new MMMapLoader(MMMapFile.Load(DataTableLoader.Instance.Texts, Map), stage);
        // Cleared has already advanced, so Waiting is null after the chapter's last stage. A boss
        // there is not a middle boss and brings neither devil nor wheel.
        var isMiddleBoss = stage.IsBoss && Waiting != null;
        LevelUpOffer = offers.DrawLevelUp();
        AngelOffer = stage.HasAngel && room.AngelPosition != null ? offers.DrawAngel() : [];
        DevilOffer = isMiddleBoss && room.WheelPosition != null
            && MMEncounters.DetermineDevilAppearance(isPlayerDamaged: !isUnhurt, new((ulong)random.NextInt64())) ? offers.DrawDevil() : 0;
        (Wheel, WheelStop, Wares) = ([], random.Next(MMOffers.RouletteSlots), []);
        // The devil and the wheel depend on the same position in the room, so the wheel is drawn
        // only if no devil came.
        if ((stage.StageNo == 1 || isMiddleBoss) && DevilOffer == 0 && room.WheelPosition != null)
            DrawWheel(offers);
        if (HadTrader || stage.StageNo == 1 || room.BlackMarketPosition == null || random.Next(100) >= TraderChance)
            return;
        var forCoins = Stock(random, Chapter, EMoneyType.kRedVirir, 400);
        // In chapter 2 the wares cost 1600 coins, then 32 diamonds or 2 diamonds for five keys,
        // then 72 diamonds. The exception keeps the second piece from repeating the first.
        List<Ware> wares =
        [
            forCoins,
            random.Next(2) == 0 ? Stock(random, Chapter, EMoneyType.kDiamond, 8, except: forCoins.Item)
                : new(GoldenKeys.Item, EMoneyType.kDiamond.ToItemID(), 2, Count: 5),
            Stock(random, Chapter + 1, EMoneyType.kDiamond, 8),
        ];
        // The trader comes only to players who can pay for one of the wares. The coins of this run count only after its end.
        if (wares.Exists(ware => call.Me.Inventory.Count(ware.Money) >= ware.Price))
            (HadTrader, Wares) = (true, wares);
    }

    private void DrawWheel(MMOffers offers) =>
        Wheel = offers.DrawRoulette(Cleared == 1).ConvertAll(slot => new StMMRouletteEntry((ERouletteRewardType)slot.reward_type, slot.reward_value));

    /// <summary>
    /// The player's choice may bring an add-on to its limit. Offers in the room that contain this add-on are drawn again.
    /// </summary>
    private void RedrawCapped(MMOffers offers, SCMMInGameLevelUp reply)
    {
        // An add-on counts as capped when the event's candidates for this chapter and the current
        // stacks no longer include it. So this must run after Gain.
        bool IsCapped(EMMAddOnEvent by, int id) => !MMAddonEventTable.Get()!.GetCandidates(by, Chapter, CountOf).Contains(id);
        // A used offer is empty and doesn't match this pattern, so the angel isn't brought back.
        if (AngelOffer is [var gift, _] && IsCapped(EMMAddOnEvent.Angel, gift))
        {
            reply.angel_change = true;
            reply.angel_addons.AddRange(AngelOffer = offers.DrawAngel());
        }
        // If the new draw gives 0, the old deal stays and the reply reports no change.
        if (DevilOffer != 0 && IsCapped(EMMAddOnEvent.Devil, DevilOffer) && offers.DrawDevil() is not 0 and var deal)
            (reply.devil_change, reply.devil_addon, DevilOffer) = (true, deal, deal);
        // WheelStop is kept, so the new wheel stops at the same index. A wheel already spun is
        // empty and isn't drawn again.
        if (Wheel.Exists(slot => slot.RewardType == ERouletteRewardType.kAddOn && IsCapped(EMMAddOnEvent.Roulette, slot.RewardValue)))
        {
            DrawWheel(offers);
            reply.roulette_change = true;
            reply.roulette_infos.AddRange(DescribeWheel());
        }
    }

    private int MeetAngel(int index)
    {
        // Checked before the offer is emptied, so a wrong index doesn't cost the player the gift.
        Refusal.Unless(index >= 0 && index < AngelOffer.Count, EC_MM_ENCOUNTER_OBJECT_INVALID_INDEX);
        (var gift, AngelOffer) = (AngelOffer[index], []);
        Gain(gift);
        return gift;
    }

    /// <summary>
    /// Index 0 declines and 1 accepts, and both use up the offer. The price comes from MaxHP before
    /// the deal is gained, so the new add-on can't change it.
    /// </summary>
    private int MeetDevil(int index)
    {
        Refusal.Unless(index is 0 or 1, EC_MM_ENCOUNTER_OBJECT_INVALID_INDEX);
        (var deal, var price, DevilOffer) = (DevilOffer, MMEncounters.GetDevilPrice(MaxHP), 0);
        if (index == 0)
            return 0;
        Gain(deal);
        ChangeHealth(health => health.DecreaseMaxHP(price));
        return deal;
    }

    private int Spin()
    {
        ((var kind, var value), Wheel) = (Wheel[WheelStop], []);
        // Coins go to the run's own total, not to the account. Kinds other than coins and add-ons
        // are applied as the healing add-on.
        if (kind is ERouletteRewardType.kRedVirir or ERouletteRewardType.kRedVirirAndExp)
            RedVirir += value;
        else
            Gain(kind == ERouletteRewardType.kAddOn ? value : MMOffers.RouletteHealID);
        // This kind pays its value twice: 100 gives 100 coins and also 100 experience, which
        // GainExp raises to 120 with a boost of 200.
        if (kind == ERouletteRewardType.kRedVirirAndExp)
            GainExp(value);
        return value;
    }

    /// <summary>
    /// Gives nothing, hence the 0, but removes the wares, so the trader can't be met again in this
    /// room.
    /// </summary>
    private int LeaveTrader()
    {
        Wares = [];
        return 0;
    }
}
