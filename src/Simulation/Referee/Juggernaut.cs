namespace Kiv.Simulation.Referee;

/// <summary>
/// One against all. The juggernaut takes three splashes to trap and gets a point every second; whoever pops it is
/// the next one.
/// </summary>
internal sealed class Juggernaut(SingleGameCore core, Scoreboard scores) : ModeRule
{
    private const int CrowningSkill = 9001011;
    private const int HitPoints = 3;
    private const float SecondsWithoutOne = 3;

    private Player? _holder;
    private Player? _heir;
    private float _due = SecondsWithoutOne;

    public override void Update(float timeDelta)
    {
        if (core.PlayTime < _due)
            return;
        if (_holder != null)
            scores.AddScore(_holder, 1);
        else if (!TryCrown())
            return;
        _due = core.PlayTime + 1;
    }

    public override void OnPop(Player popped, Player? killer)
    {
        if (popped != _holder)
            return;
        popped.MaxHP = 1;
        (_holder, _heir, _due) = (null, killer, core.PlayTime + 1);
    }

    public override void OnLeave(Player player) => OnPop(player, killer: null);

    private bool TryCrown()
    {
        var free = core.Players.FindAll(static player => player.State is Player.PlayerNeutralState && !player.HasPolymorphBuff);
        if (free.Count == 0)
            return false;
        _holder = _heir != null && free.Contains(_heir) ? _heir : free[core.Environment.Random.Next(free.Count)];
        _holder.HP = _holder.MaxHP = HitPoints;
        core.Events.SendEvent(new EffectOfSkillEventData(_holder.UID, CrowningSkill, 1, _holder.TargetCoord, ScopeAreaData.EmptyAreaData));
        return true;
    }
}
