/*
 * Draws the projectiles and placed objects of skills and plays the sounds of projectiles.
 * Projectiles are read from the core's list at each draw, and their events only add a sound and a
 * breaking effect. Placed objects are followed by UID instead: the change events add and remove
 * entries in a table of ages, Update advances these, and Draw looks up the object for each entry.
 * The age then decides how far a wall has grown and how faded a trap is.
 */
using System.Numerics;
using Kiv.Client.Hud;
using Kiv.Client.View.Effects;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Projectiles;
using Kiv.Simulation.World;
using Kiv.Tables.Skills;

namespace Kiv.Client.View.Skills;

/// <summary>What skills throw and put down. Their pictures are named by the table of skill objects and point up.</summary>
public sealed class SkillObjectPart : MatchPart
{
    private const float GrowSeconds = 1 / 3f;
    private const float ShrinkSeconds = 1 / 6f;

    /// <summary>Seconds between the parts of one wall.</summary>
    private const float NextPart = 0.05f;

    /// <summary>Everybody sees where a trap is laid; then it fades, for rivals more than for friends.</summary>
    private const float PlainSeconds = 2;
    private const float FriendAlpha = 0.7f;
    private const float RivalAlpha = 0.3f;

    private readonly Sprite? _trapBack = MatchArt.Load("Ingame/bubble/trap_back");
    private readonly Sprite? _trapFront = MatchArt.Load("Ingame/bubble/trap_front");
    private readonly Sprite? _pop = MatchArt.Load("Ingame/effect/splash");
    private readonly Dictionary<string, Sprite?> _sprites = [];
    /// <summary>
    /// Seconds since each placed object was reported as created, by its UID.
    /// </summary>
    private readonly Dictionary<uint, float> _ages = [];

    public SkillObjectPart(MatchView view) : base(view)
    {
        Listen<ProjectileStateChangeEventData>(OnProjectile);
        Listen<TileObjectChangeEventData>(OnChange);
    }

    public override void Update(float delta)
    {
        // Only values of existing keys are overwritten, which a dictionary allows during
        // enumeration; adding a key here would make the loop throw.
        foreach (var uid in _ages.Keys)
            _ages[uid] += delta;
    }

    public override void Draw(in Painter painter)
    {
        foreach (var projectile in Core.ProjectileList)
        {
            var at = projectile.CurrentPos;
            painter.Put(Find(SkillObjectTable.GetTableRow(projectile.ObjectID)?.ResourcePath), at, Depth.Effect((int)at.Y),
                turn: projectile.ToDir.TurnFromUp());
        }
        // An entry whose object the core no longer finds is skipped; it stays until the destroyed
        // event removes it.
        foreach (var uid in _ages.Keys)
            if (Core.TryGetTileObject(uid, out var tileObject) && tileObject is SkillTileObject placed)
                Draw(painter, placed, _ages[uid]);
    }

    private void Draw(in Painter painter, SkillTileObject placed, float age)
    {
        var (at, z) = (placed.Coordinate.Center, Depth.Object(placed.Coordinate.Y));
        if (placed is SkillWallObject)
        {
            // The smaller of growth and remaining life wins. The part with index 3 starts at 0.15
            // s and is full at about 0.48 s; before its turn the value is negative and clamps to
            // 0. Once LeftTime falls below 1/6 it shrinks, at 1/12 to half size.
            var grown = Math.Clamp(MathF.Min((age - placed.CurIndex * NextPart) / GrowSeconds, placed.LeftTime / ShrinkSeconds), 0, 1);
            painter.Put(Find(placed.TemplatePath), at, new Vector2(grown), z, 0, 0, Look.Plain);
        }
        else if (SkillObjectTable.GetTableRow(placed.ObjectId).GetObjectType() == ESkillObjectType.kCharacterBomb)
            DrawCharacterBomb(painter, placed, at, z);
        else
            painter.Put(Find(placed.TemplatePath), at, z, alpha: AlphaOf(placed, age));
    }

    /// <summary>Its owner in a bubble, as if trapped. Rivals see that it wants to be popped.</summary>
    private void DrawCharacterBomb(in Painter painter, SkillTileObject bomb, Vector2 at, float z)
    {
        // Back, head and front share one depth, so their order alone puts the head inside the
        // bubble.
        painter.Put(_trapBack, at, z, order: 1);
        if (Pictures.Head(bomb.Owner.CharacterType, MatchArt.Team(bomb.Owner.Team)) is { } head)
            painter.Put(head, at, new Vector2(0.8f / head.Size.Y), z, 2, 0, Look.Plain);
        painter.Put(_trapFront, at, z, order: 3);
        // Pulses between 0.34 and 0.46 of the picture's size.
        if (Core.GetTeamState(bomb.Owner.Team) == ETeamState.kOpponent)
            painter.Put(_pop, at + new Vector2(0, 0.9f), Depth.Signs, scale: 0.4f * (1 + 0.15f * MathF.Sin(View.Time * 9)));
    }

    /// <summary>
    /// The order of the cases matters: a fresh trap is opaque even where sight doesn't reach.
    /// Without an own player all traps look like a friend's. Any team state but ally counts as
    /// rival, whose trap vanishes entirely when its cell can't be seen into.
    /// </summary>
    private float AlphaOf(SkillTileObject trap, float age) =>
        age < PlainSeconds ? 1
        : Core.MyPlayer == null || Core.GetTeamState(trap.Owner.Team) == ETeamState.kAlly ? FriendAlpha
        : View.Sight.SeesInto(trap.Coordinate) ? RivalAlpha : 0;

    private Sprite? Find(string? path)
    {
        if (string.IsNullOrEmpty(path))
            return null;
        // A null result is stored too, so a path that gives no picture is loaded just once.
        if (!_sprites.TryGetValue(path, out var sprite))
            _sprites[path] = sprite = MatchArt.Load(path);
        return sprite;
    }

    private void OnChange(TileObjectChangeEventData change)
    {
        if (change.TileObj is not SkillTileObject)
            return;
        if (change.ChangeType == ETileObjectChange.kCreated)
            _ages[change.TileObj.UID] = 0;
        else if (change.ChangeType == ETileObjectChange.kDestroyed)
            _ages.Remove(change.TileObj.UID);
    }

    private void OnProjectile(ProjectileStateChangeEventData change)
    {
        var (projectile, row) = (change.InvokeProjectileData, SkillObjectTable.GetTableRow(change.InvokeProjectileData.ObjectID));
        // Every state other than created is treated as the projectile's end.
        var begins = change.ToState == ProjectileStateChangeEventData.ProjectileState.kCreated;
        if (!View.IsRecent(change) || row == null)
            return;
        View.PlaySound(begins ? row.SpawnSound : row.DisposeSound, projectile.CurrentPos);
        if (!begins)
            View.Effects.Play(EEffect.ArrowBreak, new StCellCoord(projectile.CurrentPos));
    }
}
