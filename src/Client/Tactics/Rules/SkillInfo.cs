using static Kiv.Client.Tactics.SkillCategory;
using static Kiv.Client.Tactics.SkillType;
using static Kiv.Client.Tactics.TurnTacticsLogic;

namespace Kiv.Client.Tactics;

/// <summary>The kinds of cards. Players collect them, but they have no effect.</summary>
public enum SkillType { ST_SHIELD, ST_PURIFY, ST_NEEDLE, ST_SHOCKWAVE = 10, ST_WATERCANNON, ST_TRAP = 20, ST_REMOTE }

public enum SkillCategory { SC_BUFF, SC_ATTACK, SC_OBJECT }

/// <summary>The category of a card, the condition under which a player can use it, and the one under which it helps most.</summary>
public sealed record SkillInfo(SkillCategory Category, Predicate<Player> CanUse, Predicate<Player> RecommendUse)
{
    private static readonly Dictionary<SkillType, SkillInfo> Infos = new()
    {
        [ST_SHIELD] = new(SC_BUFF, CasterNormal, CasterNormal),
        [ST_PURIFY] = new(SC_BUFF, CasterNotInBubble, CasterStunned),
        [ST_NEEDLE] = new(SC_BUFF, CasterInBubble, CasterInBubble),
        [ST_SHOCKWAVE] = new(SC_ATTACK, CasterNormal, CasterNormal),
        [ST_WATERCANNON] = new(SC_ATTACK, CasterNormal, CasterNormal),
        [ST_TRAP] = new(SC_OBJECT, CasterNormal, CasterNormal),
        [ST_REMOTE] = new(SC_OBJECT, CasterNormal, CasterNormal),
    };

    public static SkillInfo Get(SkillType type) => Infos[type];

    private static bool CasterNormal(Player caster) => CasterNotInBubble(caster) && !caster.IsStunned;

    private static bool CasterNotInBubble(Player caster) => !caster.IsDead && !caster.InBubble;

    private static bool CasterInBubble(Player caster) => !caster.IsDead && caster.InBubble;

    private static bool CasterStunned(Player caster) => !caster.IsDead && caster.IsStunned;
}
