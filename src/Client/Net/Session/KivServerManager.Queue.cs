using Kiv.Wire;

namespace Kiv.Client.Net;

// Sends requests in their order, one at a time. Requests in the background wait until there are no others. There is no time limit and no
// second attempt. Requests wait while the connection is lost, and are dropped when the session ends. Disposing the object that a method
// returns cancels the request.
public abstract partial class KivServerManager
{
    private readonly Queue<TransmissionContext> _transmissionQueue = new(), _backgroundQueue = new();

    public TransmissionContext? StagedTransmission { get; private set; }

    /// <summary>Replies that the player doesn't wait for. Their requests are sent only when no others are waiting.</summary>
    public IReadOnlyList<MessageType> BackgroundReplies { get; set; } = [];

    public IReadOnlyList<MessageType> ExpectingReplies => StagedTransmission?.ExpectingReplies ?? [];

    public bool IsWaitingReply => StagedTransmission is RequestContext { CanBeRemoved: false };

    /// <summary>The replies that the current request and all queued requests wait for.</summary>
    public IEnumerable<MessageType> DueReplies =>
        ExpectingReplies.Concat(Waiting.Where(static context => !context.CanBeRemoved).SelectMany(static context => context.ExpectingReplies));

    /// <summary>The due replies without those that were in the background when they were requested, perhaps in an earlier stage.</summary>
    public IEnumerable<MessageType> AwaitedReplies => Waiting.Prepend(StagedTransmission)
        .Where(static context => context is { CanBeRemoved: false, IsInBackground: false }).SelectMany(static context => context!.ExpectingReplies);

    private IEnumerable<TransmissionContext> Waiting => _transmissionQueue.Concat(_backgroundQueue);

    public string SummarizeExpectingReplies() => string.Join(',', ExpectingReplies);

    public string SummarizeExpectingRepliesWithDigit() => string.Join(',', ExpectingReplies.Select(type => (int)type));

    /// <summary>
    /// Sends a request that has a reply. <paramref name="onOk"/> (only for EC_OK) and then <paramref name="onAny"/> update the models. The
    /// caller's <paramref name="onReply"/> runs last, even if one of them throws. <paramref name="onDropped"/> runs if the session closes
    /// first.
    /// </summary>
    public IDisposable Request<TResponse>(
        object request, Action<TResponse>? onReply, Action<TResponse>? onOk = null, Action<TResponse>? onAny = null, Action? onDropped = null)
        where TResponse : class
    {
        var entry = RequestEntry.Of<TResponse>(request, reply =>
        {
            if (onOk != null && Replies.ResultOf(reply) == ErrorCode.EC_OK)
                onOk.SafeInvoke(reply);
            onAny.SafeInvoke(reply);
            onReply.SafeInvoke(reply);
        });
        Watcher?.OnAsked(request);
        return SendReliableMessageComplex([entry], null, onDropped);
    }

    /// <summary>Sends a request whose reply only updates the models. Neither the player nor the next request waits for it.</summary>
    public IDisposable Report<TResponse>(object request) where TResponse : class =>
        Enqueue(new RequestContext(this, [RequestEntry.Of<TResponse>(request, null)], null, isAwaited: false));

    /// <summary>Queues a message that has no reply.</summary>
    public IDisposable Send(object message, Action? onSent = null) => SendReliableMessage(MessageTable.TypeOf(message.GetType()), message, onSent);

    /// <summary>
    /// Sends at once instead of waiting in the queue. Returns false if the session can't send now. The message is then not sent later
    /// either.
    /// </summary>
    public bool SendNow(object message, TransportProtocol protocol = TransportProtocol.kDefault) =>
        SendMessageImmediate(MessageTable.TypeOf(message.GetType()), message, protocol);

    /// <summary>Sends at once, like <see cref="SendNow"/>. If the session closes before the reply, the callback doesn't run.</summary>
    public bool RequestNow<TResponse>(object request, Action<TResponse>? onReply) =>
        new RequestContext(this, [RequestEntry.Of(request, onReply)], null).TryTrigger();

    /// <summary>Sends all requests together, and completes after the last reply.</summary>
    /// <param name="purpose">The reply that the player waits for, if these requests only prepare its own request.</param>
    public IDisposable SendReliableMessageComplex(RequestEntry[] requests, Action? onComplete, Action? onDropped = null, MessageType? purpose = null) =>
        Enqueue(new RequestContext(this, requests, onComplete) { OnDropped = onDropped, Purpose = purpose });

    public IDisposable SendReliableMessage<TRequest>(MessageType requestMessageType, TRequest requestBody, Action? onComplete = null)
        where TRequest : class =>
        EnqueueSendMessage(_transmissionQueue, requestMessageType, requestBody, onComplete, TransportProtocol.kTcp);

    public TransmissionContext EnqueueSendMessage<TRequest>(
        Queue<TransmissionContext> queue, MessageType requestMessageType, TRequest requestBody, Action? onComplete, TransportProtocol protocol)
        where TRequest : class
    {
        var context = new OneWayContext(this, requestMessageType, requestBody, onComplete, protocol);
        queue.Enqueue(context);
        return context;
    }

    public bool SendMessageImmediate(MessageType messageType, object message, TransportProtocol protocol = TransportProtocol.kDefault)
    {
        if (!CanSendMessage)
            return false;
        SessionContext!.Send(SessionEnvelope.Of(messageType, message), protocol);
        return true;
    }

    /// <summary>Runs the task when its turn in the queue comes. The queue waits until the task calls the action that it receives.</summary>
    public IDisposable AppendExceptionalAsyncTask(Action<Action> resolver)
    {
        ArgumentNullException.ThrowIfNull(resolver);
        return Enqueue(new LambdaTaskContext(resolver));
    }

    /// <summary>Runs the callback when its turn in the queue comes. The queue then waits until the session closes.</summary>
    public IDisposable AppendAwaitTaskToSessionClosed(Action? onStaged = null) => Enqueue(new AwaitSessionClosedContext(this, onStaged));

    private TransmissionContext Enqueue(TransmissionContext context)
    {
        context.IsInBackground = context.ExpectingReplies is { Count: > 0 } replies && replies.All(BackgroundReplies.Contains);
        (context.IsInBackground ? _backgroundQueue : _transmissionQueue).Enqueue(context);
        return context;
    }

    private void HandleTransmission()
    {
        // Requests that callbacks add during this loop wait until the next frame.
        for (var waiting = _transmissionQueue.Count + _backgroundQueue.Count; ; waiting--)
        {
            StagedTransmission?.TryTrigger();
            if (StagedTransmission is { CanBeRemoved: false })
                return;
            StagedTransmission?.Dispose();
            StagedTransmission = null;
            if (waiting == 0 || !(_transmissionQueue.TryDequeue(out var next) || _backgroundQueue.TryDequeue(out next)))
                return;
            StagedTransmission = next;
        }
    }

    private void DropRequests()
    {
        _awaitedReplies.Clear();
        foreach (var context in Waiting.Prepend(StagedTransmission).ToArray())
            if (context is { IsOutdated: true })
                context.Drop();
    }
}
