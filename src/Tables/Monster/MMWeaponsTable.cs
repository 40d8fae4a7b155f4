using Kiv.Tables.Paths;

namespace Kiv.Tables.Monster;

public enum EMMWeaponType { kBulletGun = 1, kAreaOfEffect, kMeleeAttack, kAreaShot, kBeam }

/// <summary>The weapons of heroes, monsters, bullets and items. The meaning of the lists depends on the type of the weapon.</summary>
public sealed class MMWeaponsTable()
    : KeyedTable<MMWeaponsTable, int, MMWeaponsTable.MMWeaponsData>("MMWeapons", "vk_mmweapons.json", row => row.ID)
{
    public sealed class MMWeaponsData
    {
        public int ID { get; init; }
        [ValueOf<EMMWeaponType>] public int WeaponType { get; init; }
        [RowOf<MMBulletsTable>] public int[] BulletIDs { get; init; } = [];
        /// <summary>The tags of the units that the weapon can hit.</summary>
        public string[] HitTargets { get; init; } = [];
        [RowOf<CharacterPartTable>] public int ModelID { get; init; }
        /// <summary>The template for an area of effect. It is made for a radius of 1.</summary>
        [ResourcePath] public string TemplatePath { get; init; } = "";
        public int ADRatio { get; init; }
        /// <summary>
        /// Gun and melee: delay before and after the attack. Area of effect: start and end, then start, end and interval of the hits.
        /// Area shot: delay before, time of freezing and of poison. Beam: start and end of the warning, of the beam and of the hits,
        /// then the interval of the hits.
        /// </summary>
        public int[] Times { get; init; } = [];
        /// <summary>For a gun: how many times a bullet bounces off walls, and how many times it jumps to another monster.</summary>
        public int[] Counts { get; init; } = [];
        /// <summary>
        /// Gun: range of the bullets, and of a jump to another monster. Melee: range. Area shot: smallest and largest distance. Area of
        /// effect: radius. Beam: half its width.
        /// </summary>
        public int[] Ranges { get; init; } = [];
        /// <summary>
        /// Gun: whether bullets fly through monsters, and whether the animation is held. Beam: whether it follows its target.
        /// </summary>
        public bool[] Flags { get; init; } = [];
        public int[] Speeds { get; init; } = [];
        [RowOf<ResourcePathSoundClipsTable>] public string[] SFXs { get; init; } = [];
        /// <summary>For a gun: its groups of bullets, in the order in which they are fired.</summary>
        [RowOf<MMShotDescriptionTable>] public int[] AdditionalList { get; init; } = [];
        public int KnockbackDistance { get; init; }
        [ValueOf<EMMAimGuideType>] public int AimGuideType { get; init; }
        public int AimRange { get; init; }
    }
}

public enum EMMAimGuideType { kUndefined, kStraight, kBounceTracing, kMark }
