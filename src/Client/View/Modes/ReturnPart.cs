using Kiv.Client.View.Effects;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;

namespace Kiv.Client.View.Modes;

/// <summary>Where players come back, and where they warp from and to.</summary>
public sealed class ReturnPart : MatchPart
{
    /// <summary>The mark of one's own place goes so long before the return.</summary>
    private const float ArrivalSeconds = 2.5f;

    private readonly List<(int Owner, float Until)> _marks = [];

    public ReturnPart(MatchView view) : base(view)
    {
        Listen<RespawnReadyEventData>(OnAnnounced);
        Listen<RespawnEventData>(OnReturned);
        Listen<WarpStartEventData>(OnWarp);
    }

    public override void Update(float delta)
    {
        for (var i = _marks.Count - 1; i >= 0; i--)
            if (Core.CurrentTime >= _marks[i].Until)
            {
                View.Effects.Stop(EEffect.MyRespawnPoint, _marks[i].Owner);
                View.Effects.Stop(EEffect.RespawnPoint, _marks[i].Owner);
                _marks.RemoveAt(i);
            }
    }

    private void OnAnnounced(RespawnReadyEventData ready)
    {
        if (!View.IsRecent(ready) || Core.GetTeamState(ready.TargetPlayer.Team) != ETeamState.kAlly)
            return;
        var (owner, wait) = ((int)ready.TargetPlayer.UID, MathF.Max(0, ready.RespawnDelay - ArrivalSeconds));
        View.Effects.Play(ready.TargetPlayer.IsMe ? EEffect.MyRespawnPoint : EEffect.RespawnPoint, ready.RespawnCoord, owner);
        _marks.Add((owner, Core.CurrentTime + ready.RespawnDelay));
        View.Effects.Play(EEffect.RespawnMyTeam, ready.RespawnCoord, owner, wait);
    }

    private void OnReturned(RespawnEventData returned)
    {
        if (!View.IsRecent(returned))
            return;
        View.Effects.StopAll((int)returned.TargetPlayer.UID);
        if (Core.GetTeamState(returned.TargetPlayer.Team) == ETeamState.kOpponent)
            View.Effects.Play(EEffect.Respawn, returned.RespawnCoord);
    }

    private void OnWarp(WarpStartEventData warp)
    {
        if (!View.IsRecent(warp))
            return;
        View.Effects.Play(EEffect.WarpHide, new StCellCoord(warp.FromPos));
        View.Effects.Play(EEffect.WarpShow, new StCellCoord(warp.ToPos));
    }
}
