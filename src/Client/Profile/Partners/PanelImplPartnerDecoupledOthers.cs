/*
 * Shows whether the player's proposal to the owner of this profile is pending, and lets the player
 * send or cancel one. A new proposal passes a chain of checks, each started by the one before:
 * Propose checks the other player's level, ProposeToFriend the friendship, and ProposeIfFree the
 * player's own state. The first check that fails shows an error and ends the chain; the last one
 * opens the popup for the ring and message.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Social;
using Kiv.Tables.Economy;

namespace Kiv.Client.Profile;

/// <summary>The partner tab of another player who has no partner. The player can send a proposal or take it back.</summary>
public sealed class PanelImplPartnerDecoupledOthers(SCShowPartner.ProposeInfo? sent, Action reload)
    : PartnerPage(UISlotType.kProfile_Panel_PartnerDecoupledOthers)
{
    protected override void Begin()
    {
        var view = Open<ProxyData_Profile_PartnerDecoupledOthers>();
        (view.ShowEmpty.Value, view.ShowSentRequest.Value) = (sent == null, sent != null);
        view.OpenRequestPartnerPopup.Value = Propose;
        view.OpenEncyclopedia.Value = OpenEncyclopedia;
        view.Headline.Value = I18N.Format(sent == null ? "PARTNER:MSG_IS_SINGLE" : "PARTNER:MSG_WAITING_FOR", Window.Profile.nickname);
        view.ReqMsgLifetime.Value = I18N.Format("PARTNER:MSG_AUTO_REFUSAL", ProposalDays);
        // The rest needs a proposal. Without one, Request and CancelRequest stay unset while
        // ShowEmpty is on.
        if (sent == null)
            return;
        view.Request.Show(sent, Window);
        view.CancelRequest.Value = () => CancelPropose(sent, reload);
    }

    private void Propose()
    {
        // This is the level of the other player, not of the local one. A level equal to the
        // required one passes.
        if (Window.Profile.level < EUnlockIdForContents.kPartner.RequiredLevel())
            ShowError(ErrorCode.EC_TARGET_PARTNER_CONTENTS_LOCKED);
        else
            StageImplFriendBase.RequestFriendList(FriendsData.EFriendType.kGameFriend, new(IsForce: true), Life.Guard<ErrorCode>(_ => ProposeToFriend()));
    }

    // Requests the list of friends again, because the other player may have followed back meanwhile.
    private void ProposeToFriend()
    {
        // Being in the list isn't enough: both players must follow each other.
        if (PlayerActions.FriendOf(LoginId) is { } friend && friend.FollowStatus.IsEachOtherFriend())
            Life.Add(Server.SendRequestMySocialProfile(mine => ProposeIfFree(mine, friend)));
        else
            ShowError(ErrorCode.EC_ONLY_FRIENDS_CAN_PROPOSE);
    }

    private void ProposeIfFree(PbUserProfile mine, FollowFriendInfo friend)
    {
        // The profile was just requested from the server, so this sees a partnership that began
        // after the page was opened.
        if (mine.partner_profile == null)
            AskFor(LoginId, friend.Card(showsStatus: false)).LoadToRequestPartner(reload);
        else
            ShowError(ErrorCode.EC_ALREADY_EXIST_PARTNER);
    }
}

public sealed class ProxyData_Profile_PartnerDecoupledOthers : ProxyData
{
    public readonly ButtonField OpenRequestPartnerPopup = new(), CancelRequest = new(), OpenEncyclopedia = new();
    public readonly BoolField ShowEmpty = new(), ShowSentRequest = new();
    public readonly StringField Headline = new(), ReqMsgLifetime = new();
    public SentProposal Request = null!;
}
