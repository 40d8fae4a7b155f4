namespace Kiv.Client.Widgets;

public static class BusyButton
{
    /// <summary>
    /// Disables a button until the server has replied. Pass the returned function to the request as its callback. A <c>spinner
    /// ?Button.Busy</c> on the button turns in the meantime.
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
