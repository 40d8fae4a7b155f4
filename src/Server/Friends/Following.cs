/*
 * Keeps the Circle lists of two accounts in step as one follows, favours or blocks the other. A
 * follow is written twice, in the fan's Followed and the idol's Fans, and unfollowing takes both
 * entries out again. The follow request checks a quota and then runs the public Follow method,
 * which holds the rules, tells the idol and raises Followed. Fans that come while the idol is away
 * are also noted in MissedFans, which the next login reports and empties.
 */
namespace Kiv.Server;

/// <summary>One account has begun to follow another.</summary>
public sealed record Followed(Account Fan, Account Idol);

/// <summary>The requests for following players, marking them as favourites and blocking them.</summary>
public static class Following
{
    public const int MostFollowed = 200;

    /// <summary>
    /// Once 100 fans are noted, later ones are still added to Fans, but the next login doesn't
    /// announce them.
    /// </summary>
    private const int MostMissed = 100;

    public static void Follow(this Account fan, Account idol)
    {
        Refusal.If(fan == idol, EC_FRIEND_CANNOT_ACT_ON_SELF);
        Refusal.If(fan.Follows(idol), EC_FRIEND_ALREADY_FRIEND);
        // An idol who already follows the fan can always be followed back, even if their settings
        // refuse friends or they have blocked the fan.
        Refusal.If(!idol.Follows(fan) && (!idol.Get<Settings>().CanFriend || idol.Blocks(fan)), EC_FRIEND_REFUSE_REQUEST);
        // With 199 followed, one more is accepted; with 200, it is refused.
        Refusal.If(fan.Get<Circle>().Followed.Count >= MostFollowed, EC_FRIEND_LIST_FULL);
        fan.Get<Circle>().Followed.Add(idol.OpenId);
        idol.Get<Circle>().Fans.Add(fan.OpenId);
        var missed = idol.Get<Circle>().MissedFans;
        if (idol.Client is null or { IsLost: true } && !idol.IsComputer && missed.Count < MostMissed)
            missed.Add(fan.OpenId);
        TellOfFan(idol, fan);
        fan.Call.Raise(new Followed(fan, idol));
    }

    private static void TellOfFan(Account idol, Account fan) =>
        idol.Push(new SCFollowNotification { id = fan.OpenId, nickname = fan.Profile.Nickname, is_both = idol.Follows(fan) });

    [Listener]
    private static void TellOfMissedFans(Call call, LoggedIn login)
    {
        var circle = login.Account.Get<Circle>();
        // Intersecting drops fans who have unfollowed since, and lists a fan only once who
        // followed, left and followed again.
        foreach (var fan in call.FindAll(circle.MissedFans.Intersect(circle.Fans)))
            TellOfFan(login.Account, fan);
        circle.MissedFans.Clear();
    }

    /// <summary>A client that is back gets all messages from the time without a connection.</summary>
    [Listener]
    private static void OnLineChanged(Call call, LineChanged change)
    {
        if (!change.IsLost)
            change.Account.Get<Circle>().MissedFans.Clear();
    }

    [Handler]
    private static SCFollowUser Follow(Call call, CSFollowUser request)
    {
        var idol = call.Find(request.follow_open_id) ?? throw new Refusal(EC_FRIEND_OTHER_NO_EXIST);
        var (quota, pair) = (call.Server.Service<Quotas>().Follows, (call.Me.OpenId, idol.OpenId));
        Refusal.If(quota.IsUsedUp(pair, call.Server.Uptime), EC_FRIEND_NOT_DAY_PASSED_AFTER_REMOVAL);
        call.Me.Follow(idol);
        // Used only after the commit, so that a refused follow doesn't count against the pair.
        call.AfterCommit(() => quota.Use(pair, call.Server.Uptime));
        return new() { friend_info = idol.DescribeTo(call.Me), target_fan_count = idol.Get<Circle>().Fans.Count };
    }

    /// <summary>Also works if the other account was deleted.</summary>
    [Handler]
    private static SCUnFollowUser Unfollow(Call call, CSUnFollowUser request)
    {
        // Built from the id without a lookup, since call.Find would not return a deleted account.
        var (me, idol) = (call.Me, new Account(call, request.open_id ?? ""));
        var (mine, theirs) = (me.Get<Circle>(), idol.Get<Circle>());
        Refusal.If(mine.PartnerId == idol.OpenId, EC_INVALID_UNFOLLOW_IN_PARTNERSHIP);
        Refusal.Unless(mine.Followed.Remove(idol.OpenId), EC_NOT_FRIEND);
        theirs.Fans.Remove(me.OpenId);
        mine.Favourites.Remove(idol.OpenId);
        // A favourite needs both to follow each other, so the end of one follow removes the mark
        // on both sides.
        theirs.Favourites.Remove(me.OpenId);
        idol.Push(new SCNotifyUnFollow { open_id = me.OpenId });
        return new() { target_open_id = idol.OpenId, target_fan_count = theirs.Fans.Count, follow_status = me.RelationTo(idol) };
    }

    [Handler]
    private static SCFavouriteFriend Favour(Call call, CSFavouriteFriend request)
    {
        var (friend, favourites) = (call.Find(request.target_open_id), call.Me.Get<Circle>().Favourites);
        Refusal.Unless(friend != null && call.Me.Follows(friend), EC_FAVOURITE_FRIEND_NOT_FOLLOWING);
        // Removing first means that marking a friend again doesn't count them twice: with a limit
        // of 10 and 10 favourites, the count is 9 here and the friend goes back in, as the latest.
        favourites.Remove(friend.OpenId);
        if (!request.is_favourite)
            return new();
        Refusal.Unless(friend.Follows(call.Me), EC_FAVOURITE_FRIEND_NOT_BOTH_FOLLOW);
        Refusal.If(favourites.Count >= ConfigGlobalTable.GetInt("Friend:MaxFavoriteUserCount"), EC_FAVOURITE_FRIEND_MAX_COUNT);
        favourites.Add(friend.OpenId);
        return new();
    }

    [Handler]
    private static SCGetIgnoreList ListBlocked(Call call, CSGetIgnoreList request)
    {
        var reply = new SCGetIgnoreList();
        reply.ignore_list.AddRange(call.FindAll(call.Me.Get<Circle>().Blocked).Select(blocked => blocked.DescribeSimply()));
        return reply;
    }

    [Handler]
    private static SCSetIgnoreUser Block(Call call, CSSetIgnoreUser request)
    {
        var other = call.Find(request.target_open_id) ?? throw new Refusal(EC_USER_UNREGISTERED);
        var blocked = call.Me.Get<Circle>().Blocked;
        Refusal.If(other == call.Me, EC_INVALID_IGNORE_ON_SELF);
        Refusal.If(blocked.Contains(other.OpenId), EC_ALREADY_IGNORE_USER);
        Refusal.If(blocked.Count >= ConfigGlobalTable.GetInt("Chat:UserIgnoreLimit"), EC_FULL_IGNORE_LIST);
        // Follows between the two stay as they are. The block matters when the other account tries
        // to follow later.
        blocked.Add(other.OpenId);
        return new() { ignore_info = other.DescribeSimply() };
    }

    [Handler]
    private static SCClearIgnoreUser Unblock(Call call, CSClearIgnoreUser request) =>
        call.Me.Get<Circle>().Blocked.Remove(request.target_open_id) ? new() : throw new Refusal(EC_NOT_EXIST_IGNORE_LIST);
}
