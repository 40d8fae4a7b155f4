using System.Net;
using System.Runtime.InteropServices;
using System.Text;
using Kiv.Common;
using Kiv.Serve;
using Kiv.Server;
using Kiv.Tables;

if (OperatingSystem.IsWindows())
{
    // Without this, the console can't show or read players' names in Korean, Chinese or Thai.
    Console.OutputEncoding = Encoding.UTF8;
    Console.InputEncoding = Encoding.Unicode;
}
if (Arguments.Parse(args) is not { } arguments)
{
    Console.WriteLine(Arguments.Help.ForShell());
    return args is ["--help" or "-h"] ? 0 : 1;
}
GameTables.Load(FolderTextSource.OfProject());
if (DataTableLoader.Instance.Fault != null)
{
    // The faults themselves are printed above. With half of a table, players would lose what the other half describes.
    Console.Error.WriteLine("The server didn't start, because a table has a mistake. Mend it, and run ./check.".ForShell());
    return 1;
}
try
{
    var options = new ServerOptions(arguments.Folder)
    {
        Address = new IPEndPoint(arguments.Listen, arguments.Port), TakesDeveloperCommands = arguments.IsForDevelopers,
        DownloadSpeed = arguments.Downloads << 20,
    };
    using var server = new ServerThread(options);
    server.Post(call => call.Server.Switches.Capacity = arguments.Capacity).Wait();
    Console.WriteLine(Invitation.For(server.Address, options.TimeZoneOffset, arguments));
    Console.WriteLine("\nType \"help\" for what you can do here.");
    WaitForEnd(server);
    return 0;
}
catch (ServerStartException error)
{
    Console.Error.WriteLine(error.Message);
    return 1;
}

// Runs the operator's command, and returns the answer after its changes are stored.
static string Obey(ServerThread server, string line)
{
    var answer = "";
    var work = server.Post(call => answer = Commands.Run(call, line));
    Task.WaitAny(work);
    return work.Exception is { } error ? $"Nothing was changed: {error.GetBaseException().Message}" : answer;
}

static void WaitForEnd(ServerThread server)
{
    var end = new TaskCompletionSource();
    using var interrupt = PosixSignalRegistration.Create(PosixSignal.SIGINT, Stop);
    using var terminate = PosixSignalRegistration.Create(PosixSignal.SIGTERM, Stop);
    using var closeWindow = PosixSignalRegistration.Create(PosixSignal.SIGHUP, Stop);
    // Without a terminal the input ends at once, but the server keeps running.
    _ = Task.Run(() =>
    {
        while (Console.ReadLine() is { } line)
        {
            if (line.Trim().Equals("quit", StringComparison.OrdinalIgnoreCase))
                end.TrySetResult();
            else
                Console.WriteLine(Obey(server, line));
        }
    });
    end.Task.Wait();

    void Stop(PosixSignalContext signal)
    {
        signal.Cancel = true;
        // When the window is closed, Windows ends the program as soon as this method returns. So the players are logged out first.
        server.Dispose();
        end.TrySetResult();
    }
}
