/*
 * Routes a client's channel message to a listing, a join, a leave or a chat line, all working on
 * one stored map from channel name to member ids. The first join creates a channel and the last
 * leave removes it. A successful join, leave or line returns no reply; the player learns of it
 * from the copy that is pushed to the members. Logging out or moving takes the player out of all
 * channels.
 */
using Kiv.Tables.Chat;
using static Kiv.Protocol.ChannelMessage.ChannelError;

namespace Kiv.Server;

/// <summary>The public chat channels. All members, the sender included, are sent each line and learn who joins and leaves.</summary>
[Stored("channels", IsTransient = true)]
internal sealed class Channels
{
    private const int LongestName = 32;
    private const int MostPerMember = 4;

    /// <summary>The members' open ids by channel. Empty channels are removed.</summary>
    public Dictionary<string, List<string>> Members { get; set; } = [];

    /// <summary>
    /// The last matching row wins, and 100 applies if the table has none.
    /// </summary>
    private static int Capacity =>
        ChatChannelPreferencesTable.Get()!.Rows.LastOrDefault(row => row is { Language: "DEFAULT", Key: "MaxUsersInChannel" })?.Value ?? 100;

    [Handler]
    private static ChannelMessage? Receive(Call call, ChannelMessage message)
    {
        // Without a channel name the message asks for the list. If both flags are set, join wins
        // over leave.
        var channels = call.Data.Get<Channels>();
        if (!message.ShouldSerializechannel())
            return channels.List();
        var error = message.join ? channels.Join(call.Me, message.channel)
            : message.leave ? channels.Leave(call.Me, message.channel)
            : channels.Say(call.Me, message);
        return error == null ? null : new ChannelMessage { channel = message.channel, error_code = error.Value };
    }

    [Listener]
    private static void OnLogout(Call call, LoggedOut logout) => LeaveAll(logout.Account);

    [Listener]
    private static void OnMove(Call call, Moved move) => LeaveAll(move.Account);

    private static void LeaveAll(Account account)
    {
        // Leave may remove an emptied channel during the loop, so this walks a copy of the names.
        // Channels without the player only return EC_ALREADY_LEFT, which is ignored here.
        var channels = account.Call.Data.Get<Channels>();
        foreach (var name in channels.Members.Keys.ToArray())
            channels.Leave(account, name);
    }

    private ChannelMessage List()
    {
        var list = new ChannelMessage();
        list.channels.AddRange(Members.Select(channel => new ChannelListMessage { channel_name = channel.Key, num_members = (uint)channel.Value.Count }));
        return list;
    }

    private ChannelMessage.ChannelError? Join(Account account, string name)
    {
        // A new list isn't stored until all checks have passed, so a refused join leaves no empty
        // channel behind. A player in three channels may join a fourth, but not a fifth.
        var members = Members.GetValueOrDefault(name) ?? [];
        if (members.Contains(account.OpenId))
            return EC_ALREADY_JOINED;
        if (members.Count >= Capacity)
            return EC_FULL_MEMBER;
        if (name.Length is 0 or > LongestName || Members.Values.Count(others => others.Contains(account.OpenId)) >= MostPerMember)
            return EC_CANNOT_CREATE_CHANNEL;
        (Members[name] = members).Add(account.OpenId);
        Tell(account, new ChannelMessage { channel = name, join = true });
        return null;
    }

    private ChannelMessage.ChannelError? Leave(Account account, string name)
    {
        if (!IsMember(account, name))
            return EC_ALREADY_LEFT;
        // Told before the removal, so that the leaver gets the message too and the channel still
        // exists for Tell.
        Tell(account, new ChannelMessage { channel = name, leave = true });
        Members[name].Remove(account.OpenId);
        if (Members[name].Count == 0)
            Members.Remove(name);
        return null;
    }

    private ChannelMessage.ChannelError? Say(Account account, ChannelMessage message)
    {
        if (!IsMember(account, message.channel))
            return EC_ALREADY_LEFT;
        var line = message.tiny_chat_message;
        var (quota, share, now) = (account.Call.Server.Service<Quotas>().ChannelLines, account.Share(), account.Call.Server.Uptime);
        // Anybody can make many new accounts, but not many that have played.
        var isCounted = Complaints.IsNewcomer(account);
        // A used-up quota skips Admit, so it takes no turn from the account's own pace. The quota
        // is charged only after Admit accepts the line.
        var result = isCounted && quota.IsUsedUp(share, now) ? EC_CHAT_SEND_FAILED : ChatRules.Admit(account, ref line);
        if (result == EC_CHAT_SEND_FAILED)
            account.Push(new SCChatResult { result = result });
        if (result != EC_OK)
            return null;
        if (isCounted)
            quota.Use(share, now);
        Tell(account, new ChannelMessage { channel = message.channel, tiny_chat_message = line });
        SaidLines.Note(account, line!.msg, Members[message.channel]);
        return null;
    }

    private bool IsMember(Account account, string name) => Members.GetValueOrDefault(name)?.Contains(account.OpenId) == true;

    private void Tell(Account sender, ChannelMessage message)
    {
        // The channel must exist, or the lookup throws. Callers make sure of it by adding or
        // checking the member first.
        message.sender = sender.OpenId;
        foreach (var member in Members[message.channel])
            new Account(sender.Call, member).Push(message);
    }
}
