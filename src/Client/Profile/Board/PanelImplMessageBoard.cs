/*
 * Loads, shows and changes the posts on one player's board. Begin requests page 0, and the first
 * reply opens the view; scrolling then requests further pages. The posts, their count and the
 * pinned post live in the shared Model, and RefreshMessageBoard rebuilds the rows from it. Likes,
 * pins and deletions go through Change, which updates the Model after the server's reply and then
 * redraws. Sending a post ends in OnPosted, which reloads the board from page 0.
 */
using Kiv.Client.Reports;
using Kiv.Client.Widgets;
using Kiv.Tables.Config;
using static Kiv.Protocol.ArticleUpdateType;

namespace Kiv.Client.Profile;

/// <summary>The posts on a player's board. They are loaded page by page, and the pinned post is at the top.</summary>
public sealed class PanelImplMessageBoard() : ProfilePanelImplBase(UISlotType.kProfile_Panel_MessageBoard)
{
    public const int MAX_MESSAGE_COUNT = 100;
    /// <summary>
    /// The share of the scroll length from which the next page is requested: position 700 of length
    /// 1000 is far enough, 500 is not.
    /// </summary>
    private const float SCROLL_THRESHOLD_FOR_UPDATE = 0.6f;

    /// <summary>
    /// Indexes of the posts known to be liked by this player, learned from accepted likes and from
    /// the server's refusal of a repeated one.
    /// </summary>
    private readonly HashSet<int> _hearted = [];
    /// <summary>
    /// Null until the first list reply arrives. Methods that use it with an exclamation mark must
    /// run after InitializeUI.
    /// </summary>
    private ProxyData_Profile_MessageBoard? _view;
    private MessageBoardScrollItemData? _repliedTo;
    /// <summary>
    /// The highest page loaded so far, counted from 0.
    /// </summary>
    private int _page;
    private bool _isFetching, _isPosting, _isAtEnd;

    public bool IsCurrentUserBoard => IsMyProfile;

    /// <summary>The time from which posts are marked as new for the owner; 0 for none.</summary>
    public long NewSince { get; private set; }

    private static ProfileData.CustomDataDef Model => DataManager.Profiles.CustomData;

    /// <summary>
    /// Requests for the player's own board carry null instead of an id.
    /// </summary>
    private string? Target => IsMyProfile ? null : LoginId;

    /// <summary>
    /// The index is left out of the comparison, so the pinned copy and the ordinary post match even
    /// though their indexes differ.
    /// </summary>
    public bool IsPinMessage(PbArticle post) =>
        Model.NoticeArticle.Value is { } notice && (notice.create_ts, notice.open_id, notice.content) == (post.create_ts, post.open_id, post.content);

    public bool IsAlreadySendHeart(PbArticle post) => _hearted.Contains(post.article_index);

    public void OnOpenProfile(PbArticle post) => Window.OpenOtherProfile(post.open_id);

    /// <summary>
    /// Unpinning sends -1 instead of the post's index. Page 0 is then requested again without a
    /// reset, so the pages already loaded stay in the list.
    /// </summary>
    public void OnChangePinToggle(PbArticle post, bool isPinned) =>
        Change(isPinned ? post.article_index : -1, isPinned ? AUT_MAKE_NOTICE : AUT_DELETE_NOTICE, () => RequestArticleList(0, reset: false));

    public void OnClickHeartButton(PbArticle post) => Change(post.article_index, AUT_LIKE, () =>
    {
        // The count is raised locally, without a new request. Both records of a pinned post must
        // change, or its two rows would show different numbers.
        _hearted.Add(post.article_index);
        foreach (var copy in CopiesOf(post))
            copy.like_count++;
    });

    public void OnClickReplyButton(MessageBoardScrollItemData row)
    {
        ReplyTo(row);
        _view!.MessageInput.SetFocus?.Invoke();
    }

    public void OnClickDeleteButton(PbArticle post) =>
        Life.Confirm("", I18N.Get("PROFILE:MSG_DELETE_MESSAGE_CONFIRM"), () => Change(post.article_index, AUT_DELETE, () =>
    {
        Tell.Line("PROFILE:MSG_SUCCESS_MESSAGE_DELETE");
        Forget(post.article_index);
    }), new() { PrefersCancel = true });

    public void OnClickReportButton(PbArticle post) => Life.Own(PopupImplReportAbuse.Open(new(EReportAbuseType.kArticleSocial, LoginId, post.nickname)
    {
        ReportIndex = post.article_index,
        OnSubmitted = result =>
        {
            Tell.Line("REPORT:MSG_REPORT_SUCCESSFUL");
            // The OR keeps a ban that is already set when this report didn't lead to one.
            foreach (var copy in CopiesOf(post))
                copy.is_banned |= result.IsBan;
            RefreshMessageBoard(keepPosition: true);
        },
    }));

    protected override void Begin()
    {
        if (IsMyProfile)
        {
            // Runs before the request, so NewSince is set when the first rows are drawn. On
            // another player's board it stays 0.
            TakeNewMark();
            Life.Follow(DataManager.Profiles.ServerData.ReceiveSocialNotification, news =>
            {
                if (news.type != SocialNotificationType.SNT_ARTICLE)
                    return;
                TakeNewMark();
                RequestArticleList(0, reset: false);
            });
        }
        RequestArticleList(0, reset: true);
    }

    /// <summary>Removes the mark from the tab. The new posts keep their marks while the board is open.</summary>
    private void TakeNewMark()
    {
        var time = DataManager.Profiles.GetReceivedNewDataTimestamp(ProfileData.EProfileNewTagType.kMessageBoard);
        // The first non-zero time is kept. With NewSince at 500, a notification at 900 leaves 500,
        // so posts from 500 on stay marked.
        NewSince = NewSince > 0 ? NewSince : time;
        DataManager.Profiles.ResetReceivedNewTag(ProfileData.EProfileNewTagType.kMessageBoard);
    }

    /// <summary>
    /// The records that the list now has of the post. An update may have replaced the given one. The pinned post has two, because it appears
    /// twice in the list.
    /// </summary>
    private List<PbArticle> CopiesOf(PbArticle post)
    {
        // If the map no longer has the index, the given record is used.
        var current = Model.ArticleDataMap.Value.GetValueOrDefault(post.article_index, post);
        return IsPinMessage(current) ? [current, Model.NoticeArticle.Value!] : [current];
    }

    private void Change(int index, ArticleUpdateType type, Action onDone) =>
        Server.SendRequestUpdateArticle(Target, index, type, Life.Guard<SCUpdateArticle>(reply =>
    {
        // The Model is changed first, by onDone or Forget, and the redraw comes last so that it
        // shows the result. A post that the server no longer knows gives an error and then also
        // leaves the list.
        if (reply.result == ErrorCode.EC_OK)
            onDone();
        // The player has already liked this post on an earlier visit.
        else if (type == AUT_LIKE && reply.result == ErrorCode.EC_INVALID_ARTICLE_AUTH)
            _hearted.Add(index);
        else
            ShowError(reply.result);
        if (reply.result == ErrorCode.EC_INVALID_ARTICLE_INDEX)
            Forget(index);
        RefreshMessageBoard(keepPosition: true);
    }));

    /// <summary>Removes a deleted post from the list.</summary>
    private void Forget(int index)
    {
        // An index that is already gone ends here, so the count drops only once for a post.
        if (!Model.ArticleDataMap.Value.Remove(index, out var post))
            return;
        // The total falls together with the map: 40 loaded of 55 becomes 39 of 54, and the test
        // below loads the page again. With 30 of 30, it becomes 29 of 29 and nothing is requested.
        Model.LastReceivedArticleCount.Value--;
        if (IsPinMessage(post))
            Model.NoticeArticle.Value = null;
        // An answer to the deleted post can't be sent any more, so the input returns to writing a
        // plain post.
        if (_repliedTo?.Article.article_index == index)
            ReplyTo(null);
        // One post of the next page now belongs to the last page that was loaded, so load that page again.
        if (Model.ArticleDataMap.Value.Count < Model.LastReceivedArticleCount)
            RequestArticleList(_page, reset: false);
    }

    private void RequestArticleList(int page, bool reset)
    {
        if (reset)
        {
            Model.ArticleDataMap.Value.Clear();
            Model.LastReceivedArticleCount.Value = 0;
            Model.NoticeArticle.Value = null;
            _page = 0;
        }
        // Only the scroll handler checks this flag. Reloads after a pin, a deletion or a
        // notification are sent regardless.
        _isFetching = true;
        // Taken after a reset has cleared the map, so that the reply can be compared with what was
        // there before it.
        var known = Model.ArticleDataMap.Value.Count;
        Life.Add(Server.SendRequestArticleList(Target, page, result =>
        {
            _isFetching = false;
            // Reloading an earlier page must not lose the place: after pages 0 to 3, a reload of
            // page 0 keeps 3, and scrolling next asks for 4.
            _page = Math.Max(_page, page);
            // A later page that leaves the number of posts unchanged stops the paging; otherwise
            // the scroll handler would keep asking. A reload of page 0 allows it again.
            _isAtEnd = page > 0 && Model.ArticleDataMap.Value.Count == known;
            // Happens on a failed first reply too, because the refresh below needs the view.
            if (_view == null)
                InitializeUI();
            if (result != ErrorCode.EC_OK)
                ShowError(result);
            RefreshMessageBoard(keepPosition: !reset);
        }));
    }

    private void InitializeUI()
    {
        _view = Open<ProxyData_Profile_MessageBoard>();
        _view.SendButton.Value = OnClickSendButton;
        _view.MessageCountDescString.Value = I18N.Format("PROFILE:MSG_SOCIAL_BULLETIN_MAX", MAX_MESSAGE_COUNT);
        _view.MessageItemList.OnScrollPosChanged = (position, length) =>
        {
            var hasMore = !_isAtEnd && Model.ArticleDataMap.Value.Count < Model.LastReceivedArticleCount;
            // The length is tested first, so an empty list causes no division by zero.
            if (length > 0 && position / length >= SCROLL_THRESHOLD_FOR_UPDATE && hasMore && !_isFetching)
                RequestArticleList(_page + 1, reset: false);
        };
        ReplyTo(null);
        // Runs each frame because the remaining wait changes with time and not through an event.
        Life.Add(Host.Current.On(FramePhase.Update, RefreshSendButton));
    }

    private void RefreshMessageBoard(bool keepPosition)
    {
        // Newest first, with the index deciding between equal times. The pinned post goes in front
        // whatever its age; when there is none, the null is dropped by OfType below.
        var posts = Model.ArticleDataMap.Value.Values.OrderByDescending(post => (post.create_ts, post.article_index)).Prepend(Model.NoticeArticle.Value);
        _view!.MessageItemList.SetValueExtension([.. posts.OfType<PbArticle>().Select(post => new MessageBoardScrollItemData(post, this))], new(keepPosition));
        _view.MessageCountString.Value = $"{Model.LastReceivedArticleCount.Value}/{MAX_MESSAGE_COUNT}";
        _view.IsEmpty.Value = Model.LastReceivedArticleCount == 0;
    }

    private void RefreshSendButton()
    {
        // With an end at 130 and an uptime of 100.4, the button shows 29. A board without an entry
        // counts as 0, which gives a negative difference and so no wait.
        var wait = (int)Math.Max(0, Singleton<PostingPauses>.Instance.Ends.GetValueOrDefault(LoginId) - Uptime.ElapsedSeconds);
        _view!.SendButton.Enable = wait == 0 && !_isPosting;
        _view.TimeText.Value = wait > 0 ? $"{wait}" : I18N.Get("PROFILE:WORD_POST");
    }

    private void ReplyTo(MessageBoardScrollItemData? row)
    {
        // Null means a plain post. The two icons are always set as opposites.
        _repliedTo = row;
        _view!.ReplyInputIconActive.Value = row != null;
        _view.MessageInputIconActivte.Value = row == null;
    }

    private void OnClickSendButton()
    {
        var text = _view!.MessageInput.Value;
        // Remove markers that the player has typed, because they could forge a quote. Repeat this, because removing one marker can form
        // another.
        while (text.Replace("<Reply>", "").Replace("</Reply>", "") is var plain && plain != text)
            text = plain;
        // Tested after the markers are removed, so text that consisted only of markers counts as
        // empty. This also cancels a chosen reply.
        if (text == "")
        {
            ReplyTo(null);
            Tell.Line("COMMON:MSG_LEAVE_MSG");
        }
        else if (BannedWordManager.Instance.FindBannedWordIncluded(text).Any())
        {
            ShowError(ErrorCode.EC_INVALID_TEXT_FILTER);
        }
        else
        {
            // Keeps the send button disabled until OnPosted runs, so one text isn't sent twice.
            _isPosting = true;
            // Only the last author's own words are quoted, so quotes don't nest. If Bob answered
            // Ann with "hello", an answer to Bob quotes "Bob: hello" and leaves out Ann's text.
            var content = _repliedTo == null ? text : $"{_repliedTo.Article.nickname}: {_repliedTo.GetWriterContent()}<Reply>{text}</Reply>";
            Server.SendRequestCreateArticle(Target, content, Life.Guard<SCCreateArticle>(OnPosted));
        }
    }

    private void OnPosted(SCCreateArticle reply)
    {
        _isPosting = false;
        if (reply.result != ErrorCode.EC_OK)
        {
            Tell.Words(reply.result == ErrorCode.EC_CANNOT_CREATE_ARTICLE_BY_BAN ? I18N.Get("PROFILE:MSG_UNABLE_TO_POST") : reply.result.ConvertToI18N());
            // The post being answered no longer exists, so the reply is dropped and the board
            // reloaded. As with other errors, the typed text stays in the input.
            if (reply.result == ErrorCode.EC_INVALID_ARTICLE_INDEX)
            {
                ReplyTo(null);
                RequestArticleList(0, reset: true);
            }
            return;
        }
        ReplyTo(null);
        _view!.MessageInput.Value = "";
        // The setting is divided by 1000 because Ends holds seconds of uptime: 30000 gives a pause
        // of 30. The player's own board has no pause.
        if (!IsMyProfile)
            Singleton<PostingPauses>.Instance.Ends[LoginId] = Uptime.ElapsedSeconds + ConfigGlobalTable.GetInt("Profile:CreateArticleInterval") / 1000;
        RequestArticleList(0, reset: true);
    }

    /// <summary>The time at which the player may post again, for each board.</summary>
    private sealed class PostingPauses
    {
        /// <summary>
        /// The singleton outlives the panel, so closing and reopening a board doesn't end its
        /// pause. A change of player clears the pauses, which belong to the account that posted.
        /// </summary>
        public PostingPauses() => Server.PlayerChanged += Ends.Clear;

        public Dictionary<string, double> Ends { get; } = [];
    }
}

public sealed class ProxyData_Profile_MessageBoard : ProxyData
{
    public readonly InputField MessageInput = new();
    public readonly ButtonField SendButton = new();
    public readonly StringField MessageCountString = new(), MessageCountDescString = new(), TimeText = new();
    public readonly ItemDataListField MessageItemList = new();
    public readonly BoolField MessageInputIconActivte = new(), ReplyInputIconActive = new(), IsEmpty = new();
}
