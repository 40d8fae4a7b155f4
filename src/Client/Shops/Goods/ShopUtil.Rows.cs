using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using static Kiv.Tables.Economy.Shops.ShopTable;

namespace Kiv.Client.Shops;

// Reads the rows of the shop's table for the player, and writes their texts.
public static partial class ShopUtil
{
    private const int Hour = 60, Day = 24 * Hour;

    public enum EPurchaseType { kAll, kPermanent, kTerm }

    public static bool IsEnable(this EPurchaseType type, int saleCount) =>
        type switch { EPurchaseType.kPermanent => saleCount == 0, EPurchaseType.kTerm => saleCount > 0, _ => saleCount >= 0 };

    public static int DefaultPurchaseIndex(ShopData row, EPurchaseType type = EPurchaseType.kAll) =>
        Enumerable.Range(1, 3).FirstOrDefault(choice => type.IsEnable(row.GetOption(choice).Count), 1);

    public static bool IsSinglePrice(ShopData row) => Enumerable.Range(1, 3).Count(choice => row.GetOption(choice).Count >= 0) == 1;

    /// <summary>The pieces of a set. For other goods, only the row itself.</summary>
    public static List<ShopData> GetItemIds(ShopData? row) => row == null ? [] : ShopTable.Get()!.GetPieces(row);

    /// <summary>
    /// The style points that the goods would add to the player's own, or to those of a friend. Pieces that the player already has add none to
    /// their own.
    /// </summary>
    public static int GetCostumePoint(ShopData row, bool isGift) =>
        GetItemIds(row).Where(piece => isGift || !HasForNow(piece)).Sum(piece => ItemTable.GetTableRow(piece.ItemID)?.CostumePoint ?? 0);

    /// <summary>Whether a character or a profile can show the goods.</summary>
    public static bool CanTryOn(ShopData row) =>
        GetItemIds(row).Exists(piece => ItemTable.GetItemType(piece.ItemID) is EItemType1.kEquip or EItemType1.kProfileBorder or EItemType1.kEmoticon);

    public static bool LacksCharacter(ShopData row) =>
        GetItemIds(row).Append(row).Any(static piece => piece.CharacterID != 0 && !DataManager.Characters.IsAvailableCharacter(piece.CharacterID));

    /// <summary>
    /// The ids of items that the player can't buy again because they own them. Clothes and frames with a time limit aren't included, but
    /// emoji are until they expire.
    /// </summary>
    public static IEnumerable<int> GetInvenOwnItemIDList() =>
        DataManager.Inventory.CustomData.PartItemList.Value.Where(part => !part.CanExpire).Select(part => part.ItemID)
            .Concat(DataManager.User.ServerData.ProfileBoxBorders.Value.Where(border => !border.ShouldSerializeexpires()).Select(border => border.id))
            .Concat(DataManager.Inventory.CustomData.Emoticons.Value.Values
                .Where(emoticon => !(emoticon.ExpireTime <= ServerTime.UtcNow.ToTimestamp())).Select(emoticon => emoticon.ItemID));

    /// <summary>Whether the player owns all pieces of the goods, even if only for a limited time.</summary>
    public static bool HasForNow(ShopData row) => GetItemIds(row).TrueForAll(piece => GetInvenOwnItemIDList().Contains(piece.ItemID)
        || DataManager.Inventory.GetPartItemById(piece.ItemID) != null
        || DataManager.User.ServerData.ProfileBoxBorders.Value.Exists(border => border.id == piece.ItemID));

    /// <summary>
    /// The label for goods that the player owns, and the label for goods that need a higher level. At least one of them is empty.
    /// </summary>
    public static (string Own, string Limit) GetStateStrings(ShopData row) =>
        GetItemIds(row).TrueForAll(piece => GetInvenOwnItemIDList().Contains(piece.ItemID)) ? (I18N.Get("SHOP:WORD_OWN"), "")
        : ("", DataManager.User.ServerData.Level < row.MinLevel ? I18N.Format("SHOP:WORD_LIMIT_LEVEL_{0}", row.MinLevel) : "");

    public static string GetPeriodString(int minutes) => minutes switch
    {
        0 => I18N.Get("SHOP:WORD_SHELF_LIFE_PERMANENT"),
        >= Day => I18N.Format("COMMON:WORD_DAY", minutes / Day),
        >= Hour => I18N.Format("COMMON:WORD_HOUR", minutes / Hour),
        _ => I18N.Format("COMMON:WORD_MINUTE", minutes),
    };

    /// <summary>
    /// A name or description that contains the row's amount. For benefits, this is the number of hours or days. Other placeholders, such as
    /// a skill's numbers, are removed.
    /// </summary>
    public static string GetShopItemString(ShopData row, string key)
    {
        var count = row.GetCategory() != ShopTableEnums.ECategory.kBenefit ? row.SaleCount1 : row.SaleCount1 / (row.SaleCount1 >= Day ? Day : Hour);
        return I18N.Get(key).Replace("{0}", $"{count}");
    }

    /// <summary>
    /// The discount as text; empty if there is none. In simplified Chinese, the text says how many tenths of the price remain.
    /// </summary>
    /// <param name="isWhole">True to round the discount down to a whole number.</param>
    public static string GetPriceRateString(int cost, int sale, bool isWhole = false)
    {
        if (sale >= cost)
            return "";
        var rate = isWhole ? (cost - sale) * 100 / cost : (cost - sale) * 100f / cost;
        return I18N.Format("SHOP:WORD_SALE_{0}", (I18N.Locale == I18N.Localization.kSimplifiedChinese ? (100 - rate) * 0.1f : rate).ToString("0.#", I18N.Culture));
    }

    public static Sprite? GetMoneyIcon(EMoneyType money) => UIResourceWrapper.LoadItemSprite(money.ToItemID());

    public static bool IsShopEnoughMoneyErrorCode(ErrorCode code) => code is >= ErrorCode.EC_SHOP_NOT_ENOUGH_VIRIR and <= ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND;

    /// <summary>Shows whether a purchase has succeeded, with a sound.</summary>
    public static int TellResult(ErrorCode result)
    {
        SoundClipController.Instance.PlayFXClip(result == ErrorCode.EC_OK ? "shop_purchase" : PopupImplBaseShop.CONST_FAILED_SOUNDFX);
        return Shared1LineMessagePopup.Instance.AddTask(result switch
        {
            ErrorCode.EC_OK => I18N.Get("SHOP:MSG_PURCHASE_SUCCESS"),
            ErrorCode.EC_SHOP_NOT_ENOUGH_LEVEL => I18N.Format("SHOP:WORD_LIMIT_LEVEL_{0}", RequireLimitValue),
            ErrorCode.EC_CONTENT_MAINTENANCE => I18N.Get("COMMON:MSG_INSPECT_CONTENTS"),
            _ => IsShopEnoughMoneyErrorCode(result) ? I18N.Get("SHOP:MSG_PURCHASE_FAIL_MONEY") : result.ConvertToI18N(),
        }, 1);
    }
}
