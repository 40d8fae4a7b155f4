/*
 * Fills the player's own partner tab from one server reply, and sends the answers, cancellations
 * and new proposals that start there. Begin writes the sent proposal, if there is one, and makes a
 * row for each received proposal. A new proposal goes from OpenFriendList through the friend
 * picker to the popup for the ring and message. The page doesn't edit its lists after an action:
 * it calls reload, or waits for the server's report after an acceptance.
 */
using Kiv.Client.Social;
using Kiv.Client.Widgets;

namespace Kiv.Client.Profile;

/// <summary>
/// The partner tab of the player's own profile if they have no partner. It shows the proposal that they have sent, and those that they have
/// received.
/// </summary>
public sealed class PanelImplPartnerDecoupledMine(SCShowPartner state, Action reload) : PartnerPage(UISlotType.kProfile_Panel_PartnerDecoupledMine)
{
    /// <summary>
    /// Used for the label alone; nothing here cuts the list to this length.
    /// </summary>
    private const int MAX_RECEIVED_PROPOSE_COUNT = 100;

    protected override void Begin()
    {
        var view = Open<ProxyData_Profile_PartnerDecoupledMine>();
        view.OpenEncyclopedia.Value = OpenEncyclopedia;
        view.OpenFriendListButton.Value = OpenFriendList;
        view.RequestInfoActive.Value = state.send_propose != null;
        view.NoRequestActive.Value = state.send_propose == null;
        // Without a sent proposal, RequestInfo and CancelProposeButton stay unset, and the flags
        // above tell the view which half to show.
        if (state.send_propose is { } sent)
        {
            view.RequestInfo.Show(sent, Window);
            view.CancelProposeButton.Value = () =>
                Life.Confirm("", About("PARTNER:MSG_REQUEST_CANCEL_CONFIRM", sent.profile), () => CancelPropose(sent, reload));
        }
        view.ReceivedCountLabel.Value = $"{state.receive_propose.Count}/{MAX_RECEIVED_PROPOSE_COUNT}";
        view.AutoRefusalPeriodInfo.Value = I18N.Format("PARTNER:MSG_AUTO_REFUSAL", ProposalDays);
        // The actions of a row capture its proposal, so they ignore the row that is passed to
        // them. With 3 proposals the list has 3 rows and the label above reads "3/100".
        view.ReceiveItemDataList.Value =
        [
            .. state.receive_propose.Select(proposal => new ReceivedProposeScrollItemData(proposal)
            {
                OnOpenProfileAction = _ => Window.OpenOtherProfile(proposal.profile.open_id),
                OnAcceptAction = _ => Answer(proposal, accepts: true),
                OnRefuseAction = _ => Answer(proposal, accepts: false),
            }),
        ];
    }

    // Requests the list again, because the friends' levels and partners change.
    private void OpenFriendList() => StageImplFriendBase.RequestFriendList(FriendsData.EFriendType.kGameFriend, new(IsForce: true), Life.Guard<ErrorCode>(_ =>
    {
        // Made after the reply to the list request, so that it offers the fresh friends. The
        // filter must be set before Show, and leaves out friends by their partner state.
        var picker = Life.Own(new PopupImplSelectFriendPopupUI());
        picker.SetExcludeFilter(PopupImplSelectFriendPopupUI.EFriendExcludeFilter.kPartner);
        picker.Show(friend => AskFor(friend.OpenID, friend.Card(showsStatus: false)).LoadToRequestPartner(reload));
    }));

    // After an acceptance, the server reports the new partnership, which reloads the tab.
    private void Answer(SCShowPartner.ProposeInfo proposal, bool accepts) =>
        Life.Confirm("", About(accepts ? "PARTNER:MSG_ACCEPTANCE_CONFIRM" : "PARTNER:MSG_REFUSAL_CONFIRM", proposal.profile), () =>
            Server.SendRequestAnswerPropose(proposal.propose_id, accepts, _ =>
            {
                // No message and no reload here on acceptance; a refusal does both itself, because
                // it creates no partnership to report.
                if (accepts)
                    return;
                Tell.Words(About("PARTNER:MSG_REFUSAL_SUCCESSFUL", proposal.profile));
                reload();
            }, code => Outdated(code, reload)));
}

public sealed class ProxyData_Profile_PartnerDecoupledMine : ProxyData
{
    public readonly BoolField RequestInfoActive = new(), NoRequestActive = new();
    public readonly ButtonField OpenFriendListButton = new(), CancelProposeButton = new(), OpenEncyclopedia = new();
    public readonly ItemDataListField ReceiveItemDataList = new();
    public readonly StringField ReceivedCountLabel = new(), AutoRefusalPeriodInfo = new();
    public SentProposal RequestInfo = null!;
}

/// <summary>The proposal that the player has sent: <c>use UI/Profile/Partners/sent</c>.</summary>
public sealed class SentProposal : Component
{
    /// <summary>
    /// Null until Show has run, so a click before that does nothing. Every call of Show replaces
    /// it, so the click follows the proposal on display.
    /// </summary>
    private Action? _openProfile;

    public PlayerCard Card = null!;
    public JOVText ProposeMessage = null!;
    public JOVImage RingImage = null!;

    public void Show(SCShowPartner.ProposeInfo proposal, StageImplProfileWindow window)
    {
        // The copy of the card replaces Note with the time since the proposal was made; the rest
        // of the card stays as it was.
        Card.Show(proposal.profile.Card() with { Note = DateTimeUtility.ElapsedTimeWithHoursToString(PlayerCards.Since(proposal.propose_date_ts)) });
        ProposeMessage.Text = proposal.love_letter.ReplaceIfNullOrEmpty(I18N.Get("PARTNER:MSG_GREETING_DEFAULT"))!;
        RingImage.Sprite = UIResourceWrapper.LoadItemSprite(proposal.ring_id);
        _openProfile = () => window.OpenOtherProfile(proposal.profile.open_id);
    }

    public void OnProfile() => _openProfile?.Invoke();
}
