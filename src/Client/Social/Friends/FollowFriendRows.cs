/*
 * Draws one player as a small or large list row and connects its buttons to FriendActions. Init
 * attaches click handlers that look up the row's data at the moment of the click, so a row that
 * gets new data acts on the new player. Show fills the texts and chooses the visible buttons from
 * the list type and the follow status. After that, Update redraws the follow button while its
 * countdown runs. A derived Show calls the base first and then fills in its own card and texts.
 */
using Kiv.Client.Lobby;
using Kiv.Client.Widgets;
using Kiv.Tables.Match;
using static Kiv.Client.Models.FriendsData;
using static Kiv.Protocol.MatchResult.MatchResultType;

namespace Kiv.Client.Social;

/// <param name="type">The list that contains the player; kMax if the player was found by name.</param>
public sealed class FollowFriendScrollItemData(FollowFriendInfo friend, EFriendType type) : JOVScrollItemData
{
    public FollowFriendInfo FriendInfo => friend;
    public EFriendType ScrollFriendType => type;
    public override object? Subject => friend.OpenID;

    /// <summary>True for a new follower.</summary>
    public bool IsNewTag { get; init; }

    /// <summary>
    /// Runs after the server has accepted a bookmark change. Rows of type kGameFriend must have it,
    /// because their bookmark handlers pass it on as not null.
    /// </summary>
    public Action? OnBookmarkChanged { get; init; }
}

/// <summary>The base class of the small and the large row for a player. It has the link to the profile and the button to follow.</summary>
public abstract class FollowFriendScrollItem : JOVScrollItem<FollowFriendScrollItemData>, IUpdate
{
    /// <summary>
    /// The seconds that the button text shows now; 0 when there is no countdown. Update compares it
    /// with the current wait.
    /// </summary>
    private int _shownWait;

    public JOVButton ProfileButton = null!, FollowFriendButton = null!, UnFllowFriendButton = null!, ChatButton = null!, GiftButton = null!,
        CostumeButton = null!;
    public JOVText FollowText = null!, UnFollowText = null!, ClubName = null!, GreetingText = null!;
    public SceneObject EachOtherFriendImage = null!, PartnerLayoutGroup = null!;

    protected FollowFriendInfo Friend => Data.FriendInfo;

    public override void Init()
    {
        ProfileButton.Clicked += () => FriendActions.OnProfileClicked(Friend);
        FollowFriendButton.Clicked += () => FriendActions.OnClickFollow(Friend);
        UnFllowFriendButton.Clicked += () => FriendActions.OnClickUnFollow(Friend);
        ChatButton.Clicked += () => FriendActions.OnChatClicked(Friend);
        GiftButton.Clicked += () => FriendActions.OnSendFlower(Friend);
        CostumeButton.Clicked += () => FriendActions.OnTansitionPresentShop(Friend);
    }

    public void Update()
    {
        // Redraws when the number of seconds changes, not on each call. When the wait reaches 0,
        // the button is drawn once more without the countdown and the checks end. A wait that
        // begins later is noticed at the next Show. Testing _shownWait first also keeps a row
        // without data from reading Friend.
        if (_shownWait > 0 && StageImplFriendBase.GetFollowAvailable(Friend.OpenID) != _shownWait)
            ShowFollowing();
    }

    protected override void Show(FollowFriendScrollItemData data)
    {
        ClubName.Text = $"[{Friend.ClubName}]";
        ClubName.Object.ActiveSelf = Friend.ClubName != "";
        GreetingText.Text = Friend.GreetingMsg;
        GreetingText.Object.ActiveSelf = Friend.GreetingMsg != "";
        ChatButton.Interactable = GiftButton.Interactable = !DataManager.User.IsMe(Friend.OpenID);
        ChatButton.Object.ActiveSelf = GameStageLobby.Instance.Screens.Has(ELobbyScreen.kChat);
        var (type, isMutual) = (data.ScrollFriendType, Friend.FollowStatus.IsEachOtherFriend());
        PartnerLayoutGroup.ActiveSelf = Friend.IsPartner();
        // The partner mark replaces the mark for mutual following, and the fans' list leaves the
        // latter out.
        EachOtherFriendImage.ActiveSelf = isMutual && type != EFriendType.kFan && !Friend.IsPartner();
        CostumeButton.Object.ActiveSelf = type != EFriendType.kPlayedTogetherFriend && GameStageLobby.Instance.Screens.Has(ELobbyScreen.kShop);
        CostumeButton.Interactable = isMutual;
        ShowFollowing();
    }

    private void ShowFollowing()
    {
        _shownWait = StageImplFriendBase.GetFollowAvailable(Friend.OpenID);
        var isFollowing = Friend.FollowStatus.IsFollowing();
        FollowFriendButton.Object.ActiveSelf = !isFollowing;
        UnFllowFriendButton.Object.ActiveSelf = isFollowing;
        FollowFriendButton.Interactable = UnFllowFriendButton.Interactable = _shownWait == 0 && !DataManager.User.IsMe(Friend.OpenID);
        var action = I18N.Get(isFollowing ? "FRIEND:WORD_UNFOLLOW" : "FRIEND:WORD_FOLLOW");
        // Both buttons get the same text, since one of them is hidden. With a wait of 3 it is the
        // word for the action and, on a second line, the 3 seconds in brackets.
        FollowText.Text = UnFollowText.Text = _shownWait > 0 ? $"{action}\n({I18N.Format("COMMON:WORD_SECOND", _shownWait)})" : action;
    }
}

public sealed class FollowFriendSmallScrollItem : FollowFriendScrollItem
{
    public PlayerCard Card = null!;
    public JOVButton BookmarkButton = null!, UnBookmarkButton = null!;
    public SceneObject NewTagObject = null!, NormalLayout = null!, PlayedLayout = null!;
    public JOVText PlayedLayerGameModeText = null!, PlayedLayerResult = null!, PlayedLayerTeam = null!;

    public override void Init()
    {
        base.Init();
        BookmarkButton.Clicked += () => FriendActions.SetBookmark(Friend, true, Data.OnBookmarkChanged!);
        UnBookmarkButton.Clicked += () => FriendActions.SetBookmark(Friend, false, Data.OnBookmarkChanged!);
    }

    protected override void Show(FollowFriendScrollItemData data)
    {
        base.Show(data);
        var type = data.ScrollFriendType;
        Card.Show(Friend.Card(showsStatus: type != EFriendType.kMax));
        NewTagObject.ActiveSelf = data.IsNewTag;
        // A bookmark needs mutual following and the kGameFriend list; otherwise both buttons are
        // hidden.
        var canBookmark = type == EFriendType.kGameFriend && Friend.FollowStatus.IsEachOtherFriend();
        BookmarkButton.Object.ActiveSelf = canBookmark && !Friend.IsFavourite;
        UnBookmarkButton.Object.ActiveSelf = canBookmark && Friend.IsFavourite;
        var hasPlayed = type == EFriendType.kPlayedTogetherFriend;
        (NormalLayout.ActiveSelf, PlayedLayout.ActiveSelf) = (!hasPlayed, hasPlayed);
        if (hasPlayed)
            ShowLastMatch();
    }

    private void ShowLastMatch()
    {
        PlayedLayerGameModeText.Text = GameModesTable.GetTableRow((int)Friend.GameModeType) is { } mode ? I18N.Get(mode.DisplayMatchName) : "";
        PlayedLayerTeam.Text = I18N.Get(Friend.IsEnemy ? "FRIEND:WORD_OTHER_TEAM" : "FRIEND:WORD_MY_TEAM");
        // The order matters: where IsZorevuroCoop is true, the score replaces the result, so a win
        // with 1200 points shows 1200. A player who quit, or who has no score, falls through to
        // the words below.
        PlayedLayerResult.Text = Friend switch
        {
            { MatchResult: not MRT_QUIT, MatchScore: { } score } when Friend.GameModeType.IsZorevuroCoop() => $"{score}",
            { MatchResult: MRT_WIN } => I18N.Get("FRIEND:WORD_WON"),
            { MatchResult: MRT_LOSE } => I18N.Get("FRIEND:WORD_LOST"),
            { MatchResult: MRT_DRAW } => I18N.Get("FRIEND:WORD_DREW"),
            { MatchResult: MRT_QUIT } => I18N.Get("FRIEND:WORD_LEFT"),
            _ => "",
        };
    }
}

/// <summary>The large row for a recommended player. It shows why they are recommended, or how far away they are.</summary>
public sealed class FollowFriendBigScrollItem : FollowFriendScrollItem
{
    public PlayerCard Card = null!;
    public JOVText Reason = null!;

    /// <summary>
    /// 99 gives &lt;100m, 250 gives 250m and 1500 gives 1.5km, with the separators of I18N.Culture.
    /// Zero and negative numbers also give &lt;100m, so callers must handle an unknown distance
    /// first.
    /// </summary>
    public static string DistanceText(int metres) =>
        metres switch { < 100 => "<100m", < 1000 => $"{metres}m", _ => string.Create(I18N.Culture, $"{metres * 0.001f:#,#.##}km") };

    protected override void Show(FollowFriendScrollItemData data)
    {
        base.Show(data);
        Card.Show(Friend.Card());
        // Nearby players without a positive distance are described as on the same network. Other
        // list types show the reason, where anything but RR_CHARISMA reads as skilled.
        Reason.Text = data.ScrollFriendType == EFriendType.kNearByFriend
            ? Friend.DistanceMeter > 0 ? DistanceText(Friend.DistanceMeter) : I18N.Get("FRIEND:WORD_SAME_NETWORK")
            : I18N.Get(Friend.RecommendedReason == RecommendReason.RR_CHARISMA ? "FRIEND:WORD_CHARMING" : "FRIEND:WORD_SKILLED");
    }
}
