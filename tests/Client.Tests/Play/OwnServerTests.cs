/*
 * Checks that a second OwnServer can't start on a folder that a first one holds, and that its
 * refusal is a text known to I18N, for which the tables are loaded first.
 */
using Kiv.Client.Platform;
using Kiv.Common;
using Kiv.Simulation.Players;
using Kiv.Tables;
using Kiv.Tables.Texts;
using Xunit;

namespace Kiv.Client.Tests.Play;

public sealed class OwnServerTests : IDisposable
{
    /// <summary>
    /// The interval is a static setting, so its value is taken before the test body runs and put
    /// back in Dispose, where a changed value can't reach other tests.
    /// </summary>
    private readonly float _moveInterval = GameConfig.SendMoveIntervalInSec;
    private readonly DirectoryInfo _folder = Directory.CreateTempSubdirectory("kiv-own");

    [Fact]
    public async Task A_second_game_says_in_the_players_language_that_the_first_is_still_open()
    {
        GameTables.LoadOnce(FolderTextSource.OfProject());
        using OwnServer first = new(_folder.FullName), second = new(_folder.FullName);
        await first.Start(new HostSetting());
        Assert.True(I18N.Contains((await Assert.ThrowsAsync<InvalidOperationException>(() => second.Start(new HostSetting()))).Message));
    }

    public void Dispose()
    {
        GameConfig.SendMoveIntervalInSec = _moveInterval;
        // Dispose runs after the test method, when both servers have been disposed and the folder
        // is no longer in use.
        _folder.Delete(recursive: true);
    }
}
