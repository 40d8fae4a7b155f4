using System.Text;
using Kiv.Client.Match;
using Kiv.Client.Net;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;
using Kiv.Wire;
using R3;

namespace Kiv.Journeys.Online;

/// <summary>
/// Another player's client in a match, without a window. When a match starts, the client loads it and plays it with a real
/// remote core, controlled by an AI or by a test's input. Call <see cref="Update"/> once in each frame. Messages that aren't
/// part of the match stay in the connection's inbox.
/// </summary>
public sealed class MatchClient(ProtocolClient connection, TimeProvider time) : IRemoteGameCoreServerHandler
{
    private const int ProbesOfTheClock = 5;

    private readonly GamePlayMessageCacher _cacher = new();
    private readonly long _madeAt = time.GetTimestamp();
    private Queue<object>? _queue;
    private double _lastFrame;
    private (double RoundTrip, double Offset) _clock = (double.MaxValue, 0);
    private int _probesAnswered;

    public ProtocolClient Connection => connection;

    /// <summary>The room that the server has sent. A test that starts a match by itself must set it.</summary>
    public SCMatchRoomJoined? Room { get; set; }

    /// <summary>The AI that controls the client's player. If this is null, the test must send input to the core.</summary>
    public AIPattern? Brain { get; set; } = new(Type: 1, Time: 0, Level: 6);

    public RemoteGameCore? Core { get; private set; }
    public GameReplayContext.Factory Recorder { get; } = new();
    public SCMatchResult? Result { get; private set; }

    /// <summary>Whether the match runs on this client.</summary>
    public bool IsPlaying => Core is { HasStarted: true } && Result == null;

    bool IRemoteGameCoreServerHandler.HearsDatagrams => connection.Session.HearsDatagrams;

    private double Now => time.GetElapsedTime(_madeAt).TotalSeconds;

    public void Update()
    {
        var arrived = connection.Inbox.ToArray();
        connection.Inbox.Clear();
        connection.Inbox.AddRange(arrived.Where(message => !Take(message)));
        if (_queue != null && _probesAnswered < ProbesOfTheClock)
            connection.Send(new CSUDPGetServerWallClock { client_sent_time = (long)(Now * 1000) }, TransportProtocol.kUdp);
        var delta = (float)(Now - _lastFrame);
        _lastFrame = Now;
        if (Core is not { IsGameStartedServerWallclockSpecified: true, IsFinished: false } || Core.UnbufferedCurrentTime < Core.PlayStart && Result == null)
            return;
        if (!Core.HasStarted)
            Core.Start(0);
        Core.Update(delta);
        if (Result != null)
            Core.Finish();
    }

    IDisposable IRemoteGameCoreServerHandler.SubscribeSessionMessages(IEnumerable<MessageType> messageTypes, Queue<object> targetQueue)
    {
        _queue = targetQueue;
        return Disposable.Empty;
    }

    IDisposable IRemoteGameCoreServerHandler.SendReliableMessage<TRequest>(MessageType requestMessageType, TRequest requestBody, Action? onComplete)
    {
        connection.Send(requestBody);
        return Disposable.Empty;
    }

    TransmissionContext IRemoteGameCoreServerHandler.EnqueueSendMessage<TRequest>(
        Queue<TransmissionContext> queue, MessageType requestMessageType, TRequest requestBody, Action? onComplete, TransportProtocol protocol)
    {
        var transmission = new Transmission(() => connection.Send(requestBody, protocol));
        queue.Enqueue(transmission);
        return transmission;
    }

    private bool Take(object message)
    {
        var isOfPlay = _queue != null && RemoteGameCore.GamePlayMessages.Contains(MessageTable.TypeOf(message.GetType()));
        if (isOfPlay)
            _queue!.Enqueue(message);
        switch (message)
        {
            case SCMatchRoomJoined or SCMatchRoomRejoined:
                Room = message as SCMatchRoomJoined ?? ((SCMatchRoomRejoined)message).room_info;
                return true;
            case SCMatchStart { result: ErrorCode.EC_OK } when _queue == null:
                _cacher.Initialize(this);
                connection.Send(new CSMatchInitData());
                return true;
            case SCMatchInitData { result: ErrorCode.EC_OK } init:
                Load(init);
                return true;
            case SCUDPGetServerWallClock probe:
                NoteProbe(probe);
                return true;
            case SCMatchPing ping:
                connection.Send(new CSMatchPingAck());
                if (_probesAnswered > 0)
                    Core?.SetGameStartedTimestamp((long)ping.time_reference_ms);
                return true;
            case SCMatchResult result:
                Result = result;
                return true;
            default:
                return isOfPlay || message is SCMatchLoadingComplete;
        }
    }

    /// <summary>
    /// Calculates the match's time as the game does. It is ahead of the server's time by as much as a request needs to get there.
    /// </summary>
    private void NoteProbe(SCUDPGetServerWallClock probe)
    {
        var sent = probe.client_sent_time * 0.001;
        _probesAnswered++;
        if (Now - sent < _clock.RoundTrip && Core?.HasStarted != true)
            _clock = (Now - sent, probe.current_time_in_ms * 0.001 - sent);
    }

    private void Load(SCMatchInitData init)
    {
        var room = Room ?? throw new InvalidOperationException("A match has begun, but nobody has told its room.");
        var core = Core = RemoteGameCore.Create(Encoding.UTF8.GetString(LocalMatch.ReadMapFile(room.map_id)), InGameConfigTable.Get()!, room.map_id);
        core.ServerClock = () => Now + _clock.Offset;
        core.SubscribeSessionMessagesFrom(this, _cacher);
        var slot = room.users.Find(user => user.platform_id == connection.OpenId)?.uid ?? -1;
        core.SetUp(RemoteGameCore.Configure(room.game_mode, init), init, uid => (int)room.users.Find(user => user.uid == uid)!.character_id, slot);
        core.OnPlayerControlChanged += _ => TakeTheWheel(core);
        var meta = GameReplayContext.StMetaInfo.Of(core, MapsTable.GetTableRow(room.map_id)!.JsonPath, room.map_hash, []) with
        {
            SlotInfos = [.. room.users.Select(user => new GameReplayContext.StMetaInfo.StPlayerInfo(
                user.uid, user.team, user.platform_id, [.. user.parts], (int)user.character_id))],
        };
        Recorder.StartCreationFromMessages(core, meta, init);
        connection.Send(new CSMatchLoadingComplete { progress = 100 });
    }

    private void TakeTheWheel(RemoteGameCore core)
    {
        if (Brain == null || core.MyPlayer is not { Role: LocalPlayerRole } me)
            return;
        core.SetBrain(me, Brain);
        // The core and the server treat this player as a person, whose bubbles appear at once.
        me.SetAIPattern(isAI: false, 0, 0, 0);
    }

    private sealed class Transmission(Action send) : TransmissionContext
    {
        protected override bool IsFinished => false;

        protected override bool Trigger()
        {
            send();
            return true;
        }
    }
}
