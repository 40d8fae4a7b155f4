/*
 * Answers questions about the player's equipment and turns table rows into texts and icons for the
 * popups and the equipment screen. It keeps no state: each call reads the current inventory and
 * tables, so a caller gets new results only by asking again. Stats flow from worn pieces through
 * GetStatFromEquipment, to which GetBaseStat adds training. Descriptions flow from add-on IDs
 * through Describe and ShowParam to ConvertParamToStringByType, which formats each number.
 */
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

    /// <summary>
    /// A bag that holds exactly the limit is already full.
    /// </summary>
    public static bool IsFullItemSlot() => Gear.CustomData.Items.Value.Count >= GetMaxItemCountInInventory();

    /// <summary>
    /// The list of worn items has null for an empty slot. Null never equals an index, so such slots
    /// don't match.
    /// </summary>
    public static bool Wears(int characterID, int itemIndex) => Gear.GetEquipItems(characterID).Exists(item => item?.item_idx == itemIndex);

    /// <summary>Whether any character has the item equipped.</summary>
    public static bool IsEquiped(int itemIndex) => Gear.CustomData.Characters.Value.Keys.Any(character => Wears(character, itemIndex));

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

    /// <summary>
    /// OfType drops the empty slots, which are null. Training isn't included; GetBaseStat adds it.
    /// </summary>
    public static MMStat GetStatFromEquipment(int characterID) =>
        MMStat.GetStatFromPartsItem(Gear.GetEquipItems(characterID).OfType<PbItem>().Select(item => item.item_id));

    /// <summary>The hero's values at the start of a run, from equipment and training together.</summary>
    public static (int Attack, int Health) GetBaseStat(int characterID)
    {
        var stat = GetStatFromEquipment(characterID);
        // Each trained skill adds the add-on for its present level. A skill and level without a
        // table row adds the ID 0 instead of failing.
        stat.AddOnIDs.AddRange(DataManager.MMUser.ServerData.MMUser.Value.passive_skills.Select(skill =>
            MMAccountAddOnTable.Get()!.GetRow(skill.skill_id, skill.skill_level)?.AddOnID ?? 0));
        return stat.CalulateBaseStat(characterID);
    }

    /// <summary>
    /// This and IsEvolutionable exclude each other: IsEvolutionState decides whether a row's next
    /// step is a level or a tier. With checkPrice false, only the material counts.
    /// </summary>
    public static bool IsUpgradeable(MMPartsTable.MMPartsData row, bool checkPrice) => !row.IsEvolutionState && CanGrow(row, checkPrice);

    public static bool IsEvolutionable(MMPartsTable.MMPartsData row, bool checkPrice) => row.IsEvolutionState && CanGrow(row, checkPrice);

    /// <summary>
    /// The currency is stored in Type2 of the money's item row. An unknown item gives the currency
    /// with the number 0.
    /// </summary>
    public static EMoneyType MoneyOf(int itemID) => (EMoneyType)(ItemTable.GetTableRow(itemID)?.Type2 ?? 0);

    public static string NameOf(int itemID) => ItemTable.GetTableRow(itemID) is { } row ? I18N.Get(row.Name) : "";

    /// <summary>
    /// The order attack, health, add-on matters, because the level popup shows only the first two
    /// lines. Values of 0 and add-ons without a description leave no blank line.
    /// </summary>
    public static List<string> GetBaseSpecificationStrings(MMPartsTable.MMPartsData row) =>
    [
        .. new[]
        {
            row.BaseAD > 0 ? I18N.Format("MM_BARRACK:WORD_POPUP_BASEAD", row.BaseAD) : "",
            row.BaseHP > 0 ? I18N.Format("MM_BARRACK:WORD_POPUP_BASEHP", row.BaseHP) : "", GetAddOnItemDescription(row.BaseAddOn),
        }.Where(line => line != ""),
    ];

    /// <summary>
    /// Gives an empty string if the ID has no stat or the stat has no description, which callers
    /// use to leave the line out.
    /// </summary>
    public static string GetAddOnItemDescription(int addOnID) =>
        MMAddonStat.Of(addOnID) is { Description: { } row } stat ? Describe(row.ItemDescText, row.ItemParamType, stat.Params) : "";

    public static string Describe(string textKey, int[] types, int[] values) =>
        I18N.Format(textKey, [.. values.Select((value, i) => ShowParam(types, i, value))]);

    /// <summary>A value without a type is shown as a plain number.</summary>
    public static string ShowParam(int[] types, int index, int value) =>
        index < types.Length ? ConvertParamToStringByType(types[index], value) : $"{value}";

    /// <summary>
    /// Types 1 and 3 hold tenths and type 4 holds thousandths: 125 of type 1 becomes 12.5, 120
    /// becomes 12, and 1520 of type 4 becomes 1.5. An unknown type gives an empty string.
    /// </summary>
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

    /// <summary>
    /// Writes the fields even when a row is missing, so an icon that is used again doesn't keep the
    /// level or season of its previous item. Equipment shows its tier as grade, other items their
    /// own grade.
    /// </summary>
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

    /// <summary>
    /// Shows one decimal only when the division leaves a remainder. The culture of the game's
    /// language decides the decimal sign.
    /// </summary>
    private static string Divided(int value, int by) => (value / (float)by).ToString(value % by == 0 ? "F0" : "F1", I18N.Culture);

    /// <summary>Whether the player has the scrolls or the copy for the next level or tier, and the money if that counts, too.</summary>
    private static bool CanGrow(MMPartsTable.MMPartsData row, bool checkPrice) => row.CanGrow(static id => (int)Gear.GetItemCount(id), checkPrice);
}
