using Kiv.Tables.Economy.Shops;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Server;

/// <summary>
/// Gives each neighbour a hat and something for the back. The shop sells them, so a player who is alone also meets outfits that they can buy.
/// Neighbours of a higher level wear dearer things.
/// </summary>
internal static class NeighbourClothes
{
    /// <summary>Runs at every start, since the database may come from a version in which the neighbours wore nothing.</summary>
    [Listener]
    private static void Dress(Call call, ServerStarted started)
    {
        var shop = Checkout.TableOf(call);
        var wardrobe = new[] { EPartsEquipRegion.kHeadTop, EPartsEquipRegion.kBodyRear }
            .Select(region => Sold(shop, region)).Where(static clothes => clothes.Count > 0).ToList();
        foreach (var (number, neighbour) in Neighbours.All(call).Index())
        {
            var loadout = neighbour.Get<Loadout>();
            if (loadout.Outfits.Count > 0)
                continue;
            var outfit = loadout.Outfits[loadout.Character] = new Outfit();
            foreach (var item in wardrobe.Select(clothes => clothes[number * clothes.Count / Neighbours.Count]))
            {
                neighbour.Inventory.Edit(item.ID).Count = 1;
                outfit.Worn[SlotTypeUtility.ToServer(item.Type3)] = item.ID;
            }
        }
    }

    private static List<ItemTable.ItemData> Sold(ShopTable shop, EPartsEquipRegion region) =>
    [
        .. shop.Rows.Where(static row => row.IsOnSale).OrderBy(static row => row.Grade).Select(static row => ItemTable.GetTableRow(row.ItemID))
            .OfType<ItemTable.ItemData>().Where(item => item.IsPartsItem() && item.Type2 == 0 && item.Type3 == (int)region && item.ID != Bots.Crown),
    ];
}
