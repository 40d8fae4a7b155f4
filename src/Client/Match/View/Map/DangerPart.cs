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

    /// <summary>The strength of the marks for the reach of a new bubble. They begin and end with twice this strength.</summary>
    private const float HalfReach = 0.38f;
    private const float EdgeWidth = 0.05f;
    private static readonly Color Threatened = Color.Parse("#FF6A88");
    private static readonly Color NextEdge = Color.Parse("#E8354F");

    private readonly Sprite? _mark = MatchArt.Load("Ingame/mark/danger");
    private readonly Dictionary<StCellCoord, Reach> _reached = [];

    /// <summary>The oldest one is the first. Where they overlap, the newest one counts.</summary>
    private readonly List<Warning> _warnings = [];
    private readonly Dictionary<StCellCoord, (float Strength, bool IsWarning)> _marked = [];

    public DangerPart(MatchView view) : base(view)
    {
        Listen<BubbleRangeEventData>(ShowRange);
        Listen<BurstWarningEventData>(Warn);
        Listen<ShowChargingSkillAreaEventData>(ShowCharge);
    }

    /// <summary>How fast new warnings pulse. Lessons slow this down.</summary>
    public float WarningTilePaintingSpeed { get; set; } = UsualSpeed;

    public void ResetWarningTileSpeed() => WarningTilePaintingSpeed = UsualSpeed;

    public bool IsWarnedOf(Bubble bubble) => _warnings.Exists(warning => warning.Bubble == bubble.UID);

    /// <summary>The colour for things on a marked or flooded cell. They hide the floor, so they are tinted as well.</summary>
    /// <param name="isBush">The reach of a new bubble doesn't tint bushes. Warnings tint them more than other things, because a little red makes
    /// leaves look withered.</param>
    public Color ShadeOf(StCellCoord cell, bool isBush = false) => !_marked.TryGetValue(cell, out var mark) ? View.Field.ShadeOf(cell)
        : !isBush ? Threatened.WithAlpha(0.6f * mark.Strength) : !mark.IsWarning ? default : Threatened.WithAlpha(0.9f * MathF.Cbrt(mark.Strength));

    public override void Update(float delta)
    {
        foreach (var (cell, reach) in _reached)
            if (reach.Age < reach.Seconds && Core.TryGetTileObject(reach.Bubble, out _))
                _reached[cell] = reach with { Age = reach.Age + delta };
            else
                _reached.Remove(cell);
        for (var i = _warnings.Count - 1; i >= 0; i--)
            if (_warnings[i] is { Charger: null } warning
                && (warning.Bubble is { } bubble ? !Core.TryGetTileObject(bubble, out _) : Core.CurrentTime - warning.Since > SkillWarningSeconds))
                _warnings.RemoveAt(i);
        MarkCells();
    }

    public override void Draw(in Painter painter)
    {
        foreach (var (cell, (strength, isWarning)) in _marked)
        {
            // One layer of the transparent red looks grey on the blue of a current, and purple in the tide.
            var isNextInTide = View.Field.Colours(cell);
            var depth = isNextInTide ? Depth.TideMarks : Depth.Marks;
            var isStrong = isNextInTide || Core.TileAt(cell)?.Surface is >= EMapSurfaceType.kFlowLeft and <= EMapSurfaceType.kFlowDown;
            DrawEdges(painter, cell, strength, isWarning, depth);
            if (!isWarning)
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
    private void DrawEdges(in Painter painter, StCellCoord cell, float strength, bool isWarning, float depth)
    {
        var color = (isWarning ? NextEdge : Threatened).WithAlpha(MathF.Min(1, strength / HalfReach));
        for (var way = EDirectionType.kLeft; way <= EDirectionType.kDown; way++)
            if (!_marked.TryGetValue(cell + way.ToVector2(), out var beside) || isWarning && !beside.IsWarning)
                painter.Fill(Rect.Around(cell.Center + way.ToVector2() / 2, way.IsHorizontal() ? new(EdgeWidth, 1 + EdgeWidth) : new(1 + EdgeWidth, EdgeWidth)),
                    color, depth, isWarning ? 2 : 1);
    }

    private void MarkCells()
    {
        _marked.Clear();
        // No more water comes after the end.
        if (View.Sight.IsOver)
            return;
        foreach (var (cell, reach) in _reached)
            Mark(cell, reach.Bubble, reach.Strength, isWarning: false);
        foreach (var warning in _warnings)
            for (var i = 0; i < warning.Cells.Count; i++)
                Mark(warning.Cells[i], warning.Bubble, warning.Charger != null ? 1 : warning.Pulse(Core.CurrentTime), isWarning: true);
    }

    /// <summary>Marks a cell that isn't flooded. Marks around a bubble under a bush or a roof would reveal it.</summary>
    private void Mark(StCellCoord cell, uint? bubble, float strength, bool isWarning)
    {
        if (Core.InBounds(cell) && View.Field.Open.Contains(cell.Center)
            && (bubble is not { } uid || Core.TryGetTileObject(uid, out var placed) && View.Bubbles.Shows(placed)))
            _marked[cell] = (strength, isWarning);
    }

    private void ShowRange(BubbleRangeEventData range)
    {
        // A hidden bubble must not take cells from others either, because the gap would reveal it.
        if (View.IsRecent(range) && Core.TryGetTileObject(range.BubbleUID, out var bubble) && View.Bubbles.Shows(bubble))
            foreach (var cell in range.BubbleRangeList)
                _reached[cell] = new Reach(range.BubbleUID, range.ShowDuration, 0);
    }

    private void Warn(BurstWarningEventData warning)
    {
        if (!View.IsRecent(warning))
            return;
        var (bubble, entries) = (warning.BurstPublicationInfo.Source?.UID, warning.BurstPublicationInfo.Entries);
        _warnings.RemoveAll(old => old.Bubble == bubble && bubble != null);
        _warnings.Add(new Warning([.. entries.Select(burst => burst.Coordinate)], bubble, null, Core.CurrentTime, WarningTilePaintingSpeed));
    }

    private void ShowCharge(ShowChargingSkillAreaEventData charge)
    {
        // A list without cells ends the charge, so it counts even if it is late.
        if (charge.AreaCoordList.Count > 0 && !View.IsRecent(charge))
            return;
        // Several people at one keyboard can charge skills at the same time.
        _warnings.RemoveAll(old => old.Charger == charge.PlayerUID);
        _warnings.Add(new Warning(charge.AreaCoordList, null, charge.PlayerUID, 0, 0));
    }

    private readonly record struct Reach(uint Bubble, float Seconds, float Age)
    {
        private const float FadeSeconds = 0.1f, ReturnSeconds = 0.2f;

        public float Strength
        {
            get
            {
                var until = Seconds > ReturnSeconds ? Seconds - ReturnSeconds : 0.9f * Seconds;
                return HalfReach * (1 + Math.Clamp(Age > until ? (Age - until) / ReturnSeconds : 1 - Age / FadeSeconds, 0, 1));
            }
        }
    }

    /// <param name="Bubble">The marks disappear together with this bubble. Null for marks that belong to a skill.</param>
    /// <param name="Charger">The player who charges the skill to which the area belongs. It doesn't pulse, because it isn't dangerous yet. Null for
    /// other marks.</param>
    private sealed record Warning(IReadOnlyList<StCellCoord> Cells, uint? Bubble, uint? Charger, float Since, float Speed)
    {
        /// <summary>Returns the strength, which begins at 0 and then goes evenly up to 1 and down again.</summary>
        public float Pulse(float time) => 1 - MathF.Abs(1 - (time - Since) * Speed / 0.4f % 2);
    }
}
