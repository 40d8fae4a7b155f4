using Kiv.Common;
using static Kiv.Tables.Menus.PlazaMap;

namespace Kiv.Tables.Menus;

/// <summary>
/// The stones on a board in the plaza, and whose turn it is. On the go board, players can do anything. On the other board, a
/// new stone must have stones of the other colour in a line between itself and an older one. It turns them over. The game ends
/// when neither colour can do this.
/// </summary>
public sealed class PlazaBoard
{
    private const int LastShift = 2;

    private static readonly StCellCoord[] Ways = [(-1, -1), (0, -1), (1, -1), (-1, 0), (1, 0), (-1, 1), (0, 1), (1, 1)];
    private static readonly StCellCoord[] Sides = [(0, -1), (-1, 0), (1, 0), (0, 1)];

    private readonly PlazaMap _map;
    private readonly int[] _words;

    /// <param name="words">Two bits for each cell of the map, and then a number that says who has played last and where. Anything that is
    /// missing counts as empty.</param>
    public PlazaBoard(PlazaMap map, int kind, IEnumerable<int>? words)
    {
        (_map, Kind, _words) = (map, kind, [.. words ?? []]);
        Array.Resize(ref _words, (map.Tiles.Length + CellsPerWord - 1) / CellsPerWord + 1);
        if (kind == CheckerID && Cells.All(cell => this[cell] == Empty))
            SetUp();
        Turn = FindTurn();
    }

    public int Kind { get; }
    public IEnumerable<StCellCoord> Cells => _map.Coords.Where(cell => _map[cell]!.BoardID == Kind);
    public IReadOnlyList<int> Words => _words;

    /// <summary>The cell of the last stone.</summary>
    public StCellCoord? Last => _words[^1] >> LastShift is > 0 and var index ? new StCellCoord((index - 1) % _map.Cols, (index - 1) / _map.Cols) : null;

    /// <summary>
    /// The colour that plays next. Black begins. A colour that can't play misses its turn. This is
    /// <see cref="PlazaMap.Empty"/> when the game is over.
    /// </summary>
    public int Turn { get; private set; }

    public int this[StCellCoord cell]
    {
        get => ValueAt(_words, _map.IndexOf(cell));
        private set => _words[_map.IndexOf(cell) / CellsPerWord] ^= (this[cell] ^ value) << (2 * (_map.IndexOf(cell) % CellsPerWord));
    }

    public static int Other(int colour) => Black + White - colour;

    public PlazaBoard Copy() => new(_map, Kind, _words);

    public int Count(int colour) => Cells.Count(cell => this[cell] == colour);

    /// <summary>Returns how many stones a new stone of this colour would turn over.</summary>
    public int CountFlips(StCellCoord cell, int colour) => ClosedIn(cell, colour).Count();

    /// <summary>
    /// Returns how many empty cells there are next to a group of connected stones. On the go board, a group without any is captured.
    /// </summary>
    public int CountFreedoms(StCellCoord stone) => Joined(stone).SelectMany(Beside).Distinct().Count(cell => this[cell] == Empty);

    /// <summary>Returns the stones that this stone has captured on the go board.</summary>
    public IEnumerable<StCellCoord> CapturedBy(StCellCoord stone) => Kind != GoID ? [] : Beside(stone)
        .Where(cell => this[cell] != Empty && this[cell] == Other(this[stone]) && CountFreedoms(cell) == 0).SelectMany(Joined).Distinct();

    public bool CanPlace(StCellCoord cell, int colour) => Kind == GoID || colour == Turn && Flips(cell, colour);

    public void Place(StCellCoord cell, int colour)
    {
        foreach (var enclosed in Kind == GoID ? [] : ClosedIn(cell, colour).ToList())
            this[enclosed] = colour;
        this[cell] = colour;
        _words[^1] = colour | (_map.IndexOf(cell) + 1) << LastShift;
        Turn = FindTurn();
    }

    /// <summary>Leaves the next stone to the other colour.</summary>
    public void Pass()
    {
        _words[^1] = Turn | _words[^1] >> LastShift << LastShift;
        Turn = FindTurn();
    }

    public void Flip(StCellCoord cell)
    {
        this[cell] = this[cell] == Empty ? Empty : Other(this[cell]);
        Turn = FindTurn();
    }

    /// <summary>Takes a stone away. When the game is over, takes all stones away and prepares the next game.</summary>
    public void Clear(StCellCoord cell)
    {
        if (Turn == Empty)
            SetUp();
        else
            this[cell] = Empty;
        Turn = FindTurn();
    }

    private void SetUp()
    {
        Array.Clear(_words);
        var cells = Cells.ToList();
        if (cells.Count == 0)
            return;
        var middle = new StCellCoord((cells.Min(static cell => cell.X) + cells.Max(static cell => cell.X)) / 2,
            (cells.Min(static cell => cell.Y) + cells.Max(static cell => cell.Y)) / 2);
        this[middle] = this[middle + (1, 1)] = Black;
        this[middle + (1, 0)] = this[middle + (0, 1)] = White;
    }

    private IEnumerable<StCellCoord> Beside(StCellCoord cell) => Sides.Select(side => cell + side).Where(other => _map[other]?.BoardID == Kind);

    private List<StCellCoord> Joined(StCellCoord stone)
    {
        List<StCellCoord> joined = [stone];
        for (var i = 0; i < joined.Count; i++)
            joined.AddRange(Beside(joined[i]).Where(cell => this[cell] == this[stone]).Except(joined).ToList());
        return joined;
    }

    private int FindTurn()
    {
        var due = (_words[^1] & 3) == Black ? White : Black;
        return CanPlay(due) ? due : CanPlay(Other(due)) ? Other(due) : Empty;
    }

    private bool CanPlay(int colour) => Kind == GoID || Cells.Any(cell => Flips(cell, colour));

    private bool Flips(StCellCoord cell, int colour) => this[cell] == Empty && ClosedIn(cell, colour).Any();

    private IEnumerable<StCellCoord> ClosedIn(StCellCoord cell, int colour) => Ways.SelectMany(way =>
    {
        List<StCellCoord> line = [];
        for (var next = cell + way; _map[next]?.BoardID == Kind; next += way)
        {
            if (this[next] == colour)
                return line;
            if (this[next] == Empty)
                break;
            line.Add(next);
        }
        return [];
    });
}
