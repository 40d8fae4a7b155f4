namespace Kiv.Simulation.Players;

/// <summary>Handles touches. A player who touches a trapped player frees a team-mate, or pops a rival.</summary>
public sealed class TouchLogicSystem(SingleGameCore core) : GameSystem(core)
{
    private readonly Queue<ReqTouchPlayerEventData> _requests = new();

    public override ESystemOrder Order => ESystemOrder.kTouchSystem;

    /// <summary>Whether a player is faster for a while after they have freed a team-mate.</summary>
    public bool SaveBonusEnabled { get; set; } = true;

    public override void Initailize() => Listen<ReqTouchPlayerEventData>(_requests.Enqueue);

    public override void PreUpdate(float timeDelta)
    {
        while (_requests.TryDequeue(out var request))
        {
            // If two players touch the same one in a tick, only the first touch counts, because it changes the state of the trapped player.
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
