namespace Kiv.Simulation.Players;

/// <summary>The player's skills, with their buttons and cooldowns.</summary>
public sealed partial class Player
{
    private const float SmallestRatio = 0.0001f;

    private readonly OrderedDictionary<int, int> _skillLevels = [];
    private readonly OrderedDictionary<int, PlayerSkillInfo> _skills = [];
    private readonly Dictionary<EInputType, List<PlayerSkillInfo>> _replacedSkills = [];
    private int _skillCount;

    public int SuperSkillId { get; set; }

    /// <summary>The player's skills by id, in the order in which the player got them.</summary>
    public IReadOnlyDictionary<int, PlayerSkillInfo> PlayerSkillStatusInfos => _skills;

    /// <summary>What the player's pet does in this match. It is set only where the match is judged.</summary>
    public PetSkills? PetSkills { get; private set; }

    /// <summary>Call this before the match starts.</summary>
    public void SetPetSkills(PetSkills pet)
    {
        PetSkills = pet;
        PetSkillCountLeft = PetSkillCountMax = pet.All.Sum(skill => skill.Count);
        foreach (var skill in pet.All)
            AddPlayerSkillStatusInfo(skill.SkillId, isChangeSuperSkill: false);
    }

    public void AddSkillLevel(int skillId, int level) => _skillLevels[skillId] = level;

    /// <summary>Returns 0 for a skill for which the player has no level.</summary>
    public int GetSkillLevel(int skillId) => _skillLevels.GetValueOrDefault(skillId);

    /// <summary>Returns the row with the values of a skill at the player's level.</summary>
    public int GetApplySkillId(int skillId) =>
        _skillLevels.TryGetValue(skillId, out var level) ? SkillLevelExtension.GetApplySkillId(skillId, level) : skillId;

    /// <summary>Returns the skill to which a row belongs. This is the reverse of <see cref="GetApplySkillId"/>.</summary>
    public int GetInitialSkillId(int applySkillId)
    {
        foreach (var (skillId, level) in _skillLevels)
        {
            if (SkillLevelExtension.GetApplySkillId(skillId, level) == applySkillId)
                return skillId;
        }
        return applySkillId;
    }

    /// <summary>Returns the first skill on the button; -1 for none.</summary>
    public int GetSkillIdFromInputType(EInputType button)
    {
        foreach (var (skillId, skill) in _skills)
        {
            if (skill.InputType == button)
                return skillId;
        }
        return -1;
    }

    /// <summary>Adds a skill. It replaces one with the same id.</summary>
    public void SetSkill(PlayerSkillInfo skill)
    {
        skill.Number = ++_skillCount;
        _skills[skill.SkillId] = skill;
    }

    public void RemovePlayerSkillStatusInfo(int skillId) => _skills.Remove(skillId);

    public void ClearSkills()
    {
        _skills.Clear();
        _replacedSkills.Clear();
    }

    /// <summary>Gives the player a skill during the match, either on the super skill button or without a button.</summary>
    public void AddPlayerSkillStatusInfo(int skillId, bool isChangeSuperSkill)
    {
        if (CoreLogic is not { } core || SkillTable.GetTableRow(skillId) is not { } row)
            return;
        var leadTime = row.InitialCoolTime.MsToSec();
        var speed = Math.Max(SmallestRatio, core.SuperSkillChargeTimeIncreasedSpeedRatio);
        var factor = isChangeSuperSkill ? core.GetIncreaseSuperSkillCooltimeRatioByGameMode() : 1;
        if (isChangeSuperSkill)
        {
            FreeButton(EInputType.kSuperSkillButton);
            SuperSkillId = skillId;
        }
        SetSkill(new(
            this, skillId, isChangeSuperSkill ? EInputType.kSuperSkillButton : EInputType.kNone, row.GetSkillClassType(), isCanUse: true, leadTime,
            uses => uses < 0 ? leadTime / speed : row.GetCooltimeInSec(uses) / speed * factor, useCount: 0));
        if (isChangeSuperSkill)
            core.Events.SendEvent(new PlayerSkillChangedEventData(this, skillId, EInputType.kSuperSkillButton));
    }

    /// <summary>
    /// Gives the super skill button to the newest of the skills that are made for it. In survival matches a player may have none.
    /// </summary>
    public void ResetSuperSkillButton()
    {
        GiveButtonToNewest(EInputType.kSuperSkillButton);
        var chosen = Math.Max(0, GetSkillIdFromInputType(EInputType.kSuperSkillButton));
        if (chosen == 0 && SuperSkillId == 0)
            return;
        SuperSkillId = chosen;
        CoreLogic?.Events.SendEvent(new PlayerSkillChangedEventData(this, chosen, EInputType.kSuperSkillButton));
    }

    /// <summary>Takes the skills off a button. They stay with the player.</summary>
    public void FreeButton(EInputType button)
    {
        foreach (var skill in _skills.Values)
        {
            if (skill.InputType == button)
                skill.InputType = EInputType.kNone;
        }
    }

    /// <summary>
    /// Returns the skill on this button that a transformation replaces. Skills of vehicles and traps don't count, even if they
    /// have the button at the moment.
    /// </summary>
    public PlayerSkillInfo? FindReplaceableSkill(EInputType button)
    {
        foreach (var skill in _skills.Values)
        {
            if (skill.Button == button && !skill.IsOfThing)
                return skill;
        }
        return null;
    }

    /// <summary>
    /// Gives the player back a skill that was replaced. If a vehicle or a trap has since put a newer skill on
    /// the button, that one stays there.
    /// </summary>
    public void RestoreSkill(PlayerSkillInfo skill)
    {
        if (SkillTable.GetTableRow(skill.SkillId) != null)
            _skills[skill.SkillId] = skill;
        GiveButtonToNewest(skill.Button);
    }

    /// <summary>Keeps a skill that another one replaces, so that it can come back.</summary>
    public void PushBeforePlayerSkillInfo(PlayerSkillInfo skill)
    {
        if (!_replacedSkills.TryGetValue(skill.Button, out var replaced))
            _replacedSkills.Add(skill.Button, replaced = new());
        replaced.Add(skill);
    }

    /// <summary>Returns the last skill that was replaced on this button; null for none.</summary>
    public PlayerSkillInfo? PopPlayerSkillInfo(EInputType button)
    {
        if (!_replacedSkills.TryGetValue(button, out var replaced) || replaced is not [.., var last])
            return null;
        replaced.RemoveAt(replaced.Count - 1);
        return last;
    }

    /// <summary>
    /// Forgets a replaced skill, so that it doesn't come back. This is needed when a transformation ends while a later one still lasts.
    /// </summary>
    public void DropReplacedSkill(EInputType button, int skillId)
    {
        if (_replacedSkills.TryGetValue(button, out var replaced) && replaced.FindLastIndex(skill => skill.SkillId == skillId) is >= 0 and var index)
            replaced.RemoveAt(index);
    }

    /// <summary>Takes away the player's vehicle if it came from a skill on this button.</summary>
    public void RideOffIfVehicleFromSkill(EInputType button)
    {
        if (Riding is EmptyVehicle || Riding.InvokedSkillId < 1)
            return;
        foreach (var skill in _skills.Values)
        {
            if (skill.InputType != EInputType.kNone && skill.InputType != button)
                continue;
            Role!.ProceedNext<PlayerOutVehicleState>();
            return;
        }
    }

    /// <summary>
    /// Removes the objects that the player has placed with the skills of this button, and with skills that have no button.
    /// </summary>
    public void RemoveAllInstalledTileObject(EInputType button)
    {
        foreach (var skill in _skills.Values)
        {
            if (skill.InputType == EInputType.kNone || skill.InputType == button)
                CoreLogic?.Events.SendEvent(new RemoveInstalledTileObjectEventData(UID, skill.SkillId));
        }
    }

    /// <summary>Counts a use of the skill. It is ready again at the given match time, in milliseconds.</summary>
    public bool ProcessUsedSkill(int skillId, uint readyAt)
    {
        if (!_skills.TryGetValue(skillId, out var skill))
            return false;
        skill.SkillUsed(readyAt);
        return true;
    }

    /// <summary>Returns the cooldown that follows the last use.</summary>
    public uint GetCoolTimeMs(int skillId) =>
        _skills.TryGetValue(skillId, out var skill) ? (skill.Cooltime * CoreLogic!.FeverCooltimeShare).SecToMs() : 0;

    public uint GetNextCoolTimeMs(int skillId) =>
        _skills.TryGetValue(skillId, out var skill) ? (skill.NextCooltime * CoreLogic!.FeverCooltimeShare).SecToMs() : 0;

    public void ApplySkillCooltimeExpires(int skillId, float readyAt)
    {
        if (_skills.TryGetValue(skillId, out var skill))
            skill.SetCooltimeExpiresIn(readyAt);
    }

    /// <summary>Whether the player waits for the cooldown of a skill of this class.</summary>
    public bool HasCoolingSkill(ESkillClassType type)
    {
        foreach (var skill in _skills.Values)
        {
            if (skill.SkillClassType == type && skill.CanUseAfter > CoreLogic!.CurrentTime)
                return true;
        }
        return false;
    }

    public void ApplySuperSkillCooltimeDown(float seconds, bool isLargeEffect) =>
        ApplyCooltimeDown(seconds, isLargeEffect, ESkillClassType.kSuperSkill);

    public void ApplyNormalSkillCooltimeDown(float seconds, bool isLargeEffect) =>
        ApplyCooltimeDown(seconds, isLargeEffect, ESkillClassType.kNormalSkill);

    public void ApplySuperSkillCooltimeUp(float seconds) => ApplyCooltimeUp(seconds, ESkillClassType.kSuperSkill);

    public void ApplyNormalSkillCooltimeUp(float seconds) => ApplyCooltimeUp(seconds, ESkillClassType.kNormalSkill);

    /// <summary>Returns the cooldown as the player's cores change it. The ratios of the cores are added together.</summary>
    public float CalcAppliedCoreAbilitySkillCooltime(int skillId, float cooltime)
    {
        if (SkillTable.GetTableRow(skillId) is not { } row)
            return cooltime;
        var share = 1 + GetCoreAbilityValueDelta(row.GetSkillType().ToCoreAbilityType()) + GetCoreAbilityValueDelta(row.GetSkillClassType() switch
        {
            ESkillClassType.kNormalSkill => ECoreAbilityType.kNormalSkillCooltimeRatio,
            ESkillClassType.kSuperSkill => ECoreAbilityType.kSuperskillCooltimeRatio,
            _ => ECoreAbilityType.kNone,
        });
        return Math.Max(0, share * cooltime);
    }

    /// <summary>
    /// Returns the seconds until the skill is ready, and the progress from 0 to 1. Returns false if the player doesn't have the skill.
    /// </summary>
    public bool TryGetSkillAvailability(int skillId, out float timeLeft, out float ratio)
    {
        timeLeft = 0;
        ratio = 0;
        if (!_skills.TryGetValue(skillId, out var skill))
            return false;
        var left = skill.CanUseAfter - CoreLogic!.CurrentTime;
        ratio = 1;
        if (left <= 0 || !skill.CanUseSkillCheckVehicle)
            return true;
        var cooltime = skill.Cooltime;
        timeLeft = left;
        CoreLogic.TryCalculateFeverModeCooltime(ref cooltime, ref timeLeft);
        ratio = cooltime <= 0 ? 0 : left > cooltime ? 0.01f : (cooltime - left) / cooltime;
        return true;
    }

    private void GiveButtonToNewest(EInputType button)
    {
        FreeButton(button);
        _skills.Values.Where(skill => skill.Button == button).MaxBy(static skill => skill.Number)?.InputType = button;
    }

    private void ApplyCooltimeDown(float seconds, bool isLargeEffect, ESkillClassType type)
    {
        CoreLogic?.Events.SendEvent(new CoolTimeReductionEventData(this, type, seconds, isLargeEffect));
        foreach (var skill in _skills.Values)
        {
            if (skill.SkillClassType == type)
                skill.CooltimeDown(seconds);
        }
    }

    private void ApplyCooltimeUp(float seconds, ESkillClassType type)
    {
        CoreLogic?.Events.SendEvent(new CoolTimeIncreaseEventData(this, type, seconds));
        foreach (var skill in _skills.Values)
        {
            if (skill.SkillClassType == type)
                skill.CooltimeUp(seconds);
        }
    }
}
