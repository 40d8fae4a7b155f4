/*
 * Opens with the club it is given, requests that club's members, and fills the summary and the
 * sorted list when the reply arrives.
 */
using Kiv.Client.Widgets;

namespace Kiv.Client.Social;

/// <summary>Shows a club with its members.</summary>
public sealed class PopupImplClubDetail() : PopupImpl<AllowBackBtn>(UISlotType.kClub_Popup_Detail)
{
    public void Open(PbClubInfo club)
    {
        var view = Open<ProxyData_Club_PopupDetail>();
        view.ButtonClose.Value = Unload;
        view.ToggleGroupSortMembers.Bind(0, index => ClubUserScrollItemData.Sort(view.ListMembers, (EMemberSorting)index));
        KivGameServerManager.Instance.SendCSSCClubMembers(new CSClubMembers { club_name = club.name }, reply =>
        {
            // If the popup has been closed or shows another view by now, the reply is dropped.
            if (!Tell.Succeeded(reply.result) || ProxyRef != view)
                return;
            view.Summary.Show(club);
            view.ListMembers.Value =
                [.. reply.members.Select(member =>
                    new ClubUserScrollItemData(member) { IsMaster = member.openid == reply.master_open_id, OpensProfile = false })];
            // The toggle handler sorts only what is in the list at that moment, so a new list must
            // be sorted by the current choice, which may have changed while waiting.
            ClubUserScrollItemData.Sort(view.ListMembers, (EMemberSorting)view.ToggleGroupSortMembers.GetSelectedIndex());
        });
    }
}

public sealed class ProxyData_Club_PopupDetail : ProxyData
{
    public readonly ClubSummary Summary = new();
    public readonly ButtonField ButtonClose = new();
    public readonly ItemDataListField ListMembers = new();
    public readonly ToggleGroupField ToggleGroupSortMembers = new();
}
