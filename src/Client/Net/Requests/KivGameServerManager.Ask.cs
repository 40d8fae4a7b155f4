namespace Kiv.Client.Net;

// Helpers for sending requests. Every caller gets an answer: if the session closes first, the request fails as if the server had refused
// it.
public sealed partial class KivGameServerManager
{
    private const ErrorCode SessionClosed = ErrorCode.EC_SERVER_ERROR;

    /// <summary>For a caller that receives every reply and checks its result.</summary>
    private IDisposable Ask<TReply>(object request, Action<TReply>? onReply, Action<TReply>? onOk = null, Action<TReply>? onAny = null)
        where TReply : class
    {
        return FindPrice(request) is { } price
            ? BuyAtShownPrice<TReply>(request, price.Update, price.Read, Send, reply => (onAny + onReply)?.Invoke(reply)) : Send();

        IDisposable Send() =>
            Request(request, onReply, onOk, onAny, onDropped: () => onReply?.Invoke((TReply)Replies.Create(typeof(TReply), SessionClosed)));
    }

    /// <summary>For a caller with one callback for success and another for failure.</summary>
    private IDisposable Attempt<TReply>(
        object request, Action<TReply>? onSucceed, Action<ErrorCode>? onFailed, Action<TReply>? onOk = null, Action<TReply>? onAny = null)
        where TReply : class =>
        Ask(request, reply =>
        {
            var result = Replies.ResultOf(reply);
            if (result == ErrorCode.EC_OK)
                onSucceed?.Invoke(reply);
            else
                onFailed?.Invoke(result);
        }, onOk, onAny);

    /// <summary>For a reply without a result code. The caller receives null if the session closes first.</summary>
    private IDisposable AskOrNull<TReply>(object request, Action<TReply?>? onReply, Action<TReply>? onAny = null) where TReply : class =>
        Request(request, onReply, null, onAny, onDropped: () => onReply?.Invoke(null));

    private void ShowFailure(object reply)
    {
        if (Replies.ResultOf(reply) is not ErrorCode.EC_OK and var code)
            Notifier.ShowLine(code.ConvertToI18N(), isModal: true);
    }

    /// <summary>
    /// If the server refuses a request because of maintenance, the client's list of closed contents is out of date, so this requests it
    /// again.
    /// </summary>
    private void RecheckMaintenance(object reply)
    {
        if (Replies.ResultOf(reply) == ErrorCode.EC_CONTENT_MAINTENANCE)
            SendCSSCCheckContentsMaintenance();
    }
}
