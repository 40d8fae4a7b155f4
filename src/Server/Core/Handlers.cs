/*
 * Finds the marked static methods by reflection and routes requests and events to them. The
 * constructor builds both tables once, keyed by the class of each method's second parameter, so a
 * wrong signature or a doubled handler already fails there. Afterwards a request goes through Find
 * and Handler.Serve to its one handler, and an event through Raise to all its listeners.
 */
using System.Reflection;

namespace Kiv.Server;

/// <summary>All methods with <see cref="HandlerAttribute"/> or <see cref="ListenerAttribute"/>.</summary>
public sealed class Handlers
{
    private readonly Dictionary<Type, Handler> _handlers = [];
    private readonly ILookup<Type, MethodInfo> _listeners;

    /// <param name="more">Classes of tests and benchmarks. Their handlers replace the server's own.</param>
    public Handlers(IEnumerable<Type> more)
    {
        // The server's own methods come first, so that added ones can overwrite their entries.
        var (own, added) = (MethodsOf(typeof(Handlers).Assembly.GetTypes()), MethodsOf(more));
        foreach (var method in own.Concat(added))
        {
            if (method.GetCustomAttribute<HandlerAttribute>() is not { } rules)
                continue;
            // Only the server's own methods may not collide. If two added classes handle the same
            // request, the later one wins.
            if (_handlers.TryGetValue(SubjectOf(method), out var other) && !added.Contains(method))
                throw new InvalidOperationException($"{NameOf(method)} and {NameOf(other.Method)} both handle {SubjectOf(method).Name}.");
            _handlers[SubjectOf(method)] = new Handler(method, rules);
        }
        // Listeners with equal order run by class and method name, so the sequence doesn't depend
        // on reflection. The lookup keeps this sequence within each event.
        _listeners = own.Concat(added).Where(method => method.IsDefined(typeof(ListenerAttribute)))
            .OrderBy(method => method.GetCustomAttribute<ListenerAttribute>()!.Order).ThenBy(NameOf, StringComparer.Ordinal)
            .ToLookup(SubjectOf);
    }

    /// <summary>The requests that expect a reply but have no handler. The server refuses them.</summary>
    public IEnumerable<Type> Unhandled => Enum.GetValues<MessageType>().Where(type => MessageTable.GetReply(type) != null)
        .Select(MessageTable.GetType).OfType<Type>().Where(request => Find(request) == null);

    internal bool TakesDatagrams(MessageType type) => MessageTable.GetType(type) is { } request && Find(request) is { Rules.TakesDatagrams: true };

    internal Handler? Find(Type requestClass) => _handlers.GetValueOrDefault(requestClass);

    internal void Raise(Call call, object happened)
    {
        // The lookup goes by the exact class, so a listener for a base class isn't called. An
        // event without listeners yields an empty sequence. An exception ends the loop and reaches
        // whoever raised the event.
        foreach (var listener in _listeners[happened.GetType()])
            Invoke(listener, call, happened);
    }

    /// <summary>
    /// Without DoNotWrapExceptions, a Refusal would arrive inside a TargetInvocationException, and
    /// a catch for Refusal would miss it. A void method gives null.
    /// </summary>
    private static object? Invoke(MethodInfo method, Call call, object subject) =>
        method.Invoke(null, BindingFlags.DoNotWrapExceptions, null, [call, subject], null);

    /// <summary>
    /// Private methods are found too, but an instance method is passed over without an error, even
    /// if it is marked.
    /// </summary>
    private static MethodInfo[] MethodsOf(IEnumerable<Type> types) =>
        [.. types.SelectMany(type => type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic | BindingFlags.DeclaredOnly))];

    private static string NameOf(MethodInfo method) => $"{method.DeclaringType!.Name}.{method.Name}";

    private static Type SubjectOf(MethodInfo method) => method.GetParameters() is [var call, var subject] && call.ParameterType == typeof(Call)
        ? subject.ParameterType
        : throw new InvalidOperationException($"{NameOf(method)} must take a Call, and a request or an event.");

    internal sealed record Handler(MethodInfo Method, HandlerAttribute Rules)
    {
        public object? Serve(Call call, object request)
        {
            // The login is tested before the maintenance, so a client that hasn't logged in gets
            // EC_USER_NO_EXIST even for closed content.
            Refusal.Unless(Rules.IsOpen || call.Client.IsLoggedIn, EC_USER_NO_EXIST);
            Refusal.If(Rules.Content is { } content && call.Server.Switches.ClosedContents.Contains(content), EC_CONTENT_MAINTENANCE);
            return Invoke(Method, call, request);
        }
    }
}
