using Kiv.Tables;

namespace Kiv.Client.Launch;

/// <summary>Makes ready what every screen needs: language, tables, sounds and the interface.</summary>
public static class GameStart
{
    /// <param name="languages">What the player's system speaks, the favourite first.</param>
    public static void Prepare(Host host, IEnumerable<string> languages)
    {
        GameLanguage.Choose(languages);
        GameTables.LoadOnce(host.Resources);
        BannedWordManager.Instance.Initialize();
        SoundClipController.Instance.Initialize();
        SoundClipController.Instance.LoadSoundClipPackage("GLOBAL");
        KivUIs.Instance.Initialize();
        KivUIs.Instance.LoadPatchUIs();
    }
}
