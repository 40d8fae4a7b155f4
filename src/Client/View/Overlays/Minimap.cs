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

    /// <summary>In units of the interface.</summary>
    private const float SmallestSign = 14;

    private static readonly Color Floor = Color.Parse("#E3F5C8");
    private static readonly Color Block = Color.Parse("#9A8FD0");
    private static readonly Color Tide = Color.Parse("#6B4BE0C0");
    private static readonly Color Edge = Color.Parse("#FFC24B");
    private static readonly Color Rim = Color.Parse("#2E2460");

    private readonly Sprite?[] _teams = MatchArt.LoadAll("Ingame/mark/team", MatchArt.TeamCount);
    private MatchView? _view;
    private readonly List<StCellCoord> _blocks = [];

    /// <summary>From whose side it is shown: one's own player, or whoever is watched.</summary>
    private Player? Watcher => _view?.Focus ?? _view?.Core.MyPlayer;

    public void Show(MatchView view)
    {
        _view = view;
        _blocks.Clear();
        foreach (var tile in view.Core.AllTiles)
            foreach (var tileObject in tile.ObjectCaches)
                if (tileObject is TileObject { CanBreak: false, CanPass: false })
                    _blocks.Add(tile.Coordinate);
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
        var cell = MathF.Min(area.Width / view.Core.Width, area.Height / view.Core.Height);
        var origin = area.Center - new Vector2(view.Core.Width, view.Core.Height) * cell / 2;
        Rect Place(Rect cells) => new(origin.X + cells.X * cell, origin.Y + cells.Y * cell, cells.Width * cell, cells.Height * cell);
        void Fill(Rect cells, Color color) => mesh.AddQuad(null, Place(cells), new Rect(0, 0, 1, 1), color * Color);

        var board = new Rect(0, 0, view.Core.Width, view.Core.Height);
        Fill(board.Grow(0.35f), Rim);
        Fill(board, Floor);
        foreach (var block in _blocks)
            Fill(new Rect(block.X, block.Y, 1, 1), Block);
        var open = view.Field.Open;
        Fill(Common.Rect.Between(board.Min, new Vector2(open.Left, board.Top)), Tide);
        Fill(Common.Rect.Between(new Vector2(open.Right, 0), board.Max), Tide);
        Fill(Common.Rect.Between(new Vector2(open.Left, 0), new Vector2(open.Right, open.Bottom)), Tide);
        Fill(Common.Rect.Between(new Vector2(open.Left, open.Top), new Vector2(open.Right, board.Top)), Tide);
        if (view.Field.Next is { } next)
            foreach (var line in new[] { next with { Height = 0.3f }, next with { Y = next.Top - 0.3f, Height = 0.3f }, next with { Width = 0.3f }, next with { X = next.Right - 0.3f, Width = 0.3f } })
                Fill(line, Edge);
        foreach (var target in view.Drops.Targets)
            Fill(Common.Rect.Around(target.Center, new Vector2(0.9f)), Edge);
        foreach (var player in view.Players.All)
            if (IsShown(player) && _teams[MatchArt.Team(player.Player.Team)] is { } sign)
            {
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
        if (!shown.IsVisible)
            return false;
        foreach (var friend in _view!.Core.Players)
        {
            var (from, to) = (friend.TargetCoord, shown.Player.TargetCoord);
            if (friend.Team == watcher.Team && Math.Abs(from.X - to.X) <= NearColumns && Math.Abs(from.Y - to.Y) <= NearRows)
                return true;
        }
        return false;
    }
}
