/*
 * Connects the lobby's top bar to the player's data. The constructor sets the fixed state of the
 * bar, binds the buttons and the menu, and registers with the lobby the data whose changes call
 * for a refresh. Refresh then copies the current values into the bar, and ShowFace and
 * SetLevelGuideRewardInfo do the parts that need a choice or a download. The bar comes from the
 * lobby and isn't created here, so Dispose ends the download, switches parts of the bar off and
 * inactivates it.
 */
using Kiv.Client.Launch;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Tables;
using Kiv.Tables.Economy;
using Kiv.Tables.Economy.Growth;
using Kiv.Tables.Economy.Quests;
using Kiv.Tables.Menus;

namespace Kiv.Client.Lobby;

/// <summary>Fills the top bar in the lobby: the player, the money, the next level's reward, the mail, the chat and the menu.</summary>
internal sealed class LobbyTopBar : ILobbyPart
{
    /// <summary>
    /// Drives both the registration in BindMoney and the amounts written in Refresh, so a money
    /// added here gets both. A shop button needs a further entry in BindMoney.
    /// </summary>
    private static readonly EMoneyType[] Moneys =
    [
        EMoneyType.kVirir, EMoneyType.kCash, EMoneyType.kDiamond,
        EMoneyType.kSuperSkillPowder, EMoneyType.kCharacterPowder, EMoneyType.kCorePowder, EMoneyType.kPetPowder,
    ];

    private readonly GameStageLobby _lobby;
    private readonly ProxyData_TopUserInfo _bar;
    /// <summary>
    /// Null until ShowFace has run once, so the first comparison fails and the first picture is
    /// requested.
    /// </summary>
    private (int Index, string Platform, string Uploaded)? _shownFace;
    /// <summary>
    /// Starts at -1 so that border 0 also counts as a change and is drawn the first time.
    /// </summary>
    private int _shownBorder = -1;
    private IDisposable? _download;

    public LobbyTopBar(GameStageLobby lobby)
    {
        (_lobby, _bar) = (lobby, lobby.TopUserInfo);
        UISlotType.kGlobal_TopUserInfo.Activate();
        _bar.SetAsLobbyMode(lobby.OnUIBackStage);
        _bar.GameSettingButtonActive.Value = false;
        _bar.ActiveLeagueMark.Value = false;
        _bar.MenuPopupActive.Value = false;
        _bar.MenuButtonActive.Value = true;
        BindButtons();
        BindMenu();
        foreach (var money in Moneys)
            BindMoney(money);
        lobby.RefreshOn(Me.Exp);
        lobby.RefreshOn(Me.Nickname, Me.ProfileUrl, Me.UploadedPictureUrl);
        lobby.RefreshOn(Me.ProfileImageIndex, Me.ProfileBorderImageIndex);
        lobby.RefreshOn(DataManager.User.CustomData.NewProfileBoxBorders);
        lobby.RefreshOn(DataManager.Profiles.CustomData.ReceivedNewDataTimestamp);
        lobby.RefreshOn(DataManager.Profiles.CustomData.AnyAvailableAchievementRewardForMe);
        lobby.RefreshOn(DataManager.Quest.CustomData.MainQuestContext);
        lobby.RefreshOn(Invitations);
    }

    private static UserData.ServerDataDef Me => DataManager.User.ServerData;
    private static DataField<List<InvitationInfo>> Invitations => DataManager.Invitations.CustomData.CachedInvitationList;

    /// <summary>Takes over changes that arrived with the profile but not with the login.</summary>
    public static void RefreshTopUserInfoFromProfile(PbUserProfile profile)
    {
        Take(Me.Nickname, profile.nickname);
        Take(Me.ProfileImageIndex, profile.profile_image_idx);
        // A missing address becomes an empty string, so a profile without a picture equals a field
        // that already holds "" and causes no write.
        Take(Me.ProfileUrl, profile.platform_picture ?? "");
        Take(Me.UploadedPictureUrl, profile.uploaded_picture_url ?? "");
        Take(Me.ProfileBorderImageIndex, profile.profile_border);

        static void Take<T>(DataField<T> field, T value)
        {
            // Skipping equal values keeps an unchanged profile from writing to fields that the bar
            // has registered for refreshes.
            if (!Equals(field.Value, value))
                field.Value = value;
        }
    }

    public void Refresh()
    {
        var screens = _lobby.Screens;
        _bar.MailButtonActive.Value = screens.Has(ELobbyScreen.kMail);
        _bar.ChatButtonActive.Value = screens.Has(ELobbyScreen.kChat);
        _bar.InvitationCenterButtonActive.Value = screens.Has(ELobbyScreen.kInvitationCenter);
        _bar.OptionButtonActive.Value = screens.Has(ELobbyScreen.kPreferences);
        _bar.EnableBlockMoneyShop.Value = !ShopEntrances.IsShopAvailable;
        _bar.ProfileBlockedActive.Value = !DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_PROFILE);
        // Runs before the pause check, so the face, the tags and the button states stay current
        // during a pause. The name, level, experience, money and next reward keep their old values
        // until a refresh after the pause.
        ShowFace();
        if (_lobby.IsPausedUpdatingTopUserInfo)
            return;
        _bar.Nickname.Value = Me.Nickname;
        _bar.Level.Value = I18N.Format("COMMON:WORD_LV", Me.Level.Value);
        _bar.ClassSprtite.Value = UIResourceWrapper.LoadClassSprite(Me.Level);
        // Falls back to 1 when there is no experience table to ask.
        _bar.UserLvExpSlider.Value = UserExpTable.Get()?.GetProgress(Me.Level, (int)Me.Exp.Value) ?? 1;
        foreach (var money in Moneys)
            _bar.GetMoneyInfo(money).Text.Value = $"{DataTableWrapper.GetMoneyQuantity(money)}";
        _bar.NextRewardActive.Value = screens.Has(ELobbyScreen.kLevelGuide);
        // Reads back the flag set just above, so the quest search is skipped when the level guide
        // doesn't exist.
        if (_bar.NextRewardActive)
            SetLevelGuideRewardInfo();
    }

    public void Dispose()
    {
        _download?.Dispose();
        _bar.OnClickProfile.Value = null;
        _bar.ShowMail.Enable = false;
        _bar.OnClickOption.Enable = false;
        _bar.MenuButtonActive.Value = _bar.MenuPopupActive.Value = false;
        _bar.Inactivate();
    }

    /// <summary>
    /// Goes from the level to its row in the growth guide, and from there to the quest in
    /// LevelupQuestID. Gives null when the table or the row is missing, so callers must allow for
    /// gaps between levels.
    /// </summary>
    private static QuestsTable.QuestsData? GetMainQuestData(int level) =>
        GrowthGuideLevelTable.Get()?.Rows.FirstOrDefault(row => row.Level == level) is { } guide ? QuestsTable.GetTableRow(guide.LevelupQuestID) : null;

    private void BindButtons()
    {
        _bar.ShowMail.Enable = _bar.ShowInvitationCenter.Enable = _bar.OnClickChat.Enable = _bar.OnClickOption.Enable = true;
        _bar.ShowMail.Value = () => _lobby.OnNoticeBoardSentCommand(ELobbyCommandType.kOpenMailbox);
        _bar.ShowInvitationCenter.Value = () => _lobby.Screens.Open(ELobbyScreen.kInvitationCenter);
        _bar.OnClickChat.Value = () => _lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenChatFriends);
        _bar.OnClickProfile.Value = () => _lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenMyProfile);
        _bar.LevelGuideButton.Value = () => _lobby.ExecuteLobbyCommand(ELobbyCommandType.kOpenLevelGuide);
    }

    private void BindMenu()
    {
        _bar.OnClickMenuButton.Value = () => _bar.MenuPopupActive.Value = !_bar.MenuPopupActive;
        // Must be set before the entries below are bound. Entry and SocialPages.Bind read this
        // action at once and build it into their buttons, so an entry bound earlier would open its
        // page but leave the menu open.
        _bar.MiniPopupMenu.Value = () => _bar.MenuPopupActive.Value = false;
        _bar.EncyclopediaButtonActive.Value = _bar.NoticeBoardButtonActive.Value = _bar.QuitButtonActive.Value = true;
        Entry(_bar.OnClickOption, () => _lobby.Screens.Open(ELobbyScreen.kPreferences));
        Entry(_bar.OnClickEncyclopediaButton, static () => StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kHowToPlay));
        Entry(_bar.OnClickNoticeBoardButton, () => _lobby.GetStageImpl<StageImplBoardNotice>()?.Open(null));
        Entry(_bar.OnClickQuit, static () => new PopupImplQuitApplication().Open<ProxyData>());
        SocialPages.Bind(SocialPages.Videos, _bar.KivMTVButtonActive, _bar.OnClickKivMTVButton, _bar.MiniPopupMenu);
        SocialPages.Bind(SocialPages.News, _bar.FaceBookButtonActive, _bar.OnClickFaceBookButton, _bar.MiniPopupMenu);
        SocialPages.Bind(SocialPages.Community, _bar.CafeButtonActive, _bar.OnClickCafeButton, _bar.MiniPopupMenu);

        // Adding delegates keeps their order: the menu closes first, then the target opens.
        void Entry(ProxyData.ButtonField button, Action open) => button.Value = _bar.MiniPopupMenu.Value + open;
    }

    private void BindMoney(EMoneyType money)
    {
        _lobby.RefreshOn(DataManager.User.GetMoneyByType(money)!);
        // Only these three open the money shop. The powders just show their amount.
        if (money is EMoneyType.kVirir or EMoneyType.kCash or EMoneyType.kDiamond)
            _bar.GetMoneyInfo(money).Button.Value = () => _lobby.Shops.OpenMoneyShop(money);
    }

    private void ShowFace()
    {
        var profiles = DataManager.Profiles;
        // Either reason is enough: an achievement reward to claim, or at least one timestamp above
        // zero.
        _bar.ShowNewTagOnProfileImage.Value = profiles.CustomData.AnyAvailableAchievementRewardForMe
            || profiles.CustomData.ReceivedNewDataTimestamp.Value.Values.Any(time => time > 0);
        if (_shownBorder != Me.ProfileBorderImageIndex)
            _bar.ProfileBorderImage.Identifier = _shownBorder = Me.ProfileBorderImageIndex;
        var face = (Me.ProfileImageIndex.Value, Me.ProfileUrl.Value, Me.UploadedPictureUrl.Value);
        if (face == _shownFace)
            return;
        // Stored before the request starts, so refreshes during the download see the same face and
        // don't request it again. A changed index or address disposes the old request and starts a
        // new one.
        _shownFace = face;
        _download?.Dispose();
        // A null texture leaves the picture that is already shown.
        _download = ProfileImageManager.Instance.GetMyProfileImage(texture => _bar.ProfileImage.Value = texture ?? _bar.ProfileImage.Value);
    }

    /// <summary>
    /// Shows a level reward that the player can claim. If there is none, shows what the next level unlocks, or else its reward.
    /// </summary>
    private void SetLevelGuideRewardInfo()
    {
        var quests = DataManager.Quest.CustomData.MainQuestContext.Value;
        // Searches from level 1 upwards and stops at the first hit, so the oldest open reward
        // comes first. At level 5 with rewards open for levels 3 and 4, level 3 is shown.
        var waiting = Enumerable.Range(1, Me.Level).Select(GetMainQuestData).FirstOrDefault(quest => quest != null && quests.CanGetQuestReward(quest.ID));
        var opening = waiting != null ? null : ContentsUnlockTable.GetDefault().GetUnlockContentsByLevel(Me.Level + 1).FirstOrDefault();
        var icon = _bar.NextRewardControlHolder.ClearedIcon();
        _bar.NextRewardRedDotActive.Value = waiting != null;
        // An unlock decides alone: if its sprite path is empty, the reward is hidden and the quest
        // isn't tried. At level 5 with nothing to claim, an unlock at level 6 shows its sprite.
        // Without one, the first reward item of the level 6 quest is shown, and without that quest
        // nothing is.
        _bar.ActiveNextReward.Value = opening != null ? opening.Spritepath != "" && icon.SetUnlockContentsItem(JOVResources.Load<Sprite>(opening.Spritepath))
            : (waiting ?? GetMainQuestData(Me.Level + 1)) is { } paying && icon.SetItem(paying.RewardItemID1, paying.RewardCount1, showIconOnly: true);
    }
}
