/*
 * Checks chat translation, channel joining and channel choice on the client side. The memo tests
 * call the translator directly. The batch and channel tests hook the facade's events, play the
 * server through Say and compare one list of everything heard, so order counts as much as content.
 * The last test loads its own table rows and samples the load balancer.
 */
using Kiv.Client.Net;
using Kiv.Protocol;
using Kiv.Tables.Chat;
using Xunit;
using static Kiv.Client.Net.KivGameServerManager;
using static Kiv.Protocol.ChannelMessage;

namespace Kiv.Client.Tests.Models;

public sealed class ChatTests : ScriptedServerTest
{
    [Fact]
    public void A_voice_memo_keeps_its_id_its_colons_and_its_length_while_its_words_are_filtered()
    {
        // The text has a colon of its own, so the id must end at the first colon after the marker
        // and the length must start after the last one. The id contains the filtered word too, and
        // has to survive or it would no longer name the recording.
        var line = new ChatMessage { VoiceFileId = "idiot42", ChatText = "at 9:30, «idiot»", VoiceFileLengthInSec = 2.5f, Level = 3 };
        var tiny = TranslateChatMessage(ChatMessageType.CMT_TEXT, line);
        var heard = TranslateChatMessage(tiny, KivGameServerManager.ChatType.kRemote);
        Assert.Equal("»vmemo«idiot42:at 9:30, «*****»:2.5", tiny.msg);
        Assert.Equal(("idiot42", "at 9:30, «*****»", 2.5f, 3, -1),
            (heard.VoiceFileId, heard.ChatText, heard.VoiceFileLengthInSec, heard.Level, heard.FixedMacroId));
    }

    /// <summary>
    /// The cases lack a part, have a length that is no finite number, or use an id that would step
    /// out of a folder. Each comes back whole as text with an empty id.
    /// </summary>
    [Theory]
    [InlineData("»vmemo")]
    [InlineData("»vmemo«id:2")]
    [InlineData("»vmemo«id:text:soon")]
    [InlineData("»vmemo«id:text:NaN")]
    [InlineData("»vmemo«../../preferences.json:text:2")]
    [InlineData("»vmemo«..:text:2")]
    public void A_memo_that_cannot_be_read_is_plain_text(string text)
    {
        var heard = TranslateChatMessage(new TinyChatMessage { msg = text }, KivGameServerManager.ChatType.kRemote);
        Assert.Equal((text, ""), (heard.ChatText, heard.VoiceFileId));
    }

    [Fact]
    public void Lines_of_a_batch_follow_the_single_one_and_the_team_speaks_in_the_party()
    {
        var heard = new List<string>();
        Facade.OnReceivedPartyChatMessage += line => heard.Add($"party {line.ChatText}");
        Facade.OnReceivedMegaphoneChatMessage += line => heard.Add($"{line.Type} {line.ChatText}");
        // Types and messages of the batch pair up by index: "b" is a system line that neither
        // listener hears, "c" is the megaphone line, and the third type has no message and yields
        // nothing.
        Say(new SCChatMessage
        {
            chat_type = Protocol.ChatType.CT_MATCH_TEAM,
            chat_msg = new() { msg = "a" },
            chat_types = { Protocol.ChatType.CT_SYSTEM, Protocol.ChatType.CT_MEGAPHONE, Protocol.ChatType.CT_PARTY },
            chat_msgs = { new() { msg = "b" }, new() { msg = "c" } },
        });
        Assert.Equal(["party a", "kMegaphone c"], heard);
    }

    [Fact]
    public void A_full_channel_is_reported_a_closed_one_joined_again_and_a_waiting_line_follows()
    {
        var heard = new List<string>();
        Facade.OnReceivedChannelChatMessage += line => heard.Add(line.ChatText);
        Facade.JoinChannel("one", () => heard.Add("in one"), error => heard.Add($"{error}"));
        Say(new ChannelMessage { channel = "one", error_code = ChannelError.EC_FULL_MEMBER });
        Facade.JoinChannel("two", () => heard.Add("in two"));
        // A join notice from another sender must not complete our join; only one carrying
        // MulticastSenderId does.
        Say(new ChannelMessage { channel = "two", join = true, sender = "ann" });
        Assert.False(Facade.IsCurrentlyJoinedIn);
        var joined = new ChannelMessage { channel = "two", join = true, sender = Facade.MulticastSenderId };
        Say(joined, new ChannelMessage { channel = "two", error_code = ChannelError.EC_CLOSED });
        Assert.True(LastSent<ChannelMessage>().join);
        // The client is between channels here, so the line is held until the second join notice.
        // LastSent is then that line, which the server echoes.
        Facade.SendChannelChat(new ChatMessage { ChatText = "hello" });
        Say(joined);
        Say(LastSent<ChannelMessage>());
        Assert.True(Facade.LeaveChannel(() => heard.Add("out")));
        Assert.Equal(["EC_FULL_MEMBER", "in two", "hello", "out"], heard);
    }

    [Theory]
    [InlineData(new uint[] { 10, 0, 0 }, "1")]
    [InlineData(new uint[] { 100, 30, 0 }, "2")]
    [InlineData(new uint[] { 60, 100, 70 }, "13")]
    [InlineData(new uint[] { 100, 100, 60 }, "3")]
    [InlineData(new uint[] { 100, 100, 100 }, "9")]
    public void Players_spread_over_the_channels_only_when_one_is_crowded(uint[] members, string choices)
    {
        Use<ChatChannelPreferencesTable>("""
            {'Language':'DEFAULT','Key':'MaxUsersInChannel','Value':100}, {'Language':'DEFAULT','Key':'ChannelSplitStartCount','Value':50},
            {'Language':'DEFAULT','Key':'DefaultChannel','Value':9}
            """);
        var channels = members.Select((count, index) => new ChannelListMessage { channel_name = $"cheng0000{index + 1}", num_members = count }).ToList();
        // Repeated draws show every likely choice as sorted digits. With 60, 100 and 70 members
        // the full second channel drops out, giving "13"; when all are full, the DefaultChannel
        // value 9 is returned.
        Assert.Equal(choices, string.Concat(Enumerable.Range(0, 64).Select(_ => MulticastChannelLoadBalancer.Choose(channels, "eng", 3)).Distinct().Order()));
    }
}
