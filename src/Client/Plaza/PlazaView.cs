using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Tables.Menus;

namespace Kiv.Client.Plaza;

/// <summary>
/// Draws the floor, the objects and the visitors of the plaza, and moves the camera with the user. The view is tilted by 60 degrees.
/// </summary>
public sealed class PlazaView : IDisposable
{
    public const float TILTED_HEIGHT = 0.5f, TILTED_DEPTH = 0.8660254f;

    private readonly SceneObject _root = new("Plaza");
    private readonly TemplateFactory _templates = new(Host.Current.Resources, typeof(PlazaView).Assembly, typeof(SpriteRenderer).Assembly);
    private readonly Dictionary<StCellCoord, PlazaViewStone> _stones = [];

    public PlazaView(PlazaMap map)
    {
        (Map, Camera) = (map, new SceneObject("Camera", _root).Add<Camera>());
        Camera.Background = Color.Parse("#5CCBF0");
        Camera.Height = 10.6875f;
        Camera.LeastWidth = 19;
        Place("plaza/scenery", new Vector2(map.Cols, map.Rows) / 2);
        foreach (var cell in map.Coords)
            Build(cell, map[cell]!);
        Follow();
    }

    public PlazaMap Map { get; }
    public Camera Camera { get; }
    public PlazaPlayer? MyPlayer { get; private set; }
    public Dictionary<string, PlazaPlayer> Players { get; } = [];

    /// <summary>The game boards by their type. Empty until the server has sent them.</summary>
    public Dictionary<int, PlazaBoard> Boards { get; } = [];

    public static Vector3 ToWorld(Vector2 position) => new(position.X, position.Y * TILTED_HEIGHT, position.Y * TILTED_DEPTH);

    public PlazaViewStone? StoneAt(StCellCoord cell) => _stones.GetValueOrDefault(cell);

    /// <summary>Adds a visitor. An earlier avatar of the same user is replaced.</summary>
    public PlazaPlayer AddPlayer(PbPlazaUser user, bool isLocal)
    {
        RemovePlayer(user.open_id);
        var player = Players[user.open_id] = new PlazaPlayer(Map, user, new SceneObject(user.open_id, _root));
        MyPlayer = isLocal ? player : MyPlayer;
        return player;
    }

    public void RemovePlayer(string loginID)
    {
        if (!Players.Remove(loginID, out var player))
            return;
        player.Dispose();
        MyPlayer = player == MyPlayer ? null : MyPlayer;
    }

    /// <summary>
    /// Updates the stones on a game board. If the server has sent fewer cells than the board has, the remaining cells keep their stones.
    /// </summary>
    public void UpdateBoard(PbPlazaBoard board)
    {
        foreach (var (cell, stone) in _stones)
            if (Map[cell]!.BoardID == board.type && Map.IndexOf(cell) / PlazaMap.CellsPerWord < board.data.Count)
                stone.OnData(PlazaMap.ValueAt(board.data, Map.IndexOf(cell)));
        if (!PlazaMap.Boards.Contains(board.type))
            return;
        var game = Boards[board.type] = new PlazaBoard(Map, board.type, board.data);
        var turn = game.Turn;
        foreach (var (cell, stone) in _stones)
            if (Map[cell]!.BoardID == board.type)
                stone.Mark(canTake: game.CanPlace(cell, turn) ? turn : PlazaMap.Empty, isLast: cell == game.Last);
    }

    public void Update(float delta)
    {
        foreach (var player in Players.Values)
            player.Update(delta);
        Follow();
    }

    public void Dispose() => _root.Destroy();

    /// <summary>Keeps the camera inside the map. If the map is smaller than the view, the map is centred.</summary>
    private static float Limit(float value, float size, float before, float after) =>
        size - after > before ? Math.Clamp(value, before, size - after) : size / 2;

    private void Follow()
    {
        var target = ToWorld(MyPlayer?.VisualGlobalPosition ?? new Vector2(Map.Cols, Map.Rows) / 2);
        Camera.Transform.Position = new(Limit(target.X, Map.Cols, 7.5f, 7.5f), Limit(target.Y, Map.Rows * TILTED_HEIGHT, 2.5f, 3.5f) + 1, 0);
    }

    private void Build(StCellCoord cell, PlazaMap.TileInfo tile)
    {
        foreach (var floor in tile.Floors)
            Place($"plaza/tile/{floor}", cell.Center);
        if (tile.Object is not { } name)
            return;
        var facing = name is [.., '@', var letter] ? "drl".IndexOf(char.ToLowerInvariant(letter)) : -1;
        var thing = Place($"plaza/object/{(facing < 0 ? name : name[..^2])}", cell.Center);
        thing?.Get<PlazaViewFixture>()?.ApplyFacing(Math.Max(0, facing));
        if (thing?.Get<PlazaViewStone>() is { } stone)
            _stones[cell] = stone;
    }

    /// <summary>Places an object on the plaza. Returns null if its template doesn't exist.</summary>
    private SceneObject? Place(string template, Vector2 position)
    {
        var made = _templates.Create(template, _root);
        made?.Transform.Position = ToWorld(position);
        return made;
    }
}

public sealed class PlazaViewFixture : Component
{
    [Authored] public SceneObject DownFacing = null!, RightFacing = null!, LeftFacing = null!;

    /// <param name="facing">0 for down, 1 for right and 2 for left.</param>
    public void ApplyFacing(int facing)
    {
        DownFacing.ActiveSelf = facing == 0;
        RightFacing.ActiveSelf = facing == 1;
        LeftFacing.ActiveSelf = facing == 2;
    }
}

/// <summary>One cell of the boards for go and checkers.</summary>
public sealed class PlazaViewStone : Component
{
    [Authored] public SceneObject BlackStone = null!, WhiteStone = null!;

    /// <summary>
    /// Marks that show whether a stone of this colour can be placed here next, and which stone was the last. Only boards with rules have them.
    /// </summary>
    [Authored] public SceneObject? BlackHint, WhiteHint, LastMark;

    public int Value { get; private set; }

    public void OnData(int value)
    {
        if (value <= PlazaMap.White)
        {
            Value = value;
            BlackStone.ActiveSelf = value == PlazaMap.Black;
            WhiteStone.ActiveSelf = value == PlazaMap.White;
        }
    }

    public void Mark(int canTake, bool isLast)
    {
        BlackHint?.ActiveSelf = canTake == PlazaMap.Black;
        WhiteHint?.ActiveSelf = canTake == PlazaMap.White;
        LastMark?.ActiveSelf = isLast && Value != PlazaMap.Empty;
    }
}
