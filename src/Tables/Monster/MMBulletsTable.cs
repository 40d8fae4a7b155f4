namespace Kiv.Tables.Monster;

public sealed class MMBulletsTable()
    : KeyedTable<MMBulletsTable, int, MMBulletsTable.MMBulletsData>("MMBullets", "vk_mmbullets.json", row => row.ID)
{
    public sealed class MMBulletsData
    {
        public int ID { get; init; }
        /// <summary>1 basic, 2 meteor, 3 cannonball, 4 fuse arrow.</summary>
        public int BulletType { get; init; }
        public int ADRatio { get; init; }
        [ResourcePath] public string TemplatePath { get; init; } = "";
        /// <summary>Fired where the bullet ends.</summary>
        [RowOf<MMWeaponsTable>] public int[] WeaponIDs { get; init; } = [];
        /// <summary>Basic: life. Meteor: judging, end. Others: effect.</summary>
        public int[] Times { get; init; } = [];
        /// <summary>Basic: passes blocks, flies at the target.</summary>
        public bool[] Flags { get; init; } = [];
        /// <summary>Of what it hits with, in thousandths of a cell.</summary>
        public int Radius { get; init; } = 150;
        public string[] BulletSounds { get; init; } = [];
    }
}
