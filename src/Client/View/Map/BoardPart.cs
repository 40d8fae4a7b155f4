using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;

namespace Kiv.Client.View.Map;

/// <summary>The floor, and the scenery round the board.</summary>
public sealed class BoardPart : MatchPart
{
    /// <summary>A block that is no more than a hole in the floor.</summary>
    public const string OpenWater = "edge";

    private readonly Sprite? _light;
    private readonly Sprite? _shore;

    /// <summary>Cells of open water within the board: they get a coast.</summary>
    private readonly List<StCellCoord> _shores = [];

    public BoardPart(MatchView view) : base(view)
    {
        var size = $"{Core.Width}x{Core.Height}";
        if (view.Templates.Create($"Ingame/Map/{Art.Theme}/deco/deco_{size}", view.Root) is { } scenery)
            scenery.Transform.Position = new Vector3(Middle, Depth.Scenery);
        _shore = Art.Object("edge_shore");
        foreach (var tile in Core.AllTiles)
            if (tile.Find<TileObject>() is { Visual: OpenWater })
                _shores.Add(tile.Coordinate);
        _light = MatchArt.Load($"Ingame/Map/{Art.Theme}/deco/light_{size}");
    }

    private Vector2 Middle => new(Core.Width / 2f, Core.Height / 2f);

    public override void Draw(in Painter painter)
    {
        foreach (var tile in Core.AllTiles)
            painter.Put(Art.Tile(tile.Visual), tile.Coordinate.Center, Depth.Floor(tile.Coordinate.Y));
        foreach (var cell in _shores)
            painter.Put(_shore, cell.Center, Depth.Light);
        painter.Put(_light, Middle, Depth.Light, order: 1);
    }
}
