namespace Kiv.Simulation.World;

/// <summary>What skills do in the match, apart from their buffs.</summary>
public abstract partial class GameCore
{
    private int _containerCount;

    /// <summary>The speed level of trapped players who can swim. If it is null, their buff decides.</summary>
    public int? ScubaSpeedLevel { get; set; }

    /// <summary>
    /// Whether a skill shows the cells that it will reach while its button is held. The first tutorial switches this
    /// off, to keep the board simple.
    /// </summary>
    public bool ShowsSkillDirections { get; set; } = true;

    /// <summary>
    /// Gives a player buffs that have no row in the table. They replace the player's other buffs from the same skill. Trapped
    /// and popped players don't get any.
    /// </summary>
    public void AppendBuffs(Player player, int skillId, EBuffGoodness goodness, float duration, uint timestamp, params ReadOnlySpan<EBuffType> types)
    {
        if (duration <= 0)
            return;
        player.RemoveAllAbnormalityFromSkill(skillId);
        if (player.State is Player.PlayerInBalloonState or Player.PlayerDeadState)
            return;
        var container = new AbnormalityContainer(this, skillId, 1, goodness, default, 0, duration, CurrentTimestamp);
        foreach (var type in types)
            container.AddAbnormality(player, new MarkerBuffTask(type), timestamp);
        player.AddAbnormalityContainer(container);
    }

    /// <summary>Stops the player from walking, placing bubbles and using skills for a while.</summary>
    public void AppendDisableBuffs(Player player, int skillId, float duration, uint timestamp) => AppendBuffs(
        player, skillId, EBuffGoodness.kNeutral, duration, timestamp, EBuffType.kDisableBubble, EBuffType.kDisableMove, EBuffType.kDisableUseSkill);

    /// <summary>Like <see cref="AppendDisableBuffs"/>, but the player also can't touch anything.</summary>
    public void AppendDisableBuffsAndInteraction(Player player, int skillId, float duration, uint timestamp)
    {
        player.SetDisablePlayerBehavior(EDisablePlayerBehaviorType.kDisableInteration, timestamp + duration.SecToMs());
        AppendDisableBuffs(player, skillId, duration, timestamp);
    }

    /// <summary>Removes the effect that the view shows on the player who has cast the skill, after this many seconds.</summary>
    public void RemoveInstiatedParticles(Player player, int skillId, float afterSec)
    {
        if (SkillTable.GetTableRow(skillId) is not { PlayerParticleType: > 0 and var particle })
            return;
        if (afterSec > 0)
            Environment.Delay(afterSec, Stop);
        else
            Stop();

        void Stop() => PushViewTask(new StopViewParticleTask(player.UID, particle));
    }

    /// <summary>
    /// Sets off what the player has placed earlier with this skill. Returns false if there is nothing, or if
    /// another machine judges the match.
    /// </summary>
    public virtual bool CheckRemoteObject(SkillTable.SkillData skill, Player player) => false;

    internal int NewContainerID() => ++_containerCount;
}
