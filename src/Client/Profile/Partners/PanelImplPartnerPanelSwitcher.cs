using Kiv.Client.Platform;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;

namespace Kiv.Client.Profile;

/// <summary>
/// The partner tab. It requests the state of the partnership, and shows one of three pages. After every change it requests the state again.
/// </summary>
public sealed class PanelImplPartnerPanelSwitcher() : ProfilePanelImplBase(UISlotType.kUndefined)
{
    private Lifetime _page = new();
    private ProfilePanelImplBase? _shown;

    public override void OnProfileChanged() => _shown?.OnProfileChanged();

    protected override void Begin()
    {
        Life.Add(() => _page.Dispose());
        Life.Follow(DataManager.User.CustomData.PartnerChanged, _ => ReloadPanel());
        Life.Follow(DataManager.Profiles.ServerData.LastReceivedSendFlower, OnSentFlowers);
        Life.Follow(DataManager.Mail.ServerData.MailNotification, OnMail);
        ReloadPanel();
    }

    /// <summary>
    /// Reloads the tab, because the server sends a mail for everything that the other player does. Does nothing while a popup is open,
    /// because the popup would close.
    /// </summary>
    private void OnMail(SCMailNotification mail)
    {
        if (mail.mailbox_type == MailboxType.MBT_SYSTEM && _shown != null && !UISceneManager.HasPopupAbove(Window))
            ReloadPanel();
    }

    /// <summary>Flowers for the partner can raise the partnership's level, so reload the tab.</summary>
    private void OnSentFlowers(SCSendFlower reply)
    {
        if (reply.partner_exp_delta > 0 && (IsMyProfile || DataManager.Profiles.CustomData.LastUserSentFlower == LoginId))
            ReloadPanel();
    }

    private void ReloadPanel()
    {
        _page.Dispose();
        _shown = null;
        if (!UISceneManager.IsTutorialRunning())
            OfferwallWrapper.RequestContent("enter_patner");
        PopupImplBecamePartner.TryShowBecamePartner(LoginId, _page = new(), reply =>
        {
            if (reply.result != ErrorCode.EC_OK)
            {
                ShowError(reply.result);
                return;
            }
            var reload = Life.Guard(ReloadPanel);
            ProfilePanelImplBase page = reply.partner_info is { } pair ? new PanelImplPartnerCoupled(pair, reload)
                : IsMyProfile ? new PanelImplPartnerDecoupledMine(reply, reload) : new PanelImplPartnerDecoupledOthers(reply.send_propose, reload);
            _page.Add(page.Unload);
            (_shown = page).Load(Window);
        }, null);
    }
}

/// <summary>The base class of the three pages in the partner tab.</summary>
public abstract class PartnerPage(UISlotType slot) : ProfilePanelImplBase(slot)
{
    protected static int ProposalDays => ConfigGlobalTable.GetInt("Partner:RequestMessageLifetime");

    protected static void OpenEncyclopedia() => StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kSocial);

    protected static string About(string key, PbPartnerProfile player) => I18N.Format(key, TypedText.Plain(player.nickname));

    protected static void CancelPropose(SCShowPartner.ProposeInfo proposal, Action reload) => Server.SendRequestCancelPropose(() =>
    {
        Tell.Words(About("PARTNER:MSG_REQUEST_CANCEL_SUCCESSFUL", proposal.profile));
        reload();
    }, code => Outdated(code, reload));

    /// <summary>Shows the error and reloads the tab. The proposal has expired, or the other player has already changed it.</summary>
    protected static void Outdated(ErrorCode code, Action reload)
    {
        ShowError(code);
        reload();
    }

    protected PopupImplRequestPartner AskFor(string loginId, PlayerCardInfo player) =>
        Life.Own(new PopupImplRequestPartner(loginId, player, Window.OpenMoneyShop));
}
