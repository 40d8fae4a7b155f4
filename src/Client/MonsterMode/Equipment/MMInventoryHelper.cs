using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Items;
using Kiv.Tables.Monster;

namespace Kiv.Client.MonsterMode;

/// <summary>Methods for pieces of equipment: what the player can do with them, and how they are described.</summary>
public static class MMInventoryHelper
{
    private static MMInventoryDataManager.Manager Gear => DataManager.MonsterModeInventory;

    public static int GetMaxItemCountInInventory() => MMConfigGeneralTable.GetBagSize();

    public static bool IsFullItemSlot() => Gear.CustomData.Items.Value.Count >= GetMaxItemCountInInventory();

    public static bool Wears(int characterID, int itemIndex) => Gear.GetEquipItems(characterID).Exists(item => item?.item_idx == itemIndex);

    /// <summary>Whether any character has the item equipped.</summary>
    public static bool IsEquiped(int itemIndex) => Gear.CustomData.Characters.Value.Keys.Any(character => Wears(character, itemIndex));

    /// <summary>
    /// For each slot, the strongest piece in the bag, if it is better than what the character wears there. Of equal pieces, the newest.
    /// </summary>
    public static List<PbItem> FindBetter(int characterID) =>
    [
        .. Gear.GetPartsItems(item => IsBetter(characterID, item)).GroupBy(static item => MMPartsTable.GetTableRow(item.item_id)!.Type)
            .Select(static pieces => pieces.OrderBy(static item => MMPartsTable.GetTableRow(item.item_id)!.Strength)
                .ThenBy(static item => item.item_idx).Last()),
    ];

    /// <summary>
    /// Whether the item is stronger than what the character wears in its slot. Anything is better than an empty slot. Others may wear the same
    /// item.
    /// </summary>
    private static bool IsBetter(int characterID, PbItem item)
    {
        if (MMPartsTable.GetTableRow(item.item_id) is not { } row || !row.CanWear(characterID))
            return false;
        var worn = Gear.GetEquipItems(characterID).ElementAtOrDefault(row.Type - 1);
        return row.Strength > (MMPartsTable.GetTableRow(worn?.item_id ?? 0)?.Strength ?? 0);
    }

    /// <summary>Puts the piece on the chosen character, or takes it off.</summary>
    public static void Equip(PbItem item, bool isEquip, Action onDone) => KivGameServerManager.Instance.SendCSSCMMEquipItem(
        new()
        {
            is_equip = isEquip, item_id = item.item_id, item_index = item.item_idx, character_id = DataManager.MMUser.ServerData.CurrentCharacterId,
            slot = (MMEquipSlot)MMPartsTable.GetTableRow(item.item_id)!.Type,
        }, reply =>
        {
            if (reply.result.Succeeded(1.5f))
                onDone();
        });

    public static MMStat GetStatFromEquipment(int characterID) =>
        MMStat.GetStatFromPartsItem(Gear.GetEquipItems(characterID).OfType<PbItem>().Select(item => item.item_id));

    /// <summary>The hero's values at the start of a run, from equipment and training together.</summary>
    public static (int Attack, int Health) GetBaseStat(int characterID)
    {
        var stat = GetStatFromEquipment(characterID);
        stat.AddOnIDs.AddRange(DataManager.MMUser.ServerData.MMUser.Value.passive_skills.Select(skill =>
            MMAccountAddOnTable.Get()!.GetRow(skill.skill_id, skill.skill_level)?.AddOnID ?? 0));
        return stat.CalulateBaseStat(characterID);
    }

    public static bool IsUpgradeable(MMPartsTable.MMPartsData row) => !row.IsEvolutionState && CanGrow(row);

    public static bool IsEvolutionable(MMPartsTable.MMPartsData row) => row.IsEvolutionState && CanGrow(row);

    /// <summary>Whether the player has everything for the next level or tier: scrolls or a copy, and the money.</summary>
    public static bool CanGrow(MMPartsTable.MMPartsData row) => row.CanGrow(static id => (int)Gear.GetItemCount(id));

    public static EMoneyType MoneyOf(int itemID) => (EMoneyType)(ItemTable.GetTableRow(itemID)?.Type2 ?? 0);

    public static string NameOf(int itemID) => ItemTable.GetTableRow(itemID) is { } row ? I18N.Get(row.Name) : "";

    public static List<string> GetBaseSpecificationStrings(MMPartsTable.MMPartsData row) =>
    [
        .. new[]
        {
            row.BaseAD > 0 ? I18N.Format("MM_BARRACK:WORD_POPUP_BASEAD", row.BaseAD) : "",
            row.BaseHP > 0 ? I18N.Format("MM_BARRACK:WORD_POPUP_BASEHP", row.BaseHP) : "", GetAddOnItemDescription(row.BaseAddOn),
        }.Where(line => line != ""),
    ];

    public static string GetAddOnItemDescription(int addOnID) =>
        MMAddonStat.Of(addOnID) is { Description: { } row } stat ? Describe(row.ItemDescText, row.ItemParamType, stat.Params) : "";

    public static string Describe(string textKey, int[] types, int[] values) =>
        I18N.Format(textKey, [.. values.Select((value, i) => ShowParam(types, i, value))]);

    /// <summary>A value without a type is shown as a plain number.</summary>
    public static string ShowParam(int[] types, int index, int value) =>
        index < types.Length ? ConvertParamToStringByType(types[index], value) : $"{value}";

    public static string ConvertParamToStringByType(int valueType, int value) => valueType switch
    {
        0 => I18N.Format("MM:WORD_UNIT_INT", value),
        1 => I18N.Format("MM:WORD_UNIT_PERCENT", Divided(value, 10)),
        2 => I18N.Format("MM:WORD_UNIT_INT2", value),
        3 => I18N.Format("MM:WORD_UNIT_PERCENT2", Divided(value, 10)),
        4 => I18N.Format("MM:WORD_UNIT_INT2", Divided(value, 1000)),
        _ => "",
    };

    public static ProxyData_GameControl_InventoryItemIcon ShowGear(this ProxyData.GameControlHolderField holder, int itemID) =>
        holder.GetProxyData<ProxyData_GameControl_InventoryItemIcon>()!.ShowGear(itemID);

    public static ProxyData_GameControl_InventoryItemIcon ShowGear(this ProxyData_GameControl_InventoryItemIcon icon, int itemID)
    {
        var (item, part) = (ItemTable.GetTableRow(itemID), MMPartsTable.GetTableRow(itemID));
        icon.IconImage.Value = UIResourceWrapper.LoadItemSprite(itemID);
        icon.Grade.Value = part?.Tier ?? item?.Grade ?? 0;
        icon.GradeText.Value = part?.Grade.Letter();
        icon.Level.Value = part?.Level ?? 0;
        icon.SeasonText.Value = item?.SeasonNo > 0 ? $"{item.SeasonNo}" : "";
        if (item != null)
            icon.UseSeasonTextProps(item);
        return icon;
    }

    private static string Divided(int value, int by) => (value / (float)by).ToString(value % by == 0 ? "F0" : "F1", I18N.Culture);
}
