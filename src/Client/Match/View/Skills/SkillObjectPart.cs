using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Projectiles;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>Draws the objects that skills place on the board. The table of skill objects contains their pictures.</summary>
public sealed class SkillObjectPart : MatchPart
{
    private const float GrowSeconds = 1 / 3f;
    private const float ShrinkSeconds = 1 / 6f;

    /// <summary>The seconds between the appearance of two parts of the same wall.</summary>
    private const float NextPart = 0.05f;

    /// <summary>
    /// A new trap is fully visible for this many seconds to all players who can see its cell. Then it fades, and rivals see less of it than
    /// friends.
    /// </summary>
    private const float PlainSeconds = 2;
    private const float FriendAlpha = 0.7f;
    private const float RivalAlpha = 0.3f;

    /// <summary>The objects by UID, each with the time of the view at which it was placed.</summary>
    private readonly Dictionary<uint, (SkillTileObject Placed, float Since)> _things = [];
    private readonly Dictionary<uint, CharacterBomb> _bombs = [];

    public SkillObjectPart(MatchView view) : base(view)
    {
        foreach (var tile in Core.AllTiles)
            foreach (var placed in tile.ObjectCaches.OfType<SkillTileObject>())
                Add(placed, isNew: false);
        Listen<TileObjectChangeEventData>(OnChange);
    }

    public CharacterBomb? FindBomb(uint uid) => _bombs.GetValueOrDefault(uid);

    /// <summary>The opacity with which the watched player sees an object. It is 0 for an object that is hidden or doesn't exist.</summary>
    public float AlphaOf(uint uid)
    {
        if (!_things.TryGetValue(uid, out var thing))
            return 0;
        if (thing.Placed is SkillWallObject)
            return 1;
        var isRivals = View.IsRival(thing.Placed.Owner);
        if (isRivals && !View.Sight.SeesInto(thing.Placed.Coordinate))
            return 0;
        return View.Time - thing.Since < PlainSeconds ? 1 : isRivals ? RivalAlpha : FriendAlpha;
    }

    public override void Update(float delta)
    {
        foreach (var bomb in _bombs.Values)
            bomb.Update(delta);
    }

    public override void Draw(in Painter painter)
    {
        foreach (var bomb in _bombs.Values)
            bomb.Draw(painter);
        foreach (var (placed, since) in _things.Values)
        {
            var size = placed is not SkillWallObject ? 1
                : Math.Clamp(MathF.Min((View.Time - since - placed.CurIndex * NextPart) / GrowSeconds, placed.LeftTime / ShrinkSeconds), 0, 1);
            var at = placed.Coordinate.Center + View.Objects.Sway(placed, out _);
            var look = new Look(Color.White.WithAlpha(AlphaOf(placed.UID))) { Overlay = View.Danger.ShadeOf(placed.Coordinate) };
            painter.Put(Art.Picture(placed.TemplatePath), at, new Vector2(size), Depth.Object(placed.Coordinate.Y), 0, 0, look);
        }
    }

    private void Add(SkillTileObject placed, bool isNew)
    {
        if (SkillObjectTable.GetTableRow(placed.ObjectId).GetObjectType() != ESkillObjectType.kCharacterBomb)
            _things.TryAdd(placed.UID, (placed, isNew ? View.Time : View.Time - PlainSeconds));
        else if (!_bombs.ContainsKey(placed.UID))
            _bombs[placed.UID] = new CharacterBomb(View, placed);
    }

    private void OnChange(TileObjectChangeEventData change)
    {
        if (change.TileObj is not SkillTileObject placed)
            return;
        if (change.ChangeType == ETileObjectChange.kCreated)
            Add(placed, View.IsRecent(change));
        else if (change.ChangeType == ETileObjectChange.kDestroyed && !_things.Remove(placed.UID) && _bombs.Remove(placed.UID, out var bomb))
            bomb.Dispose();
    }
}
