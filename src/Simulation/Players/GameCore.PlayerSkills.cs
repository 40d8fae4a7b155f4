/*
 * Puts skills on a player's buttons, and lends, replaces and restores them during a match.
 * SetupPlayerSkills builds the starting set, giving each skill the time when it is first ready and
 * a function that turns a number of uses into a cooldown in seconds. Later changes go through
 * ChangePlayerSkill, which stores the replaced skill with the player before the new one takes its
 * button. ResetPlayerSkill pops that entry again, so the two work as a pair. Both keep
 * player.SuperSkillId in step with the super button and announce the result with an event, which
 * SetupPlayerSkills doesn't send.
 */
namespace Kiv.Simulation.World;

/// <summary>The skills on the players' buttons.</summary>
public abstract partial class GameCore
{
    /// <summary>
    /// Lower limit for a charge speed used as a divisor. At speed 0, a cooldown of 10 seconds
    /// becomes 100000 seconds instead of a division by zero.
    /// </summary>
    private const float SmallestRatio = 0.0001f;

    /// <summary>
    /// The table holds the ratio in thousandths, so 1500 gives 1.5. A mode without a row leaves
    /// cooldowns as they are.
    /// </summary>
    public float GetIncreaseSuperSkillCooltimeRatioByGameMode() =>
        GameModesTable.GetTableRow((int)CurrentGameMode)?.SuperSkillCooltimeRatio.MsToSec() ?? 1;

    /// <summary>Gives a player the skills with which they start the match.</summary>
    public void SetupPlayerSkills(Player player, StSkillConfig config)
    {
        // The speeds and the factor are read once and captured by the cooldown functions, so a
        // later change doesn't reach skills that are already set. The player's skill levels must
        // be known by now too.
        var superSpeed = SuperSkillChargeTimeIncreasedSpeedRatio;
        var basicSpeed = BasicSkillChargeTimeIncreasedSpeedRatio;
        var factor = GetIncreaseSuperSkillCooltimeRatioByGameMode();
        player.SuperSkillId = config.SuperSkillId;
        if (SkillTable.GetTableRow(config.SuperSkillId) is { } super)
        {
            var level = player.GetSkillLevel(config.SuperSkillId);
            var lead = config.CooltimeSpecified ? config.SuperSkillLeadtimeInSec : super.GetInitialCoolTime(level).MsToSec();
            // A negative number of uses selects the lead time, to which the mode's factor doesn't
            // apply. With speed 2 and factor 1.5, a table cooldown of 20 seconds becomes 20 / 2 *
            // 1.5 = 15.
            Add(config.SuperSkillId, super, EInputType.kSuperSkillButton, lead, superSpeed, config.SuperSkillUseCount, config.ForceCooltime,
                uses => uses < 0 ? lead / Math.Max(SmallestRatio, superSpeed)
                    : super.GetCooltimeInSec(level, uses) / Math.Max(SmallestRatio, superSpeed) * factor);
        }
        AddBasic(config.BasicSkillId01, EInputType.kNormalSkill01Button, config.BasicSkill1LeadtimeInSec, config.BasicSkillId01UseCount, config.ForceCooltime);
        AddBasic(config.BasicSkillId02, EInputType.kNormalSkill02Button, config.BasicSkill2LeadtimeInSec, config.BasicSkillId02UseCount, config.ForceCooltime);
        // The character's own skill works by itself. It has no button, and keeps its own cooldown.
        AddBasic(config.CharacterSkillId, EInputType.kNone, config.CharacterSkillLeadtimeInSec, config.CharacterSkillUseCount, forcedCooltime: 0);

        void AddBasic(int skillId, EInputType button, float leadTime, int useCount, float forcedCooltime)
        {
            if (SkillTable.GetTableRow(skillId) is not { } row)
                return;
            var level = player.GetSkillLevel(skillId);
            var lead = row.GetInitialCoolTime(level).MsToSec();
            Add(skillId, row, button, config.CooltimeSpecified ? leadTime : lead, button == EInputType.kNone ? 1 : basicSpeed, useCount, forcedCooltime,
                uses => (uses < 0 ? lead : row.GetCooltimeInSec(level, uses)) / Math.Max(SmallestRatio, basicSpeed));
        }

        // A forced time above 0 replaces both the first wait and each later cooldown, whatever the
        // speed or level. A speed of 0 still marks the skill as not usable.
        void Add(
            int skillId, SkillTable.SkillData row, EInputType button, float leadTime, float speed, int useCount, float forced, Func<int, float> cooltime) =>
            player.SetSkill(new(
                player, skillId, button, row.GetSkillClassType(), !FloatUtil.EQ(speed, 0),
                forced > 0 ? forced : leadTime, forced > 0 ? _ => forced : cooltime, useCount));
    }

    /// <summary>Gives the player a new set of skills, which are all ready after the same time.</summary>
    public void ResetPlayerSkills(Player player, int superSkillId, int basicSkillId01, int basicSkillId02, float cooltime)
    {
        player.ClearSkills();
        SetupPlayerSkills(player, StSkillConfig.CreateCustomizedCooltime(
            superSkillId, basicSkillId01, basicSkillId02, CharacterTable.GetTableRow(player.CharacterType)?.CharacterSkillId ?? 0, cooltime));
    }

    /// <summary>
    /// Puts another skill on a button, until <see cref="ResetPlayerSkill"/> takes it off. The skill is ready at the given match time.
    /// </summary>
    public void ChangePlayerSkill(Player player, EInputType button, ESkillClassType type, int skillId, uint readyAtMs = 0, int useCount = 0)
    {
        if (type is not (ESkillClassType.kSuperSkill or ESkillClassType.kNormalSkill or ESkillClassType.kCharacterSkill))
            return;
        var isSuper = type == ESkillClassType.kSuperSkill;
        var speed = isSuper ? SuperSkillChargeTimeIncreasedSpeedRatio : type == ESkillClassType.kNormalSkill ? BasicSkillChargeTimeIncreasedSpeedRatio : 1;
        var factor = isSuper ? GetIncreaseSuperSkillCooltimeRatioByGameMode() : 1;
        var level = isSuper ? player.GetSkillLevel(skillId) : 0;
        if (isSuper)
            player.SuperSkillId = skillId;

        // The current skill has to be found and stored before it is removed. For an empty button
        // an entry with skill 0 is stored, so that ResetPlayerSkill has something to pop and can
        // empty the button again.
        var replaced = player.FindReplaceableSkill(button);
        player.PushBeforePlayerSkillInfo(replaced ?? new(player, 0, button, type, isCanUse: true, canUseAfter: 0, _ => 0, useCount: 0));
        if (replaced != null)
            player.RemovePlayerSkillStatusInfo(replaced.SkillId);
        player.FreeButton(button);
        if (SkillTable.GetTableRow(skillId) is { } row)
        {
            // Speed only shortens here: 2 halves the cooldown, while anything below 1 counts as 1.
            var divisor = Math.Max(1, speed);
            player.SetSkill(new(
                player, skillId, button, type, !FloatUtil.EQ(speed, 0), readyAtMs.MsToSec(),
                uses => uses < 0 ? row.InitialCoolTime.MsToSec() / divisor : row.GetCooltimeInSec(level, uses) / divisor * factor, useCount));
        }
        Events.SendEvent(new PlayerSkillChangedEventData(player, skillId, button));
    }

    /// <summary>Gives the player another super skill for the next life. It is ready when the old one would have been ready.</summary>
    public void SwapSuperSkill(Player player, int skillId)
    {
        // Read before the replacement, which overwrites SuperSkillId and removes the old entry.
        // The use count carries over as well; without an old skill both start at 0.
        var old = player.PlayerSkillStatusInfos.GetValueOrDefault(player.SuperSkillId);
        ReplaceSuperSkill(player, skillId, (old?.CanUseAfter ?? 0).SecToMs(), old?.UseCount ?? 0);
    }

    /// <summary>Gives the player another super skill, and the old one won't come back.</summary>
    public void ReplaceSuperSkill(Player player, int skillId, uint readyAtMs = 0, int useCount = 0)
    {
        // Must run while the old skill is still on the button. Putting the same skill on again
        // skips it.
        if (player.FindReplaceableSkill(EInputType.kSuperSkillButton) is { } old && old.SkillId != skillId)
            LightRemoteBubbles(player, old.SkillId);
        ChangePlayerSkill(player, EInputType.kSuperSkillButton, ESkillClassType.kSuperSkill, skillId, readyAtMs, useCount);
    }

    /// <summary>Gives a button its old skill back.</summary>
    /// <param name="lentId">The skill to take off; 0 for the one that was put there last.</param>
    public void ResetPlayerSkill(Player player, EInputType button, int lentId = 0)
    {
        var lent = player.FindReplaceableSkill(button);
        // The named skill isn't the one on the button, for example because C was put over B and B
        // ends first. C stays, only the stored B is dropped, and no event is sent.
        if (lentId > 0 && lent?.SkillId != lentId)
        {
            player.DropReplacedSkill(button, lentId);
            return;
        }
        // Popping comes before the removal, so a button with nothing stored keeps its present
        // skill.
        if (player.PopPlayerSkillInfo(button) is not { } before)
            return;
        if (lent != null)
            player.RemovePlayerSkillStatusInfo(lent.SkillId);
        player.RestoreSkill(before);
        // A negative id, for a button without a skill, is reported as 0.
        var current = Math.Max(0, player.GetSkillIdFromInputType(button));
        if (button == EInputType.kSuperSkillButton)
            player.SuperSkillId = current;
        Events.SendEvent(new PlayerSkillChangedEventData(player, current, button));
    }

    private void OnChangePlayerSkillEventData(ChangePlayerSkillEventData change)
    {
        if (change.SkillButtonType is < EInputType.kBubbleButton or > EInputType.kNormalSkill02Button)
            return;
        // For a reset, NewSkillId names the skill to take off, not the one to put on. Otherwise an
        // id without a table row is ignored, and a known skill is ready at once, because the ready
        // time defaults to 0.
        if (change.IsReset)
            ResetPlayerSkill(change.TargetPlayer, change.SkillButtonType, change.NewSkillId);
        else if (SkillTable.GetTableRow(change.NewSkillId) is { } row)
            ChangePlayerSkill(change.TargetPlayer, change.SkillButtonType, row.GetSkillClassType(), change.NewSkillId);
    }
}
