/*
 * Checks the item counts of the signed-in player and throws a FaultException at the first wrong
 * one. OfClient flattens the client's separate stores into pairs of item and count, and OnServer
 * hands the account's inventory to a check. The comparison goes through the pairs of OfClient, so
 * a new kind of holding is compared only once it is listed there.
 */
using Kiv.Client.Models;
using Kiv.Journeys.Driving;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Tables.Items;

namespace Kiv.Bench.Monkey;

/// <summary>Compares what the player owns on the client and on the server.</summary>
internal static class Balances
{
    /// <summary>
    /// A negative count is wrong at any moment, so this check, unlike the comparison, doesn't
    /// depend on pending requests.
    /// </summary>
    public static void CheckNoneIsNegative(Driver game)
    {
        foreach (var (item, count) in OfClient().Where(held => held.Count < 0))
            throw new FaultException(FaultKind.WrongBalance, $"The client holds {count} of item {item}.");
        OnServer(game, inventory =>
        {
            // Goes through the whole item table, so it also covers items that OfClient doesn't
            // list.
            foreach (var row in ItemTable.Get()!.Rows.Where(row => inventory.Count(row.ID) < 0))
                throw new FaultException(FaultKind.WrongBalance, $"The server holds {inventory.Count(row.ID)} of item {row.ID}.");
        });
    }

    /// <summary>Call only while no request is pending.</summary>
    public static void CheckBothSidesAgree(Driver game) => OnServer(game, inventory =>
    {
        // Leaves out the coins of Monster Mode, since the client requests them only when it enters that mode.
        foreach (var (item, count) in OfClient().Where(held => held.Item != EMoneyType.kRedVirir.ToItemID() && held.Count != inventory.Count(held.Item)))
            throw new FaultException(FaultKind.WrongBalance, $"The client holds {count} of item {item}, the server {inventory.Count(item)}.");
    });

    /// <summary>
    /// Each pair is compared with the server's whole count of that item, so an item's count must
    /// not be split over several pairs.
    /// </summary>
    private static IEnumerable<(int Item, long Count)> OfClient()
    {
        // A currency without a balance on the client is left out, not taken as zero.
        foreach (var money in Enum.GetValues<EMoneyType>())
            if (DataManager.User.GetMoneyByType(money) is { } balance)
                yield return (money.ToItemID(), balance.Value);
        var held = DataManager.Inventory.CustomData;
        // Skills without a row in the item table are left out.
        foreach (var (skill, tickets) in held.Skills.Value.Where(skill => ItemTable.GetTableRow(skill.Key) != null))
            yield return (skill, tickets.Count);
        var counted = new[] { held.SocialItems, held.PetFoodItems, held.GachaTicketItems, held.BingoTicketItems };
        foreach (var item in counted.SelectMany(items => items.Value.Values))
            yield return (item.item_id, item.item_count);
        foreach (var (piece, info) in held.CharacterPieceInfoMap.Value)
            yield return (piece, info.Count);
        foreach (var (piece, info) in held.SkillPieceInfoMap.Value)
            yield return (piece, info.Count);
    }

    private static void OnServer(Driver game, Action<Inventory> check) => game.Server.Server.Run(call =>
    {
        // Without an account for this login, the check is skipped and nothing is thrown.
        if (call.Find(DataManager.User.ServerData.LoginID) is { } account)
            check(account.Inventory);
    });
}
