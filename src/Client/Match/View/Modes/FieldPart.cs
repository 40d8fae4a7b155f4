using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Events;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the shrinking safe zone of survival matches: the flooded area, its moving edge, and the cells that it will flood next.
/// </summary>
public sealed class FieldPart : MatchPart
{
    private const float ComingWidth = 0.08f;

    /// <summary>In cells: the distance between two places with foam, and how far from the dry area foam can be.</summary>
    private const int FoamStep = 3;
    private const int FoamReach = 5;

    /// <summary>The glints on the water along the dry area: how far out they are, in cells, and how often each twinkles in a second.</summary>
    private const float GlintReach = 0.45f;
    private const float GlintPace = 1.2f;

    /// <summary>The cells of the first step are marked for so many seconds before it, those of a later step from the end of the step before.</summary>
    private const float FirstNotice = 12;

    private static readonly Color Coming = Color.Parse("#FFF3B0");

    /// <summary>For the cells that the tide floods next. The tide's own colour looks grey on grass, and red is for the water of bubbles.</summary>
    private static readonly Color Doomed = Color.Parse("#A63CFF");

    private readonly Sprite? _tide = MatchArt.Load("Ingame/mode/tide");
    private readonly Sprite? _line = MatchArt.Load("Ingame/mode/tide_line");
    private readonly Sprite? _corner = MatchArt.Load("Ingame/mode/tide_corner");
    private readonly SoundLoop _warning = new("survive_magnet_warning");
    private readonly Random _random = new(1);
    private readonly Sprite? _glint = MatchArt.Load("Ingame/effect/sparkle");
    private readonly List<StCellCoord> _foam = [];
    private readonly List<(Vector2 Place, float Since)> _glints = [];
    private bool _isShrinking;
    private Rect? _open;
    private Rect? _next;
    private float _nextStart;

    public FieldPart(MatchView view) : base(view)
    {
        Listen<RecvMagneticFieldShrinkEventData>(shrink =>
            (_next, _nextStart) = (Cells(shrink.SafeBottomLeft, shrink.SafeTopRight), shrink.StartTimestamp.MsToSec() + shrink.Duration));
        Listen<MagneticFieldShrinkEventData>(OnShrink);
        Listen<ResetMagneticFieldShrinkEventData>(_ =>
        {
            (_open, _isShrinking) = (null, false);
            Foam();
        });
        Listen<MagneticFieldStatusEventData>(OnStatus);
    }

    /// <summary>The area that is still safe, or the whole board.</summary>
    public Rect Open => _open ?? new Rect(0, 0, Core.Width, Core.Height);

    /// <summary>The area that will be safe after the current or the next step. Null if no step has been announced.</summary>
    public Rect? Safe => _next == Open ? null : _next;

    /// <summary>The same area, but null while the first step isn't near.</summary>
    public Rect? Next => _open == null && Core.CurrentTime < _nextStart - FirstNotice ? null : Safe;

    public bool IsClosing => _open != null;
    public bool IsWarning => _warning.IsOn;
    public bool IsGlittering => _open != null && _glints.Count > 0;

    /// <summary>The colour that is laid over things on flooded cells.</summary>
    public Color ShadeOf(StCellCoord cell) => _open?.Contains(cell.Center) == false ? Shade : default;

    /// <summary>Whether the cell is flooded or will be next.</summary>
    public bool Colours(StCellCoord cell) => !(Next ?? Open).Contains(cell.Center);

    private static Color Shade => GraphicConstant.Instance.MagneticFieldColor.WithAlpha(0.45f);

    public override void Update(float delta) => _warning.Keep(_isShrinking && View.IsRunning);

    public override void Dispose()
    {
        _warning.Keep(false);
        base.Dispose();
    }

    public override void Draw(in Painter painter)
    {
        if (_open != null)
            DrawTide(painter);
        if (Next is not { } next)
            return;
        var (open, pulse) = (Open, MathF.Sin(View.Time * 5));
        for (var y = open.Bottom + 0.5f; y < open.Top; y++)
            for (var x = open.Left + 0.5f; x < open.Right; x++)
                if (new Vector2(x, y) is var cell && !next.Contains(cell))
                {
                    painter.Fill(Rect.Around(cell, Vector2.One), Doomed.WithAlpha(0.4f + 0.06f * pulse), Depth.Field);
                    painter.Put(_tide, cell, Depth.Field, order: 1, alpha: 0.3f);
                }
        painter.Frame(next, ComingWidth, Coming.WithAlpha(0.7f + 0.3f * pulse), Depth.Field, 1);
    }

    private void DrawTide(in Painter painter)
    {
        for (var y = 0; y < Core.Height; y++)
            for (var x = 0; x < Core.Width; x++)
                if (!Open.Contains(new Vector2(x, y)))
                    painter.Put(_tide, new Vector2(x + 0.5f, y + 0.5f), Depth.Field);
        painter.FillAround(new Rect(0, 0, Core.Width, Core.Height), View.Camera.Camera.Area.Grow(1), Shade, Depth.Field);
        DrawShore(painter, Open);
        foreach (var (place, since) in _glints)
            if ((View.Time - since) * GlintPace is > 0 and var age)
                painter.Put(_glint, place, Depth.Field, order: 4, scale: 2 * MathF.Sin(MathF.PI * (age % 1)));
    }

    /// <summary>
    /// Draws foam around the dry area. The pictures fit its upper edge and its upper left corner; they are rotated for all others.
    /// </summary>
    private void DrawShore(in Painter painter, Rect open)
    {
        for (var x = open.Left + 0.5f; x < open.Right; x++)
        {
            painter.Put(_line, new Vector2(x, open.Top), Depth.Field, order: 2);
            painter.Put(_line, new Vector2(x, open.Bottom), Depth.Field, order: 2, turn: 180);
        }
        for (var y = open.Bottom + 0.5f; y < open.Top; y++)
        {
            painter.Put(_line, new Vector2(open.Left, y), Depth.Field, order: 2, turn: 90);
            painter.Put(_line, new Vector2(open.Right, y), Depth.Field, order: 2, turn: -90);
        }
        painter.Put(_corner, new Vector2(open.Left, open.Top), Depth.Field, order: 3);
        painter.Put(_corner, new Vector2(open.Right, open.Top), Depth.Field, order: 3, turn: -90);
        painter.Put(_corner, new Vector2(open.Right, open.Bottom), Depth.Field, order: 3, turn: 180);
        painter.Put(_corner, new Vector2(open.Left, open.Bottom), Depth.Field, order: 3, turn: 90);
    }

    private static Rect Cells(StCellCoord bottomLeft, StCellCoord topRight) =>
        new(bottomLeft.X, bottomLeft.Y, topRight.X - bottomLeft.X + 1, topRight.Y - bottomLeft.Y + 1);

    private void OnShrink(MagneticFieldShrinkEventData shrink)
    {
        _open = Cells(shrink.BottomLeft, shrink.TopRight);
        _isShrinking = shrink.MagnetFieldShrinkStatus switch
        {
            MagneticFieldShrinkEventData.EMagnetFieldShrinkStatus.kStart => true,
            MagneticFieldShrinkEventData.EMagnetFieldShrinkStatus.kEnd => false,
            _ => _isShrinking,
        };
        Foam();
        Glitter(_open.Value);
    }

    private void Glitter(Rect open)
    {
        _glints.Clear();
        // A damaged replay can name an area far outside the board.
        var board = new Vector2(Core.Width, Core.Height);
        var (min, max) = (Vector2.Clamp(open.Min, Vector2.Zero, board), Vector2.Clamp(open.Max, Vector2.Zero, board));
        foreach (var y in new[] { min.Y - GlintReach, max.Y + GlintReach })
            Glitter(min with { Y = y }, Vector2.UnitX, max.X - min.X);
        foreach (var x in new[] { min.X - GlintReach, max.X + GlintReach })
            Glitter(min with { X = x }, Vector2.UnitY, max.Y - min.Y);
    }

    /// <summary>Puts glints along an edge, one to three cells apart. Each begins at another time.</summary>
    private void Glitter(Vector2 corner, Vector2 way, float length)
    {
        for (var i = 1; i < length - 1; i += _random.Next(100) switch { <= 50 => 2, <= 80 => 3, _ => 1 })
            _glints.Add((corner + i * way, View.Time + 3 - 6 * _random.NextSingle()));
    }

    /// <summary>Plays foam effects on flooded cells near the dry area. Two neighbouring cells never both have one.</summary>
    private void Foam()
    {
        View.Effects.StopAll(this);
        _foam.Clear();
        if (_open is not { } open)
            return;
        // A damaged replay can name an area far outside the board.
        var (left, right) = (Math.Clamp((int)open.Left, 0, Core.Width), Math.Clamp((int)open.Right - 1, 0, Core.Width));
        var (bottom, top) = (Math.Clamp((int)open.Bottom, 0, Core.Height), Math.Clamp((int)open.Top - 1, 0, Core.Height));
        var (west, south) = (Math.Max(0, left - FoamReach), Math.Max(0, bottom - FoamReach));
        var (east, north) = (Math.Min(Core.Width, right + FoamReach), Math.Min(Core.Height, top + FoamReach));
        Foam(west, south, left, north);
        Foam(right, south, east, north);
        Foam(west, top, east, north);
        Foam(west, south, east, bottom);
    }

    /// <summary>Plays foam along the middle of a strip, a little to one side or the other.</summary>
    private void Foam(int left, int bottom, int right, int top)
    {
        var (width, height) = (right - left, top - bottom);
        if (Math.Min(width, height) < FoamStep)
            return;
        for (var along = 0; along < Math.Max(width, height); along += FoamStep)
        {
            var cell = width > height
                ? new StCellCoord(left + along, _random.Next(bottom + 1, top - 1)) : new StCellCoord(_random.Next(left + 1, right - 1), bottom + along);
            if (_foam.Exists(other => Math.Abs(other.X - cell.X) <= 1 && Math.Abs(other.Y - cell.Y) <= 1))
                continue;
            _foam.Add(cell);
            View.Effects.Play(EEffect.MagneticField, cell, this);
        }
    }

    private void OnStatus(MagneticFieldStatusEventData changes)
    {
        foreach (var (player, status) in changes.Status)
        {
            if (View.Players.Find(player.UID) is not { } shown)
                continue;
            shown.Keep(EEffect.InMagneticField, status == MagneticFieldStatus.MFS_START);
            if (status == MagneticFieldStatus.MFS_START && player.IsMe)
                View.PlaySound("survive_magnet_hit", player.Position);
            if (status != MagneticFieldStatus.MFS_DEAD)
                continue;
            shown.PlayEffect(EEffect.DeadInMagneticField);
            View.PlaySound("survive_magnet_dead", player.Position);
        }
    }
}
