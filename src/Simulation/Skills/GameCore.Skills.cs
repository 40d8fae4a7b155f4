namespace Kiv.Simulation.World;

/// <summary>What skills do to the match besides their buffs.</summary>
public abstract partial class GameCore
{
    private int _containerCount;

    /// <summary>How fast those swim who can swim in a bubble, in place of what their buff says.</summary>
    public int? ScubaSpeedLevel { get; set; }

    /// <summary>Off, a held skill button shows no cells. The first tutorial keeps the board plain.</summary>
    public bool ShowsSkillDirections { get; set; } = true;

    /// <summary>Gives a player buffs that have no table row, replacing those that it has from the same skill. Trapped and popped players get none.</summary>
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

    /// <summary>The player can't walk, place bubbles or use skills for a while.</summary>
    public void AppendDisableBuffs(Player player, int skillId, float duration, uint timestamp) => AppendBuffs(
        player, skillId, EBuffGoodness.kNeutral, duration, timestamp, EBuffType.kDisableBubble, EBuffType.kDisableMove, EBuffType.kDisableUseSkill);

    /// <summary>Like <see cref="AppendDisableBuffs"/>, but the player can't touch anything either.</summary>
    public void AppendDisableBuffsAndInteraction(Player player, int skillId, float duration, uint timestamp)
    {
        player.SetDisablePlayerBehavior(EDisablePlayerBehaviorType.kDisableInteration, timestamp + duration.SecToMs());
        AppendDisableBuffs(player, skillId, duration, timestamp);
    }

    /// <summary>Ends the effect with which the player cast the skill, after that many seconds.</summary>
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

    /// <summary>Sets off what the skill has placed before; false when there is nothing. Only a judge can.</summary>
    public virtual bool CheckRemoteObject(SkillTable.SkillData skill, Player player) => false;

    internal int NewContainerID() => ++_containerCount;
}
