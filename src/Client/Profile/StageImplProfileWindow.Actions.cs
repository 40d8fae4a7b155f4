/*
 * Binds the buttons around the profile's panels and keeps their state current. BindActions runs
 * once for each shown profile, after Show has set the view, the profile and a new lifetime. It
 * also starts OfferOutfit and BindCostumePoints, and ends with the first RefreshActions, which
 * UpdateImpl then repeats while the window is visible. Popups, the tooltip and the shop routine
 * hang on _life and end with the window.
 */
using System.Collections;
using Kiv.Client.Shops;
using Kiv.Tables.Economy.Shops;
using Kiv.Client.Social;
using Kiv.Client.Widgets;

namespace Kiv.Client.Profile;

// The buttons in the window's frame.
public sealed partial class StageImplProfileWindow
{
    /// <summary>
    /// Leads to the small card and not to another full profile, so the window keeps its player. The
    /// figures and the flower list use this as their click handler.
    /// </summary>
    public void OpenOtherProfile(string loginId, string nickname = "") => Stage.OpenMiniProfile(loginId);

    public void OpenEnlargedProfileImagePopup()
    {
        // Without an image address there is nothing to enlarge, so the click does nothing.
        if (Profile.GetProfileImageUrl() != null)
            _life.Own(new PopupImplEnlargedProfileImage()).Open(Profile);
    }

    private void BindActions()
    {
        _view.ShowActionButtonsMyProfile.Value = IsMyProfile;
        _view.ShowActionButtonsOthersProfile.Value = !IsMyProfile;
        _view.Follow.Bind(LoginId);
        _view.BlockChatButton.Value = () => PlayerActions.SwitchBlock(LoginId, _life, static (result, isBlocked) =>
        {
            if (result == ErrorCode.EC_OK)
                Tell.Line(isBlocked ? "PROFILE:MSG_BLOCK_SUCCESS" : "COMMON:MSG_UNBLOCK_SUCCESSFUL");
            else
                Tell.Box(result);
        });
        _view.OpenPresentFlowerPopup.Value = () => Stage.OpenFlowers(Profile);
        _view.OneToOneChatButton.Value = () => Stage.OpenPrivateChat(Profile);
        _view.OneToOneChatButton.Enable = Stage.HasChat();
        _view.OpenFlowerHistoryPopup.Value = () => _life.Own(new PopupImplFlowerList { OpenProfilePopup = OpenOtherProfile }).Open(LoginId);
        _view.ModifyUserInfoButton.Value = () => Stage.GetStageImpl<StageImplModifyUserInfo>()?.Open(OpenMoneyShop);
        _view.ModifyUserInfoButton.Refused = static () => Tell.Line("PROFILE:MSG_ONLY_IN_LOBBY", isModal: false);
        _view.ModifyUserInfoButton.Enable = Lobby != null;
        // Unlike the buttons for the name and the show room, this one isn't tied to the lobby.
        // Elsewhere the popup gets null in place of the shop.
        _view.ChangeProfileImageButton.Value = () => _life.Own(new PopupImplChangeProfileImage()).Open(Lobby is { } lobby ? lobby.Shops.OpenShop : null);
        // The "!" relies on RefreshActions, which enables the button only if FriendOf finds a
        // mutual friend.
        _view.PresentCostumeButton.Value = () => FriendActions.OnTansitionPresentShop(PlayerActions.FriendOf(LoginId)!);
        _view.PresentCostumeButton.Refused = () => Tell.Line(Lobby == null ? "PROFILE:MSG_ONLY_IN_LOBBY" : "GIFT:MSG_ONLY_FRIENDS", isModal: false);
        _view.OpenShowRoom.Value = () => Stage.GetStageImpl<StageImplShowRoom>()?.Open(new ShowRoomVisit(LoginId));
        _view.OpenShowRoom.Refused = static () => Tell.Line("PROFILE:MSG_ONLY_IN_LOBBY", isModal: false);
        _view.OpenShowRoom.Enable = Lobby != null;
        _view.BuyCostumeButton.Value = () => OutfitPurchase.Open(Profile.current_character, _life);
        _view.BuyCostumeButton.Refused = static () => Tell.Line("PROFILE:MSG_OUTFIT_NOT_SOLD", isModal: false);
        OfferOutfit();
        // The window for the name isn't owned by _life, so it has to be closed explicitly together
        // with this one.
        _life.Add(() => Stage.GetStageImpl<StageImplModifyUserInfo>()?.Close());
        BindCostumePoints();
        RefreshActions();
    }

    /// <summary>
    /// Enables the button for buying the character's clothes. Also updates the shop's table, which may have changed since the login.
    /// </summary>
    private void OfferOutfit()
    {
        // The routine below resumes later, so it works with the view and the profile of this call
        // and not with what the fields hold by then.
        var (view, profile) = (_view, Profile);
        // Uses the table at hand, so the button has a state at once. In the lobby the routine sets
        // it again after the update.
        view.BuyCostumeButton.Enable = OutfitPurchase.ProductsOf(profile.current_character).Count > 0;
        // Stopping the routine with the lifetime keeps it from writing to a view that Close has
        // unloaded.
        if (Lobby != null)
            _life.Add(Stage.StartRoutine(Update()).Stop);

        IEnumerator Update()
        {
            yield return StageImplShop.UpdateTable(ShopTable.Get());
            view.BuyCostumeButton.Enable = OutfitPurchase.ProductsOf(profile.current_character).Count > 0;
        }
    }

    private void BindCostumePoints()
    {
        // The tooltip has a slot of its own, because the panels would cover it in the frame.
        var tooltip = KivUIs.Instance.Open<ProxyData_GameControl_CostumePointTooltip>(UISlotType.kProfile_Panel_CostumePointTooltip);
        // The tooltip is opened apart from the frame, so unloading the frame wouldn't remove it.
        _life.Add(tooltip.Unload);
        // Without social data the counts come from an empty object, and the label below becomes an
        // empty text.
        var count = Profile.social_data?.costume_count ?? new();
        _view.CostumePointLabel.Value = $"{Profile.social_data?.total_costume_point}";
        tooltip.CostumeCountS.Value = Of(count.s_grade);
        tooltip.CostumeCountA.Value = Of(count.a_grade);
        tooltip.CostumeCountB.Value = Of(count.b_grade);
        tooltip.CostumeCountC.Value = Of(count.c_grade);
        tooltip.CostumeCountD.Value = Of(count.d_grade);
        _view.CostumePointButton.OnPointerHold = () =>
        {
            tooltip.ShowCostumePointTooltip.Value = true;
            SharedTooltip.SetTooltipPosition(tooltip, tooltip.TransformField);
        };
        _view.CostumePointButton.OnPointerRelease = () => tooltip.ShowCostumePointTooltip.Value = false;

        static string Of(long number) => I18N.Format("COMMON:WORD_COUNT", number);
    }

    /// <summary>
    /// Repeated at each update, because these values change while the window is open: a reply can
    /// replace Profile, and the player can follow or block.
    /// </summary>
    private void RefreshActions()
    {
        _view.Title.Value = Profile.nickname;
        _view.Follow.Refresh();
        _view.BlockingChatButtonTextString.Value = PlayerActions.BlockText(LoginId);
        // A player whom FriendOf doesn't find gives null, which isn't true, so the button stays
        // disabled.
        _view.PresentCostumeButton.Enable = Lobby != null && PlayerActions.FriendOf(LoginId)?.FollowStatus.IsEachOtherFriend() == true;
    }
}
