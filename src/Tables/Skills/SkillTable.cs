namespace Kiv.Tables.Skills;

public sealed class SkillTable()
    : KeyedTable<SkillTable, int, SkillTable.SkillData>("Skill", "vk_skill.json", row => row.ID)
{
    public sealed class SkillData
    {
        public int ID { get; init; }
        /// <summary>The skill is released once the server's content has reached this version.</summary>
        public int ContentsVersion { get; init; }
        public int Order { get; init; }
        /// <summary>The description whose icon is shown for the skill's bad effects.</summary>
        [RowOf<SkillDescriptionTable>] public int SkillDescriptionID { get; init; }
        public int IngamePurchaseMoneyType { get; init; }
        public int IngamePurchasePrice { get; init; }
        /// <summary>Bots hold the skill back when water comes within so many milliseconds.</summary>
        public int ForbidAiUseSkillTime { get; init; }
        [ResourcePath] public string ChargingSpriteViewPath { get; init; } = "";
        [RowOf<PlayerAnimStateTable>] public int ChargingAnimState { get; init; }
        [RowOf<PlayerAnimStateTable>] public int ChargingCancelAnimState { get; init; }
        public int ChargingPlayerParticleType { get; init; }
        public int FullChargingPlayerParticleType { get; init; }
        [RowOf<PlayerAnimStateTable>] public int CastAnimState { get; init; }
        public int PlayerParticleType { get; init; }
        /// <summary>When the particle shows: 0 in the open, 1 in a bush among friends, 2 hidden, 3 dead. Empty for always.</summary>
        public int[] PlayerParticleVisibleStates { get; init; } = [];
        /// <summary>Who sees the cells at the cast: 1 the caster's team, 2 rivals and the caster, 3 everybody, 4 the caster.</summary>
        public int WarningType { get; init; }
        /// <summary>Ids of three decimal digits each: sounds, shake at the cast, zoom, shake when hit.</summary>
        public long SkillGroupValue { get; init; }
        /// <summary>An ESkillType.</summary>
        public int SkillType { get; init; }
        /// <summary>An ESkillClassType.</summary>
        public int ClassType { get; init; }
        /// <summary>An ESkillActiveType.</summary>
        public int ActivateType { get; init; }
        /// <summary>When it can be used: an ESkillConditionType. What sets it off, for a passive one: an EPassiveSkillConditionType.</summary>
        public int ConditionType { get; init; }
        public int ConditionParam { get; init; }
        /// <summary>Milliseconds before the first use.</summary>
        public int InitialCoolTime { get; init; }
        /// <summary>Milliseconds by number of uses; the last entry goes on.</summary>
        public int[] CoolTime { get; init; } = [];
        /// <summary>Whether using it again sets off the bubbles it has placed.</summary>
        public bool RemoteActive { get; init; }
        /// <summary>Milliseconds to reach each level of charging; empty for a skill that isn't charged.</summary>
        public int[] ChargingTime { get; init; } = [];
        /// <summary>Milliseconds from the cast to its effect.</summary>
        public int DelayTimeAfterCharging { get; init; }
        /// <summary>An ETargetType.</summary>
        public int TargetType { get; init; }
        /// <summary>Cells within which a bad target is moved to a good one.</summary>
        public int TargetCorrectionRange { get; init; }
        /// <summary>What makes a target good: an ETargetCorrectionCondition.</summary>
        public int TargetCorrectionCondition { get; init; }
        /// <summary>An EScopeType by level of charging.</summary>
        public int[] ScopeType { get; init; } = [];
        /// <summary>Cells by level of charging.</summary>
        public int[] ScopeRange { get; init; } = [];
        /// <summary>An EScopeFilterType.</summary>
        public int ScopeFilter { get; init; }
        /// <summary>What cuts the scope short when the filter asks for it.</summary>
        [RowOf<SkillObjectTable>] public int[] ScopeInterruptBlockIDs { get; init; } = [];
        /// <summary>An ESkillMoveToTargetType.</summary>
        public int MoveToTarget { get; init; }
        /// <summary>The targets of the first group of buffs: an ESkillEnemyType.</summary>
        public int EnemyType01 { get; init; }
        [RowOf<SkillBuffTable>] public int[] BuffID01 { get; init; } = [];
        /// <summary>An EBuffGoodness.</summary>
        public int BuffGoodness01 { get; init; }
        /// <summary>Bits of the core abilities that change how long the buffs last.</summary>
        public uint CoreApply01 { get; init; }
        /// <summary>Milliseconds.</summary>
        public int BuffTime01 { get; init; }
        /// <summary>What is cast when the buffs end.</summary>
        [RowOf<SkillTable>] public int NextSkillId01 { get; init; }
        public int EnemyType02 { get; init; }
        public uint CoreApply02 { get; init; }
        [RowOf<SkillBuffTable>] public int[] BuffID02 { get; init; } = [];
        public int BuffGoodness02 { get; init; }
        public int BuffTime02 { get; init; }
        [RowOf<SkillTable>] public int NextSkillId02 { get; init; }
        [RowOf<SkillObjectTable>] public int ObjectID { get; init; }
        /// <summary>Cells a second.</summary>
        public int ObjectSpeed { get; init; }
        /// <summary>An EObjectDirections, seen from the caster.</summary>
        public int ObjectDirection { get; init; }
        /// <summary>Milliseconds it flies or stays.</summary>
        public int ObjectHoldingTime { get; init; }
        /// <summary>How long before its end a disguise begins to flicker.</summary>
        public int FinalizeDurationInMs { get; init; }
        /// <summary>Whether it goes on when the caster is silenced.</summary>
        public bool IgnoreSilence { get; init; }
        public bool EndsCamouflage { get; init; }
        /// <summary>Whether the player may go on to the next step at once.</summary>
        public bool CanForceStartNextSkillManually { get; init; }
        public bool DrawDirection { get; init; }
    }
}
