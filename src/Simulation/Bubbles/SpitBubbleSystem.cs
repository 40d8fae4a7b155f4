/*
 * Runs the timetable of the spouts. Each wave sits in two queues, one for its warning and one for
 * its throw, and PreUpdate handles at most one wave from each per tick. Only the heads are
 * checked, so the waves have to arrive in order of time. A throw becomes PlacedBubbleEventData,
 * the same event that answers a player's request. SpittedBubbleSystem follows the warnings and
 * cancels those that no such event has ended in time.
 */
namespace Kiv.Simulation.Bubbles;

/// <summary>
/// The judge of a match without a server. It lets the spouts of the map throw their waves of bubbles, and gives a warning shortly before.
/// </summary>
public sealed class SpitBubbleSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<GameCore.StSpoutWaveData> _toWarn = new();
    private readonly Queue<GameCore.StSpoutWaveData> _toFire = new();

    public override ESystemOrder Order => ESystemOrder.kSpitBubbleSystem;

    public override void Initailize()
    {
        Fill(Core.SpoutWaveData);
        Listen<ResetSpoutWaveEventData>(reset => Fill(reset.ResetSpoutWaveDataList));
    }

    public override void PreUpdate(float timeDelta)
    {
        var charge = Core.GameModeConfig.CloverSpoutChargeTime.MsToSec();
        if (_toWarn.TryPeek(out var next) && Core.CurrentTime >= GetTime(next) - charge)
            Warn(_toWarn.Dequeue(), charge);
        if (_toFire.TryPeek(out next) && Core.CurrentTime >= GetTime(next))
            Fire(_toFire.Dequeue());
    }

    /// <summary>
    /// The share counts back from the end: 0 is the end of the game and 1 the start of play. With a
    /// start at 5, an end at 185 and a share of 0.75, the wave comes at 50.
    /// </summary>
    private float GetTime(GameCore.StSpoutWaveData wave) => float.Lerp(Core.GameDuration, Core.PlayStart, wave.TimePct);

    /// <summary>
    /// Replaces the whole timetable, so waves that were still waiting are dropped.
    /// </summary>
    private void Fill(IReadOnlyList<GameCore.StSpoutWaveData> waves)
    {
        _toWarn.Clear();
        _toFire.Clear();
        foreach (var wave in waves)
        {
            _toWarn.Enqueue(wave);
            _toFire.Enqueue(wave);
        }
    }

    private void Warn(GameCore.StSpoutWaveData wave, float charge)
    {
        // The layer isn't known yet, so the spouts of all layers are warned. Those that Fire then
        // doesn't use are left for SpittedBubbleSystem to cancel.
        var spitters = wave.WaveBubbleList.Select(bubble => FindSpitter(bubble.Tag)?.UID ?? 0).Distinct().ToArray();
        Core.Events.SendEvent(new ReadySpitBubbleEventData(spitters, charge, Core.CurrentTimestamp));
    }

    /// <summary>Throws a wave. If the wave has several layers, one of them is picked at random.</summary>
    private void Fire(GameCore.StSpoutWaveData wave)
    {
        // Each layer has the same chance, however many bubbles it holds.
        var layers = wave.WaveBubbleList.Select(bubble => bubble.Layer).Distinct().ToArray();
        if (layers.Length == 0)
            return;
        var layer = layers[Core.Environment.Random.Next(layers.Length)];
        foreach (var bubble in wave.WaveBubbleList)
        {
            if (bubble.Layer != layer || FindSpitter(bubble.Tag) is not { } spitter)
                continue;
            var cell = new StCellCoord(bubble.Col, bubble.Row);
            // The spout's UID stands in the place of the player's. By it, PlacedBubbleSystem
            // recognizes a spout and SpittedBubbleSystem ends the warning.
            Core.Events.SendEvent(new PlacedBubbleEventData(
                spitter.UID,
                UIDHolder.NewLocalUID(Core, UIDBase.Bubble),
                bubble.SkinId,
                ShadowId: 0,
                cell,
                bubble.Power,
                (uint)(bubble.Delay + Core.GameModeConfig.CloverSpoutBubbleDelay),
                Core.CurrentTimestamp,
                CellCoordUtil.CalcDirectinType(spitter.Coordinate, cell)));
        }
    }

    /// <summary>Returns the spout with this name, or else the first one whose name contains it.</summary>
    private TileObject? FindSpitter(string tag)
    {
        TileObject? similar = null;
        foreach (var tileObject in Core.GetTileObjects<TileObject>())
        {
            if (!tileObject.Specialty.IsBubbleSpitter())
                continue;
            if (tileObject.Tag == tag)
                return tileObject;
            // The search goes on after a partial match, since an exact one may still follow.
            if (tileObject.Tag.Contains(tag, StringComparison.Ordinal))
                similar ??= tileObject;
        }
        return similar;
    }
}

/// <summary>Ends the warning of a spout if no bubble comes.</summary>
public sealed class SpittedBubbleSystem(GameCore core) : GameSystem(core)
{
    /// <summary>
    /// Maps the UID of a warned spout to the uptime at which its warning ends.
    /// </summary>
    private readonly OrderedDictionary<uint, float> _warned = [];

    public override ESystemOrder Order => ESystemOrder.kSpittedBubbleSystem;

    public override void Initailize()
    {
        Listen<ReadySpitBubbleEventData>(ready =>
        {
            // The deadline is twice the charge time: a warning of 2 seconds at uptime 100 ends at
            // 104, though the throw is due at about 102. A new warning for the same spout replaces
            // the old deadline.
            foreach (var uid in ready.TargetUID)
                _warned[uid] = Core.Environment.Uptime + 2 * ready.Delay;
        });
        Listen<PlacedBubbleEventData>(placed => _warned.Remove(placed.PlayerWhoPlacedBubbleUID));
    }

    public override void PreUpdate(float timeDelta)
    {
        for (var i = 0; i < _warned.Count;)
        {
            var (uid, end) = _warned.GetAt(i);
            if (end > Core.Environment.Uptime)
            {
                i++;
                continue;
            }
            _warned.RemoveAt(i);
            Core.Events.SendEvent(new CancelSpitBubbleEventData(uid));
        }
    }
}
