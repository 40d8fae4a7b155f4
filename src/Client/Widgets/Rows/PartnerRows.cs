/*
 * Provides the rows for partner proposals and for partner rings. Both load a shared control into a
 * holder and then fill that control's proxy, so DefaultLoad has to come before ControlProxyData is
 * read. The proposal row also requests the sender's picture, which can arrive later, and keeps the
 * request so that it can be cancelled when the row changes or is destroyed.
 */
using Kiv.Client.WebImages;

namespace Kiv.Client.Widgets;

public sealed class ReceivedProposeScrollItemData(SCShowPartner.ProposeInfo proposeInfo) : JOVScrollItemData
{
    public SCShowPartner.ProposeInfo ProposeInfo => proposeInfo;
    public Action<ReceivedProposeScrollItemData>? OnOpenProfileAction { get; init; }
    public Action<ReceivedProposeScrollItemData>? OnAcceptAction { get; init; }
    public Action<ReceivedProposeScrollItemData>? OnRefuseAction { get; init; }
}

/// <summary>A player who asks to become this player's partner, with their letter and ring.</summary>
public sealed class ReceivedProposeScrollItem : JOVScrollItem<ReceivedProposeScrollItemData>
{
    /// <summary>
    /// The picture request of the proposal shown now. The row owns it, and at most one is kept.
    /// </summary>
    private IDisposable? _download;

    public JOVGameControlHolder GameControlProposeInfo = null!;
    public JOVButton AcceptButton = null!, RefuseButton = null!;

    public override void Init()
    {
        AcceptButton.Clicked += () => Data.OnAcceptAction?.Invoke(Data);
        RefuseButton.Clicked += () => Data.OnRefuseAction?.Invoke(Data);
    }

    protected override void Show(ReceivedProposeScrollItemData data)
    {
        GameControlProposeInfo.DefaultLoad();
        var card = (ProxyData_GameControl_ProposeInfo)GameControlProposeInfo.ControlProxyData!;
        // A proposal without a profile is shown with the default values of an empty one, so the
        // lines below need no null checks.
        var (proposal, from) = (data.ProposeInfo, data.ProposeInfo.profile ?? new());
        card.Lv.Value = I18N.Format("COMMON:WORD_LV", from.level);
        card.Nickname.Value = from.nickname;
        card.ProposeMessage.Value = string.IsNullOrEmpty(proposal.love_letter) ? I18N.Get("PARTNER:MSG_GREETING_DEFAULT") : proposal.love_letter;
        card.ElapsedTime.Value = DateTimeUtility.ElapsedTimeWithHoursToString(ServerTime.Since(proposal.propose_date_ts));
        // The position of a mark is the number of its gender: for gender 1 only the mark at index
        // 1 is on.
        foreach (var (gender, mark) in card.ShowGenderIcon.Index())
            mark.Value = gender == (int)from.gender;
        card.ProposeRingImage.Value = UIResourceWrapper.LoadItemSprite(proposal.ring_id);
        card.ProfileBorder.Identifier = from.profile_border;
        card.OpenProfileButton.Value = () => data.OnOpenProfileAction?.Invoke(data);
        // Ends the request of the earlier proposal first. Otherwise its picture could arrive late
        // and replace that of the player shown now.
        _download?.Dispose();
        // The default picture is set before the request, since it stays visible until a texture
        // arrives, and also if the callback receives null.
        card.ProfileTexture.Value = UIResourceWrapper.LoadDefaultProfileImage();
        _download = ProfileImageManager.Instance.GetProfileImage(from.profile_image, from.profile_picture, from.uploaded_picture_url,
            texture => card.ProfileTexture.Value = texture ?? card.ProfileTexture.Value);
    }

    /// <summary>
    /// Without this, a request still running could write to the card of a destroyed row.
    /// </summary>
    protected override void OnDestroy() => _download?.Dispose();
}

public sealed class PartnerRingScrollItemData : JOVScrollItemData
{
    /// <summary>
    /// The screen fills this proxy, and the row assigns it to the proxy of its own control in Show.
    /// </summary>
    public ProxyData_GameControl_RingListItem RingItemData { get; } = new();
}

public sealed class PartnerRingScrollItem : JOVScrollItem<PartnerRingScrollItemData>
{
    public JOVGameControlHolder Holder = null!;

    protected override void Show(PartnerRingScrollItemData data)
    {
        Holder.DefaultLoad();
        ((ProxyData_GameControl_RingListItem)Holder.ControlProxyData!).Assign(data.RingItemData);
    }
}
