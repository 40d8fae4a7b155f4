using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Events;
using Kiv.Tables.Match;
using static Kiv.Protocol.TreasureActionType;
using Land = Kiv.Tables.Economy.Events.TreasureIslandMapTable.TreasureIslandMapData;

namespace Kiv.Server;

/// <summary>An account's position on the dice board, and what the player has to do next.</summary>
[Stored("island")]
public sealed class TreasureIsland
{
    private const int Goal = 1000, Die = 11010000, DailyDice = 5, Faces = 6;

    public int LandId { get; set; } = Goal;

    public TreasureActionType NextAction { get; set; } = TIAT_ROLL_DICE;

    public int Laps { get; set; }

    public int Dice { get; set; }

    /// <summary>How many dice the player has rolled since the last refill. The free ones are used first.</summary>
    public int UsedDice { get; set; }

    /// <summary>The land whose battle the player has won. Its prize is paid on the return to the board. 0 if there is none.</summary>
    public int WonLandId { get; set; }

    private Land Here => LandOf(LandId);

    /// <summary>Returns the account's island after adding the dice of the day.</summary>
    public static TreasureIsland Of(Account account)
    {
        var island = account.Get<TreasureIsland>();
        // The refill replaces only the free dice. Those that were bought or given stay.
        if (account.TryClaim("island-dice", account.Call.Calendar.Day))
            (island.Dice, island.UsedDice) = (Math.Max(island.Dice + Math.Min(island.UsedDice, DailyDice), DailyDice), 0);
        return island;
    }

    private static Land LandOf(int id) => TreasureIslandMapTable.GetTableRow(id)!;

    private static TreasureIsland ReadyFor(Call call, TreasureActionType action) =>
        Of(call.Me) is var island && island.NextAction == action && call.Me.Reaches(EUnlockIdForContents.kTreasureIsland)
            ? island
            : throw new Refusal(EC_TREASURE_INVALID_NEXT_ACTION);

    [Listener]
    private static void Describe(Call call, LoggedIn login) => login.User.treasure_island_dice_count = Of(login.Account).Dice;

    /// <summary>Dice from mails and coupons join those of the day.</summary>
    [Listener]
    private static void TakeGift(Call call, ItemGranted grant)
    {
        if (grant.Row.ID != Die)
            return;
        var (island, given) = (Of(grant.Account), grant.Account.Inventory.Edit(Die));
        (grant.Added.item.item_count, given.Count) = (island.Dice += given.Count, 0);
    }

    /// <summary>Also serves players who can't play yet, since the lobby shows the number of dice.</summary>
    [Handler]
    private static SCTreasureIslandEnter Enter(Call call, CSTreasureIslandEnter request)
    {
        var island = Of(call.Me);
        var reply = new SCTreasureIslandEnter
        {
            accum_clear_count = island.Laps, current_land = island.LandId, next_action = island.NextAction, current_dice_count = island.Dice,
            next_recharge_ts = call.Calendar.Day.End,
        };
        if (TreasureIslandMapTable.GetTableRow(island.WonLandId) is { } won)
            reply.rewards.AddRange(call.Me.Reward([new(won.RewardId, won.RewardCount)]));
        island.WonLandId = 0;
        return reply;
    }

    [Handler]
    private static SCTreasureIslandRollDice Roll(Call call, CSTreasureIslandRollDice request)
    {
        var island = ReadyFor(call, TIAT_ROLL_DICE);
        Refusal.If(island.Dice-- < 1, EC_TREASURE_NOT_ENOUGH_DICE);
        island.UsedDice++;
        var reply = new SCTreasureIslandRollDice { dice1 = call.Random.Next(Faces) + 1 };
        reply.rewards.AddRange(island.Walk(call.Me, island.Ahead(takesShortcut: true).Take(reply.dice1)));
        (reply.dest_land, reply.next_action) = (island.LandId, island.NextAction);
        return reply;
    }

    [Handler]
    private static SCTreasureIslandSelectKey DrawCard(Call call, CSTreasureIslandSelectKey request)
    {
        var island = ReadyFor(call, TIAT_SELECT_GOLD_KEY);
        var cards = TreasureIslandGoldKeyTable.Get()!.Rows;
        var card = cards[call.Random.Next(cards.Count)];
        var reply = new SCTreasureIslandSelectKey { selected_key = card.ID, type = (GoldKeyType)card.RewardType };
        island.NextAction = TIAT_ROLL_DICE;
        List<Land> way = reply.type switch
        {
            GoldKeyType.GKT_MOVEDELTA => [.. (card.Value < 0 ? island.Behind() : island.Ahead(takesShortcut: false)).Take(Math.Abs(card.Value))],
            GoldKeyType.GKT_MOVETO => [.. island.Ahead(takesShortcut: false).TakeWhile(land => land.ID != card.Value), LandOf(card.Value)],
            _ => [],
        };
        var isBack = reply.type == GoldKeyType.GKT_MOVEDELTA && card.Value < 0;
        reply.rewards.AddRange(way.Count > 0 ? island.Walk(call.Me, way, isBack) : call.Me.Reward([new(card.ItemId, card.ItemCount)]));
        reply.delta = isBack ? -way.Count : way.Count;
        reply.dest_land = island.LandId;
        reply.next_action = island.NextAction;
        return reply;
    }

    [Handler]
    private static SCTreasureIslandChargeDice BuyDice(Call call, CSTreasureIslandChargeDice request)
    {
        var island = Of(call.Me);
        var config = call.Server.Service<ServedTables>().Get<InGameConfigTable>().Row;
        var money = (EMoneyType)config.TreasureIslandDicePurchaseType;
        var price = (long)config.TreasureIslandDicePurchaseValue * request.charge_count;
        Refusal.If(request.charge_count < 1, EC_WRONG_ARGUMENT);
        Refusal.If(request.charge_count > ItemTable.GetTableRow(Die)!.MaxCount - island.Dice, EC_TREASURE_DICE_FULL);
        Refusal.If(call.Me.Inventory.Count(money) < price, EC_TREASURE_NOT_ENOUGH_MONEY);
        var paid = call.Me.Inventory.Charge(money, price);
        island.Dice += request.charge_count;
        return new() { price_type = paid.type, cur_money = paid.count, money_delta = paid.delta };
    }

    [Handler]
    private static SCTreasureIslandEnterLand Fight(Call call, CSTreasureIslandEnterLand request)
    {
        IslandBattles.Start(call.Me, ReadyFor(call, TIAT_ENTER_STAGE).Here);
        return new();
    }

    private IEnumerable<Land> Ahead(bool takesShortcut)
    {
        for (var land = LandOf(takesShortcut && Here.Alternative != 0 ? Here.Alternative : Here.Next); ; land = LandOf(land.Next))
            yield return land;
    }

    /// <summary>
    /// The lands behind the player, back to the goal. Where a shortcut joins the ring, the way back follows the ring, whose lands come
    /// first in the table.
    /// </summary>
    private IEnumerable<Land> Behind()
    {
        for (var land = Here; land.ID != Goal;)
        {
            var id = land.ID;
            yield return land = TreasureIslandMapTable.Get()!.Rows.First(row => row.Next == id || row.Alternative == id);
        }
    }

    /// <summary>Moves the player along these steps. Returns the prize for the lap if the player has completed one.</summary>
    private List<PbAddedItem> Walk(Account account, IEnumerable<Land> steps, bool isBack = false)
    {
        var way = steps.ToList();
        LandId = way[^1].ID;
        NextAction = (TreasureLandType)Here.Type switch
        {
            TreasureLandType.TILT_BATTLE => TIAT_ENTER_STAGE,
            TreasureLandType.TILT_GOLD_KEY => TIAT_SELECT_GOLD_KEY,
            _ => TIAT_ROLL_DICE,
        };
        if (isBack || way.Find(land => land.ID == Goal) is not { } goal)
            return [];
        Laps++;
        return account.Reward([new(goal.RewardId, goal.RewardCount)]);
    }
}
