using Kiv.Wire;

namespace Kiv.Client.Net;

/// <summary>One entry of the request queue. Disposing the entry cancels it: it isn't sent any more, and no callback runs.</summary>
public abstract class TransmissionContext : IDisposable
{
    public bool IsDisposed { get; private set; }

    /// <summary>True if the player doesn't wait for the reply.</summary>
    public bool IsInBackground { get; set; }

    /// <summary>True if the entry belongs to a session that has closed.</summary>
    public virtual bool IsOutdated => false;

    public bool CanBeRemoved => IsDisposed || IsOutdated || IsFinished;

    public virtual IReadOnlyList<MessageType> ExpectingReplies => [];

    /// <summary>Runs instead of the callback if the session closes first.</summary>
    public Action? OnDropped { get; init; }

    protected abstract bool IsFinished { get; }

    /// <summary>Sends the entry if that is possible now.</summary>
    public bool TryTrigger() => !CanBeRemoved && Trigger();

    public void Dispose() => IsDisposed = true;

    internal void Drop()
    {
        var isAwaited = !IsDisposed && !IsFinished;
        // First, because the callback may close the session, which drops all requests again.
        Dispose();
        if (isAwaited)
            OnDropped.SafeInvoke();
    }

    protected abstract bool Trigger();
}

/// <summary>Blocks the queue until its task calls back, even if the session closes in the meantime.</summary>
internal sealed class LambdaTaskContext(Action<Action> resolver) : TransmissionContext
{
    private bool _hadAsk;
    private bool _hasReacted;

    protected override bool IsFinished => _hasReacted;

    protected override bool Trigger()
    {
        if (_hadAsk)
            return false;
        _hadAsk = true;
        resolver.SafeInvoke(() => _hasReacted = true);
        return true;
    }
}

/// <summary>The base of entries that belong to the session in which they were created.</summary>
internal abstract class SendMessageContext(KivServerManager server) : TransmissionContext
{
    private readonly int _sessionSequence = server.SessionSequence;

    public bool IsSendingComplete { get; protected set; }

    public override bool IsOutdated => _sessionSequence != Server.SessionSequence;

    protected KivServerManager Server => server;
}

internal sealed class AwaitSessionClosedContext(KivServerManager server, Action? onStaged) : SendMessageContext(server)
{
    private Action? _onStaged = onStaged;

    protected override bool IsFinished => false;

    protected override bool Trigger()
    {
        var action = _onStaged;
        _onStaged = null;
        action.SafeInvoke();
        return false;
    }
}

internal sealed class OneWayContext(KivServerManager server, MessageType type, object message, Action? onSent, TransportProtocol protocol)
    : SendMessageContext(server)
{
    protected override bool IsFinished => IsSendingComplete;

    protected override bool Trigger()
    {
        if (!Server.SendMessageImmediate(type, message, protocol))
            return false;
        IsSendingComplete = true;
        onSent.SafeInvoke();
        return true;
    }
}

/// <summary>Requests that are sent together, usually just one. They block the queue until all replies have arrived.</summary>
/// <param name="isAwaited">False if they block the queue only until they are sent.</param>
internal sealed class RequestContext(KivServerManager server, RequestEntry[] requests, Action? onComplete, bool isAwaited = true)
    : SendMessageContext(server)
{
    private readonly List<RequestEntry> _receiveLeft = [.. requests];

    /// <inheritdoc cref="KivServerManager.SendReliableMessageComplex" path="/param[@name='purpose']"/>
    public MessageType? Purpose { get; init; }

    public override IReadOnlyList<MessageType> ExpectingReplies => !isAwaited ? []
        : Purpose is { } purpose ? [.. _receiveLeft.Select(static entry => entry.ResponseMessageType), purpose]
        : _receiveLeft.ConvertAll(static entry => entry.ResponseMessageType);

    protected override bool IsFinished => isAwaited ? _receiveLeft.Count == 0 : IsSendingComplete;

    /// <summary>Takes a reply even after the request was cancelled. Otherwise the next request of the same kind would receive it.</summary>
    public void Resolve(RequestEntry entry, object reply)
    {
        _receiveLeft.Remove(entry);
        if (!IsDisposed)
            entry.ResolveReplyEvent(reply);
        if (!IsDisposed && IsFinished)
            onComplete.SafeInvoke();
    }

    protected override bool Trigger()
    {
        if (IsSendingComplete || !Server.CanSendMessage)
            return false;
        foreach (var entry in requests)
            Server.SendAndAwait(this, entry);
        return IsSendingComplete = true;
    }
}
