using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// A player whom another client controls. Each message from the server moves the player. Between two messages the player keeps walking, and
/// stops if no more messages arrive.
/// </summary>
public sealed class RemotePlayerRole(GameCore core, Player player) : NetworkPlayerRole(core, player), IPlayerRole<RemotePlayerRole>
{
    /// <summary>In seconds. When a move arrives late, the player's position is calculated ahead by at most this time.</summary>
    private const float LongestExtrapolation = 0.2f;

    private readonly List<GameCore.StAdvanceFragment> _fragments = [];

    /// <summary>The time since the last move. Null after the player has stopped because no more moves arrive.</summary>
    private float? _sinceMove;
    private bool _isAdvancedFromMovePacket;
    private uint _lastMoveTimestamp;
    private SCMatchMove? _warpMove;

    public override bool IsServerDriven => true;

    public override IReadOnlyList<GameCore.StAdvanceFragment> AdvanceFragments => _fragments;

    public static RemotePlayerRole Create(GameCore core, Player player) => new(core, player);

    internal override void HandleMatchMove(SCMatchMove move)
    {
        if (CanProcessMove)
            HandleRemoteMove(move);
    }

    internal override void HandleMatchWarp(SCMatchUseWarp warp)
    {
        Self.CanWarp = warp.result == ErrorCode.EC_OK && warp.move?.move != null;
        if (!Self.CanWarp)
            return;
        _warpMove = warp.move!;
        Self.WarpTarget = new(_warpMove.move.GetPosition());
        Self.WarpTs = warp.ShouldSerializets() ? warp.ts : _warpMove.ts;
        Self.WarpPos = warp.old_position.ToClient();
        TakeSequence(_warpMove.ShouldSerializemseq(), _warpMove.mseq);
        Self.StopMoving(StFacingAngle.Down);
        IsReceiveResponseWarp = true;
        ProceedNext<Player.PlayerWarpReadyState>();
    }

    protected override void OnWarpShown()
    {
        if (_warpMove != null)
            HandleRemoteMove(_warpMove);
        _warpMove = null;
    }

    protected override void OnUpdate(float timeDelta)
    {
        base.OnUpdate(timeDelta);
        _sinceMove += timeDelta;
        if (!(_sinceMove >= GameConfig.StopMovingAfterInSec))
            return;
        _sinceMove = null;
        Self.SetFacingAngle(Self.FacingAngle, stopped: true);
    }

    protected override void UpdateNeutralState(float timeDelta)
    {
        if (!_isAdvancedFromMovePacket)
            Advance(timeDelta);
        _isAdvancedFromMovePacket &= timeDelta == 0;
    }

    protected override bool CanHitBurst() => false;

    private void HandleRemoteMove(SCMatchMove move)
    {
        var hasReason = move.ShouldSerializereason();
        var timestamp = move.ShouldSerializeserver_ts() ? move.server_ts : move.ts;
        if (_lastMoveTimestamp >= timestamp && !(move.ShouldSerializeserver_ts() ? move.reason == MoveReason.MR_WARP_TILE : hasReason))
            return;
        _lastMoveTimestamp = Math.Max(_lastMoveTimestamp, timestamp);
        if (hasReason)
            Jump(move.move, move.reason);
        else
            Follow(move.move, Math.Max(0, (int)(Core.CurrentTimestamp - timestamp)).MsToSec());
    }

    private void Jump(CharacterMove move, MoveReason reason)
    {
        var position = move.GetPosition();
        Player.StMoveHintInfo? hint = reason switch
        {
            MoveReason.MR_SPRING => new(Player.MoveHintType.kSpring, true, position),
            MoveReason.MR_DETACHED => new(Player.MoveHintType.kDetach, true, position),
            MoveReason.MR_WARP_TILE => new(Player.MoveHintType.kWarp, true, new StCellCoord(position).Center),
            MoveReason.MR_STUCK => new(Player.MoveHintType.kNormal, true, position),
            _ => null,
        };
        if (hint == null)
            return;
        Self.MoveHint = hint.Value;
        var isStopped = move.dir == Direction.NONE || reason == MoveReason.MR_STUCK;
        Core.PerformSetPlayerPosition(Self, hint.Value.TargetPosition, move.GetAngle(), isStopped, ignorePass: true);
        _sinceMove = 0;
    }

    private void Follow(CharacterMove move, float age)
    {
        var isStopped = move.dir == Direction.NONE;
        // A player who has just placed a bubble still stands on it. The message about the bubble may arrive first, so the bubble must not
        // block the player here.
        var isOnBubble = Core.GetTileObject<Bubble>(new StCellCoord(move.GetPosition())) != null;
        if (Core.PerformSetPlayerPosition(Self, move.GetPosition(), move.GetAngle(), isStopped, isOnBubble) != PlayerResultType.kSuccess)
            return;
        _sinceMove = isStopped ? 0 : age;
        if (isStopped || age is 0 or > GameConfig.StopMovingAfterInSec)
            return;
        _fragments.Clear();
        _fragments.Add(new(Self.Position, Core.CurrentTime - age, Core.CurrentTime));
        Core.AdvancePlayer(Self, Self.Speed, Math.Min(age, LongestExtrapolation), _fragments);
        _isAdvancedFromMovePacket = true;
    }
}
