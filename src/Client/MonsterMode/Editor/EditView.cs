/*
 * Draws the edited map, frames it with its own camera and applies every change to its cells. Serve
 * must link the board and Show must supply a map before the view is active, because Update and
 * Draw use both. Board callbacks, keys and raw pointer events lead to the private Change methods,
 * which store a new cell and rebuild the room. Places are measured in cells, from zero to Size,
 * and are converted through pixels to reach the canvas of the interface. Pose and Capture serve
 * the picture of the map and leave the player's zoom and pan alone.
 */
using System.Numerics;
using Kiv.Client.Match;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Text;
using Kiv.Engine.Ui;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>Shows the map as it looks in a run, and lets the player edit it.</summary>
public sealed class EditView : Renderer, IUpdate
{
    private const float MinScale = 0.75f, MaxScale = 5, ScaleStep = 0.25f;
    private const int TurnStep = 15, PictureMargin = 12;

    /// <summary>The share of the window's width that the palette takes on the left.</summary>
    private const float PaletteShare = 0.26f;

    /// <summary>
    /// Pictures and names by monster id, filled by MarkOf. They depend on the id alone, so they
    /// stay valid when the map changes.
    /// </summary>
    private readonly Dictionary<int, (Sprite? Picture, TextLayout? Words)> _marks = [];
    private readonly List<Graphic> _hits = [];
    private RoomView _room = null!;
    private int _stage;
    private MapBoard _board = null!;

    /// <summary>The cell that keys and game pads edit.</summary>
    private StMMCellCord _cursor;
    /// <summary>
    /// How far the view's middle lies from the room's middle, in cells.
    /// </summary>
    private Vector2 _pan;

    public event Action? PictureAsked;

    public MMMapFile Map { get; private set; } = null!;
    public Brush? Brush { get; set; }
    public float CellScale { get; private set; }
    public Camera Camera => field ??= new SceneObject("Camera", Object).Add<Camera>();

    /// <summary>The theme that most floor cells use.</summary>
    public DecoTheme Theme => Map.Coords.CountBy(cell => FloorInfo.Get(Map[cell].Floor).Theme).MaxBy(pair => pair.Value).Key;

    private RunArt Art => field ??= new(Host);
    private Vector2 Size => new(Map.Cols, Map.Rows);

    public void Serve(MapBoard board)
    {
        _board = board;
        _board.CanMove = way => Contains(Step(way));
        _board.Moved = way => MoveTo(Step(way));
        // Without a chosen brush this passes null, which ChangeAtCursor ignores.
        _board.Submitted = () => ChangeAtCursor(Brush?.Paint);
        _board.Clicked = place =>
        {
            // A click outside still edits the nearest cell. On a map of 20 columns, a place too
            // far right is clamped to 19.5, which lies in the last column.
            if (Brush != null)
                Change(KivUIs.Instance.UICamera.ToPixels(place), Brush.Paint);
        };
        // The ratio of the heights turns canvas units into cells: with a camera height of 27 and a
        // canvas height of 1080, a drag of 40 moves the view by one cell. It is subtracted so that
        // the map follows the pointer, and the clamp keeps the view's middle inside the room.
        _board.Dragged = way => _pan = Vector2.Clamp(_pan - way * Camera.Height / KivUIs.Instance.UICamera.Height, -Size / 2, Size / 2);
    }

    public void Show(MMMapFile map, int stage)
    {
        // The map comes first, since the cursor, the rebuilt room and the frame are all worked out
        // from it.
        Map = map;
        Brush = null;
        CellScale = 1;
        _pan = default;
        _cursor = new(map.Cols / 2, map.Rows / 2);
        ShowAs(stage);
        Frame(PaletteShare, CellScale, _pan);
    }

    /// <param name="stage">The number of the stage in which the map is played. It chooses the pictures.</param>
    public void ShowAs(int stage)
    {
        _stage = stage;
        Rebuild();
    }

    public void Update()
    {
        // Input comes before the frame so that a zoom or pan takes effect at once. The cursor is
        // placed last because its position is converted through the camera that Frame has just
        // set.
        foreach (var input in Host.Input.Events)
            Take(input);
        // Keys count only while the board has the focus, so that pressing R or Delete in another
        // control does not edit the map.
        if (_board.HasFocus)
            ProcessKeys(Host.Input);
        Frame(PaletteShare, CellScale, _pan);
        PlaceCursor();
    }

    /// <summary>Shows the whole room in the middle of the view, for one frame.</summary>
    public void Pose() => Frame(0, 1, default);

    /// <summary>A picture of the room with its wall, cut out of the frame that was just drawn after <see cref="Pose"/>.</summary>
    public Picture Capture()
    {
        var window = Host.Graphics.Capture();
        // The corners lie one cell outside the room, to include its wall, and then the margin is
        // added in pixels. Rounding and clamping keep the cutout on whole pixels inside the
        // window.
        var low = Camera.ToPixels(-Vector2.One) - new Vector2(PictureMargin);
        var high = Camera.ToPixels(Size + Vector2.One) + new Vector2(PictureMargin);
        low = Vector2.Max(Vector2.Round(low), default);
        high = Vector2.Min(Vector2.Round(high), new(window.Width, window.Height));
        var size = high - low;
        // Pixel places count upwards but the cutout is measured from the top, so y is flipped: in
        // a window of 1080, an upper edge at 1000 becomes 80. The target has the cutout's own
        // size, so nothing is scaled.
        return window.Resized((int)size.X, (int)size.Y, new(low.X, window.Height - high.Y, size.X, size.Y));
    }

    public override void Draw(Renderer2D renderer)
    {
        var painter = new Painter(renderer);
        _room.Draw(painter, 0.3f);
        foreach (var cell in Map.Coords.Where(cell => Map[cell].Monster != 0))
        {
            var (picture, words) = MarkOf(Map[cell].Monster);
            // Dividing by the picture's width makes it one cell wide, whatever its resolution.
            painter.Put(picture, cell.Center, Depth.Air, 0, 1 / (picture?.Size.X ?? 1));
            if (words != null)
                painter.Write(words, cell.Center);
            else
                painter.Put(Art.Arrow, cell.Center + MMMath.FromAngle(Map[cell].Angle) * 0.55f, Depth.Air, 1, 0.45f, Map[cell].Angle);
        }
    }

    private void PlaceCursor()
    {
        Vector2 ToCanvas(Vector2 place) => KivUIs.Instance.UICamera.ToWorld(Camera.ToPixels(place));
        _board.FocusRect.WorldPosition = new(ToCanvas(_cursor.Center), 0);
        // The difference of two converted points cancels the camera's position and leaves the size
        // of one cell.
        _board.FocusRect.SizeDelta = ToCanvas(Vector2.One) - ToCanvas(default);
    }

    private StMMCellCord Step(Vector2 way) => new(_cursor.X + (int)way.X, _cursor.Y + (int)way.Y);

    private bool Contains(StMMCellCord cell) => cell.X >= 0 && cell.Y >= 0 && cell.X < Map.Cols && cell.Y < Map.Rows;

    /// <summary>Moves the cursor to the cell. If only a part of the room is visible, the view moves too.</summary>
    private void MoveTo(StMMCellCord cell) => (_cursor, _pan) = (cell, CellScale > 1 ? cell.Center - Size / 2 : _pan);

    private void ProcessKeys(InputState input)
    {
        if (input.WasPressed(Key.Delete) || input.WasPressed(PadButton.West))
            ChangeAtCursor(Remove);
        // Turn adds 359 and then 1 around the remainder to stay within 1 to 360: 350 becomes (350
        // + 15 + 359) % 360 + 1 = 5, and 345 becomes 360 instead of 0.
        if (input.WasPressed(Key.R) || input.WasPressed(PadButton.North))
            ChangeAtCursor(static cell => Turn(cell, 1));
        if (input.WasPressed(Key.P) || input.WasPressed(PadButton.Back))
            PictureAsked?.Invoke();
        // Pressing both directions in the same frame gives 0 and leaves the zoom alone.
        var zoom = (input.WasPressed(Key.Equals) || input.WasPressed(PadButton.RightShoulder) ? 1 : 0)
            - (input.WasPressed(Key.Minus) || input.WasPressed(PadButton.LeftShoulder) ? 1 : 0);
        if (zoom == 0)
            return;
        Zoom(zoom);
        // Centres the view on the cursor if the new scale is above 1; otherwise the pan stays.
        MoveTo(_cursor);
    }

    private void ChangeAtCursor(Func<MMMapCell, MMMapCell>? change)
    {
        if (change != null)
            Change(_cursor, change);
    }

    /// <summary>Removes the monster, or if there is none, the object.</summary>
    private static MMMapCell Remove(MMMapCell cell) => cell.Monster != 0 ? new(cell.Floor, cell.Object) : new(cell.Floor);

    /// <summary>Turns the cell's monster. Stored angles run from 1 to 360.</summary>
    private static MMMapCell Turn(MMMapCell cell, int steps) =>
        cell.Monster == 0 || MonsterInfo.IsTagID(cell.Monster) ? cell : cell with { Angle = (cell.Angle + steps * TurnStep + 359) % 360 + 1 };

    private void Zoom(int steps) => CellScale = Math.Clamp(CellScale + steps * ScaleStep, MinScale, MaxScale);

    private (Sprite? Picture, TextLayout? Words) MarkOf(int id)
    {
        if (_marks.TryGetValue(id, out var mark))
            return mark;
        var brush = Brush.OfMonster(id);
        return _marks[id] = (Art[brush.Picture],
            MonsterInfo.IsTagID(id) ? new() { Text = brush.Name, Align = TextAlign.Center, Style = NameTag.Style } : null);
    }

    private void Take(InputEvent input)
    {
        switch (input)
        {
            case PointerButtonEvent { Button: PointerButton.Right, IsDown: true } down when IsFree(down.Position):
                Change(down.Position, Remove);
                break;
            case PointerButtonEvent { Button: PointerButton.Middle, IsDown: true } down when Host.Input.IsHeld(Key.LeftControl) && IsFree(down.Position):
                PictureAsked?.Invoke();
                break;
            case WheelEvent wheel when IsFree(Host.Input.PointerPosition):
                Scroll(Math.Sign(wheel.Steps.Y));
                break;
        }
    }

    private void Scroll(int steps)
    {
        // Holding R makes the wheel turn the monster under the pointer, not the one at the cursor.
        // Zooming by wheel keeps the pan, unlike zooming by key.
        if (Host.Input.IsHeld(Key.R))
            Change(Host.Input.PointerPosition, cell => Turn(cell, steps));
        else
            Zoom(steps);
    }

    /// <summary>
    /// The first hit decides: the pixel is free if that hit belongs to the board, or if there is no
    /// hit. This keeps clicks and scrolling over the palette from changing the map behind it.
    /// </summary>
    private bool IsFree(Vector2 pixel)
    {
        _hits.Clear();
        EventSystem.Current?.RaycastAll(KivUIs.Instance.UICamera.ToWorld(pixel), _hits);
        return _hits.Count == 0 || _hits[0].Object.IsBelow(_board.Object);
    }

    /// <summary>Changes the cell under the pointer, or the nearest cell if the pointer is outside the map.</summary>
    private void Change(Vector2 pixel, Func<MMMapCell, MMMapCell> change) =>
        Change(new StMMCellCord(Vector2.Clamp(Camera.ToWorld(pixel), default, Size - new Vector2(0.5f))), change);

    private void Change(StMMCellCord cell, Func<MMMapCell, MMMapCell> change)
    {
        Map[cell] = change(Map[cell]);
        Rebuild();
    }

    /// <summary>
    /// The room is built anew after each change, and its theme is counted again, since painting
    /// floors can change which theme is the most common.
    /// </summary>
    private void Rebuild() => Camera.Background = (_room = new RoomView(Art, Map, Theme, MapTheme.MT_BLUE, _stage, sign: 0)).Sea;

    private void Frame(float coveredShare, float scale, Vector2 pan)
    {
        // Takes the larger of the heights that fit the rows and the columns. For 20 x 11 cells, an
        // aspect of 16:9 and a covered share of 0.26, these are 14 and 24 / (1.778 * 0.74) = 18.2,
        // so 18.2 is used; a scale of 2 halves it.
        Camera.Height = MathF.Max(Map.Rows + 3, (Map.Cols + 4) / (Camera.Aspect * (1 - coveredShare))) / scale;
        // Moves the camera left by half the covered width, so that the room's middle appears in
        // the middle of the uncovered part.
        Camera.Transform.Position = new Vector3(Size / 2 + pan - new Vector2(Camera.Height * Camera.Aspect * coveredShare / 2, 0), -100);
    }
}
