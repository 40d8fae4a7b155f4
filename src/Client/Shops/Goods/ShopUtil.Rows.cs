using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Items;
using static Kiv.Tables.Economy.Shops.ShopTable;

namespace Kiv.Client.Shops;

// What the rows of the shop table mean to the local player, and how they are worded.
public static partial class ShopUtil
{
    private const int Hour = 60, Day = 24 * Hour;

    public enum EPurchaseType { kAll, kPermanent, kTerm }

    public static bool IsEnable(this EPurchaseType type, int saleCount) =>
        type switch { EPurchaseType.kPermanent => saleCount == 0, EPurchaseType.kTerm => saleCount > 0, _ => saleCount >= 0 };

    public static int DefaultPurchaseIndex(ShopData row, EPurchaseType type = EPurchaseType.kAll) =>
        Enumerable.Range(1, 3).FirstOrDefault(choice => type.IsEnable(row.GetOption(choice).Count), 1);

    public static bool IsSinglePrice(ShopData row) => Enumerable.Range(1, 3).Count(choice => row.GetOption(choice).Count >= 0) == 1;

    /// <summary>The pieces of a set, else the row itself.</summary>
    public static List<ShopData> GetItemIds(ShopData? row) => row == null ? [] : ShopTable.Get()!.GetPieces(row);

    public static int GetCostumePoint(ShopData row) => GetItemIds(row).Sum(piece => ItemTable.GetTableRow(piece.ItemID)?.CostumePoint ?? 0);

    /// <summary>Whether the goods can be shown on a character or a profile.</summary>
    public static bool CanTryOn(ShopData row) =>
        GetItemIds(row).Exists(piece => ItemTable.GetItemType(piece.ItemID) is EItemType1.kEquip or EItemType1.kProfileBorder or EItemType1.kEmoticon);

    /// <summary>The character that the goods are made for; 0 for any.</summary>
    public static int GetCharacterID(ShopData row) => GetItemIds(row).Prepend(row).Select(piece => piece.CharacterID).FirstOrDefault(id => id != 0);

    public static bool LacksCharacter(ShopData row) => FindMissingCharacter(row) != 0;

    /// <summary>Refuses goods for a character that the player doesn't have, and says how to get the character.</summary>
    /// <param name="onUnlocked">The player had enough pieces, and has the character now.</param>
    /// <param name="leave">Closes what would stay open over the shop of the pieces.</param>
    public static bool RefuseWithoutCharacter(IEnumerable<ShopData> rows, Action onUnlocked, Action? leave = null)
    {
        var character = rows.Select(FindMissingCharacter).FirstOrDefault(static id => id != 0);
        if (character == 0)
            return false;
        PopupImplLockedContent.Instance.ShowCharacterLockPopup(character, onUnlocked, piece =>
        {
            leave?.Invoke();
            GameStageLobby.Instance.Shops.OpenShop(
                new StOpenShopData(EShopMode.kShop, ShopTableEnums.ECategory.kPiece) { ItemID = piece, CenterFocusing = true });
        }, "SHOP:MSG_UNOWNED_CHARACTER_CANNOT_PURCHASE");
        return true;
    }

    private static int FindMissingCharacter(ShopData row) =>
        GetItemIds(row).Append(row).Select(static piece => piece.CharacterID)
            .FirstOrDefault(static id => id != 0 && !DataManager.Characters.IsAvailableCharacter(id));

    /// <summary>What is worn for a time can be bought again, so it isn't among these. Emoticons count while they last.</summary>
    public static IEnumerable<int> GetInvenOwnItemIDList() =>
        DataManager.Inventory.CustomData.PartItemList.Value.Where(part => !part.CanExpire).Select(part => part.ItemID)
            .Concat(DataManager.User.ServerData.ProfileBoxBorders.Value.Where(border => !border.ShouldSerializeexpires()).Select(border => border.id))
            .Concat(DataManager.Inventory.CustomData.Emoticons.Value.Values
                .Where(emoticon => !(emoticon.ExpireTime <= ServerTime.UtcNow.ToTimestamp())).Select(emoticon => emoticon.ItemID));

    /// <summary>Whether the player owns the goods whole, were it only for a time.</summary>
    public static bool HasForNow(ShopData row) => GetItemIds(row).TrueForAll(piece => GetInvenOwnItemIDList().Contains(piece.ItemID)
        || DataManager.Inventory.GetPartItemById(piece.ItemID) != null
        || DataManager.User.ServerData.ProfileBoxBorders.Value.Exists(border => border.id == piece.ItemID));

    /// <summary>The labels for goods that are owned, or above the player's level; at most one isn't empty.</summary>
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
    /// A name or description with the row's count filled in; benefits count hours or days. Other placeholders, such as a skill's numbers, are
    /// left out.
    /// </summary>
    public static string GetShopItemString(ShopData row, string key)
    {
        var count = row.GetCategory() != ShopTableEnums.ECategory.kBenefit ? row.SaleCount1 : row.SaleCount1 / (row.SaleCount1 >= Day ? Day : Hour);
        return I18N.Get(key).Replace("{0}", count.ToString("N0", I18N.Culture));
    }

    /// <summary>Empty without a discount. Simplified Chinese names the tenths that are still paid.</summary>
    /// <param name="isWhole">Without the decimal, rounded down.</param>
    public static string GetPriceRateString(int cost, int sale, bool isWhole = false)
    {
        if (sale >= cost)
            return "";
        var rate = isWhole ? (cost - sale) * 100 / cost : (cost - sale) * 100f / cost;
        return I18N.Format("SHOP:WORD_SALE_{0}", (I18N.Locale == I18N.Localization.kSimplifiedChinese ? (100 - rate) * 0.1f : rate).ToString("0.#", I18N.Culture));
    }

    public static Sprite? GetMoneyIcon(EMoneyType money) => UIResourceWrapper.LoadItemSprite(money.ToItemID());

    public static bool IsShopEnoughMoneyErrorCode(ErrorCode code) => code is >= ErrorCode.EC_SHOP_NOT_ENOUGH_VIRIR and <= ErrorCode.EC_SHOP_NOT_ENOUGH_DIAMOND;

    /// <summary>Says how a purchase went, with its sound.</summary>
    public static void TellResult(ErrorCode result)
    {
        SoundClipController.Instance.PlayFXClip(result == ErrorCode.EC_OK ? "shop_purchase" : PopupImplBaseShop.CONST_FAILED_SOUNDFX);
        Shared1LineMessagePopup.Instance.AddTask(result switch
        {
            ErrorCode.EC_OK => I18N.Get("SHOP:MSG_PURCHASE_SUCCESS"),
            ErrorCode.EC_SHOP_NOT_ENOUGH_LEVEL => I18N.Format("SHOP:WORD_LIMIT_LEVEL_{0}", RequireLimitValue),
            ErrorCode.EC_CONTENT_MAINTENANCE => I18N.Get("COMMON:MSG_INSPECT_CONTENTS"),
            _ => IsShopEnoughMoneyErrorCode(result) ? I18N.Get("SHOP:MSG_PURCHASE_FAIL_MONEY") : result.ConvertToI18N(),
        }, 1);
    }
}
