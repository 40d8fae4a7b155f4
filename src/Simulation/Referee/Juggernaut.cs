namespace Kiv.Simulation.Referee;

/// <summary>
/// The mode with a juggernaut, who plays against all others. They are trapped only by the third hit, and get a point every second. The
/// player who pops them is the next juggernaut.
/// </summary>
internal sealed class Juggernaut : ModeRule
{
    private const float SecondsWithoutOne = 3;

    /// <summary>The skills that give the juggernaut a different look with one, two and three hit points left.</summary>
    private static readonly int[] Shapes = [9001013, 9001012, 9001011];

    private readonly SingleGameCore _core;
    private readonly Scoreboard _scores;
    private Player? _holder;
    private Player? _heir;
    private float _due = SecondsWithoutOne;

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
            _scores.AddScore(_holder, 1);
        else if (!TryCrown())
            return;
        _due = _core.PlayTime + 1;
    }

    public override void OnPop(Player popped, Player? killer)
    {
        if (popped != _holder)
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
        return true;
    }

    private void TakeShape(Player player, int hitPoints) =>
        _core.Events.SendEvent(new EffectOfSkillEventData(player.UID, Shapes[hitPoints - 1], 1, player.TargetCoord, ScopeAreaData.EmptyAreaData));
}
