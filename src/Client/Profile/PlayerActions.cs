using Kiv.Client.Chat;
using Kiv.Client.Lobby;
using Kiv.Client.Social;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Tables.Menus;

namespace Kiv.Client.Profile;

/// <summary>Actions that the player can do with another player, in the profile window and on the small card.</summary>
public static class PlayerActions
{
    private static KivGameServerManager Server => KivGameServerManager.Instance;

    /// <summary>Opens the small card. Does nothing in stages that have none.</summary>
    public static void OpenMiniProfile(this GameStage stage, string loginId) =>
        stage.GetStageImpl<StageImplMiniUserInfo>()?.Open(new StMiniProfileOpenParam(loginId, [], -1));

    /// <summary>Opens the whole profile in the main lobby, and the small card in other stages.</summary>
    public static void OpenProfileOrCard(this GameStage stage, string loginId, string nickname)
    {
        if (stage is GameStageLobby lobby)
            lobby.OpenProfile(loginId, nickname);
        else
            stage.OpenMiniProfile(loginId);
    }

    /// <summary>
    /// Makes a button open the small card of a player in a room or match. Computer players have no card, and tutorials show none.
    /// </summary>
    public static void LeadTo(this ProxyData.ButtonField button, PlayerSlotData player)
    {
        var stage = GameStageContainer.Instance.CurrentStageComponent;
        button.Enable = !player.State.IsAI && stage?.GetStageImpl<StageImplMiniUserInfo>() != null;
        button.Value = () => stage?.OpenMiniProfile(player.OpenId);
    }

    public static void OpenFlowers(this GameStage stage, PbUserProfile player) =>
        stage.GetStageImpl<StageImplPresentFlower>()?.Open(
            new LobbyRequest(ELobbyCommandType.kUndefined, new PlayerCommandArgs(player.openid, player.nickname)));

    /// <summary>Whether the stage has a chat. The results of a match that the player has only watched have none.</summary>
    public static bool HasChat(this GameStage stage) => stage.GetStageImpl<StageImplChatWindow>() is { Visit: not null };

    public static void OpenPrivateChat(this GameStage stage, PbUserProfile player) =>
        stage.GetStageImpl<StageImplChatWindow>()?.OpenPrivateChat(player.ToFriendInfo());

    public static FollowFriendInfo ToFriendInfo(this PbUserProfile player) => FriendOf(player.openid) ?? new FollowFriendInfo(new PbSimpleUserProfile
    {
        openid = player.openid, nickname = player.nickname, level = player.level, gender = player.gender, status = player.status, can_show_profile = true,
        profile_image_idx = player.profile_image_idx, profile_border = player.profile_border, uploaded_picture_url = player.uploaded_picture_url,
    }, null);

    /// <summary>The player's data as a friend; null if the user doesn't follow them.</summary>
    public static FollowFriendInfo? FriendOf(string loginId) =>
        DataManager.Friend.IsGameFriend(loginId) ? DataManager.Friend.GetFriendList(FriendsData.EFriendType.kGameFriend).Find(one => one.OpenID == loginId)
            : null;

    public static bool IsBlocked(string loginId) => DataManager.Preferences.ServerData.ChatUserBlacklist.Value.ContainsKey(loginId);

    public static string BlockText(string loginId) => I18N.Get(IsBlocked(loginId) ? "SETTINGS:WORD_UNBLOCK" : "COMMON:WORD_BLOCK_CHAT");

    /// <summary>Blocks or unblocks a player. Asks for a confirmation before it blocks.</summary>
    /// <param name="onAnswer">Tells the player of the result. If their list is full, the request itself has already done so.</param>
    public static void SwitchBlock(string loginId, Lifetime asker, Action<ErrorCode, bool> onAnswer)
    {
        if (IsBlocked(loginId))
        {
            Server.SendCSSCClearIgnoreUser(new() { target_open_id = loginId }, reply => onAnswer(reply.result, false));
            return;
        }
        asker.Confirm("COMMON:WORD_BLOCK_CHAT", I18N.Get("PROFILE:MSG_CONFIRM_BLOCK"),
            () => Server.SendCSSCSetIgnoreUser(new() { target_open_id = loginId }, reply =>
            {
                if (reply.result != ErrorCode.EC_FULL_IGNORE_LIST)
                    onAnswer(reply.result, true);
            }));
    }

    public static PlayerPicture Picture(this PbUserProfile player) =>
        new(player.profile_image_idx, player.profile_border, player.platform_picture ?? "", player.uploaded_picture_url ?? "");

    public static PlayerPicture Picture(this PbPartnerProfile player) =>
        new(player.profile_image, player.profile_border, player.profile_picture ?? "", player.uploaded_picture_url ?? "");

    public static PlayerCardInfo Card(this PbPartnerProfile player) =>
        new(player.nickname, player.level, player.Picture()) { Gender = player.gender, IsComputer = ComputerAccount.Is(player.open_id) };

    /// <summary>The address of the player's picture; null if it is one of the game's own pictures.</summary>
    public static string? GetProfileImageUrl(this PbUserProfile player) => (player.profile_image_idx switch
    {
        ProfileImageManager.UploadedPictureIndex => player.uploaded_picture_url,
        ProfileImageManager.PlatformPictureIndex => player.platform_picture,
        _ => null,
    }).ReplaceIfNullOrEmpty(null);
}

/// <summary>
/// The buttons for following and unfollowing a player, with the seconds until the next click is allowed: <c>use
/// UI/Profile/Parts/follow</c>.
/// </summary>
public sealed class FollowButtons
{
    public readonly ProxyData.ButtonField FollowButton = new(), UnFollowButton = new();
    public readonly ProxyData.BoolField FollowActive = new(), UnFollowActive = new();
    public readonly ProxyData.StringField TimerString = new();
    private string _loginId = "";

    public void Bind(string loginId)
    {
        _loginId = loginId;
        FollowButton.Value = () => StageImplAddFriend.CSFollowFriend(loginId);
        UnFollowButton.Value = () => KivGameServerManager.Instance.SendCSUnFollow(new CSUnFollowUser { open_id = loginId });
    }

    public void Refresh()
    {
        var wait = StageImplFriendBase.GetFollowAvailable(_loginId);
        FollowActive.Value = !(UnFollowActive.Value = DataManager.Friend.IsGameFriend(_loginId));
        FollowButton.Enable = UnFollowButton.Enable = wait == 0 && !DataManager.User.IsMe(_loginId);
        TimerString.Value = wait > 0 ? $"{wait}" : "";
    }
}
