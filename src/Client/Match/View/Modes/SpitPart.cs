using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the blocks that spit out bubbles and shake before they do, and marks the cells where these bubbles will land. It also draws the
/// doors that appear only for a while and only for some players.
/// </summary>
public sealed class SpitPart : MatchPart
{
    private readonly Sprite? _mark = MatchArt.Load("Ingame/mode/spit_mark");
    private readonly HashSet<uint> _trembling = [];
    private readonly List<(StCellCoord Cell, float Time)> _landings = [];
    private readonly HashSet<StCellCoord> _openDoors = [];

    public SpitPart(MatchView view) : base(view)
    {
        Listen<ReadySpitBubbleEventData>(OnReady);
        Listen<CancelSpitBubbleEventData>(cancel => _trembling.Remove(cancel.TargetUID));
        Listen<FireSpitBubbleEventData>(OnFire);
        Listen<ZombieWarpStateChangedEventData>(door => _ = door.IsVisible ? _openDoors.Add(door.Coord) : _openDoors.Remove(door.Coord));
    }

    /// <summary>The cells on which bubbles will land, with the match time at which they do.</summary>
    public IReadOnlyList<(StCellCoord Cell, float Time)> Landings => _landings;

    public IReadOnlySet<StCellCoord> OpenDoors => _openDoors;
    public Sprite? DoorPicture => field ??= Art.Object("exit");

    public bool IsClosedDoor(TileObject block) => (block.Specialty & EMapObjectSpecialty.kZombieWarp) != 0 && !_openDoors.Contains(block.Coordinate);

    public override void Update(float delta)
    {
        foreach (var uid in _trembling)
            View.Objects.Shake(uid);
        for (var i = _landings.Count - 1; i >= 0; i--)
            if (_landings[i].Time <= Core.CurrentTime)
                _landings.RemoveAt(i);
    }

    public override void Draw(in Painter painter)
    {
        foreach (var (cell, time) in _landings)
            painter.Put(_mark, cell.Center, Depth.Marks, order: 3, scale: 1 + 0.25f * MathF.Min(1, time - Core.CurrentTime));
    }

    private void OnReady(ReadySpitBubbleEventData ready)
    {
        if (!View.IsRecent(ready))
            return;
        _trembling.UnionWith(ready.TargetUID);
        View.PlaySound("clover_spout_ready");
    }

    private void OnFire(FireSpitBubbleEventData fire)
    {
        _trembling.Remove(fire.TargetUID);
        if (!View.IsRecent(fire) || Core.GetTileObject<TileObjectBase>(fire.TargetUID) is not { } spitter)
            return;
        View.PlaySound("clover_spout_fire", spitter.Coordinate.Center);
        _landings.Add((fire.TargetCoord, Core.CurrentTime + fire.Duration));
        // The bubble stays in the block until shortly before it has to land.
        var seconds = MathF.Min(Core.GameModeConfig.CloverSpoutBubbleDelay * 0.001f, fire.Duration);
        var picture = View.Bubbles.SkinOf(fire.BubbleItemId) ?? Art.Picture("Ingame/bubble/ball");
        View.Items.Throw(picture, spitter.Coordinate.Center, fire.TargetCoord.Center, seconds, delay: fire.Duration - seconds);
    }
}
