using System.Numerics;
using Kiv.Simulation.World;

namespace Kiv.Client.Match;

public sealed partial class GameReplayContext
{
    /// <summary>
    /// Records the messages that a server sends to a core. If it is started before the core's first frame, it contains all messages since
    /// the snapshot.
    /// </summary>
    /// <param name="asReducedRecord">True to leave out moves that are too small to be visible.</param>
    public sealed class Factory(bool asReducedRecord = true) : IDisposable
    {
        /// <summary>In milliseconds. A message with a time arrives every second, unless the line is cut.</summary>
        private const uint LongestGap = 1500;

        private readonly Queue<StMessage> _messages = new();
        private UDPMoveFilter _filter = new();
        private RemoteGameCore? _core;
        private StMetaInfo _meta;

        public bool IsCreationStarted => _core != null;
        public bool IsDisposed { get; private set; }

        /// <summary>Returns false if the recording has already started.</summary>
        public bool StartCreationFromMessages(RemoteGameCore logic, StMetaInfo meta, SCMatchInitData initData)
        {
            if (IsCreationStarted)
                return false;
            (_core, _meta, _filter) = (logic, meta, new(logic.IsInSequence));
            _messages.Enqueue(StMessage.Of(initData.match_snapshot.ts, MessageType.sc_match_init_data, initData));
            logic.Receiving += PushMessage;
            return true;
        }

        public GameReplayContext Publish()
        {
            ObjectDisposedException.ThrowIf(IsDisposed, this);
            var replay = new GameReplayContext { Messages = new(_messages), MetaInfo = _meta };
            // The last messages arrive together with the result. The core may not run again after that, so its waiting messages are added
            // here.
            foreach (var message in _core?.WaitingMessages ?? throw new InvalidOperationException("Invoke start creations first"))
                Record(message, replay.Messages);
            return replay;
        }

        public void Dispose()
        {
            IsDisposed = true;
            _core?.Receiving -= PushMessage;
            _messages.Clear();
        }

        private void PushMessage(object message) => Record(message, _messages);

        private void Record(object message, Queue<StMessage> records)
        {
            var timestamp = RemoteGameCore.ExtractGameTS(message) ?? TimeNow();
            if (message is SCUDPMatchMove { packed_moves.Count: > 0 } moves)
            {
                timestamp = moves.packed_moves.Max(word => NetworkUtil.UnpackUDPMove(word).ts);
                message = asReducedRecord ? _filter.Filter(moves) : moves;
            }
            if (message is not (SCMatchPing or SCMatchChangeUserController or SCMatchInitData or SCUDPMatchMove { packed_moves: [] }))
                records.Enqueue(StMessage.Of(timestamp, MessageTable.TypeOf(message.GetType()), message));
        }

        /// <summary>
        /// The time for a message that has none. After a cut line, the first messages are as old as the last ones before it. With the present
        /// time, they would hold back all that follow.
        /// </summary>
        private uint TimeNow() =>
            _core!.LastReceiveMessageTimestamp + LongestGap < _core.CurrentTimestamp ? _core.LastReceiveMessageTimestamp : _core.CurrentTimestamp;
    }

    /// <summary>Keeps only the moves in which a player starts, stops, turns or has moved by a visible distance.</summary>
    /// <param name="isShown">Returns whether the core would apply this move at all.</param>
    public sealed class UDPMoveFilter(Func<SCMatchMove, bool>? isShown = null)
    {
        public const float DIFFERENCE_THRESHOLD = 0.1f;
        public const float DIFFERENCE_RADIAN_THRESHOLD = 0.17453294f;

        private readonly Dictionary<uint, (CharacterMove Move, float Radian, uint Timestamp)> _lastKept = [];

        public SCUDPMatchMove Filter(SCUDPMatchMove moveMessage)
        {
            var kept = new SCUDPMatchMove();
            for (var i = 0; i < moveMessage.packed_moves.Count; i++)
            {
                var move = NetworkUtil.UnpackUDPMoveWithAppendMseq(moveMessage, i);
                if (isShown?.Invoke(move) != false && Keeps(move))
                    kept.packed_moves.Add(moveMessage.packed_moves[i]);
            }
            return kept;
        }

        private bool Keeps(SCMatchMove word)
        {
            var radian = MathF.PI;
            if (_lastKept.TryGetValue(word.id, out var last))
            {
                // A move without a time stamp isn't played back. It must not replace the last kept move, or the next real move would be
                // dropped as a repetition.
                if (word.ts < last.Timestamp)
                    return false;
                var way = last.Move.GetPosition() - word.move.GetPosition();
                radian = way == Vector2.Zero ? last.Radian : MathF.Atan2(way.X, way.Y);
                if (Math.Max(Math.Abs(way.X), Math.Abs(way.Y)) < DIFFERENCE_THRESHOLD && Math.Abs(last.Radian - radian) < DIFFERENCE_RADIAN_THRESHOLD
                    && last.Move.dir == word.move.dir)
                    return false;
            }
            _lastKept[word.id] = (word.move, radian, word.ts);
            return true;
        }
    }
}
