namespace Kiv.Tables.Monster;

/// <summary>Bullets that leave a gun together; the lists have an entry for each.</summary>
public sealed class MMShotDescriptionTable()
    : KeyedTable<MMShotDescriptionTable, int, MMShotDescriptionTable.MMShotDescriptionData>("MMShotDescription", "vk_mmshot_description.json", row => row.ID)
{
    public sealed class MMShotDescriptionData
    {
        public int ID { get; init; }
        public bool IsTowardTarget { get; init; }
        public int PreDelay { get; init; }
        public int NumOfShots { get; init; }
        /// <summary>In degrees from where the gun points.</summary>
        public int[] MinAngles { get; init; } = [];
        public int[] MaxAngles { get; init; } = [];
        public int[] HorzOffsets { get; init; } = [];
        public int[] DamagePermille { get; init; } = [];
    }
}
