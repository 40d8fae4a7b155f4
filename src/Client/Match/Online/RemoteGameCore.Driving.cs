using System.Numerics;
using System.Text.Json;
using Kiv.Simulation.Board;
using Kiv.Simulation.Monsters;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Wire;

namespace Kiv.Client.Match;

// Handles the players whom this client controls: which players these are, their moves, and what they touch and push.
public sealed partial class RemoteGameCore
{
    public const float CHANGE_USER_CONTROL_SENDABLE_INTERVAL = 5;
    public const float DETERMINE_NETWORK_ALIVE_THRESHOLD_IN_SEC = 1;

    private const float LostControlDelay = 0.5f;

    /// <summary>
    /// The touches that have been sent to the server. They aren't sent again until the server refuses them or the touched player's state
    /// changes.
    /// </summary>
    private readonly HashSet<(uint Toucher, uint Touched)> _heldTouches = [];
    private float _lastControlRequest;
    private float _lastMoveReceivedInGameTime;

    /// <summary>
    /// Raised when the server has corrected the position of a player whom this client controls. The number is the distance in cells.
    /// </summary>
    public event Action<Player, float>? Corrected;

    /// <summary>Raised when a move of a player whom this client controls is sent to the server.</summary>
    public event Action<Player, CSMatchMove>? UdpMoveSent;

    public bool IsInitialControlAllocationComplete { get; private set; }

    public bool IsNetworkReachable => CurrentTime <= _lastMoveReceivedInGameTime + DETERMINE_NETWORK_ALIVE_THRESHOLD_IN_SEC;

    public override PlayerResultType SetPlayerPosition(Player player, Vector2 position)
    {
        var result = base.SetPlayerPosition(player, position);
        if (result == PlayerResultType.kSuccess && !IsFinished)
            (player.Role as LocalPlayerRole)?.MarkSendMove();
        return result;
    }

    public override void TouchPlayer(Player toucher, Player touched, bool isByBody)
    {
        if (toucher.Role is LocalPlayerRole && _heldTouches.Add((toucher.UID, touched.UID)))
            base.TouchPlayer(toucher, touched, isByBody);
    }

    public override void TouchMonster(Player player, Monster monster)
    {
        // Sends the player's move together with this request, because the request itself contains no position.
        (player.Role as LocalPlayerRole)?.MarkSendMove();
        API!.SendReliableMessage(MessageType.cs_match_touch_monster, new CSMatchTouchMonster { uid = (int)monster.UID, user_id = (int)player.UID });
    }

    internal void ClearHoldSendingMatchTouchByTarget(uint uid) => _heldTouches.RemoveWhere(touch => touch.Touched == uid);

    internal void ReportCorrection(Player player, float distance) => Corrected?.Invoke(player, distance);

    protected override void OnTileObjectPushDetermined(Player player, TileObjectBase tileObject, Tile to, EDirectionType direction)
    {
        if (!IsFinished)
            (player.Role as LocalPlayerRole)?.TryPushObject(tileObject.UID, direction);
    }

    private void HandleMatchTouchFailure(SCMatchTouchFailure failure)
    {
        if (failure.ShouldSerializeuser_id() && failure.ShouldSerializetouched_id())
            _heldTouches.Remove((failure.user_id, failure.touched_id));
    }

    private void HandleSendMovePacket(float timeDelta)
    {
        CSUDPMatchMove? moves = null;
        foreach (var player in Players)
        {
            if ((player.Role as LocalPlayerRole)?.TakeDueMove(timeDelta) is not { } move)
                continue;
            (moves ??= new()).packed_moves.Add(NetworkUtil.PackUDPMove(move));
            UdpMoveSent?.Invoke(player, move);
        }
        if (moves != null)
            Enqueue(moves, API!.HearsDatagrams ? TransportProtocol.kUdp : TransportProtocol.kTcp);
    }

    private void HandleChangeUserController(SCMatchChangeUserController assignment)
    {
        IsInitialControlAllocationComplete = true;
        if (assignment.result != ErrorCode.EC_OK)
            return;
        List<StPlayerMigrationResult> changes = [];
        foreach (var update in assignment.updates)
        {
            if (GetPlayerByUID(update.target_user_id) is not { } player)
                Environment.LogError($"UserUID:{update.target_user_id}, Message:{JsonSerializer.Serialize(assignment)}");
            else if (Assign(player, update))
                changes.Add(new(true, player, player));
        }
        InvokePlayerControlChanged(changes);
        if (assignment.updates.Exists(update => IsMyPlayer(update.target_user_id) && !IsMyPlayer(update.user_id)))
            AskForControlIn(LostControlDelay);
    }

    /// <summary>Returns true if another client controls the player now, or if this client has taken over.</summary>
    private bool Assign(Player player, ControlUserPair update)
    {
        if (update.ShouldSerializemseq())
            player.MoveSequence = update.mseq;
        var isMine = IsMyPlayer(update.user_id);
        var isChanged = isMine ? ConvertPlayerTo<LocalPlayerRole>(player.UID) : ConvertPlayerTo<RemotePlayerRole>(player.UID);
        var isComputer = isMine && !player.IsMe || update.ShouldSerializeai_type();
        var pattern = new AIPattern(update.ShouldSerializeai_type() ? update.ai_type : 1, update.ShouldSerializeai_time() ? update.ai_time : 1, 0);
        SetBrain(player, isMine && isComputer ? pattern : null);
        player.SetAIPattern(isComputer, pattern.Type, pattern.Time, pattern.Level);
        if (update.move is { } move)
        {
            player.MoveHint = new(Player.MoveHintType.kControllerHandlerChanged, false, default);
            PerformSetPlayerPosition(player, move.GetPosition(), move.GetAngle(), move.dir == Direction.NONE, ignorePass: false);
        }
        return isChanged;
    }

    private void AskForControlIn(float seconds) => PushLazyThrottledEvent(ELazyEventType.kLostControl, AskForControl, seconds);

    private void AskForControl()
    {
        API!.SendReliableMessage(MessageType.cs_match_change_user_controller, new CSMatchChangeUserController());
        _lastControlRequest = CurrentTime;
    }

    private void EnsureMyPlayerControllerable()
    {
        if (MyPlayer?.Role is RemotePlayerRole && IsNetworkReachable && CurrentTime > _lastControlRequest + CHANGE_USER_CONTROL_SENDABLE_INTERVAL)
            AskForControl();
    }
}
