namespace Kiv.Simulation.Board;

/// <summary>What a player rides. Vehicles never change and are shared; on foot a player rides <see cref="Empty"/>.</summary>
public class Vehicle
{
    public static readonly Vehicle Empty = new EmptyVehicle();

    public int TableID { get; init; }

    /// <summary>The item that gave it; 0 for none.</summary>
    public int ItemObjectID { get; init; }

    /// <summary>The skill that gave it; 0 for none.</summary>
    public int InvokedSkillId { get; init; }

    public bool IsFlyingVehicle { get; init; }

    public bool CanTakeItem { get; init; }

    /// <summary>Degrees by which the rider leans back.</summary>
    public float RotX { get; init; }

    /// <summary>The vehicle of that row; without one the player stays on foot.</summary>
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

/// <summary>A vehicle whose speed level replaces the rider's own.</summary>
public sealed class FixedSpeedVehicle : Vehicle
{
    public int FixedSpeedLevel { get; init; }
}
