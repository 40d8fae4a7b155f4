using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>Draws the items on the board, and those that are flying to their cells.</summary>
public sealed class ItemPart : MatchPart
{
    private const int BallItemId = 3091;

    private readonly Dictionary<int, Sprite?> _sprites = [];
    private readonly Dictionary<int, Sprite?> _signs = [];
    private readonly List<Flight> _flights = [];
    /// <summary>An item hovers above its cell, so its shadow is small and lies near the lower edge of the cell.</summary>
    public const float ShadowSize = 0.7f;
    public static readonly Vector2 ShadowPlace = new(0.05f, -0.28f);

    private readonly Sprite? _shadow;
    private readonly Sprite? _glow = MatchArt.Load("Ingame/effect/glow");

    public ItemPart(MatchView view) : base(view)
    {
        _shadow = Art.Item("shadow_00");
        Listen<PublishItemEventData>(OnPublish);
        Listen<TileObjectChangeEventData>(OnTaken);
    }

    /// <summary>All items that lie on the board. Other classes only read this list.</summary>
    public List<ItemObject> Lying { get; } = [];

    public bool FlagIsBall => View.Mode?.FlagVisualType == (int)EFlagVisualType.kBall;

    public bool IsVaccine(ItemObject item) => item.ItemID == ItemObject.VaccineItemID;

    public Sprite? SpriteOf(int itemId)
    {
        if (itemId == ItemObject.FlagItemID && FlagIsBall)
            itemId = BallItemId;
        if (!_sprites.TryGetValue(itemId, out var sprite))
            _sprites[itemId] = sprite = IngameItemTable.GetTableRow(itemId) is { } row ? Art.Picture($"Ingame/Map/{Art.Theme}/{row.ResourcePath}") : null;
        return sprite;
    }

    /// <summary>Returns a point on the arc of something that is thrown.</summary>
    /// <param name="done">How much of the time has passed, from 0 to 1.</param>
    /// <param name="share">When the thing passes the height that the next parameter sets, from 0 to 1.</param>
    /// <param name="height">The height above the higher end of the arc.</param>
    public static Vector2 Arc(Vector2 from, Vector2 to, float done, float share, float height)
    {
        var rise = MathF.Max(from.Y, to.Y) + height - float.Lerp(from.Y, to.Y, share);
        return Vector2.Lerp(from, to, done) + new Vector2(0, rise * done * (1 - done) / (share * (1 - share)));
    }

    /// <summary>Shows an item that flies in a high arc and lands after this many seconds.</summary>
    public void Throw(Sprite? sprite, Vector2 from, Vector2 to, float seconds, float delay = 0)
    {
        if (sprite != null && seconds > 0)
            _flights.Add(new Flight(sprite, from, to, seconds, -delay));
    }

    public override void Update(float delta)
    {
        Lying.Clear();
        foreach (var tile in Core.AllTiles)
            foreach (var tileObject in tile.ObjectCaches)
                if (tileObject is ItemObject item)
                    Lying.Add(item);
        for (var i = _flights.Count - 1; i >= 0; i--)
        {
            _flights[i] = _flights[i] with { Age = _flights[i].Age + delta };
            if (_flights[i].Age >= _flights[i].Seconds)
                _flights.RemoveAt(i);
        }
    }

    public override void Draw(in Painter painter)
    {
        foreach (var item in Lying)
            if (SpriteOf(item.ItemID) is { } sprite)
                Draw(painter, item, sprite);
        foreach (var flight in _flights)
            if (flight.Age >= 0)
                painter.Put(flight.Sprite, flight.Place, Depth.Air, order: 1, scale: 0.5f + 0.5f * flight.Done);
    }

    private void Draw(in Painter painter, ItemObject item, Sprite sprite)
    {
        var cell = item.Coordinate;
        var hover = 0.05f * MathF.Sin(View.Time * 3.5f + cell.X + cell.Y);
        var at = View.Motions.Place(item, out var height) + View.Objects.Sway(item, out var size) + new Vector2(0, height + hover);
        var z = Depth.Object(cell.Y);
        var look = (View.Sight.IsBush(cell) ? new Look(Color.White.WithAlpha(0.5f)) : Look.Plain) with { Overlay = View.Danger.ShadeOf(cell) };
        painter.Put(_glow, cell.Center, new Vector2(0.7f), z, -2, 0, new Look(Color.White.WithAlpha(0.55f * look.Tint.A)));
        painter.Put(_shadow, cell.Center + ShadowPlace, new Vector2(ShadowSize), z, -1, 0, look);
        painter.Put(sprite, at, size * (item.ItemID == ItemObject.FlagItemID ? 1.25f : 1), z, 0, 0, look);
        if (SkillSignOf(item.ItemID) is { } sign)
            painter.Put(sign, at + new Vector2(0, 0.04f), size * 0.46f / sign.Size.Y, z, 1, 0, look);
    }

    /// <summary>Returns the icon of the skill that an item gives. Null for an item whose picture already shows what it does.</summary>
    private Sprite? SkillSignOf(int itemId)
    {
        var row = IngameItemTable.GetTableRow(itemId);
        if (!_signs.TryGetValue(itemId, out var sign))
            _signs[itemId] = sign =
                row.GetIconSprite(Art.Theme) is { } path && !path.EndsWith(row!.ResourcePath, StringComparison.Ordinal) ? Art.Picture(path) : null;
        return sign;
    }

    private void OnPublish(PublishItemEventData published)
    {
        foreach (var item in published.PublishItemList)
            if (item is { PublishedReason: EItemDropReason.kDead or EItemDropReason.kSpitout, SourcePosition: { } from })
                Throw(SpriteOf(item.ItemID), from, item.Coordinate.Center, item.TimeToPublish - Core.CurrentTime);
    }

    private void OnTaken(TileObjectChangeEventData change)
    {
        if (change.ChangeType != ETileObjectChange.kItemTaken || change.TileObj is not ItemObject item || !View.IsRecent(change))
            return;
        var row = IngameItemTable.GetTableRow(item.ItemID);
        if (row?.ShowTakenEffect == true)
            View.Effects.PlayTakenItem(SpriteOf(item.ItemID), item.Coordinate.Center);
    }

    private readonly record struct Flight(Sprite Sprite, Vector2 From, Vector2 To, float Seconds, float Age)
    {
        public float Done => Math.Clamp(Age / Seconds, 0, 1);

        /// <summary>The current position. The shorter the distance, the higher the item flies.</summary>
        public Vector2 Place => Arc(From, To, Done, 0.35f, 7.5f / MathF.Max(1, Vector2.Distance(From, To)));
    }
}
