using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Templates;

namespace Kiv.Client.Match;

/// <summary>Draws the floor and the scenery around the board.</summary>
public sealed class BoardPart : MatchPart
{
    private const float FarAway = 60;

    private readonly Sprite? _ground;
    private readonly Sprite? _light;

    public BoardPart(MatchView view) : base(view)
    {
        var size = $"{Core.Width}x{Core.Height}";
        var templates = new TemplateFactory(view.Host.Resources, typeof(SpriteRenderer).Assembly);
        if (templates.Create($"Ingame/Map/{Art.Theme}/deco/deco_{size}", view.Root) is { } scenery)
            scenery.Transform.Position = new Vector3(Middle, Depth.Scenery);
        _ground = MatchArt.Load($"Ingame/Map/{Art.Theme}/deco/ground_{size}");
        _light = MatchArt.Load($"Ingame/Map/{Art.Theme}/deco/light_{size}");
    }

    private Vector2 Middle => new(Core.Width / 2f, Core.Height / 2f);

    public override void Draw(in Painter painter)
    {
        if (_ground != null && Around(_ground).Intersect(View.Camera.Camera.Area) != View.Camera.Camera.Area)
            DrawFarSea(painter, _ground);
        foreach (var tile in Core.AllTiles)
            painter.Put(Art.Tile(tile.Visual), tile.Coordinate.Center, Depth.Floor(tile.Coordinate.Y));
        painter.Put(_light, Middle, Depth.Light, order: 1);
    }

    private Rect Around(Sprite ground) => ground.Bounds with { X = ground.Bounds.X + Middle.X, Y = ground.Bounds.Y + Middle.Y };

    /// <summary>Repeats the edges of the scenery, because a wide window can show more than the picture contains.</summary>
    private void DrawFarSea(in Painter painter, Sprite ground)
    {
        var all = Around(ground);
        var uv = ground.Uv;
        var texel = new Vector2(1f / ground.Texture.Width, 1f / ground.Texture.Height);
        ReadOnlySpan<(float Start, float Size, float Uv, float UvSize)> columns =
            [(all.Left - FarAway, FarAway, uv.X + texel.X, 0), (all.Left, all.Width, uv.X, uv.Width), (all.Right, FarAway, uv.X + uv.Width - texel.X, 0)];
        ReadOnlySpan<(float Start, float Size, float Uv, float UvSize)> rows =
            [(all.Bottom - FarAway, FarAway, uv.Y + texel.Y * MathF.Sign(uv.Height), 0), (all.Bottom, all.Height, uv.Y, uv.Height),
                (all.Top, FarAway, uv.Y + uv.Height - texel.Y * MathF.Sign(uv.Height), 0)];
        foreach (var row in rows)
            foreach (var column in columns)
                if (row.UvSize == 0 || column.UvSize == 0)
                    painter.Renderer.Draw(
                        ground.Texture, new Rect(column.Start, row.Start, column.Size, row.Size), new Rect(column.Uv, row.Uv, column.UvSize, row.UvSize),
                        Matrix3x2.Identity, new SortKey(Layers.Default, Depth.Scenery, -1), Look.Plain);
    }
}
