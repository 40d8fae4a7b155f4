/*
 * Tracks the characters, equipment, scrolls, keys and gacha tickets of the Monster Mode. OnInit
 * spreads the user record at login, and later gains come in through UpdateItem, which also passes
 * money on to the user model. Both paths meet in UpdateMMItem, where the item's table row picks
 * the store. Equipment is kept as one record per inventory index, everything else as a bare count
 * that the server's total replaces. The dictionaries are changed in place, so code that edits them
 * must call Renotify, or listeners miss the change.
 */
using Kiv.Tables.Items;
using Kiv.Tables.Monster;
using static Kiv.Tables.Monster.MMItemTableEnums;

namespace Kiv.Client.Models;

/// <summary>The player's items in the Monster Mode.</summary>
public static class MMInventoryDataManager
{
    /// <summary>
    /// GetScrolls maps these four ids to their fields. A material without a case there is ignored
    /// on update and counts as 0.
    /// </summary>
    public const int CONST_WEAPON_MATERIAL_ID = 210000;
    public const int CONST_VEST_MATERIAL_ID = 220000;
    public const int CONST_NECKLACE_MATERIAL_ID = 230000;
    public const int CONST_RING_MATERIAL_ID = 240000;

    public sealed class ServerDataDef : ServerDataBase
    {
        public readonly DataField<PbMMUser> Init = new(Manager.Callbacks.OnInit, true);
        public readonly DataField<List<PbMMCharacter>> CharacterList = new(Manager.Callbacks.OnUpdateCharacterList, true);
        public readonly DataField<PbMMCharacter> Character = new(Manager.Callbacks.OnUpdateCharacter, true);

        /// <summary>
        /// Never assigned. Its OnChanged handlers are called after an upgrade or evolution, and those of the next field after a sale.
        /// </summary>
        public readonly DataField<bool> RefreshByEnchant = new();
        public readonly DataField<bool> RefreshBySelling = new();
        public readonly DataField<List<PbItem>> Inventory = new(Manager.Callbacks.OnUpdateInventroy, true);
        public readonly DataField<long> WeaponMScroll = new();
        public readonly DataField<long> VestScroll = new();
        public readonly DataField<long> NecklaceScroll = new();
        public readonly DataField<long> RingScroll = new();
        public readonly DataField<int> GoldenKeyFromServer = new(Manager.Callbacks.OnUpdateGoldenKey, true);
    }

    public sealed class CustomDataDef : CustomDataBase
    {
        public readonly DataField<Dictionary<int, MMCharacter>> Characters = new();

        /// <summary>The player's equipment. The keys are indexes in the inventory.</summary>
        public readonly DataField<Dictionary<int, PbItem>> Items = new();

        public readonly DataField<Dictionary<MMGachaType, long>> GachaTickets = new();
        /// <summary>
        /// The handler of GoldenKeyFromServer overwrites it, so a value set locally lasts only
        /// until the next count from the server.
        /// </summary>
        public readonly DataField<int> GoldenKeyFromClient = new();
    }

    public sealed class Manager : DataManagerImplBase<ServerDataDef, CustomDataDef>
    {
        /// <inheritdoc cref="InventoryData.Manager.ItemUpdated"/>
        public event Action<PbItem>? ItemUpdated;

        public void UpdateCharacter(PbMMCharacter character)
        {
            // A known character keeps its object, so references held elsewhere see the new values,
            // and Set can keep the old look when the record has none. For a new one Set runs twice
            // with the same record, which changes nothing.
            CustomData.Characters.Value.GetOrAdd(character.char_id, () => new MMCharacter(character)).Set(character);
            CustomData.Characters.Renotify();
        }

        /// <summary>Applies items and money of the Monster Mode, and ignores all others.</summary>
        public void UpdateItem(PbAddedItem? added)
        {
            if (added?.item == null || ItemTable.GetTableRow(added.item.item_id) is not { } row)
                return;
            // Raised before the stores change, so subscribers still read the old counts there and
            // find the new one in the item. It is raised for every id in ItemTable, even for kinds
            // that are then ignored.
            ItemUpdated.SafeInvoke(added.item);
            DataManager.MMUser.UpdateMoney(added, row);
            // Money rows fail the kMMItem test in this method, so money isn't stored a second time
            // as an item.
            UpdateMMItem(added.item);
        }

        public void UpdateItems(IEnumerable<PbAddedItem> items)
        {
            foreach (var item in items)
                UpdateItem(item);
        }

        public void UpdateMMItem(PbItem? item)
        {
            if (item == null || ItemTable.GetTableRow(item.item_id) is not { Type1: (int)EItemType1.kMMItem } row)
                return;
            // Type2 chooses the store. Keys drop their id because there is one count for them all,
            // and gacha tickets are filed under Type3. Other values are ignored.
            switch ((EType2)row.Type2)
            {
                case EType2.kEquip: UpdateEquipItem(item); break;
                case EType2.kEnchantMaterial: UpdateMaterialItem(item.item_id, item.item_count); break;
                case EType2.kKey: UpdateGoldenKey(item.item_count); break;
                case EType2.kGacha: UpdateGachaTicket(row.Type3, item.item_count); break;
            }
        }

        public void UpdateEquipItem(PbItem? item)
        {
            if (item == null || MMPartsTable.GetTableRow(item.item_id) == null)
                return;
            // A count of 0 has two meanings. With count_delta sent, the item was used up and its
            // index is removed. Without it, the record only replaces one already held, and an
            // unknown index is ignored. So index 7 with count 1 is stored, and a later count of 0
            // with a delta removes it.
            var items = CustomData.Items.Value;
            if (item.item_count == 0 && item.ShouldSerializecount_delta())
                items.Remove(item.item_idx);
            else if (item.item_count != 0 || items.ContainsKey(item.item_idx))
                items[item.item_idx] = item;
            CustomData.Items.Renotify();
        }

        public void UpdateMaterialItem(int itemID, int count) => GetScrolls(itemID)?.Value = count;

        /// <summary>
        /// Sets only the server field, whose handler copies the count to GoldenKeyFromClient.
        /// </summary>
        public void UpdateGoldenKey(int count) => ServerData.GoldenKeyFromServer.Value = count;

        public void UpdateGachaTicket(int gachaType, long count)
        {
            // Keeps numbers outside the enum from becoming keys of the dictionary.
            if (!Enum.IsDefined((MMGachaType)gachaType))
                return;
            CustomData.GachaTickets.Value[(MMGachaType)gachaType] = count;
            CustomData.GachaTickets.Renotify();
        }

        public MMCharacter? GetMMCharacter(int characterID) => CustomData.Characters.Value.GetValueOrDefault(characterID);

        /// <summary>Returns weapon, vest, necklace and ring, with null for each that the character doesn't wear.</summary>
        public List<PbItem?> GetEquipItems(int characterID) => GetMMCharacter(characterID) is { } character
            ? [.. new[] { character.WeaponIndex, character.VestIndex, character.NecklaceIndex, character.RingIndex }.Select(GetPartsItem)]
            : [null, null, null, null];

        /// <summary>
        /// Index 0, which means no equipment, gives null as long as nothing is stored under 0.
        /// </summary>
        public PbItem? GetPartsItem(int itemIdx) => CustomData.Items.Value.GetValueOrDefault(itemIdx);

        /// <summary>
        /// Returns a new list, so callers may sort or trim it, but the records in it are the stored
        /// ones.
        /// </summary>
        public List<PbItem> GetPartsItems(Func<PbItem, bool>? filter = null) => [.. CustomData.Items.Value.Values.Where(filter ?? (_ => true))];

        /// <summary>
        /// Counts entries and not item_count, since each piece has its own index: two swords of the
        /// same id give 2.
        /// </summary>
        public int GetPartsItemCount(int id) => CustomData.Items.Value.Values.Count(item => item.item_id == id);

        public int GetMaertialItemCount(int itemID) => (int)(GetScrolls(itemID)?.Value ?? 0);

        public long GetGachaTicketCountByGachaType(int gachaType) => CustomData.GachaTickets.Value.GetValueOrDefault((MMGachaType)gachaType);

        /// <summary>
        /// Looks the count up by the row's Type3, so ticket items that share a Type3 report the
        /// same count.
        /// </summary>
        public long GetGachaTicketCountByItemID(int itemID) =>
            ItemTable.GetTableRow(itemID) is { Type2: (int)EType2.kGacha } row ? GetGachaTicketCountByGachaType(row.Type3) : 0;

        /// <summary>Doesn't count keys, which have a field of their own.</summary>
        public int GetMMItemCount(int id) => (EType2?)ItemTable.GetTableRow(id)?.Type2 switch
        {
            EType2.kEquip => GetPartsItemCount(id),
            EType2.kEnchantMaterial => GetMaertialItemCount(id),
            EType2.kGacha => (int)GetGachaTicketCountByItemID(id),
            _ => 0,
        };

        /// <summary>
        /// Ids that are neither Monster Mode items nor money end in GetMoneyByID, which returns 0
        /// for them.
        /// </summary>
        public long GetItemCount(int id) => ItemTable.GetItemType(id) == EItemType1.kMMItem ? GetMMItemCount(id) : DataManager.MMUser.GetMoneyByID(id);

        /// <summary>
        /// Returns the field and not its value, so reading and writing share one mapping and a
        /// write goes through the field's own setter.
        /// </summary>
        private DataField<long>? GetScrolls(int itemID) => itemID switch
        {
            CONST_WEAPON_MATERIAL_ID => ServerData.WeaponMScroll,
            CONST_VEST_MATERIAL_ID => ServerData.VestScroll,
            CONST_NECKLACE_MATERIAL_ID => ServerData.NecklaceScroll,
            CONST_RING_MATERIAL_ID => ServerData.RingScroll,
            _ => null,
        };

        internal static class Callbacks
        {
            private static Manager Inventory => DataManager.MonsterModeInventory;

            public static void OnInit(PbMMUser user)
            {
                Inventory.ServerData.CharacterList.Value = user.characters;
                // Must come before mm_inventory is applied, because the handler of this field
                // clears Items and would drop equipment added earlier.
                Inventory.ServerData.Inventory.Value = user.equip_inventory;
                user.mm_inventory.ForEach(Inventory.UpdateMMItem);
            }

            public static void OnUpdateCharacterList(List<PbMMCharacter> characters)
            {
                // Characters missing from the list disappear, and the others get new objects, so
                // an MMCharacter held from before is no longer updated.
                Inventory.CustomData.Characters.Value.Clear();
                characters.ForEach(Inventory.UpdateCharacter);
            }

            public static void OnUpdateCharacter(PbMMCharacter character) => Inventory.UpdateCharacter(character);

            public static void OnUpdateInventroy(List<PbItem> items)
            {
                // After clearing, no index is held, so records with a count of 0 are left out. If
                // an index appears twice, the last record wins.
                Inventory.CustomData.Items.Value.Clear();
                items.ForEach(Inventory.UpdateMMItem);
            }

            public static void OnUpdateGoldenKey(int count) => Inventory.CustomData.GoldenKeyFromClient.Value = count;
        }
    }
}
