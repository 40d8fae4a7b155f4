using Kiv.Tables.Paths;

namespace Kiv.Tables.Monster;

public enum EMMBulletType { kBasic = 1, kMeteor, kCannonball, kFuseArrow }

public sealed class MMBulletsTable()
    : KeyedTable<MMBulletsTable, int, MMBulletsTable.MMBulletsData>("MMBullets", "vk_mmbullets.json", row => row.ID)
{
    public sealed class MMBulletsData
    {
        public int ID { get; init; }
        [ValueOf<EMMBulletType>] public int BulletType { get; init; }
        public int ADRatio { get; init; }
        [ResourcePath] public string TemplatePath { get; init; } = "";
        /// <summary>The weapons that are fired where the bullet ends.</summary>
        [RowOf<MMWeaponsTable>] public int[] WeaponIDs { get; init; } = [];
        /// <summary>For a meteor: when it hits, and when it ends. For all others: how long the end of the bullet is shown.</summary>
        public int[] Times { get; init; } = [];
        /// <summary>For a basic bullet, the first value says whether it flies through blocks. The second value isn't used.</summary>
        public bool[] Flags { get; init; } = [];
        /// <summary>The radius within which the bullet hits, in thousandths of a cell.</summary>
        public int Radius { get; init; } = 150;
        [RowOf<ResourcePathSoundClipsTable>] public string[] BulletSounds { get; init; } = [];
    }
}
