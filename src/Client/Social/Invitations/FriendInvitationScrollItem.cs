using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

public sealed class FriendInvitationScrollItemData : JOVScrollItemData
{
    internal FriendInvitationScrollItemData(FollowFriendInfo friend, FriendInvitePopup owner) => (FriendInfo, Owner) = (friend, owner);

    public FollowFriendInfo FriendInfo { get; }
    public override object? Subject => FriendInfo.OpenID;

    internal FriendInvitePopup Owner { get; }
}

/// <summary>A row for a player. It shows the button to invite them, or the state of their invitation.</summary>
public sealed class FriendInvitationScrollItem : JOVScrollItem<FriendInvitationScrollItemData>
{
    private const int LongestRefusal = 20;

    private PlayerCardInfo? _shownCard;

    public PlayerCard Card = null!;
    public JOVButton InviteButton = null!, ProfileButton = null!;
    public JOVText TimeText = null!, RefuseMsg = null!;
    public SceneObject PartnerLayoutGroup = null!, PartnerMsgBallon = null!, RefuseMsgBalloon = null!;

    public static string TrimRefuseMessage(string message) => message.Length <= LongestRefusal ? message : message[..LongestRefusal] + "...";

    public override void Init()
    {
        InviteButton.Clicked += () => Data.Owner.Invite(Data.FriendInfo);
        ProfileButton.Clicked += () => Data.Owner.OnProfile?.Invoke(Data.FriendInfo);
    }

    protected override void Show(FriendInvitationScrollItemData data)
    {
        var (friend, sent) = (data.FriendInfo, data.Owner.StateOf(data.FriendInfo));
        var isPresent = data.Owner.IsPresent?.Invoke(friend) == true;
        var isOpen = sent.State != EInvitationStateType.kNone;
        // The row is refreshed several times a second; showing the same card again could interrupt its picture's download.
        if (friend.Card() with { NoteColor = friend.PlayerStatus.GetColor() } is var card && card != _shownCard)
            Card.Show(_shownCard = card);
        ProfileButton.Object.ActiveSelf = data.Owner.OnProfile != null;
        InviteButton.Object.ActiveSelf = !isOpen && !isPresent && friend.PlayerStatus.GetsInvitations();
        RefuseMsg.Text = isOpen ? TrimRefuseMessage(sent.RefuseMessage ?? "") : "";
        RefuseMsgBalloon.ActiveSelf = RefuseMsg.Text != "";
        // The message takes the place of the mark and the note for partners.
        PartnerLayoutGroup.ActiveSelf = PartnerMsgBallon.ActiveSelf = friend.IsPartner() && RefuseMsg.Text == "";
        TimeText.Text = data.Owner.CountsFromOne && sent is { State: EInvitationStateType.kInviting, ElapsedSec: 0 } ? "" : sent.StateMsg;
    }
}
