namespace Kiv.Simulation.Items;

/// <summary>Asks for the items on which players stand, once for each item.</summary>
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
            if (Core.GetTileObject<ItemObject>(player.TargetCoord) is not { } item)
                continue;
            if (player.HasFlag && item is FlagItemObject)
                continue;
            if (_requested.Add(item.UID))
                Core.Events.SendEvent(new ReqPlayerTakeItemEventData(player, item, Core.CurrentTimestamp));
        }
    }
}
