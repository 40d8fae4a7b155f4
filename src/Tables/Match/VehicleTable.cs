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
        /// <summary>The particles that appear when the player gets on the vehicle.</summary>
        [RowOf<ResourcePathParticlesTable>] public int SpawnParticle { get; init; }
        [RowOf<ResourcePathSoundClipsTable>] public string AppearSound { get; init; } = "";
        [RowOf<ResourcePathSoundClipsTable>] public string DisappearSound { get; init; } = "";
        public bool FlyingVehicle { get; init; }
        public bool CanTakeItem { get; init; }
        /// <summary>The speed level of the player on the vehicle.</summary>
        public int Speed { get; init; }
        /// <summary>In degrees.</summary>
        public int RotX { get; init; }
    }
}
