using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Text;

namespace Kiv.Client.Match;

/// <summary>The flat pictures around the players. All players share them.</summary>
public sealed class PlayerSprites
{
    private readonly TextLayout _help = CreateCall("INGAMEUI:WORD_HELP", Color.Parse("#A9F09B"));
    private readonly TextLayout _pop = CreateCall("INGAMEUI:WORD_POP", Color.Parse("#FF8F9A"));

    private readonly Sprite? _plate = MatchArt.Load("Ingame/mark/name_plate");

    public Sprite? Ring { get; } = MatchArt.Load("Ingame/mark/own_ring");
    public Sprite? Arrow { get; } = MatchArt.Load("Ingame/mark/own_arrow");
    public Sprite? Way { get; } = MatchArt.Load("Ingame/mark/danger_arrow");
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

    /// <summary>Draws the call above a trapped player. It says whether a touch frees this player or pops them.</summary>
    public void DrawTouchCall(in Painter painter, Vector2 at, bool isFriend, MatchView view)
    {
        var call = isFriend ? _help : _pop;
        painter.Write(call, at + new Vector2(view.Camera.ShiftInside(at.X, call.Size.X), 0.1f), scale: 1 + 0.1f * MathF.Sin(view.Time * 9));
    }

    /// <summary>Draws the left and the right end of a long picture, so that the ends of the plate stay round at any width.</summary>
    public void DrawPlate(in Painter painter, Vector2 middle, float width, Color color)
    {
        if (_plate is not { Bounds: var all })
            return;
        var half = width / 2 + 0.1f;
        var shift = new Vector2(all.Width / 2 - half, 0);
        painter.PutPart(_plate, all with { Width = half }, default, middle + shift, Vector2.One, Depth.Signs, -1, 0, color);
        painter.PutPart(_plate, all with { X = all.Right - half, Width = half }, default, middle - shift, Vector2.One, Depth.Signs, -1, 0, color);
    }

    private static TextLayout CreateCall(string key, Color color) =>
        new() { Align = TextAlign.Center, Style = NameTag.Style with { Size = 0.3f, Color = color }, Text = I18N.Get(key) };
}
