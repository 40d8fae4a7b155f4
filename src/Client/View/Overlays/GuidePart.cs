using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;

namespace Kiv.Client.View.Overlays;

/// <summary>Arrows at the edge of the picture towards what lies beyond it: the flag, one's goal, marked players, and whatever others add.</summary>
public sealed class GuidePart : MatchPart
{
    /// <summary>Cells kept from the edge: more above, where the timer is.</summary>
    private static readonly Vector2 Margin = new(0.7f, 1.1f);

    private readonly Sprite? _arrow = MatchArt.Load("Ingame/mark/danger_arrow");
    private readonly Sprite?[] _teams = MatchArt.LoadAll("Ingame/mark/team", MatchArt.TeamCount);
    private readonly HashSet<uint> _targets = [];

    public GuidePart(MatchView view) : base(view) => Listen<TargetNavigationChangedEventData>(change =>
    {
        if (!change.Include)
            _targets.Remove(change.TargetUid);
        else if (View.Players.Find(change.TargetUid) != null)
            _targets.Add(change.TargetUid);
    });

    /// <summary>Places to point to beside the match's own, with the picture that says what is there.</summary>
    public Dictionary<object, (Func<Vector2?> Place, Sprite? Sign)> Others { get; } = [];

    public override void Draw(in Painter painter)
    {
        if (View.Camera.Following is not { } follower)
            return;
        var (from, me) = (follower.Motion.Position, follower.Player);
        foreach (var goal in Core.FlagBases)
            if (me.HasFlag && goal.IsAlly(me.Team))
                Point(painter, from, goal.Coordinate.Center, _teams[MatchArt.Team(me.Team)], 3);
        if (Core.FlagBases.Count > 0 && !me.HasFlag && FindFlag() is { } flag)
            Point(painter, from, flag, View.Flags.Picture, 0.8f);
        foreach (var uid in _targets)
            if (uid != me.UID && View.Players.Find(uid) is { IsVisible: true } target)
                Point(painter, from, target.Motion.Position, _teams[MatchArt.Team(target.Player.Team)], 3);
        foreach (var (place, sign) in Others.Values)
            if (place() is { } point)
                Point(painter, from, point, sign, 0.8f);
    }

    /// <summary>Where it lies, or who carries it.</summary>
    private Vector2? FindFlag()
    {
        foreach (var player in View.Players.All)
            if (player.Player.HasFlag)
                return player.Motion.Position;
        foreach (var tile in Core.AllTiles)
            if (tile.Find<FlagItemObject>() != null)
                return tile.Coordinate.Center;
        return null;
    }

    private void Point(in Painter painter, Vector2 from, Vector2 to, Sprite? sign, float scale)
    {
        var seen = View.Camera.Camera.Area;
        if (seen.Contains(to))
            return;
        var inner = Rect.Between(seen.Min + Margin, seen.Max - Margin);
        var way = to - from;
        // Along the line to the target as far as it stays inside.
        var share = MathF.Min(ShareTo(from.X, way.X, inner.Left, inner.Right), ShareTo(from.Y, way.Y, inner.Bottom, inner.Top));
        var at = from + way * Math.Clamp(share, 0, 1);
        var turn = float.RadiansToDegrees(MathF.Atan2(way.Y, way.X)) - 90;
        var pulse = 0.08f * MathF.Sin(View.Time * 6);
        painter.Put(_arrow, at + Vector2.Normalize(way) * (0.42f + pulse), Depth.Signs, order: 4, scale: 1.2f, turn: turn);
        painter.Put(sign, at, Depth.Signs, order: 5, scale: scale);
    }

    private static float ShareTo(float from, float way, float low, float high) =>
        way > 0 ? (high - from) / way : way < 0 ? (low - from) / way : float.PositiveInfinity;
}
