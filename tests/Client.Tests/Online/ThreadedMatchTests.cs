/*
 * Runs three matches at once on a server with its own thread, over real sockets and in real time.
 * SignUp connects six clients, the posted callback starts a match for each pair, and the test's
 * thread then updates the clients until all have a result. Both clients of a pair must end with
 * the same shared result.
 */
using Kiv.Journeys.Online;
using Kiv.Protocol;
using Kiv.Server;
using Kiv.Wire;
using Xunit;

namespace Kiv.Client.Tests.Online;

/// <summary>
/// The stepped server of the base class plays no part here, but its constructor loads the tables
/// and its log check still applies.
/// </summary>
public sealed class ThreadedMatchTests : OnlineTest
{
    [Fact]
    public async Task Matches_run_side_by_side_on_real_sockets_threads_and_time()
    {
        var folder = Directory.CreateTempSubdirectory("kiv-threads");
        using (var server = new ServerThread(new ServerOptions(folder.FullName) { WaitsForDisk = false }))
        {
            var clients = Enumerable.Range(0, 6).Select(number => SignUp(server, $"player{number}")).ToList();
            // Matches are started inside the server's own call, not from the test's thread.
            await server.Post(call =>
            {
                foreach (var pair in clients.Chunk(2))
                {
                    var order = WiredMatch.Order(GameMode.GM_21_STANDARD_2V2, [.. pair.Select(client => client.Connection.OpenId)]);
                    Array.ForEach(pair, client => client.Room = order.Room);
                    Matches.Start(call, order with { Duration = 4 });
                }
            });
            // Nothing else drives the clients, so this loop has to update both connections and
            // matches. The limit turns a hanging match into a failure.
            for (var start = DateTime.UtcNow; !clients.TrueForAll(client => client.Result != null); Thread.Sleep(10))
            {
                Assert.True(DateTime.UtcNow - start < TimeSpan.FromSeconds(90), "The matches did not end.");
                clients.ForEach(client => client.Connection.Update());
                clients.ForEach(client => client.Update());
            }
            Assert.All(clients.Chunk(2), pair => Assert.Equal(Shared(pair[0]), Shared(pair[1])));
            Assert.All(clients, client => Assert.True(client.Core is { IsInitialControlAllocationComplete: true, IsGameStartedInRemote: true }));
            clients.ForEach(client => client.Connection.Dispose());
        }
        // Comes after the server is disposed, which may still use the folder until then.
        folder.Delete(recursive: true);
    }

    /// <summary>The result without what only its own player is told.</summary>
    private static byte[] Shared(MatchClient client) => MessageFormat.Write(GameStageCopyUtility.CopyForOthers(client.Result!));

    private static MatchClient SignUp(ServerThread server, string name)
    {
        // Sleeping while it waits leaves time to the server's thread. The sign-up must wait until
        // the session is connected.
        var connection = new ProtocolClient(new SocketNetwork(), TimeProvider.System, server.Address, () => Thread.Sleep(1));
        connection.Until(() => connection.Session.IsConnected);
        connection.Signup(name, name);
        return new(connection, TimeProvider.System);
    }
}
