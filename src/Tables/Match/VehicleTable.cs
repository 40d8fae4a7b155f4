namespace Kiv.Tables.Match;

public sealed class VehicleTable()
    : KeyedTable<VehicleTable, int, VehicleTable.VehicleData>("Vehicle", "vk_vehicle.json", row => row.ID)
{
    public sealed class VehicleData
    {
        public int ID { get; init; }
        /// <summary>Name of the vehicle; the vehicle's mesh object is named with it.</summary>
        public string Name { get; init; } = "";
        /// <summary>Key of the vehicle's row in the Models table.</summary>
        [RowOf<ModelsTable>] public int ModelID { get; init; }
        /// <summary>EPlayerAnimState the player view plays on the rider when the player gets into the vehicle, waiting for its end.</summary>
        [RowOf<PlayerAnimStateTable>] public int AnimState { get; init; }
        /// <summary>Id of the view particle (a key of the particle path table) played on the player when getting in.</summary>
        public int SpawnParticle { get; init; }
        /// <summary>Sound clip name played at the player's position when getting in.</summary>
        public string AppearSound { get; init; } = "";
        /// <summary>Sound clip name played at the player's position when getting out.</summary>
        public string DisappearSound { get; init; } = "";
        /// <summary>The vehicle flies: its rider counts as in the air.</summary>
        public bool FlyingVehicle { get; init; }
        /// <summary>A rider can pick up items.</summary>
        public bool CanTakeItem { get; init; }
        /// <summary>Fixed speed level of the vehicle: the rider's speed level while riding is set from it.</summary>
        public int Speed { get; init; }
        /// <summary>Tilt of the vehicle about the x axis in degrees; the vehicle stores it as a float and the player view uses it.</summary>
        public int RotX { get; init; }
    }
}
