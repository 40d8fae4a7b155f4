using Kiv.Common;
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Kiv.Tables;
using Xunit;
using static Kiv.Protocol.GameMode;

namespace Kiv.Client.Tests.Online;

/// <summary>
/// A stepped server with Ann and Bob, who are logged in and in the same club. The test class may contain
/// listeners. An error in the log fails the test.
/// </summary>
public abstract class OnlineTest : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kiv-online").FullName;

    protected OnlineTest()
    {
        GameTables.LoadOnce(FolderTextSource.OfProject());
        Debug.Written += OnLog;
        World = new SteppedServer(_folder, null, GetType());
        (Ann, Bob) = (AddClubMate("Ann"), AddClubMate("Bob"));
    }

    protected SteppedServer World { get; }
    protected ProtocolClient Ann { get; }
    protected ProtocolClient Bob { get; }
    protected List<string> Errors { get; } = [];

    public void Dispose()
    {
        GC.SuppressFinalize(this);
        World.Dispose();
        Debug.Written -= OnLog;
        Directory.Delete(_folder, recursive: true);
        Assert.Empty(Errors);
    }

    protected static void AssertAgreement(WiredMatch match, GameCore core) =>
        Assert.True(match.Disagreements(core) is [], string.Join('\n', match.Disagreements(core)));

    protected static void Walk(MatchClient client, float angle, bool isDown = true) =>
        client.Core!.Events.SendEvent(new UserMoveInputEventData(client.Core.MyPlayer!.UID, isDown, angle));

    protected ProtocolClient AddClubMate(string name) => World.AddPlayer(name, account => account.InClub());

    protected WiredMatch Start(GameMode mode, float seconds = 60, int seed = 1) =>
        new(World, mode, [Ann, Bob], seed, order => order with { Duration = seconds });

    /// <summary>
    /// Starts a match between Ann and Bob, and returns a moment after its start. Neither of them does anything by themselves.
    /// </summary>
    protected WiredMatch StartDuel(Func<MatchOrder, MatchOrder>? amend = null, GameMode mode = GM_STANDARD_1V1)
    {
        var match = new WiredMatch(World, mode, [Ann, Bob], amend: amend);
        match.Clients.ForEach(client => client.Brain = null);
        match.UntilPlaying();
        match.Run(1);
        return match;
    }

    protected void SpoilTheLine()
    {
        var random = new Random(1);
        World.Network.Latency = TimeSpan.FromMilliseconds(60);
        World.Network.Jitter = () => TimeSpan.FromMilliseconds(random.Next(30));
        World.Network.DropsDatagram = () => random.Next(10) == 0;
    }

    private void OnLog(LogKind kind, string message)
    {
        lock (Errors)
        {
            if (kind >= LogKind.Error)
                Errors.Add(message);
        }
    }
}
