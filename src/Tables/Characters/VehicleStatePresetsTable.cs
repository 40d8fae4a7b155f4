namespace Kiv.Tables.Characters;

public sealed class VehicleStatePresetsTable()
    : KeyedTable<VehicleStatePresetsTable, int, VehicleStatePresetsTable.VehicleStatePresetsData>("VehicleStatePresets", "vk_vehicle_state_presets.json", row => row.ID)
{
    public sealed class VehicleStatePresetsData
    {
        public int ID { get; init; }
        /// <summary>Name of one JOVMeshVehicle.EState member (such as kStand) that belongs to the in-match preset; empty when the row adds none.</summary>
        public string Ingame { get; init; } = "";
    }
}
