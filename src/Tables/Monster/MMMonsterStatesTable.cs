namespace Kiv.Tables.Monster;

public enum EMMStateType
{
    kApproach = 1, kAttack, kRoam, kDash, kJump, kSwitch, kTransform, kSummon, kKillSelf, kAlterScale, kAim, kStraight, kTeleport, kRoamingDash,
}

/// <summary>The states of monsters, which say what a monster does. The meaning of the lists depends on the type of the state.</summary>
public sealed class MMMonsterStatesTable()
    : KeyedTable<MMMonsterStatesTable, int, MMMonsterStatesTable.MMMonsterStatesData>("MMMonsterStates", "vk_mmmonster_states.json", row => row.ID)
{
    public sealed class MMMonsterStatesData
    {
        public int ID { get; init; }
        [ValueOf<EMMStateType>] public int StateType { get; init; }
        public int[] Speeds { get; init; } = [];
        public int[] Ranges { get; init; } = [];
        [RowOf<MMMonsterStatesTable>] public int[] NextStates { get; init; } = [];
        public int[] Cooltimes { get; init; } = [];
        public bool[] Flags { get; init; } = [];
        [RowOf<MMWeaponsTable>] public int[] WeaponIDs { get; init; } = [];
        [RowOf<MMMonsterTable>] public int[] MonsterIDs { get; init; } = [];
        public int[] Counts { get; init; } = [];
        public int[] Probabilities { get; init; } = [];
        public int[] Times { get; init; } = [];
        public int[] Effects { get; init; } = [];
        public int[] ModelIDs { get; init; } = [];
        public int[] AdditionalList { get; init; } = [];
        public int KnockbackMultiplier { get; init; }
        /// <summary>The first animation is the usual one. Some states use the others as well.</summary>
        [ValueOf("EMMAnimation")] public string[] Animations { get; init; } = [];
    }
}
