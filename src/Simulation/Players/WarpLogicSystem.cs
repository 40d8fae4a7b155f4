namespace Kiv.Simulation.Players;

/// <summary>Lets players use a warp if they can stand on the cell to which it leads.</summary>
public sealed class WarpLogicSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<ReqWarpEventData> _requests = new();

    public override ESystemOrder Order => ESystemOrder.kWarpSystem;

    public override void Initailize() => Listen<ReqWarpEventData>(_requests.Enqueue);

    public override void Update(float timeDelta)
    {
        while (_requests.TryDequeue(out var request))
        {
            var player = request.TargetPlayer;
            var isFree = Core.CanMoveThroughTile(player.WarpTarget, player.InTheAir, player.HasThroughBubble, out _);
            Core.Events.SendEvent(new ResWarpEventData(player.UID, isFree));
        }
    }
}
