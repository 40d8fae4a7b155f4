/*
 * Sends every kind of request that the message table knows, apart from a few that are left out by
 * name, and checks rules that don't depend on what a request does. The list comes from the
 * MessageType enum, so a new request is covered as soon as it is in the enum and the table. The
 * tests use empty requests, filled samples, broken bodies, long lists and long texts, and then
 * look at the replies, the pushes to another player and the stored file. Two further tests check
 * the replies on the way into the lobby and the static fields of the server.
 */
using System.Collections;
using System.Text;

namespace Kiv.Server.Tests;

/// <summary>Rules that must hold for every handler, including future ones.</summary>
public sealed class EveryRequestTests : ServerTest
{
    /// <summary>
    /// Evaluated anew at each use, in the order of the enum values. A type without a class in the
    /// table is passed over, because no request could be made from it.
    /// </summary>
    private static IEnumerable<MessageType> Requests => Enum.GetValues<MessageType>()
        .Where(type => $"{type}".StartsWith("cs_") && MessageTable.GetType(type) != null)
        .Except([MessageType.cs_logout, MessageType.cs_redirect_ack, MessageType.cs_unregister_account]);

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void An_empty_request_gets_its_reply_and_breaks_nothing(bool isLoggedIn)
    {
        var client = isLoggedIn ? World.AddPlayer("Ann") : World.Connect();
        foreach (var type in Requests)
        {
            // Without this, a reply to an earlier request of the same kind could pass for the
            // answer.
            client.Inbox.Clear();
            // Among chat lines, only those to a friend or to the megaphone get a reply.
            client.Send(type == MessageType.cs_chat_message
                ? new CSChatMessage { chat_type = ChatType.CT_FRIEND } : Activator.CreateInstance(MessageTable.GetType(type)!)!);
            World.Run();
            // Some requests have no reply. Those only have to leave the connection open, which is
            // checked once after the loop.
            if (MessageTable.GetReply(type) is { } reply)
                Assert.True(client.Inbox.Exists(message => message.GetType() == MessageTable.GetType(reply)), $"{type} is not answered.");
        }
        Assert.False(client.IsClosed);
    }

    [Fact]
    public void A_stranger_is_told_only_the_versions()
    {
        var stranger = World.Connect();
        foreach (var type in Requests)
            stranger.Send(MessageFormat.CreateSample(MessageTable.GetType(type)!));
        World.Run(1);

        // The property is read by reflection, as the replies share no base type that has it. A
        // result can be an error code, a number or a bool, and each has its own value for success.
        // A reply without a result gives null and doesn't count as served.
        var served = stranger.Inbox.Where(reply => reply.GetType().GetProperty("result")?.GetValue(reply) is EC_OK or 0 or true);
        // Order counts here, too: the replies must come in the order in which the requests were
        // sent.
        Assert.Equal([typeof(SCTutorialLog), typeof(SCTryLoginWithTicket), typeof(SCRedirect)], served.Select(reply => reply.GetType()));
    }

    /// <summary>
    /// The last case repeats its two bytes 60,000 times, which makes a body of 120,000 bytes.
    /// </summary>
    [Theory]
    [InlineData("127F01")]
    [InlineData("12FFFFFFFF0301")]
    [InlineData("FA01FFFFFFFF0301")]
    [InlineData("220712FFFFFFFF0301")]
    [InlineData("FB01", 60_000)]
    public void A_body_that_is_no_message_is_refused_whatever_length_or_depth_it_claims(string hex, int times = 1)
    {
        var client = World.AddPlayer("Ann");
        hex = string.Concat(Enumerable.Repeat(hex, times));
        // Read after the long text is built, so that the text doesn't count. The counter covers
        // only what this thread allocates.
        var allocated = GC.GetAllocatedBytesForCurrentThread();
        client.Session.Send(SessionEnvelope.Of(new CSLogin()) with { Body = Convert.FromHexString(hex) });
        // A message type that the server doesn't know follows at once. It must not keep the
        // refusal of the login from arriving.
        client.Session.Send(new SessionEnvelope { msgtype2 = 9999 });

        Assert.Equal(EC_INVALID_PACKET, client.Take<SCLogin>().result);
        Assert.InRange(GC.GetAllocatedBytesForCurrentThread() - allocated, 0, 20_000_000);
    }

    [Fact]
    public void No_request_has_longer_lists_than_the_game_sends()
    {
        var ann = World.AddPlayer("Ann");
        Assert.Equal(EC_INVALID_PACKET, ann.Ask<SCMailReceive>(With(1001)).result);
        // A list of 200 passes the check of the length and fails only later, because Ann has no
        // such mails. The different error shows which check refused it.
        Assert.Equal(EC_INVALID_MAIL, ann.Ask<SCMailReceive>(With(200)).result);
        // The long list lies inside a nested record, so the limit has to be applied at every depth
        // and not only to the request's own fields.
        var hidden = new CSMatchChangeAi { skills = new() };
        hidden.skills.skill_counts.AddRange(new uint[1001]);
        Assert.Equal(EC_INVALID_PACKET, ann.Ask<SCMatchChangeAi>(hidden).result);

        static CSMailReceive With(int count)
        {
            var request = new CSMailReceive { mailbox_type = MailboxType.MBT_SYSTEM };
            request.mail_id_list.AddRange(Enumerable.Range(1, count).Select(static id => (long)id));
            return request;
        }
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void No_long_text_reaches_others_or_the_store(bool isInRoom)
    {
        const int longest = 1000;
        // Ann and Ben are in a club and follow each other, so texts for friends and for the club
        // have a way to reach Ben. The room adds one more way in the second case.
        var ann = World.AddPlayer("Ann", account => account.AtLevel(30).Rich().InClub());
        var ben = World.AddPlayer("Ben", account => account.AtLevel(30).InClub());
        World.Server.Run(call =>
        {
            call.Find(ann.OpenId)!.Follow(call.Find(ben.OpenId)!);
            call.Find(ben.OpenId)!.Follow(call.Find(ann.OpenId)!);
        });
        if (isInRoom)
        {
            ann.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
            ann.Take<SCMatchRoomJoined>();
            ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = ben.OpenId });
            ben.Succeed<SCMatchInviteAnswer>(new CSMatchInviteAnswer { answer = InviteAnswer.INVITE_ACCEPT, inviter_id = ann.OpenId });
            ben.Take<SCMatchRoomJoined>();
        }
        // These two would take Ann out of the room, and the requests after them would no longer
        // reach Ben there.
        foreach (var type in Requests.Except([MessageType.cs_quit_match, MessageType.cs_user_leave]))
        {
            // Only one text at a time is too long. Otherwise the first one would have the request
            // refused, and the others would never be tested.
            for (var (chosen, texts) = (0, 1); chosen < texts; chosen++)
            {
                // Fill counts the texts again in each round, and the loop ends when each has been
                // the long one. The start value of 1 only lets the first round begin, so a request
                // without texts is still sent once.
                texts = 0;
                var request = MessageFormat.CreateSample(MessageTable.GetType(type)!);
                // The other texts get plausible values: Ben's id where the name contains "id", and
                // a short word elsewhere. The request can then get as far as the long text allows.
                Fill(request, name => texts++ == chosen ? new string('x', 10 * longest) : name.Contains("id") ? ben.OpenId : "Hello");
                ann.Send(request);
                World.Run();
                // The long text has 10,000 letters, so a push that carried it whole would be well
                // above the limit of 5,000 bytes.
                Assert.All(ben.Inbox, push => Assert.True(MessageFormat.Write(push).Length < 5 * longest, $"{type} brings {push.GetType().Name}"));
                ben.Inbox.Clear();
            }
        }
        Assert.False(ann.IsClosed);
        // The server is stopped first, so that the file is read after its last writes.
        World.Stop();
        // Latin1 turns each byte into one character, so a binary file can be searched as text. In
        // base 64 three letters x become eHh4, so 333 repeats stand for 999 of them.
        var stored = File.ReadAllText(Path.Combine(Folder, "server.db"), Encoding.Latin1);
        // Texts in protocol records are stored in base 64, so this looks for both forms.
        Assert.All([new string('x', longest), string.Concat(Enumerable.Repeat("eHh4", longest / 3))], text => Assert.DoesNotContain(text, stored));

        static void Fill(object message, Func<string, string> textFor)
        {
            foreach (var field in message.GetType().GetProperties())
            {
                switch (field.GetValue(message))
                {
                    // Goes by the type of the property, because a text that is null would not
                    // match a pattern on its value. It has to be the first case for the same
                    // reason.
                    case var _ when field.PropertyType == typeof(string):
                        field.SetValue(message, textFor(field.Name));
                        break;
                    // Only the first entry is replaced, so a list counts as one text.
                    case IList<string> { Count: > 0 } list:
                        list[0] = textFor(field.Name);
                        break;
                    case IList { Count: > 0 } list when list[0] is ProtoBuf.IExtensible record:
                        Fill(record, textFor);
                        break;
                    case ProtoBuf.IExtensible record:
                        Fill(record, textFor);
                        break;
                }
            }
        }
    }

    [Fact]
    public void The_way_into_the_lobby_succeeds_and_a_refusal_names_the_list_asked_for()
    {
        var client = World.AddPlayer("Ann");
        Assert.Equal(FriendListType.FLT_FAN, client.Succeed<SCFriendList>(new CSFriendList { list_type = FriendListType.FLT_FAN }).list_type);
        Assert.Equal(EC_GAME_MATCH_NO_PREVIOUS_MATCH, client.Ask<SCCheckMatchExist>(new CSCheckMatchExist()).result);
        var events = client.Succeed<SCTimedEventData>(new CSTimedEventData());
        // The next refresh must lie in the future.
        Assert.True(events.next_refresh_ts > events.now_ts);
        Assert.NotEqual(EC_OK, client.Ask<SCShopBuy>(new CSShopBuy()).result);

        World.Server.Switches.ClosedContents.Add(MaintenanceContent.MC_MAIL);
        var refused = client.Ask<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_GIFT });
        // Even a refusal names the mailbox that was asked for, so the client can tell which list
        // it belongs to.
        Assert.Equal((EC_CONTENT_MAINTENANCE, MailboxType.MBT_GIFT), (refused.result, refused.mailbox_type));
        Assert.Equal([3], client.Succeed<SCCheckContentMaintenance>(new CSCheckContentMaintenance()).content_list);
    }

    /// <summary>
    /// Only constants and readonly fields may be static in the server's assembly. Types with "&lt;"
    /// in their names, such as those behind lambdas, are passed over. The check looks at the field
    /// alone, so the object in a readonly field may still change.
    /// </summary>
    [Fact]
    public void The_server_keeps_nothing_in_a_static_that_can_be_set() => Assert.Empty(
        from type in typeof(KivServer).Assembly.GetTypes()
        where !type.FullName!.Contains('<')
        from field in type.GetFields(System.Reflection.BindingFlags.Static | System.Reflection.BindingFlags.Public | System.Reflection.BindingFlags.NonPublic)
        where !field.IsInitOnly && !field.IsLiteral
        select $"{type.Name}.{field.Name}");
}
