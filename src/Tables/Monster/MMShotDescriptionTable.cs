namespace Kiv.Tables.Monster;

/// <summary>Bullets that a gun fires at the same time. Each list has an entry for each bullet.</summary>
public sealed class MMShotDescriptionTable()
    : KeyedTable<MMShotDescriptionTable, int, MMShotDescriptionTable.MMShotDescriptionData>("MMShotDescription", "vk_mmshot_description.json", row => row.ID)
{
    public sealed class MMShotDescriptionData
    {
        public int ID { get; init; }
        public bool IsTowardTarget { get; init; }
        public int PreDelay { get; init; }
        public int NumOfShots { get; init; }
        /// <summary>In degrees, from the direction in which the gun points.</summary>
        public int[] MinAngles { get; init; } = [];
        public int[] MaxAngles { get; init; } = [];
        public int[] HorzOffsets { get; init; } = [];
        public int[] DamagePermille { get; init; } = [];
    }
}
