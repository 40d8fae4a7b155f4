namespace Kiv.Server;

/// <summary>
/// A static method <c>(Call call, CSRequest request)</c> that serves one request and returns its reply, or nothing.
/// It runs as one transaction; a <see cref="Refusal"/> or any other exception undoes it and answers with an error.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class HandlerAttribute : Attribute
{
    public HandlerAttribute()
    {
    }

    /// <param name="content">The request is refused while this content is under maintenance.</param>
    public HandlerAttribute(MaintenanceContent content) => Content = content;

    public MaintenanceContent? Content { get; }

    /// <summary>Also serves clients that haven't logged in.</summary>
    public bool IsOpen { get; init; }

    /// <summary>Also serves requests that come by datagram. All other datagrams are dropped.</summary>
    public bool TakesDatagrams { get; init; }
}

/// <summary>
/// A static method <c>(Call call, TEvent happened)</c>, called for every <see cref="Call.Raise"/> of its event, inside that transaction.
/// </summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ListenerAttribute : Attribute
{
    /// <summary>Listeners with a lower order run first.</summary>
    public int Order { get; init; }
}
