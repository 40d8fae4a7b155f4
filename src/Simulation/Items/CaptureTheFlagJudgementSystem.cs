namespace Kiv.Simulation.Items;

/// <summary>Scores a flag for a carrier who still stands on a base of their team.</summary>
public sealed class CaptureTheFlagJudgementSystem(GameCore core) : GameSystem(core)
{
    private readonly Queue<ReqTouchdownEventData> _claims = new();

    public override ESystemOrder Order => ESystemOrder.kCaptureTheFlagSystem;

    public override void Initailize() => Listen<ReqTouchdownEventData>(_claims.Enqueue);

    public override void Update(float timeDelta)
    {
        while (_claims.TryDequeue(out var claim))
        {
            var player = claim.Player;
            if (!player.HasFlag || player.TargetCoord != claim.Coordinate || Core.TileAt(claim.Coordinate)?.FlagBase is not { } flagBase
                || !flagBase.IsAlly(player.Team))
                continue;
            // At once, so that water that hits the player in the same moment doesn't make them drop the flag, too.
            player.SetFlag(false);
            Core.Events.SendEvent(new FlagBaseStateChangeReqEventData(player, claim.Coordinate, flagBase.FlagCount + 1));
            Core.Events.SendEvent(new PlayerFlagStateReqEventData(player, HasFlag: false));
        }
    }
}
