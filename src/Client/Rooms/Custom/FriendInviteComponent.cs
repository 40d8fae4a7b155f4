/*
 * Sends invitations to a custom room and tells the player when one fails. OpenWindow stores a team
 * and opens the popup, whose rows call back into Invite; other windows can call Invite directly
 * with a team of their own. Invite records the state in DataManager.Invitations and then sends the
 * request, while failures come back later through the two server events. Init must be paired with
 * OnDestory, and OnStageUpdate has to run regularly for old invitations to be brought up to date.
 */
using Kiv.Client.Social;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;

namespace Kiv.Client.Rooms;

/// <summary>Invites players to a custom room, and shows their answers.</summary>
public sealed class FriendInviteComponent : BaseMatchingComponent
{
    private readonly FriendInvitePopup _popup;
    private int? _team;

    /// <summary>
    /// The callback reads _team at the click, not here, so one popup serves whichever place opened
    /// it last.
    /// </summary>
    public FriendInviteComponent() => _popup = new FriendInvitePopup(
        friend => Invite(friend, _team), static friend => DataManager.Invitations.CustomData.SentMatchInviations.Value.GetValueOrDefault(friend.OpenID))
    {
        IsPresent = static friend => DataManager.Match.CustomData.Data.Value.Slots.Exists(slot => slot.OpenId == friend.OpenID),
    };

    public override void Init()
    {
        Server.OnMatchInvite += OnMatchInvite;
        Server.OnMatchInviteRespond += OnMatchInviteRespond;
    }

    public override void OnStageUpdate()
    {
        // Also update this while the window is closed, because a player's small card can offer a new invitation when the last one is over.
        InvitationData.Manager.Update.UpdateSentMatchInvitation();
        _popup.Update();
    }

    public override void OnRefresh(MatchDataContainer data)
    {
        if (!_popup.IsShowing || !data.IsFull)
            return;
        Tell(I18N.Get("EC_FM_ROOM_FULL"));
        _popup.Unload();
    }

    public override void OnDestory()
    {
        // The handlers are static, so a subscription left behind would still work after this room,
        // and the next room's Init would add a second one that repeats each failure message.
        _popup.Unload();
        Server.OnMatchInvite -= OnMatchInvite;
        Server.OnMatchInviteRespond -= OnMatchInviteRespond;
    }

    /// <inheritdoc cref="Invite"/>
    public void OpenWindow(int? team)
    {
        if (IsLocked)
            return;
        _team = team;
        _popup.Open();
    }

    /// <param name="team">The team for the invited players; null lets the server choose.</param>
    public void Invite(FollowFriendInfo friend, int? team = null)
    {
        DataManager.Friend.Introduce(friend);
        var now = (float)Uptime.ElapsedSeconds;
        var level = ContentsUnlockTable.GetDefault()
            .GetContentUnlockConditionValue(ContentsUnlockTable.EContentType.kGameMode, (int)GameMode.GM_STANDARD_CUSTOM);
        if (friend.Level < level)
        {
            var reason = I18N.Get("EC_INVITEE_NOT_AVAILABLE_CUSTOMMATCH");
            DataManager.Invitations.MatchInviteState(friend.OpenID, StInvitationState.CreateErrored(now, reason));
            Tell(reason);
            return;
        }
        // Record the state before sending: the popup redraws its rows as soon as Invite returns,
        // and must already find the invitation there.
        DataManager.Invitations.MatchInviteState(friend.OpenID, StInvitationState.CreateInviting(now));
        var request = new CSMatchInvite { invitee_id = friend.OpenID };
        // With null the team field is left unset, which differs from sending team 0.
        if (team is { } wished)
            request.team = wished;
        Server.SendCSSCMatchInvite(request);
    }

    private static void Tell(string message, string? secondLine = null) => Shared1LineMessagePopup.Instance.AddTask(message, secondLine, 1, isModal: false);

    private static void OnMatchInvite(CSMatchInvite request, SCMatchInvite reply) =>
        TellFailure(reply.result, DataManager.Friend.GetFriendInfo(request.invitee_id)?.NickName, null);

    private static void OnMatchInviteRespond(SCMatchInviteRespond push) => TellFailure(push.result, push.invitee_nickname, push.refuse_message);

    /// <summary>
    /// A refusal has its own text; for another failure the name of the error code is itself the
    /// text key. An unknown nickname becomes an empty string, and an empty refusal message leaves
    /// out the second line.
    /// </summary>
    private static void TellFailure(ErrorCode result, string? nickname, string? refuseMessage)
    {
        if (result == ErrorCode.EC_OK)
            return;
        var name = TypedText.Plain(nickname ?? "");
        Tell(I18N.Format(result == ErrorCode.EC_REFUSED_INVITE ? "ARENA:MSG_INVITE_REFUSAL" : $"{result}", name),
            string.IsNullOrEmpty(refuseMessage) ? null : TypedText.Plain(refuseMessage));
    }
}
