using System.Numerics;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// A player whom this client controls. The player moves at once and the client sends each move to the server. If the server's answer
/// differs too much, the player's position is corrected.
/// </summary>
public sealed class LocalPlayerRole(GameCore core, Player player) : NetworkPlayerRole(core, player), IPlayerRole<LocalPlayerRole>
{
    /// <summary>In seconds. The first change of direction is sent at once. Further changes within this time are sent together.</summary>
    public const float BLOCK_MOVE_DURATION = 0.1f;

    /// <summary>
    /// In cells. If the position in the server's answer is farther away than this from the position that was sent, the player is moved.
    /// </summary>
    private const float EchoTolerance = 1;

    private readonly float _stallThreshold = core.InGame.ReceiveMoveStallThresholdInSec();
    private readonly Queue<CSMatchMove> _sentMoves = new();
    private readonly HashSet<uint> _pushingObjects = [];
    private readonly int[] _latencyWindow = new int[4];
    private int _lastLatency;
    private float _sinceMoveReceived;
    private float _sinceMoveSent;
    private float _turnsBlockedUntil;
    private (StFacingAngle, EDirectionType) _sentHeading;
    private uint _lastMoveTimestamp;
    private uint _stuckIgnoreUntil;
    private StCellCoord _previousCoord;

    public override bool IsMoveStalled => _stallThreshold > 0 && _stallThreshold <= _sinceMoveReceived;

    public static LocalPlayerRole Create(GameCore core, Player player) => new(core, player);

    /// <summary>Does nothing, because this class measures the latency by the server's answers to its own moves.</summary>
    public override void FeedP2PLatency(int localLatency, int playerLatency)
    {
    }

    public override bool TryDrawSkillDirections(int skillId, float drawAfterTime)
    {
        if (Self.IsAI || !Self.IsMe || SkillTable.GetTableRow(skillId) is not { } skill)
            return false;
        return Self.DrawSkillDirectionsImpl(skillId, skill.DrawDirection ? drawAfterTime : float.PositiveInfinity);
    }

    internal void MarkSendMove() => _sinceMoveSent = float.PositiveInfinity;

    /// <summary>Call this once a frame. Returns the next move to send, or null if it isn't time yet.</summary>
    internal CSMatchMove? TakeDueMove(float timeDelta)
    {
        if (State is Player.PlayerWarpReadyState or Player.PlayerWarpHideState or Player.PlayerWarpShowState
            or Player.PlayerDeadState or Player.PlayerRespawnState)
            return null;
        var heading = (Self.FacingAngle, Self.Toward);
        if (heading != _sentHeading && Core.CurrentTime > _turnsBlockedUntil && !Core.IsFinished)
        {
            _turnsBlockedUntil = Core.CurrentTime + BLOCK_MOVE_DURATION;
            MarkSendMove();
        }
        _sinceMoveSent += timeDelta;
        if (_sinceMoveSent < GameConfig.SendMoveIntervalInSec)
            return null;
        (_sinceMoveSent, _sentHeading) = (0, heading);
        var move = NetworkUtil.CreateMatchMove(Self, Core.CurrentTimestamp);
        _sentMoves.Enqueue(move);
        return move;
    }

    internal void TryPushObject(uint uid, EDirectionType direction)
    {
        if (!_pushingObjects.Add(uid))
            return;
        var move = NetworkUtil.CreateMatchMove(Self, Core.CurrentTimestamp);
        var request = new CSMatchPushBlock { object_id = uid, direction = direction.ToServer(), move = move };
        if (Self.CheckAI())
            request.user_id = Self.UID;
        Core.Enqueue(request);
    }

    internal void DonePushObject(uint uid) => _pushingObjects.Remove(uid);

    internal void HandleItemGetFailure(SCMatchGetItemFailure failure) =>
        Core.Events.SendEvent(new ResPlayerTakeItemEventData(Self, (uint)failure.item_id, failure.item_id, false, (uint)failure.ts, 0));

    internal override void HandleMatchMove(SCMatchMove move)
    {
        _sinceMoveReceived = 0;
        var timestamp = move.ShouldSerializeserver_ts() ? move.server_ts : move.ts;
        if (!CanProcessMove || move is UnpackedUDPSCMatchMove && timestamp <= _lastMoveTimestamp)
            return;
        if (move is UnpackedUDPSCMatchMove)
        {
            if (!IsValidMovePosition(move.move.GetPosition(), move.ts))
                Correct(move.move);
        }
        else if (move.reason == MoveReason.MR_STUCK && move.ts > _stuckIgnoreUntil)
        {
            Correct(move.move);
            Self.PosCorrectionTicketInfo = new(move.move.GetPosition());
            _stuckIgnoreUntil = Core.CurrentTimestamp;
        }
        _lastMoveTimestamp = Math.Max(_lastMoveTimestamp, timestamp);
        _lastLatency = (_lastLatency + 1) % _latencyWindow.Length;
        NoteLatency((int)(Core.CurrentTimestamp - _lastMoveTimestamp));
    }

    internal override void HandleMatchWarp(SCMatchUseWarp warp)
    {
        Self.CanWarp = warp.result == ErrorCode.EC_OK && warp.move?.move != null;
        if (Self.CanWarp)
        {
            Self.WarpTarget = new(warp.move!.move.GetPosition());
            TakeSequence(warp.move.ShouldSerializemseq(), warp.move.mseq);
            // The server has seen the player on the warp, although this client had the player just beside it.
            if (State is Player.PlayerNeutralState && !HasNextState)
                GetReadyToWarp();
        }
        IsReceiveResponseWarp = Self.CanWarp || State is Player.PlayerWarpReadyState;
    }

    protected override void OnUpdate(float timeDelta)
    {
        base.OnUpdate(timeDelta);
        var (wasStalled, secondsBefore) = (IsMoveStalled, (int)_sinceMoveReceived);
        _sinceMoveReceived += timeDelta;
        if (!IsMoveStalled)
            return;
        if (!wasStalled && Self.Toward != EDirectionType.kNone)
            Self.StopMoving(Self.FacingAngle);
        if ((int)_sinceMoveReceived > secondsBefore)
            NoteLatency((int)(_sinceMoveReceived * 1000));
    }

    protected override void UpdateNeutralState(float timeDelta)
    {
        Advance(timeDelta);
        Core.CheckMonsterTouch(Self);
        if (CheckEnterWarpTile())
        {
            GetReadyToWarp();
            Core.Events.SendEvent(new ReqWarpEventData(Self, Self.TargetCoord, Core.CurrentTimestamp, Core.TileAt(Self.TargetCoord)!.WarpGroup));
        }
        if (Core.Type is EGameModeType.kScoring or EGameModeType.kCaptureTheFlag)
            CheckTouchdown();
    }

    protected override bool CanHitBurst() => State is Player.PlayerNeutralState && base.CanHitBurst();

    /// <summary>Forgets the moves that were sent earlier, because the server's answers to them refer to the old position.</summary>
    protected override void Place(Vector2 position)
    {
        _sentMoves.Clear();
        base.Place(position);
    }

    private bool IsValidMovePosition(Vector2 position, uint timestamp)
    {
        CSMatchMove? sent = null;
        while (_sentMoves.TryPeek(out var oldest) && oldest.client_ts <= timestamp)
            sent = _sentMoves.Dequeue();
        return sent == null || Vector2.Distance(sent.move.GetPosition(), position) < EchoTolerance;
    }

    private void Correct(CharacterMove move)
    {
        Core.ReportCorrection(Self, Vector2.Distance(Self.Position, move.GetPosition()));
        Self.SetFacingAngle(move.GetAngle(), move.dir == Direction.NONE);
        Place(move.GetPosition());
    }

    /// <summary>Updates the latency. It is four fifths of the highest recent value plus one fifth of the average of the others.</summary>
    private void NoteLatency(int milliseconds)
    {
        _latencyWindow[_lastLatency] = milliseconds;
        var worst = Math.Max(0, _latencyWindow.Max());
        Latency = (worst * 8 + 2 * (_latencyWindow.Sum() - worst) / (_latencyWindow.Length - 1)) / 10;
    }

    private void GetReadyToWarp()
    {
        Self.StopMoving(StFacingAngle.Down);
        Self.WarpTs = Core.CurrentTimestamp;
        ProceedNext<Player.PlayerWarpReadyState>();
    }

    private void CheckTouchdown()
    {
        if (Self.TargetCoord == _previousCoord)
            return;
        _previousCoord = Self.TargetCoord;
        if (Self.HasFlag && Core.TileAt(_previousCoord)?.FlagBase?.IsAlly(Self.Team) == true)
            Core.Events.SendEvent(new ReqTouchdownEventData(Self, _previousCoord, Core.CurrentTimestamp));
    }
}
