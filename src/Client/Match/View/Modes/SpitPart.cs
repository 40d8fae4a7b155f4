using Kiv.Engine.Drawing;
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;

namespace Kiv.Client.Match;

/// <summary>
/// Draws the blocks that spit out bubbles: they shake before it, and jump with it. It also draws the doors that appear only for a while and
/// only for some players.
/// </summary>
public sealed class SpitPart : MatchPart
{
    private readonly HashSet<uint> _trembling = [];
    private readonly HashSet<StCellCoord> _openDoors = [];

    public SpitPart(MatchView view) : base(view)
    {
        Listen<ReadySpitBubbleEventData>(OnReady);
        Listen<CancelSpitBubbleEventData>(cancel => _trembling.Remove(cancel.TargetUID));
        Listen<FireSpitBubbleEventData>(OnFire);
        Listen<ZombieWarpStateChangedEventData>(door => _ = door.IsVisible ? _openDoors.Add(door.Coord) : _openDoors.Remove(door.Coord));
    }

    public IReadOnlySet<StCellCoord> OpenDoors => _openDoors;
    public Sprite? DoorPicture => field ??= Art.Object("exit");

    public bool IsClosedDoor(TileObject block) => (block.Specialty & EMapObjectSpecialty.kZombieWarp) != 0 && !_openDoors.Contains(block.Coordinate);

    public override void Update(float delta)
    {
        foreach (var uid in _trembling)
            View.Objects.Shake(uid);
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
        View.Objects.Hop(fire.TargetUID);
        View.PlaySound("clover_spout_fire", spitter.Coordinate.Center);
        // The bubble stays in the block until shortly before it has to land.
        var seconds = MathF.Min(Core.GameModeConfig.CloverSpoutBubbleDelay * 0.001f, fire.Duration);
        var picture = View.Bubbles.SkinOf(fire.BubbleItemId) ?? Art.Picture("Ingame/bubble/ball");
        View.Items.Throw(picture, spitter.Coordinate.Center, fire.TargetCoord.Center, seconds, delay: fire.Duration - seconds);
    }
}
