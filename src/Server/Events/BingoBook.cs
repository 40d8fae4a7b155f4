/*
 * Keeps an account's boards and keys, and answers the requests to show them, play, buy keys and
 * reset a board. Each handler starts with Of, which deals new boards and refills keys when a
 * season or week has changed, so none works on outdated state. Begin uses up a key and leaves a
 * pending game; End accepts only the report that matches it, and then lets the board pay. A
 * refusal undoes the changes of its request, so handlers may change the book before their last
 * check.
 */
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Events;

namespace Kiv.Server;

/// <summary>An account's three bingo boards for the season, and its keys.</summary>
[Stored("bingo")]
public sealed class BingoBook
{
    /// <summary>
    /// Levels run from 0 to 2, and a board's index in Boards is its level.
    /// </summary>
    private const int Levels = 3;
    private const string KeysBought = "bingo-keys-bought", Resets = "bingo-resets";

    public int Season { get; set; }

    public bool IsSeasonTold { get; set; }

    /// <summary>
    /// Free, bought and given keys together. UsedKeys tells the refill how many of the free ones
    /// are gone.
    /// </summary>
    public int Keys { get; set; }

    /// <summary>How many keys the player has used since the last refill. The free ones are used first.</summary>
    public int UsedKeys { get; set; }

    public List<BingoBoard> Boards { get; set; } = [];

    /// <summary>The game that the player has paid for, until the client reports its result.</summary>
    public Play? Pending { get; set; }

    private static BingoConfigTable.DataData Config => BingoConfigTable.Get()!.Row;

    /// <summary>Returns the account's book with the boards of this season and the keys of this week.</summary>
    public static BingoBook Of(Account account)
    {
        var (book, call) = (account.Get<BingoBook>(), account.Call);
        Refusal.Unless(account.Reaches(EUnlockIdForContents.kBingoBook), EC_BINGO_INVALID_ACCESS);
        // The refill gives back used keys up to this number, and tops up to it at least. With 5
        // free keys, a player who has 9 left after using 2 gets 11. Counting all free keys as used
        // before the first visit puts them on top of given ones: 2 given keys become 7, where the
        // minimum alone would make 5.
        var free = Config.WeeklyResetTicketCount;
        // Before the first visit, a player has only keys that were given.
        if (book.Boards.Count == 0)
            book.UsedKeys = free;
        if (book.Season != call.Calendar.Season.Number)
        {
            book.Season = call.Calendar.Season.Number;
            book.IsSeasonTold = false;
            // A game on an old board doesn't count any more, so the player gets its key back.
            if (book.Pending != null)
                (book.Keys, book.UsedKeys, book.Pending) = (book.Keys + 1, Math.Max(0, book.UsedKeys - 1), null);
            book.Boards = [.. Enumerable.Range(0, Levels).Select(level => BingoBoard.Deal(level, call.Random))];
        }
        // The refill replaces only the free keys. Those that were bought or given stay.
        if (account.TryClaim("bingo-keys", call.Calendar.Week))
            (book.Keys, book.UsedKeys) = (Math.Max(book.Keys + Math.Min(book.UsedKeys, free), free), 0);
        return book;
    }

    /// <summary>
    /// Turns granted key items into keys of the book, and empties the inventory's stack so that
    /// they don't exist twice. It reads the book without Of, so keys can arrive before the player
    /// has unlocked bingo.
    /// </summary>
    [Listener]
    private static void TakeKeys(Call call, ItemGranted granted)
    {
        if (granted.Row.ID != (int)EBingoItemIds.kKey)
            return;
        granted.Account.Get<BingoBook>().Keys += granted.Added.item.count_delta;
        granted.Account.Inventory.Edit(granted.Row.ID).Count = 0;
    }

    [Handler(MaintenanceContent.MC_MINI_GAME)]
    private static SCBingoInfo Show(Call call, CSBingoInfo request)
    {
        var (book, calendar) = (Of(call.Me), call.Calendar);
        var reply = new SCBingoInfo
        {
            ticket_count = book.Keys, ticket_refresh_ts = calendar.Week.End, ticket_buy_refresh_ts = calendar.Day.End, is_new_season = !book.IsSeasonTold,
            ticket_buy_count = call.Me.CountClaims(KeysBought, calendar.Day), reset_count = call.Me.CountClaims(Resets, calendar.Day),
            current_season = book.Season, season_end_ts = unchecked((int)calendar.Season.End),
        };
        reply.boards.AddRange(book.Boards.Select(board => board.Describe()));
        // Set only after the reply has read it, so the first reply of a season announces the new
        // season and later ones don't.
        book.IsSeasonTold = true;
        return reply;
    }

    [Handler(MaintenanceContent.MC_MINI_GAME)]
    private static SCBingoPlay Begin(Call call, CSBingoPlay request)
    {
        var book = Of(call.Me);
        var board = book.BoardOf(request.level);
        Refusal.If(request.is_free, EC_BINGO_ADVERTISEMENT_RETRY_LIMIT);
        Refusal.Unless(request.board_index is >= 0 and < BingoLines.CellCount, EC_BINGO_IVALID_BOARD_INDEX);
        Refusal.If(board.Cleared.Contains(request.board_index), EC_BINGO_ALREADY_CLEARED);
        // The key is taken within the check: 1 key passes and leaves 0. With none, the count drops
        // to -1, but the refusal undoes that.
        Refusal.If(book.Keys-- < 1, EC_BINGO_TICKET_UNAVAILABLE);
        book.UsedKeys++;
        if (!request.use_clear_ticket)
            SoloActivity.Begin(call.Me, PlayerStatus.PS_MINI_GAME_PLAY);
        else
            call.Me.Inventory.Take((int)BingoLines.TicketOf((EBingoDifficulty)board.Level), 1, EC_BINGO_CLEAR_TICKET_UNAVAILABLE);
        // The random key ties the report to this one game. Beginning another game replaces a
        // pending one, whose report is then refused.
        book.Pending = new(board.Level, request.board_index, $"{call.Random.NextInt64():x}");
        return new() { enter_key = book.Pending.Key };
    }

    [Handler]
    private static SCBingoClear End(Call call, CSBingoClear request)
    {
        var book = Of(call.Me);
        // Records compare by value, so level, cell and key must all match. Without a pending game
        // nothing matches.
        Refusal.Unless(book.Pending == new Play((int)request.level, request.board_index, request.enter_key), EC_BINGO_INVALID_ACCESS);
        // Cleared whether the game was won or lost, so the same report can't pay twice.
        book.Pending = null;
        SoloActivity.End(call.Me);
        return request.is_cleared ? book.BoardOf(request.level).Clear(call.Me, request.board_index) : new();
    }

    [Handler(MaintenanceContent.MC_MINI_GAME)]
    private static SCBingoBuyTicket BuyKeys(Call call, CSBingoBuyTicket request)
    {
        // Read before TryClaim raises the count, because the price depends on the keys bought
        // earlier today. After 2 keys, buying 3 more is priced from 2 and reported as 5.
        var (book, bought) = (Of(call.Me), call.Me.CountClaims(KeysBought, call.Calendar.Day));
        Refusal.Unless(request.buy_count > 0 && call.Me.TryClaim(KeysBought, call.Calendar.Day, Config.DailyTicketBuyLimit, request.buy_count),
            EC_BINGO_CANNOT_BUY_TICEKT);
        var paid = call.Me.Inventory.Charge(EMoneyType.kDiamond, Config.GetKeyPrice(bought, request.buy_count));
        return new() { ticket_count = book.Keys += request.buy_count, ticket_buy_count = bought + request.buy_count, money_results = { paid } };
    }

    [Handler(MaintenanceContent.MC_MINI_GAME)]
    private static SCBingoReset Reset(Call call, CSBingoReset request)
    {
        var book = Of(call.Me);
        var board = book.BoardOf(request.level);
        Refusal.If(board.Cleared.Count == 0, EC_BINGO_UNABLE_TO_RESET);
        // The price comes from the number of earlier resets today. The claim that follows has no
        // real limit and only counts this one.
        var paid = call.Me.Inventory.Charge(EMoneyType.kDiamond, Config.GetResetPrice(call.Me.CountClaims(Resets, call.Calendar.Day)));
        call.Me.TryClaim(Resets, call.Calendar.Day, int.MaxValue);
        book.Boards[board.Level] = BingoBoard.Deal(board.Level, call.Random);
        // Otherwise a game begun on the old board could still clear a cell of the new one.
        book.Pending = null;
        return new() { money_results = { paid } };
    }

    /// <summary>
    /// The level comes from the client, so one outside the list, even a negative one, is refused
    /// instead of failing on the index.
    /// </summary>
    private BingoBoard BoardOf(BingoDifficultyLevel level) => Boards.ElementAtOrDefault((int)level) ?? throw new Refusal(EC_BINGO_IVALID_LEVEL);

    public sealed record Play(int Level, int Cell, string Key);
}
