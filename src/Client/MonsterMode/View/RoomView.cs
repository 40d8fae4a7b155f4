/*
 * Builds the still picture of a room once, in the constructor, as a list of pieces with place,
 * depth, turn and tint, and puts that list on the screen again in each Draw. Whatever moves is
 * computed in Draw from the time: the ripples, the arrows on currents, the gate and the arrow
 * behind it. Update keeps the time since the exit opened, which drives the gate. Places are in
 * cells, so the centre of cell (x, y) is (x + 0.5, y + 0.5). Variety comes from a hash of the
 * cell, so a room looks the same whenever it is built.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Engine.Text;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>
/// Draws a room in the sea: the floor, the pools, the objects, the wall, and the exit with its gate and sign. The room can have any size.
/// </summary>
public sealed class RoomView
{
    private const string Folder = "MonsterMode/Rooms/";
    private const float GateSeconds = 0.35f;

    /// <summary>How many cells of sea are drawn on each side of the room. On a wide screen, a hero at the side wall sees as many.</summary>
    private const float SeaWidth = 16;

    /// <summary>
    /// Indexed by the number of the DecoTheme, as are the letters in FolderOf. A new theme needs an
    /// entry in both, or the index is out of range.
    /// </summary>
    private static readonly Color[] Seas = [Color.Parse("#6FD6EE"), Color.Parse("#3F9FDC"), Color.Parse("#7F9CF0")];

    /// <summary>The colours of the light in the morning, at noon and in the evening.</summary>
    private static readonly Color[] Lights = [Color.Parse("#FFF8F0"), Color.White, Color.Parse("#F2E2F8")];

    /// <summary>The boards of matches whose floors, blocks and plants the rooms of the first chapter have, in turn.</summary>
    private static readonly string[] Boards = ["beach", "forest", "sea"];

    /// <summary>
    /// Filled only while the constructor runs. The tint is stored in each piece, so a later change
    /// of light would not reach them.
    /// </summary>
    private readonly List<Piece> _pieces = [];
    private readonly List<(Vector2 At, Vector2 Way)> _currents = [];
    private readonly RunArt _art;
    private readonly MMMapFile _map;
    private readonly string _theme;
    /// <summary>
    /// The folder of the match board, or null if the theme isn't DT_FOREST. Null makes floors,
    /// walls and scenery use the theme's own pictures.
    /// </summary>
    private readonly string? _board;
    private readonly Color _light;
    private readonly TextLayout? _number;
    /// <summary>
    /// Seconds since the exit opened, or 0 while it is shut.
    /// </summary>
    private float _openFor;

    /// <param name="stage">The number of the stage, which chooses the board.</param>
    /// <param name="sign">The number on the sign, as in <see cref="MMMapLoader.StageNo"/>.</param>
    public RoomView(RunArt art, MMMapFile map, DecoTheme theme, MapTheme light, int stage, int sign)
    {
        _art = art;
        _map = map;
        _theme = FolderOf(theme);
        // Stages count from 1: stages 1 and 4 get "beach", stage 2 gets "forest". For this theme,
        // stage 0 would give the index -1 and throw.
        _board = theme == DecoTheme.DT_FOREST ? $"Ingame/map/{Boards[(stage - 1) % Boards.Length]}/" : null;
        // The light and then the sea must be set before any piece is added, because Add tints with
        // the light and the foam is mixed from both.
        _light = Lights[(int)light];
        Sea = Seas[(int)theme] * _light;
        foreach (var cell in map.Coords)
            AddCell(cell);
        AddWalls();
        AddWayOut(sign);
        if (sign > 0)
            _number = new() { Text = $"{sign}", Align = TextAlign.Center, Style = NameTag.Style with { Size = 0.52f, Outline = 0.06f } };
    }

    public Color Sea { get; }

    /// <summary>
    /// The whole-number division picks the row of the exit: 7 rows give row 3 and the height 3.5, 8
    /// rows give row 4 and 4.5. AddWalls leaves its gap in the same row, so change both together.
    /// </summary>
    private Vector2 Gate => new(_map.Cols + 0.22f, _map.Rows / 2 + 0.5f);
    private Vector2 SignPlace => Gate + new Vector2(1.45f, 1.6f);

    /// <summary>The folder with the theme's pictures.</summary>
    public static string FolderOf(DecoTheme theme) => $"{Folder}{"fvc"[(int)theme]}/";

    public void Update(float delta, bool isOpen) => _openFor = isOpen ? _openFor + delta : 0;

    public void Draw(in Painter painter, float time)
    {
        foreach (var piece in _pieces)
            painter.Put(piece.Sprite, piece.At, piece.Scale, piece.Z, 0, piece.Turn, piece.Look);
        DrawSea(painter, time);
        foreach (var (at, way) in _currents)
            for (var i = 0; i < 2; i++)
            {
                // Two arrows run through each current half a cycle apart. The sine hides an arrow
                // at both ends of its way, so its jump back to the start isn't seen: at part 0 the
                // alpha is 0, at 0.5 it is 1.
                var part = (time * 0.9f + i * 0.5f) % 1;
                painter.Put(_art[Folder + "current"], at + way * (part - 0.5f) * 0.75f, Depth.Light, 1, 0.9f, -VectorUtil.AngleFromUp(way),
                    MathF.Sin(part * MathF.PI));
            }
        // Falls from 1 to 0 while the gate opens, and both flattens and fades it: after 0.175 s it
        // is 0.5. The minimum makes it exactly 0 at the end, which the comparison below relies on.
        var shut = 1 - MathF.Min(1, _openFor / GateSeconds);
        painter.Put(_art[Folder + "gate"], Gate, new Vector2(1, shut), Depth.Object(_map.Rows / 2), 0, 0, new Look(_light.WithAlpha(shut)));
        if (shut == 0)
            painter.Put(_art.Arrow, Gate + new Vector2(0.15f + 0.14f * MathF.Sin(time * 7), 0.1f), Depth.Marks, 2);
        if (_number != null)
            painter.Write(_number, SignPlace);
    }

    /// <summary>
    /// A fixed pseudo-random number from 0 to 0.999 for a pair of numbers. The cast to uint keeps
    /// the result from being negative, which matters for the wall cells at -1.
    /// </summary>
    private static float Scatter(int a, int b) => (uint)(a * 73856093 ^ b * 19349663) % 1000 / 1000f;

    /// <summary>The end of the name of one of a picture's <paramref name="count"/> versions.</summary>
    private static string Variant(int x, int y, int count) => (int)(Scatter(x + 3, y + 7) * count) is > 0 and var number ? $"_{number + 1}" : "";

    /// <summary>
    /// Cells outside the room don't count as pools, so a pool at the edge gets a bank there and the
    /// map isn't read out of range.
    /// </summary>
    private bool IsPool(int x, int y) => x >= 0 && y >= 0 && x < _map.Cols && y < _map.Rows && FloorInfo.Get(_map[new(x, y)].Floor).IsPool;

    /// <summary>
    /// A given tint replaces the light and isn't multiplied by it, so callers mix the light in
    /// themselves. The flatness changes only the height.
    /// </summary>
    private void Add(string path, Vector2 at, float z, float turn = 0, float scale = 1, Color? tint = null, float flatness = 1) =>
        _pieces.Add(new(_art[path], at, z, turn, new Vector2(scale, scale * flatness), new Look(tint ?? _light)));

    private void AddCell(StMMCellCord cell)
    {
        var floor = FloorInfo.Get(_map[cell].Floor);
        var thing = ObjectInfo.Get(_map[cell].Object);
        var at = cell.Center;
        var variant = Scatter(cell.X + 3, cell.Y + 7) switch { < 0.16f => 1, < 0.26f => 2, _ => 0 };
        // Draw the floor a little larger than the cell, so that no sea is visible between the cells.
        var theme = floor.ID == 0 ? _theme : FolderOf(floor.Theme);
        // Floor 0 takes the theme of the room. Board tiles replace only floors of the room's own
        // theme; a floor of another theme keeps its own pictures.
        var path = floor.IsPool ? $"{theme}pool"
            : _board != null && theme == _theme ? $"{_board}tile/floor_{(floor.Type == 2 ? 'a' : 'b')}{Variant(cell.X, cell.Y, 8)}"
            : $"{theme}{(floor.Type == 2 ? "bright" : "dark")}_{variant}";
        Add(path, at, Depth.Floor(cell.Y), scale: 1.01f);
        // Goes round the four sides, from the top through the left. A side without a pool gets a
        // bank. If this side and the next are both pools but the cell diagonally between them
        // isn't, the corner gets a small piece: for the top side, that is the cell at the upper
        // left.
        foreach (var (x, y, turn) in (ReadOnlySpan<(int, int, int)>)[(0, 1, 0), (-1, 0, 90), (0, -1, 180), (1, 0, 270)])
            if (floor.IsPool && !IsPool(cell.X + x, cell.Y + y))
                Add(Folder + "bank", at, Depth.Light + 0.05f, turn);
            else if (floor.IsPool && IsPool(cell.X - y, cell.Y + x) && !IsPool(cell.X + x - y, cell.Y + y + x))
                Add(Folder + "bank_corner", at, Depth.Light + 0.05f, turn);
        if (cell.Y == _map.Rows - 1)
            Add(Folder + "edge_shadow", at, Depth.Light);
        if (cell.X == 0)
            Add(Folder + "edge_shadow", at, Depth.Light, 90);
        // An object that pushes is drawn as a translucent pool with moving arrows instead of its
        // own picture. Testing for zero first also ensures that the speed has a direction.
        if (thing.AddSpeed != Vector2.Zero)
        {
            Add(_theme + "pool", at, Depth.Light + 0.05f, tint: _light.WithAlpha(0.55f));
            _currents.Add((at, thing.AddSpeed.Unit()));
        }
        else if (_board != null && thing.Desc == "Rock")
            Add($"{_board}object/rock{Variant(cell.X, cell.Y, 3)}", at, Depth.Object(cell.Y));
        else if (thing.ID != 0)
            Add(_theme + thing.Desc.ToLowerInvariant(), at, Depth.Object(cell.Y));
    }

    private void AddWalls()
    {
        for (var x = -1; x <= _map.Cols; x++)
            for (var y = -1; y <= _map.Rows; y++)
            {
                // Only the ring of cells just outside the room gets a wall.
                if (x >= 0 && y >= 0 && x < _map.Cols && y < _map.Rows)
                    continue;
                var at = new Vector2(x + 0.5f, y + 0.5f);
                Add(Folder + "foam", at, Depth.Scenery, scale: 1 + Scatter(x, y) * 0.25f, tint: Color.Lerp(Sea, _light, 0.65f));
                // The gap in the right wall is the way out. It still has foam.
                if (x < _map.Cols || y != _map.Rows / 2)
                    Add(_board != null ? $"{_board}object/{(Scatter(y, x) < 0.5f ? "bush" : "rock")}{Variant(x, y, 3)}" : _theme + "wall", at, Depth.Object(y));
            }
        // Each entry holds a distance from the side walls and two heights as shares of the rows.
        // In a room with 10 rows, the first one stands at y = 2 on the left and y = 1.2 on the
        // right, both 2.2 cells away.
        foreach (var (away, left, right) in (ReadOnlySpan<(float, float, float)>)
            [(2.2f, 0.2f, 0.12f), (2.5f, 0.75f, 0.9f), (6.3f, 0.45f, 0.35f), (9.6f, 0.08f, 0.7f), (10.5f, 0.85f, 0.1f)])
            foreach (var at in (ReadOnlySpan<Vector2>)[new(-away, left * _map.Rows), new(_map.Cols + away, right * _map.Rows)])
            {
                if (_board != null)
                    Add(Folder + "foam", at - new Vector2(0, 0.45f), Depth.Scenery, scale: 0.9f, tint: Color.Lerp(Sea, _light, 0.65f), flatness: 0.45f);
                Add(_board != null ? _board + "deco/tall" : _theme + "tall", at, Depth.Scenery - 1);
            }
    }

    private void AddWayOut(int sign)
    {
        Add(Folder + "foam", Gate + new Vector2(1.4f, 0), Depth.Scenery, scale: 1.3f, tint: Color.Lerp(Sea, _light, 0.65f));
        Add(Folder + "jetty", Gate + new Vector2(0.28f, 0), Depth.Light);
        Add(Folder + "stairs", Gate + new Vector2(1.28f, 0), Depth.Light + 0.05f);
        // A sign of 0 draws nothing here. A positive one gets the empty board, on which Draw
        // writes the number, and a negative one gets a picture of a boss.
        if (sign != 0)
            Add(Folder + "sign", SignPlace, Depth.Light - 0.05f);
        if (sign < 0)
            Add(Folder + (sign == MMMapLoader.LastBossSign ? "last_boss" : "boss"), SignPlace, Depth.Light - 0.1f);
    }

    private void DrawSea(in Painter painter, float time)
    {
        for (var i = 0; i < 115; i++)
        {
            // Depends only on the index, so a ripple keeps its place from frame to frame. With 10
            // columns, a hash of 0.5 gives x = 0.5 * 42 - 16 = 5. The number of ripples is fixed,
            // so they lie further apart in a larger room.
            var at = new Vector2(Scatter(i, 1) * (_map.Cols + 2 * SeaWidth) - SeaWidth, Scatter(5, i) * (_map.Rows + 8) - 4);
            var swell = MathF.Sin(time * 1.3f + i);
            painter.Put(_art[Folder + "ripple"], at + new Vector2(0.12f * swell, 0), Depth.Scenery + 1, alpha: 0.4f + 0.2f * swell);
        }
    }

    private readonly record struct Piece(Sprite? Sprite, Vector2 At, float Z, float Turn, Vector2 Scale, Look Look);
}
