using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Tables.Config;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the acorns and balls that players carry home: on the board, above the players who carry them, and as a stack on each goal.
/// </summary>
public sealed class FlagPart : MatchPart
{
    /// <summary>In cells. Each flag on a goal lies so much higher than the one below it.</summary>
    private const float StackOffset = 0.32f;

    /// <summary>The space that a carried flag needs between its middle and the upper edge of the view, in cells.</summary>
    private const float FlagRoom = 0.58f;

    private const float ShineSeconds = 1.5f;

    /// <summary>In seconds. A flag that returns to the board sooner than this returns without a warning.</summary>
    private const float WarningLead = 0.5f;

    private readonly Sprite? _arrow = JOVResources.Load<Sprite>("UI/Tutorial/arrow");
    private readonly Sprite? _ring = MatchArt.Load("Ingame/mode/drop_mark");
    private readonly Sprite?[] _bases = MatchArt.LoadAll("Ingame/mode/base", MatchArt.TeamCount);
    private readonly Sprite? _anyBase = MatchArt.Load("Ingame/mode/base_any");
    private readonly Dictionary<StCellCoord, int> _counts = [];
    private readonly HashSet<uint> _returning = [];
    private PlayerView? _shining;
    private float _shineLeft;

    private readonly HashSet<uint> _seen = [];
    private Player? _chasedCarrier;
    private ItemObject? _chasedFlag;

    public FlagPart(MatchView view) : base(view)
    {
        Listen<FlagBaseStateChangedEventData>(OnGoal);
        Listen<PlayerFlagStateChangedEventData>(OnCarrier);
        Listen<PublishItemEventData>(OnPublish);
    }

    public Sprite? Picture => View.Items.SpriteOf(ItemObject.FlagItemID);

    /// <summary>The position of the flag to which an arrow points: the one that last appeared on the board, or that another player took last.</summary>
    public Vector2? Chased => _chasedCarrier != null ? View.Players.Find(_chasedCarrier.UID)?.Motion.Position
        : _chasedFlag != null && View.Items.Lying.Contains(_chasedFlag) ? _chasedFlag.Coordinate.Center : null;

    /// <summary>Whether a flag that appears now comes back after a goal. All others were dropped by a player.</summary>
    public bool IsReturning(uint uid) => _returning.Contains(uid);

    public Sprite? PictureOf(CaptureTheFlag.BaseInfo goal) => goal.TeamID < 0 ? _anyBase : _bases[View.TeamColorData.ColorOfTeam(goal.TeamID)];

    /// <summary>Players hold a flag over their heads. Near the upper edge of the view they hold it lower, so that it stays visible.</summary>
    public Vector2 PlaceOn(PlayerView player)
    {
        var (top, lowest) = (player.Head + new Vector2(0, PlayerSign.FlagY), player.Place.Y);
        return top with { Y = MathF.Min(top.Y, MathF.Max(lowest, View.Camera.FreeTopAt(top.X) - FlagRoom)) };
    }

    public override void Update(float delta)
    {
        if (_shining != null && (_shineLeft -= delta) <= 0)
            Shine(null);
        foreach (var item in View.Items.Lying)
            if (item.ItemID == ItemObject.FlagItemID && _seen.Add(item.UID))
                (_chasedCarrier, _chasedFlag) = (null, item);
    }

    public override void Draw(in Painter painter)
    {
        var bob = MathF.Sin(View.Time * 6);
        foreach (var player in View.Players.All)
            if (player.Player.HasFlag && player.IsVisible)
                painter.Put(Picture, PlaceOn(player) + new Vector2(0, 0.04f * bob), Depth.Signs, order: 2, scale: 1.1f);
        foreach (var item in View.Items.Lying)
            if (item.ItemID == ItemObject.FlagItemID)
                painter.Put(_ring, item.Coordinate.Center, Depth.Marks, order: 3, scale: 1.3f + 0.08f * bob, turn: View.Time * 40);
        for (var i = 0; i < Core.FlagBases.Count; i++)
            Draw(painter, Core.FlagBases[i], bob);
    }

    private void Draw(in Painter painter, CaptureTheFlag.BaseInfo goal, float bob)
    {
        var (at, z) = (goal.Coordinate.Center, Depth.Object(goal.Coordinate.Y));
        painter.Put(PictureOf(goal), at, z, order: -1, scale: 1.15f);
        var count = View.Items.FlagIsBall ? Math.Min(goal.FlagCount, 1) : goal.FlagCount;
        for (var i = 0; i < count; i++)
            painter.Put(Picture, at + new Vector2(0, i * StackOffset - 0.05f), z, order: i, scale: 0.6f);
        if (Core.MyPlayer is { HasFlag: true } carrier && goal.IsAlly(carrier.Team))
            painter.Put(_arrow, at + new Vector2(0, 0.9f + 0.1f * bob), Depth.Signs, scale: 0.8f);
    }

    /// <summary>Lets the arrow point to the player who has just taken a flag, and highlights them if it is the ball.</summary>
    private void OnCarrier(PlayerFlagStateChangedEventData carrier)
    {
        if (carrier.Player.IsMe || !carrier.HasFlag && carrier.Player == _chasedCarrier)
            (_chasedCarrier, _chasedFlag) = (null, null);
        else if (carrier.HasFlag && View.Camera.Following is { } followed && followed.Player != carrier.Player)
            _chasedCarrier = carrier.Player;
        if (View.Items.FlagIsBall && (carrier.HasFlag || carrier.Player == _shining?.Player))
            Shine(carrier.HasFlag ? View.Players.Find(carrier.Player.UID) : null);
    }

    private void Shine(PlayerView? carrier)
    {
        _shining?.Glow.ClearMark();
        _shining = carrier;
        _shineLeft = Core.GameModeConfig.RugbyEmphasizeDurationMs is > 0 and var milliseconds ? milliseconds * 0.001f : ShineSeconds;
        var color = ConfigGlobalTable.GetInt("Rugby:EmphasizeColorIndex", fallback: -1);
        carrier?.Glow.SetMark(GraphicConstant.Instance.EmphasizeColorPreset.GetOrDefault(color, Color.White), speed: 10, power: 10);
    }

    private void OnPublish(PublishItemEventData published)
    {
        foreach (var item in published.PublishItemList)
            if (item.ItemID == ItemObject.FlagItemID && item.TimeToPublish - Core.CurrentTime >= WarningLead)
            {
                View.Effects.Play(EEffect.FlagWarning, item.Coordinate);
                View.PlaySound("flag_regen");
                _returning.Add(item.ItemUID);
            }
    }

    /// <summary>Plays the sound of a goal, which is heard on the whole board.</summary>
    private void OnGoal(FlagBaseStateChangedEventData goal)
    {
        var hasGrown = goal.FlagCount > _counts.GetValueOrDefault(goal.Coord);
        _counts[goal.Coord] = goal.FlagCount;
        // A record without a scorer tells a player who has just joined how many flags were there before.
        if (goal.Player == null || (!hasGrown && !View.Items.FlagIsBall))
            return;
        View.PlaySound("flag_touchdown");
        View.Effects.Play(EEffect.Touchdown, goal.Coord);
    }
}
