using Kiv.Tables.Texts;

namespace Kiv.Server;

/// <summary>
/// An account is about to be deleted. Features remove what other players could still see of it. The account's own documents are deleted
/// automatically.
/// </summary>
public sealed record AccountDeleted(Account Account)
{
    /// <summary>
    /// Replaces the player's name in other players' mail, past matches and so on. It contains a space, so no player can choose it.
    /// </summary>
    public static string FormerName => I18N.Get("PROFILE:WORD_FORMER_PLAYER", I18N.Localization.kEnglish);
}

/// <summary>
/// Raised for every remaining account after others were deleted, since any of them may still show something of the deleted ones. This takes
/// many transactions, so that other players don't have to wait.
/// </summary>
public sealed record TracesRemoved(Account Account, HashSet<string> DeletedIds)
{
    /// <summary>A listener with much to do has done a part of it. The event will be raised for this account again.</summary>
    public bool IsUnfinished { get; set; }
}

/// <summary>An account is deleted in two steps. Between them the client removes the account from the platform.</summary>
[Stored("deletion", IsTransient = true)]
internal sealed class AccountDeletion
{
    public bool HasBegun { get; set; }

    [Handler]
    private static SCUnregisterAccount Unregister(Call call, CSUnregisterAccount request)
    {
        var (me, deletion) = (call.Me, call.Me.Get<AccountDeletion>());
        Refusal.If(Room.Of(me) != null || Matches.IsIn(me), EC_UNREGISTER_INVALID_TYPE);
        if (request.type == UnregisterAccountType.UAT_INITIALIZE)
        {
            deletion.HasBegun = true;
            return new();
        }
        Refusal.Unless(request.type == UnregisterAccountType.UAT_FINALIZE && deletion.HasBegun, EC_UNREGISTER_INVALID_TYPE);
        call.Raise(new LoggedOut(me));
        Delete(me);
        // Logs the client out, so that it can't go on under an id that a new account may get.
        call.AfterCommit(() => call.Server.SetLogin(call.Client, null));
        return new();
    }

    /// <summary>
    /// For the operator: disconnects the player and deletes the account. Returns false during a match, which still has to pay its rewards.
    /// </summary>
    public static bool TryDelete(Account account)
    {
        if (Matches.IsIn(account))
            return false;
        Switches.Kick(account);
        // A player who has left a custom match keeps the seat in its room for a while.
        account.Call.Raise(new LeftRoom(account));
        Delete(account);
        return true;
    }

    private static void Delete(Account me)
    {
        var call = me.Call;
        call.Raise(new AccountDeleted(me));
        LeaveClub(me);
        FileStore.DeleteAll(me);
        Nicknames.Release(me);
        call.Data.RemoveOwn(me.OpenId);
        call.Data.Remove<Profile>(me.OpenId);
        call.Data.Put(me.OpenId, new Traces());
        call.AfterCommit(() => call.Server.RunInBackground(RemoveTraces));
    }

    [Listener]
    private static void GoOn(Call call, ServerStarted started) => call.AfterCommit(() => call.Server.RunInBackground(RemoveTraces));

    /// <summary>
    /// Goes through all accounts once for all that were deleted before. Those that are deleted meanwhile wait for the next search.
    /// </summary>
    private static bool RemoveTraces(Call call)
    {
        const int mostAtOnce = 100;
        var search = call.Data.Get<TraceSearch>();
        if (search.DeletedIds.Count == 0)
            search.DeletedIds = [.. call.Data.Keys<Traces>()];
        if (search.DeletedIds.Count == 0)
            return false;
        var keepers = new Queue<string>(call.Data.Keys<Profile>(search.Next, mostAtOnce + 1));
        for (var count = 0; count < mostAtOnce && call.Server.HasTime && keepers.TryPeek(out var id); count++)
        {
            var removed = new TracesRemoved(new Account(call, id), search.DeletedIds);
            call.Raise(removed);
            if (removed.IsUnfinished)
                break;
            keepers.Dequeue();
        }
        search.Next = keepers.FirstOrDefault("");
        if (keepers.Count == 0)
        {
            foreach (var deletedId in search.DeletedIds)
                call.Data.Remove<Traces>(deletedId);
            search.DeletedIds = [];
        }
        return true;
    }

    /// <summary>If the master leaves, the person who joined first becomes the master. A neighbour never decides anything for the others.</summary>
    private static void LeaveClub(Account me)
    {
        foreach (var club in Club.All(me.Call))
        {
            club.Applicants.Remove(me.OpenId);
            club.Members.RemoveAll(member => member.OpenId == me.OpenId);
            ClubBoard.Forget(club, me);
            if (club.Members.Count == 0)
            {
                me.Call.Data.Remove<Club>(club.Id);
            }
            else if (club.MasterId == me.OpenId)
            {
                club.MasterId = (club.Members.Find(static member => !ComputerAccount.Is(member.OpenId)) ?? club.Members[0]).OpenId;
                club.Notify(me.Call, ClubNotificationType.CNT_MASTER_CHANGED);
            }
        }
    }

    [Listener]
    private static void Forget(Call call, TracesRemoved removed)
    {
        var (circle, deletedIds) = (removed.Account.Get<Circle>(), removed.DeletedIds);
        foreach (var lostFan in circle.Fans.FindAll(deletedIds.Contains))
            removed.Account.Push(new SCNotifyUnFollow { open_id = lostFan });
        foreach (var list in (List<string>[])[circle.Fans, circle.Followed, circle.Favourites, circle.Blocked])
            list.RemoveAll(deletedIds.Contains);
        deletedIds.ToList().ForEach(id => removed.Account.Get<Flowers>().Senders.Remove(id));
    }

    /// <summary>Stored under the id of a deleted account until no other account shows anything of it.</summary>
    [Stored("traces")]
    private sealed class Traces;

    /// <summary>If the server stops, the search begins again.</summary>
    [Stored("trace-search", IsTransient = true)]
    private sealed class TraceSearch
    {
        public HashSet<string> DeletedIds { get; set; } = [];

        /// <summary>The account with which the search continues.</summary>
        public string Next { get; set; } = "";
    }
}
