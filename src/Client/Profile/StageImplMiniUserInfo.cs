/*
 * Asks the server for a player's basic profile and shows it as a card with buttons to follow,
 * block, report, chat, send flowers and invite. Open sends the request, and its reply runs Show,
 * which closes an earlier card, replaces the player and the lifetime and binds the buttons.
 * UpdateImpl then refreshes the texts and the invitation button while the card is visible.
 * Subscriptions, dialogs and the invitation's request hang on _life, which OnClosing disposes, so
 * Show must create a new one for each card.
 */
using Kiv.Client.Chat;
using Kiv.Client.Lobby;
using Kiv.Client.Reports;
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using static Kiv.Client.Models.InvitationData;
using static Kiv.Client.Stages.StageEnum;

namespace Kiv.Client.Profile;

/// <summary>The small card that opens when the player clicks another player. Its buttons depend on the stage.</summary>
[ScreenOf(kLobby), ScreenOf(kPlaza), ScreenOf(kGameScoreResult), ScreenOf(kMMLobby)]
[ScreenOf(kMatchingRoom), ScreenOf(kScoringMatchingRoom), ScreenOf(kCustomMatchingRoom), ScreenOf(kSurvivalMatchingRoom)]
public sealed class StageImplMiniUserInfo() : StagePopup(UISlotType.kGlobal_UserInfoMiniPopup), IMiniProfile
{
    private ProxyData_UserInfoMiniPopup _view = null!;
    private PbUserProfile _player = new();
    private Lifetime _life = new();
    /// <summary>
    /// The profile request of Open. It stays outside _life, because it runs before the card to
    /// which that lifetime belongs.
    /// </summary>
    private IDisposable? _request;
    /// <summary>
    /// True once an invitation to a party was tried from this card. Only then does a failed party
    /// invitation keep the button disabled; an error left from an earlier card doesn't, because
    /// Show resets the flag.
    /// </summary>
    private bool _hasInvited;

    private static KivGameServerManager Server => KivGameServerManager.Instance;

    private string LoginId => _player.openid;
    private bool IsMe => DataManager.User.IsMe(LoginId);
    private bool InvitesToParty => Stage.MyStage is kLobby or kPlaza;

    public void Open(StMiniProfileOpenParam player)
    {
        // A newer click replaces the pending request, so of two quick clicks only the second opens
        // its card.
        _request?.Dispose();
        _request = Server.SendRequestBasicProfile(
            player.LoginID, UISceneManager.IfStillHere<PbUserProfile>(profile => Show(profile, player)), true, ShowError);
    }

    public override void ExitStage(StageEnum targetStage)
    {
        _request?.Dispose();
        base.ExitStage(targetStage);
    }

    public override void UpdateImpl()
    {
        if (!IsVisible)
            return;
        _view.Follow.Refresh();
        _view.BlockText.Value = PlayerActions.BlockText(LoginId);
        // RefreshInvitation below can replace the status, so a status changed there appears here
        // one update later.
        _view.StatusString.Value = _player.status.GetString();
        _view.StatusString.ColorValue = _player.status.GetColor();
        RefreshInvitation();
    }

    protected override void OnClosing() => _life.Dispose();

    private static void ShowError(ErrorCode code) => Tell.Line(code, isModal: false);

    private void Show(PbUserProfile profile, StMiniProfileOpenParam opening)
    {
        // Close first, while _life still holds the old card's lifetime. Were the field replaced
        // before that, the old event handlers would stay subscribed.
        Close();
        base.Open(null);
        (_player, _life, _hasInvited) = (profile, new(), false);
        _view = ShowView<ProxyData_UserInfoMiniPopup>();
        // Keeps the friend list as fresh as this reply, since RefreshInvitation may read the
        // status back from there. A player who isn't in the list is skipped.
        DataManager.Friend.GetFriendInfo(LoginId)?.PlayerStatus = profile.status;
        _view.Card.Show(profile);
        _view.PartnerNicknameString.Value = profile.partner_profile?.nickname
            ?? I18N.Get(profile.is_private ? "PROFILE:MSG_PRIVATE_PROFILE_PLAYER" : "PARTNER:WORD_NO_PARTNER");
        _view.IsOther.Value = !IsMe;
        _view.Follow.Bind(LoginId);
        _view.CloseButton.Value = () => Close();
        _view.BlockChatButton.Value = SwitchBlock;
        _view.ChatButton.Value = Leaving(() => Stage.OpenPrivateChat(profile));
        _view.SendFlowerButton.Value = Leaving(() => Stage.OpenFlowers(profile));
        _view.ChatButton.Enable = Stage.HasChat();
        var window = Stage.GetStageImpl<StageImplProfileWindow>();
        // The handler's "window!" relies on this check: without a profile window in this stage the
        // button is disabled.
        _view.OpenProfileButton.Enable = window != null && !profile.is_private;
        _view.OpenProfileButton.Value = Leaving(() =>
        {
            Stage.GetStageImpl<StageImplChatWindow>()?.Close();
            window!.Open(new ProfileVisit(LoginId));
        });
        // The index must point into the message list. With three messages, 0 to 2 enable the
        // button, while -1 or 3 disable it.
        _view.ReportButton.Enable = opening.ReportIndex >= 0 && opening.ReportIndex < opening.ReportChatMessageList.Count;
        _view.ReportButton.Value = () => Report(opening);
        BindInvitation();
        UpdateImpl();

        // Joins two delegates, so the card closes before the next window opens. The next step can
        // still read LoginId, because closing leaves _player in place.
        Action Leaving(Action next) => (() => Close()) + next;
    }

    private void SwitchBlock() => PlayerActions.SwitchBlock(LoginId, _life, static (result, isBlocked) =>
    {
        if (Tell.Succeeded(result) && isBlocked)
            Tell.Line("PROFILE:MSG_BLOCK_SUCCESS", 2);
    });

    /// <summary>
    /// The messages are copied, so later changes to the chat's list can't shift the message to
    /// which ReportIndex points.
    /// </summary>
    private void Report(StMiniProfileOpenParam opening) => _life.Own(PopupImplReportAbuse.Open(new(EReportAbuseType.kChatting, LoginId, _player.nickname)
    {
        ReportIndex = opening.ReportIndex,
        ReportChatMessageList = [.. opening.ReportChatMessageList],
        OnSubmitted = result =>
        {
            Tell.Line("TITLE_REPORT_INGAME_SUCCESS");
            // SwitchBlock toggles, so without this check a report would unblock a player who is
            // already blocked.
            if (result.IsEnableChatIgnore && !PlayerActions.IsBlocked(LoginId))
                SwitchBlock();
        },
    }));

    /// <summary>
    /// Sets up the invitation button. In the lobby and the plaza it invites to a party, and in a custom room to the match. In the other rooms,
    /// where nobody can be invited, it is disabled.
    /// </summary>
    private void BindInvitation()
    {
        _view.InviteButtonActive.Value = !IsMe && (InvitesToParty || Stage is GameStageBaseMatching);
        _view.InviteButton.Value = Stage is GameStageCustomMatchingRoom room ? () => room.Invitations.Invite(_player.ToFriendInfo()) : InviteToParty;
        Server.OnMatchInvite += OnMatchInvite;
        Server.OnPairingInvite += OnInvited;
        // The server manager is shared and outlives the card. Without these removals a closed card
        // would go on announcing invitations.
        _life.Add(() => Server.OnMatchInvite -= OnMatchInvite);
        _life.Add(() => Server.OnPairingInvite -= OnInvited);

        void OnMatchInvite(CSMatchInvite request, SCMatchInvite reply) => TellOfInvitation(request.invitee_id, reply.result);

        void OnInvited(SCPairingInvite reply) => TellOfInvitation(reply.invitee_id, reply.result);
    }

    /// <summary>Confirms an invitation that was sent. The lobby's and the room's own invitation windows show the failures.</summary>
    private void TellOfInvitation(string? invitee, ErrorCode result)
    {
        // The events aren't tied to this card, so the invitee is compared with the player on it.
        if (invitee == LoginId && result == ErrorCode.EC_OK)
            Tell.Words(I18N.Format("COMMON:MSG_PARTY_REQUEST_SENT", TypedText.Plain(_player.nickname)));
    }

    /// <summary>
    /// Fetches the profile again and invites only when it arrives. Closing the card ends the
    /// request through _life, so no invitation follows then.
    /// </summary>
    private void InviteToParty() => _life.Add(Server.SendRequestBasicProfile(LoginId, profile =>
    {
        (_player, _hasInvited) = (profile, true);
        DataManager.Friend.Introduce(profile.ToFriendInfo());
        Server.SendCSPairingInvite(new CSPairingInvite { invitee_id = LoginId });
    }, true, ShowError));

    private void RefreshInvitation()
    {
        var (model, isParty) = (DataManager.Invitations.CustomData, InvitesToParty);
        var party = model.LastSentPairingInvitations.Value.GetValueOrDefault(LoginId);
        var isInvitedToMatch = model.SentMatchInviations.Value.TryGetValue(LoginId, out var match);
        // The invitation may have failed because the player is in a match or offline, so update their status.
        if (!isParty && match.State == EInvitationStateType.kErrored)
            _player.status = DataManager.Friend.GetFriendInfo(LoginId)?.PlayerStatus ?? _player.status;
        // Null means that no invitation is counting. A party invitation that has waited 12.9
        // seconds gives 12, which disables the button and appears in its text. Below one second
        // the text has no number.
        int? waited = isParty ? (int?)party?.Waited?.TotalSeconds
            : isInvitedToMatch && match.State == EInvitationStateType.kInviting ? match.ElapsedSec : null;
        // For a party, the invitation status must be ready, no matching may be under way, and the
        // last invitation to this player may neither wait for the server nor have failed from this
        // card. For a match, only a custom room counts, and an earlier entry for this player
        // blocks the button whatever its state.
        var isFree = !isParty ? Stage.MyStage == kCustomMatchingRoom && !isInvitedToMatch
            : model.InvitationStatus == EPartySlotStatus.kReadyToInvite && !GameStageLobby.Instance.Matching.IsUnderWay
            && party?.Status != ESentPairingInvStatus.kWaitingServerCheck && !(_hasInvited && party?.Status == ESentPairingInvStatus.kError);
        _view.InviteButton.Enable = isFree && waited == null && !IsMe && _player.status.GetsInvitations();
        _view.InviteButtonText.Value = waited is { } seconds
            ? I18N.Format("ARENA:MSG_INVITING_PARTNER_TIME_LIMIT_{0}", seconds < 1 ? "" : I18N.Format("COMMON:WORD_SECOND", seconds))
            : I18N.Get(isParty ? "COMMON:WORD_PARTY_INVITATION" : "COMMON:WORD_INVITE_MATCH");
    }
}

public sealed class ProxyData_UserInfoMiniPopup : ProxyData
{
    public readonly StringField PartnerNicknameString = new(), StatusString = new(), InviteButtonText = new(), BlockText = new();
    public readonly ButtonField ReportButton = new(), CloseButton = new(), OpenProfileButton = new(), ChatButton = new(), BlockChatButton = new(),
        InviteButton = new(), SendFlowerButton = new();
    public readonly BoolField InviteButtonActive = new();

    /// <summary>False on the player's own card, which needs no buttons to follow, block or report.</summary>
    public readonly BoolField IsOther = new();

    public readonly FollowButtons Follow = new();
    public IdentityCard Card = null!;
}
