using Kiv.Tables;

namespace Kiv.Client.Launch;

/// <summary>Loads what every screen needs: the language, the tables, the sounds and the user interface.</summary>
public static class GameStart
{
    /// <param name="languages">The languages of the player's system, the preferred one first. Null if the launch chooses the language later.</param>
    public static void Prepare(Host host, IEnumerable<string>? languages)
    {
        if (languages == null)
            GameLanguage.Restore();
        else
            GameLanguage.Choose(languages);
        GameTables.LoadOnce(host.Resources);
        BannedWordManager.Instance.Initialize();
        SoundClipController.Instance.Initialize();
        SoundClipController.Instance.LoadSoundClipPackage("GLOBAL");
        KivUIs.Instance.Initialize();
        KivUIs.Instance.LoadPatchUIs();
    }
}
