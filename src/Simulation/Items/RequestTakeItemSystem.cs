namespace Kiv.Simulation.Items;

/// <summary>Asks for the items on which players stand, once for each item. If several lie on a cell, they are taken one after another.</summary>
public sealed class RequestTakeItemSystem(GameCore core) : GameSystem(core)
{
    private readonly HashSet<uint> _requested = [];

    public override ESystemOrder Order => ESystemOrder.kItemSystem;

    public override void Initailize() => Listen<ResPlayerTakeItemEventData>(answer => _requested.Remove(answer.ItemUID));

    public override void PreUpdate(float timeDelta)
    {
        foreach (var player in Core.Players)
        {
            if (player.Role!.IsServerDriven || !player.CanTakeItem)
                continue;
            if (Core.GetTileObject<ItemObject>(player.TargetCoord) is { } item && !(item is FlagItemObject && player.HasFlag) && _requested.Add(item.UID))
                Core.Events.SendEvent(new ReqPlayerTakeItemEventData(player, item, Core.CurrentTimestamp));
        }
    }
}
