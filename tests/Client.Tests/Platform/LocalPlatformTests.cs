using Kiv.Client.Platform;
using Xunit;

namespace Kiv.Client.Tests.Platform;

public sealed class LocalPlatformTests
{
    [Fact]
    public void Two_games_on_one_folder_lose_neither_secret()
    {
        using var game = new ClientHost();
        var secrets = new List<string>();
        foreach (var platform in new LocalPlatform[] { new(), new() })
        {
            platform.Login(_ => platform.GetUserInfo(info => secrets.Add(info.Result!.ZEToken)));
            game.Run(3);
        }

        var stored = File.ReadAllText(Path.Combine(game.UserFolder, "accounts.json"));
        Assert.Equal(2, secrets.Distinct().Count(stored.Contains));
    }
}
