/*
 * Paints the board as flat coloured quads and keeps them current. CreateFor decides from the
 * board's size whether a map is needed, sizes it and calls Show, which stores the view and
 * collects the solid blocks once. After that LateUpdate marks the graphic dirty whenever it runs,
 * so that Build lays out field, drop targets and players afresh. Build paints from back to front,
 * so its order keeps the signs above blocks and ground.
 */
using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Client.View.Players;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Simulation.Board;
using Kiv.Simulation.Players;

namespace Kiv.Client.View.Overlays;

/// <summary>The whole board in small, as a graphic of the interface. Rivals show only near a friend. It fills its rectangle.</summary>
[TemplateKind("minimap")]
public sealed class Minimap : Graphic, ILateUpdate
{
    /// <summary>Cells from a friend within which rivals are noticed.</summary>
    private const int NearColumns = 8;
    private const int NearRows = 5;

    // What the camera shows while it follows somebody.
    private const int WholeColumns = 17;
    private const int WholeRows = 9;

    // In units of the interface.
    private const float SmallestSign = 14;
    private const float LongestSide = 170;
    private const float Margin = 14;

    private static readonly Color Grass = Color.Parse("#E3F5C8");
    private static readonly Color Sand = Color.Parse("#FFF1D0");
    private static readonly Color DeepSand = Color.Parse("#E9E4FA");
    private static readonly Color Water = Color.Parse("#7DB8F2");
    private static readonly Color Block = Color.Parse("#9A8FD0");
    private static readonly Color Tide = Color.Parse("#6B4BE0C0");
    private static readonly Color Edge = Color.Parse("#FFC24B");
    private static readonly Color Rim = Color.Parse("#2E2460");

    private readonly Sprite?[] _teams = MatchArt.LoadAll("Ingame/mark/team", MatchArt.TeamCount);
    private MatchView? _view;
    private readonly List<(StCellCoord Cell, bool IsWater)> _blocks = [];

    /// <summary>From whose side it is shown: one's own player, or whoever is watched.</summary>
    private Player? Watcher => _view?.Focus ?? _view?.Core.MyPlayer;

    /// <summary>A map at the upper left, within an element that fills its parent; null for boards that the camera shows whole.</summary>
    public static SceneObject? CreateFor(MatchView view)
    {
        var board = new Vector2(view.Core.Width, view.Core.Height);
        // Both sides must fit: a board of 17 by 9 gets no map, one of 17 by 10 does.
        if (board.X <= WholeColumns && board.Y <= WholeRows)
            return null;
        var screen = UiRect.Create("Minimap", null).Fill();
        // The smaller ratio brings the longer side to 170 units and keeps the proportions: 34 by
        // 17 cells give min(5, 10) = 5, so 170 by 85.
        var map = UiRect.Create("Map", screen.Object)
            .At(new Vector2(0, 1), new Vector2(Margin, -Margin), board * MathF.Min(LongestSide / board.X, LongestSide / board.Y));
        map.Object.Add<Minimap>().Show(view);
        return screen.Object;
    }

    public void Show(MatchView view)
    {
        _view = view;
        // Without this a second call would list the blocks twice.
        _blocks.Clear();
        foreach (var tile in view.Core.AllTiles)
            foreach (var tileObject in tile.ObjectCaches)
                if (tileObject is TileObject { CanBreak: false, CanPass: false } block)
                    _blocks.Add((tile.Coordinate, block.Visual == CoastPart.OpenWater));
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
        var area = Rect.Rect;
        // Units per cell. The smaller ratio fits the whole board in and origin centres it: 200 by
        // 85 units for 34 by 17 cells give 5, with 15 units free at the left and the right.
        var cell = MathF.Min(area.Width / view.Core.Width, area.Height / view.Core.Height);
        var origin = area.Center - new Vector2(view.Core.Width, view.Core.Height) * cell / 2;
        Rect Place(Rect cells) => new(origin.X + cells.X * cell, origin.Y + cells.Y * cell, cells.Width * cell, cells.Height * cell);
        void Fill(Rect cells, Color color) => mesh.AddQuad(null, Place(cells), new Rect(0, 0, 1, 1), color * Color);

        var board = new Rect(0, 0, view.Core.Width, view.Core.Height);
        Fill(board.Grow(0.35f), Rim);
        Fill(board, view.Art.Theme switch { "beach" => Sand, "sea" => DeepSand, _ => Grass });
        foreach (var (block, isWater) in _blocks)
            Fill(new Rect(block.X, block.Y, 1, 1), isWater ? Water : Block);
        // The left and right strips take the full height, the lower and upper ones only the width
        // between them, so the translucent tide does not lie double in the corners.
        var open = view.Field.Open;
        Fill(Common.Rect.Between(board.Min, new Vector2(open.Left, board.Top)), Tide);
        Fill(Common.Rect.Between(new Vector2(open.Right, 0), board.Max), Tide);
        Fill(Common.Rect.Between(new Vector2(open.Left, 0), new Vector2(open.Right, open.Bottom)), Tide);
        Fill(Common.Rect.Between(new Vector2(open.Left, open.Top), new Vector2(open.Right, board.Top)), Tide);
        // The outline is four strips, 0.3 cells thick, laid inside the edge of the next field.
        if (view.Field.Next is { } next)
            foreach (var line in new[] { next with { Height = 0.3f }, next with { Y = next.Top - 0.3f, Height = 0.3f }, next with { Width = 0.3f },
                next with { X = next.Right - 0.3f, Width = 0.3f } })
                Fill(line, Edge);
        foreach (var target in view.Drops.Targets)
            Fill(Common.Rect.Around(target.Center, new Vector2(0.9f)), Edge);
        foreach (var player in view.Players.All)
            if (IsShown(player) && _teams[MatchArt.Team(player.Player.Team)] is { } sign)
            {
                // Counted in cells, because Place multiplies by cell again. With cell 5 the
                // watcher's sign would be 10 units, is raised to 14 and so becomes 2.8 cells; with
                // cell 10 it is 20 units, or 2 cells.
                var size = new Vector2(MathF.Max(SmallestSign, (player.Player == Watcher ? 2 : 1.5f) * cell) / cell);
                if (player.Player == Watcher)
                    Fill(Common.Rect.Around(player.Motion.Position, size * 1.15f), Color.White);
                mesh.AddQuad(sign.Texture, Place(Common.Rect.Around(player.Motion.Position, size)), sign.Uv, Color);
            }
    }

    private bool IsShown(PlayerView shown)
    {
        if (shown.Player.State is Player.PlayerDeadState || Watcher is not { } watcher)
            return false;
        if (shown.Player.Team == watcher.Team)
            return true;
        // Teammates have returned true by now, visible or not. A rival has to be visible and near
        // a friend as well.
        if (!shown.IsVisible)
            return false;
        // The watcher passes the team test, too. Distances count per axis and include the limit: 8
        // columns and 5 rows away is near, 9 columns is not.
        foreach (var friend in _view!.Core.Players)
        {
            var (from, to) = (friend.TargetCoord, shown.Player.TargetCoord);
            if (friend.Team == watcher.Team && Math.Abs(from.X - to.X) <= NearColumns && Math.Abs(from.Y - to.Y) <= NearRows)
                return true;
        }
        return false;
    }
}
