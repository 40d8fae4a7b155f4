/*
 * Shows the session's invitations as rows with accept and refuse buttons, and keeps the top bar's
 * mark up to date even while the list is closed. The model in DataManager.Invitations owns the
 * data: its change event leads to RefreshView, which rebuilds the rows, while UpdateImpl merely
 * redraws the visible ones on a timer. _view is set in Open and cleared in OnClosing, and the
 * other methods take null to mean that the list is closed. A click on a row reaches Answer,
 * directly for an acceptance and through the refusal popup otherwise.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Profile;
using Kiv.Client.Widgets;
using EAnswerStatus = Kiv.Client.Models.InvitationInfo.EAnswerStatus;

namespace Kiv.Client.Social;

/// <summary>Lists the invitations of this session, with the newest first. The top bar is marked while there are new ones.</summary>
[LobbyScreen(ELobbyScreen.kInvitationCenter), ScreenOf(StageEnum.kMMLobby)]
public sealed class StageImplInvitationCenter() : StagePopup(UISlotType.kInvitationCenter_Main)
{
    /// <summary>
    /// In seconds, so the rows are redrawn about four times a second. The age text and the end of
    /// the answering time depend on the clock alone, and no event announces them.
    /// </summary>
    private const double RedrawInterval = 0.25;

    private readonly RefuseMessagePopup _refusal = new();
    private double _nextRedraw;
    private ProxyData_InvitationCenter? _view;

    /// <summary>
    /// Returns to the main lobby. Runs when the player has accepted an invitation, because parties and rooms begin there.
    /// </summary>
    public Action? MoveToLobby { get; set; }

    /// <summary>
    /// StageImplNewInvitation reads this to hold back its popup while the player is writing a
    /// refusal here.
    /// </summary>
    public bool IsRefusing => _refusal.IsShowing;

    private static InvitationData.Manager Model => DataManager.Invitations;

    /// <summary>
    /// The subscription lasts as long as the stage, not just while the list is open. RefreshView
    /// ignores changes that arrive while it is closed.
    /// </summary>
    public override void EnterStage() => Model.CustomData.CachedInvitationList.OnChanged += OnReceivedInvitation;

    public override void ExitStage(StageEnum targetStage)
    {
        Model.CustomData.CachedInvitationList.OnChanged -= OnReceivedInvitation;
        base.ExitStage(targetStage);
    }

    /// <summary>Updates the mark and the rows all the time, because invitations can also expire or be answered in the popup.</summary>
    public override void UpdateImpl()
    {
        // Comes before the early return, because the mark must follow the model when the list is
        // closed too. The top bar may be absent, hence the null check.
        KivUIs.Instance.FindProxyBySlotType<ProxyData_TopUserInfo>(UISlotType.kGlobal_TopUserInfo)?.NewMarkInvitationCenterActive.Value = Model.IsNew;
        if (_view == null || Uptime.ElapsedSeconds < _nextRedraw)
            return;
        _nextRedraw = Uptime.ElapsedSeconds + RedrawInterval;
        _view.InvitaionList.RefreshVisibleItemViews();
    }

    public override void Open(StageContext? context)
    {
        if (IsVisible)
            return;
        base.Open(context);
        // The new invitation's popup is unloaded without an answer. Its invitation remains in the
        // model and so appears as a row below.
        Stage.GetStageImpl<StageImplNewInvitation>()?.CloseInvitationPopup();
        _view = ShowView<ProxyData_InvitationCenter>();
        _view.CloseButton.Value = () => Close();
        // The combined delegate runs in order: the model is emptied first, then the rows are
        // rebuilt from it.
        _view.DeleteAllButton.Value = (Action)Model.DeleteAll + RefreshView;
        RefreshView();
    }

    protected override void OnClosing()
    {
        // The refusal popup belongs to a row of this list, so it goes away together with the list.
        _refusal.Unload();
        _view = null;
        // The spread builds a separate list, so the model can change CachedNewList without
        // altering the argument.
        Model.RefreshNewList([.. Model.CustomData.CachedNewList.Value]);
    }

    private void OnReceivedInvitation(List<InvitationInfo> invitations) => RefreshView();

    private void RefreshView()
    {
        if (_view == null)
            return;
        var all = Model.CustomData.CachedInvitationList.Value;
        _view.EmptyMessageActive.Value = all.Count == 0;
        _view.DeleteAllButton.Enable = all.Count > 0;
        _view.InviteCountInfoString.Value = $"{all.Count} / {InvitationData.Manager.MAX_INVITATION}";
        // The model keeps the newest invitation last. Enumerable.Reverse is named explicitly
        // because all.Reverse() could bind to the List method, which would reverse the model's own
        // list in place.
        _view.InvitaionList.Value = [.. Enumerable.Reverse(all).Select(Invitation.CreateFrom).Select(invitation => new InvitationScrollItemData(invitation)
        {
            OnClickProfile = () => Stage.OpenProfileOrCard(invitation.Info.LoginID, invitation.Info.NickName),
            OnClickAccept = () => Answer(invitation, EAnswerStatus.kAccept, invitation.Accept + MoveToLobby),
            OnClickRefuse = () => _refusal.Open(invitation, message => Answer(invitation, EAnswerStatus.kRefuse, () => invitation.Refuse(message))),
        })];
    }

    /// <summary>
    /// Stores the status before sending, so the redraw can already hide the buttons and a second
    /// click isn't possible while the server works. For a match invitation, the reply writes the
    /// status again and may turn it into a failure. For an acceptance, send also contains
    /// MoveToLobby, which runs after the request has gone out.
    /// </summary>
    private void Answer(Invitation invitation, EAnswerStatus status, Action send)
    {
        Model.Answer(invitation.Info.IssuedID, status);
        _view?.InvitaionList.RefreshVisibleItemViews();
        send();
    }
}

public sealed class ProxyData_InvitationCenter : ProxyData
{
    public readonly BoolField EmptyMessageActive = new();
    public readonly StringField InviteCountInfoString = new();
    public readonly ButtonField CloseButton = new(), DeleteAllButton = new();
    public readonly ItemDataListField InvitaionList = new();
}

public sealed class InvitationScrollItemData(Invitation invitation) : JOVScrollItemData
{
    /// <summary>The seconds in which the player can answer an invitation.</summary>
    public const int InvalidInvitationTime = 30;

    public Invitation Invitation => invitation;
    public required Action OnClickProfile { get; init; }
    public required Action OnClickAccept { get; init; }
    public required Action OnClickRefuse { get; init; }
}

public sealed class InvitationScrollItem : JOVScrollItem<InvitationScrollItemData>
{
    public Portrait Inviter = null!;
    public JOVText InviteMessage = null!, InviteStatusMessage = null!, ElapsedTime = null!;
    public SceneObject NewTagImage = null!, ComputerMark = null!;
    public JOVButton ProfileButton = null!, AcceptButton = null!, RefuseButton = null!;

    public override void Init()
    {
        // The handlers look up Data when clicked, not when Init runs, so they use the row that the
        // item shows at that moment.
        ProfileButton.Clicked += () => Data.OnClickProfile();
        AcceptButton.Clicked += () => Data.OnClickAccept();
        RefuseButton.Clicked += () => Data.OnClickRefuse();
    }

    protected override void Show(InvitationScrollItemData data)
    {
        var (info, age) = (data.Invitation.Info, PlayerCards.Since(data.Invitation.Info.InvitationTime));
        Inviter.Change(new PlayerPicture(info.ProfileImageIndex, info.ProfileBoardIndex, info.ProfileImageUrl, info.UploadedImageUrl));
        InviteMessage.Text = data.Invitation.InvitationMessage;
        NewTagImage.ActiveSelf = info.IsNew;
        ComputerMark.ActiveSelf = ComputerAccount.Is(info.LoginID);
        ElapsedTime.Text = I18N.Format("COMMON:WORD_TIME_AGO", DateTimeUtility.TimeSpanToString(age));
        // True only for an unanswered invitation younger than InvalidInvitationTime: at 29.9
        // seconds the buttons show, at 30 they are gone.
        var isOpen = data.Invitation.IsOpen;
        AcceptButton.Object.ActiveSelf = isOpen;
        RefuseButton.Object.ActiveSelf = isOpen;
        InviteStatusMessage.Text = I18N.Get(info.AnswerStatus switch
        {
            EAnswerStatus.kAccept => "COMMON:WORD_ACCEPT_PAST",
            EAnswerStatus.kRefuse => "COMMON:WORD_DECLINE_PAST",
            EAnswerStatus.kFailed => "INVITATION:WORD_FAILED",
            _ => "COMMON:WORD_NO_RESPONSE_PAST",
        });
    }
}
