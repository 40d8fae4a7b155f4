using Kiv.Tables.Paths;

namespace Kiv.Tables.Match;

public sealed class VehicleTable()
    : KeyedTable<VehicleTable, int, VehicleTable.VehicleData>("Vehicle", "vk_vehicle.json", row => row.ID)
{
    public sealed class VehicleData
    {
        public int ID { get; init; }
        public string Name { get; init; } = "";
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        [RowOf<PlayerAnimStateTable>] public int AnimState { get; init; }
        /// <summary>Shown when the rider gets in.</summary>
        public int SpawnParticle { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string AppearSound { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string DisappearSound { get; init; } = "";
        public bool FlyingVehicle { get; init; }
        public bool CanTakeItem { get; init; }
        /// <summary>The rider's speed level.</summary>
        public int Speed { get; init; }
        /// <summary>Degrees.</summary>
        public int RotX { get; init; }
    }
}
