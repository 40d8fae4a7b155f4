namespace Kiv.Simulation.Bots;

/// <summary>Whom a computer player can see: everybody who is about a screen away or nearer, and not hidden.</summary>
internal sealed class BotSight(Player player, AISystem board)
{
    // How many cells a player sees to each side, which is about what the screen shows.
    private const int SightX = 10;
    private const int SightY = 7;

    /// <summary>How far a player sees in the fog of the mode "tag", at first and in the last phase.</summary>
    private const int FogSight = 6;
    private const int LateFogSight = 3;

    /// <summary>All team-mates, also those whom the player can't see.</summary>
    public List<Player> Friends { get; } = [];

    public List<Player> Rivals { get; } = [];

    /// <summary>Whether a player in one of the two lists has left the match.</summary>
    public bool HasLostSomebody => Friends.Exists(static other => other.CoreLogic == null) || Rivals.Exists(static other => other.CoreLogic == null);

    public bool IsInFog => player.HasAbnormalityType(EBuffType.kFog);

    public bool IsRival(Player other) => board.World.Type == EGameModeType.kZombie
        ? other.HasZombiePolymorphBuff != player.HasZombiePolymorphBuff
        : other.Team != player.Team;

    public void Look()
    {
        Friends.Clear();
        Rivals.Clear();
        foreach (var other in board.World.Players)
        {
            if (other == player || other.State is Player.PlayerDeadState)
                continue;
            if (!IsRival(other))
                Friends.Add(other);
            else if (CanSee(other))
                Rivals.Add(other);
        }
    }

    /// <summary>The nearest rival in sight.</summary>
    public Player? FindRival(Func<Player, bool>? accepts = null) => FindNearest(Rivals, accepts);

    /// <summary>
    /// Whether the player knows where the other is. They roughly know it of everybody, but not of rivals who hide on their part of the board.
    /// </summary>
    public bool Knows(Player other) => !IsRival(other) || !IsInView(other.TargetCoord) || CanSee(other);

    /// <summary>The nearest rival whose place the player knows, even if they can't see them.</summary>
    public Player? FindNearestKnownRival()
    {
        Player? nearest = null;
        foreach (var other in board.World.Players)
        {
            if (other.State is not Player.PlayerDeadState && IsRival(other) && Knows(other)
                && (nearest == null || DistanceTo(other) < DistanceTo(nearest)))
                nearest = other;
        }
        return nearest;
    }

    public Player? FindFriend(Func<Player, bool>? accepts = null) => FindNearest(Friends, accepts);

    public bool IsRivalWithin(float range) => FindRival() is { } rival && DistanceTo(rival) <= range;

    public float DistanceTo(Player other) => Vector2.Distance(player.Position, other.Position);

    /// <summary>Whether the player could see somebody on the cell.</summary>
    public bool CanSee(StCellCoord cell)
    {
        if (!IsInView(cell))
            return false;
        var way = cell - player.TargetCoord;
        if (player.HasAbnormalityType(EBuffType.kZombieFog)
            && way.X * way.X + way.Y * way.Y is var distance && distance > (board.World.EnabledFeverMode ? LateFogSight * LateFogSight : FogSight * FogSight))
            return false;
        return IsBeside(cell) || (!IsInFog && !board.IsHiddenFrom(player.Team, cell));
    }

    /// <summary>Whether the player sees a rival. In the last phase of tag, arrows show the hunters where each runner is.</summary>
    private bool CanSee(Player rival) => rival.HasAbnormalityType(EBuffType.kZombieTargetNavigationVisible)
        || ((!rival.IsUnseen || IsBeside(rival.TargetCoord)) && CanSee(rival.TargetCoord));

    private bool IsInView(StCellCoord cell) =>
        Math.Abs(cell.X - player.TargetCoord.X) <= SightX && Math.Abs(cell.Y - player.TargetCoord.Y) <= SightY;

    private bool IsBeside(StCellCoord cell) => StCellCoord.CalcDistanceCoord(cell, player.TargetCoord) <= 1;

    private Player? FindNearest(List<Player> players, Func<Player, bool>? accepts)
    {
        Player? nearest = null;
        foreach (var other in players)
        {
            if ((accepts == null || accepts(other)) && (nearest == null || DistanceTo(other) < DistanceTo(nearest)))
                nearest = other;
        }
        return nearest;
    }
}
