namespace Kiv.Simulation.Systems;

/// <summary>
/// Turns a placement into a pending bubble and a request. The user's own bubble is shown at once and already counts against the stock; computer
/// players get no predicted bubble.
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
        Bubble.Create(
            Core,
            player.TargetCoord,
            Bubble.PlainBubble,
            player.Power,
            shadowID,
            now,
            player.UID,
            Core.CurrentTime + Core.GetBubbleExplodeTime(),
            player.Team);
}

/// <summary>The judge of bubbles: a free player gets as many as it has in stock.</summary>
public sealed class PlaceBubbleLogicSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<ReqPlaceBubbleEventData> _requests = [];

    // Requests granted in this tick, whose bubbles are not on the board yet.
    private readonly List<ReqPlaceBubbleEventData> _granted = [];

    public override ESystemOrder Order => ESystemOrder.kPlaceBubbleSystem;

    public override int TieOrder => 1;

    public override void Initailize() => Listen<ReqPlaceBubbleEventData>(_requests.Enqueue);

    public override void PreUpdate(float timeDelta)
    {
        while (_requests.TryDequeue(out var request))
            TryGrant(request);
    }

    public override void PostUpdate(float timeDelta) => _granted.Clear();

    internal bool IsGranted(StCellCoord cell) => _granted.Exists(request => request.PlaceCoord == cell);

    /// <summary>Sends the answer as an event, whether the request is granted or refused.</summary>
    internal bool TryGrant(ReqPlaceBubbleEventData request)
    {
        var player = request.PlayerWhoPlaceBubble;
        if (player is not { State: Player.PlayerNeutralState, HasDisableBubble: false } || CountStock(player) < 1)
        {
            Core.Events.SendEvent(new PlacedBubbleFailureEventData(player.UID, request.BubbleShadowId));
            return false;
        }
        _granted.Add(request);
        Core.Events.SendEvent(new PlacedBubbleEventData(
            player.UID, UIDHolder.NewLocalUID(Core, UIDBase.Bubble), request.BubbleItemId, request.BubbleShadowId, request.PlaceCoord, player.Power,
            DelayMs: 0, Core.CurrentTimestamp, EDirectionType.kNone));
        return true;
    }

    /// <summary>Predicted bubbles were already deducted from the stock, so they are added back here.</summary>
    private int CountStock(Player player) => player.BubbleLevel - player.UsedBubbleCount
        + Core.GetPendingBubbles().Count(pending => pending.PlayerUID == player.UID && pending.BubbleContext != null)
        - _granted.Count(request => request.PlayerWhoPlaceBubble == player);
}
