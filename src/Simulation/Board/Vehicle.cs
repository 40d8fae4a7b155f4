namespace Kiv.Simulation.Board;

/// <summary>What a player rides. Vehicles never change, so players share them. A player on foot rides <see cref="Empty"/>.</summary>
public class Vehicle
{
    public static readonly Vehicle Empty = new EmptyVehicle();

    public int TableID { get; init; }

    /// <summary>The item that gave the vehicle; 0 for none.</summary>
    public int ItemObjectID { get; init; }

    /// <summary>The skill that gave the vehicle; 0 for none.</summary>
    public int InvokedSkillId { get; init; }

    public bool IsFlyingVehicle { get; init; }

    public bool CanTakeItem { get; init; }

    /// <summary>By how many degrees the rider leans back.</summary>
    public float RotX { get; init; }

    /// <summary>Returns the vehicle of a table row. If there is no such row, the player stays on foot.</summary>
    public static Vehicle Create(int vehicleId, int itemId, int invokedSkillId) =>
        VehicleTable.GetTableRow(vehicleId) is not { } row ? Empty : new FixedSpeedVehicle
        {
            TableID = vehicleId,
            ItemObjectID = itemId,
            InvokedSkillId = invokedSkillId,
            FixedSpeedLevel = row.Speed,
            CanTakeItem = row.CanTakeItem,
            IsFlyingVehicle = row.FlyingVehicle,
            RotX = row.RotX,
        };

    public override string ToString() => $"[{GetType().Name}: ResourceName({TableID})]";
}

public sealed class EmptyVehicle : Vehicle
{
    public EmptyVehicle()
    {
        CanTakeItem = true;
        RotX = -10;
    }
}

/// <summary>A vehicle with a speed level of its own, which replaces the rider's.</summary>
public sealed class FixedSpeedVehicle : Vehicle
{
    public int FixedSpeedLevel { get; init; }
}
