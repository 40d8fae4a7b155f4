namespace Kiv.Server;

// Notices when a client's connection breaks off, long before its session ends.
public sealed partial class KivServer
{
    private static readonly TimeSpan LineInterval = TimeSpan.FromSeconds(1);

    private void WatchLines(Call call)
    {
        Schedule(LineInterval, WatchLines);
        foreach (var client in _online.Values.Where(static client => client.IsLost != client.WasLost).ToList())
        {
            client.WasLost = client.IsLost;
            if (call.Find(client.OpenId) is { } account)
                call.Raise(new LineChanged(account, client.IsLost));
        }
    }
}
