namespace Kiv.Simulation.Bubbles;

/// <summary>
/// Keeps a list of the cells with water after a burst, and traps the players who are there. The same water hits a player only once.
/// </summary>
public sealed class SingleModeInBurstSystem(SingleGameCore core) : GameSystem(core)
{
    private readonly OrderedDictionary<StCellCoord, WetCell> _wetCells = [];
    private readonly Stack<WetCell> _spare = new();
    private readonly Queue<ReqPlayerHitBurstEventData> _requests = new();

    public override ESystemOrder Order => ESystemOrder.kInBurstSystem;

    public override void Initailize()
    {
        Listen<InvokeBurstEventData>(OnInvokeBurst);
        Listen<ReqPlayerHitBurstEventData>(_requests.Enqueue);
    }

    public override void PostUpdate(float timeDelta)
    {
        if (core.IsFinished)
            return;
        while (_requests.TryDequeue(out var request))
        {
            if (request.TargetPlayer.CanHitBurst && !IsSpared(request.TargetPlayer, request.BurstList))
                OnBurstToPlayer(request.TargetPlayer, request.BurstList, request.Timestamp);
        }
        if (_wetCells.Count == 0)
            return;
        foreach (var player in core.Players)
        {
            if (!player.CanHitBurst || !_wetCells.TryGetValue(player.TargetCoord, out var cell))
                continue;
            // Water that spares the player hasn't hit them, so other water that comes to the same cell still can.
            if (!IsSpared(player, cell.Bursts) && cell.TryHit(player.UID))
                OnBurstToPlayer(player, cell.Bursts, core.CurrentTimestamp);
        }
        Dry();
    }

    private void OnInvokeBurst(InvokeBurstEventData water)
    {
        foreach (var burst in water.BurstList)
        {
            // Water that has broken or hit an object doesn't stay on the cell.
            if (burst.BurstType is EBurst.kHasBroken or EBurst.kBlocked)
                continue;
            if (!_wetCells.TryGetValue(burst.Coordinate, out var cell))
            {
                cell = _spare.TryPop(out var spare) ? spare : new();
                _wetCells.Add(burst.Coordinate, cell);
            }
            cell.Bursts.Add(burst);
        }
    }

    private void Dry()
    {
        var duration = core.InGame.BubbleBurstDurationInMs;
        for (var i = _wetCells.Count - 1; i >= 0; i--)
        {
            var cell = _wetCells.GetAt(i).Value;
            if (!cell.Dry(core.CurrentTimestamp, (uint)duration))
                continue;
            _wetCells.RemoveAt(i);
            _spare.Push(cell);
        }
    }

    /// <summary>
    /// Whether none of this water does anything to the player. In some modes, the water of team-mates doesn't. The player's own water does,
    /// except that of skills which let the caster follow it.
    /// </summary>
    private bool IsSpared(Player player, IReadOnlyList<StBurst> bursts)
    {
        var isSparedByMates = core.Type == EGameModeType.kScoring && core.GameModeConfig.ScoringTeamDamage == 0;
        for (var i = 0; i < bursts.Count; i++)
        {
            var water = bursts[i].Explosive;
            var isHarmless = water.OwnerUID == player.UID
                ? water is ExplosionFromSkill { SparesOwner: true }
                : isSparedByMates && core.GetPlayerByUID(water.OwnerUID)?.Team == player.Team;
            if (!isHarmless)
                return false;
        }
        // A hit without any water comes from a rule of the match, and always counts.
        return bursts.Count > 0;
    }

    private void OnBurstToPlayer(Player player, IReadOnlyList<StBurst> bursts, uint timestamp)
    {
        player.TryCancelSkills(force: true);
        if (player.CanReleasePolymorphFromBurst)
        {
            core.Events.SendEvent(new PlayerHitWaterAndNotBubbledEventData(player));
            player.ReleaseSkillBomb();
            return;
        }
        if (player.Riding is not EmptyVehicle)
        {
            player.Role!.ProceedNext<Player.PlayerOutVehicleState>();
            core.Events.SendEvent(new PlayerHitWaterAndNotBubbledEventData(player));
            return;
        }

        player.HP--;
        if (player.HP > 0)
        {
            core.Events.SendEvent(new PlayerLostHPEventData(player, player.HP, timestamp));
            return;
        }
        foreach (var burst in bursts)
        {
            if (core.GetPlayerByUID(burst.Explosive.OwnerUID) is { } owner && owner.Team != player.Team)
                core.CapturePlayer(owner.UID);
        }
        player.Role!.ProceedNext<Player.PlayerInBalloonState>();
        core.Events.SendEvent(new InBubbledEventData(bursts, player, timestamp));
    }

    private sealed class WetCell
    {
        private readonly List<uint> _hit = [];

        public List<StBurst> Bursts { get; } = [];

        /// <summary>Returns false if this water has already hit the player.</summary>
        public bool TryHit(uint uid)
        {
            if (_hit.Contains(uid))
                return false;
            _hit.Add(uid);
            return true;
        }

        /// <summary>
        /// Removes the water whose time is over. What is left can then hit everybody again. Returns true if no water is left.
        /// </summary>
        public bool Dry(uint now, uint duration)
        {
            var dried = false;
            for (var i = Bursts.Count - 1; i >= 0; i--)
            {
                if (Bursts[i].InvokeTimestamp + duration >= now)
                    continue;
                Bursts.RemoveAt(i);
                dried = true;
            }
            if (dried)
                _hit.Clear();
            return Bursts.Count == 0;
        }
    }
}
