using System.Numerics;
using Kiv.Client.Util;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;

namespace Kiv.Client.View.Modes;

/// <summary>Zones to hold: in the colour of whoever holds them, filling with the colour of whoever takes them.</summary>
public sealed class ZonePart : MatchPart
{
    private const float EdgeWidth = 0.12f;
    private const float Floor = Depth.Marks + 0.1f;

    private static readonly Color Neutral = Color.Parse("#FFC24B");

    private readonly IReadOnlyList<StZone> _zones;
    private readonly ZoneStateEventData?[] _states;
    private readonly Sprite?[] _teams = MatchArt.LoadAll("Ingame/mark/team", MatchArt.TeamCount);

    public ZonePart(MatchView view) : base(view)
    {
        _zones = Core.DominionInfo?.Zones ?? [];
        _states = new ZoneStateEventData?[_zones.Count];
        Listen<ZoneStateEventData>(state => _states[state.Zone] = state);
    }

    public override void Draw(in Painter painter)
    {
        for (var i = 0; i < _zones.Count; i++)
        {
            var zone = _zones[i];
            var area = Rect.Between(new Vector2(zone.LeftBottom.X, zone.LeftBottom.Y), new Vector2(zone.RightTop.X + 1, zone.RightTop.Y + 1));
            var (holder, challenger, taken) = (_states[i]?.Holder ?? -1, _states[i]?.Challenger ?? -1, Taken(_states[i]));
            painter.Fill(area, ColorOf(holder).WithAlpha(holder < 0 ? 0.25f : 0.4f), Floor, 0);
            if (taken > 0)
                painter.Fill(area with { Height = area.Height * taken }, ColorOf(challenger).WithAlpha(0.55f), Floor, 1);
            painter.Frame(area, EdgeWidth, Color.Lerp(ColorOf(holder), Color.White, 0.45f), Floor, 2);
            if (holder >= 0)
                painter.Put(_teams[MatchArt.Team(holder)], area.Center, new Vector2(4), Depth.Marks, 9, 0, new Look(Color.White.WithAlpha(0.8f)));
        }
    }

    private float Taken(ZoneStateEventData? state) =>
        state == null || state.Challenger < 0 || state.Challenger == state.Holder || Core.DominionInfo is not { SeizeTime: > 0 } info
            ? 0 : Math.Clamp((Core.CurrentTimestamp - (float)state.EventTimestamp) / info.SeizeTime, 0, 1);

    private static Color ColorOf(int team) => team < 0 ? Neutral : GraphicConstant.Instance.InGameUITeamColors.GetOrDefault(team, Color.White);
}
