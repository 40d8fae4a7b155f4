/*
 * Keeps one board per club, with its posts and an optional pinned notice. Club writes the joining
 * and leaving lines through Write, and members' own posts reach it through Post after the checks.
 * Each post gets a rising index, which Pin uses to find it.
 */
namespace Kiv.Server;

/// <summary>A club's posts, the oldest first. They are stored under the club's id.</summary>
[Stored("club-board")]
internal sealed class ClubBoard
{
    private const int PageSize = 20, Unpin = -1;

    /// <summary>
    /// Only ever counts up, so an index isn't reused after posts are dropped or deleted. The first
    /// post gets 1, so Unpin can't match a post.
    /// </summary>
    public int LastIndex { get; set; }
    public List<ClubPost> Posts { get; set; } = [];

    /// <summary>A copy of the pinned post. It stays when the board has dropped the old post itself.</summary>
    public ClubPost? Notice { get; set; }

    public static void Write(Club club, Account writer, string content, ClubArticleType type = ClubArticleType.CAT_NORMAL)
    {
        // The club is passed in because Club.Dismiss has already cleared the writer's ClubId when
        // it writes the leaving line. Beyond the configured count, the oldest posts are dropped.
        var board = writer.Call.Data.Get<ClubBoard>(club.Id);
        var post = new ClubPost(++board.LastIndex, writer.OpenId, content, writer.Call.Now, type);
        board.Posts = [.. board.Posts.Append(post).TakeLast(ConfigGlobalTable.GetInt("Club:MaxArticleCount"))];
    }

    /// <summary>Deletes all posts by the member, and the automatic lines about them.</summary>
    public static void Forget(Club club, Account writer)
    {
        var board = writer.Call.Data.Get<ClubBoard>(club.Id);
        board.Posts.RemoveAll(post => post.WriterId == writer.OpenId);
        // The notice is held apart from Posts, so it has to be cleared separately.
        if (board.Notice?.WriterId == writer.OpenId)
            board.Notice = null;
    }

    /// <summary>Page 0 holds the newest posts.</summary>
    [Handler]
    private static SCClubArticles Show(Call call, CSClubArticles request)
    {
        Refusal.If(request.page < 0, EC_INVALID_PAGE_NUM);
        var board = call.Data.Get<ClubBoard>(Club.Own(call).Id);
        var reply = new SCClubArticles { page = request.page, total_count = board.Posts.Count, notice = board.Notice?.Describe(call) };
        // Pages are cut from the newest end, then turned back to oldest first. With 45 posts, page
        // 0 holds the 26th to 45th and page 2 the first five; page 3 is empty. Enumerable.Reverse
        // is called by name because the list's own Reverse would reorder the stored posts.
        var page = Enumerable.Reverse(board.Posts).Chunk(PageSize).ElementAtOrDefault(request.page) ?? [];
        reply.articles.AddRange(Enumerable.Reverse(page).Select(post => post.Describe(call)));
        return reply;
    }

    [Handler]
    private static SCClubArticleCreate Post(Call call, CSClubArticleCreate request)
    {
        var (club, content) = (Club.Own(call), request.content ?? "");
        // Null content counts as empty. Unlike in chat, a banned word refuses the whole text
        // instead of being masked.
        Refusal.If(content == "" || content.Length > ConfigGlobalTable.GetInt("Club:MaxArticleLength"), EC_WRONG_ARGUMENT);
        call.RefuseIfMuted(content);
        Refusal.If(call.Words().FindBannedWordIncluded(content).Any(), EC_INVALID_TEXT_FILTER);
        Write(club, call.Me, content);
        club.Notify(call, ClubNotificationType.CNT_ARTICLE_ADDED, except: call.Me.OpenId);
        return new();
    }

    [Handler]
    private static SCClubArticleMakeNotice Pin(Call call, CSClubArticleMakeNotice request)
    {
        var board = call.Data.Get<ClubBoard>(Club.Led(call).Id);
        // Only a post still on the board can be pinned, and it replaces the former notice.
        board.Notice = request.index == Unpin ? null : board.Posts.Find(post => post.Index == request.index) ?? throw new Refusal(EC_CLUB_ARTICLE_NOT_EXIST);
        return new();
    }
}

internal sealed record ClubPost(int Index, string WriterId, string Content, long Time, ClubArticleType Type)
{
    /// <summary>
    /// The writer is looked up at each display, and is null if no account is found.
    /// </summary>
    public PbClubArticle Describe(Call call) => new()
    {
        index = Index, writer = call.Find(WriterId)?.DescribeSimply(), content = Neighbours.Translate(WriterId, Content, call.Me), timestamp = Time,
        article_type = Type,
    };
}
