namespace Kiv.Simulation.Bubbles;

/// <summary>
/// Asks the judge for the bubbles that players want to place. The user sees their own bubble at once, and it already counts as used. The
/// bubbles of computer players appear only after the answer.
/// </summary>
public sealed class PlaceBubbleSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<PlaceBubbleEventData> _puts = [];

    public override ESystemOrder Order => ESystemOrder.kPlaceBubbleSystem;

    public override void Initailize() => Listen<PlaceBubbleEventData>(_puts.Enqueue);

    public override void Update(float timeDelta)
    {
        while (_puts.TryDequeue(out var put))
        {
            if (Core.TileAt(put.PlaceCoord) != null && !Core.HasPendingBubble(put.PlaceCoord))
                Request(put.PlayerWhoPlaceBubble, put.PlaceCoord);
        }
    }

    private void Request(Player player, StCellCoord cell)
    {
        uint now = Core.CurrentTimestamp;
        uint shadowID = Core.PublishShadowBubbleID(player.UID);
        var preview = player.IsAI ? null : CreatePreview(player, shadowID, now);
        if (preview != null)
            player.BubbleDeployed();
        Core.AddPendingBubble(
            new StPendingBubble(preview, shadowID, player.UID, player.Position, now, IsInvisible: player.IsAI));
        Core.Events.SendEvent(new ReqPlaceBubbleEventData(player, Bubble.PlainBubble, shadowID, cell, now));
        if (preview != null)
            Core.InvokeTileObjectChange(preview, ETileObjectChange.kPreview, now);
    }

    private Bubble CreatePreview(Player player, uint shadowID, uint now) =>
        Bubble.Create(Core, new()
        {
            Coordinate = player.TargetCoord,
            Power = player.Power,
            RemoteUID = shadowID,
            CreatedTimestamp = now,
            OwnerUID = player.UID,
            ExpireGameTime = Core.CurrentTime + Core.GetBubbleExplodeTime(),
            Team = player.Team,
        });
}
