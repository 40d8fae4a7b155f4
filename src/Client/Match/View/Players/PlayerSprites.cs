using System.Numerics;
using Kiv.Engine.Drawing;

namespace Kiv.Client.Match;

/// <summary>The flat pictures around the players. All players share them.</summary>
public sealed class PlayerSprites
{
    private readonly Sprite? _help = MatchArt.Load("Ingame/effect/heart");
    private readonly Sprite? _pop = MatchArt.Load("Ingame/mark/pop");

    public Sprite? Ring { get; } = MatchArt.Load("Ingame/mark/own_ring");
    public Sprite? Arrow { get; } = MatchArt.Load("Ingame/mark/own_arrow");
    public Sprite? Way { get; } = MatchArt.Load("Ingame/mark/danger_arrow");
    public Sprite? NamePlate { get; } = MatchArt.Load("Ingame/mark/name_plate");
    public Sprite? Cloud { get; } = MatchArt.Load("Ingame/mark/cloud");
    public Sprite? Star { get; } = MatchArt.Load("Ingame/effect/star");
    public Sprite? SkillReady { get; } = MatchArt.Load("Ingame/mark/skill_ready");
    public Sprite? SkillDim { get; } = MatchArt.Load("Ingame/mark/skill_dim");
    public Sprite? PingMedium { get; } = MatchArt.Load("Ingame/mark/ping_medium");
    public Sprite? PingBad { get; } = MatchArt.Load("Ingame/mark/ping_bad");

    /// <summary>The frames for the first, second and third place.</summary>
    public Sprite?[] Ranks { get; } = MatchArt.LoadAll("Ingame/mark/rank", 3);
    public Sprite?[] Balls { get; } = MatchArt.LoadAll("Ingame/bubble/ball", MatchArt.TeamCount);
    public Sprite?[] Teams { get; } = MatchArt.LoadAll("Ingame/mark/team", MatchArt.TeamCount);

    /// <summary>Draws a mark above a trapped player. It shows whether a touch frees this player or pops them.</summary>
    public void DrawTouchMark(in Painter painter, Vector2 at, bool isFriend, MatchView view) =>
        painter.Put(isFriend ? _help : _pop, at + new Vector2(0, 0.1f), Depth.Signs, scale: 1.1f * (1 + 0.15f * MathF.Sin(view.Time * 9)));
}
