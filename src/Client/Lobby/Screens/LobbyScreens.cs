using System.Reflection;
using Kiv.Client.Widgets;
using Kiv.Tables.Menus;

namespace Kiv.Client.Lobby;

/// <summary>The screens of the lobby, found by their <see cref="ELobbyScreen"/>.</summary>
public sealed class LobbyScreens(GameStageLobby lobby)
{
    private readonly Dictionary<ELobbyScreen, StageImpl> _screens = [];

    /// <summary>The screens that stay open when all others close, such as the scrolling notice.</summary>
    public HashSet<StageImpl> StaticExclusionFromStageImplForceClose { get; } = [];

    /// <summary>Sent before all screens close for good. None of them may open again by itself then.</summary>
    public event Action? Resetting;

    public bool Has(ELobbyScreen screen) => _screens.ContainsKey(screen);

    public StageImpl? Find(ELobbyScreen screen) => _screens.GetValueOrDefault(screen);

    /// <summary>Returns how many things the player can do on the screen.</summary>
    public int CountNews(ELobbyScreen screen) => (Find(screen) as IHasNews)?.CountNews() ?? 0;

    public IEnumerable<T> All<T>() => lobby.StageImpls.OfType<T>();

    public void Add(ELobbyScreen role, StageImpl screen)
    {
        _screens[role] = screen;
        lobby.MarkAsUpdateLobbyUI();
    }

    /// <summary>Opens the screen. Does nothing if it doesn't exist.</summary>
    public void Open(ELobbyScreen screen, LobbyCommandArgs? args = null, ELobbyCommandType command = ELobbyCommandType.kUndefined) =>
        Find(screen)?.Open(new LobbyRequest(command, args ?? LobbyCommandArgs.Empty));

    /// <summary>Closes all other screens and opens this one.</summary>
    public void OpenAlone(ELobbyScreen screen, LobbyCommandArgs? args = null, ELobbyCommandType command = ELobbyCommandType.kUndefined)
    {
        if (!Has(screen))
            return;
        ForceCloseAllStageImpls();
        Open(screen, args, command);
    }

    /// <summary>Closes all screens except these. They stay in the history, so the back button opens them again.</summary>
    public void ForceCloseAllStageImpls(params StageImpl?[] exclusionList)
    {
        foreach (var screen in lobby.StageImpls.Except(exclusionList).Except(StaticExclusionFromStageImplForceClose))
            screen!.Close();
    }

    /// <summary>Closes all screens, with their questions and small windows, and removes them from the history.</summary>
    public void ResetAllStageImpls()
    {
        UISceneManager.Rewind(StageEnum.kLobby);
        Resetting?.Invoke();
        ForceCloseAllStageImpls();
        SharedOkCancelMessagebox.Instance.Flush();
        SharedPopupProvider.ReleaseProxies();
        lobby.MarkAsUpdateLobbyUI();
    }

    internal void OnHosted(StageImpl screen)
    {
        if (screen.GetType().GetCustomAttribute<LobbyScreenAttribute>() is { } mark)
            Add(mark.Screen, screen);
    }
}
