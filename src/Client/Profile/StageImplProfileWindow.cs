/*
 * Loads a player's social profile and shows it in a frame with one panel at a time. Open turns its
 * context into a ProfileVisit and sends the request; the reply runs Show, which closes the
 * previous profile, enters the history or registers a popup, opens the frame, follows the data and
 * calls BindActions and FocusPanel. Later replies and notifications change Profile and pass the
 * change on to the current panel. Close ends the request, the panel, the subscriptions and the
 * frame, and Leave also steps back in the history. The visit object carries the tab and the
 * history mark between these steps.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Economy;
using Kiv.Tables.Menus;
using static Kiv.Client.Stages.StageEnum;

namespace Kiv.Client.Profile;

/// <summary>
/// The profile of any player. It shows their character and buttons, and one panel at a time below two rows of tabs. In the lobby it is part
/// of the history. In rooms, in the plaza and at the results it is a popup, because these stages can end while it is open.
/// </summary>
[LobbyScreen(ELobbyScreen.kProfile), ScreenOf(kPlaza), ScreenOf(kGameScoreResult)]
[ScreenOf(kMatchingRoom), ScreenOf(kScoringMatchingRoom), ScreenOf(kCustomMatchingRoom), ScreenOf(kSurvivalMatchingRoom)]
public sealed partial class StageImplProfileWindow : StageImpl, IClosePopup
{
    /// <summary>
    /// The length to which OnSentFlowers cuts the list of senders after adding the player to it.
    /// </summary>
    private const int MostSenders = 8;

    /// <summary>
    /// The first tab of each primary group, in rising order. FocusPanel derives a group's range
    /// from one start to the next, so the tabs of a group must be neighbours in ESubTabs.
    /// </summary>
    private static readonly ESubTabs[] Starts = [ESubTabs.kSocialProfile, ESubTabs.kGameProfile, ESubTabs.kAchievement];

    /// <summary>
    /// Indexed by the number of an ESubTabs value, so both must keep the same order. The entries
    /// are factories, because FocusPanel unloads the old panel and creates a new one each time.
    /// </summary>
    private static readonly (string Name, Func<ProfilePanelImplBase> Create)[] Panels =
    [
        ("PROFILE:WORD_SOCIAL_PROFILE", () => new PanelImplSocialProfile()),
        ("PROFILE:WORD_SOCIAL_BULLETIN", () => new PanelImplMessageBoard()),
        ("PARTNER:WORD_PARTNER", () => new PanelImplPartnerPanelSwitcher()),
        ("PROFILE:WORD_GAME_PROFILE", () => new PanelImplGameProfile()),
        ("PROFILE:WORD_MATCH_STATS", () => new PanelImplMatchStatistics()),
        ("PROFILE:WORD_MATCH_HISTORY", () => new PanelImplMatchRecords()),
        ("PROFILE:WORD_MATCH_REPLAY", () => new PanelImplReplay()),
        ("COMMON:WORD_ACHIEVEMENT", () => new PanelImplAchievements()),
        ("COMMON:WORD_HONOUR", () => new PanelImplHonourList()),
        ("COMMON:WORD_LADDER_HISTORY", () => new PanelImplLadderRecords()),
    ];

    private ProxyData_Profile_FrameWnd _view = null!;
    private ProfileVisit _visit = new("");
    private ProfilePanelImplBase? _panel;
    private Lifetime _life = new();
    /// <summary>
    /// Holds either the pending profile request or the delayed step back that Fail arranges.
    /// Disposing it in Open or Close drops whichever is waiting.
    /// </summary>
    private IDisposable? _request;

    public enum ESubTabs
    {
        kSocialProfile, kMessageBoard, kPartner, kGameProfile, kMatchStatistics, kMatchHistory, kReplay, kAchievement, kHonour, kLadderHistory,
    }

    public string LoginId => _visit.LoginId;
    public bool IsMyProfile => DataManager.User.IsMe(LoginId);

    /// <summary>The player's profile as the server last sent it, with its social data.</summary>
    public PbUserProfile Profile { get; private set; } = new();

    /// <summary>The lobby; null in the other stages, where no shop and no replay can be opened.</summary>
    public GameStageLobby? Lobby => Stage as GameStageLobby;

    /// <summary>Opens the shop that sells money; null outside the lobby.</summary>
    public Action? OpenMoneyShop => Lobby is { } lobby ? () => lobby.Shops.OpenMoneyShop() : null;

    private static KivGameServerManager Server => KivGameServerManager.Instance;
    private static bool IsAvailable => DataManager.Maintenance.IsAvailableContent(MaintenanceContent.MC_PROFILE);

    public override void Open(StageContext? context)
    {
        if (context is LobbyRequest { Args: PlayerCommandArgs player } request)
        {
            // Two commands name their tab themselves. The others pass a number that is cast
            // unchecked and later indexes Panels, so it has to be from 0 to 9.
            var tab = request.Command switch
            {
                ELobbyCommandType.kOpenMyProfilePartner => ESubTabs.kPartner,
                ELobbyCommandType.kOpenMyProfileReplay => ESubTabs.kReplay,
                _ => (ESubTabs)player.Tab,
            };
            context = new ProfileVisit(player.LoginID) { Tab = tab };
        }
        if (context is not ProfileVisit visit)
            return;
        // Checked before any request is sent. UpdateImpl checks it again, since maintenance can
        // begin while the window is open.
        if (!IsAvailable)
        {
            Fail(visit, I18N.Get("COMMON:MSG_INSPECT_CONTENTS"), 1.5f, isModal: true);
            return;
        }
        _request?.Dispose();
        Action<PbUserProfile> show = profile => Show(visit, profile);
        // Players with a private profile still have a card, with which they can be blocked.
        var showCard = UISceneManager.IfStillHere<ErrorCode>(_ => Stage.OpenMiniProfile(visit.LoginId));
        _request = Server.SendRequestSocialProfile(
            visit.LoginId, visit.IsInHistory ? show : UISceneManager.IfStillHere(show), true, code =>
            {
                // The card replaces the window only on a new visit. On the way back through the
                // history, Fail goes back one step further.
                if (code == ErrorCode.EC_IGNORE_SHOW_PROFILE && !visit.IsInHistory)
                    showCard(code);
                else
                    Fail(visit, code.ConvertToI18N(), 1, isModal: false);
            });
    }

    public override bool Close()
    {
        // Cancel a pending profile request, so that its reply doesn't open the window over the next screen.
        _request?.Dispose();
        if (!IsVisible)
            return true;
        // Cleared before the steps below, so a nested call of Close would return at the check
        // above.
        IsVisible = false;
        _panel?.Unload();
        _life.Dispose();
        _view.Unload();
        // Without this the next FocusPanel would unload the same panel a second time.
        _panel = null;
        SharedTooltip.CloseTooltip();
        UISceneManager.OnPopupClosed(this);
        return base.Close();
    }

    public override void ExitStage(StageEnum targetStage) => Close();

    public override void UpdateImpl()
    {
        if (!IsVisible)
            return;
        RefreshActions();
        RefreshProfileNewTags();
        if (!IsAvailable)
            Leave();
    }

    public bool CanClosePopup() => true;

    public bool ClosePopup() => Close();

    /// <summary>
    /// Shows the panel of a tab and rebuilds both rows of tabs around it. For kMatchHistory, number
    /// 5, the last start not above it is kGameProfile, number 3, so the group is 1, the range runs
    /// from 3 up to but not including 7, and the third secondary tab is selected.
    /// </summary>
    public void FocusPanel(ESubTabs tab)
    {
        var group = Array.FindLastIndex(Starts, start => start <= tab);
        var first = (int)Starts[group];
        var end = group + 1 < Starts.Length ? (int)Starts[group + 1] : Panels.Length;
        // The condition also stores whether the slot is shown. It guards the index too: in the
        // last group, which starts at 7, slot 3 would give 10, past the end of Panels, so it stays
        // empty.
        for (var i = 0; i < _view.SecondaryTabNames.Length; i++)
            _view.SecondaryTabNames[i].Value = (_view.ShowSecondaryTab[i].Value = first + i < end) ? I18N.Get(Panels[first + i].Name) : "";
        _view.PrimaryTabs.Bind(group, chosen => FocusPanel(Starts[chosen]));
        _view.SecondaryTabs.Bind((int)tab - first, chosen => FocusPanel((ESubTabs)(first + chosen)));
        _view.PartnerLockActive.Value = group == 0 && IsMyProfile && !EUnlockIdForContents.kPartner.IsUnlock();
        // The number of kPartner, 2, serves as its position in the row, because its group starts
        // at 0. In the other groups the lock is off, so the tab at that position is enabled again.
        _view.SecondaryTabs.Value[(int)ESubTabs.kPartner].Enabled.Value = !_view.PartnerLockActive;
        _view.PartnerLockText.Value = I18N.Format("COMMON:MGS_SKILL_TRAINING_UNLOCK", EUnlockIdForContents.kPartner.RequiredLevel());
        _visit.Tab = tab;
        // The old panel goes before the new one loads, so that only one is loaded at a time.
        _panel?.Unload();
        (_panel = Panels[(int)tab].Create()).Load(this);
    }

    /// <summary>
    /// Shows why no profile appears. The step back is kept in _request, so a new Open or a Close
    /// cancels it before it can move the history.
    /// </summary>
    private void Fail(ProfileVisit visit, string text, float seconds, bool isModal)
    {
        Tell.Words(text, seconds, isModal);
        // If the player came here through the history, go back once more, so that no empty screen stays open.
        if (visit.IsInHistory && UISceneManager.GetLastScene() == this)
            _request = UISceneManager.WaitThenRun(static () => false, () => UISceneManager.MoveBack());
    }

    /// <summary>
    /// Close alone would leave the history's entry in place. The check keeps a popup, which has no
    /// entry of its own, from moving the history.
    /// </summary>
    private void Leave()
    {
        Close();
        if (UISceneManager.GetLastScene() == this)
            UISceneManager.MoveBack();
    }

    /// <summary>
    /// Runs when the reply arrives, perhaps long after the click. Outside the lobby the window
    /// registers as a popup, a new visit in the lobby becomes an entry of the history, and a visit
    /// that is already in the history is shown only if it is still the last scene.
    /// </summary>
    private void Show(ProfileVisit visit, PbUserProfile profile)
    {
        // Ends the previous profile with its subscriptions before _life, _view and Profile are
        // replaced below.
        Close();
        if (Lobby == null)
        {
            UISceneManager.OnPopupOpened(this);
        }
        else if (!visit.IsInHistory)
        {
            visit.IsInHistory = true;
            // Moving on and closing the other screens must come before IsVisible is set below, or
            // this window could be closed along with them.
            UISceneManager.MoveNext(this, visit, ignoreGlobalBackBtnVisibility: true);
            Lobby.Screens.ForceCloseAllStageImpls();
        }
        else if (UISceneManager.GetLastScene() != this)
        {
            // The player has moved on while the request was running, so the reply is dropped.
            return;
        }
        base.Open(visit);
        _visit = visit;
        Profile = profile;
        // ShowFans and OnSentFlowers write to the social data without a null check, so it must
        // exist from here on.
        Profile.social_data ??= new();
        _life = new();
        IsVisible = true;
        _view = KivUIs.Instance.Open<ProxyData_Profile_FrameWnd>(UISlotType.kProfile_FrameWnd);
        _view.CloseWindow.Value = Leave;
        _view.Figures.Show(profile, OpenOtherProfile);
        _life.Follow(DataManager.Profiles.CustomData.UserProfiles, OnProfilesChanged);
        _life.Follow(DataManager.Profiles.ServerData.LastReceivedSendFlower, OnSentFlowers);
        _life.Follow(DataManager.User.CustomData.PartnerChanged, _ => AskAgain());
        var friends = DataManager.Friend.ServerData;
        // These replies already carry the new number of fans, so no further request is needed.
        _life.Follow(friends.AddFollow, reply => ShowFans(reply.friend_info?.open_id, reply.target_fan_count));
        _life.Follow(friends.UnFollow, reply => ShowFans(reply.target_open_id, reply.target_fan_count));
        // Follows and flowers from others are announced for the player's own account, so they
        // matter only on the player's own profile. They trigger a new request instead of a local
        // change.
        if (IsMyProfile)
        {
            _life.Follow(friends.NotifyFollow, _ => AskAgain());
            _life.Follow(friends.NotifyUnFollow, _ => AskAgain());
            _life.Follow(DataManager.Profiles.ServerData.ReceiveSocialNotification, news =>
            {
                if (news.type == SocialNotificationType.SNT_FLOWER)
                    AskAgain();
            });
        }
        BindActions();
        // Comes last, because the panel's Load receives this window and may read whatever was set
        // above.
        FocusPanel(visit.Tab);
    }

    private void OnProfilesChanged(Dictionary<string, PbUserProfile> profiles)
    {
        // The dictionary holds the profiles of several players, so a change may not concern the
        // one shown.
        if (profiles.GetValueOrDefault(LoginId) is not { } profile)
            return;
        // A profile may arrive without social data. The data shown so far is then kept, so that
        // counts don't vanish and the handlers below still find an object.
        profile.social_data ??= Profile.social_data;
        _view.Figures.Show(Profile = profile, OpenOtherProfile);
        _panel?.OnProfileChanged();
    }

    /// <summary>
    /// Passes no callback, because the new profile arrives through UserProfiles, which Show follows
    /// with OnProfilesChanged. The lifetime ends the request when the window closes.
    /// </summary>
    private void AskAgain() => _life.Add(Server.SendRequestSocialProfile(LoginId, null, forceUpdateCache: true));

    private void ShowFans(string? loginId, long count)
    {
        // The player can also follow someone else while this window is open, for example from the
        // small card.
        if (loginId != LoginId)
            return;
        Profile.social_data.fan_count = count;
        _panel?.OnProfileChanged();
    }

    private void OnSentFlowers(SCSendFlower reply)
    {
        // The receiver is taken from LastUserSentFlower, since flowers may also go to a player
        // other than the one shown.
        if (reply.result != ErrorCode.EC_OK || DataManager.Profiles.CustomData.LastUserSentFlower != LoginId)
            return;
        var (me, senders) = (DataManager.User.ServerData, Profile.social_data.flower_sender_list);
        // Removing the player's old entry first keeps each sender single and moves a repeated
        // sender to the front.
        senders.RemoveAll(sender => sender.open_id == me.LoginID);
        senders.Insert(0, new()
        {
            open_id = me.LoginID, profile_image_idx = me.ProfileImageIndex, profile_border = me.ProfileBorderImageIndex, uploaded_picture_url =
                me.UploadedPictureUrl,
        });
        // Cuts the end of the list. Nine entries give RemoveRange(8, 1), which drops the last;
        // three give RemoveRange(3, 0), which removes nothing and stays in range.
        senders.RemoveRange(Math.Min(MostSenders, senders.Count), Math.Max(0, senders.Count - MostSenders));
        Profile.social_data.charisma = reply.target_charisma;
        _panel?.OnProfileChanged();
    }

    private void RefreshProfileNewTags()
    {
        var (profiles, group) = (DataManager.Profiles, _view.PrimaryTabs.GetSelectedIndex());
        var hasPosts = IsMyProfile && profiles.IsActiveReceivedNewTag(ProfileData.EProfileNewTagType.kMessageBoard);
        var hasReward = IsMyProfile && profiles.CustomData.AnyAvailableAchievementRewardForMe;
        _view.PrimaryTabNewTagActive[0].Value = hasPosts;
        _view.PrimaryTabNewTagActive[2].Value = hasReward;
        // The same secondary slots serve all groups, so a tag must also check the group: slot 0 is
        // the achievements only in group 2, and slot 1 the message board only in group 0.
        _view.SecondaryTabNewTagActive[0].Value = group == 2 && hasReward;
        _view.SecondaryTabNewTagActive[1].Value = group == 0 && hasPosts;
        _view.ShowFlowerNewTagActive.Value = IsMyProfile && profiles.IsActiveReceivedNewTag(ProfileData.EProfileNewTagType.kReceivedFlowerGift);
        _view.ChangeProfileImageNewTagActive.Value = DataManager.User.CustomData.NewProfileBoxBorders.Value.Count > 0;
    }
}

/// <summary>The player whose profile is shown, and the tab. The history keeps both, so the back button returns to the same tab.</summary>
public sealed class ProfileVisit(string loginId) : StageContext
{
    public string LoginId => loginId;
    public StageImplProfileWindow.ESubTabs Tab { get; set; }
    /// <summary>
    /// Set by Show when the visit becomes an entry of the lobby's history. Open, Show and Fail read
    /// it to tell a return through the history from a new visit.
    /// </summary>
    internal bool IsInHistory { get; set; }
}

public sealed class ProxyData_Profile_FrameWnd : ProxyData
{
    public readonly ButtonField CloseWindow = new(), OpenPresentFlowerPopup = new(), ModifyUserInfoButton = new(), ChangeProfileImageButton = new(),
        OpenFlowerHistoryPopup = new(), OneToOneChatButton = new(), PresentCostumeButton = new(), BlockChatButton = new(), CostumePointButton = new(),
        BuyCostumeButton = new(), OpenShowRoom = new();
    public readonly ToggleGroupField PrimaryTabs = new(), SecondaryTabs = new();
    public readonly BoolField ShowActionButtonsMyProfile = new(), ShowActionButtonsOthersProfile = new(), ChangeProfileImageNewTagActive = new(),
        ShowFlowerNewTagActive = new(), PartnerLockActive = new();
    public readonly StringField Title = new(), BlockingChatButtonTextString = new(), CostumePointLabel = new(), PartnerLockText = new();
    public readonly FollowButtons Follow = new();

    /// <summary>
    /// One tag for each group in Starts.
    /// </summary>
    [FieldCapacity(3)]
    public readonly BoolField[] PrimaryTabNewTagActive = Populate<BoolField>(3);

    /// <summary>
    /// The largest group, which starts at kGameProfile, has four tabs. A longer group would need
    /// more slots here and in SecondaryTabNames.
    /// </summary>
    [FieldCapacity(4)]
    public readonly BoolField[] ShowSecondaryTab = Populate<BoolField>(4), SecondaryTabNewTagActive = Populate<BoolField>(4);

    [FieldCapacity(4)]
    public readonly StringField[] SecondaryTabNames = Populate<StringField>(4);
    public PanelImplCharacterView Figures = null!;
}
