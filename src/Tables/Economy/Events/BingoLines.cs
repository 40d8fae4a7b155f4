namespace Kiv.Tables.Economy.Events;

/// <summary>
/// Finds the lines of a bingo board. The cells are numbered row by row. The lines are the rows, then the
/// columns, and then the two diagonals.
/// </summary>
public static class BingoLines
{
    public const int Side = 5, CellCount = Side * Side, LineCount = 2 * Side + 2;

    public static IEnumerable<int> GetCellIdsByBingoId(int line) => Enumerable.Range(0, line is >= 0 and < LineCount ? Side : 0).Select(step => line switch
    {
        < Side => line * Side + step,
        < 2 * Side => line - Side + step * Side,
        2 * Side => step * (Side + 1),
        _ => (step + 1) * (Side - 1),
    });

    /// <summary>Returns the ticket that clears a cell of this board without a game.</summary>
    public static EBingoItemIds TicketOf(EBingoDifficulty level) => EBingoItemIds.kTicketEasy + 1000 * (int)level;
}
