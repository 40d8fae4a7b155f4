using System.Collections.Concurrent;

[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Kiv.Server.Tests;

/// <summary>A stepped server on a new database, with the handlers of the test's own class. An error in the log fails the test.</summary>
public abstract class ServerTest : IDisposable
{
    protected const int Coins = 1001;

    private SteppedServer? _world;

    protected ServerTest()
    {
        Debug.Written += OnLog;
        GameTables.LoadOnce(FolderTextSource.OfProject());
    }

    protected string Folder { get; } = Directory.CreateTempSubdirectory("kiv-server").FullName;

    protected SteppedServer World => _world ??= new SteppedServer(Folder, null, GetType());

    /// <summary>A test that expects an error dequeues it.</summary>
    protected ConcurrentQueue<string> Errors { get; } = new();

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        _world?.Dispose();
        Debug.Written -= OnLog;
        Directory.Delete(Folder, recursive: true);
        Assert.Empty(Errors);
    }

    protected T With<T>(ProtocolClient player, Func<Account, T> work) => World.Server.Run(call => work(call.Find(player.OpenId)!));

    private void OnLog(LogKind kind, string message)
    {
        if (kind >= LogKind.Error)
            Errors.Enqueue(message);
    }
}
