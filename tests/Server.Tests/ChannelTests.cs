namespace Kiv.Server.Tests;

public sealed class ChannelTests : ServerTest
{
    [Fact]
    public void Members_hear_joins_lines_and_leaves_under_the_true_name_until_they_move()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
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
        foreach (var step in steps)
        {
            step();
            World.Run(0.5);
        }

        Assert.Equal(["+id-Ann", "+id-Bob", "Bob: hello", "one=2", "-id-Bob"], heard);
        Assert.False(bobs.InChannel("one"));
        bob.Succeed<SCGetCreditPoint>(new CSGetCreditPoint());
    }
}
