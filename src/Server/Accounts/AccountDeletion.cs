using Kiv.Tables.Texts;

namespace Kiv.Server;

/// <summary>An account is about to be deleted. Features remove what others could still see of it; its own documents are deleted automatically.</summary>
public sealed record AccountDeleted(Account Account)
{
    /// <summary>Stands for his name in what others keep, such as mail and past matches. It has a space, so nobody can take it.</summary>
    public static string FormerName => I18N.Get("PROFILE:WORD_FORMER_PLAYER", I18N.Localization.kEnglish);
}

/// <summary>An account is deleted in two steps; between them the client removes it from the platform.</summary>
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
        call.Raise(new AccountDeleted(me));
        LeaveClub(me);
        LeaveOthers(me);
        foreach (var (id, _) in call.Data.All<StoredFile>().Where(file => file.Document.Owner == me.OpenId))
            FileStore.Delete(call, id);
        Nicknames.Release(me);
        call.Data.RemoveOwn(me.OpenId);
        call.Data.Remove<Profile>(me.OpenId);
        return new();
    }

    /// <summary>The member who has been there longest takes a master's place.</summary>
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
                club.MasterId = club.Members[0].OpenId;
                club.Notify(me.Call, ClubNotificationType.CNT_MASTER_CHANGED);
            }
        }
    }

    private static void LeaveOthers(Account me)
    {
        foreach (var other in me.Call.Accounts)
        {
            var circle = other.Get<Circle>();
            if (circle.Fans.Remove(me.OpenId))
                other.Push(new SCNotifyUnFollow { open_id = me.OpenId });
            circle.Followed.Remove(me.OpenId);
            circle.Favourites.Remove(me.OpenId);
            circle.Blocked.Remove(me.OpenId);
            other.Get<Flowers>().Senders.Remove(me.OpenId);
        }
    }
}
