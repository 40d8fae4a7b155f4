using System.Collections;
using System.Security.Cryptography;
using Kiv.Client.Lobby;
using Kiv.Client.Platform;
using Kiv.Engine.Drawing;
using Kiv.Tables.Menus;

namespace Kiv.Client.Launch;

/// <summary>Shows the notices of the login or of the lobby in windows, one after another and each only once.</summary>
[ScreenOf(StageEnum.kLogin), ScreenOf(StageEnum.kLobby)]
public sealed class StageImplPopupNotice : StageImpl, IEntryPopup, ILoginNotices
{
    /// <summary>The seconds to wait for the notices, so that a server that doesn't reply can't stop the login.</summary>
    private const float ServerPatience = 1;

    private readonly Dictionary<string, DateTime> _readNotices = [];
    private ProxyData? _window;
    private string _shownId = "";
    private Routine? _sequence;
    private Action? _next;

    public IEnumerable<UISlotType> EntrySlots => [UISlotType.kNotice_NoticePopup];

    /// <summary>
    /// Forgets which notices of the lobby were read when another player logs in. Those of the login belong to no player, so they stay
    /// marked as read.
    /// </summary>
    public override void InitializeOnce()
    {
        if (Stage is GameStageLobby)
            KivGameServerManager.Instance.PlayerChanged += _readNotices.Clear;
    }

    public IEnumerator ShowBeforeLogin()
    {
        yield return KivGameServerManager.Instance.WaitFor(static () => !NoticeManager.Instance.IsUpdating, ServerPatience);
        yield return ShowAll(ENoticeSceneType.kLoginSceneWindow);
    }

    public void ShowAtEntry(UISlotType slot, Action next)
    {
        _next = next;
        _sequence = StartRoutine(ShowAll(ENoticeSceneType.kLoggedInSceneWindow));
    }

    public override void ExitStage(StageEnum targetStage) => Close();

    /// <summary>
    /// Closes the notices and continues the lobby's queue of popups, which would otherwise wait for ever. A notice that the player hasn't
    /// closed opens again at the next visit.
    /// </summary>
    public override bool Close()
    {
        _sequence?.Stop();
        if (_window != null)
            _readNotices.Remove(_shownId);
        CloseCurrentNoticeView();
        GoOn();
        return true;
    }

    public void CloseCurrentNoticeView()
    {
        _window.Unload();
        _window = null;
    }

    /// <summary>The notice's picture; null if the file is missing or its hash is wrong.</summary>
    private static Texture? LoadPicture(NoticeToken notice) => notice.Pictures is [{ Hash: "" } own, ..] ? JOVResources.Load<Texture>(own.Path)
        : notice.Pictures.FirstOrDefault(picture => File.Exists(picture.Path)) is { } found
        && File.ReadAllBytes(found.Path) is var bytes && Convert.ToHexStringLower(MD5.HashData(bytes)) == found.Hash
        && Picture.DecodeForeign(bytes) is { } decoded ? new Texture(decoded) { IsAlone = true } : null;

    private void GoOn()
    {
        (var next, _next) = (_next, null);
        next.SafeInvoke();
    }

    private IEnumerator ShowAll(ENoticeSceneType scene)
    {
        foreach (var notice in NoticeManager.Instance.GetNoticeData(scene))
        {
            if (_readNotices.TryGetValue(notice.MessageId, out var read) && read == notice.UpdateTime)
                continue;
            _readNotices[_shownId = notice.MessageId] = notice.UpdateTime;
            var picture = LoadPicture(notice);
            _window = picture != null || (notice.Pictures.Length == 0 && Web.ParseAddress(notice.ContentUrl) != null) ? OpenPage(notice, picture)
                : OpenText(notice);
            yield return Wait.Until(() => _window == null);
        }
        GoOn();
    }

    private ProxyData_NoticeTextPopupUI OpenText(NoticeToken notice)
    {
        var view = KivUIs.Instance.Open<ProxyData_NoticeTextPopupUI>(UISlotType.kNotice_NoticeTextPopup);
        view.Title.Value = notice.MessageTitle;
        view.Body.Value = notice.MessageContent;
        view.OkayButton.Value = CloseCurrentNoticeView;
        return view;
    }

    private ProxyData_NoticePopupUI OpenPage(NoticeToken notice, Texture? picture)
    {
        var view = KivUIs.Instance.Open<ProxyData_NoticePopupUI>(UISlotType.kNotice_NoticePopup);
        view.Title.Value = notice.MessageTitle;
        view.Image.Value = picture;
        view.ImageActivation.Value = picture != null;
        if (view.WebViewActivation.Value = picture == null)
            view.WebView.Value = notice.ContentUrl;
        view.RightButton.Value = view.CloseButton.Value = CloseCurrentNoticeView;
        view.RightButtonVisibility.Value = view.CloseButtonVisibility.Value = true;
        if (view.LeftButtonVisibility.Value = notice.MessageUrl != "")
            view.LeftButton.Value = view.ImageButton.Value = () => OnClickURL(notice.MessageUrl);
        return view;
    }

    private void OnClickURL(string url)
    {
        if (Stage is GameStageLobby lobby)
            lobby.OnClickPopupNoticeHyperlink(url, CloseCurrentNoticeView, () =>
            {
                CloseCurrentNoticeView();
                Close();
            });
        else if (!LobbyCommandUtility.IsURIForAppInjection(url) && Web.OpenPage(url))
            CloseCurrentNoticeView();
    }
}
