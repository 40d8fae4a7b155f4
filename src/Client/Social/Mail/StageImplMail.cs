/*
 * Runs the mailbox popup and keeps the top bar's mail marks current. The server events stay
 * subscribed from EnterStage to ExitStage, so pushes also arrive while the popup is closed, which
 * a null _view stands for. Open fills the view and picks a tab, and SelectTab stores it in
 * _curType and calls RefreshMail. RefreshMail shows the cached list, or requests it and runs again
 * after a good reply. ShowRows keeps the shown rows in _rows, on which ShowMarks and the button
 * for receiving everything work.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Menus;

namespace Kiv.Client.Social;

/// <summary>
/// The mailbox with three tabs: notices and rewards, gifts from friends, and wishes of friends. This class also updates the mark for new
/// mail in the top bar.
/// </summary>
[LobbyScreen(ELobbyScreen.kMail), ScreenOf(StageEnum.kMMLobby)]
public sealed partial class StageImplMail() : StagePopup(UISlotType.kMail_Main)
{
    /// <summary>
    /// CONST_MAX_MAILCOUNT fills the count label in ShowRows but doesn't cut the list there, so 120
    /// rows would read 120/100.
    /// </summary>
    private const int CONST_MAX_MAILCOUNT = 100, CONST_READ_NETWORKMAILCOUNT = 3, CONST_UNREAD_MAIL_EXPIREDATE = 30;

    /// <summary>The mails in the current tab that the player has read, but that haven't been reported to the server yet.</summary>
    private readonly HashSet<long> _readMail = [];

    /// <summary>Mails with items that the player has opened and not received. They stay marked as new.</summary>
    private readonly HashSet<long> _opened = [];

    private readonly PopupImplDetailMail _detail = new();
    private ProxyData_MailUI? _view;
    private List<MailScrollItemData> _rows = [];
    private EMailType _curType;

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private static MailData.Manager Model => DataManager.Mail;
    private MailboxType Box => MailData.Manager.ConvertToMailBoxType(_curType);

    public override void EnterStage()
    {
        Server.OnMailNotify += OnMailNotification;
        Model.ServerData.ExpiredMailReward.OnChanged += OnExpired;
    }

    public override void ExitStage(StageEnum targetStage)
    {
        Server.OnMailNotify -= OnMailNotification;
        Model.ServerData.ExpiredMailReward.OnChanged -= OnExpired;
        base.ExitStage(targetStage);
        _readMail.Clear();
    }

    public override void UpdateImpl()
    {
        if (KivUIs.Instance.FindProxyBySlotType<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo) is not { } bar)
            return;
        bar.NewMarkMailBoxActive.Value = Model.IsNewCategory(EMailType.kSystem) || Model.IsNewCategory(EMailType.kGift)
            || Model.IsNewCategory(EMailType.kRequested);
        bar.MailBlockedActive.Value = !DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_MAIL);
    }

    public override void Open(StageContext? context)
    {
        // Checked before Close(), so a blocked call leaves a mailbox that is already showing as it
        // is.
        if (!DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_MAIL))
        {
            Tell.Line("COMMON:MSG_INSPECT_CONTENTS", 1.5f);
            return;
        }
        Close();
        base.Open(context);
        _view = ShowView<ProxyData_MailUI>();
        (_view.CloseMailUIButton.Value, _view.PlayerMailActive.Value) = (() => Close(), true);
        // Reads _rows at the click, so it covers the tab shown then. The rows are sorted by
        // falling MailID, so mails 9, 7 and 4 are passed on as 4, 7, 9. Enumerable.Reverse leaves
        // _rows in its order, while List.Reverse would turn the list itself round.
        _view.ReceiveAllButton.Value = () => ReceiveMailItems(Enumerable.Reverse(_rows).Where(row => row.RewardCount > 0));
        _view.DeleteReadButton.Value = () => SharedOkCancelMessagebox.Instance.Add("", I18N.Get("MAILBOX:MSG_DELETE_READ_CONFIRM"), DeleteRead,
            optionalParam: new() { PrefersCancel = true });
        _view.MailInfoText.Value = I18N.Format("MAILBOX:MSG_MAIL_SAVE_DAY", CONST_UNREAD_MAIL_EXPIREDATE);
        // The index is cast straight to EMailType, so the order of the tabs has to match the
        // values of the enum.
        _view.TabGroup.Bind(0, index => SelectTab((EMailType)index));
        // A lobby command decides the tab. Otherwise the first category with new mail wins: if
        // only gifts and requests have some, gifts open. If none has, FirstOrDefault returns the
        // enum's value 0, which is the first tab.
        SelectTab((context as LobbyRequest)?.Command switch
        {
            ELobbyCommandType.kOpenMailboxSystem => EMailType.kSystem,
            ELobbyCommandType.kOpenMailboxGift => EMailType.kGift,
            ELobbyCommandType.kOpenMailboxRequest => EMailType.kRequested,
            _ => new[] { EMailType.kSystem, EMailType.kGift, EMailType.kRequested }.FirstOrDefault(Model.IsNewCategory),
        });
    }

    public void SelectTab(EMailType tab)
    {
        if (_view == null)
            return;
        // Must run before _curType changes, because _readMail belongs to the tab that is being
        // left.
        ReadMailList();
        Model.CustomData.ReadMailType.Value = _curType = tab;
        _view.TabGroup.Select((int)tab);
        TryFinishUserBehaviourLogging();
        UserBehaviourLogResolver = UserBehaviourLogManager.Instance?.StartLogging(GetType().Name, $"{(int)tab}");
        UpdateQuestCondition((int)tab);
        // Removes the old tab's rows at once, because the new list may have to come from the
        // server first. An empty list also makes ShowRows give up the old scroll position.
        ShowRows([]);
        RefreshMail();
    }

    /// <summary>Hides the tabs for mail from players, because the Monster Mode shows only the game's own mail.</summary>
    public void SetMonsterModeUI() => _view?.PlayerMailActive.Value = false;

    /// <summary>Only the visits to its tabs count.</summary>
    protected override void StartUserBehaviourLoggingAtOpen() { }

    protected override void OnClosing()
    {
        // Runs while the view and the rows still exist. Once _view is null, RefreshMail returns
        // early, even for a reply that is still on its way.
        ReadMailList();
        _detail.Unload();
        (_view, _rows) = (null, []);
        SharedTooltip.CloseTooltip();
    }

    private void OnMailNotification(SCMailNotification push)
    {
        SoundClipController.Instance.PlayFXClip("messenger_notify");
        RefreshMail();
    }

    private void OnExpired(SCExpiredMailReward push) => RefreshMail();

    /// <summary>Shows the current tab. If the list is outdated, it is loaded again first.</summary>
    private void RefreshMail()
    {
        if (_view == null)
            return;
        // A null entry means that the list is outdated. The reply handler below relies on the
        // entry being filled after EC_OK, because another null would lead to another request.
        if (Model.CustomData.CachedMailLists.Value[_curType] is { } mails)
        {
            ShowRows([.. mails.Values.OrderByDescending(mail => mail.MailID).Select(RowOf)]);
            // Has to follow ShowRows, which hides this display. The player therefore sees it for a
            // loaded list without mails, but not during loading.
            _view.EmptyMailDisplayActive.Value = mails.Count == 0;
            return;
        }
        ReadMailList();
        // The player may change tabs before the reply comes. RefreshMail reads _curType again, so
        // it shows the tab that is open then.
        Server.SendCSSCMailList(new CSMailList { mailbox_type = Box }, reply =>
        {
            if (reply.result == ErrorCode.EC_OK)
                RefreshMail();
            else if (reply.result == ErrorCode.EC_MAILBOX_PARTIALLY_RECEIVED)
                TellOfFailure();
            else
                Tell.Box(reply.result);
        });
    }

    private void ShowRows(List<MailScrollItemData> rows)
    {
        _rows = rows;
        _view!.MailItemScrollItemDatas.SetValueExtension([.. rows], new(KeepPosition: rows.Count > 0));
        _view.EmptyMailDisplayActive.Value = false;
        _view.MailCountInfoString.Value = $"{rows.Count}/{CONST_MAX_MAILCOUNT}";
        _view.EmptyMailText.Value = I18N.Get(_curType switch
        {
            EMailType.kGift => "MAILBOX:MSG_NO_GIFTS",
            EMailType.kRequested => "MAILBOX:MSG_NO_REQUESTS",
            _ => "MAILBOX:MSG_NO_SYSTEM",
        });
        ShowMarks();
    }

    private void ShowMarks()
    {
        _view!.ReceiveAllButton.Enable = _rows.Exists(row => row.RewardCount > 0);
        // Only mails that are read and have no items count. A read mail with 2 items enables the
        // button above, but not this one.
        _view.DeleteReadButton.Enable = _rows.Exists(row => row is { RewardCount: 0, IsNew: false });
        _view.IsNewSystemActive.Value = Model.IsNewCategory(EMailType.kSystem);
        _view.IsNewUserActive.Value = Model.IsNewCategory(EMailType.kGift);
        _view.IsNewRequestedActive.Value = Model.IsNewCategory(EMailType.kRequested);
    }

    /// <summary>
    /// A ReadDate of 0 means unread. ContentsItemId narrows the mail's ID to int, so code that
    /// needs the full ID should take it from CachedMailInfo.
    /// </summary>
    private MailScrollItemData RowOf(MailInfo mail) => new()
    {
        CachedMailInfo = mail, ContentsItemId = (int)mail.MailID, MailType = _curType, OnClickEvent = OnClickMailItem, IsNew = mail.ReadDate == 0,
        TitleText = mail.RegularBody is { } regular ? MailHelper.GetRegularTitle(regular.type, regular.argument) : mail.Title,
        FromText = mail.FromNickname, SendDate = (uint)mail.SentDate, RewardCount = mail.ItemList.Count, RequestedShopID = mail.RequestedShopID,
        RequestedSubtype = mail.RequestedSubType, ProfileImageIndex = mail.ProfileImageIndex, ProfileUrl = mail.ProfileUrl, UploadedUrl = mail.UploadedUrl,
        ProfileBorder = mail.ProfileBorder,
    };

    private void TellOfFailure() => SharedOkMessageBox.Instance.Add(I18N.Get("MAILBOX:WORD_RECEIVE_FAIL"), () => Close());
}

public sealed class ProxyData_MailUI : ProxyData
{
    /// <summary>
    /// Open sets PlayerMailActive to true, so SetMonsterModeUI has to be called after each Open to
    /// hide the tabs.
    /// </summary>
    public readonly BoolField EmptyMailDisplayActive = new(), IsNewSystemActive = new(), IsNewUserActive = new(), IsNewRequestedActive = new(),
        PlayerMailActive = new();
    public readonly ButtonField CloseMailUIButton = new(), ReceiveAllButton = new(), DeleteReadButton = new();
    public readonly StringField MailCountInfoString = new(), MailInfoText = new(), EmptyMailText = new();
    public readonly ToggleGroupField TabGroup = new();
    public readonly ItemDataListField MailItemScrollItemDatas = new();
}
