/*
 * Checks how local accounts, the guest's id and the offerwall's first steps are kept and reported.
 * Each test opens its own ClientHost before it touches a platform, and reads or plants files in
 * the UserFolder of that host, so that accounts are judged by the text of accounts.json or by what
 * a fresh LocalPlatform makes of it. LocalPlatform answers through callbacks, so a test that needs
 * an answer runs a few frames before it asserts.
 */
using Kiv.Client.Platform;
using Kiv.Common;
using Xunit;

namespace Kiv.Client.Tests.Platform;

public sealed class LocalPlatformTests
{
    [Fact]
    public void Two_games_on_one_folder_lose_neither_secret()
    {
        using var game = new ClientHost();
        var secrets = new List<string>();
        // The array is built whole before the loop starts, so the second platform already exists
        // when the first one logs in and can't have seen that account at its construction.
        foreach (var platform in new LocalPlatform[] { new(), new() })
        {
            platform.Login(_ => platform.GetUserInfo(info => secrets.Add(info.Result!.ZEToken)));
            game.Run(3);
        }

        var stored = File.ReadAllText(Path.Combine(game.UserFolder, "accounts.json"));
        // Equal secrets count once and a secret that is missing from the file doesn't count, so 2
        // needs two different secrets that are both stored.
        Assert.Equal(2, secrets.Distinct().Count(stored.Contains));
    }

    [Fact]
    public void A_sign_up_in_one_window_keeps_its_name_when_another_window_saves()
    {
        using var game = new ClientHost();
        var first = new LocalPlatform();
        first.Login(static _ => { });
        // The second platform is made before the name is set, so nothing that it read at its
        // construction can hold the name.
        var second = new LocalPlatform();
        first.SetAccountName("Finn");
        second.Logout(static _ => { });
        Assert.Contains("Finn", File.ReadAllText(Path.Combine(game.UserFolder, "accounts.json")));
    }

    [Fact]
    public void Accounts_survive_a_file_that_another_version_of_the_game_has_written()
    {
        using var game = new ClientHost();
        // Current points at Serial 7, so the secret of that entry is the one to come back, and no
        // Login is needed for it.
        File.WriteAllText(Path.Combine(game.UserFolder, "accounts.json"),
            """{ "Accounts": [{ "Serial": 7, "Secret": "mine", "Name": "Mia", "Colour": 3 }], "Current": 7, "Theme": "dark" }""");
        string? secret = null;
        new LocalPlatform().GetUserInfo(info => secret = info.Result?.ZEToken);
        game.Run(3);
        Assert.Equal("mine", secret);
    }

    [Fact]
    public void First_steps_count_once_and_in_their_order()
    {
        using var game = new ClientHost();
        var told = new List<string>();
        void Listen(LogKind kind, string message) => told.Add(message);
        Debug.Written += Listen;
        // Five calls give two events. I01 is told ahead of I04 although I04 was tracked first, the
        // repeats add nothing, and I05, which was tracked before the second I04, isn't told.
        foreach (var step in (string[])["I04. ST1stTuto_LV", "I01. AppLaunch", "I05. FN1stTuto_LV", "I04. ST1stTuto_LV", "I01. AppLaunch"])
            OfferwallWrapper.TrackFirstStep(step);
        // Written is a static event, so a listener that stayed on it would also get the messages
        // of later tests.
        Debug.Written -= Listen;
        Assert.Equal(["Offer event I01. AppLaunch", "Offer event I04. ST1stTuto_LV"], told);
    }

    [Fact]
    public void A_guest_keeps_the_secret_until_there_is_a_new_id()
    {
        using var game = new ClientHost();
        var (id, secret, full) = (UserCustomLoginId.Value, UserCustomLoginId.Secret, UserCustomLoginId.Full);
        // With the preference gone and guest.txt empty, the same secret must still come back.
        game.Host.Preferences.Remove("CUSTOM_USER_LOGIN_SECRET");
        File.WriteAllText(Path.Combine(game.UserFolder, "guest.txt"), "");
        Assert.Equal(secret, UserCustomLoginId.Secret);

        // An id that is too long gets replaced, but belongs to the same account.
        game.Host.Preferences.Set(UserCustomLoginId.CACHE_KEY, new string('a', 40));
        Assert.Equal((32, secret), (UserCustomLoginId.Value.Length, UserCustomLoginId.Secret));

        UserCustomLoginId.Regenerate();
        Assert.NotEqual(secret, UserCustomLoginId.Secret);
        Assert.Equal(game.Host.Preferences.GetString("CUSTOM_USER_LOGIN_SECRET"), UserCustomLoginId.Secret);
        // The id alone is refused. Only the full form, which was read before the change, brings
        // back the old id together with its secret.
        Assert.False(UserCustomLoginId.TryTake(id));
        Assert.True(UserCustomLoginId.TryTake(full));
        Assert.Equal((id, secret), (UserCustomLoginId.Value, UserCustomLoginId.Secret));
    }
}
