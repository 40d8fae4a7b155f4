using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Simulation.Board;
using Kiv.Simulation.Players;

namespace Kiv.Client.Match;

/// <summary>A small picture of the whole board for the interface. Rivals appear on it only if they are near a friend or in the picture.</summary>
[TemplateKind("minimap")]
public sealed class Minimap : Graphic, ILateUpdate
{
    /// <summary>The distance in cells from a friend within which rivals appear on the map.</summary>
    private const int NearColumns = 8;
    private const int NearRows = 5;

    /// <summary>In units of the interface.</summary>
    private const float SmallestSign = 14;

    /// <summary>In cells.</summary>
    private const float RimWidth = 0.35f;

    private static readonly Color Grass = Color.Parse("#E3F5C8");
    private static readonly Color Sand = Color.Parse("#FFF1D0");
    private static readonly Color DeepSand = Color.Parse("#E9E4FA");
    private static readonly Color Water = Color.Parse("#7DB8F2");
    private static readonly Color Block = Color.Parse("#8C889F");
    private static readonly Color Net = Color.Parse("#C9C2EC");
    private static readonly Color Tide = Color.Parse("#6B4BE0C0");
    private static readonly Color Edge = Color.Parse("#FFC24B");
    private static readonly Color Rim = Color.Parse("#2E2460");

    private readonly Sprite? _own = MatchArt.Load("Ingame/mark/map_own");
    private readonly Sprite? _drop = MatchArt.Load("Ingame/mode/parachute");
    private readonly List<(StCellCoord Cell, Color Color)> _blocks = [];
    private MatchView? _view;
    private Vector2 _origin;
    private float _cell;

    /// <summary>The size of a cell in units of the interface. With 0, the whole board is scaled to fit the map.</summary>
    [Authored] public float PixelPerTile { get; set; }

    /// <summary>True to keep the watched player in the middle and to cut off everything outside the map.</summary>
    [Authored] public bool Scrolls { get; set; }

    /// <summary>The opacity of the ground. Players and boxes from the air are always opaque.</summary>
    [Authored] public float GroundAlpha { get; set; } = 1;

    /// <summary>The position of the watched player in cells.</summary>
    public Vector2? PlayerPosition => Watcher == null ? null : _view!.Players.Find(Watcher.UID)?.Motion.Position;

    /// <summary>The player from whose point of view the map is drawn: the user's own or the watched one.</summary>
    private Player? Watcher => _view?.Watcher;

    public void Show(MatchView view)
    {
        _view = view;
        _blocks.Clear();
        foreach (var tile in view.Core.AllTiles)
            foreach (var tileObject in tile.ObjectCaches)
                if (tileObject is TileObject { CanBreak: false, CanPass: false } block)
                    _blocks.Add((tile.Coordinate, ColorOf(block)));
        MarkDirty();
    }

    public void LateUpdate()
    {
        if (_view != null)
            MarkDirty();
    }

    protected override void Build(UiMesh mesh)
    {
        if (_view is not { } view)
            return;
        var (area, board) = (Rect.Rect, new Rect(0, 0, view.Core.Width, view.Core.Height));
        _cell = PixelPerTile > 0 ? PixelPerTile : MathF.Min(area.Width / board.Width, area.Height / board.Height);
        _origin = area.Center - ((Scrolls ? PlayerPosition : null) ?? board.Center) * _cell;
        if (Scrolls)
            mesh.AddQuad(null, area, new Rect(0, 0, 1, 1), Water * Color);
        Frame(mesh, board.Grow(RimWidth), RimWidth, Rim);
        FillGround(mesh, board, view.Art.Theme switch { "beach" => Sand, "sea" => DeepSand, _ => Grass });
        // Blocks must stand out from a see-through ground. Water covers large areas, so it is as see-through as the ground.
        foreach (var (block, color) in _blocks)
            Fill(mesh, new Rect(block.X, block.Y, 1, 1), color.WithAlpha(color == Water ? GroundAlpha : MathF.Sqrt(GroundAlpha)));
        BuildField(mesh, board, view.Field.Open, view.Field.Safe);
        BuildPlayers(mesh, view);
        foreach (var drop in view.Drops.Drops)
            Put(mesh, _drop, drop.Item.Coord.Center, SmallestSign);
    }

    /// <summary>
    /// Returns the colour of an object on the map. Objects that projectiles can pass have another colour than those that stop them.
    /// </summary>
    private static Color ColorOf(TileObject block) => block.Visual == CoastPart.OpenWater ? Water
        : block.Specialty.CanPassProjectile() ? Net : Block;

    private void BuildField(UiMesh mesh, Rect board, Rect open, Rect? next)
    {
        FillGround(mesh, Common.Rect.Between(board.Min, new Vector2(open.Left, board.Top)), Tide);
        FillGround(mesh, Common.Rect.Between(new Vector2(open.Right, 0), board.Max), Tide);
        FillGround(mesh, Common.Rect.Between(new Vector2(open.Left, 0), new Vector2(open.Right, open.Bottom)), Tide);
        FillGround(mesh, Common.Rect.Between(new Vector2(open.Left, open.Top), new Vector2(open.Right, board.Top)), Tide);
        if (next is { } safe)
            Frame(mesh, safe, 0.3f, Edge);
    }

    /// <summary>Draws a line along the inside of the area's edge.</summary>
    private void Frame(UiMesh mesh, Rect area, float width, Color color)
    {
        Fill(mesh, area with { Height = width }, color);
        Fill(mesh, area with { Y = area.Top - width, Height = width }, color);
        Fill(mesh, area with { Width = width }, color);
        Fill(mesh, area with { X = area.Right - width, Width = width }, color);
    }

    private void BuildPlayers(UiMesh mesh, MatchView view)
    {
        var (signs, size) = (view.Players.Sprites.Teams, MathF.Max(SmallestSign, 1.5f * _cell));
        foreach (var player in view.Players.All)
        {
            if (!IsShown(player))
                continue;
            if (player.IsWatched)
                Put(mesh, _own, player.Motion.Position, 1.6f * size);
            Put(mesh, signs[view.ColorOf(player.Player)], player.Motion.Position, size);
        }
    }

    private void FillGround(UiMesh mesh, Rect cells, Color color) => Fill(mesh, cells, color.WithAlpha(color.A * GroundAlpha));

    private void Fill(UiMesh mesh, Rect cells, Color color)
    {
        var area = Common.Rect.Between(_origin + cells.Min * _cell, _origin + cells.Max * _cell);
        if ((Scrolls ? area.Intersect(Rect.Rect) : area) is { IsEmpty: false } seen)
            mesh.AddQuad(null, seen, new Rect(0, 0, 1, 1), color * Color);
    }

    private void Put(UiMesh mesh, Sprite? sign, Vector2 place, float size)
    {
        var at = _origin + place * _cell;
        if (sign != null && Rect.Rect.Contains(at))
            mesh.AddQuad(sign.Texture, Common.Rect.Around(at, sign.Size * size / sign.Size.Y), sign.Uv, Color);
    }

    private bool IsShown(PlayerView shown)
    {
        if (shown.Player.State is Player.PlayerDeadState || Watcher is not { } watcher)
            return false;
        if (shown.Player.Team == watcher.Team)
            return true;
        if (!shown.IsVisible || shown.Disguise != null)
            return false;
        if (_view!.Camera.ContainsPoint(shown.Motion.Position) && _view.Fog.Shows(shown.Motion.Position))
            return true;
        foreach (var friend in _view.Core.Players)
        {
            var (from, to) = (friend.TargetCoord, shown.Player.TargetCoord);
            if (friend.Team == watcher.Team && Math.Abs(from.X - to.X) <= NearColumns && Math.Abs(from.Y - to.Y) <= NearRows)
                return true;
        }
        return false;
    }
}
