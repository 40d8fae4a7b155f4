using System.Diagnostics.CodeAnalysis;
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Text;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using R3;

namespace Kiv.Client.Match;

public enum ENavigationType { kTopScoredPlayer, kRugby, kRugbyTouchDown, kVaccine, kTargetUser }

/// <summary>
/// Draws arrows at the edge of the screen that point to things outside it: the flag, the player's goal, vaccines, marked players and
/// others. It also draws the arrows with which lessons and hints point to places on the board.
/// </summary>
public sealed class GuidePart : MatchPart
{
    private const float SignSize = 0.62f;

    /// <summary>The distance between the middle of an arrow and its text.</summary>
    private const float WordAway = 0.62f;

    /// <summary>The distance from the middle of an arrow within which a click belongs to it.</summary>
    private const float Reach = 0.55f;

    /// <summary>The distance between the middle of an arrow and the edge of the visible part of the board, with room for the text.</summary>
    private const float FromEdge = 0.95f;

    private const float FloatingPower = 0.075f, FloatingSpeed = 5;

    private readonly Sprite? _pointer = MatchArt.Load("Ingame/mark/pointer");
    private readonly Sprite? _arrow = JOVResources.Load<Sprite>("UI/Tutorial/arrow");
    private readonly List<Func<(Vector2 Tip, Vector2? Place)?>> _finders = [];
    private readonly HashSet<uint> _targets = [];
    private readonly HashSet<ENavigationType> _off = [];
    private readonly Dictionary<ENavigationType, ENavigationType> _looks = [];

    public GuidePart(MatchView view) : base(view) => Listen<TargetNavigationChangedEventData>(change =>
    {
        if (!change.Include)
            _targets.Remove(change.TargetUid);
        else if (View.Players.Find(change.TargetUid) != null)
            _targets.Add(change.TargetUid);
    });

    /// <summary>Finds the leading player, if an arrow shall point there now. The arrow has this picture and this text.</summary>
    public (Func<Vector2?> Find, Sprite? Sign, TextLayout Word)? Leader { get; set; }

    /// <summary>All places that get an arrow when they are outside the screen. Other classes only read this list.</summary>
    public List<(ENavigationType Kind, Vector2 Place, Sprite? Sign, TextLayout? Word)> Marks { get; } = [];

    /// <summary>The arrows that stand on the board now. Other classes only read this list.</summary>
    public List<(Vector2 Tip, Vector2? Place)> Arrows { get; } = [];

    /// <summary>Adds an arrow on the board. A click on it counts as a click on the place that it is about.</summary>
    /// <param name="find">
    /// Returns the tip of the arrow and the place. Null hides the arrow for the moment. Without a place, clicks pass through the arrow.
    /// </param>
    public IDisposable AddArrow(Func<(Vector2 Tip, Vector2? Place)?> find)
    {
        _finders.Add(find);
        return Disposable.Create(() => _finders.Remove(find));
    }

    /// <summary>Whether an arrow on the board covers a small sign at this point, or the sign would cover the place to which the arrow points.</summary>
    public bool HasArrowAt(Vector2 point)
    {
        foreach (var (tip, place) in Arrows)
            if (AreaOf(tip).Contains(point) || place is { } target && Rect.Around(target, Vector2.One).Contains(point))
                return true;
        return false;
    }

    /// <summary>Switches the arrows of one kind on or off. At first all of them are on.</summary>
    public void Show(ENavigationType kind, bool on) => _ = on ? _off.Remove(kind) : _off.Add(kind);

    /// <summary>Gives the arrows of one kind the picture of another kind. </summary>
    public void SetLook(ENavigationType kind, ENavigationType look) => _looks[kind] = look;

    public override void Update(float delta)
    {
        Arrows.Clear();
        foreach (var finder in _finders)
            if (finder() is { } arrow)
                Arrows.Add(IsOutside(arrow.Place) ? (FindEdge(arrow.Place.Value), arrow.Place) : arrow);
        Marks.Clear();
        // After the match, there is nowhere to go, and the arrows would cover the result.
        if (View.Sight.IsOver || View.Camera.Following?.Player is not { } followed)
            return;
        if (View.Flags.Chased is { } flag)
            Add(ENavigationType.kRugby, flag, View.Flags.Picture);
        if (Leader is var (find, sign, word) && find() is { } leader)
            Add(ENavigationType.kTopScoredPlayer, leader, sign, word);
        // The other arrows are tasks of the user's own player, so spectators don't see them.
        if (Core.MyPlayer is not { } me)
            return;
        if (me.HasFlag)
            foreach (var goal in Core.FlagBases)
                if (Core.TileAt(goal.Coordinate)?.NavigationInfo?.IsAlly(me.Team) == true)
                    Add(ENavigationType.kRugbyTouchDown, goal.Coordinate.Center, View.Flags.PictureOf(goal));
        if (View.IsZombieMatch && !me.HasZombiePolymorphBuff && CountHumans() <= Core.GameModeConfig.VaccineNavigationUserCount)
            foreach (var item in View.Items.Lying)
                if (View.Items.IsVaccine(item))
                    Add(ENavigationType.kVaccine, item.Coordinate.Center, View.Items.SpriteOf(item.ItemID));
        if (!View.IsZombieMatch || me.HasZombiePolymorphBuff)
            foreach (var uid in _targets)
                if (View.Players.Find(uid) is { } target)
                    Add(ENavigationType.kTargetUser, target.Motion.Position, View.Players.Sprites.Teams[View.ColorOf(target.Player)]);
    }

    public override void Draw(in Painter painter)
    {
        foreach (var (tip, place) in Arrows)
            if (IsOutside(place) && Vector2.Normalize(place.Value - tip) is var way)
                painter.AboveFrame().InFront().Put(_arrow, tip + way * (0.35f + 0.07f * MathF.Sin(View.Time * FloatingSpeed)), Depth.Signs, order: 10,
                    turn: float.RadiansToDegrees(MathF.Atan2(way.Y, way.X)) + 90);
            else
                painter.AboveFrame().InFront().Put(_arrow, Float(tip), Depth.Signs, order: 10);
        if (View.Camera.Following is { } follower && View.Players.ShowsSigns)
            foreach (var (_, place, sign, word) in Marks)
                if (IsOutside(place))
                    Point(painter.AboveFrame(), FindEdge(place), place - follower.Motion.Position, sign, word);
    }

    /// <summary>Returns the place to which the arrow at a point leads, or null if there is no arrow.</summary>
    public Vector2? FindTarget(Vector2 point)
    {
        foreach (var (tip, place) in Arrows)
            if (place != null && (IsOutside(place) ? Vector2.Distance(tip, point) < Reach : AreaOf(tip).Contains(point)))
                return place;
        if (View.Camera.Following != null && View.Players.ShowsSigns)
            foreach (var (_, place, _, _) in Marks)
                if (IsOutside(place) && Vector2.Distance(FindEdge(place), point) < Reach)
                    return place;
        return null;
    }

    /// <summary>Returns the free place at the edge of the screen from which an arrow points to the target.</summary>
    public Vector2 FindEdge(Vector2 target)
    {
        var (seen, from) = (View.Camera.Window, View.Camera.Following!.Motion.Position);
        var way = target - from;
        var at = from + way * MathF.Min(ShareTo(from.X, way.X, seen.Left, seen.Right), ShareTo(from.Y, way.Y, seen.Bottom, seen.Top));
        return Vector2.Clamp(at, new(seen.Left + FromEdge, seen.Bottom + FromEdge), new(seen.Right - FromEdge, seen.Top - FromEdge));
    }

    /// <summary>Whether a place is outside the visible part of the board, so that its arrow stands at the edge.</summary>
    private bool IsOutside([NotNullWhen(true)] Vector2? place) => place is { } target
        && View.Camera is { Following.Motion.Position: var from, Window: var seen } && seen.Contains(from) && !seen.Contains(target);

    private Vector2 Float(Vector2 tip) => tip + new Vector2(0, (1 + MathF.Cos(View.Time * FloatingSpeed)) * FloatingPower);

    private Rect AreaOf(Vector2 tip) => _arrow is { Bounds: var area } ? area with { X = area.X + tip.X, Y = area.Y + tip.Y } : default;

    private int CountHumans()
    {
        var humans = 0;
        foreach (var player in Core.Players)
            humans += player.HasZombiePolymorphBuff || player.State is Player.PlayerDeadState ? 0 : 1;
        return humans;
    }

    private void Add(ENavigationType kind, Vector2 place, Sprite? sign, TextLayout? word = null)
    {
        if (!_off.Contains(kind))
            Marks.Add((kind, place, _looks.GetValueOrDefault(kind, kind) is var look && look == kind ? sign : SignOf(look), word));
    }

    private Sprite? SignOf(ENavigationType look) => look switch
    {
        ENavigationType.kTopScoredPlayer => Pictures.Hud("crown"),
        ENavigationType.kVaccine => Art.Item("vaccine"),
        ENavigationType.kTargetUser => View.Players.Sprites.Arrow,
        ENavigationType.kRugby => View.Flags.Picture,
        ENavigationType.kRugbyTouchDown when Core.FlagBases.Count > 0 => View.Flags.PictureOf(Core.FlagBases[0]),
        _ => null,
    };

    private void Point(in Painter painter, Vector2 at, Vector2 way, Sprite? sign, TextLayout? word)
    {
        var seen = View.Camera.Window;
        at += Vector2.Normalize(way) * 0.07f * MathF.Sin(View.Time * 6);
        painter.Put(_pointer, at, Depth.Signs, order: 8, turn: float.RadiansToDegrees(MathF.Atan2(way.Y, way.X)) - 90);
        if (word is { Size.X: var width })
            painter.Write(word, new(Math.Clamp(at.X, seen.Left + width / 2, seen.Right - width / 2), at.Y + (way.Y > 0 ? -WordAway : WordAway)));
        if (sign == null)
            return;
        var scale = SignSize / MathF.Max(sign.Size.X, sign.Size.Y) * (sign.Size.X > SignSize ? 1.35f : 0.8f);
        painter.Put(sign, at - sign.Bounds.Center * scale, Depth.Signs, order: 9, scale: scale);
    }

    private static float ShareTo(float from, float way, float low, float high) =>
        way > 0 ? (high - from) / way : way < 0 ? (low - from) / way : float.PositiveInfinity;
}
