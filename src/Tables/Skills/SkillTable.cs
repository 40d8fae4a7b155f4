using Kiv.Tables.Paths;

namespace Kiv.Tables.Skills;

public sealed class SkillTable()
    : KeyedTable<SkillTable, int, SkillTable.SkillData>("Skill", "vk_skill.json", row => row.ID)
{
    public sealed class SkillData
    {
        public int ID { get; init; }
        /// <summary>The skill is available when the server's content has at least this version.</summary>
        public int ContentsVersion { get; init; }
        public int Order { get; init; }
        /// <summary>The description whose icon is shown on players with the skill's bad buffs.</summary>
        [RowOf<SkillDescriptionTable>] public int SkillDescriptionID { get; init; }
        [ValueOf<EMoneyType>] public int IngamePurchaseMoneyType { get; init; }
        public int IngamePurchasePrice { get; init; }
        /// <summary>Computer players don't use the skill if water will reach them within this many milliseconds.</summary>
        public int ForbidAiUseSkillTime { get; init; }
        [ResourcePath] public string ChargingSpriteViewPath { get; init; } = "";
        [RowOf<PlayerAnimStateTable>] public int ChargingAnimState { get; init; }
        [RowOf<PlayerAnimStateTable>] public int ChargingCancelAnimState { get; init; }
        [RowOf<ResourcePathParticlesTable>] public int ChargingPlayerParticleType { get; init; }
        [RowOf<ResourcePathParticlesTable>] public int FullChargingPlayerParticleType { get; init; }
        [RowOf<PlayerAnimStateTable>] public int CastAnimState { get; init; }
        [RowOf<ResourcePathParticlesTable>] public int PlayerParticleType { get; init; }
        /// <summary>The states of the player in which the particle is visible; empty for all.</summary>
        [ValueOf<ETransparentState>] public int[] PlayerParticleVisibleStates { get; init; } = [];
        /// <summary>Who sees the cells that the skill will hit.</summary>
        [ValueOf<EWarningType>] public int WarningType { get; init; }
        /// <summary>
        /// Four ids with three digits each, in one number: sounds, camera shake for the caster, zoom, and camera
        /// shake for a player who is hit.
        /// </summary>
        public long SkillGroupValue { get; init; }
        [ValueOf<ESkillType>] public int SkillType { get; init; }
        [ValueOf<ESkillClassType>] public int ClassType { get; init; }
        [ValueOf<ESkillActiveType>] public int ActivateType { get; init; }
        /// <summary>When players can use the skill. For a passive skill: what starts it.</summary>
        [ValueOf<ESkillConditionType>, ValueOf<EPassiveSkillConditionType>] public int ConditionType { get; init; }
        public int ConditionParam { get; init; }
        /// <summary>The cooldown before the first use, in milliseconds.</summary>
        public int InitialCoolTime { get; init; }
        /// <summary>The cooldown after each use, in milliseconds. After the last entry, that entry is used again.</summary>
        public int[] CoolTime { get; init; } = [];
        /// <summary>Whether the player sets off the bubbles of the skill by using it again.</summary>
        public bool RemoteActive { get; init; }
        /// <summary>How many milliseconds it takes to charge the skill to each level; empty if it isn't charged.</summary>
        public int[] ChargingTime { get; init; } = [];
        /// <summary>How many milliseconds after the cast the skill has its effect.</summary>
        public int DelayTimeAfterCharging { get; init; }
        [ValueOf<ETargetType>] public int TargetType { get; init; }
        /// <summary>
        /// If the skill would have no effect on the target, a better one is chosen. This is how many cells away it can be.
        /// </summary>
        public int TargetCorrectionRange { get; init; }
        /// <summary>What makes a target good.</summary>
        [ValueOf<ETargetCorrectionCondition>] public int TargetCorrectionCondition { get; init; }
        /// <summary>The shape of the area at each level of charging.</summary>
        [ValueOf<EScopeType>] public int[] ScopeType { get; init; } = [];
        /// <summary>The size of the area at each level of charging, in cells.</summary>
        public int[] ScopeRange { get; init; } = [];
        [ValueOf<EScopeFilterType>] public int ScopeFilter { get; init; }
        /// <summary>The skill objects that block the area, if the filter says so.</summary>
        [RowOf<SkillObjectTable>] public int[] ScopeInterruptBlockIDs { get; init; } = [];
        [ValueOf<ESkillMoveToTargetType>] public int MoveToTarget { get; init; }
        /// <summary>Who gets the first group of buffs.</summary>
        [ValueOf<ESkillEnemyType>] public int EnemyType01 { get; init; }
        [RowOf<SkillBuffTable>] public int[] BuffID01 { get; init; } = [];
        [ValueOf<EBuffGoodness>] public int BuffGoodness01 { get; init; }
        /// <summary>The abilities of cores that change how long the buffs last, as bits.</summary>
        public uint CoreApply01 { get; init; }
        /// <summary>In milliseconds.</summary>
        public int BuffTime01 { get; init; }
        /// <summary>The skill that is cast when the buffs end.</summary>
        [RowOf<SkillTable>] public int NextSkillId01 { get; init; }
        [ValueOf<ESkillEnemyType>] public int EnemyType02 { get; init; }
        public uint CoreApply02 { get; init; }
        [RowOf<SkillBuffTable>] public int[] BuffID02 { get; init; } = [];
        [ValueOf<EBuffGoodness>] public int BuffGoodness02 { get; init; }
        public int BuffTime02 { get; init; }
        [RowOf<SkillTable>] public int NextSkillId02 { get; init; }
        [RowOf<SkillObjectTable>] public int ObjectID { get; init; }
        /// <summary>In cells a second.</summary>
        public int ObjectSpeed { get; init; }
        /// <summary>The direction in which the object flies, seen from the caster.</summary>
        [ValueOf<EObjectDirections>] public int ObjectDirection { get; init; }
        /// <summary>How many milliseconds the object flies or stays.</summary>
        public int ObjectHoldingTime { get; init; }
        /// <summary>How many milliseconds before its end a disguise begins to flicker.</summary>
        public int FinalizeDurationInMs { get; init; }
        /// <summary>Whether the skill goes on when the caster is silenced.</summary>
        public bool IgnoreSilence { get; init; }
        public bool EndsCamouflage { get; init; }
        /// <summary>Whether the player can start the next step of the skill early.</summary>
        public bool CanForceStartNextSkillManually { get; init; }
        public bool DrawDirection { get; init; }
    }
}
