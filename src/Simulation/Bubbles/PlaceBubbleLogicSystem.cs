namespace Kiv.Simulation.Bubbles;

/// <summary>The judge of bubbles. It allows a player to place as many as their level says.</summary>
public sealed class PlaceBubbleLogicSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<ReqPlaceBubbleEventData> _requests = [];

    // The requests that were allowed in this tick. Their bubbles aren't on the board yet.
    private readonly List<ReqPlaceBubbleEventData> _granted = [];

    public override ESystemOrder Order => ESystemOrder.kPlaceBubbleSystem;

    public override int TieOrder => 1;

    public override void Initailize() => Listen<ReqPlaceBubbleEventData>(_requests.Enqueue);

    public override void PreUpdate(float timeDelta)
    {
        for (var count = _requests.Count; count > 0; count--)
            TryGrant(_requests.Dequeue());
    }

    public override void PostUpdate(float timeDelta) => _granted.Clear();

    internal bool IsGranted(StCellCoord cell) => _granted.Exists(request => request.PlaceCoord == cell);

    /// <summary>
    /// Decides about a request. The answer is also sent as a record, whether it is yes or no. Also returns true if the request has to wait.
    /// </summary>
    internal bool TryGrant(ReqPlaceBubbleEventData request)
    {
        var player = request.PlayerWhoPlaceBubble;
        // At the start of a match, some clients are a moment ahead of the judge. Their first bubble waits until the players may act.
        if (player.State is Player.PlayerSpawnState && !_requests.Any(waiting => waiting.PlayerWhoPlaceBubble == player))
        {
            _requests.Enqueue(request);
            return true;
        }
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

    /// <summary>Bubbles that are shown before the answer already count as used, so they are added again here.</summary>
    private int CountStock(Player player) => player.BubbleLevel - player.UsedBubbleCount
        + Core.GetPendingBubbles().Count(pending => pending.PlayerUID == player.UID && pending.BubbleContext != null)
        - _granted.Count(request => request.PlayerWhoPlaceBubble == player);
}
