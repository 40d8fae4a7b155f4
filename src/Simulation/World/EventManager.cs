using R3;

namespace Kiv.Simulation.World;

/// <summary>Marks the records that can be sent on the event bus of a match.</summary>
public interface IKivEventData;

/// <summary>A record with a match time in milliseconds.</summary>
public interface ITimeBaseEvent : IKivEventData
{
    uint EventTimestamp { get; }
}

public delegate void EventCallback<T>(T eventData);

/// <summary>
/// The event bus of one match. Records that are sent wait until they are delivered, which happens four times in every tick. They reach the
/// callbacks for exactly the type with which they were sent.
/// </summary>
public sealed class EventManager(SimEnvironment environment)
{
    private readonly Dictionary<Type, Channel> _channels = [];
    private readonly Queue<QueuedEvent> _oddQueue = new(50);
    private readonly Queue<QueuedEvent> _evenQueue = new(50);
    private bool _useOddQueue;

    /// <summary>The bus of the match on screen. Only the client uses this property. The simulation uses the bus of its own match.</summary>
    public static EventManager? Instance { get; set; }

    /// <summary>Calls back for every record of type T, until the returned object is disposed.</summary>
    public IDisposable RegisterEventCallback<T>(EventCallback<T> callback)
        where T : class, IKivEventData
    {
        GetChannel<T>().Add(callback);
        return new Registration<T>(this, callback);
    }

    /// <summary>Removes a callback. If it was registered several times, only one of them goes.</summary>
    public void UnregisterEventCallBack<T>(EventCallback<T> callback)
        where T : class, IKivEventData => GetChannel<T>().Remove(callback);

    /// <summary>Whether anybody listens for this type. If not, the caller doesn't have to create the record.</summary>
    public bool HasCallback<T>()
        where T : class, IKivEventData => GetChannel<T>().HasCallback;

    /// <summary>Sends a record, which is delivered at the next opportunity.</summary>
    public void SendEvent<T>(T eventData)
        where T : class, IKivEventData =>
        (_useOddQueue ? _oddQueue : _evenQueue).Enqueue(new QueuedEvent(GetChannel<T>(), eventData));

    /// <summary>Delivers all records that are waiting, and then this one, at once. This also works inside a callback.</summary>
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
        // A callback that is removed during a delivery leaves a null here, so that the indices of the others stay valid.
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
