namespace Kiv.Simulation.Players;

/// <summary>A player who touches a trapped one frees a team-mate or pops an opponent.</summary>
public sealed class TouchLogicSystem(SingleGameCore core) : GameSystem(core)
{
    private readonly Queue<ReqTouchPlayerEventData> _requests = new();

    public override ESystemOrder Order => ESystemOrder.kTouchSystem;

    /// <summary>Freeing a team-mate grants a temporary speed bonus.</summary>
    public bool SaveBonusEnabled { get; set; } = true;

    public override void Initailize() => Listen<ReqTouchPlayerEventData>(_requests.Enqueue);

    public override void PreUpdate(float timeDelta)
    {
        while (_requests.TryDequeue(out var request))
        {
            // Of two touches in one tick the first counts: it ends the state that allows touching.
            if (!request.TouchPlayer.CanInteraction || !request.BeTouchedPlayer.CanBeTouched || request.BeTouchedPlayer.Role!.HasNextState)
                continue;
            core.Events.SendEvent(new BeTouchedFromPlayerEventData(request.BeTouchedPlayer, request.TouchPlayer, request.IsByBody));
            if (request.TouchPlayer.Team == request.BeTouchedPlayer.Team)
                Rescue(request.TouchPlayer, request.BeTouchedPlayer);
            else
                Pop(request.TouchPlayer, request.BeTouchedPlayer);
        }
    }

    private void Rescue(Player saviour, Player saved)
    {
        if (SaveBonusEnabled)
            saviour.ApplySaveBonusFrom(core.CurrentTimestamp);
        saviour.SetLastSavePlayerUID(saved.UID);
        core.SavePlayer(saviour.UID);
        saved.HP = saved.EscapedHP;
        saved.Role!.ProceedNext<Player.PlayerOutBalloonState>();
        core.Events.SendEvent(new PlayerEscapedEventData(saved, saviour, core.CurrentTimestamp));
    }

    private void Pop(Player killer, Player popped)
    {
        core.KillPlayer(killer.UID);
        if (popped.RezozeroState != -1)
            popped.EndPolymorph(additionalParticleId: 0, isForce: true);
        popped.Role!.ProceedNext<Player.PlayerDeadState>();
        core.ReportDeath(popped, killer);
    }
}
