namespace Kiv.Server;

/// <summary>The posts on a player's profile, the newest first.</summary>
[Stored("message-board")]
public sealed class MessageBoard
{
    private const int Capacity = 100, PageSize = 20, LongestPost = 50, NoticeIndex = -1;
    internal const string ReplyStart = "<Reply>", ReplyEnd = "</Reply>";

    public List<BoardPost> Posts { get; set; } = [];
    public int? Pinned { get; set; }

    /// <summary>The time of the oldest post that the owner hasn't seen.</summary>
    public long? UnseenSince { get; set; }

    private static Account OwnerOf(Call call, string? openId) => string.IsNullOrEmpty(openId) ? call.Me : UserProfiles.Visit(call, openId);

    [Handler(MaintenanceContent.MC_PROFILE)]
    private static SCArticleList List(Call call, CSArticleList request)
    {
        Refusal.Unless(request.page_number is >= 0 and <= Capacity / PageSize, EC_INVALID_PAGE_NUM);
        var owner = OwnerOf(call, request.target_open_id);
        var board = owner.Get<MessageBoard>();
        var reply = new SCArticleList { page_number = request.page_number, article_count = board.Posts.Count };
        reply.article_list.AddRange(board.Posts.Skip(request.page_number * PageSize).Take(PageSize).Select(post => Describe(call, post, post.Index)));
        if (request.include_notice && board.Posts.Find(post => post.Index == board.Pinned) is { } notice)
            reply.notice_article = Describe(call, notice, NoticeIndex);
        if (owner == call.Me)
            board.UnseenSince = null;
        return reply;
    }

    [Handler(MaintenanceContent.MC_PROFILE)]
    private static SCCreateArticle Write(Call call, CSCreateArticle request)
    {
        var (me, owner) = (call.Me, OwnerOf(call, request.target_open_id));
        var board = owner.Get<MessageBoard>();
        Refusal.If(me.IsMuted || owner.Blocks(me), EC_CANNOT_CREATE_ARTICLE_BY_BAN);
        // One second less than the client's pause, since its countdown may end up to a second early.
        var pause = ConfigGlobalTable.GetInt("Profile:CreateArticleInterval") / 1000 - 1;
        var last = board.Posts.Find(post => post.WriterId == me.OpenId);
        Refusal.If(owner != me && last != null && call.IsWithin(last.Time, pause), EC_NOT_PASSED_MSG_INTERVAL);
        var post = board.Read(me, request.content ?? "");
        board.Posts.Insert(0, post);
        if (board.Posts.Count > Capacity)
        {
            board.Posts.Remove(board.ChooseSurplus(owner));
            News.CheckPosts(owner);
        }
        if (owner == me)
        {
            News.Post(me, SocialActionType.SAT_WRITE_ARTICLE, post.Content);
            return new();
        }
        board.UnseenSince ??= call.Now;
        owner.Push(new SCSocialNotification { type = SocialNotificationType.SNT_ARTICLE, timestamp = call.Now });
        Achievements.Count(me, EFeat.kPost);
        return new();
    }

    [Handler(MaintenanceContent.MC_PROFILE)]
    private static SCUpdateArticle Update(Call call, CSUpdateArticle request)
    {
        var (me, owner) = (call.Me, OwnerOf(call, request.target_open_id));
        var board = owner.Get<MessageBoard>();
        if (request.type == ArticleUpdateType.AUT_DELETE_NOTICE)
        {
            Refusal.Unless(owner == me, EC_INVALID_ARTICLE_AUTH);
            board.Pinned = null;
            return new();
        }
        var post = board.Posts.Find(one => one.Index == request.target_article_index) ?? throw new Refusal(EC_INVALID_ARTICLE_INDEX);
        switch (request.type)
        {
            case ArticleUpdateType.AUT_LIKE:
                Refusal.Unless(post.Likers.Add(me.OpenId), EC_INVALID_ARTICLE_AUTH);
                break;
            case ArticleUpdateType.AUT_DELETE when owner == me || post.WriterId == me.OpenId:
                board.Posts.Remove(post);
                News.CheckPosts(owner);
                break;
            case ArticleUpdateType.AUT_MAKE_NOTICE when owner == me:
                board.Pinned = post.Index;
                break;
            default:
                throw new Refusal(EC_INVALID_ARTICLE_AUTH);
        }
        return new();
    }

    // Hides a post after enough reports, and sends its writer a mail. The report itself only names the owner of the board.
    [Listener]
    private static void OnReported(Call call, Reported report)
    {
        if (report.Target.Get<MessageBoard>().Posts.Find(one => one.Index == report.Report.article_info?.index) is not { } post || !report.Count(post))
            return;
        News.CheckPosts(report.Target);
        new Account(call, post.WriterId).PostMail(RegularMailing.REPORT_POST_HIDDEN, MailContentType.MCT_NONE, []);
    }

    [Listener]
    private static void TellOfUnseen(Call call, LoggedIn login)
    {
        if (login.Account.Get<MessageBoard>().UnseenSince is { } time)
            call.Push(new SCSocialNotification { type = SocialNotificationType.SNT_ARTICLE, timestamp = time });
    }

    [Listener]
    private static void Forget(Call call, TracesRemoved removed)
    {
        var board = removed.Account.Get<MessageBoard>();
        board.Posts.RemoveAll(post => removed.DeletedIds.Contains(post.WriterId));
        foreach (var reply in board.Posts.Where(post => removed.DeletedIds.Contains(post.QuotedId ?? "")))
        {
            News.Reword(removed.Account, reply.Content, reply.Text);
            reply.Quote = reply.QuotedId = null;
        }
    }

    /// <summary>Whether a post with this text can still be read on the owner's board.</summary>
    internal static bool Shows(Account owner, string content) =>
        owner.Get<MessageBoard>().Posts.Exists(post => post.WriterId == owner.OpenId && post.Content == content && !post.IsHidden);

    private static PbArticle Describe(Call call, BoardPost post, int index)
    {
        var (writer, isHidden) = (new Account(call, post.WriterId), post.IsHidden);
        var profile = writer.Profile;
        return new()
        {
            article_index = index, open_id = post.WriterId, nickname = profile.Nickname, level = profile.Level, gender = profile.Gender,
            profile_image_idx = profile.Image, profile_border = profile.Border, uploaded_picture_url = Album.PhotoOf(writer), platform_picture = "",
            content = isHidden ? "" : post.Content,
            create_ts = post.Time, like_count = post.Likers.Count, is_banned = isHidden,
        };
    }

    /// <summary>
    /// Chooses the post that goes when a new one has filled the board: an old one from the address with the most posts. Posts of players whom the
    /// owner follows stay as long as there are others.
    /// </summary>
    private BoardPost ChooseSurplus(Account owner)
    {
        var friends = owner.Get<Circle>().Followed.Append(owner.OpenId).ToHashSet();
        var posts = Posts.Skip(1).Where(post => post.Index != Pinned).Reverse().ToList();
        var strangers = posts.FindAll(post => !friends.Contains(post.WriterId));
        return (strangers.Count > 0 ? strangers : posts).ChooseSurplus(post => new Account(owner.Call, post.WriterId).Share());
    }

    /// <summary>
    /// Reads a new post. A reply must quote an existing post of this board word for word, so that nobody can invent another player's words.
    /// </summary>
    private BoardPost Read(Account writer, string content)
    {
        var (call, start) = (writer.Call, content.IndexOf(ReplyStart, StringComparison.Ordinal));
        var post = new BoardPost { Index = (int)call.Data.NextId("post"), WriterId = writer.OpenId, Time = call.Now };
        if (start >= 0 && content.EndsWith(ReplyEnd, StringComparison.Ordinal))
        {
            post.Quote = content[..start];
            content = content[(start + ReplyStart.Length)..^ReplyEnd.Length];
            var words = post.Quote.Split(": ", 2)[^1];
            // The writer of the quoted post may have taken a new name since the player has read it.
            var quoted = Posts.Find(old => post.Quote == QuoteOf(old)) ?? Posts.Find(old => old.Text == words) ?? throw new Refusal(EC_INVALID_ARTICLE_INDEX);
            (post.Quote, post.QuotedId) = (QuoteOf(quoted), quoted.WriterId);
        }
        Refusal.If(content.Contains(ReplyStart) || content.Contains(ReplyEnd), EC_INVALID_TEXT_FILTER);
        Refusal.If(content == "", EC_INVALID_TEXT_LENGTH);
        post.Text = call.CheckText(content, LongestPost);
        return post;

        string QuoteOf(BoardPost old) => $"{call.Find(old.WriterId)?.Profile.Nickname}: {old.Text}";
    }
}

public sealed class BoardPost : Reportable
{
    public int Index { get; set; }
    public string WriterId { get; set; } = "";
    public string Text { get; set; } = "";

    /// <summary>For a reply: the name and the text of the post that it answers.</summary>
    public string? Quote { get; set; }
    public string? QuotedId { get; set; }
    public long Time { get; set; }
    public HashSet<string> Likers { get; set; } = [];

    /// <summary>The post as clients show it, with the quote.</summary>
    public string Content => Quote == null ? Text : Quote + MessageBoard.ReplyStart + Text + MessageBoard.ReplyEnd;
}
