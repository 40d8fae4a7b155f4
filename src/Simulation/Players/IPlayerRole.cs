namespace Kiv.Simulation.Players;

/// <summary>Lets a match create the roles of its players from a type argument.</summary>
public interface IPlayerRole<TSelf>
    where TSelf : PlayerRole
{
    static abstract TSelf Create(GameCore core, Player player);
}
