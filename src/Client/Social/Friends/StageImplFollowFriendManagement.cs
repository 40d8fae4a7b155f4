/*
 * Controls the friends screen from opening to closing and loads what its tabs show. Open restores
 * the last tab, creates the view, binds it and calls RefreshTab, which draws the data at hand and
 * then requests newer data; replies store their result and call Redraw. The tab, the kind of
 * recommendation and the gender together choose the list and the request. The view exists only
 * between Open and Close, whereas replies may come later, so IsVisible must be checked before they
 * touch the view. Results of following are handled even while the screen is closed.
 */
using Kiv.Client.Chat;
using Kiv.Client.Lobby;
using Kiv.Client.Match;
using Kiv.Client.Platform;
using Kiv.Client.Profile;
using Kiv.Client.WebImages;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using static Kiv.Client.Models.FriendsData;

namespace Kiv.Client.Social;

/// <summary>
/// The screen for friends. It shows their news, recommended players, the players whom the user follows, the fans, and a search by name.
/// </summary>
[LobbyScreen(ELobbyScreen.kFriends)]
public sealed partial class StageImplFollowFriendManagement : StageImplFriendBase
{
    private const float CONST_SCROLL_THRESHOLD_FOR_UPDATE = 0.6f;
    private const string CACHE_DIR = "FriendPictures";

    private readonly NearbySearch _nearby = new();
    private ProxyData_FollowFriendManagement? _view;
    /// <summary>
    /// _downloader lasts until the stage is left, even if the screen closes in between;
    /// _albumPictures is replaced with each album.
    /// </summary>
    private WebImageDownloader? _downloader, _albumPictures;
    /// <summary>
    /// Null means that the news must be loaded. A reply with an error is kept too, but the next
    /// visit to the tab loads the news again.
    /// </summary>
    private SCFriendsSocialActions? _news;
    private FollowFriendInfo? _found;
    private PopupImplPersonalAlbum? _album;
    /// <summary>
    /// The fans marked as new on the open tab. They are kept here because the model's list is
    /// emptied as soon as they are seen.
    /// </summary>
    private List<string> _newFans = [];
    private EFollowFriendMgtTab _tab;
    private ERecommendType _kind;
    private Gender _gender;
    private string _searched = "";
    /// <summary>
    /// The two filter values keep the state of the toggles while there is no view.
    /// </summary>
    private bool _isPaging, _isEachOtherFollowFilter, _isFavouriteFilter;

    /// <summary>
    /// The numbers also give the tab's position, its entry in the behaviour log and the quest
    /// condition, so a new order changes all three.
    /// </summary>
    public enum EFollowFriendMgtTab { kNotifications = 1, kRecommend, kPlatformFriend, kGameFriend, kFan, kAddFriend }

    public enum ERecommendType { kSocialRecommend, kClosedDistanceRecommend, kPlayedTogetherRecently }

    private static Manager Model => DataManager.Friend;
    private GameStageLobby Lobby => (GameStageLobby)Stage;
    private ProxyData_FollowFriendManagement View => _view!;

    /// <summary>The type of the list on the current tab; kMax if the tab shows none of these lists.</summary>
    private EFriendType ListType => (_tab, _kind) switch
    {
        (EFollowFriendMgtTab.kRecommend, ERecommendType.kSocialRecommend) => EFriendType.kSocialRecommend,
        (EFollowFriendMgtTab.kRecommend, ERecommendType.kClosedDistanceRecommend) => EFriendType.kNearByFriend,
        (EFollowFriendMgtTab.kRecommend, _) => EFriendType.kPlayedTogetherFriend,
        (EFollowFriendMgtTab.kPlatformFriend, _) => EFriendType.kPlatform,
        (EFollowFriendMgtTab.kGameFriend, _) => EFriendType.kGameFriend,
        (EFollowFriendMgtTab.kFan, _) => EFriendType.kFan,
        _ => EFriendType.kMax,
    };

    /// <summary>
    /// Handles the replies in all stages, because players can also follow others from small cards, which don't show the result.
    /// </summary>
    public override void InitializeOnce()
    {
        Model.ServerData.AddFollow.OnChanged += FollowServerResult;
        Model.ServerData.UnFollow.OnChanged += UnfollowServerResult;
    }

    public override void EnterStage()
    {
        _tab = EFollowFriendMgtTab.kNotifications;
        _kind = ERecommendType.kSocialRecommend;
        _gender = Gender.GENDER_NONE;
        _found = null;
        _searched = "";
        _isEachOtherFollowFilter = _isFavouriteFilter = false;
        ClearFollowAvailable();
        Lobby.During(Model.ServerData.NotifyFollow, _ => OnFansChanged());
        Lobby.During(Model.ServerData.NotifyUnFollow, _ => OnFansChanged());
    }

    public override void ExitStage(StageEnum targetStage)
    {
        // Closes the album and the view before the pictures that they use are disposed.
        Close();
        _downloader?.Dispose();
        _albumPictures?.Dispose();
        (_downloader, _albumPictures) = (null, null);
    }

    public override void Open(StageContext? context)
    {
        if (IsVisible)
            return;
        // Close leaves such a context behind. With any other context the screen opens on the tab
        // that it had last, or on the news after EnterStage.
        if (context is FriendManagementStageContext left)
            (_tab, _kind) = (left.InitFriendTabData, left.InitRecommendTabData);
        UISceneManager.MoveNext(this, context);
        base.Open(context);
        _downloader ??= WebImageDownloader.Create(CACHE_DIR);
        _view = KivUIs.Instance.Open<ProxyData_FollowFriendManagement>(UISlotType.kFollowFriendManagement_Main);
        // Must be set before RefreshTab, since a redraw does nothing while the screen counts as
        // closed.
        IsVisible = true;
        var bar = Lobby.TopUserInfo;
        bar.SetAsShopMode(I18N.Get("COMMON:WORD_FRIEND"));
        bar.InfoButtonActive.Value = true;
        bar.OnClickInfoPopup.Value = static () => StageImplEncyclopedia.OpenEncyclopedia(StageImplEncyclopedia.EPage.kSocial);
        Bind();
        RefreshTab(_tab, _kind);
    }

    public override bool Close()
    {
        if (!IsVisible)
            return true;
        // Stores the tab for the way back. If another scene is already the last one, its
        // parameters must not be overwritten.
        if (UISceneManager.GetLastScene() == this)
            UISceneManager.ReplaceCurrentSceneParams(new FriendManagementStageContext(_tab, _kind));
        _nearby.Stop();
        _album?.Unload();
        // Read while the view still exists; Bind writes both values into the next one.
        _isEachOtherFollowFilter = View.EachOtherFriendFilter.Value;
        _isFavouriteFilter = View.BookmarkFriendFilter.Value;
        _view.Unload();
        _view = null;
        _news = null;
        _newFans = [];
        IsVisible = false;
        DataManager.Profiles.ClearUserProfiles();
        // A player whom the user now follows must not be recommended any more.
        Model.CustomData.UnsetCacheExpireTime(FriendListType.FLT_INVITE_RECOMMENDED);
        Lobby.TopUserInfo.SetAsLobbyMode();
        return base.Close();
    }

    public override void UpdateImpl() => UpdateFollowAvailables();

    /// <summary>Opens the album of the player whom the news are about. If the picture has been deleted meanwhile, shows a message.</summary>
    public void ShowAlbumPopup(string openID, string pictureUrl) => Server.SendRequestSocialProfile(openID, UISceneManager.IfStillHere<PbUserProfile>(profile =>
    {
        // -1 stands for a profile without social data as well as for a picture that is gone or
        // banned.
        var index = profile.social_data?.picture_list.FindIndex(picture => picture.picture_url == pictureUrl && !picture.is_banned) ?? -1;
        if (index < 0)
        {
            Tell.Box("FRIEND:MSG_ALREADY_DELETED_PIC");
            return;
        }
        _album?.Unload();
        // The album shows the same pictures in a larger size.
        _albumPictures?.Dispose();
        _album = new PopupImplPersonalAlbum(profile, _albumPictures = WebImageDownloader.Create()!, static () => { }, static () => { });
        _album.Open(index);
    }), onError: Tell.Box);

    /// <summary>Only the visits to its tabs count.</summary>
    protected override void StartUserBehaviourLoggingAtOpen() { }

    private void Bind()
    {
        View.MessengerFriendToggleActive.Value = PlatformTabName != null;
        View.MessengerFriendTabNameString.Value = PlatformTabName;
        View.NearFriendTabActive.Value = PlatformManager.Instance.IsSupportLocation;
        View.GPSSharingPlaceToggle.Value = NearbySearch.IsPersonFindableFromLBS;
        // The tabs count from 1 and the positions from 0, so kGameFriend, which is 4, has position
        // 3.
        View.TabList.Bind((int)_tab - 1, index => RefreshTab((EFollowFriendMgtTab)index + 1, _kind));
        View.RecommendTabList.Bind((int)_kind, index => RefreshTab(_tab, (ERecommendType)index));
        View.SelectedGenderFilterString.Value = NameOf(_gender);
        View.GenderFilterButton.Value = ToggleGenders;
        // Can close the list but never open it, because &= leaves false as it is.
        View.GenderFilterArea.Value = () => View.GenderFilterItemDataActive.Value &= InputHelper.IsCurrentInputIgnoreMiniPopup();
        // The stored values are set before the handlers are attached, so restoring them triggers
        // no redraw and clears no filter. The same holds for the sharing toggle, whose handler
        // would start or withdraw a search.
        View.EachOtherFriendFilter.Value = _isEachOtherFollowFilter;
        View.BookmarkFriendFilter.Value = _isFavouriteFilter;
        BindFilter(View.EachOtherFriendFilter, View.BookmarkFriendFilter);
        BindFilter(View.BookmarkFriendFilter, View.EachOtherFriendFilter);
        View.GPSSharingPlaceToggle.OnChangedEvent += OnSharingSwitched;
        View.SearchInputName.Value = _searched;
        View.SearchInputName.OnChangeNotify = OnNicknameTyped;
        View.SearchButton.Value = () => Search(View.SearchInputName.Value);
        View.RefreshFriendListButton.Value = ForceRefreshButton;
        View.SmallFriendItemDataList.OnScrollPosChanged = OnScrolled;

        // The filters exclude each other: switching one on switches the other off, and switching
        // it off leaves the other alone. If that change raises the other's event, its handler gets
        // false and changes nothing back.
        void BindFilter(ProxyData.ToggleField filter, ProxyData.ToggleField other) => filter.OnChangedEvent += isOn =>
        {
            other.Value &= !isOn;
            Redraw();
        };
    }

    private void RefreshTab(EFollowFriendMgtTab tab, ERecommendType kind)
    {
        _tab = tab;
        _kind = kind;
        _newFans = [];
        // A page that is still on its way belongs to the old list and must not block paging on the
        // new one.
        _isPaging = false;
        View.GenderFilterItemDataActive.Value = false;
        DataManager.Profiles.ClearUserProfiles();
        TryFinishUserBehaviourLogging();
        UserBehaviourLogResolver = UserBehaviourLogManager.Instance?.StartLogging(GetType().Name, $"{(int)tab}");
        UpdateQuestCondition((int)tab);
        // Comes after _newFans is emptied and before the redraw, so that the rows of the new fans
        // get their marks.
        SeeNewFans();
        RefreshScrollView(keepsPosition: false);
        // Recommended players are loaded again only if none are chosen yet or the gender has
        // changed since; the other lists are requested at every visit.
        if (tab == EFollowFriendMgtTab.kNotifications)
            RequestNews();
        else if (ListType != EFriendType.kSocialRecommend || Model.CustomData.CurrentSocialUsers.Value.Count == 0 || Recommends.CurrentGender != _gender)
            RequestList(0);
    }

    private void RequestNews()
    {
        if (_news is { result: ErrorCode.EC_OK })
            return;
        Server.SendCSSCFriendsSocialActions(reply =>
        {
            // After Close the reply is dropped, so that the next opening asks for fresh news.
            _news = IsVisible ? reply : null;
            Redraw();
        });
    }

    private void RequestList(int page)
    {
        if (ListType == EFriendType.kNearByFriend)
            _nearby.Start(Redraw);
        else if (ListType != EFriendType.kMax)
            RequestFriendList(ListType, new StFollowRequestConfig(page, IsForce: true, _gender), OnListCame);
    }

    private void OnListCame(ErrorCode result)
    {
        // Cleared after an error too, so that scrolling can try again.
        _isPaging = false;
        Redraw();
        // Goes on page by page until the model needs no more recommended players, an error comes,
        // or the user leaves this list.
        if (result == ErrorCode.EC_OK && IsVisible && ListType == EFriendType.kSocialRecommend && Model.NeedRequestSocialRecommendUsers())
            RequestList(Recommends.RecvPageIndex + 1);
    }

    /// <summary>Shows more recommended players. Those that are already loaded come first; only then are more requested.</summary>
    private void ForceRefreshButton()
    {
        // After the last page the requests start over: with 5 pages, index 3 leads to 4 and index
        // 4 leads to 0.
        if (ListType != EFriendType.kSocialRecommend)
            RequestList(0);
        else if (Model.AssignedSocialRecommendUsers(resetWholeRecommendableUserList: false))
            RefreshScrollView(keepsPosition: false);
        else
            RequestList(Recommends.RecvPageIndex + 1 < Recommends.MaxPageCount ? Recommends.RecvPageIndex + 1 : 0);
    }

    private void OnScrolled(float position, float size)
    {
        // A size of 0 is ruled out before the division. With a size of 1000, position 500 loads
        // nothing and position 700 loads the next page.
        if (_isPaging || !ListType.IsPageType() || size <= 0 || position / size < CONST_SCROLL_THRESHOLD_FOR_UPDATE)
            return;
        var next = Model.CustomData.FriendTypePageInfos.Value[ListType].RecvPageIndex + 1;
        // The flag is set before the request and stays set until OnListCame, so further scrolling
        // doesn't request the same page again. MaxPage is itself still a valid page.
        if (_isPaging = next <= ListType.MaxPage())
            RequestList(next);
    }

    private static string NameOf(Gender filter) =>
        I18N.Get(filter switch { Gender.GENDER_MALE => "COMMON:WORD_MALE", Gender.GENDER_FEMALE => "COMMON:WORD_FEMALE", _ => "COMMON:WORD_ALL" });

    private void ToggleGenders()
    {
        View.GenderFilterItemDataActive.Value = !View.GenderFilterItemDataActive;
        View.GenderFilterItemDataList.Value =
        [
            .. new[] { Gender.GENDER_NONE, Gender.GENDER_MALE, Gender.GENDER_FEMALE }.Select(gender => new SimpleFilterScrollItemData
            {
                NameText = NameOf(gender), Selected = gender == _gender, OnSelected = _ => OnGenderChosen(gender),
            }),
        ];
    }

    private void OnGenderChosen(Gender gender)
    {
        View.GenderFilterItemDataActive.Value = false;
        if (gender == _gender)
            return;
        _gender = gender;
        View.SelectedGenderFilterString.Value = NameOf(gender);
        RefreshScrollView(keepsPosition: false);
        // The other lists that use the gender are filtered while they are drawn; recommended
        // players need a new request.
        if (ListType == EFriendType.kSocialRecommend)
            RequestList(0);
    }

    private void OnSharingSwitched(bool isOn)
    {
        // Saved first, because NearbySearch.Start does nothing while the preference is off.
        NearbySearch.IsPersonFindableFromLBS = isOn;
        if (isOn)
            RequestList(0);
        else
            _nearby.Withdraw();
        Redraw();
    }

    private void OnNicknameTyped(string text, bool hasEnded)
    {
        var longest = ConfigGlobalTable.GetInt("User:NicknameLengthMax");
        if (text.Length > longest)
            View.SearchInputName.Value = text = text[..longest];
        if (ChatEntry.IsSubmitted(hasEnded))
            Search(text);
    }

    private void Search(string typed)
    {
        // A name that was copied from a chat often ends with a space.
        var nickname = typed.Trim();
        // At first, and after a search without a result, _searched is empty, so an empty field is
        // ignored too.
        if (nickname == _searched)
            return;
        // Set before the reply comes, so pressing the button twice sends one request.
        _searched = nickname;
        Server.SendCSUserSearch(new CSUserSearch { nickname = nickname }, reply =>
        {
            _found = reply?.found is { } found ? Model.Refresh(found) : null;
            if (_found == null)
                // A player with this name may sign up at any moment, so the same search is allowed again.
                _searched = "";
            if (_found == null && IsVisible)
                Tell.Line("COMMON:MSG_NO_SATISFIED_FRIENDS");
            Redraw();
        });
    }

    private void OnFansChanged()
    {
        if (!IsVisible)
            return;
        SeeNewFans();
        Redraw();
        if (_tab == EFollowFriendMgtTab.kFan)
            RequestList(0);
    }

    /// <summary>Removes the mark from the fans' tab when the player opens it, and marks the rows of the new fans instead.</summary>
    private void SeeNewFans()
    {
        var unseen = Model.CustomData.NewFollowerLists.Value;
        if (_tab == EFollowFriendMgtTab.kFan)
        {
            // The ids must be copied before Clear empties the list; the count below is then 0 and
            // the tab loses its mark.
            _newFans.AddRange(unseen);
            unseen.Clear();
            Lobby.MarkAsUpdateLobbyUI();
        }
        View.FanTabNewTagActive.Value = unseen.Count > 0;
    }

    private void FollowServerResult(SCFollowUser reply)
    {
        if (reply is { result: ErrorCode.EC_OK, friend_info: { } friend })
            OnRelationChanged(friend.open_id);
        else
            Tell.Line(reply.result, isModal: false);
    }

    /// <summary>
    /// Unfollowing a partner has its own text; for other errors the name of the code serves as the
    /// key of the text.
    /// </summary>
    private void UnfollowServerResult(SCUnFollowUser reply)
    {
        if (reply.result == ErrorCode.EC_OK)
            OnRelationChanged(reply.target_open_id);
        else
            Tell.Line(reply.result == ErrorCode.EC_INVALID_UNFOLLOW_IN_PARTNERSHIP ? "PARTNER:MSG_CANNOT_UNFRIEND" : $"{reply.result}", isModal: false);
    }

    private void OnRelationChanged(string openID)
    {
        _news = null;
        // Set before Redraw, because the rows read the wait when they are drawn.
        SetFollowAvailableTimeLeft(openID, CONT_FOLLOW_AVAILABLE_TIME);
        Redraw();
        // The player may have opened the news before this reply arrived, so load them again.
        if (IsVisible && _tab == EFollowFriendMgtTab.kNotifications)
            RequestNews();
    }

    /// <summary>The tab to which the player comes back, also from a match or the plaza.</summary>
    private sealed class FriendManagementStageContext(EFollowFriendMgtTab tab, ERecommendType kind) : StageContext
    {
        public EFollowFriendMgtTab InitFriendTabData => tab;
        public ERecommendType InitRecommendTabData => kind;
    }
}
