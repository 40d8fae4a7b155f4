using Kiv.Client.Net;
using Kiv.Client.Platform;
using Kiv.Client.Shops;
using Kiv.Client.Stages;
using Kiv.Client.Ui.Framework.Root;
using Kiv.Tables.Menus;

namespace Kiv.Client.Notices;

/// <summary>The page of the host's notices. No button of the lobby leads here.</summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplBoardNotice() : LobbyPopup<ProxyData_NoticeBoardUI>(UISlotType.kLobby_BoardNotice)
{
    /// <summary>A message of the page that names a lobby command closes the board and runs it.</summary>
    public void OnMessageReceived(string? message)
    {
        if (!LobbyCommandUtility.TryGetCommandType(message?.Trim(), out var command))
            return;
        Close();
        Lobby.OnNoticeBoardSentCommand(command);
    }

    protected override void OnOpened(ProxyData_NoticeBoardUI view)
    {
        view.CloseButton.Value = () => Close();
        if (Web.ParseAddress(KivVersionServerManager.Instance.Host?.NoticeBoardUrl) is { } page)
            view.WebView.Value = page.AbsoluteUri;
    }
}
