using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

/// <summary>
/// Draws marks on the floor: the reach of a new bubble, the area of a charged skill and, if the match announces it, the cells that water will reach.
/// </summary>
public sealed class DangerPart : MatchPart
{
    private const float UsualSpeed = 2;
    private const float SkillWarningSeconds = 0.75f;

    /// <summary>The strength of the marks for the reach of a new bubble. These cells are only tinted.</summary>
    private const float Reach = 0.38f;

    /// <summary>From this strength on, marks have stripes.</summary>
    private const float Striped = 0.45f;
    private const float EdgeWidth = 0.05f;
    private static readonly Color Threatened = Color.Parse("#FF6A88");
    private static readonly Color NextEdge = Color.Parse("#E8354F");

    private readonly Sprite? _mark = MatchArt.Load("Ingame/mark/danger");
    private readonly List<Range> _ranges = [];
    private readonly Dictionary<StCellCoord, float> _marked = [];

    /// <summary>The bubbles about which the match warns the player. Their cells are marked until they burst.</summary>
    private readonly HashSet<uint> _announced = [];
    private IReadOnlyList<StCellCoord> _charged = [];
    private float _beats;
    private float _coreTime;

    public DangerPart(MatchView view) : base(view)
    {
        Listen<BubbleRangeEventData>(ShowRange);
        Listen<BurstWarningEventData>(Warn);
        Listen<TileObjectChangeEventData>(change => _ = change.ChangeType == ETileObjectChange.kDestroyed && _announced.Remove(change.TileObj.UID));
        Listen<ShowChargingSkillAreaEventData>(area => _charged = view.IsRecent(area) ? area.AreaCoordList ?? [] : []);
    }

    /// <summary>How fast the marks pulse. Lessons slow this down.</summary>
    public float WarningTilePaintingSpeed { get; set; } = UsualSpeed;

    public void ResetWarningTileSpeed() => WarningTilePaintingSpeed = UsualSpeed;

    public bool IsWarnedOf(Bubble bubble) => _announced.Contains(bubble.UID);

    /// <summary>The colour for things on a marked or flooded cell. They hide the floor, so they are tinted as well.</summary>
    /// <param name="isBush">The reach of a new bubble doesn't tint bushes. Other marks tint them more, because a little red makes leaves look
    /// withered.</param>
    public Color ShadeOf(StCellCoord cell, bool isBush = false) => !_marked.TryGetValue(cell, out var strength) ? View.Field.ShadeOf(cell)
        : !isBush ? Threatened.WithAlpha(0.6f * strength) : strength < Striped ? default : Threatened.WithAlpha(0.9f * MathF.Cbrt(strength));

    public override void Update(float delta)
    {
        _beats += (Core.CurrentTime - _coreTime) * WarningTilePaintingSpeed / 0.7f;
        _coreTime = Core.CurrentTime;
        for (var i = _ranges.Count - 1; i >= 0; i--)
        {
            _ranges[i] = _ranges[i] with { Age = _ranges[i].Age + delta };
            if (_ranges[i].Age >= _ranges[i].Seconds || _ranges[i].Bubble is { } bubble && !Core.TryGetTileObject(bubble, out _))
                _ranges.RemoveAt(i);
        }
        MarkCells();
    }

    public override void Draw(in Painter painter)
    {
        foreach (var (cell, strength) in _marked)
        {
            // One layer of the transparent red looks grey on the blue of a current, and purple in the tide.
            var isNextInTide = View.Field.Colours(cell);
            var depth = isNextInTide ? Depth.TideMarks : Depth.Marks;
            var isStrong = isNextInTide || Core.TileAt(cell)?.Surface is >= EMapSurfaceType.kFlowLeft and <= EMapSurfaceType.kFlowDown;
            DrawEdges(painter, cell, strength, depth);
            if (strength < Striped)
            {
                painter.Fill(Rect.Around(cell.Center, Vector2.One), Threatened.WithAlpha(isNextInTide ? 1.6f * strength : strength), depth);
                continue;
            }
            painter.Put(_mark, cell.Center, depth, alpha: strength);
            if (isStrong)
                painter.Put(_mark, cell.Center, depth, alpha: MathF.Min(1, 2 * strength));
        }
    }

    /// <summary>
    /// Draws one line around all neighbouring cells with the same kind of mark. Lines around each single cell would make a full board restless.
    /// </summary>
    private void DrawEdges(in Painter painter, StCellCoord cell, float strength, float depth)
    {
        var isNext = strength >= Striped;
        var color = (isNext ? NextEdge : Threatened).WithAlpha(MathF.Min(1, strength / Reach));
        for (var way = EDirectionType.kLeft; way <= EDirectionType.kDown; way++)
            if (_marked.GetValueOrDefault(cell + way.ToVector2()) is var beside && (isNext ? beside < Striped : beside == 0))
                painter.Fill(Rect.Around(cell.Center + way.ToVector2() / 2, way.IsHorizontal() ? new(EdgeWidth, 1 + EdgeWidth) : new(1 + EdgeWidth, EdgeWidth)),
                    color, depth, isNext ? 2 : 1);
    }

    private void MarkCells()
    {
        _marked.Clear();
        // No more water comes after the end.
        if (View.Sight.IsOver)
            return;
        var pulse = 0.75f + 0.25f * MathF.Cos(_beats * MathF.Tau);
        foreach (var fuse in View.Fuses.All)
        {
            // Marks around a bubble under a bush or a roof would reveal it.
            if (!IsWarnedOf(fuse.Bubble) || !View.Bubbles.Shows(fuse.Bubble))
                continue;
            foreach (var burst in fuse.Water)
                if (burst.BurstType != EBurst.kBlocked)
                    Mark(burst.Coordinate, pulse);
        }
        // The cells of a skill that is still being charged don't pulse, because they aren't dangerous yet.
        for (var i = 0; i < _charged.Count; i++)
            Mark(_charged[i], 1);
        foreach (var range in _ranges)
        {
            if (range.Bubble is { } uid && Core.TryGetTileObject(uid, out var bubble) && !View.Bubbles.Shows(bubble))
                continue;
            for (var i = 0; i < range.Cells.Count; i++)
                Mark(range.Cells[i], (range.Bubble == null ? pulse : Reach) * Math.Clamp(Math.Min(range.Age / 0.1f, (range.Seconds - range.Age) / 0.2f), 0, 1));
        }
    }

    /// <summary>
    /// Marks a cell that isn't flooded. If several marks are on the same cell, the strongest one counts. So the cell doesn't flicker when one of
    /// them ends.
    /// </summary>
    private void Mark(StCellCoord cell, float strength)
    {
        if (Core.InBounds(cell) && View.Field.Open.Contains(cell.Center))
            _marked[cell] = MathF.Max(strength, _marked.GetValueOrDefault(cell));
    }

    private void ShowRange(BubbleRangeEventData range)
    {
        if (View.IsRecent(range))
            _ranges.Add(new Range(range.BubbleRangeList, range.BubbleUID, range.ShowDuration, 0));
    }

    private void Warn(BurstWarningEventData warning)
    {
        if (!View.IsRecent(warning))
            return;
        if (warning.BurstPublicationInfo.Source is { } bubble)
            _announced.Add(bubble.UID);
        else
            _ranges.Add(new Range([.. warning.BurstPublicationInfo.Entries.Select(burst => burst.Coordinate)], null, SkillWarningSeconds, 0));
    }

    /// <param name="Bubble">The marks disappear together with this bubble. Null for marks that belong to a skill.</param>
    private readonly record struct Range(IReadOnlyList<StCellCoord> Cells, uint? Bubble, float Seconds, float Age);
}
