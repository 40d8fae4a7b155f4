/*
 * Draws the blocks of each tile and gives objects a short movement when something happens to them.
 * Change events and the public methods Shake, Hop and Rustle store one Answer per UID, and a newer
 * one normally replaces the older. Update ages the answers and removes those past AnswerSeconds.
 * Draw picks a picture for each block and adds the offset and size from Sway to the position from
 * View.Motions, so both kinds of movement can run together.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

/// <summary>Draws blocks, boxes and bushes, and their movement when something hits or touches them.</summary>
public sealed class ObjectPart : MatchPart
{
    private const float AnswerSeconds = 0.3f;

    private readonly Dictionary<uint, Answer> _answers = [];
    private readonly List<uint> _ended = [];
    /// <summary>
    /// Blocks that have been hit at least once. FindLook needs this besides HP, so that a block
    /// which starts with one hit point doesn't look cracked from the beginning.
    /// </summary>
    private readonly HashSet<uint> _damaged = [];

    public ObjectPart(MatchView view) : base(view) => Listen<TileObjectChangeEventData>(OnChange);

    private enum Move { Shake, Rustle, Hop, Grow }

    public override void Update(float delta)
    {
        if (_answers.Count == 0)
            return;
        foreach (var (uid, answer) in _answers)
        {
            _answers[uid] = answer with { Age = answer.Age + delta };
            // Removing answers past the limit keeps the age at 0.3 or less, so the fading factor
            // in Sway doesn't turn negative.
            if (answer.Age + delta > AnswerSeconds)
                _ended.Add(uid);
        }
        foreach (var uid in _ended)
            _answers.Remove(uid);
        _ended.Clear();
    }

    public override void Draw(in Painter painter)
    {
        foreach (var tile in Core.AllTiles)
            foreach (var tileObject in tile.ObjectCaches)
                if (tileObject is TileObject { Visual: not CoastPart.OpenWater } block && !block.Specialty.IsCeiling() && !View.Spitters.IsClosedDoor(block)
                    && FindLook(block) is { } sprite)
                    Draw(painter, block, sprite);
    }

    /// <summary>
    /// An answer in its first half goes on, so repeated calls can't hold the object at the start of
    /// its swing. At age 0.1 the old one stays, at 0.2 a new one starts. A missing entry has age 0
    /// and also starts a new one.
    /// </summary>
    public void Shake(uint uid) =>
        _answers[uid] = _answers.GetValueOrDefault(uid) is { Age: > 0 and < AnswerSeconds / 2 } old ? old : new Answer(Move.Shake, 0);

    public void Hop(uint uid) => _answers[uid] = new Answer(Move.Hop, 0);

    /// <summary>Shakes the bush on a cell, because a player walks in or out.</summary>
    public void Rustle(StCellCoord cell)
    {
        if (!View.Sight.IsBush(cell))
            return;
        foreach (var tileObject in Core.TileAt(cell)!.ObjectCaches)
            if (tileObject.IsBushVisual())
                _answers[tileObject.UID] = new Answer(Move.Rustle, 0);
    }

    /// <summary>Returns the offset and the size with which a moving object is drawn.</summary>
    public Vector2 Sway(TileObjectBase tileObject, out Vector2 size)
    {
        // Without an answer the result is no offset and normal size, so callers can apply it
        // unconditionally.
        size = Vector2.One;
        if (_answers.Count == 0 || !_answers.TryGetValue(tileObject.UID, out var answer))
            return default;
        var rest = 1 - answer.Age / AnswerSeconds;
        // The sine completes nearly two swings in 0.3 seconds, and rest shrinks them from full
        // strength to nothing.
        var swing = MathF.Sin(answer.Age * 40) * rest;
        switch (answer.Move)
        {
            case Move.Shake:
                return new Vector2(0.06f * swing, 0);
            case Move.Rustle:
                // Width and height change in opposite ways, so at most 1.06 goes with 0.94.
                size = new Vector2(1 + 0.06f * swing, 1 - 0.06f * swing);
                return default;
            case Move.Grow:
                size = new Vector2(JOVEasing.BackOut(answer.Age, 0, 1, AnswerSeconds));
                return default;
            default:
                // A hop grows from 0.4 to full size while rising along a parabola, which peaks at
                // 0.22 cells after 0.15 seconds.
                var share = answer.Age / AnswerSeconds;
                size = new Vector2(JOVEasing.BackOut(share, 0.4f, 0.6f, 1));
                return new Vector2(0, 0.22f * 4 * share * (1 - share));
        }
    }

    private void Draw(in Painter painter, TileObject block, Sprite sprite)
    {
        var at = View.Motions.Place(block, out var height) + Sway(block, out var size) + new Vector2(0, height);
        // Players see into bushes that are open to their team. What stands in a bush is see-through as well.
        var isSeeThrough = View.Sight.IsBush(block.Coordinate) && (!block.IsBushVisual() || View.Sight.IsOpen(block.Coordinate));
        var look = new Look(Color.White.WithAlpha(isSeeThrough ? 0.5f : 1)) with { Overlay = View.Danger.ShadeOf(block.Coordinate, block.IsBushVisual()) };
        // The depth comes from the row in which the block is drawn at the moment, height included,
        // and not from its cell on the board.
        painter.Put(sprite, at, size, Depth.Object((int)MathF.Floor(at.Y)), 0, 0, look);
    }

    /// <summary>
    /// Returns the picture of a block. A block that needs several hits looks cracked before the last one. If the host has added a block of
    /// which this copy of the game has no picture, players still see whether it breaks.
    /// </summary>
    private Sprite? FindLook(TileObject block) =>
        block.HP == 1 && _damaged.Contains(block.UID) && Art.Object(block.Visual + "_cracked") is { } cracked ? cracked
            : Art.Object(block.Visual, block.Coordinate) ?? (block.Visual.Length > 0 ? Art.Object(block.HP > 0 ? "box" : "rock", block.Coordinate) : null);

    private void OnChange(TileObjectChangeEventData change)
    {
        var tileObject = change.TileObj;
        switch (change.ChangeType)
        {
            case ETileObjectChange.kBurst:
                _damaged.Add(tileObject.UID);
                _answers[tileObject.UID] = new Answer(Move.Shake, 0);
                break;
            case ETileObjectChange.kCreated:
                Appear(tileObject, View.IsRecent(change));
                break;
            // Both cases for destruction need a recent event. Blocks are caught here first, so the
            // sound below is left to other kinds of objects.
            case ETileObjectChange.kDestroyed when tileObject is TileObject && View.IsRecent(change):
                View.Effects.Play(EEffect.ObjectBreak, tileObject.Coordinate);
                break;
            case ETileObjectChange.kDestroyed when View.IsRecent(change):
                View.PlaySound(tileObject.GetDestorySoundClipName() ?? "", tileObject.Coordinate.Center);
                break;
        }
        // This follows the switch because any change to a bush, even one without a case above, can
        // alter the hiding places.
        if (tileObject.IsBushVisual())
            View.Sight.MarkStale();
    }

    private void Appear(TileObjectBase created, bool isHeard)
    {
        if (isHeard && created.GetCreateSoundClipName() is { } sound)
            View.PlaySound(sound, created.Coordinate.Center);
        // Just the sound depends on isHeard; the movements start for older events as well.
        if (created is ItemObject)
            _answers[created.UID] = new Answer(View.Flags.IsReturning(created.UID) ? Move.Grow : Move.Hop, 0);
        // The new object is left out so that Rustle doesn't overwrite the answer it has just
        // received. Without a tile there is nothing to move.
        foreach (var tileObject in Core.TileAt(created.Coordinate)?.ObjectCaches ?? [])
            if (tileObject is not Bubble && tileObject != created)
                _answers[tileObject.UID] = new Answer(Move.Rustle, 0);
    }

    private readonly record struct Answer(Move Move, float Age);
}
