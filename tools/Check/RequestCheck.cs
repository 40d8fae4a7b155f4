using Kiv.Server;

namespace Kiv.Check;

internal static class RequestCheck
{
    /// <summary>Counts the requests that the server answers without a handler; <c>./check requests</c> names them.</summary>
    [Check("requests")]
    public static void Run(Findings findings)
    {
        var unhandled = new Handlers([]).Unhandled.ToList();
        if (Environment.GetCommandLineArgs().Contains("requests"))
            unhandled.ForEach(type => Console.WriteLine(type));
        else if (unhandled.Count > 0)
            Console.Error.WriteLine($"{unhandled.Count} requests have no handler in the server; ./check requests names them.");
    }
}
