/*
 * Turns kick requests into slides along a straight line of cells. KickBubbleSystem collects
 * requests from events, and in Update it looks for the farthest reachable tile of each. A refused
 * kick gets its own fail event, while all the accepted ones share one result event.
 * KickedBubbleStateSystem collects those results and moves the bubbles between tiles in
 * PostUpdate. That event is the only link between the two, so the move relies on nothing but the
 * UIDs, cell, direction and timestamp in it.
 */
namespace Kiv.Simulation.Bubbles;

/// <summary>The judge of a match without a server. It decides how far a kicked bubble slides.</summary>
public sealed class KickBubbleSystem(GameCore core) : GameSystem(core)
{
    private const int LongestKick = 14;

    private readonly List<ReqKickBubbleEventData.StKickBubbleData> _kicks = [];

    public override ESystemOrder Order => ESystemOrder.kKickBubbleSystem;

    public override void Initailize() => Listen<ReqKickBubbleEventData>(kick => _kicks.AddRange(kick.KickBubbleDataList));

    public override void Update(float timeDelta)
    {
        if (_kicks.Count == 0)
            return;
        uint now = Core.CurrentTimestamp;
        List<ResKickBubbleEventData.KickedBubble> kicked = [];
        foreach (var kick in _kicks)
        {
            var bubble = kick.TargetBubble;
            if (FindKickBubbleDestTile(kick.Kicker, bubble, kick.ToDir) is not { } tile)
            {
                Core.Events.SendEvent(new KickBubbleFailEventData(kick.Kicker.UID, bubble.UID));
                continue;
            }
            bubble.ApplyKick(StCellCoord.CalcDistanceCoord(bubble.Coordinate, tile.Coordinate), Core);
            kicked.Add(new ResKickBubbleEventData.KickedBubble(
                kick.Kicker.UID, bubble.UID, tile.Coordinate, kick.ToDir, now));
        }
        _kicks.Clear();
        if (kicked.Count > 0)
            Core.Events.SendEvent(new ResKickBubbleEventData(kicked, now));
    }

    /// <summary>Returns the last tile that the bubble can reach, or null if it can't move.</summary>
    internal Tile? FindKickBubbleDestTile(Player kicker, Bubble bubble, EDirectionType direction)
    {
        Tile? destination = null;
        var cell = bubble.Coordinate;
        // The step comes before the checks, so the bubble's own cell is never tested. If the first
        // neighbour fails, the result stays null and the kick is refused.
        for (int i = 0; i < LongestKick; i++)
        {
            cell = cell.Offset(direction);
            if (Core.TileAt(cell) is not { CanPlaceBubble: true } tile || Core.IsOtherPlayerAt(kicker, cell, checkPassAir: false))
                break;
            // A tile that refuses the bubble still counts if the object in the way lets water
            // pass. If no blocking object is reported, the slide ends here.
            if (!tile.CanAdvanceInto(direction, 0, inTheAir: false, out var blocking)
                && blocking is not { CanPassWater: true })
            {
                break;
            }
            destination = tile;
            // Spikes end the slide, but their tile is already stored as the destination, so the
            // bubble stops on them and not before them.
            if (tile.HasSpikeAny)
                break;
        }
        return destination;
    }
}

/// <summary>Moves kicked bubbles to the cell that the judge has chosen. The view shows how they slide.</summary>
public sealed class KickedBubbleStateSystem(GameCore core) : GameSystem(core)
{
    private readonly List<ResKickBubbleEventData.KickedBubble> _kicked = [];

    public override ESystemOrder Order => ESystemOrder.kKickedBubbleStateSystem;

    public override void Initailize() =>
        Listen<ResKickBubbleEventData>(kicked => _kicked.AddRange(kicked.KickedBubbleList));

    public override void PostUpdate(float timeDelta)
    {
        foreach (var kicked in _kicked)
            Apply(kicked);
        _kicked.Clear();
    }

    private void Apply(ResKickBubbleEventData.KickedBubble kicked)
    {
        if (Core.GetTileObject<Bubble>(kicked.KickedBubbleUID) is not { } bubble)
            return;
        // Both tiles are looked up before anything changes, so a missing one leaves the bubble
        // where it was.
        if (Core.TileAt(kicked.DestCoord) is not { } to || Core.TileAt(bubble.Coordinate) is not { } from)
            return;
        Core.RemoveObjectFromTile(from, bubble, isRemoveInMatch: true);
        Core.AddObjectIntoTile(to, bubble);
        bubble.ApplyKick(StCellCoord.CalcDistanceCoord(from.Coordinate, to.Coordinate), Core);
        // The fuse starts again with its full time, however little was left before the kick.
        bubble.ExpireAfterInSec(Core, Core.GetBubbleExplodeTime());
        Core.InvokeTileObjectChange(bubble, ETileObjectChange.kBubbleKicked, kicked.EventTimestamp, kicked.ToDir);
        Core.PublishWarning(bubble, kicked.EventTimestamp);
        if (Core.GetPlayerByUID(kicked.KickerUID) != null)
            Core.PushViewTask(new PlayerViewKickAnimTask(kicked.KickerUID));
    }
}
