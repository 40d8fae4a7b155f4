using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Tables.Match;

namespace Kiv.Client.View.Map;

/// <summary>Blocks, boxes, bushes and items.</summary>
public sealed class ObjectPart : MatchPart
{
    private readonly Dictionary<int, Sprite?> _items = [];
    private readonly Sprite? _itemShadow;

    public ObjectPart(MatchView view) : base(view) => _itemShadow = Art.Item("shadow_00");

    public override void Draw(in Painter painter)
    {
        foreach (var tile in Core.AllTiles)
            foreach (var tileObject in tile.ObjectCaches)
            {
                var (at, z) = (tile.Coordinate.Center, Depth.Object(tile.Coordinate.Y));
                if (tileObject is TileObject block)
                    painter.Put(Art.Object(block.Visual), at, z);
                else if (tileObject is ItemObject item)
                {
                    painter.Put(_itemShadow, at, z, order: -1);
                    painter.Put(ItemSprite(item.ItemID), at + new Vector2(0, 0.04f * MathF.Sin(View.Time * 4 + tile.Coordinate.X)), z);
                }
            }
    }

    public Sprite? ItemSprite(int itemId)
    {
        if (!_items.TryGetValue(itemId, out var sprite))
            _items[itemId] = sprite = IngameItemTable.GetTableRow(itemId) is { } row ? Art.Item(row.ResourcePath.Split('/')[^1]) : null;
        return sprite;
    }
}
