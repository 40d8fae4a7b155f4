namespace Kiv.Tables.Monster;

public sealed class MMMonsterTable()
    : KeyedTable<MMMonsterTable, int, MMMonsterTable.MMMonsterData>("MMMonster", "vk_mmmonster.json", row => row.ID)
{
    public sealed class MMMonsterData
    {
        public int ID { get; init; }
        /// <summary>An EMMMonsterType value.</summary>
        public int MonsterType { get; init; }
        /// <summary>An EMMMonsterMovementType value.</summary>
        public int MovementType { get; init; }
        /// <summary>An EMMMonsterAttackType value.</summary>
        public int AttackType { get; init; }
        [TextKey] public string NameKey { get; init; } = "";
        public int ModelID { get; init; }
        public int BalloonScale { get; init; }
        /// <summary>x,y,z</summary>
        public string BalloonPosOffset { get; init; } = "";
        public int OrbDropAmount { get; init; }
        public int HitboxRadius { get; init; }
        public int ColliderRadius { get; init; }
        public int BalloonTime { get; init; }
        public int BaseHP { get; init; }
        public int BaseAD { get; init; }
        [RowOf<MMMonsterStatesTable>] public int StartState { get; init; }
        [RowOf<MMMonsterStatesTable>] public int[] States { get; init; } = [];
        /// <summary>At or below this percentage of HP the monster switches to <see cref="LowHpState"/>.</summary>
        public int LowHpPercent { get; init; }
        [RowOf<MMMonsterStatesTable>] public int LowHpState { get; init; }
        [RowOf<MMMonsterTable>] public int[] MonsterIDsOnDie { get; init; } = [];
        [RowOf<MMWeaponsTable>] public int[] WeaponIDsOnDie { get; init; } = [];
        /// <summary>The x and y offset of each monster that spawns when this one dies.</summary>
        public int[] OffsetsOnDieSpawn { get; init; } = [];
        public string OnHitSound { get; init; } = "";
        public bool CanBeKilledByCommaShot { get; init; }
        public int OutlineBorder { get; init; }
        public string OutlineColorRGBA { get; init; } = "";
    }
}

public enum EMMMonsterType { kUnknown, kNormal, kMiddleBoss, kFinalBoss }

public enum EMMMonsterMovementType { kNone, kGround, kFlying }

public enum EMMMonsterAttackType { kNone, kMelee, kRanged }
