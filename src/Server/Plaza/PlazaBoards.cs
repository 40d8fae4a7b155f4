using Kiv.Tables.Menus;

namespace Kiv.Server;

/// <summary>The stones on the boards of one plaza. Every player there may make the next move.</summary>
[Stored("plaza-boards")]
public sealed class PlazaBoards
{
    public Dictionary<int, int[]> Words { get; set; } = [];

    public static PbPlazaBoard Describe(PlazaBoard board)
    {
        var described = new PbPlazaBoard { type = board.Kind };
        described.data.AddRange(board.Words);
        return described;
    }

    public PlazaBoard Load(PlazaMap map, int kind) => new(map, kind, Words.GetValueOrDefault(kind));

    public void Save(PlazaBoard board) => Words[board.Kind] = [.. board.Words];
}
