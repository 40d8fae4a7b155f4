using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the zones that teams try to hold. Each zone has a rope around it and a banner in the colour of its team. While another team takes
/// the zone, the banner fills with that team's colour.
/// </summary>
public sealed class ZonePart : MatchPart
{
    private const float RopeWidth = 0.1f;
    private const float InkWidth = 0.04f;
    private const float Floor = Depth.Marks + 0.1f;

    /// <summary>The distance between two white stripes of the rope, in cells.</summary>
    private const float Stripes = 0.5f;

    private static readonly Color Ink = Color.Parse("#2E2460");

    private readonly IReadOnlyList<StZone> _zones;
    private readonly ZoneStateEventData?[] _states;
    private readonly Sprite?[] _banners = MatchArt.LoadAll("Ingame/mode/banner", MatchArt.TeamCount);
    private readonly Sprite? _freeBanner = MatchArt.Load("Ingame/mode/banner_any");
    private readonly Sprite? _buoy = MatchArt.Load("Ingame/mode/buoy");

    public ZonePart(MatchView view) : base(view)
    {
        _zones = Core.DominionInfo?.Zones ?? [];
        _states = new ZoneStateEventData?[_zones.Count];
        Listen<ZoneStateEventData>(OnZoneState);
    }

    public int Count => _zones.Count;

    public Rect AreaOf(int zone) =>
        Rect.Between(new Vector2(_zones[zone].LeftBottom.X, _zones[zone].LeftBottom.Y), new Vector2(_zones[zone].RightTop.X + 1, _zones[zone].RightTop.Y + 1));

    public Color ColorOf(int zone) => ColorOfTeam(HolderOf(zone));

    public Sprite? BannerOf(int zone) => HolderOf(zone) is >= 0 and var team ? _banners[View.TeamColorData.ColorOfTeam(team)] : _freeBanner;

    public override void Draw(in Painter painter)
    {
        for (var i = 0; i < Count; i++)
        {
            var (area, color, taken) = (AreaOf(i), ColorOf(i), Taken(_states[i]));
            painter.Fill(area, color.WithAlpha(HolderOf(i) < 0 ? 0.2f : 0.38f), Floor, 0);
            if (taken > 0)
                painter.Fill(area with { Height = area.Height * taken }, ColorOfTeam(_states[i]!.Challenger).WithAlpha(0.55f), Floor, 1);
            DrawRope(painter, area, color);
            // The banner has the depth of the floor, so that it doesn't hide players in the zone.
            painter.Put(BannerOf(i), area.Center - new Vector2(0, 0.3f), Floor, order: 6, turn: 3 * MathF.Sin(View.Time * 3 + i));
        }
    }

    private void OnZoneState(ZoneStateEventData state)
    {
        var before = HolderOf(state.Zone);
        _states[state.Zone] = state;
        if (before == state.Holder || View.Watcher?.Team is not { } own)
            return;
        if (state.Holder == own)
            View.PlaySound("score");
        else if (before == own)
            View.PlaySound("room-unready");
    }

    private int HolderOf(int zone) => _states[zone]?.Holder ?? -1;

    private void DrawRope(in Painter painter, Rect area, Color color)
    {
        var rope = area.Grow(RopeWidth / 2);
        painter.Frame(rope.Grow(InkWidth), RopeWidth + 2 * InkWidth, Ink, Floor, 2);
        painter.Frame(rope, RopeWidth, color, Floor, 3);
        for (var x = area.Left + Stripes / 2; x < area.Right; x += Stripes)
            foreach (var y in (ReadOnlySpan<float>)[area.Bottom, area.Top])
                painter.Fill(Rect.Around(new Vector2(x, y), new Vector2(Stripes / 2, RopeWidth)), Color.White, Floor, 4);
        for (var y = area.Bottom + Stripes / 2; y < area.Top; y += Stripes)
            foreach (var x in (ReadOnlySpan<float>)[area.Left, area.Right])
                painter.Fill(Rect.Around(new Vector2(x, y), new Vector2(RopeWidth, Stripes / 2)), Color.White, Floor, 4);
        foreach (var corner in (ReadOnlySpan<Vector2>)[area.Min, area.Max, new(area.Left, area.Top), new(area.Right, area.Bottom)])
            painter.Put(_buoy, corner, Vector2.One, Floor, 5, 0, new Look(color));
    }

    private float Taken(ZoneStateEventData? state) =>
        state == null || state.Challenger < 0 || state.Challenger == state.Holder || Core.DominionInfo is not { SeizeTime: > 0 } info
            ? 0 : Math.Clamp((Core.CurrentTimestamp - (float)state.EventTimestamp) / info.SeizeTime, 0, 1);

    private Color ColorOfTeam(int team) => team < 0 ? MatchArt.Nobodys : GraphicConstant.Instance.GetTeamColor(View.TeamColorData.ColorOfTeam(team));
}
