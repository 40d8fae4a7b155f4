using static Kiv.Protocol.SocialActionType;

namespace Kiv.Server;

/// <summary>The latest news about an account, which its followers read.</summary>
[Stored("news")]
public sealed class News
{
    private const int MostKept = 10, MostShown = 50, MostChecked = 10;

    public List<NewsItem> Items { get; set; } = [];

    /// <param name="context">The file of a picture, or the text of a post.</param>
    public static void Post(Account account, SocialActionType type, string context = "", LadderTierType tier = default)
    {
        var news = account.Get<News>();
        news.Items = [.. news.Items.Append(new NewsItem(type, account.Call.Now, context, tier, IsReadable: true)).TakeLast(MostKept)];
    }

    /// <summary>
    /// Notes which posts others can still read, because reading the boards of all followed players each time would take too long. Call this when
    /// a post has gone from the account's board, or was hidden or restored.
    /// </summary>
    public static void CheckPosts(Account account)
    {
        var news = account.Get<News>();
        // The posts of computer players are on no board.
        news.Items = news.Items.ConvertAll(item =>
            item with { IsReadable = item.Type != SAT_WRITE_ARTICLE || account.IsComputer || MessageBoard.Shows(account, item.Context) });
    }

    public static void Reword(Account account, string context, string newContext)
    {
        var news = account.Get<News>();
        news.Items = news.Items.ConvertAll(item => item.Context == context ? item with { Context = newContext } : item);
    }

    [Handler]
    private static SCFriendsSocialActions Show(Call call, CSFriendsSocialActions request)
    {
        var (reply, idols) = (new SCFriendsSocialActions(), call.FindAll(call.Me.Get<Circle>().Followed).ToList());
        // Older versions of the server stored news without marks. To read all these boards at once would take too long, so a player who follows
        // many others sees their news little by little.
        foreach (var idol in idols.Where(static idol => idol.Get<News>().Items.Exists(static item => item.IsReadable == null)).Take(MostChecked))
            CheckPosts(idol);
        reply.actions.AddRange((
            from idol in idols
            where idol.Get<Settings>().CanShowProfile
            from item in idol.Get<News>().Items
            where item.Type == SAT_UPLOAD_PICTURE ? Album.Shows(idol, item.Context) : item.IsReadable == true
            orderby item.Time descending
            select new SCFriendsSocialActions.SocialAction
            {
                open_id = idol.OpenId, nickname = idol.Profile.Nickname, profile_image_idx = idol.Profile.Image, profile_border = idol.Profile.Border,
                main_picture_url = Album.PhotoOf(idol), action_type = item.Type, action_ts = item.Time, tier_type = item.Tier,
                action_context = item.Type == SAT_UPLOAD_PICTURE ? Album.AddressOf(call, item.Context)
                    : Neighbours.Translate(idol.OpenId, item.Context, call.Me),
            }).Take(MostShown));
        return reply;
    }

    // Runs after the ratings have changed.
    [Listener(Order = 100)]
    private static void TellOfRankUps(Call call, MatchEnded end)
    {
        foreach (var seat in end.People)
        {
            if (end.Result.results[seat.Slot] is { ladder_profile: { } now, old_ladder_profile: { } before } && now.ladder_tier > before.ladder_tier)
                Post(new Account(call, seat.OpenId), RankUpIn(now.ranking_mode), tier: now.ladder_tier);
        }
    }

    private static SocialActionType RankUpIn(RankingMode mode) => mode switch
    {
        RankingMode.RM_LADDER_REVIVAL => SAT_RANK_UP_REVIVAL,
        RankingMode.RM_LADDER_SURVIVAL => SAT_RANK_UP_SURVIVAL,
        RankingMode.RM_LADDER_CASUAL => SAT_RANK_UP_CASUAL,
        _ => SAT_RANK_UP,
    };
}

/// <param name="IsReadable">False for a post that is gone or hidden. Null if an older version of the server has stored the item.</param>
public sealed record NewsItem(SocialActionType Type, long Time, string Context, LadderTierType Tier, bool? IsReadable = null);
