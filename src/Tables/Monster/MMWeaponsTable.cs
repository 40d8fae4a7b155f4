namespace Kiv.Tables.Monster;

/// <summary>Weapons of players, monsters, bullets and items. What the lists hold depends on the type.</summary>
public sealed class MMWeaponsTable()
    : KeyedTable<MMWeaponsTable, int, MMWeaponsTable.MMWeaponsData>("MMWeapons", "vk_mmweapons.json", row => row.ID)
{
    public sealed class MMWeaponsData
    {
        public int ID { get; init; }
        /// <summary>1 gun, 2 area of effect, 3 melee, 4 area shot, 5 beam.</summary>
        public int WeaponType { get; init; }
        [RowOf<MMBulletsTable>] public int[] BulletIDs { get; init; } = [];
        /// <summary>Tags of what it hits.</summary>
        public string[] HitTargets { get; init; } = [];
        public int ModelID { get; init; }
        /// <summary>What an area of effect looks like at a radius of 1.</summary>
        [ResourcePath] public string TemplatePath { get; init; } = "";
        public int ADRatio { get; init; }
        /// <summary>
        /// Gun and melee: before, after. Area of effect: start and end, judging start, end and interval. Area shot: before, freezing, poisoning.
        /// Beam: start and end of the warning, of the stream and of the judging, then the interval.
        /// </summary>
        public int[] Times { get; init; } = [];
        /// <summary>Gun: bounces off walls, ricochets.</summary>
        public int[] Counts { get; init; } = [];
        /// <summary>Gun: reach, ricochet. Melee: reach. Area shot: least and most distance. Area of effect: radius. Beam: half its width.</summary>
        public int[] Ranges { get; init; } = [];
        /// <summary>Gun: pierces, keeps the animation. Beam: turns after its target.</summary>
        public bool[] Flags { get; init; } = [];
        public int[] Speeds { get; init; } = [];
        public string[] SFXs { get; init; } = [];
        /// <summary>The shots of a gun, in their order.</summary>
        [RowOf<MMShotDescriptionTable>] public int[] AdditionalList { get; init; } = [];
        public int KnockbackDistance { get; init; }
        /// <summary>An EMMAimGuideType value.</summary>
        public int AimGuideType { get; init; }
        public int AimRange { get; init; }
    }
}

public enum EMMAimGuideType { kUndefined, kStraight, kBounceTracing, kMark }
