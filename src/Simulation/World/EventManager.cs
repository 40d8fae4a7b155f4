using R3;

namespace Kiv.Simulation.World;

/// <summary>Marks the records that travel on the bus of a match.</summary>
public interface IKivEventData;

/// <summary>A record that carries a match time in milliseconds.</summary>
public interface ITimeBaseEvent : IKivEventData
{
    uint EventTimestamp { get; }
}

public delegate void EventCallback<T>(T eventData);

/// <summary>
/// The bus of one match. Sent records wait for the next dispatch point; there are four in every tick.
/// A record reaches the callbacks of the static type it was sent as.
/// </summary>
public sealed class EventManager(SimEnvironment environment)
{
    private readonly Dictionary<Type, Channel> _channels = [];
    private readonly Queue<QueuedEvent> _oddQueue = new(50);
    private readonly Queue<QueuedEvent> _evenQueue = new(50);
    private bool _useOddQueue;

    /// <summary>The bus of the match on screen. Set and read by the client alone: the simulation uses its core's.</summary>
    public static EventManager? Instance { get; set; }

    /// <summary>Calls back for every record of type T, until the handle is disposed.</summary>
    public IDisposable RegisterEventCallback<T>(EventCallback<T> callback)
        where T : class, IKivEventData
    {
        GetChannel<T>().Add(callback);
        return new Registration<T>(this, callback);
    }

    /// <summary>Removes the first callback with the same method and target.</summary>
    public void UnregisterEventCallBack<T>(EventCallback<T> callback)
        where T : class, IKivEventData => GetChannel<T>().Remove(callback);

    /// <summary>Whether this event type has a subscriber, so that callers can avoid building an event that nobody receives.</summary>
    public bool HasCallback<T>()
        where T : class, IKivEventData => GetChannel<T>().HasCallback;

    /// <summary>Delivers the record at the next dispatch point.</summary>
    public void SendEvent<T>(T eventData)
        where T : class, IKivEventData =>
        (_useOddQueue ? _oddQueue : _evenQueue).Enqueue(new QueuedEvent(GetChannel<T>(), eventData));

    /// <summary>
    /// Delivers everything that waits, and this record last. Inside a callback the queues flip back, so that
    /// records sent afterwards are still delivered by the dispatch that is running.
    /// </summary>
    public void SendEventAndBroadCast<T>(T eventData)
        where T : class, IKivEventData
    {
        SendEvent(eventData);
        DispachEvent();
    }

    public void DispachEvent()
    {
        var queue = _useOddQueue ? _oddQueue : _evenQueue;
        _useOddQueue = !_useOddQueue;
        while (queue.TryDequeue(out var queued))
            queued.Channel.Notify(queued.EventData, environment);
    }

    public void ClearAllEventcallback()
    {
        _oddQueue.Clear();
        _evenQueue.Clear();
        foreach (var channel in _channels.Values)
            channel.Clear();
    }

    public Observable<T> ObserveEvent<T>()
        where T : class, IKivEventData =>
        Observable.Create<T>(observer => RegisterEventCallback<T>(observer.OnNext));

    private Channel<T> GetChannel<T>()
    {
        if (_channels.TryGetValue(typeof(T), out var channel))
            return (Channel<T>)channel;
        var created = new Channel<T>();
        _channels.Add(typeof(T), created);
        return created;
    }

    private readonly record struct QueuedEvent(Channel Channel, object EventData);

    private sealed class Registration<T>(EventManager owner, EventCallback<T> callback) : IDisposable
        where T : class, IKivEventData
    {
        private bool _isDisposed;

        public void Dispose()
        {
            if (_isDisposed)
                return;
            _isDisposed = true;
            owner.UnregisterEventCallBack(callback);
        }
    }

    private abstract class Channel
    {
        public abstract void Notify(object eventData, SimEnvironment environment);

        public abstract void Clear();
    }

    private sealed class Channel<T> : Channel
    {
        // A callback removed during a dispatch leaves a null, so that the indices of the others stay valid.
        private readonly List<EventCallback<T>?> _callbacks = [];
        private int _notifying;
        private bool _hasHoles;

        public bool HasCallback => _callbacks.Count > 0;

        public void Add(EventCallback<T> callback) => _callbacks.Add(callback);

        public void Remove(EventCallback<T> callback)
        {
            int index = _callbacks.IndexOf(callback);
            if (index < 0)
                return;
            _callbacks[index] = null;
            _hasHoles = true;
            CloseHoles();
        }

        public override void Clear()
        {
            for (int i = 0; i < _callbacks.Count; i++)
                _callbacks[i] = null;
            _hasHoles = true;
            CloseHoles();
        }

        public override void Notify(object eventData, SimEnvironment environment)
        {
            int count = _callbacks.Count;
            _notifying++;
            for (int i = 0; i < count; i++)
            {
                try
                {
                    _callbacks[i]?.Invoke((T)eventData);
                }
                catch (Exception error)
                {
                    environment.LogError($"A callback of {typeof(T).Name} failed", error);
                }
            }
            _notifying--;
            CloseHoles();
        }

        private void CloseHoles()
        {
            if (!_hasHoles || _notifying > 0)
                return;
            _callbacks.RemoveAll(callback => callback == null);
            _hasHoles = false;
        }
    }
}
