using System.Diagnostics;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Tables;
using Kiv.Wire;

namespace Kiv.Bench;

/// <summary>
/// A server in its own process. It is the same program as the benchmark, and an environment variable makes it run as a server.
/// </summary>
internal sealed class ServerProcess : IDisposable
{
    public const int Coins = 1001, Shells = 1002;
    public const int FirstCoins = 1_000_000;

    private const string FolderVariable = "KIV_BENCH_SERVER";

    private readonly Process _process;

    /// <param name="bench">The name of the benchmark, which must call <see cref="TryServe"/> first.</param>
    public ServerProcess(string bench, string folder)
    {
        var start = new ProcessStartInfo("dotnet", [typeof(ServerProcess).Assembly.Location, bench])
        {
            RedirectStandardInput = true,
            RedirectStandardOutput = true,
            Environment = { [FolderVariable] = folder },
        };
        _process = Process.Start(start)!;
        var words = (_process.StandardOutput.ReadLine() ?? throw new InvalidOperationException("The server did not start.")).Split(' ');
        Address = new ServerAddress(words[0], ushort.Parse(words[1]), words[2]);
        StartMs = double.Parse(words[3]);
    }

    public ServerAddress Address { get; }

    /// <summary>The time from creating the server to its first reply. The process is new, but the tables are loaded.</summary>
    public double StartMs { get; }

    /// <summary>
    /// Runs the server until the benchmark ends, and returns true. In the benchmark's own process, this returns false at once.
    /// </summary>
    public static bool TryServe()
    {
        if (Environment.GetEnvironmentVariable(FolderVariable) is not { } folder)
            return false;
        GameTables.Load(FolderTextSource.OfProject());
        var start = Stopwatch.GetTimestamp();
        using var server = new ServerThread(new ServerOptions(folder) { MoreHandlers = [typeof(ServerProcess)] });
        using (var launcher = Connect(server.Address))
            launcher.Ask<SCCheckContentVersion>(new CSCheckContentVersion());
        Console.WriteLine($"{server.Address.Host} {server.Address.Port} {server.Address.PublicKey} {Stopwatch.GetElapsedTime(start).TotalMilliseconds}");
        Console.In.ReadToEnd();
        return true;
    }

    public static ProtocolClient Connect(ServerAddress address, SocketNetwork? network = null) =>
        new(network ?? new SocketNetwork(), TimeProvider.System, address, () => Thread.Sleep(1));

    /// <summary>A request that costs two coins. The sender gets a shell for one of them, and the receiver gets the other one.</summary>
    public static CSRedeemCoupon Trade(string receiver) => new() { coupon = receiver };

    /// <summary>Kills the server without a clean shutdown.</summary>
    public void Dispose()
    {
        _process.Kill();
        _process.WaitForExit();
        _process.Dispose();
    }

    [Handler]
    private static SCRedeemCoupon Trade(Call call, CSRedeemCoupon request)
    {
        call.Me.Inventory.Charge(EMoneyType.kVirir, 2);
        call.FindByNickname(request.coupon)!.Inventory.Grant(Coins, 1);
        return new() { result_code = call.Me.Inventory.Grant(Shells, 1).item.item_count };
    }

    [Listener]
    private static void Endow(Call call, AccountCreated created) =>
        (created.Account.Inventory.Edit(Coins).Count, created.Account.Inventory.Edit(Shells).Count) = (FirstCoins, 0);
}
