/*
 * Keeps the party state in step with the server and shows it in the lobby. The handlers from
 * InitializeOnce work in every stage: they update HasParty, InvStatus and _friend first, and touch
 * the lobby's view only if IsMyImplEnabled() is true. EnterStage rebuilds the display from that
 * state and tells the player about a party that ended elsewhere. While the partner is awaited,
 * UpdateImpl pings the server until OnPairingUpdate reports the partner as present.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Rooms;
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using static Kiv.Client.Models.InvitationData;

namespace Kiv.Client.Social;

/// <summary>
/// Stores the state of the party, which the server reports in every stage. In the lobby, shows the partner's card. Messages about the party
/// don't block clicks, because they come at any time, and the player may just be clicking on something.
/// </summary>
[ScreenOf(StageEnum.kLobby)]
public sealed class StageImplParty : StageImpl
{
    private const double CONST_PING_INTERVAL = 5;

    /// <summary>
    /// The partner from the last update. It isn't cleared when a party ends, so check HasParty, not
    /// this field, to learn whether there is a party.
    /// </summary>
    private PairingSlotInfo? _friend;
    private double _nextWaitingPingTime;
    private uint _leavePartyPopupID;
    /// <summary>
    /// _endedWhileAway means that the player still has to be told in the lobby that the party is
    /// over. _endedWithServer carries the same news across the next login.
    /// </summary>
    private bool _endedWhileAway, _endedWithServer, _isLeader;

    public static bool HasParty
    {
        get => DataManager.Invitations.CustomData.HasParty;
        private set => DataManager.Invitations.CustomData.HasParty.Value = value;
    }

    public static EPartySlotStatus InvStatus
    {
        get => DataManager.Invitations.CustomData.InvitationStatus;
        private set => DataManager.Invitations.CustomData.InvitationStatus.Value = value;
    }

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private ProxyData_Lobby? View => ((GameStageLobby)Stage).LobbyUI;
    private string FriendNickname => _friend?.nickname ?? I18N.Get("COMMON:WORD_FRIEND");

    public static void CSPairingQuit()
    {
        // Only asks the server. The local state changes when OnPairingQuit handles the answer.
        if (HasParty)
            Server.SendCSPairingQuit(new CSPairingQuit());
    }

    public override void InitializeOnce()
    {
        Server.OnPairingUpdate += OnPairingUpdate;
        Server.OnPairingQuit += OnPairingQuit;
        Server.OnPairingAnswer += OnPairingAnswer;
        Server.OnPairngAnswerRespond += OnPairingAnswerRespond;
        Server.OnPairingCancelMatch += OnPairingCancelMatch;
        Server.OnMatchRoomJoined += OnMatchRoomJoined;
        // The player's own entry in the room decides. Without room data, HasParty stays as it is.
        Server.OnMatchRoomRejoined += static rejoined => HasParty = rejoined.room_info is { } room ? IsInParty(room) : HasParty;
        Server.OnMatchConfirm += _ => SharedOkCancelMessagebox.Instance.CloseTask(_leavePartyPopupID);
        // A restart of the server ends the party. The next login resets all data, so remember it here.
        Server.OnSessionEvent += (type, _) => _endedWithServer |= type == ESessionEventType.kClosedByServer && HasParty;
        // The right side is read before anything is assigned, so _endedWhileAway gets the old
        // _endedWithServer. If the server closed during a party, (true, false, null) results, and
        // the next EnterStage shows the message.
        Server.OnLogin += _ => (_endedWhileAway, _endedWithServer, _friend) = (_endedWithServer, false, null);
    }

    /// <summary>After a match, the party is inactive until the server reports that both players are back.</summary>
    public override void EnterStage()
    {
        // Both buttons lead to the same question, so neither ends the party without a
        // confirmation.
        View!.LeaveParty.Value = View.OnCancelInvitation.Value = OnLeaveParty;
        ShowWaiting(View);
        InvStatus = HasParty ? EPartySlotStatus.kWaitingFriend : EPartySlotStatus.kReadyToInvite;
        // Lets the first ping go out at the next UpdateImpl instead of after the rest of an old
        // interval.
        _nextWaitingPingTime = 0;
        if (HasParty)
            SendDataContextToListener(new StageImplUpdatePairingDC { Update = true, InParty = true, IsLeader = _isLeader, FriendNickname = FriendNickname });
        if (_endedWhileAway)
            Tell.Line("COMMON:MSG_PARTY_DROP_OUT", isModal: false);
        _endedWhileAway = false;
    }

    public override void UpdateImpl()
    {
        // Pings only while the partner is awaited. A ping at 100 seconds of uptime allows the next
        // one at 105.
        if (InvStatus != EPartySlotStatus.kWaitingFriend || !HasParty || Uptime.ElapsedSeconds < _nextWaitingPingTime)
            return;
        _nextWaitingPingTime = Uptime.ElapsedSeconds + CONST_PING_INTERVAL;
        Server.SendCSCheckWaitingPairing(new CSCheckWaitingPairing());
    }

    private static bool IsInParty(SCMatchRoomJoined room) => room.users.Exists(user => DataManager.User.IsMe(user.platform_id) && user.is_party);

    private static void TellOfAcceptance(InviteAnswer answer, ErrorCode result, string? inviter)
    {
        // Most of these texts name the player who accepts the invitation. Only these two name the player who has sent it.
        var isAboutInviter = result is ErrorCode.EC_ALREADY_INVITER_INGAME or ErrorCode.EC_INVITER_NOT_CONNECTED;
        if (answer == InviteAnswer.INVITE_ACCEPT)
            CustomMatchInvitation.ShowErrorMessageOnError(result, null, isAboutInviter ? inviter : DataManager.User.ServerData.Nickname);
    }

    private static void OnPairingAnswer(SCPairingAnswer answer)
    {
        if (answer.answer == InviteAnswer.INVITE_ACCEPT && answer.result != ErrorCode.EC_OK)
            DataManager.Invitations.Fail(answer.inviter_id);
        TellOfAcceptance(answer.answer, answer.result, "");
    }

    private static void OnPairingCancelMatch(SCPairingCancelMatch answer)
    {
        if (HasParty && answer.result == ErrorCode.EC_OK)
            Tell.Line("EC_GAME_MATCH_CANCELLED", isModal: false);
    }

    /// <summary>Leads a player who has accepted an invitation back to the lobby's main screen, even if no party forms.</summary>
    private void OnPairingAnswerRespond(SCPairingAnswerRespond answer)
    {
        if (answer.answer != InviteAnswer.INVITE_ACCEPT)
            return;
        // Outside the lobby there are no lobby screens to reset, but the failure below is still
        // recorded and shown.
        if (IsMyImplEnabled())
            GameStageLobby.Instance.Screens.ResetAllStageImpls();
        if (answer.result != ErrorCode.EC_OK)
            DataManager.Invitations.Fail(answer.inviter_id);
        TellOfAcceptance(answer.answer, answer.result, answer.inviter_nickname);
    }

    private void OnPairingUpdate(SCPairingUpdate update)
    {
        // An invalid pair takes the same path as a quit, so the cleanup is in one place. Without a
        // party, that call does nothing.
        if (!update.is_pair_valid)
            OnPairingQuit(new SCPairingQuit());
        // A valid update with fewer than two slots, or without a slot for someone else, leaves the
        // state unchanged.
        if (!update.is_pair_valid || update.slots.Count < 2 || update.slots.FindLast(slot => !slot.me) is not { } friend)
            return;
        // Must be read before HasParty is set below, or no party would count as new and the join
        // message would never appear.
        var isNew = !HasParty;
        _friend = friend;
        // A party has two players here, so this player leads if the partner doesn't.
        _isLeader = !friend.leader;
        HasParty = true;
        InvStatus = friend.detached ? EPartySlotStatus.kWaitingFriend : EPartySlotStatus.kInParty;
        if (isNew)
        {
            // A new party makes the pending message about the old one obsolete.
            _endedWhileAway = false;
            Tell.Words(I18N.Format("ARENA:MSG_{0}_JOIN_PARTY", TypedText.Plain(friend.nickname)), isModal: false);
        }
        // The state above is stored in every stage. The rest needs the lobby's view.
        if (!IsMyImplEnabled())
            return;
        ShowWaiting(View!);
        SetFriendProfileUI(View!, friend);
        SendDataContextToListener(new StageImplUpdatePairingDC
        {
            Enter = isNew, Update = true, InParty = true, IsLeader = _isLeader,
            FriendId = friend.open_id, FriendNickname = friend.nickname, FriendLevel = friend.level,
        });
    }

    private void ShowWaiting(ProxyData_Lobby view) => view.WaitingFriendLabel.Value =
        _friend is { detached: true } ? I18N.Get("PS_CONNECTION_LOST") : I18N.Format("PARTY:MSG_WAITING", FriendNickname);

    private static void SetFriendProfileUI(ProxyData_Lobby view, PairingSlotInfo friend)
    {
        view.FriendPortrait.Show(
            new PlayerPicture(friend.profile_image_idx, friend.profile_border, friend.platform_picture ?? "", friend.uploaded_picture_url ?? ""));
        view.InvitedFriendClubLabelActive.Value = friend.club_name != "";
        view.InvitedFriendClubLabel.Value = $"[{friend.club_name}]";
        view.FriendIsComputer.Value = ComputerAccount.Is(friend.open_id);
        // Shows the highest tier of all ladders: 2, 5 and 3 give 5. DefaultIfEmpty supplies 0 for
        // a partner without ladder profiles, because Max would throw on an empty sequence.
        view.FriendLadderTier.Value =
            UIResourceWrapper.LoadLadderSprite(friend.ladder_profiles.Select(ladder => (int)ladder.ladder_tier).DefaultIfEmpty().Max());
        // The super skill always takes index 0, even if it is 0, so the other skills keep their
        // slots.
        int[] skills = [friend.skills?.super_skill ?? 0, .. friend.skills?.skills ?? []];
        foreach (var (index, sign) in view.FriendSkillSprites.Index())
        {
            // Slots beyond the list get 0 and are hidden: with super skill 7 and one other skill
            // 3, the list is [7, 3], and index 2 gives 0. A skill also stays hidden if the
            // partner's level hasn't opened its slot.
            var skill = skills.ElementAtOrDefault(index);
            view.FriendSkillsActive[index].Value = skill > 0 && PlayerLabels.SkillSlots[index].IsOpenAt(friend.level);
            sign.Value = UIResourceWrapper.LoadSkillSlotSprite(skill);
        }
    }

    private void OnPairingQuit(SCPairingQuit answer)
    {
        // EC_PAIRING_NOT_FOUND also ends the party here, because the server no longer knows it. A
        // second quit message finds HasParty false and shows nothing.
        if (!HasParty || answer.result is not (ErrorCode.EC_OK or ErrorCode.EC_PAIRING_NOT_FOUND))
            return;
        HasParty = false;
        InvStatus = EPartySlotStatus.kReadyToInvite;
        // Outside the lobby the message waits for the next EnterStage, and the view and the
        // listener are left alone.
        _endedWhileAway = !IsMyImplEnabled();
        if (_endedWhileAway)
            return;
        // Closes an open question about leaving, because there is no party left to leave.
        SharedOkCancelMessagebox.Instance.CloseTask(_leavePartyPopupID);
        SendDataContextToListener(new StageImplUpdatePairingDC { Quit = true });
        Tell.Line("COMMON:MSG_PARTY_DROP_OUT", isModal: false);
    }

    private static void OnMatchRoomJoined(SCMatchRoomJoined room)
    {
        // If the player's own entry in the room isn't marked as party, the party is over. The
        // state is reset for any mode, but only the modes below show a message.
        if (!HasParty || IsInParty(room))
            return;
        (HasParty, InvStatus) = (false, EPartySlotStatus.kReadyToInvite);
        if (room.game_mode.BreaksUpParty())
            Tell.Line("COMMON:MSG_SURVIVAL_AUTO_PARTY_OUT", isModal: false);
        else if (room.game_mode == GameMode.GM_STANDARD_CUSTOM)
            Tell.Line("COMMON:MSG_CUSTOM_AUTO_PARTY_OUT", isModal: false);
    }

    /// <summary>
    /// Keeps the ID of the question so that a confirmed match or the end of the party can close it.
    /// </summary>
    private void OnLeaveParty() => _leavePartyPopupID =
        SharedOkCancelMessagebox.Instance.Add("", I18N.Format("COMMON:MSG_PARTY_DROP_OUT_{0}", TypedText.Plain(FriendNickname)), CSPairingQuit,
            optionalParam: new() { PrefersCancel = true });
}
