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

    /// <summary>Served before the login too, so to anybody at all.</summary>
    public bool IsOpen { get; init; }

    /// <summary>Served by datagram too. Anything else that comes so is dropped: a datagram can be lost, and needs no connection of its own.</summary>
    public bool TakesDatagrams { get; init; }
}

/// <summary>A static method <c>(Call call, TEvent happened)</c>, called for every <see cref="Call.Raise"/> of its event, inside that transaction.</summary>
[AttributeUsage(AttributeTargets.Method)]
public sealed class ListenerAttribute : Attribute
{
    /// <summary>Lower ones hear first.</summary>
    public int Order { get; init; }
}
