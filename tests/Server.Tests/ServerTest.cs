using System.Collections.Concurrent;
using Kiv.Simulation.Bots;
using Kiv.Simulation.Referee;

[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Kiv.Server.Tests;

/// <summary>A stepped server with a new database. The test class may contain handlers. An error in the log fails the test.</summary>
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

    /// <summary>The errors in the log. A test that expects an error removes it from here.</summary>
    protected ConcurrentQueue<string> Errors { get; } = new();

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        _world?.Dispose();
        Debug.Written -= OnLog;
        Directory.Delete(Folder, recursive: true);
        Assert.Empty(Errors);
    }

    /// <summary>
    /// Plays a found match to its end and returns to the lobby. A computer player moves for the player, but only in the seconds for
    /// which <paramref name="steers"/> returns true.
    /// </summary>
    protected void Play(ProtocolClient player, AIPattern brain, Func<int, bool>? steers = null)
    {
        var slot = player.Take<SCMatchRoomJoined>().slot_index;
        player.Until(() => player.Flavor == "pvp");
        player.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        player.Take<SCMatchStart>();
        player.Succeed<SCMatchInitData>(new CSMatchInitData());
        player.Send(new CSMatchLoadingComplete { progress = 100 });
        player.Send(new CSMatchChangeUserController());
        World.Run(0.1);
        var judge = Matches.JudgeOf(World.Server, player.OpenId)!;
        judge.HandOver(judge.Core.GetPlayerByUID((uint)slot)!, brain);
        var view = judge.Core.AIViews.OfType<AIView>().Single(view => view.Player.UID == slot);
        for (var second = 0; Matches.JudgeOf(World.Server, player.OpenId) != null; second++)
        {
            view.IsActive = steers?.Invoke(second) ?? true;
            World.Run(1);
        }
        player.Send(new CSQuitMatch());
        player.Until(() => player.Flavor == "game");
        World.Run(0.1);
        player.Inbox.Clear();
    }

    protected T With<T>(ProtocolClient player, Func<Account, T> work) => World.Server.Run(call => work(call.Find(player.OpenId)!));

    private void OnLog(LogKind kind, string message)
    {
        if (kind >= LogKind.Error)
            Errors.Enqueue(message);
    }
}
