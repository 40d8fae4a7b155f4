/*
 * Checks the chat channels that players join by name: who hears what, under which name, and how
 * much a channel carries. The first test listens through MulticastClient and collects what it
 * hears as short texts. The second sends raw messages from many accounts and counts what arrives
 * at the first of them.
 */
using System.Net;

namespace Kiv.Server.Tests;

public sealed class ChannelTests : ServerTest
{
    [Fact]
    public void Members_hear_joins_lines_and_leaves_under_the_true_name_until_they_move()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        // Bob's client claims a false sender, and his line below claims to come from Ann. Both
        // must be ignored in favour of his session.
        var (anns, bobs) = (new MulticastClient(ann.Session) { Sender = ann.OpenId }, new MulticastClient(bob.Session) { Sender = "somebody else" });
        var heard = new List<string>();
        anns.Joined += (_, member) => heard.Add($"+{member}");
        anns.Left += (_, member) => heard.Add($"-{member}");
        anns.ChannelList += list => heard.AddRange(list.Select(channel => $"{channel.channel_name}={channel.num_members}"));
        var hello = new ChannelMessage { channel = "one", tiny_chat_message = new() { msg = "hello", from_name = "Ann" } };
        Action[] steps =
        [
            () => anns.JoinChannel("one", line => heard.Add($"{line.tiny_chat_message.from_name}: {line.tiny_chat_message.msg}")),
            () => bob.Send(hello),
            () => bobs.JoinChannel("one", _ => { }),
            () => bobs.SendToChannel(hello),
            () => anns.RequestChannelList(),
            () => World.Server.Run(call => call.Redirect(call.Find(bob.OpenId)!, "pvp")),
        ];
        // Half a second after each step lets its messages arrive before the next, so the order in
        // the list is certain.
        foreach (var step in steps)
        {
            step();
            World.Run(0.5);
        }

        // Hello is heard once, since Bob's first attempt came before he had joined. His redirect
        // to another server counts as leaving.
        Assert.Equal(["+id-Ann", "+id-Bob", "Bob: hello", "one=2", "-id-Bob"], heard);
        Assert.False(bobs.InChannel("one"));
        bob.Succeed<SCGetCreditPoint>(new CSGetCreditPoint());
    }

    [Theory]
    [InlineData(5, false, 50, 50)]
    [InlineData(40, false, 50, 56)]
    [InlineData(12, true, 120, 120)]
    public void Friends_in_one_home_can_chat_as_fast_as_they_like_but_a_crowd_of_new_accounts_cannot_fill_a_channel(
        int people, bool havePlayed, int least, int most)
    {
        // All writers share one address, like a family at home or a crowd of accounts made by one
        // person.
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var writers = Enumerable.Range(0, people).Select(number => World.AddPlayer($"Writer{number}", Age)).ToList();
        writers.ForEach(static writer => writer.Send(new ChannelMessage { channel = "one", join = true }));
        World.Run(1);
        for (var second = 0; second < 10; second++)
        {
            writers.ForEach(static writer => writer.Send(new ChannelMessage { channel = "one", tiny_chat_message = new() { msg = "hello" } }));
            World.Run(1);
        }
        // Writers hear their own lines too, so five people with ten lines each make 50. The filter
        // skips messages that carry no line.
        var arrived = writers[0].Inbox.OfType<ChannelMessage>().Count(static message => message.tiny_chat_message != null);
        // New accounts share a limit: of 400 lines from 40 writers, 50 to 56 arrive. All 120 from
        // twelve players with a past get through.
        Assert.InRange(arrived, least, most);
        // Nobody loses a line without a word.
        Assert.Equal(people * 10 - arrived, writers.Sum(static writer => writer.Inbox.OfType<SCChatResult>().Count()));

        // Gives an account a past of thirty days and a match, or leaves it new.
        void Age(Account account)
        {
            if (havePlayed)
                (account.Profile.RegisteredAt, account.Get<MatchRecords>().LastMap) = (account.Call.Now - 30 * 24 * 60 * 60, 1);
        }
    }
}
