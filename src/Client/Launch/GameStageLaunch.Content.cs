using System.Collections;
using Kiv.Client.Platform;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Client.Util.Sound;
using Kiv.Common;
using Kiv.Tables;
using Kiv.Tables.Texts;

namespace Kiv.Client.Launch;

public sealed partial class GameStageLaunch
{
    private bool _hasPatchedUI;

    /// <summary>Compares by the numbers between the points; a missing one counts as 0.</summary>
    public static bool IsOnMinVersion(string clientVersion, string minVersion)
    {
        var (client, least) = (Parse(clientVersion), Parse(minVersion));
        return Enumerable.Range(0, Math.Max(client.Length, least.Length))
            .Select(part => client.ElementAtOrDefault(part).CompareTo(least.ElementAtOrDefault(part)))
            .FirstOrDefault(static order => order != 0) >= 0;

        static int[] Parse(string version) => Array.ConvertAll(version.Split('.', StringSplitOptions.RemoveEmptyEntries), int.Parse);
    }

    private IEnumerator PatchResources()
    {
        Say(I18N.Get("LAUNCHER_CHECKING_LOADING"));
        yield return DownLoadNewBinaryRoutine();
    }

    /// <summary>A client below the server's minimum version gets no further.</summary>
    private IEnumerator DownLoadNewBinaryRoutine()
    {
        if (VersionServer.Host is not { IsUseDownloadURL: true } host)
            yield break;
        var (minVersion, url) = host.CountryList?.GetValueOrDefault(HostSetting.GlobalValue.GetCountryName().ToLowerInvariant()) is { } rule
            ? (rule.GetValueOrDefault("MinVersion"), rule.GetValueOrDefault("DownloadURL"))
            : (host.GlobalMinVersion, host.GlobalDownloadURL);
        if (IsOnMinVersion(VersionControlInfo.ApplicationVersion, minVersion ?? ""))
            yield break;
        Say("");
        var message = I18N.Get("LAUNCHER:MSG_NEED_CLIENT_UPDATE_NOT_MARKET");
        yield return new WaitForCallback(next => _modalWindow.Show(message, null, (I18N.Get("COMMON:WORD_OK"), next)));
        Web.OpenPage(url);
        _modalWindow.Show(message, Host.Quit, (I18N.Get("LAUNCHER_QUIT"), Host.Quit));
        while (true)
            yield return null;
    }

    /// <summary>The tables are loaded once for the process, since a server in it reads them too.</summary>
    private void InitializeTables()
    {
        GameTables.LoadOnce(Host.Resources);
        BannedWordManager.Instance.Initialize();
    }

    private IEnumerator InitializePatchedUI()
    {
        // Doing it again would unload the launcher with the rest.
        if (!_hasPatchedUI)
            KivUIs.Instance.LoadPatchUIs();
        _hasPatchedUI = true;
        yield return null;
    }

    private static IEnumerator InitializeSoundClips()
    {
        SoundClipController.Instance.Initialize();
        SoundClipController.Instance.LoadSoundClipPackage("GLOBAL");
        yield return null;
    }
}
