using Kiv.Tables.Menus;

namespace Kiv.Server;

/// <summary>Chooses the moves of computer players at the boards of a plaza. They play well enough that it is fun to beat them.</summary>
internal static class PlazaTactics
{
    private const int CornerWorth = 10, CaptureWorth = 10, ThreatWorth = 4, MostFreedoms = 3;

    /// <summary>Returns a cell for the colour whose turn it is, or null if there is no sensible move.</summary>
    public static StCellCoord? ChooseCell(PlazaBoard board, Random random)
    {
        var moves = board.Cells.Where(cell => board[cell] == PlazaMap.Empty && board.CanPlace(cell, board.Turn))
            .GroupBy(cell => board.Kind == PlazaMap.GoID ? WorthInGo(board, cell) : WorthInReversi(board, cell)).MaxBy(static cells => cells.Key);
        return moves is { Key: not null } ? moves.ElementAt(random.Next(moves.Count())) : null;
    }

    private static int? WorthInReversi(PlazaBoard board, StCellCoord cell) =>
        board.CountFlips(cell, board.Turn) + (CellsBeside(board, cell).Count() == 2 ? CornerWorth : 0);

    /// <summary>
    /// Rates a cell. Good cells are near the last stone, capture stones or threaten them. Cells where the
    /// stone would be captured at once are never chosen.
    /// </summary>
    private static int? WorthInGo(PlazaBoard board, StCellCoord cell)
    {
        var after = board.Copy();
        after.Place(cell, board.Turn);
        var captured = after.CapturedBy(cell).Count();
        var freedoms = after.CountFreedoms(cell);
        if (freedoms < 2 && captured == 0)
            return null;
        var threatened = CellsBeside(after, cell)
            .Count(other => after[other] != PlazaMap.Empty && after[other] != after[cell] && after.CountFreedoms(other) == 1);
        var distance = board.Last is { } last ? StCellCoord.CalcBetweenCellCount(last, cell) : 0;
        return CaptureWorth * captured + ThreatWorth * threatened + Math.Min(freedoms, MostFreedoms) - distance;
    }

    private static IEnumerable<StCellCoord> CellsBeside(PlazaBoard board, StCellCoord cell) =>
        board.Cells.Where(other => StCellCoord.CalcBetweenCellCount(other, cell) == 1);
}
