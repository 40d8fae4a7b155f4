/*
 * Sends the leader's changes to the server and has the caller reload the club afterwards. ShowTab
 * fills the settings from _club and, on the two member tabs, requests the members and gives each
 * row the action of that tab. Renaming, removing and handing over ask for confirmation first;
 * saving the settings doesn't. Changes end in _onChanged, whose reload is what makes _club return
 * new values.
 */
using Kiv.Client.Widgets;
using Kiv.Tables;
using Kiv.Tables.Config;
using R3;
using static Kiv.Client.Social.ClubDataWrapper;

namespace Kiv.Client.Social;

/// <summary>
/// The leader's tools for a club: to change its name, policy and introduction, to remove a member, and to make another member the leader.
/// </summary>
public sealed class PopupImplClubManagement() : PopupImpl<AllowBackBtn>(UISlotType.kClub_Popup_Management)
{
    /// <summary>
    /// A function rather than a stored club, so that each call reads the caller's latest data after
    /// a reload.
    /// </summary>
    private Func<PbClubInfo> _club = null!;
    private Action _onChanged = null!;
    private IDisposable? _money;
    /// <summary>
    /// Keeps a name that was typed but not submitted, so that reopening the popup restores it.
    /// </summary>
    private string _typedName = "";

    private enum ETab { kBasicSettings, kKickMember, kHandOverMaster }

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private static EMoneyType RenameMoney => (EMoneyType)ConfigGlobalTable.GetInt("Club:ChangeNameMoneyType");
    private static int RenamePrice => ConfigGlobalTable.GetInt("Club:ChangeNameMoneyAmount");
    private ProxyData_Club_PopupManage View => (ProxyData_Club_PopupManage)ProxyRef!;

    /// <param name="onChanged">Called after a change, so that the caller can load the club again.</param>
    public void Open(Func<PbClubInfo> club, Action onChanged)
    {
        (_club, _onChanged) = (club, onChanged);
        var view = Open<ProxyData_Club_PopupManage>();
        view.ButtonClose.Value = Unload;
        view.ButtonSave.Value = OnClickSave;
        view.ButtonChangeName.Value = OnClickChangeClubName;
        view.InputClubName.Text = _typedName;
        view.Price.Show(RenameMoney, RenamePrice);
        // Disables renaming whenever the player can't afford it. Price.Show must come first, as it
        // sets the price that is compared.
        _money = DataManager.User.GetMoneyByType(RenameMoney)!.Subscribe(_ => view.ButtonChangeName.Enable = view.Price.IsAffordable);
        // The toggles must follow the order of the enum values, because the index is added to
        // COT_FREE.
        view.ToggleGroupOpenType.Bind(0, policy => view.BoolPrivate.Value = ClubOpenType.COT_FREE + policy == ClubOpenType.COT_HIDDEN);
        view.ToggleGroupMenu.Bind(0, index => ShowTab((ETab)index));
        ShowTab(ETab.kBasicSettings);
    }

    public override void Unload()
    {
        _money?.Dispose();
        // The text must be read before base.Unload, and only while showing, since View needs the
        // popup's proxy.
        if (IsShowing)
            _typedName = View.InputClubName.Text;
        base.Unload();
    }

    /// <summary>
    /// Both codes mean that the target is no longer in the club, which Kick and HandOver explain
    /// with their own messages.
    /// </summary>
    private static bool IsGone(ErrorCode code) => code is ErrorCode.EC_CLUB_NOT_A_MEMBER or ErrorCode.EC_CLUB_MEMBER_NOT_EXIST;

    private static void ShowErrorCode(ErrorCode code)
    {
        // Codes for which ComplaintOf returns no key fall back to the general error line.
        if (ComplaintOf(code) is { } key)
            Tell.Box(key);
        else
            ShowErrorCode1Line(code);
    }

    private void ShowTab(ETab tab)
    {
        if (!IsShowing)
            return;
        var view = View;
        view.BoolBasicSettings.Value = tab == ETab.kBasicSettings;
        view.BoolMembers.Value = tab != ETab.kBasicSettings;
        view.BoolMemberCount.Value = tab == ETab.kKickMember;
        (view.ListMembers.Value, view.BoolNoMembers.Value) = ([], false);
        // The settings are refilled on each tab change, so unsaved edits to the introduction or
        // policy are lost when the player switches tabs.
        view.Introduction.Show(_club().detail, ConfigGlobalTable.GetInt("Club:DetailMaxLength"), isCut: false);
        view.ToggleGroupOpenType.Select(_club().open_type - ClubOpenType.COT_FREE);
        view.BoolPrivate.Value = _club().open_type == ClubOpenType.COT_HIDDEN;
        if (tab == ETab.kBasicSettings)
            return;
        Server.SendCSSCClubMembers(new CSClubMembers(), reply =>
        {
            if (!Tell.Succeeded(reply.result) || ProxyRef != view)
                return;
            // Counts the leader, whom the list below leaves out: a club of 10 shows 9 rows.
            view.StringMemberCount.Value = GetMemberCountString(reply.members.Count, _club().max_member_count);
            // The leader is left out because they can neither remove themselves nor hand the club
            // to themselves.
            view.ListMembers.Value = [.. reply.members.Where(member => member.openid != reply.master_open_id)
                .Select(member => new ClubUserScrollItemData(member)
            {
                ClickedKick = tab == ETab.kKickMember ? AskToKick : null, ClickedHandOver = tab == ETab.kHandOverMaster ? AskToHandOver : null,
            })];
            view.BoolNoMembers.Value = view.ListMembers.Value.Count == 0;
        });
    }

    /// <summary>Loads the list again, unless the player has opened the settings before the reply arrived.</summary>
    private void ReloadMembers()
    {
        // The pattern reads as "not the settings tab, and call it tab", so ShowTab runs only for
        // the two member tabs.
        if (IsShowing && (ETab)View.ToggleGroupMenu.GetSelectedIndex() is not ETab.kBasicSettings and var tab)
            ShowTab(tab);
    }

    private void OnClickChangeClubName()
    {
        var name = View.InputClubName.Text;
        // The current name is passed too, so that the check can compare the new name with it.
        if (!CheckName(name, _club().name))
            return;
        SharedOkCancelMessagebox.Instance.Add("", I18N.Get("CLUB:MSG_CONFIRM_CHANGE_NAME"), () =>
            Change(new CSClubChangeInfo { name = name }, "CLUB:MSG_NAME_CHANGED"),
            optionalParam: new() { Prices = [new(RenameMoney, RenamePrice)] });
    }

    /// <summary>Sends only the values that the player has changed.</summary>
    private void OnClickSave()
    {
        var policy = ClubOpenType.COT_FREE + View.ToggleGroupOpenType.GetSelectedIndex();
        var text = View.Introduction.Text;
        // A null introduction stands for "unchanged". The policy is likewise assigned only if it
        // differs, so that ShouldSerializeopen_type tells whether it was set.
        var request = new CSClubChangeInfo { detail = text == _club().detail ? null : text };
        if (policy != _club().open_type)
            request.open_type = policy;
        // A changed introduction must pass the check, or nothing is sent, not even a changed
        // policy. If only the policy differs, it is sent without that check. If neither differs,
        // nothing happens.
        if (request.ShouldSerializedetail() ? CheckIntroduction(text) : request.ShouldSerializeopen_type())
            Change(request, "CLUB:MSG_CONTENT_CHANGED");
    }

    /// <summary>
    /// Shared by renaming and saving. The message uses the name from the reply, so after a rename
    /// it shows the new one.
    /// </summary>
    private void Change(CSClubChangeInfo request, string doneKey) => Server.SendCSSCClubChangeInfo(request, reply =>
    {
        if (reply.result != ErrorCode.EC_OK)
        {
            ShowErrorCode(reply.result);
            return;
        }
        Announce(doneKey, GetClubNameString(reply.name));
        _onChanged();
    });

    private void AskToKick(PbSimpleUserProfile member) => SharedOkCancelMessagebox.Instance.Add(
        I18N.Get("CLUB:WORD_KICK"), I18N.Format("CLUB:MSG_CONFIRM_KICK", TypedText.Plain(member.nickname)), () => Kick(member),
        optionalParam: new()
        {
            PrefersCancel = true, ActiveAdditionalMessage = true, AdditionalMessage = I18N.Format("CLUB:MSG_CONFIRM_KICK_WARN_REJOIN", RejoinDays),
        });

    private void Kick(PbSimpleUserProfile member) => Server.SendCSSCClubKickMember(new CSClubKickMember { open_id = member.openid }, reply =>
    {
        if (reply.result == ErrorCode.EC_OK)
            Announce("CLUB:MSG_KICK_SUCCESS", member.nickname, _club().name);
        else if (IsGone(reply.result))
            Tell.Box("CLUB:MSG_USER_ALREADY_LEAVE");
        else
            ShowErrorCode(reply.result);
        // Both reloads run after a failure too, because an error such as a member who has already
        // left means that the shown data is out of date.
        ReloadMembers();
        _onChanged();
    });

    private void AskToHandOver(PbSimpleUserProfile member) =>
        SharedOkCancelMessagebox.Instance.Add("", I18N.Format("CLUB_MSG_CONFIRM_HEAD_TRANSFER", TypedText.Plain(member.nickname)), () => HandOver(member),
            optionalParam: new() { PrefersCancel = true });

    private void HandOver(PbSimpleUserProfile member) => Server.SendCSSCClubDelegateTo(new CSClubDelegateTo { open_id = member.openid }, reply =>
    {
        if (reply.result == ErrorCode.EC_OK)
        {
            // The player is no longer the leader, so the popup closes before the caller reloads
            // the club. After a failure it stays open and only the member list is reloaded.
            Unload();
            _onChanged();
            return;
        }
        if (IsGone(reply.result))
            Tell.Box("CLUB:MSG_CANNOT_CHANGE_LEADER_MEMBER_LEFT");
        else
            ShowErrorCode1Line(reply.result);
        ReloadMembers();
    });
}

public sealed class ProxyData_Club_PopupManage : ProxyData
{
    public readonly ToggleGroupField ToggleGroupMenu = new(), ToggleGroupOpenType = new();
    public readonly ButtonField ButtonClose = new(), ButtonChangeName = new(), ButtonSave = new();
    public readonly BoolField BoolBasicSettings = new(), BoolMembers = new(), BoolMemberCount = new(), BoolNoMembers = new(), BoolPrivate = new();
    public readonly StringField StringMemberCount = new();
    public readonly ItemDataListField ListMembers = new();

    /// <summary>
    /// Assigned from outside before Open, which uses them without a null check.
    /// </summary>
    public JOVInputField InputClubName = null!;
    public LimitedTextEditor Introduction = null!;
    public PriceTag Price = null!;
}
