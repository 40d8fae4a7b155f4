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
            // A player carries one flag at most, also while the answer for a flag is still on its way.
            var mayTakeFlag = !player.HasFlag;
            foreach (var tileObject in Core.TileAt(player.TargetCoord)?.ObjectCaches ?? [])
            {
                if (tileObject is not ItemObject item || (item is FlagItemObject && !mayTakeFlag))
                    continue;
                mayTakeFlag &= item is not FlagItemObject;
                if (_requested.Add(item.UID))
                    Core.Events.SendEvent(new ReqPlayerTakeItemEventData(player, item, Core.CurrentTimestamp));
            }
        }
    }
}
