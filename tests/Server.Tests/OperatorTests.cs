/*
 * Plays both sides of moderation and hosting: Type runs a command line inside the server and
 * returns its answer, while protocol clients report, write, log in and read their mails. AddJudges
 * makes three accounts that count as witnesses, and three of their reports are what hides a post
 * or picture or mutes a chat. The operator then settles the reports, and the tests compare the
 * mails, notices and error codes that each player gets. Steps within a test build on each other,
 * since reports, decisions and mutes stay with the account.
 */
using System.Net;
using System.Text;
using static Kiv.Protocol.RegularMailing;

namespace Kiv.Server.Tests;

/// <summary>Tests the operator's commands, and what players notice of them.</summary>
public sealed class OperatorTests : ServerTest
{
    [Fact]
    public void A_hidden_post_comes_back_or_goes_and_everybody_concerned_hears_of_it()
    {
        var (ann, bob, judges) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"), AddJudges());
        // Both posts are on Ann's board, but Bob wrote the first. Mails about a post must go to
        // its writer, which the two lists below tell apart.
        var (kind, rude) = (Post(bob, ann, "Well played"), Post(ann, ann, "You fool"));
        foreach (var judge in judges)
        {
            Report(judge, ann, article: kind);
            Report(judge, ann, article: rude);
        }
        // Three reports for each post have hidden both, before the operator has done anything.
        Assert.Equal([true, true], Board(ann).Select(post => post.is_banned));
        Assert.Contains($"post {kind} of Bob (hidden), on Ann's board: \"Well played\"", Type("reports Ann"));
        Assert.Contains($"Judge1, {World.Server.Options.Time.GetLocalNow():yyyy-MM-dd HH:mm}, spam: \"Look at that\"", Type("reports"));

        Type($"restore post {kind}");
        Type($"remove post {rude}");
        // The restored post is visible again and the removed one is gone from the list.
        Assert.Equal((kind, false), Board(ann).Select(post => (post.article_index, post.is_banned)).Single());
        Assert.Equal([REPORT_POST_HIDDEN, REPORT_POST_UNHIDDEN], Mails(bob));
        Assert.Equal([REPORT_POST_HIDDEN, REPORT_POST_REMOVED], Mails(ann));
        // Each judge reported two posts but gets one mail: it thanks for the report that led to a
        // removal, and the restored post brings none.
        Assert.Equal([REPORT_INGAME_SUCCESS], Mails(judges[0]));
        Assert.Equal("Nothing is reported.", Type("reports"));

        // The operator's decision lasts: the same three reports no longer hide a post that was
        // restored.
        judges.ForEach(judge => Report(judge, ann, article: kind));
        Assert.False(Board(ann).Single().is_banned);
    }

    [Fact]
    public void Several_reports_mute_for_an_hour_and_unfounded_ones_pause_their_sender()
    {
        var (ann, judges) = (World.AddPlayer("Ann"), AddJudges());
        // Ann has not said anything yet, so there is no message that the report could be about.
        Assert.Equal(EC_REPORT_ABUSE_INVALID_INDEX, Report(judges[0], ann));
        // The target is a computer player. The report is accepted, yet nothing appears in the
        // operator's list.
        var neighbour = new CSReportAbuse
        {
            target_id = $"{ComputerAccount.Prefix}08", target = ReportAbuseTarget.RAT_CHATTING, reason = ReportAbuseReason.RAR_SPAM, report_detail = "Look at that",
        };
        judges[0].Succeed<SCReportAbuse>(neighbour);
        Assert.Equal("Nothing is reported.", Type("reports"));
        foreach (var member in judges.Append(ann))
            member.Send(new ChannelMessage { channel = "1", join = true });
        // The server needs a moment to handle the joins before Ann speaks, and another to handle
        // her message before it is reported.
        World.Run(0.1);
        ann.Send(new ChannelMessage { channel = "1", tiny_chat_message = new() { msg = "Boo" } });
        World.Run(0.1);
        judges.ForEach(judge => Report(judge, ann));
        // The third report mutes for 3600 seconds, counted from the server's present time.
        Assert.Equal(With(ann, account => account.Call.Now) + 3600, ann.Take<SCNotifyChatBanned>().chat_banned_until_ts);
        Assert.Equal([REPORT_CHAT_BLOCKED], Mails(ann));
        Assert.Contains("chat Ann: \"Boo\"", Type("reports"));

        // More reports during a mute neither extend it nor send another notice.
        judges.ForEach(judge => Report(judge, ann));
        Assert.Empty(ann.Inbox.OfType<SCNotifyChatBanned>());
        Type("restore chat Ann");
        // An end of 0 tells the client that the mute is lifted.
        Assert.Equal(0, ann.Take<SCNotifyChatBanned>().chat_banned_until_ts);
        // Each restore declares the open reports unfounded. With the one above, this makes three
        // restores against the first judge: the report in the second round is still accepted, and
        // the pause follows the third restore.
        for (var i = 0; i < 2; i++)
        {
            Assert.Equal(EC_OK, Report(judges[0], ann));
            Type("restore chat Ann");
        }
        Assert.Equal([REPORT_ABILITY_BANNED], Mails(judges[0]));
        Assert.Equal(EC_REPORT_ABUSE_USER_BANNED, Report(judges[0], ann));
        // A fresh login tells the judge of the pause, for each kind of report count.
        Assert.All(World.Connect().Login(judges[0].OpenId).report_counts, count => Assert.True(count.is_banned));

        // Muting by command upholds the open report, so this judge is thanked. The list holds just
        // that one mail: the earlier restores sent this judge none.
        Report(judges[1], ann);
        Type("mute Ann 24");
        Assert.Equal([REPORT_INGAME_SUCCESS], Mails(judges[1]));
        // The mute covers posts as well as chat.
        Assert.Equal(EC_CANNOT_CREATE_ARTICLE_BY_BAN, ann.Ask<SCCreateArticle>(new CSCreateArticle { content = "Hello" }).result);
    }

    [Fact]
    public void A_muted_player_reads_for_how_long_and_writes_nothing_that_others_read()
    {
        const int ring = 10020002, hat = 120001;
        var bob = World.AddPlayer("Bob", account => account.AtLevel(30));
        var ann = World.AddPlayer("Ann", account => account.AtLevel(30).Rich().With(Coins, 500_000));
        With(ann, account => account.Get<Circle>().Followed = [bob.OpenId]);
        With(bob, account => account.Get<Circle>().Followed = [ann.OpenId]);
        ann.Succeed<SCChangeSecondaryPass>(new CSChangeSecondaryPass { change_pass = "secret1" });
        // The words are a parameter, so the same requests can be tried with text, without it, and
        // again after the mute.
        var refused = new Func<string, ErrorCode>[]
        {
            words => ann.Ask<SCProfileChange>(new CSProfileChange { greeting = words }).result,
            words => ann.Ask<SCClubCreate>(new CSClubCreate { name = "Annies", detail = words, open_type = ClubOpenType.COT_FREE }).result,
        };
        Type("mute Ann 24");
        Assert.Equal("24 h", ann.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_SYSTEM }).mails.Single().regular_body.argument.Single());
        // The sum is noted before the refused requests and compared afterwards, because a refusal
        // must not charge for the club, the wish or the ring.
        var money = Money();
        Assert.All(refused, write => Assert.Equal(EC_CANNOT_CREATE_ARTICLE_BY_BAN, write("Read this")));
        Assert.All([Wish(), Propose(), Speak()], static result => Assert.Equal(EC_CANNOT_CREATE_ARTICLE_BY_BAN, result));
        Assert.Equal(money, Money());

        // An empty greeting and a club without an introduction are fine. A gift and an answer arrive without their words.
        Assert.All(refused, write => Assert.Equal(EC_OK, write("")));
        ann.Succeed<SCSendGift>(new CSSendGift { target_open_id = bob.OpenId, id = { hat }, subtype = { 1 }, body = "Read this", secondary_pass = "secret1" });
        bob.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = ann.OpenId });
        // An answer can't be refused without leaving the inviter waiting, so it is delivered with
        // the message emptied.
        ann.Send(new CSPairingAnswer { inviter_id = bob.OpenId, answer = InviteAnswer.INVITE_REFUSE_BY_USER, refuse_message = "Read this" });
        Assert.Equal("", bob.Take<SCPairingInviteRespond>().refuse_message);
        // Bob's boxes hold exactly one mail, the gift with an empty body. The refused wish and
        // proposal have therefore left nothing behind.
        var mails = With(bob, static account => account.Get<Mailbox>().Boxes.Values.SelectMany(static box => box).ToList());
        Assert.Equal("", Assert.Single(mails).body);

        // The mute was for 24 hours, so moving the clock by as much ends it.
        World.MoveClock(TimeSpan.FromHours(24));
        Assert.All([refused[0]("Read this"), Wish(), Propose()], static result => Assert.Equal(EC_OK, result));
        // Ann's club exists since the request with empty words, so its text is changed here
        // instead of founding another.
        Assert.Equal(EC_OK, ann.Ask<SCClubChangeInfo>(new CSClubChangeInfo { detail = "Read this" }).result);

        ErrorCode Speak() => ann.Ask<SCFileUploadComplete>(
            new CSFileUploadComplete { file_upload_type = FileUploadType.FUT_VOICE, upload_url = { "greeting" }, is_greeting = true }).result;
        ErrorCode Propose() => ann.Ask<SCProposePartner>(
            new CSProposePartner { target_open_id = bob.OpenId, ring_id = ring, love_letter = "Read this" }).result;
        ErrorCode Wish() => ann.Ask<SCShopPester>(new CSShopPester { target_open_id = bob.OpenId, shop_id = hat, subtype = 1, body = "Read this" }).result;
        // Lists the amount of each kind of money in one string, so that a single comparison covers
        // them all.
        string Money() => With(ann, static account => string.Join(' ', Enum.GetValues<EMoneyType>().Select(account.Inventory.Count)));
    }

    [Fact]
    public void Three_reports_hide_a_profile_picture_until_the_operator_decides()
    {
        var (ann, judges) = (World.AddPlayer("Ann", account => account.Profile.PhotoId = "cleared"), AddJudges());
        // Two reports are too few to hide the picture, but the operator can already settle them.
        judges[..2].ForEach(ReportPhoto);
        Assert.Equal("Reports settled: 2.", Type("restore photo Ann"));
        // Three new reports leave the picture in place, since the operator has cleared it. They
        // are still listed, without the word "hidden".
        judges.ForEach(ReportPhoto);
        Assert.Contains("photo Ann: http", Type("reports"));
        Assert.Equal("cleared", With(ann, account => account.Profile.PhotoId));

        Type("remove photo Ann");
        // The decision was about the old picture. A new one can be hidden again, which sets
        // PhotoId to null until the operator restores it.
        With(ann, account => account.Profile.PhotoId = "next");
        judges.ForEach(ReportPhoto);
        Assert.Null(With(ann, account => account.Profile.PhotoId));
        Assert.Contains("photo Ann (hidden): http", Type("reports"));
        Type("restore photo Ann");
        Assert.Equal("next", With(ann, account => account.Profile.PhotoId));
        // Ann hears of the removal, the hiding and the restoring. The first restore sent no mail,
        // as nothing had been hidden.
        Assert.Equal([REPORT_MAIN_PICTURE_DELETED, REPORT_PHOTO_HIDDEN, REPORT_PHOTO_UNHIDDEN], Mails(ann));

        void ReportPhoto(ProtocolClient judge) => Assert.Equal(EC_OK, Report(judge, ann, about: ReportAbuseTarget.RAT_MAIN_PICTURE));
    }

    /// <summary>
    /// Each row has three reporters who make fewer than three witnesses. In the first two share an
    /// address, in the second two IPv6 addresses agree in their first three groups, and in the
    /// third the addresses differ but nobody has played.
    /// </summary>
    [Theory]
    [InlineData(true, "192.0.2.1", "192.0.2.1", "192.0.2.2")]
    [InlineData(true, "2001:db8:1:1::1", "2001:db8:1:2::1", "192.0.2.2")]
    [InlineData(false, "192.0.2.1", "192.0.2.2", "192.0.2.3")]
    public void Accounts_of_one_address_and_new_accounts_are_one_witness(bool havePlayed, params string[] addresses)
    {
        var ann = World.AddPlayer("Ann");
        var post = Post(ann, ann, "Hello");
        foreach (var (number, address) in addresses.Index())
        {
            // The address is set before the account is made, so that the player both joins and
            // reports from it.
            World.Network.Caller = IPAddress.Parse(address);
            Report(World.AddPlayer($"Judge{number}", account => MakeWitness(account, havePlayed)), ann, article: post);
        }
        Assert.False(Board(ann).Single().is_banned);
    }

    [Fact]
    public void One_player_is_one_witness_from_any_address()
    {
        var (ann, judge) = (World.AddPlayer("Ann"), World.AddPlayer("Judge", account => MakeWitness(account)));
        foreach (var member in (ProtocolClient[])[ann, judge])
            member.Send(new ChannelMessage { channel = "1", join = true });
        World.Run(0.1);
        ann.Send(new ChannelMessage { channel = "1", tiny_chat_message = new() { msg = "Boo" } });
        World.Run(0.1);
        foreach (var address in (string[])["192.0.2.1", "192.0.2.2", "192.0.2.3"])
        {
            // The new address has to be set before connecting. Each round logs the same account in
            // again from elsewhere.
            World.Network.Caller = IPAddress.Parse(address);
            judge = World.Connect();
            judge.Login("id-Judge");
            Assert.Equal(EC_OK, Report(judge, ann));
        }
        // All three reports were accepted, but together they count as one witness and mute nobody.
        Assert.Empty(ann.Inbox.OfType<SCNotifyChatBanned>());
    }

    [Fact]
    public void Mails_reach_one_or_all_with_presents_and_words_of_more_than_one()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        Assert.Equal("Sent to 2.", Type($"mail all \"Happy new year\" MAILBOX:WORD_MAILBOX {Coins} 50"));
        // The name is typed in lower case and still finds Ann. Curly quotes inside straight ones
        // are part of the text.
        Type("mail ann Hello \"See “you”\"");
        var mails = ann.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_SYSTEM }).mails;
        // The mails come in the order they were sent, and one without a present adds up to 0
        // items.
        Assert.Equal([("SYSTEM", "Happy new year", 50), ("SYSTEM", "Hello", 0)],
            mails.Select(mail => (mail.from_nickname, mail.subject, mail.item_list.Sum(item => item.item_count))));
        // Bob has the mail to all, but not the one addressed to Ann.
        Assert.Single(Mails(bob));
        Assert.StartsWith("There is no item", Type("mail all Hello You 99999999 1"));
        Assert.EndsWith("is nothing.", Type($"mail all Hello You {Coins} 0"));
    }

    /// <summary>
    /// Only the start of an answer is compared. The rows show that capitals don't matter, that
    /// curly quotes hold words together like straight ones, that 1,000 is not read as a number, and
    /// that item 1018 is handled as 250000, which the answer names. A word that is no command
    /// brings the list of commands.
    /// </summary>
    [Theory]
    [InlineData("players", "0 online: ")]
    [InlineData("Players", "0 online: ")]
    [InlineData("mail all Hi You 1001 1,000", "Nothing was done. This is how to type it:\nmail NAME|all SUBJECT BODY [ITEM COUNT]\n   ")]
    [InlineData("ban 10.0.0.300", "Nothing was done. This is how to type it:\nban ADDRESS, unban")]
    [InlineData("restrict Ann forever rudeness", "Nothing was done. This is how to type it:\nrestrict NAME DAYS")]
    [InlineData("mail all “Happy new year” Hi 1018 1000", "Nobody can have more than 999 of item 250000.")]
    [InlineData("mail all Hi You 1012 50", "There is no item 1012.")]
    [InlineData("coupon ABCD 1011 50", "There is no item 1011.")]
    [InlineData("coupon \" AB \" 1001 50", "A code has 3")]
    [InlineData("hlep", "players   ")]
    public void A_slip_in_a_command_is_named(string line, string answer) => Assert.StartsWith(answer, Type(line));

    [Fact]
    public void The_host_learns_who_has_no_room_for_a_present()
    {
        // Ann already holds so many coins that 50 more don't fit. The mail still goes to both
        // players, and the answer warns the host about the one.
        World.AddPlayer("Ann", static account => account.Inventory.Grant(Coins, 999_999_999));
        World.AddPlayer("Bob");
        Assert.StartsWith("Sent to 2. 1 of them can't", Type($"mail all Hi You {Coins} 50"));
    }

    [Fact]
    public void Dice_and_both_kinds_of_monster_tickets_count_when_a_host_gives_them()
    {
        const int dice = 11010000, ticket = 1018;
        var ann = World.AddPlayer("Ann", account => account.AtLevel(10));
        // This option is needed for the "give" command near the end; mails and coupons work
        // without it.
        World.Server.Options.TakesDeveloperCommands = true;
        var before = Count();
        Type($"mail Ann Hi You {dice} 30");
        Type($"mail Ann Hi You {ticket} 20");
        Type($"coupon PRESENT {dice} 10");
        // The coupon's present also arrives as a mail, which is why three mails are claimed below
        // after just two were sent.
        ann.Succeed<SCRedeemCoupon>(new CSRedeemCoupon { coupon = "PRESENT" });
        var claim = new CSMailReceive();
        claim.mail_id_list.AddRange(ann.Succeed<SCMailList>(new CSMailList()).mails.Select(mail => mail.mail_id));
        Assert.Equal(3, ann.Succeed<SCMailReceive>(claim).done_list.Count);
        // The dice are 30 by mail and 10 by coupon. The tickets are sent as item 1018 and counted
        // as golden keys.
        Assert.Equal((before.Dice + 40, before.Tickets + 20), Count());
        // A developer's gift goes straight into the inventory, so the answer already counts these
        // 2 on top of the 40.
        Assert.Equal($"You have {before.Dice + 42} of item {dice}.",
            ann.Ask<SCCheatMessage>(new CSCheatMessage { cheat_cmd = "give", cheat_params = { $"{dice}", "2" } }).msg);
        // The limit applies to the number typed: 31 are refused, although the 30 sent before were
        // accepted and Ann now holds more than that.
        Assert.Equal($"Nobody can have more than 30 of item {dice}.", Type($"mail Ann Hi You {dice} 31"));

        (int Dice, int Tickets) Count() =>
            (ann.Succeed<SCTreasureIslandEnter>(new CSTreasureIslandEnter()).current_dice_count, With(ann, account =>
            {
                // Keys that are due by now are counted first, so the stored number is up to date
                // when it is read.
                GoldenKeys.Refill(account);
                return account.Inventory.Count(GoldenKeys.Item);
            }));
    }

    [Fact]
    public void A_ban_for_good_outlasts_all_and_a_deleted_account_is_gone_with_its_name()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        // An unknown reason restricts nobody; the answer names the reasons that can be typed.
        Assert.Contains("disturb_game_order", Type("restrict Ann 3 rudeness"));
        Type("restrict Ann forever");
        // The ban must survive both a restart and 9000 days, so it is neither kept in memory alone
        // nor stored as a long but finite time.
        World.Restart(TimeSpan.FromDays(9000));
        Assert.Equal((EC_USER_BANNED, UserBanReason.UBR_PERMANENT_BAN), (Login(ann).result, Login(ann).ban_reason));
        // A later command replaces the ban for good, and 0 days lift it.
        Type("restrict Ann 3 disturb_game_order");
        Assert.Equal(UserBanReason.UBR_DISTURB_GAME_ORDER, Login(ann).ban_reason);
        Type("restrict Ann 0");
        Assert.Equal(EC_OK, Login(ann).result);

        Assert.Equal("Deleted.", Type("delete Bob"));
        // Bob's id no longer logs in, and his name is no longer found by commands.
        Assert.Equal(EC_USER_NO_EXIST, Login(bob).result);
        Assert.Equal("No player is called Bob.", Type("kick Bob"));

        // Each attempt uses a new connection and returns the reply unchecked, since most of them
        // are meant to be refused.
        SCLogin Login(ProtocolClient player) => World.Connect().Ask<SCLogin>(ProtocolClient.LoginOf(player.OpenId));
    }

    [Fact]
    public void Developer_commands_need_a_server_of_ones_own()
    {
        var ann = World.AddPlayer("Ann");
        // The same command fails and then succeeds, with the option as the only difference.
        Assert.False(Cheat("give", $"{Coins}", "500").result);
        World.Server.Options.TakesDeveloperCommands = true;
        Assert.True(Cheat("give", $"{Coins}", "500").result);
        Assert.Equal(Coins, ann.Take<SCInventoryUpdate>().updates.Single().item.item_id);
        Assert.True(Cheat("level", "30").result);
        // The level can be lowered as well as raised.
        Assert.True(Cheat("level", "7").result);
        Assert.Equal(7, With(ann, account => account.Profile.Level));
        // An item that is not a number is refused, and an unknown command is answered with the
        // list of those that exist.
        Assert.Equal((false, "give ITEM [COUNT], level N, end, monster, predict"), (Cheat("give", "gold").result, Cheat("fly").msg));

        // Without a running match there is nothing to end.
        Assert.False(Cheat("end").result);
        // The match is announced directly, with Ann as its one player, so no search for opponents
        // is needed.
        World.Server.Run(call => call.Raise(new MatchFound((int)GameMode.GM_WORM, [new FoundPlayer(ann.OpenId, 0)], 0)));
        // The client has to be in its match connection first. It then reports ready, takes the
        // start, fetches the data and reports that loading is complete, in the order the match
        // expects.
        ann.Until(() => ann.Flavor == "pvp");
        ann.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        ann.Take<SCMatchStart>();
        ann.Succeed<SCMatchInitData>(new CSMatchInitData());
        ann.Send(new CSMatchLoadingComplete { progress = 100 });
        ann.Send(new CSMatchChangeUserController());
        World.Run(10);
        var core = Matches.JudgeOf(World.Server, ann.OpenId)!.Core;
        var monsters = core.Monsters.Count;
        Assert.True(Cheat("monster").result);
        // The match runs on inside the server, so the count is taken right before the command and
        // compared right after it, with no server time in between.
        Assert.Equal(monsters + 1, core.Monsters.Count);
        Assert.True(Cheat("end").result);
        ann.Take<SCMatchResult>();

        SCCheatMessage Cheat(string command, params string[] words)
        {
            var request = new CSCheatMessage { cheat_cmd = command };
            request.cheat_params.AddRange(words);
            return ann.Ask<SCCheatMessage>(request);
        }
    }

    [Fact]
    public void A_new_price_holds_at_once_and_a_faulty_table_changes_nothing()
    {
        const int hat = 120001;
        var ann = World.AddPlayer("Ann", account => account.AtLevel(8).Rich());
        var (texts, file) = (DataTableLoader.Instance.Texts, Path.Combine(Folder, "tables", "json", "shop.json"));
        // The working price list is kept as text, so that both the changed and the broken file can
        // be made from it.
        var prices = Encoding.UTF8.GetString(texts.Read("Tables/Json/Shop")!);
        var before = ann.Ask<SCCheckFile>(new CSCheckFile { filename = "vk_shop.json" }).file_hash;
        Directory.CreateDirectory(Path.GetDirectoryName(file)!);
        // Tables are now looked up in the test's folder first and then in the usual source, so
        // that just the shop table has to be written.
        DataTableLoader.Instance.Texts = new Overlay(new FolderTextSource(Folder), texts);
        // The loader's instance is shared beyond this test, so the usual source must come back
        // even if a check fails.
        try
        {
            File.WriteAllText(file, prices.Replace("\"SalePrice1\": 800", "\"SalePrice1\": 7"));
            Assert.StartsWith("The tables of the shops were read anew: billingpid,", Type("reload"));
            // Cutting off the last nine characters leaves JSON without its end, which the reload
            // has to reject.
            File.WriteAllText(file, prices[..^9]);
            Assert.StartsWith("These have mistakes", Type("reload"));
            // The failed reload leaves an error in the queue, which is expected here and taken
            // out.
            Assert.True(Errors.TryDequeue(out _));
        }
        finally
        {
            DataTableLoader.Instance.Texts = texts;
        }
        // The hash from before the change no longer matches, so a client with the old file learns
        // that it is out of date.
        Assert.Equal(EC_FILE_UPDATED, ann.Ask<SCCheckFile>(new CSCheckFile { filename = "vk_shop.json", file_hash = before }).result);
        // The hat costs 7: the price from the valid file took effect without a restart and the
        // broken file has not displaced it.
        Assert.Equal(-7, ann.Succeed<SCShopBuy>(new CSShopBuy { id = { hat }, subtype = { 1 } }).money_result.Single().delta);
    }

    private string Type(string line) => World.Server.Run(call => Commands.Run(call, line));

    private List<ProtocolClient> AddJudges() =>
        [.. Enumerable.Range(1, 3).Select(number => World.AddPlayer($"Judge{number}", account => MakeWitness(account)))];

    /// <summary>
    /// A witness needs an account of some age, here 30 days, and a match played, which a LastMap
    /// other than 0 stands for.
    /// </summary>
    private static void MakeWitness(Account account, bool hasPlayed = true) =>
        (account.Profile.RegisteredAt, account.Get<MatchRecords>().LastMap) = (account.Call.Now - 30 * 24 * 60 * 60, hasPlayed ? 1 : 0);

    private static int Post(ProtocolClient writer, ProtocolClient owner, string text)
    {
        writer.Succeed<SCCreateArticle>(new CSCreateArticle { target_open_id = owner.OpenId, content = text });
        // Takes the first entry of the board as the post just written, so this relies on the
        // newest coming first.
        return Board(owner)[0].article_index;
    }

    private static List<PbArticle> Board(ProtocolClient owner) => owner.Succeed<SCArticleList>(new CSArticleList()).article_list;

    /// <summary>
    /// With an article the report is about that post; without one it is about the chat or whatever
    /// is passed as the subject. The quoted chat message is "Boo", so a test about chat must let
    /// the target say exactly that beforehand.
    /// </summary>
    private static ErrorCode Report(ProtocolClient reporter, ProtocolClient target, int? article = null,
        ReportAbuseTarget about = ReportAbuseTarget.RAT_CHATTING) =>
        reporter.Ask<SCReportAbuse>(new CSReportAbuse
        {
            target_id = target.OpenId, reason = ReportAbuseReason.RAR_SPAM, report_detail = "Look at that",
            target = article == null ? about : ReportAbuseTarget.RAT_SOCIAL,
            article_info = article is { } index ? new() { index = index } : null,
            chat_info = article == null ? new() { chats = { new CSReportAbuse.ChatMessage { open_id = target.OpenId, message = "Boo" } } } : null,
        }).result;

    /// <summary>
    /// Gives the kinds of the system mails in the order of the list. A mail without a regular body,
    /// such as one typed by the operator, counts as the default value, so it still adds to the
    /// number.
    /// </summary>
    private static List<RegularMailing> Mails(ProtocolClient player) =>
        [.. player.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_SYSTEM }).mails.Select(mail => mail.regular_body?.type ?? default)];

    /// <summary>
    /// Reads a file from the first source and falls back to the second when the first returns null.
    /// Folder listings come from the second alone, so a file that exists just in the first can be
    /// read but is not listed.
    /// </summary>
    private sealed class Overlay(ITextSource first, ITextSource rest) : ITextSource
    {
        public byte[]? Read(string path) => first.Read(path) ?? rest.Read(path);

        public IEnumerable<string> PathsBelow(string folder) => rest.PathsBelow(folder);
    }
}
