using System.Reflection;
using Kiv.Tables.Menus;

namespace Kiv.Client.Lobby;

/// <summary>The screens that the lobby hosts, by <see cref="ELobbyScreen"/>.</summary>
public sealed class LobbyScreens(GameStageLobby lobby)
{
    private readonly Dictionary<ELobbyScreen, StageImpl> _screens = [];

    /// <summary>Those that stay open whatever else closes, such as the rolling notice.</summary>
    public HashSet<StageImpl> StaticExclusionFromStageImplForceClose { get; } = [];

    public bool Has(ELobbyScreen screen) => _screens.ContainsKey(screen);

    public StageImpl? Find(ELobbyScreen screen) => _screens.GetValueOrDefault(screen);

    public IEnumerable<T> All<T>() => lobby.StageImpls.OfType<T>();

    public void Add(ELobbyScreen role, StageImpl screen)
    {
        _screens[role] = screen;
        lobby.MarkAsUpdateLobbyUI();
    }

    /// <summary>Does nothing for a screen that doesn't exist.</summary>
    public void Open(ELobbyScreen screen, LobbyCommandArgs? args = null, ELobbyCommandType command = ELobbyCommandType.kUndefined) =>
        Find(screen)?.Open(new LobbyRequest(command, args ?? LobbyCommandArgs.Empty));

    /// <summary>Closes all others first.</summary>
    public void OpenAlone(ELobbyScreen screen, LobbyCommandArgs? args = null, ELobbyCommandType command = ELobbyCommandType.kUndefined)
    {
        if (!Has(screen))
            return;
        ForceCloseAllStageImpls();
        Open(screen, args, command);
    }

    /// <summary>The history keeps them, so the way back opens them again.</summary>
    public void ForceCloseAllStageImpls(params StageImpl?[] exclusionList)
    {
        foreach (var screen in lobby.StageImpls.Except(exclusionList).Except(StaticExclusionFromStageImplForceClose))
            screen!.Close();
    }

    /// <summary>Back to the bare lobby, for the history too.</summary>
    public void ResetAllStageImpls()
    {
        UISceneManager.Rewind(StageEnum.kLobby);
        ForceCloseAllStageImpls();
        lobby.MarkAsUpdateLobbyUI();
    }

    internal void OnHosted(StageImpl screen)
    {
        if (screen.GetType().GetCustomAttribute<LobbyScreenAttribute>() is { } mark)
            Add(mark.Screen, screen);
    }
}
