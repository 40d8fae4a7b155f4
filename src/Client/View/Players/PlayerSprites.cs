/*
 * Loads the pictures once, when it is constructed; PlayerPart makes a single instance and hands it
 * to each PlayerView it creates. A sprite may be null, so code that reads its size has to check
 * first, as PlayerSign does with Soft.
 */
using Kiv.Client.View.Map;
using Kiv.Engine.Drawing;

namespace Kiv.Client.View.Players;

/// <summary>Flat pictures round the players, shared by all.</summary>
public sealed class PlayerSprites
{
    public Sprite? TrapShadow { get; } = MatchArt.Load("Ingame/bubble/trap_shadow");
    public Sprite? TrapBack { get; } = MatchArt.Load("Ingame/bubble/trap_back");
    public Sprite? TrapFront { get; } = MatchArt.Load("Ingame/bubble/trap_front");
    public Sprite? Ring { get; } = MatchArt.Load("Ingame/mark/own_ring");
    public Sprite? Arrow { get; } = MatchArt.Load("Ingame/mark/own_arrow");
    public Sprite? Heart { get; } = MatchArt.Load("Ingame/effect/heart");
    public Sprite? Pop { get; } = MatchArt.Load("Ingame/effect/splash");
    public Sprite? Cloud { get; } = MatchArt.Load("Ingame/effect/puff");
    public Sprite? Soft { get; } = MatchArt.Load("Ingame/effect/soft");
    public Sprite? Star { get; } = MatchArt.Load("Ingame/effect/star");
    /// <summary>
    /// Like Teams, this has MatchArt.TeamCount entries; PlayerSign picks from Teams by
    /// MatchArt.Team, not by the raw team.
    /// </summary>
    public Sprite?[] Balls { get; } = MatchArt.LoadAll("Ingame/bubble/ball", MatchArt.TeamCount);
    public Sprite?[] Teams { get; } = MatchArt.LoadAll("Ingame/mark/team", MatchArt.TeamCount);
}
