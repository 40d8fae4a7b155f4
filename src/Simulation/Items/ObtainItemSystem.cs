namespace Kiv.Simulation.Items;

/// <summary>Gives a player the item it asked for; giants crush it.</summary>
public sealed class ObtainItemSystem(GameCore core) : GameSystem(core)
{
    public override ESystemOrder Order => ESystemOrder.kItemSystem;

    // Before the requests of the same tick go out.
    public override int TieOrder => -1;

    public override void Initailize() => Listen<ReqPlayerTakeItemEventData>(OnRequest);

    private void OnRequest(ReqPlayerTakeItemEventData request)
    {
        var item = request.TakeItemObject;
        if (request.TargetPlayer.HasGiantization)
        {
            Core.Events.SendEvent(new DiscardItemEventData(item.UID, request.Timestamp));
            return;
        }
        IngameItemTable.GetTableRow(item.ItemID).TryGetItemEffect(out _, out var amount);
        Core.Events.SendEvent(new ResPlayerTakeItemEventData(
            request.TargetPlayer, item.UID, item.ItemID, IsSuccess: true, request.Timestamp, (uint)amount));
    }
}
