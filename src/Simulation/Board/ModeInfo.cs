namespace Kiv.Simulation.Board;

public static class CaptureTheFlag
{
    /// <summary>A place where a team collects flags.</summary>
    public sealed class BaseInfo(int teamID, StCellCoord coordinate)
    {
        /// <summary>The team that owns the base; -1 for any team.</summary>
        public int TeamID { get; } = teamID;

        public StCellCoord Coordinate { get; } = coordinate;

        public int FlagCount { get; set; }

        public bool IsAlly(int teamID) => TeamID < 0 || TeamID == teamID;
    }
}

public static class ScoringMode
{
    public sealed record NavigationInfo(int TeamID, StCellCoord Coordinate, string Property)
    {
        public bool IsAlly(int teamID) => TeamID < 0 || TeamID == teamID;
    }
}

/// <summary>A rectangle of cells. Both corner cells belong to it.</summary>
public readonly record struct StZone(StCellCoord LeftBottom, StCellCoord RightTop);

public static class SeizeMode
{
    public sealed record Info(IReadOnlyList<StZone> Zones);
}

public static class DominionMode
{
    public sealed record Info(int SeizeTime, IReadOnlyList<StZone> Zones);
}
