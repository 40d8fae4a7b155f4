namespace Kiv.Simulation.Referee;

/// <summary>
/// The mode with a juggernaut, who plays against all others and gets a point every second. They lose a hit point with each hit, and one every few
/// seconds. Without hit points they are trapped, and the player who pops them is the next juggernaut. The first one is who first pops a rival.
/// </summary>
internal sealed class Juggernaut : ModeRule
{
    /// <summary>If nobody has popped a rival after so many seconds, chance decides who is the first juggernaut.</summary>
    private const float SecondsWithoutOne = 20;

    private const float SecondsPerHitPoint = 6;

    /// <summary>The skills that give the juggernaut a different look with one, two and three hit points left.</summary>
    private static readonly int[] Shapes = [9001013, 9001012, 9001011];

    private readonly SingleGameCore _core;
    private readonly Scoreboard _scores;
    private Player? _holder;
    private Player? _heir;
    private float _due = SecondsWithoutOne;
    private float _nextLoss;

    public Juggernaut(SingleGameCore core, Scoreboard scores)
    {
        (_core, _scores) = (core, scores);
        core.Events.RegisterEventCallback<PlayerLostHPEventData>(hit =>
        {
            if (hit.TargetPlayer == _holder)
                TakeShape(_holder, hit.HP);
        });
    }

    public override void Update(float timeDelta)
    {
        if (_core.PlayTime < _due)
            return;
        if (_holder != null)
        {
            _scores.AddScore(_holder, 1);
            // A king who is protected just now loses the hit point right after that.
            if (_core.PlayTime >= _nextLoss && _holder.CanHitBurst)
            {
                TakeHitPoint(_holder);
                _nextLoss = _core.PlayTime + SecondsPerHitPoint;
            }
        }
        else if (!TryCrown())
            return;
        _due = _core.PlayTime + 1;
    }

    public override void OnPop(Player popped, Player? killer)
    {
        var isFirst = _holder == null && _heir == null && killer != null;
        if (popped != _holder && !isFirst)
            return;
        popped.MaxHP = 1;
        (_holder, _heir, _due) = (null, killer, _core.PlayTime + 1);
    }

    public override void OnLeave(Player player) => OnPop(player, killer: null);

    private bool TryCrown()
    {
        var free = _core.Players.FindAll(static player =>
            player is { State: Player.PlayerNeutralState, Role.HasNextState: false, HasPolymorphBuff: false });
        if (free.Count == 0)
            return false;
        _holder = _heir != null && free.Contains(_heir) ? _heir : free[_core.Environment.Random.Next(free.Count)];
        _holder.HP = _holder.MaxHP = Shapes.Length;
        TakeShape(_holder, _holder.HP);
        _nextLoss = _core.PlayTime + SecondsPerHitPoint;
        return true;
    }

    /// <summary>Takes a hit point because of the time. The last one traps the player, also on a vehicle.</summary>
    private void TakeHitPoint(Player player)
    {
        if (player.HP > 1)
        {
            player.HP--;
            _core.Events.SendEvent(new PlayerLostHPEventData(player, player.HP, _core.CurrentTimestamp));
            return;
        }
        player.RideOff();
        _core.Events.SendEvent(new ReqPlayerHitBurstEventData(player, [], _core.CurrentTimestamp));
    }

    private void TakeShape(Player player, int hitPoints) =>
        _core.Events.SendEvent(new EffectOfSkillEventData(player.UID, Shapes[hitPoints - 1], 1, player.TargetCoord, ScopeAreaData.EmptyAreaData));
}
