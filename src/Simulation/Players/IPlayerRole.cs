namespace Kiv.Simulation.Players;

/// <summary>Lets a match make the roles of its players by type.</summary>
public interface IPlayerRole<TSelf>
    where TSelf : PlayerRole
{
    static abstract TSelf Create(GameCore core, Player player);
}
