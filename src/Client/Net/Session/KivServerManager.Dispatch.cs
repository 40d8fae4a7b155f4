using System.Reflection;
using Kiv.Client.Developer;
using Kiv.Wire;
using R3;

namespace Kiv.Client.Net;

public sealed class NetworkMessageDeserializationException(string hostAlias, string flavor, string handler, Exception inner)
    : Exception($"Host:{hostAlias}, Flavor:{flavor}, Handler:{handler}, {inner.Message}", inner);

// Delivers messages: first to the bound method, then to the subscribers in order, and last to the request that waits for the reply. If a
// handler throws, the exception is logged and the others still run. Subscriptions stay valid when a session ends.
public abstract partial class KivServerManager
{
    private readonly Dictionary<MessageType, Action<object>?> _handlers = [];

    /// <summary>
    /// The requests that wait for a reply. Replies have no id, so the oldest request that waits for a message's type receives it.
    /// </summary>
    private readonly List<(RequestContext Context, RequestEntry Entry, DateTime Sent)> _awaitedReplies = [];

    public IDisposable SubscribeServerMessage<TMessage>(MessageType messageType, Action<TMessage> onMessage)
    {
        Action<object> handler = message =>
        {
            if (message is TMessage typed)
                onMessage(typed);
        };
        _handlers[messageType] = _handlers.GetValueOrDefault(messageType) + handler;
        return Disposable.Create(() => _handlers[messageType] -= handler);
    }

    public Observable<TMessage> ObserveMessage<TMessage>(MessageType messageType) =>
        Observable.Create<TMessage>(observer => SubscribeServerMessage<TMessage>(messageType, observer.OnNext));

    public IDisposable SubscribeSessionMessages(IEnumerable<MessageType> messageTypes, Queue<object> targetQueue) =>
        new CompositeDisposable(messageTypes.Select(type => SubscribeServerMessage<object>(type, targetQueue.Enqueue)));

    /// <summary>Delivers a message to all listeners as if the server had sent it.</summary>
    public void Dispatch(object message)
    {
        var type = MessageTable.TypeOf(message.GetType());
        if (_awaitedReplies.Count > 0)
            Watcher?.OnArriving();
        ActionExtension.SafeInvoke(OnAnyMessageReceived, type, message);
        _handlers.GetValueOrDefault(type).SafeInvoke(message);
        Answer(type, message, entry => entry.CheckMatch(message));
    }

    internal void SendAndAwait(RequestContext context, RequestEntry entry)
    {
        SendMessageImmediate(entry.RequestMessageType, entry.Request);
        _awaitedReplies.Add((context, entry, DateTime.UtcNow));
    }

    protected virtual void OnAnyMessageReceived(MessageType messageType, object message)
    {
    }

    private void BindPackets()
    {
        foreach (var (type, method) in PacketBindAttribute.LookupMethods(this))
        {
            var invoker = MethodInvoker.Create(method);
            Action<object> handler = method.GetParameters().Length == 1
                ? message => invoker.Invoke(this, message)
                : message => invoker.Invoke(this, SessionID, message);
            _handlers[type] = handler + _handlers.GetValueOrDefault(type);
        }
    }

    private void OnReceived(SessionEnvelope envelope)
    {
        if (envelope.Type is not { } type || type == MessageType.multicast || MessageTable.GetType(type) is not { } messageClass)
            return;
        if (Decode(envelope) is { } message)
            Dispatch(message);
        else
            // The message can't be read. Without an answer, the request that waits for it would block the queue for ever.
            Answer(type, Replies.Create(messageClass, ErrorCode.EC_SERVER_ERROR), _ => true);
    }

    private object? Decode(SessionEnvelope envelope)
    {
        try
        {
            return envelope.ReadMessage();
        }
        catch (Exception error)
        {
            Debug.LogException(new NetworkMessageDeserializationException(Host?.Alias ?? "UnknownHostAlias", Flavor, envelope.Name, error));
            return null;
        }
    }

    private protected void Answer(MessageType type, object reply, Func<RequestEntry, bool> fits)
    {
        for (var i = 0; i < _awaitedReplies.Count; i++)
        {
            var (context, entry, sent) = _awaitedReplies[i];
            if (entry.ResponseMessageType != type || !fits(entry))
                continue;
            _awaitedReplies.RemoveAt(i--);
            // If this isn't the usual reply to a cancelled request, it may belong to another request.
            if (context.IsDisposed && MessageTable.GetReply(entry.RequestMessageType) != type)
                continue;
            IBTLogger.Instance.Log(MessageTable.Lookup(type), (DateTime.UtcNow - sent).TotalSeconds, sent, Host?.Alias ?? "");
            context.Resolve(entry, reply);
            Watcher?.OnAnswered(entry.Request, reply);
            return;
        }
    }
}
