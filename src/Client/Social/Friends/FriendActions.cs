/*
 * Checks whether an action on another player is possible, then passes it to the lobby or the
 * server. The checks themselves tell the user why an action is refused, so the methods can simply
 * return. IsReachable includes IsRegistered and also needs a visible profile; actions that work
 * with a private profile use IsRegistered alone or no check.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Menus;

namespace Kiv.Client.Social;

/// <summary>The actions of the buttons on a friend's row.</summary>
internal static class FriendActions
{
    /// <summary>
    /// Appears in the message after bookmarking and in the count above the lists, with 10 as the
    /// fallback.
    /// </summary>
    public static int MostFavourites => ConfigGlobalTable.GetInt("Friend:MaxFavoriteUserCount", 10);

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private static GameStageLobby Lobby => GameStageLobby.Instance;

    public static void OnProfileClicked(FollowFriendInfo friend)
    {
        if (IsReachable(friend))
            Lobby.OpenProfile(friend.OpenID, friend.NickName);
    }

    public static void OnClickFollow(FollowFriendInfo friend)
    {
        if (IsReachable(friend))
            StageImplAddFriend.CSFollowFriend(friend.OpenID);
    }

    /// <summary>
    /// There is no check here, so players who are unregistered or hide their profile can still be
    /// unfollowed.
    /// </summary>
    public static void OnClickUnFollow(FollowFriendInfo friend) => Server.SendCSUnFollow(new CSUnFollowUser { open_id = friend.OpenID });

    public static void OnChatClicked(FollowFriendInfo friend)
    {
        if (IsReachable(friend))
            Lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenChatFriends, new FriendChatCommandArgs(friend));
    }

    public static void OnSendFlower(FollowFriendInfo friend)
    {
        // Comes before the other checks, so that users get this message for their own row whatever
        // their profile settings are.
        if (DataManager.User.IsMe(friend.OpenID))
            Tell.Line("COMMON:MSG_CANNOT_GIFT_SELF");
        else if (IsReachable(friend))
            Lobby.OpenPresentFlower(friend.OpenID);
    }

    public static void OnTansitionPresentShop(FollowFriendInfo friend)
    {
        if (!IsRegistered(friend))
            return;
        Lobby.Shops.OpenShop(new StOpenShopData(EShopMode.kPresentShop, ShopTableEnums.ECategory.kSet)
        {
            Command = new BaseShopCommand(EShopCommandType.kPresentPopup, [], friend.OpenID),
        });
    }

    public static void SetBookmark(FollowFriendInfo friend, bool isFavourite, Action onChanged)
    {
        if (!IsRegistered(friend))
            return;
        Server.SendCSSCFavouriteFriend(new CSFavouriteFriend { target_open_id = friend.OpenID, is_favourite = isFavourite }, reply =>
        {
            if (!Tell.Succeeded(reply.result))
                return;
            if (isFavourite)
                Tell.Words(I18N.Format("COMMON:MSG_ADDED_MARKEDFRIEND", TypedText.Plain(friend.NickName), MostFavourites));
            // Reached only after a successful reply. The new state must be set before the
            // callback, which redraws the list from IsFavourite.
            friend.SetFavourite(isFavourite);
            onChanged();
        });
    }

    public static void OpenProfile(SCFriendsSocialActions.SocialAction action, EProfileTab tab) =>
        Lobby.Screens.Open(ELobbyScreen.kProfile, new PlayerCommandArgs(action.open_id, action.nickname) { Tab = tab });

    private static bool IsRegistered(FollowFriendInfo friend)
    {
        if (friend.PlayerStatus == PlayerStatus.PS_UNREGISTERED)
            Tell.Line("EC_USER_UNREGISTERED", isModal: false);
        return friend.PlayerStatus != PlayerStatus.PS_UNREGISTERED;
    }

    private static bool IsReachable(FollowFriendInfo friend)
    {
        // Ends here for an unregistered player, so that a second message about a private profile
        // doesn't follow the first.
        if (!IsRegistered(friend))
            return false;
        if (!friend.CanShowProfile)
            Tell.Line("PROFILE:MSG_PRIVATE_PROFILE_PLAYER");
        return friend.CanShowProfile;
    }
}
