using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Tables.Menus;

namespace Kiv.Client.Launch;

/// <summary>
/// The notice board with all current notices. If the host entry names a web page with notices, the board shows that page too.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplBoardNotice() : LobbyPopup<ProxyData_NoticeBoardUI>(UISlotType.kLobby_BoardNotice)
{
    /// <summary>Handles a message from the web page. If it names a lobby command, the board closes and the command runs.</summary>
    public void OnMessageReceived(string? message)
    {
        if (!LobbyCommandUtility.TryReadLink(message?.Trim() ?? "", out _, out _))
            return;
        Close();
        Lobby.FollowLink(message!.Trim());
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
        view.TextNoNotice.Value = I18N.Get(page != null ? "NOTICE:MSG_NEWS_ON_PAGE" : "NOTICE:MSG_NO_NEWS");
        view.PageButton.Value = () => Web.OpenPage(page!.AbsoluteUri);
    }
}

public sealed class BoardNoticeItemData(NoticeToken notice, StageImplBoardNotice board) : JOVScrollItemData
{
    public NoticeToken Notice => notice;

    /// <summary>Follows the notice's link; null if the link names neither a command nor a web page.</summary>
    public Action? GoTo => LobbyCommandUtility.TryGetCommandTypeFromURI(notice.MessageUrl, out var command, out var number)
        ? () => board.OnMessageReceived($"{command}:{number}")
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
