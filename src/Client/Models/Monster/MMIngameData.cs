/*
 * Spreads one status record of a Monster Mode run over separate fields, so that each part of the
 * screen can follow just the value it shows. SetMMInGameStatus is the entry point: it stores the
 * record, copies the general values and then leaves the encounters to SetEncounters. The fields
 * have no handlers of their own, so nothing is derived from an assignment here. The manager keeps
 * no other state, and a new status simply overwrites the one before, except for offers of
 * encounters that it leaves out.
 */
namespace Kiv.Client.Models;

/// <summary>The current run of the Monster Mode, as the server last reported it.</summary>
public static class MMIngameData
{
    /// <summary>
    /// Compares by value, so two drops with the same item and amount are equal and can't be told
    /// apart in a set.
    /// </summary>
    public readonly record struct StRewardItem(int ItemID, int Amount);

    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<int> MMMaxHP = new();
        public readonly DataField<int> MMCurrentHP = new();
        public readonly DataField<int> MMInGameLevel = new();
        public readonly DataField<long> MMInGameExp = new();

        // Whether the current stage contains an angel. The next fields do the same for other encounters.
        public readonly DataField<bool> MMAngelSpawn = new();
        public readonly DataField<bool> MMDevilSpawn = new();
        public readonly DataField<bool> MMRouletteSpawn = new();
        public readonly DataField<bool> MMBlackMarketSpawn = new();
        public readonly DataField<bool> MMGoldGgomulSpawn = new();

        public readonly DataField<List<int>> MMLevelUpAddOns = new();
        public readonly DataField<List<int>> MMAngelAddOns = new();
        public readonly DataField<int> MMDevilAddOn = new();
        public readonly DataField<List<PbMMRouletteInfo>> MMRouletteInfo = new();
        public readonly DataField<int> MMRouletteRewardIndex = new();
        public readonly DataField<List<PbBlackMarketProduct>> MMBlackMarketProduct = new();
        public readonly DataField<PbMMInGameStatus.RewardEntry> MMGoldGgomulReward = new();
        public readonly DataField<List<PbMMInGameStatus.RewardEntry>> MMPickupItemList = new();
        public readonly DataField<List<StRewardItem>> MMNextDropItemList = new();
        public readonly DataField<PbMMInGameStatus> MMInGameStatus = new();
        /// <summary>
        /// Keeps the request together with its response, so a reader gets a matching pair from one
        /// assignment.
        /// </summary>
        public readonly DataField<(CSMMEnterGame Request, SCMMEnterGame Response)> MMEnterInfo = new();
        public readonly DataField<MMObjectType> MMObjectRewardType = new();
        public readonly DataField<int> MMObjectRewardValue = new();
        public readonly DataField<string> MMMapId = new();
        public readonly DataField<List<string>> MMMonsterHash = new();
    }

    /// <summary>
    /// Empty, but needed, because DataManagerImplBase takes a type for the custom data as well.
    /// </summary>
    public sealed class CustomDataDef : CustomDataBase;

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        public void SetMMInGameStatus(PbMMInGameStatus status)
        {
            var run = ServerData;
            // Written before the fields below. A listener called at this point still finds the
            // values of the previous status in them, and should read from the record itself.
            run.MMInGameStatus.Value = status;
            run.MMMaxHP.Value = status.max_hp;
            run.MMInGameLevel.Value = status.level;
            run.MMInGameExp.Value = status.exp;
            run.MMLevelUpAddOns.Value = status.level_up_addons;
            // A missing map id becomes an empty string, so readers never get null from a status.
            run.MMMapId.Value = status.map_id ?? "";
            run.MMMonsterHash.Value = status.monster_hash;
            run.MMPickupItemList.Value = status.pickup_item_list;
            // Builds a new list of plain values, so later changes to it don't reach the record.
            // The list in the record must not be null, while an empty one gives an empty result.
            run.MMNextDropItemList.Value = status.next_drop_item_list.ConvertAll(drop => new StRewardItem(drop.reward_item_id, drop.reward_item_amount));
            SetEncounters(status);
        }

        /// <summary>Encounters that the record leaves out don't appear, but keep the values of their last offer.</summary>
        private void SetEncounters(PbMMInGameStatus status)
        {
            var run = ServerData;
            // The flag is written whether or not the record contains it, so an encounter of the
            // last stage is switched off. The check below tests whether the field was sent, not
            // whether it is true: a flag sent as false still replaces the add-ons, and only an
            // absent one keeps them. The other encounters follow the same pattern.
            run.MMAngelSpawn.Value = status.angel_spawn;
            if (status.ShouldSerializeangel_spawn())
                run.MMAngelAddOns.Value = status.angel_addons;
            run.MMDevilSpawn.Value = status.devil_spawn;
            if (status.ShouldSerializedevil_spawn())
                run.MMDevilAddOn.Value = status.devil_addon;
            run.MMRouletteSpawn.Value = status.roulette_spawn;
            if (status.ShouldSerializeroulette_spawn())
            {
                // The list and the index are set under one check, so the index belongs to the list
                // beside it.
                run.MMRouletteInfo.Value = status.roulette_infos;
                run.MMRouletteRewardIndex.Value = status.roulette_reward_index;
            }
            run.MMBlackMarketSpawn.Value = status.black_market_spawn;
            if (status.ShouldSerializeblack_market_spawn())
                run.MMBlackMarketProduct.Value = status.black_market_products;
            // This encounter is called crumb in the record. If the flag is sent without a reward,
            // the field gets an empty entry and not null.
            run.MMGoldGgomulSpawn.Value = status.has_crumb;
            if (status.ShouldSerializehas_crumb())
                run.MMGoldGgomulReward.Value = status.crumb_reward ?? new();
        }
    }
}
