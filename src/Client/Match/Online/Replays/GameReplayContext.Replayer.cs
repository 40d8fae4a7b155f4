using Kiv.Tables.Match;
using Kiv.Wire;
using R3;

namespace Kiv.Client.Match;

public sealed partial class GameReplayContext
{
    /// <summary>
    /// Plays the role of the server. It passes each recorded message to the core at the right time, and ignores everything that the core
    /// sends.
    /// </summary>
    public sealed class Replayer(GameReplayContext context) : IRemoteGameCoreServerHandler, IDisposable
    {
        private readonly List<(HashSet<MessageType> Types, Queue<object> Queue)> _subscriptions = [];

        public GameReplayContext Context => context;
        public bool HearsDatagrams => false;
        public bool IsStarted { get; private set; }
        public float ElapsedTimeInSec { get; private set; }
        public uint ElapsedTimeInMs => Math.Max(0, ElapsedTimeInSec).SecToMs();

        /// <summary>Returns false if the replayer has already started.</summary>
        public bool Start(float startingTimeInSec)
        {
            if (!context.IsValid)
                throw new InvalidOperationException("Context is invalid");
            if (IsStarted)
                return false;
            ElapsedTimeInSec = startingTimeInSec;
            return IsStarted = true;
        }

        /// <summary>Passes on all messages whose time has come. Messages that can't be read are skipped.</summary>
        public void Update(float timeDeltaInSec)
        {
            while (context.Messages.TryPeek(out var record) && record.Timestamp < ElapsedTimeInMs)
            {
                if (context.Messages.Dequeue().GetMessage() is not { } message)
                    continue;
                foreach (var (_, queue) in _subscriptions.Where(subscription => subscription.Types.Contains(record.MessageType)))
                    queue.Enqueue(message);
            }
            ElapsedTimeInSec += timeDeltaInSec;
        }

        public IDisposable SubscribeSessionMessages(IEnumerable<MessageType> messageTypes, Queue<object> targetQueue)
        {
            var subscription = (messageTypes.ToHashSet(), targetQueue);
            _subscriptions.Add(subscription);
            return Disposable.Create(() => _subscriptions.Remove(subscription));
        }

        public IDisposable SendReliableMessage<TRequest>(MessageType requestMessageType, TRequest requestBody, Action? onComplete = null)
            where TRequest : class => Disposable.Empty;

        public TransmissionContext EnqueueSendMessage<TRequest>(
            Queue<TransmissionContext> queue, MessageType requestMessageType, TRequest requestBody, Action? onComplete, TransportProtocol protocol)
            where TRequest : class => new Unsent();

        public void Dispose() => _subscriptions.Clear();

        private sealed class Unsent : TransmissionContext
        {
            protected override bool IsFinished => true;

            protected override bool Trigger() => false;
        }
    }
}
