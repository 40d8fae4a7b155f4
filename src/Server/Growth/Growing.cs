using Kiv.Tables.Economy.Growth;

namespace Kiv.Server;

/// <summary>Upgrades characters, skills, cores and pets, and grinds their pieces to powder.</summary>
internal static class Growing
{
    /// <summary>
    /// Raises the account's grade by one level. From the first level on, the account owns the thing. Returns the money that is left.
    /// </summary>
    public static PbMoneyInfo Raise(this Account account, GrowthPlan plan, ErrorCode atTheTop, ErrorCode tooFewPieces)
    {
        var level = account.Inventory.GradeOf(plan.PieceId);
        Refusal.If(level >= plan.MaxLevel, atTheTop);
        account.Inventory.Take(plan.PieceId, plan.PiecesFrom(level), tooFewPieces);
        account.Inventory.Edit(plan.PieceId).Grade = level + 1;
        return account.Inventory.Charge(plan.Money, plan.PriceFrom(level));
    }

    public static (PbMoneyInfo Money, PbMoneyInfo Dust) Grind(this Account account, GrowthPlan plan, long count, ErrorCode tooFewPieces)
    {
        var (inventory, terms) = (account.Inventory, plan.Grinding);
        Refusal.If(count < 1, EC_WRONG_ARGUMENT);
        inventory.Take(plan.PieceId, count, tooFewPieces);
        Refusal.Unless(inventory.CanHold(terms.Dust.ToItemID(), count * terms.Reward), EC_INVEN_ITEM_COUNT_LIMIT);
        var money = inventory.Charge(terms.Money, count * terms.Price);
        var dust = inventory.Grant(terms.Dust.ToItemID(), count * terms.Reward).item;
        return (money, new PbMoneyInfo { type = (ShopPriceType)terms.Dust, count = dust.item_count, delta = dust.count_delta });
    }

    public static PbPieceInfo DescribePieces(this Account account, int pieceId) =>
        new() { id = pieceId, grade = account.Inventory.GradeOf(pieceId), piece_count = account.Inventory.Count(pieceId) };
}
