using Kiv.Tables.Menus;

namespace Kiv.Server;

/// <summary>The stones on the boards of one plaza. Every player there may make the next move.</summary>
[Stored("plaza-boards")]
public sealed class PlazaBoards
{
    private const int SecondsKept = 600;

    public Dictionary<int, int[]> Words { get; set; } = [];

    /// <summary>When each board was last played on.</summary>
    public Dictionary<int, long> PlayedAt { get; set; } = [];

    public static PbPlazaBoard Describe(PlazaBoard board)
    {
        var described = new PbPlazaBoard { type = board.Kind };
        described.data.AddRange(board.Words);
        return described;
    }

    public PlazaBoard Load(PlazaMap map, int kind) => new(map, kind, Words.GetValueOrDefault(kind));

    public void Save(PlazaBoard board, long now) => (Words[board.Kind], PlayedAt[board.Kind]) = ([.. board.Words], now);

    /// <summary>Places a stone, and takes away those that it captures.</summary>
    public static void Place(PlazaBoard board, StCellCoord cell, int colour)
    {
        board.Place(cell, colour);
        board.CapturedBy(cell).ToList().ForEach(board.Clear);
    }

    /// <summary>Takes away the games that their players have left.</summary>
    public void EndOldGames(long now)
    {
        foreach (var kind in Words.Keys.Where(kind => now - PlayedAt.GetValueOrDefault(kind) > SecondsKept).ToList())
            Words.Remove(kind);
    }
}
