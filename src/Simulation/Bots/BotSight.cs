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

    /// <summary>The nearest rival, even if the player can't see them. Everybody roughly knows where the others are.</summary>
    public Player? FindNearestRivalOfAll()
    {
        Player? nearest = null;
        foreach (var other in board.World.Players)
        {
            if (other.State is not Player.PlayerDeadState && IsRival(other)
                && (nearest == null || DistanceTo(other) < DistanceTo(nearest)))
                nearest = other;
        }
        return nearest;
    }

    public Player? FindFriend(Func<Player, bool>? accepts = null) => FindNearest(Friends, accepts);

    public bool IsRivalWithin(float range) => FindRival() is { } rival && DistanceTo(rival) <= range;

    public float DistanceTo(Player other) => Vector2.Distance(player.Position, other.Position);

    private bool CanSee(Player rival)
    {
        // In the last phase, arrows show the hunters where this player is.
        if (rival.HasAbnormalityType(EBuffType.kZombieTargetNavigationVisible))
            return true;
        var way = rival.TargetCoord - player.TargetCoord;
        if (Math.Abs(way.X) > SightX || Math.Abs(way.Y) > SightY)
            return false;
        if (player.HasAbnormalityType(EBuffType.kZombieFog)
            && way.X * way.X + way.Y * way.Y is var distance && distance > (board.World.EnabledFeverMode ? LateFogSight * LateFogSight : FogSight * FogSight))
            return false;
        if (Math.Max(Math.Abs(way.X), Math.Abs(way.Y)) <= 1)
            return true;
        return !rival.IsUnseen && !IsInFog && !board.IsHiddenFrom(player.Team, rival.TargetCoord);
    }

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
