/*
 * Keeps the state of the closing field between records and turns it into events for the views and
 * a progress value on each player. The callbacks registered in Initailize store the current step,
 * the zone and who is outside, and PreUpdate works from these on every tick. It counts the
 * exposures first, then moves the zone, then compares the watched player with it. Exposure follows
 * the status records alone, while the watched player is judged by the zone.
 */
namespace Kiv.Simulation.World;

/// <summary>
/// Prepares what the views show of the closing field: its edges, how much each player outside has suffered, and whether the player on
/// screen is outside. It doesn't hurt anybody.
/// </summary>
public sealed class MagneticFieldSystem(GameCore core) : GameSystem(core)
{
    private const int MaxSteps = 3;

    private readonly OrderedDictionary<uint, Exposure> _exposures = [];
    /// <summary>
    /// Stays set after the step has ended, because null means that no field is known yet and
    /// PreUpdate then skips the zone.
    /// </summary>
    private MagneticFieldShrinkEventDataBase? _shrink;
    private bool _isShrinking;
    private bool _isInformationNew;
    private StZone _zone;
    private bool _isWatchedOutside;
    private uint? _spectated;

    public override ESystemOrder Order => ESystemOrder.kMagneticFieldSystem;

    public override void Initailize()
    {
        Listen<RecvMagneticFieldShrinkEventData>(Begin);
        // Passes the reset on as an ordinary shrink record, so that Begin starts the step from its
        // values.
        Listen<ResetMagneticFieldShrinkEventData>(reset =>
        {
            _isShrinking = false;
            Core.Events.SendEvent(new RecvMagneticFieldShrinkEventData(
                reset.ShrinkType, reset.CurrentBottomLeft, reset.CurrentTopRight, reset.SafeBottomLeft, reset.SafeTopRight,
                reset.StartTimestamp, reset.Duration));
        });
        Listen<MagneticFieldStatusEventData>(OnStatus);
        Listen<RespawnEventData>(back =>
        {
            // Both lines are needed: if the entry stayed, the next PreUpdate would write the old
            // progress back.
            back.TargetPlayer.MagneticFieldStepProgress = 0;
            _exposures.Remove(back.TargetPlayer.UID);
        });
        Listen<ChangePlayerToSpectateEventData>(change =>
        {
            _spectated = change.IsSpectateMode ? change.UID : null;
            // Matches the event below. If the newly watched player is outside, the next check sees
            // a change and reports it.
            _isWatchedOutside = false;
            Core.Events.SendEvent(new MagneticFieldHurtOnOffEventData(false));
        });
    }

    public override void PreUpdate(float timeDelta)
    {
        // Runs backwards because Expose may remove the entry at this index, which shifts only
        // entries already visited.
        for (var i = _exposures.Count - 1; i >= 0; i--)
            Expose(i, timeDelta);
        if (_shrink == null)
            return;
        if (_isShrinking)
            Shrink(_shrink);
        else if (_isInformationNew)
            ShowClosedField();
        CheckWatchedPlayer();
    }

    private void Begin(RecvMagneticFieldShrinkEventData shrink)
    {
        _shrink = shrink;
        _zone = new(shrink.CurrentBottomLeft, shrink.CurrentTopRight);
        _isShrinking = shrink.ShrinkType != MagneticShrinkType.MST_INFORM;
        _isInformationNew = !_isShrinking;
        if (_isShrinking)
            Show(MagneticFieldShrinkEventData.EMagnetFieldShrinkStatus.kStart);
    }

    /// <summary>Moves the edges. They stop one second before the step is over.</summary>
    private void Shrink(MagneticFieldShrinkEventDataBase shrink)
    {
        var total = Math.Max(0, shrink.Duration - 1);
        // Signed, so a step that starts in the future gives a negative time, and the progress
        // stays at 0. With a duration of 11, the edges move for 10 seconds: 5000 ms gives 0.5, and
        // 10000 ms ends the step.
        var elapsed = (long)Core.CurrentTimestamp - shrink.StartTimestamp;
        if (elapsed >= total.SecToMs())
        {
            _isShrinking = false;
            _zone = new(shrink.SafeBottomLeft, shrink.SafeTopRight);
            Show(MagneticFieldShrinkEventData.EMagnetFieldShrinkStatus.kEnd);
            return;
        }
        var progress = Math.Clamp(elapsed * 0.001f / total, 0, 1);
        var zone = new StZone(
            Between(shrink.CurrentBottomLeft, shrink.SafeBottomLeft, progress), Between(shrink.CurrentTopRight, shrink.SafeTopRight, progress));
        // The edges lie on whole cells, so many ticks change nothing and need no event.
        if (zone == _zone)
            return;
        _zone = zone;
        Show(MagneticFieldShrinkEventData.EMagnetFieldShrinkStatus.kInProgress);
    }

    /// <summary>Shows the field to a player who joins when it has already closed.</summary>
    private void ShowClosedField()
    {
        _isInformationNew = false;
        // A zone as large as the board means that nothing has closed yet.
        if (_zone != new StZone(new(0, 0), new(Core.Width - 1, Core.Height - 1)))
            Show(MagneticFieldShrinkEventData.EMagnetFieldShrinkStatus.kEnd);
    }

    private void Expose(int index, float timeDelta)
    {
        var (uid, exposure) = _exposures.GetAt(index);
        // The cap is three steps. With a period of 2 seconds, the time stops at 6 and the progress
        // at 3; 5 seconds give 2.5.
        var time = Math.Clamp(exposure.Time + (exposure.IsOutside ? timeDelta : -Core.FieldRecovery * timeDelta), 0, MaxSteps * Core.FieldStepPeriod);
        if (Core.GetPlayerByUID(uid) is { } player)
            player.MagneticFieldStepProgress = time / Core.FieldStepPeriod;
        // An entry goes only when the player is inside and fully recovered; by then the progress
        // has been set to 0.
        if (time > 0 || exposure.IsOutside)
            _exposures[uid] = exposure with { Time = time };
        else
            _exposures.RemoveAt(index);
    }

    private void CheckWatchedPlayer()
    {
        var cell = _spectated is { } uid ? Core.GetPlayerByUID(uid)?.TargetCoord ?? StCellCoord.InvalidCoord : Core.GetMyPlayerCoord();
        // The edge cells count as inside: if the left edge is 2, column 2 is inside and column 1
        // outside.
        var isOutside = cell.X < _zone.LeftBottom.X || cell.X > _zone.RightTop.X || cell.Y < _zone.LeftBottom.Y || cell.Y > _zone.RightTop.Y;
        if (isOutside == _isWatchedOutside)
            return;
        _isWatchedOutside = isOutside;
        Core.Events.SendEvent(new MagneticFieldHurtOnOffEventData(isOutside));
    }

    private void OnStatus(MagneticFieldStatusEventData change)
    {
        foreach (var (player, status) in change.Status)
        {
            switch (status)
            {
                case MagneticFieldStatus.MFS_START:
                    // Keeps the time not yet recovered when a player goes out again; a new player
                    // starts at 0.
                    _exposures[player.UID] = new(_exposures.GetValueOrDefault(player.UID).Time, IsOutside: true);
                    break;
                // The entry stays, so that Expose can let the time run down. Without an entry
                // there is nothing to recover.
                case MagneticFieldStatus.MFS_END when _exposures.TryGetValue(player.UID, out var exposure):
                    _exposures[player.UID] = exposure with { IsOutside = false };
                    break;
                case MagneticFieldStatus.MFS_DEAD:
                    _exposures.Remove(player.UID);
                    break;
            }
        }
    }

    private void Show(MagneticFieldShrinkEventData.EMagnetFieldShrinkStatus status) =>
        Core.Events.SendEvent(new MagneticFieldShrinkEventData(_zone.LeftBottom, _zone.RightTop, status));

    private static StCellCoord Between(StCellCoord from, StCellCoord to, float progress) =>
        new(CellCoordUtil.ToVector2(from) + CellCoordUtil.ToVector2(to - from) * progress);

    /// <summary>A player's time outside, in seconds, less what they have recovered.</summary>
    private readonly record struct Exposure(float Time, bool IsOutside);
}
