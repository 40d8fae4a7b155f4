namespace Kiv.Tables.Skills;

public sealed class SkillTable()
    : KeyedTable<SkillTable, int, SkillTable.SkillData>("Skill", "vk_skill.json", row => row.ID)
{
    public sealed class SkillData
    {
        public int ID { get; init; }
        /// <summary>The skill counts as released only while the server's content version is at least this value.</summary>
        public int ContentsVersion { get; init; }
        /// <summary>Sort order of the skill in skill lists, ascending.</summary>
        public int Order { get; init; }
        /// <summary>Row of the skill description table under which the in-match status view shows the debuffs the skill caused (one icon per description row, with the longest remaining time).</summary>
        [RowOf<SkillDescriptionTable>] public int SkillDescriptionID { get; init; }
        /// <summary>Money type (EMoneyType) of an in-match purchase.</summary>
        public int IngamePurchaseMoneyType { get; init; }
        /// <summary>Price of that purchase; carried, not read.</summary>
        public int IngamePurchasePrice { get; init; }
        /// <summary>Computer players do not use the skill when their cell is a hot zone of their danger map at any time up to this long from now (ms).</summary>
        public int ForbidAiUseSkillTime { get; init; }
        /// <summary>Resource path of the charging gauge object shown over the caster while charging; empty means none.</summary>
        public string ChargingSpriteViewPath { get; init; } = "";
        /// <summary>Player animation state while charging.</summary>
        [RowOf<PlayerAnimStateTable>] public int ChargingAnimState { get; init; }
        /// <summary>Player animation state when charging is cancelled.</summary>
        [RowOf<PlayerAnimStateTable>] public int ChargingCancelAnimState { get; init; }
        /// <summary>Player particle shown while charging.</summary>
        public int ChargingPlayerParticleType { get; init; }
        /// <summary>Player particle shown at full charge.</summary>
        public int FullChargingPlayerParticleType { get; init; }
        /// <summary>Player animation state on cast; also the key of the player animation state table for the riding and vehicle variants.</summary>
        [RowOf<PlayerAnimStateTable>] public int CastAnimState { get; init; }
        /// <summary>Player particle started on cast.</summary>
        public int PlayerParticleType { get; init; }
        /// <summary>Transparency states of the caster's view (GameSpriteViewPlayer.ETransparentState: kOpaque 0, kInBushVisible 1, kInBushHidden 2, kDead 3) in which the cast particle is shown.</summary>
        public int[] PlayerParticleVisibleStates { get; init; } = [];
        /// <summary>Who sees the burst warning on the skill's cells when it is cast, seen from the local player: 0 nobody.</summary>
        public int WarningType { get; init; }
        /// <summary>Four presentation ids packed in decimal digits.</summary>
        public long SkillGroupValue { get; init; }
        /// <summary>ESkillType.</summary>
        public int SkillType { get; init; }
        /// <summary>ESkillClassType.</summary>
        public int ClassType { get; init; }
        /// <summary>ESkillActiveType.</summary>
        public int ActivateType { get; init; }
        /// <summary>For an active skill an ESkillConditionType (use condition); for a passive skill an EPassiveSkillConditionType (trigger).</summary>
        public int ConditionType { get; init; }
        /// <summary>Parameter of the passive trigger (for example a count), given to the trigger checker.</summary>
        public int ConditionParam { get; init; }
        /// <summary>Lead time before the first use, when the skill level table has no row for the level (ms).</summary>
        public int InitialCoolTime { get; init; }
        /// <summary>Cooldown by use count: entry n is the cooldown for use count n; past the end the last entry is used (ms).</summary>
        public int[] CoolTime { get; init; } = [];
        /// <summary>When the skill's object is a bubble (skill object type kBubble) and the caster has such bubbles placed, using the skill sets them off instead of casting again.</summary>
        public bool RemoteActive { get; init; }
        /// <summary>Charging thresholds; entry k is the charging time at which level k + 1 is reached; empty for a skill without charging (ms).</summary>
        public int[] ChargingTime { get; init; } = [];
        /// <summary>Delay between the cast and its effect, also the length of the cast animation (ms).</summary>
        public int DelayTimeAfterCharging { get; init; }
        /// <summary>ETargetType.</summary>
        public int TargetType { get; init; }
        /// <summary>Radius within which a chosen target cell is corrected; 0 or less means no correction (cells).</summary>
        public int TargetCorrectionRange { get; init; }
        /// <summary>ETargetCorrectionCondition: what a corrected target cell must allow.</summary>
        public int TargetCorrectionCondition { get; init; }
        /// <summary>EScopeType per skill level (index = level − 1).</summary>
        public int[] ScopeType { get; init; } = [];
        /// <summary>Scope range per skill level (index = level − 1) (cells).</summary>
        public int[] ScopeRange { get; init; } = [];
        /// <summary>EScopeFilterType of the scope calculation.</summary>
        public int ScopeFilter { get; init; }
        /// <summary>Skill object ids whose skill-made tile objects cut a forward scope (used by the filter kDropBeyondSpecificSkillObject).</summary>
        [RowOf<SkillObjectTable>] public int[] ScopeInterruptBlockIDs { get; init; } = [];
        /// <summary>ESkillMoveToTargetType: how the caster moves to the target.</summary>
        public int MoveToTarget { get; init; }
        /// <summary>ESkillEnemyType of buff group 1: who is affected.</summary>
        public int EnemyType01 { get; init; }
        /// <summary>Buff rows applied to group 1.</summary>
        [RowOf<SkillBuffTable>] public int[] BuffID01 { get; init; } = [];
        /// <summary>EBuffGoodness of group 1.</summary>
        public int BuffGoodness01 { get; init; }
        /// <summary>Core-ability bits of group 1.</summary>
        public uint CoreApply01 { get; init; }
        /// <summary>Buff duration of group 1 (ms).</summary>
        public int BuffTime01 { get; init; }
        /// <summary>Follow-up skill of group 1 (0 none).</summary>
        [RowOf<SkillTable>] public int NextSkillId01 { get; init; }
        /// <summary>ESkillEnemyType of buff group 2.</summary>
        public int EnemyType02 { get; init; }
        /// <summary>Core-ability bits of group 2.</summary>
        public uint CoreApply02 { get; init; }
        /// <summary>Buff rows applied to group 2.</summary>
        [RowOf<SkillBuffTable>] public int[] BuffID02 { get; init; } = [];
        /// <summary>EBuffGoodness of group 2.</summary>
        public int BuffGoodness02 { get; init; }
        /// <summary>Buff duration of group 2 (ms).</summary>
        public int BuffTime02 { get; init; }
        /// <summary>Follow-up skill of group 2 (0 none).</summary>
        [RowOf<SkillTable>] public int NextSkillId02 { get; init; }
        /// <summary>Skill object row fired or installed by the skill; 0 none.</summary>
        [RowOf<SkillObjectTable>] public int ObjectID { get; init; }
        /// <summary>Speed of the fired object (cells per second).</summary>
        public int ObjectSpeed { get; init; }
        /// <summary>EObjectDirections: direction of the fired object relative to the caster.</summary>
        public int ObjectDirection { get; init; }
        /// <summary>How long the object travels or stays (ms).</summary>
        public int ObjectHoldingTime { get; init; }
        /// <summary>For a camouflage skill: the warning before the camouflage ends starts this long before its end (ms).</summary>
        public int FinalizeDurationInMs { get; init; }
        /// <summary>A running use of the skill is not cancelled by silence.</summary>
        public bool IgnoreSilence { get; init; }
        /// <summary>Casting the skill ends the caster's own camouflage.</summary>
        public bool EndsCamouflage { get; init; }
        /// <summary>A running effect of this step may be told by the player to proceed to its follow-up skill at once.</summary>
        public bool CanForceStartNextSkillManually { get; init; }
        /// <summary>When true, the skill's aiming directions are drawn after the delay the input asks for; when false they are never drawn (an endless delay).</summary>
        public bool DrawDirection { get; init; }
    }
}
