using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Tables.Menus;

namespace Kiv.Client.Launch;

/// <summary>The notices that run, and the host's page of them if it has one.</summary>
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
        view.Notices.Value =
        [
            .. new[] { ENoticeSceneType.kLoggedInSceneWindow, ENoticeSceneType.kRollingBoard }.SelectMany(NoticeManager.Instance.GetNoticeData)
                .Select(notice => new BoardNoticeItemData(notice, this)),
        ];
        var page = Web.ParseAddress(KivVersionServerManager.Instance.Host?.NoticeBoardUrl);
        view.HasPage.Value = page != null;
        view.PageButton.Value = () => Web.OpenPage(page!.AbsoluteUri);
    }
}

public sealed class BoardNoticeItemData(NoticeToken notice, StageImplBoardNotice board) : JOVScrollItemData
{
    public NoticeToken Notice => notice;

    /// <summary>Null unless its link names a command or a page of the web.</summary>
    public Action? GoTo => LobbyCommandUtility.TryGetCommandTypeFromURI(notice.MessageUrl, out var command) ? () => board.OnMessageReceived($"{command}")
        : !LobbyCommandUtility.IsURIForAppInjection(notice.MessageUrl) && Web.ParseAddress(notice.MessageUrl) != null
            ? () => Web.OpenPage(notice.MessageUrl) : null;
}

public sealed class BoardNoticeItem : JOVScrollItem<BoardNoticeItemData>
{
    public JOVText Title = null!, Content = null!;
    public JOVButton Button = null!;

    public override void Init() => Button.Clicked += () => Data.GoTo?.Invoke();

    protected override void Show(BoardNoticeItemData data)
    {
        (Title.Text, Content.Text) = (data.Notice.MessageTitle, data.Notice.MessageContent);
        Title.Object.ActiveSelf = Title.Text != "";
        Button.Object.ActiveSelf = data.GoTo != null;
    }
}
