using System.Numerics;
using Kiv.Engine.Drawing;

namespace Kiv.Client.View.Map;

/// <summary>The floor, and the scenery round the board.</summary>
public sealed class BoardPart : MatchPart
{
    private readonly Sprite? _light;

    public BoardPart(MatchView view) : base(view)
    {
        var size = $"{Core.Width}x{Core.Height}";
        if (view.Templates.Create($"Ingame/Map/{Art.Theme}/deco/deco_{size}", view.Root) is { } scenery)
            scenery.Transform.Position = new Vector3(Middle, Depth.Scenery);
        _light = MatchArt.Load($"Ingame/Map/{Art.Theme}/deco/light_{size}");
    }

    private Vector2 Middle => new(Core.Width / 2f, Core.Height / 2f);

    public override void Draw(in Painter painter)
    {
        foreach (var tile in Core.AllTiles)
            painter.Put(Art.Tile(tile.Visual), tile.Coordinate.Center, Depth.Floor(tile.Coordinate.Y));
        painter.Put(_light, Middle, Depth.Light);
    }
}
