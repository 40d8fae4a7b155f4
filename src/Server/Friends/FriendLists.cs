/*
 * Answers clients that ask for a list of players, for recommendations, for the statuses of given
 * ids or for a player by nickname. The handlers gather open ids or accounts, cut out the part to
 * send and have PlayerRecords describe the players as the caller sees them. Strangers filters and
 * sorts the candidates for both kinds of recommendation: List feeds it players who are online,
 * Recommend feeds it the accounts picked by SomeAccounts.
 */
using System.Text;
using static Kiv.Protocol.FriendListType;

namespace Kiv.Server;

/// <summary>The lists in which players find each other: friends, fans, recommended players and so on.</summary>
internal static class FriendLists
{
    private const int PageSize = 200, RecommendedPerPage = 20, MostStatuses = 400, MostConsidered = 120;

    /// <summary>
    /// The switch merely collects ids in the order to be shown; paging and describing follow once
    /// for whichever list it was. An unknown type gives an empty list, not a refusal. Asking for
    /// FLT_NEAR also changes state, because FindNear stores or clears the caller's network.
    /// </summary>
    [Handler]
    private static SCFriendList List(Call call, CSFriendList request)
    {
        Refusal.If(request.page < 0, EC_INVALID_PAGE_NUM);
        var (me, circle) = (call.Me, call.Me.Get<Circle>());
        // This server has no platform friends.
        List<string> all = request.list_type switch
        {
            FLT_FRIEND => circle.Followed,
            FLT_FAN => [.. circle.Fans.AsEnumerable().Reverse()],
            FLT_NEAR => [.. Whereabouts.FindNear(call, request.is_hiding).Select(near => near.OpenId)],
            FLT_TOGETHER => [.. me.Get<Encounters>().Players.Select(met => met.OpenId)],
            FLT_INVITE_RECOMMENDED =>
            [
                .. Strangers(me, [.. call.Server.Online.Take(MostConsidered).Select(client => client.OpenId!)])
                    .Where(other => Parties.CheckInvitee(me, other) == EC_OK).Take(RecommendedPerPage).Select(other => other.OpenId),
            ],
            _ => [],
        };
        // The total counts the ids of the whole list, not those of the page, so that clients can
        // tell how many pages there are.
        var reply = new SCFriendList
        {
            list_type = request.list_type, page = request.page, total_friend_count = all.Count, total_favourite_count = circle.Favourites.Count,
            partner_friend_info = call.Find(circle.PartnerId)?.DescribeTo(me),
        };
        // 450 ids make chunks of 200, 200 and 50. Page 2 gets the last 50, and page 3 finds no
        // chunk and is sent empty.
        reply.friends.AddRange(call.FindAll(all.Chunk(PageSize).ElementAtOrDefault(request.page) ?? []).Select(other => other.DescribeTo(me)));
        if (request.list_type == FLT_TOGETHER)
            reply.friends.ForEach(me.Get<Encounters>().AddLastMatch);
        return reply;
    }

    /// <summary>Clients begin at any page. After the last player the list starts again, so that every page is full.</summary>
    [Handler]
    private static SCRecommendUserList Recommend(Call call, CSRecommendUserList request)
    {
        Refusal.If(request.page_number < 0, EC_INVALID_PAGE_NUM);
        var all = Strangers(call.Me, SomeAccounts(call.Me)).FindAll(other => request.gender == Gender.GENDER_NONE || other.Profile.Gender == request.gender);
        // Rounds up: 41 players give (41 + 19) / 20 = 3 pages, and none give 0.
        var reply = new SCRecommendUserList { page_number = request.page_number, page_limit = (all.Count + RecommendedPerPage - 1) / RecommendedPerPage };
        // The smaller bound keeps a player from appearing twice on a page. With no players the
        // loop doesn't run, so the remainder below never divides by zero.
        for (var i = 0; i < Math.Min(all.Count, RecommendedPerPage); i++)
        {
            // With 45 players, page 2 begins at index 40 and its sixth entry is index 0 again. The
            // product is computed as a long because a huge page number would overflow an int.
            var other = all[(int)(((long)request.page_number * RecommendedPerPage + i) % all.Count)];
            var info = other.DescribeTo(call.Me);
            info.recomm_reason = other.Get<Flowers>().Charm > 0 ? RecommendReason.RR_CHARISMA : RecommendReason.RR_LADDER;
            reply.recommend_list.Add(info);
        }
        return reply;
    }

    [Handler]
    private static SCUserStatus Statuses(Call call, CSUserStatus request)
    {
        var reply = new SCUserStatus();
        // An id without an account still gets an entry, marked as unregistered. Ids after the
        // first 400 get none.
        reply.status_list.AddRange(request.user_open_ids.Take(MostStatuses)
            .Select(id => new SCUserStatus.StatusInfo { openid = id, status = call.Find(id)?.StatusFor(call.Me) ?? PlayerStatus.PS_UNREGISTERED }));
        return reply;
    }

    [Handler]
    private static SCUserSearch Search(Call call, CSUserSearch request) => call.FindByNickname(request.nickname) is { } found
        ? new() { found = found.DescribeTo(call.Me), follow_status = call.Me.RelationTo(found) }
        : new();

    /// <summary>Returns all accounts while there are few. Later it returns a part of them, and another part each day.</summary>
    private static List<string> SomeAccounts(Account me)
    {
        var data = me.Call.Data;
        // The hash depends on the player and the day, so the starting point differs between
        // players but holds still for a day. Pages requested one after another therefore draw on
        // the same accounts.
        var start = Convert.ToHexStringLower(EncryptionUtility.Sha256Sum(Encoding.UTF8.GetBytes($"{me.OpenId} {me.Call.Calendar.Day.Number}")));
        // The second read fills up the list when the first finds too few keys. Union drops the
        // repeated ones and leaves those of the first read in front.
        return [.. data.Keys<Profile>(start, MostConsidered).Union(data.Keys<Profile>("", MostConsidered)).Take(MostConsidered)];
    }

    /// <summary>The people whom the player could still follow, and then the neighbours. Players of a similar level come first.</summary>
    private static List<Account> Strangers(Account me, List<string> people) =>
    [
        .. me.Call.FindAll(people).Union(Neighbours.All(me.Call))
            .Where(other => other != me && !me.Follows(other) && !me.Blocks(other) && !other.Blocks(me))
            .Where(other => other.Get<Settings>() is { CanFriend: true, CanShowProfile: true })
            .OrderBy(other => (other.IsComputer, Math.Abs(other.Profile.Level - me.Profile.Level))),
    ];
}
