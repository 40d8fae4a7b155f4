using Kiv.Wire;

namespace Kiv.Client.Net;

// How requests leave: first in, first out, one in flight. Nothing times out and nothing is tried again;
// a request waits through a lost connection and is dropped with its session. Disposing what a method returns cancels it.
public abstract partial class KivServerManager
{
    private readonly Queue<TransmissionContext> _transmissionQueue = new();

    public TransmissionContext? StagedTransmission { get; private set; }

    public IReadOnlyList<MessageType> ExpectingReplies => StagedTransmission?.ExpectingReplies ?? [];

    public bool IsWaitingReply => StagedTransmission is RequestContext { CanBeRemoved: false };

    /// <summary>Of the request in flight, and of all that wait behind it.</summary>
    public IEnumerable<MessageType> DueReplies =>
        ExpectingReplies.Concat(_transmissionQueue.Where(context => !context.CanBeRemoved).SelectMany(context => context.ExpectingReplies));

    public string SummarizeExpectingReplies() => string.Join(',', ExpectingReplies);

    public string SummarizeExpectingRepliesWithDigit() => string.Join(',', ExpectingReplies.Select(type => (int)type));

    /// <summary>
    /// The way of every request with a reply. <paramref name="onOk"/> (for EC_OK only) and then <paramref name="onAny"/> write the models;
    /// <paramref name="onReply"/> is the caller's and runs last, even if they throw. <paramref name="onDropped"/> runs when the session closes first.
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

    /// <summary>A message without a reply, through the queue.</summary>
    public IDisposable Send(object message, Action? onSent = null) => SendReliableMessage(MessageTable.TypeOf(message.GetType()), message, onSent);

    /// <summary>Bypasses the queue. False, and nothing is sent later, while the session can't send.</summary>
    public bool SendNow(object message, TransportProtocol protocol = TransportProtocol.kDefault) =>
        SendMessageImmediate(MessageTable.TypeOf(message.GetType()), message, protocol);

    /// <summary>Bypasses the queue, like <see cref="SendNow"/>. A session that closes first drops the reply without a call.</summary>
    public bool RequestNow<TResponse>(object request, Action<TResponse>? onReply) =>
        new RequestContext(this, [RequestEntry.Of(request, onReply)], null).TryTrigger();

    /// <summary>Sends all requests together; completes after the last reply.</summary>
    public IDisposable SendReliableMessageComplex(RequestEntry[] requests, Action? onComplete, Action? onDropped = null) =>
        Enqueue(new RequestContext(this, requests, onComplete) { OnDropped = onDropped });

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

    /// <summary>Runs when its turn comes, and holds the queue until it calls the action it is given.</summary>
    public IDisposable AppendExceptionalAsyncTask(Action<Action> resolver)
    {
        ArgumentNullException.ThrowIfNull(resolver);
        return Enqueue(new LambdaTaskContext(resolver));
    }

    /// <summary>Runs when its turn comes, and holds the queue until the session closes.</summary>
    public IDisposable AppendAwaitTaskToSessionClosed(Action? onStaged = null) => Enqueue(new AwaitSessionClosedContext(this, onStaged));

    private TransmissionContext Enqueue(TransmissionContext context)
    {
        _transmissionQueue.Enqueue(context);
        return context;
    }

    private void HandleTransmission()
    {
        // What callbacks queue meanwhile waits for the next frame.
        for (var waiting = _transmissionQueue.Count; ; waiting--)
        {
            StagedTransmission?.TryTrigger();
            if (StagedTransmission is { CanBeRemoved: false })
                return;
            StagedTransmission?.Dispose();
            StagedTransmission = null;
            if (waiting == 0 || !_transmissionQueue.TryDequeue(out var next))
                return;
            StagedTransmission = next;
        }
    }

    private void DropRequests()
    {
        _awaitedReplies.Clear();
        foreach (var context in _transmissionQueue.Prepend(StagedTransmission).ToArray())
            if (context is { IsOutdated: true })
                context.Drop();
    }
}
