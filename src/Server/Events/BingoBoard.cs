/*
 * Deals a bingo board, describes it for the client and pays for each cell that gets cleared. Only
 * the cleared cells are kept; complete lines are worked out from them whenever they are needed, so
 * Clear finds new lines by comparing those before and after it adds a cell. BingoBook keeps the
 * boards and checks the cell before a game begins, because Clear itself checks nothing.
 */
using Kiv.Tables.Economy.Events;

namespace Kiv.Server;

/// <summary>
/// A board of twenty-five games, and the rewards for its cells, for its lines and for the number of lines. Harder boards pay more.
/// </summary>
public sealed class BingoBoard
{
    /// <summary>
    /// A goal's place here is also its index in the table's GoalRewards, so the two must keep the
    /// same order.
    /// </summary>
    private static readonly int[] Goals = [1, 3, 5, BingoLines.LineCount], Bonuses = [3, 2, 2];

    public int Level { get; set; }

    public List<int> Games { get; set; } = [];

    /// <summary>By cell: how many times the cell pays its reward. Cells without an entry pay it once.</summary>
    public Dictionary<int, int> Factors { get; set; } = [];

    public List<int> Cleared { get; set; } = [];

    private List<int> Lines => [.. Enumerable.Range(0, BingoLines.LineCount).Where(line => BingoLines.GetCellIdsByBingoId(line).All(Cleared.Contains))];

    internal static BingoBoard Deal(int level, Random random)
    {
        var games = BingoGameTable.Get()!.Rows.Where(game => game.Level == level).ToList();
        var cells = Enumerable.Range(0, BingoLines.CellCount).ToArray();
        random.Shuffle(cells);
        // The remainder spreads the level's games evenly over the shuffled cells: of 10 games, the
        // first five appear three times and the others twice. A level needs at least one game, or
        // this divides by zero.
        var board = new BingoBoard { Level = level, Games = [.. cells.Select(cell => games[cell % games.Count].ID)] };
        // Shuffled again, so that the bonus cells don't depend on the games. Zip stops at the
        // shorter list, so only the first three cells get a factor.
        random.Shuffle(cells);
        board.Factors = cells.Zip(Bonuses).ToDictionary();
        return board;
    }

    internal SCBingoInfo.BingoBoard Describe()
    {
        var lines = Lines;
        var board = new SCBingoInfo.BingoBoard { level = (BingoDifficultyLevel)Level, bingo_count = lines.Count };
        board.board.AddRange(Games.Select((game, cell) => new SCBingoInfo.BingoCell
        {
            board_index = cell, game_id = game, bonus_factor = Factors.GetValueOrDefault(cell, 1), is_cleared = Cleared.Contains(cell),
        }));
        board.rewards.AddRange(Enumerable.Range(0, BingoLines.LineCount).Select(line => Describe(LineReward(line), lines.Contains(line), 0)));
        board.bingo_rewards.AddRange(Goals.Select((goal, place) => Describe(GoalReward(place), lines.Count >= goal, goal)));
        return board;
    }

    internal SCBingoClear Clear(Account account, int cell)
    {
        // Must be read before the cell is added, since Lines is computed anew at each use.
        var before = Lines;
        var reply = new SCBingoClear();
        var factor = Factors.GetValueOrDefault(cell, 1);
        Cleared.Add(cell);
        reply.bingo_reward_indexes.AddRange(Lines.Except(before));
        Pay(BingoRewardType.BGRT_CELL_CLEAR, BingoGameTable.GetTableRow(Games[cell])!.GetRewards().Select(item => item with { Count = item.Count * factor }));
        if (reply.bingo_reward_indexes.Count > 0)
            Pay(BingoRewardType.BGRT_BINGO_CLEAR, reply.bingo_reward_indexes.SelectMany(LineReward));
        // Pays each goal that this cell has passed: going from 2 lines to 4 pays the goal of 3,
        // but not those of 1 or 5.
        foreach (var (place, _) in Goals.Index().Where(goal => goal.Item > before.Count && goal.Item <= Lines.Count))
            Pay(BingoRewardType.BGRT_BINGO_ACCUM, GoalReward(place));
        return reply;

        void Pay(BingoRewardType type, IEnumerable<ItemCount> items)
        {
            reply.bingo_rewards.Add(new() { type = type });
            reply.bingo_rewards[^1].rewards.AddRange(account.Reward(items));
        }
    }

    private static SCBingoInfo.BingoRewards Describe(IEnumerable<ItemCount> items, bool isCleared, int goal)
    {
        var rewards = new SCBingoInfo.BingoRewards { is_cleared = isCleared, bingo_count = goal };
        rewards.items.AddRange(items.Select(item => new SCBingoInfo.Item { id = item.ItemID, count = item.Count }));
        return rewards;
    }

    private IEnumerable<ItemCount> LineReward(int line) => ForLevel([BingoConfigTable.Get()!.Row.LineRewards[line]]);

    private IEnumerable<ItemCount> GoalReward(int place) => ForLevel(BingoConfigTable.Get()!.Row.GoalRewards[place]);

    /// <summary>
    /// Each pair is an item's ID and its count. Levels start at 0, so a count of 10 pays 10 on the
    /// easiest board and 30 at level 2.
    /// </summary>
    private IEnumerable<ItemCount> ForLevel(int[][] pairs) => pairs.Select(pair => new ItemCount(pair[0], pair[1] * (Level + 1)));
}
