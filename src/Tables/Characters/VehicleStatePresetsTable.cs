/*
 * Gives each preset ID the vehicle's animation state in a match, written as the state's name and
 * not its number.
 */
namespace Kiv.Tables.Characters;

public sealed class VehicleStatePresetsTable()
    : KeyedTable<VehicleStatePresetsTable, int,
        VehicleStatePresetsTable.VehicleStatePresetsData>("VehicleStatePresets", "vk_vehicle_state_presets.json", row => row.ID)
{
    public sealed class VehicleStatePresetsData
    {
        public int ID { get; init; }
        [ValueOf("JOVMeshVehicle.EState")] public string Ingame { get; init; } = "";
    }
}
