namespace Kiv.Client.Widgets;

public static class BusyButton
{
    /// <summary>
    /// Disables a button until the reply to its request has come; a <c>spinner ?Button.Busy</c> on it turns meanwhile.
    /// Hand the result to the request as its callback.
    /// </summary>
    public static Action<TReply> BusyUntil<TReply>(this ProxyData.ButtonField button, Action<TReply>? onReply)
    {
        (button.Enable, button.Busy.Value) = (false, true);
        return reply =>
        {
            if (button.Busy)
                (button.Enable, button.Busy.Value) = (true, false);
            onReply?.Invoke(reply);
        };
    }
}
