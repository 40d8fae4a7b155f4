using Kiv.Tables.Paths;

namespace Kiv.Tables.Monster;

public sealed class MMMonsterTable()
    : KeyedTable<MMMonsterTable, int, MMMonsterTable.MMMonsterData>("MMMonster", "vk_mmmonster.json", row => row.ID)
{
    public sealed class MMMonsterData
    {
        public int ID { get; init; }
        [ValueOf<EMMMonsterType>] public int MonsterType { get; init; }
        [ValueOf<EMMMonsterMovementType>] public int MovementType { get; init; }
        [ValueOf<EMMMonsterAttackType>] public int AttackType { get; init; }
        [TextKey] public string NameKey { get; init; } = "";
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        public int BalloonScale { get; init; }
        /// <summary>x, y and z with commas between them.</summary>
        public string BalloonPosOffset { get; init; } = "";
        public int OrbDropAmount { get; init; }
        public int HitboxRadius { get; init; }
        public int ColliderRadius { get; init; }
        public int BalloonTime { get; init; }
        public int BaseHP { get; init; }
        public int BaseAD { get; init; }
        [RowOf<MMMonsterStatesTable>] public int StartState { get; init; }
        [RowOf<MMMonsterStatesTable>] public int[] States { get; init; } = [];
        /// <summary>When the monster has at most this percentage of its HP, it changes to the state <see cref="LowHpState"/>.</summary>
        public int LowHpPercent { get; init; }
        [RowOf<MMMonsterStatesTable>] public int LowHpState { get; init; }
        [RowOf<MMMonsterTable>] public int[] MonsterIDsOnDie { get; init; } = [];
        [RowOf<MMWeaponsTable>] public int[] WeaponIDsOnDie { get; init; } = [];
        /// <summary>
        /// When this monster dies, others can appear. The list has an x and a y for each of them, seen from this monster.
        /// </summary>
        public int[] OffsetsOnDieSpawn { get; init; } = [];
        [RowOf<ResourcePathSoundClipsTable>] public string OnHitSound { get; init; } = "";
        public bool CanBeKilledByCommaShot { get; init; }
        public int OutlineBorder { get; init; }
        public string OutlineColorRGBA { get; init; } = "";
    }
}

public enum EMMMonsterType { kUnknown, kNormal, kMiddleBoss, kFinalBoss }

public enum EMMMonsterMovementType { kNone, kGround, kFlying }

public enum EMMMonsterAttackType { kNone, kMelee, kRanged }
