using System.Numerics;
using Kiv.Client.View.Map;
using Kiv.Client.View.Players;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Tables.Match;

namespace Kiv.Client.View.Modes;

/// <summary>Acorns and balls that are carried home: over their carriers' heads, and in a heap on each goal.</summary>
public sealed class FlagPart : MatchPart
{
    /// <summary>Beyond these a heap only grows in the score.</summary>
    private const int LargestHeap = 6;

    private const int BallItemId = 3091;
    private const int Ball = 2;
    private const float ShineSeconds = 1.5f;

    private readonly Sprite? _flag;
    private readonly Sprite? _arrow = MatchArt.Load("Ingame/mark/own_arrow");
    private readonly Sprite?[] _bases = MatchArt.LoadAll("Ingame/mode/base", MatchArt.TeamCount);
    private readonly bool _isBall;
    private PlayerView? _shining;
    private float _shineLeft;

    public FlagPart(MatchView view) : base(view)
    {
        _isBall = GameModesTable.GetTableRow((int)Core.CurrentGameMode)?.FlagVisualType == Ball;
        _flag = view.Items.SpriteOf(FlagItemId);
        Listen<FlagBaseStateChangedEventData>(OnGoal);
        Listen<PlayerFlagStateChangedEventData>(OnCarrier);
    }

    /// <summary>The item whose picture a flag takes in this mode.</summary>
    public int FlagItemId => _isBall ? BallItemId : ItemObject.FlagItemID;

    public Sprite? Picture => _flag;

    public override void Update(float delta)
    {
        if (_shining != null && (_shineLeft -= delta) <= 0)
            Shine(null);
    }

    public override void Draw(in Painter painter)
    {
        foreach (var player in View.Players.All)
            if (player.Player.HasFlag && player.IsVisible)
                painter.Put(_flag, player.Head + new Vector2(0, 0.35f + 0.04f * MathF.Sin(View.Time * 5)), Depth.Signs, scale: 0.9f);
        foreach (var goal in Core.FlagBases)
            Draw(painter, goal);
    }

    private void Draw(in Painter painter, CaptureTheFlag.BaseInfo goal)
    {
        var (at, z) = (goal.Coordinate.Center, Depth.Object(goal.Coordinate.Y));
        painter.Put(_bases[MatchArt.Team(goal.TeamID)], at, z, order: -1);
        for (var i = 0; !_isBall && i < Math.Min(goal.FlagCount, LargestHeap); i++)
            painter.Put(_flag, at + new Vector2((i % 3 - 1) * 0.24f, i / 3 * 0.24f - 0.1f), z, order: i, scale: 0.6f);
        if (Core.MyPlayer is { HasFlag: true } me && goal.IsAlly(me.Team))
            painter.Put(_arrow, at + new Vector2(0, 0.75f + 0.12f * MathF.Sin(View.Time * 6)), Depth.Signs, scale: 1.6f);
    }

    /// <summary>Everybody is to notice who has the ball now.</summary>
    private void OnCarrier(PlayerFlagStateChangedEventData carrier)
    {
        if (_isBall)
            Shine(carrier.HasFlag ? View.Players.Find(carrier.Player.UID) : null);
    }

    private void Shine(PlayerView? carrier)
    {
        _shining?.Glow.ClearMark();
        _shining = carrier;
        _shineLeft = Core.GameModeConfig.RugbyEmphasizeDurationMs is > 0 and var milliseconds ? milliseconds * 0.001f : ShineSeconds;
        carrier?.Glow.SetMark(Color.White, 10);
    }

    private void OnGoal(FlagBaseStateChangedEventData goal)
    {
        if (goal.Player == null)
            return;
        View.PlaySound("flag_touchdown", goal.Coord.Center);
        View.Effects.Play(Effects.EEffect.FlagWarning, goal.Coord);
    }
}
