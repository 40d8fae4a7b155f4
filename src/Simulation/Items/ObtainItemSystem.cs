namespace Kiv.Simulation.Items;

/// <summary>Gives players the items that they ask for. A giant crushes the item instead.</summary>
public sealed class ObtainItemSystem(GameCore core) : GameSystem(core)
{
    // Items that players have got in this tick. The items are still on the board.
    private readonly HashSet<uint> _granted = [];

    public override ESystemOrder Order => ESystemOrder.kItemSystem;

    // This system runs before the one that sends the requests of this tick.
    public override int TieOrder => -1;

    public override void Initailize() => Listen<ReqPlayerTakeItemEventData>(request => TryGrant(request));

    public override void PostUpdate(float timeDelta) => _granted.Clear();

    /// <summary>Gives an item to the first player who asks for it.</summary>
    internal bool TryGrant(ReqPlayerTakeItemEventData request)
    {
        var item = request.TakeItemObject;
        var isThere = Core.GetTileObject<ItemObject>(item.UID) == item && _granted.Add(item.UID);
        if (isThere && request.TargetPlayer.HasGiantization)
        {
            Core.Events.SendEvent(new DiscardItemEventData(item.UID, request.Timestamp));
            return false;
        }
        IngameItemTable.GetTableRow(item.ItemID).TryGetItemEffect(out _, out var amount);
        Core.Events.SendEvent(new ResPlayerTakeItemEventData(request.TargetPlayer, item.UID, item.ItemID, isThere, request.Timestamp, (uint)amount));
        return isThere;
    }
}
