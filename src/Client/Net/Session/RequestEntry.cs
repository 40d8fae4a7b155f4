namespace Kiv.Client.Net;

/// <summary>A request, and the handler of its reply.</summary>
public sealed class RequestEntry
{
    private readonly Action<object> _onReply;
    private readonly Func<object, bool>? _selector;

    private RequestEntry(object request, Type replyClass, Action<object> onReply, Func<object, bool>? selector)
    {
        (Request, _onReply, _selector) = (request, onReply, selector);
        RequestMessageType = MessageTable.TypeOf(request.GetType());
        ResponseMessageType = MessageTable.TypeOf(replyClass);
    }

    public object Request { get; }
    public MessageType RequestMessageType { get; }
    public MessageType ResponseMessageType { get; }

    /// <param name="selector">Returns whether a reply of this class belongs to this request.</param>
    public static RequestEntry Of<TResponse>(object request, Action<TResponse>? onReply, Func<TResponse, bool>? selector = null) =>
        new(request, typeof(TResponse), reply => onReply.SafeInvoke((TResponse)reply), selector == null ? null : reply => selector((TResponse)reply));

    public bool CheckMatch(object reply) => _selector?.Invoke(reply) ?? true;

    public void ResolveReplyEvent(object reply) => _onReply(reply);
}

/// <summary>A request together with its reply.</summary>
public readonly record struct StRemoteCallResultPair<TRequest, TResponse>(TRequest Request, TResponse Response);
