/*
 * Sends requests as players to a test server and checks what others may then see of pictures,
 * boards, news, mails, proposals and deleted accounts. A test gets its players from
 * World.AddPlayer or Friends and acts through the helpers near the end of the class. It reads the
 * outcome from the answers, or straight from an account inside With or World.Server.Run. Ask is
 * used where a refusal is expected or of interest, Succeed where the request has to work. What one
 * step leaves on the server is the input of the next, so the steps of a test can't be reordered
 * freely.
 */
using System.Net;
using Kiv.Tables.Characters;

namespace Kiv.Server.Tests;

public sealed class ProfileTests : ServerTest
{
    /// <summary>
    /// Item id used both as the ring that a proposal spends and as the ring expected back in the
    /// mails.
    /// </summary>
    private const int Ring = 10020002;

    /// <summary>A JPEG of one pixel, with a note from the camera inside and extra bytes after its end.</summary>
    private static readonly byte[] Photo =
        [0xFF, 0xD8, 0xFF, 0xE1, 0, 4, 7, 7, 0xFF, 0xC0, 0, 11, 8, 0, 1, 0, 1, 1, 1, 17, 0, 0xFF, 0xDA, 0, 2, 5, 0xFF, 0xD9, 7];

    /// <summary>
    /// Each upload takes two steps: Put sends the bytes to a URL given by the server, then Complete
    /// asks the server to accept them. Content is judged in the second step, so the refusals are
    /// read from there.
    /// </summary>
    [Fact]
    public void Only_the_own_upload_of_a_small_picture_is_kept()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        Assert.Equal(EC_FILE_UPLOAD_CONTENTS_LOCKED,
            ann.Ask<SCFileUploadUrl>(new CSFileUploadUrl { file_upload_type = FileUploadType.FUT_MAIN_PICTURE }).result);
        Assert.Equal(EC_FILE_UPLOAD_INVALID_UPLOAD_TYPE, Complete(ann, Put(ann, "<script>"u8.ToArray())).result);
        // Only the byte at index 13 changes, from 0 to 9. The length stays the same, so this
        // refusal is about the content and not about the number of bytes.
        Assert.Equal(EC_FILE_UPLOAD_INVALID_UPLOAD_TYPE, Complete(ann, Put(ann, [.. Photo[..13], 9, .. Photo[14..]])).result);
        // The picture itself is good here, but 600,000 bytes follow it. Such an upload leaves
        // nothing pending, hence a different error than for bad content.
        Assert.Equal(EC_FILE_UPLOAD_NO_PENDING, Complete(ann, Put(ann, [.. Photo, .. new byte[600_000]])).result);
        var url = Put(ann, Photo);
        // Bob tries first, and Ann's own attempt with the same URL works afterwards. So a refused
        // stranger must not use up the pending upload.
        Assert.Equal(EC_FILE_UPLOAD_INVALID_URL, Complete(bob, url).result);
        var picture = Complete(ann, url).picture_list.Single();
        // In Photo the value 7 occurs only in the camera note and after the end of the picture. If
        // no 7 is left in the stored file, both were cut out.
        Assert.DoesNotContain((byte)7, With(ann, account => FileStore.Read(account.Call, FileStore.IdOf(url)!))!);
        Assert.Equal(EC_FILE_UPLOAD_INVALID_INDEX, bob.Ask<SCFileDelete>(new CSFileDelete { file_id = picture.picture_id }).result);
    }

    [Fact]
    public void A_picture_in_review_is_shown_to_its_owner_only()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        Type("review on");
        // Index 0 gives two different pictures only because the newest one comes first in the
        // list. The first upload is the one to be rejected below, the second the one to be
        // approved.
        var (bad, good) = (Complete(ann, Put(ann, Photo)).picture_list[0], Complete(ann, Put(ann, Photo)).picture_list[0]);
        Assert.Equal((PictureInspectionType.PIT_INSPECTION, 0), (good.state, Album(bob).Count));
        Assert.Contains($"picture {good.picture_id} of Ann waits for your review: http", Type("reports"));

        Type($"remove picture {bad.picture_id}");
        Type($"restore picture {good.picture_id}");
        // The list is still newest first, so the approved second picture precedes the rejected
        // first one. The owner keeps seeing the rejected picture with its state, while Bob gets
        // the approved one alone.
        Assert.Equal([PictureInspectionType.PIT_DONE, PictureInspectionType.PIT_REJECT], Album(ann).Select(picture => picture.state));
        Assert.Equal(good.picture_id, Album(bob).Single().picture_id);
        Assert.Equal("Nothing is reported.", Type("reports"));

        string Type(string line) => World.Server.Run(call => Commands.Run(call, line));

        // Asks for Ann's profile whoever the viewer is, so a difference between two results comes
        // from who is looking.
        List<PbUserProfile.SocialData.PictureInfo> Album(ProtocolClient viewer) => viewer.Succeed<SCUserProfile>(
            new CSUserProfile { profile_id = ann.OpenId, profile_type = UserProfileType.UPT_SOCIAL }).user_profile.social_data.picture_list;
    }

    [Fact]
    public void The_picture_goes_with_the_character_until_the_player_chooses_another()
    {
        // Characters and profile images are numbered separately: 13 is the character Nova, but
        // also the image of another character. Nova's own image is 17.
        const int twirla = 2, nova = 13, pictureOfNova = 17, pictureOfCrab = 13;
        var ann = World.AddPlayer("Ann", account =>
        {
            // The grade is stored on the inventory item of the character's piece, not under the
            // character's id, so the table has to translate the id first.
            foreach (var character in (int[])[twirla, nova])
                account.Inventory.Edit(CharacterTable.GetTableRow(character)!.CharacterPieceId).Grade = 1;
        });
        ann.Succeed<SCCharChange>(new CSCharChange { char_id = nova });
        // The server sends this message unasked, as a result of the character change. Single also
        // fails if it comes twice.
        Assert.Equal(pictureOfNova, ann.Inbox.OfType<SCProfileChange>().Single().profile_image_idx);
        ann.Succeed<SCProfileChange>(new CSProfileChange { profile_image_idx = pictureOfCrab });
        // The same kind of request changed the image from Nova's point of view above. Now that the
        // player has picked one, it must leave 13 in place.
        ann.Succeed<SCCharChange>(new CSCharChange { char_id = twirla });
        Assert.Equal(pictureOfCrab, With(ann, static account => account.Profile.Image));
    }

    [Fact]
    public void A_photo_goes_with_mail_and_invitations()
    {
        var (ann, bob) = Friends();
        var photo = With(ann, account =>
        {
            // Sets the photo on the profile directly, so the test needs no upload. The gift is
            // posted in the same call, and PhotoOf supplies the value that both mail and
            // invitation must carry.
            account.Profile.PhotoId = "portrait";
            account.Call.Find(bob.OpenId)!.PostMail(MailboxType.MBT_GIFT, new(), [], account);
            return Album.PhotoOf(account);
        });
        ann.Send(new CSPairingInvite { invitee_id = bob.OpenId });
        Assert.Equal(photo, bob.Take<SCPairingReceiveInvitation>().uploaded_picture_url);
        Assert.Equal(photo, bob.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_GIFT }).mails.Single().uploaded_picture_url);
    }

    [Fact]
    public void A_board_refuses_forged_quotes_haste_and_strangers()
    {
        var (ann, bob, cat) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"), World.AddPlayer("Cat"));
        Assert.Equal(EC_OK, Post(bob, ann, "Hello"));
        Assert.Equal(EC_NOT_PASSED_MSG_INTERVAL, Post(bob, ann, "Again"));
        // Neither a quote that nobody wrote nor an empty one matches a post on Ann's board. Cat's
        // good post below still goes through, so refused attempts must not start the waiting time
        // that stopped Bob.
        foreach (var invented in new[] { "Bob: I cheat", "" })
            Assert.Equal(EC_INVALID_ARTICLE_INDEX, Post(cat, ann, $"{invented}<Reply>Oh!</Reply>"));
        World.Server.Run(call => call.Find(bob.OpenId)!.Rename("Robert"));
        // The quote carries Bob's old name although he is called Robert by now. The server has to
        // recognise it all the same, and to show it under the new name.
        Assert.Equal(EC_OK, Post(cat, ann, "Bob: Hello<Reply>Hi</Reply>"));
        Assert.StartsWith("Robert: Hello<", ann.Succeed<SCArticleList>(new CSArticleList()).article_list[0].content);
        // The newest post comes first, so index 1 is Bob's "Hello". Cat neither wrote it nor owns
        // the board, and may therefore neither delete it nor make it a notice.
        var index = ann.Succeed<SCArticleList>(new CSArticleList()).article_list[1].article_index;
        foreach (var change in (ArticleUpdateType[])[ArticleUpdateType.AUT_DELETE, ArticleUpdateType.AUT_MAKE_NOTICE])
            Assert.Equal(EC_INVALID_ARTICLE_AUTH,
                cat.Ask<SCUpdateArticle>(new CSUpdateArticle { target_open_id = ann.OpenId, target_article_index = index, type = change }).result);
    }

    [Fact]
    public void A_full_board_loses_the_posts_of_the_address_that_fills_it()
    {
        var (ann, bob) = Friends();
        // The address has to be set before the players are added, as they are meant to share it.
        // Cat gets another one below.
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var trolls = Enumerable.Range(0, 3).Select(number => World.AddPlayer($"Troll{number}")).ToList();
        World.Network.Caller = IPAddress.Parse("192.0.2.2");
        var cat = World.AddPlayer("Cat");
        // Fills the board with 60 + 1 + 39 = 100 posts. Each troll has just 20, fewer than Bob's
        // 39, so counting by writer would hit Bob. Only the sum by address, 60, singles out the
        // trolls.
        Fill([.. trolls.SelectMany(troll => Enumerable.Repeat(troll, 20)), cat, .. Enumerable.Repeat(bob, 39)]);
        Assert.Equal(EC_OK, Post(trolls[0], ann, "Spam"));
        Assert.Equal(EC_OK, Post(ann, ann, "Hello"));
        var writers = With(ann, account => account.Get<MessageBoard>().Posts.ConvertAll(static post => post.WriterId));
        // Both new posts push out one of the trolls' posts: 60 + 1 - 1 - 1 = 59 are left. With 39
        // of Bob, one of Cat and one of Ann that makes 100 again.
        Assert.Equal((39, 1, 1, 100), (writers.Count(bob.OpenId.Equals), writers.Count(cat.OpenId.Equals), writers.Count(ann.OpenId.Equals), writers.Count));

        // Ann follows Bob. Even if all posts are his, a stranger's new one is kept.
        Fill([.. Enumerable.Repeat(bob, 100)]);
        Assert.Equal(EC_OK, Post(cat, ann, "Hello"));
        Assert.Equal("Hello", With(ann, account => account.Get<MessageBoard>().Posts[0].Content));

        // The newest posts come first.
        void Fill(ProtocolClient[] writers) => With(ann, account => account.Get<MessageBoard>().Posts =
            [.. writers.Select((writer, index) => new BoardPost { Index = 1000 - index, WriterId = writer.OpenId })]);
    }

    [Fact]
    public void A_proposal_that_runs_out_returns_its_ring_and_a_neighbour_says_yes()
    {
        var (ann, bob) = Friends();
        Propose(ann, bob.OpenId);
        // While the first proposal is open, a second one is refused, even to the same player.
        Assert.Equal(EC_ALREADY_SENT_PROPOSE, ann.Ask<SCProposePartner>(new CSProposePartner { target_open_id = bob.OpenId, ring_id = Ring }).result);
        World.MoveClock(TimeSpan.FromDays(3));
        Assert.Empty(Partner(bob, bob).receive_propose);
        // The ring comes back in a system mail. The next proposal also depends on the expiry, as
        // an open one would block it.
        Assert.Contains(With(ann, account => account.Get<Mailbox>().In(MailboxType.MBT_SYSTEM)), mail => mail.item_list.Exists(item => item.item_id == Ring));
        // The neighbour is chosen and both follow each other before Propose runs, because
        // arguments are evaluated first. Level 8 is also what Friends gives its two players.
        Propose(ann, With(ann, account =>
        {
            var neighbour = Neighbours.All(account.Call).First(one => one.Profile.Level >= 8);
            account.Follow(neighbour);
            neighbour.Follow(account);
            return neighbour.OpenId;
        }));
        // No client answers for the neighbour. The server has to accept on its behalf within these
        // two minutes.
        World.MoveClock(TimeSpan.FromMinutes(2));
        Assert.Equal(PartnerEventStatus.PES_MATCHING, Partner(ann, ann).partner_info.shown_status);
        // Bob is a friend of Ann but not her partner. For him the status must be missing from the
        // message, which is more than having a default value.
        Assert.False(Partner(bob, ann).partner_info.ShouldSerializeshown_status());
    }

    [Fact]
    public void Two_friends_who_propose_to_each_other_read_only_good_news()
    {
        var (ann, bob) = Friends();
        // Friends makes only Ann rich, and here Bob proposes as well.
        With(bob, static account => account.Rich());
        Propose(ann, bob.OpenId);
        Propose(bob, ann.OpenId);
        bob.Succeed<SCAnswerPropose>(new CSAnswerPropose { propose_id = Partner(bob, bob).receive_propose.Single().propose_id });
        Assert.Equal([(RegularMailing.REQUEST_PROPOSE, 0), (RegularMailing.SUCCESS_PARTNER, 0)], MailsOf(ann));
        // Bob's own proposal is pointless once he accepts Ann's, so his ring returns with the mail
        // about the success. Neither of them may get a mail about a refusal or withdrawal.
        Assert.Equal([(RegularMailing.REQUEST_PROPOSE, 0), (RegularMailing.SUCCESS_PARTNER, Ring)], MailsOf(bob));
        Assert.Equal(PartnerEventStatus.PES_MATCHING, Partner(ann, bob).partner_info.shown_status);

        // Sorting makes the comparison independent of the order of arrival. A mail without items
        // counts as item 0, and one with several items makes SingleOrDefault throw.
        List<(RegularMailing, int)> MailsOf(ProtocolClient player) => With(player, static account => account.Get<Mailbox>().In(MailboxType.MBT_SYSTEM))
            .Select(static mail => (mail.regular_body.type, mail.item_list.Select(static item => item.item_id).SingleOrDefault())).Order().ToList();
    }

    [Fact]
    public void Followers_see_only_posts_and_pictures_that_are_still_there()
    {
        var (ann, bob) = Friends();
        Post(ann, ann, "My number is 5550100");
        Assert.Equal("My number is 5550100", News().Single().action_context);
        var index = ann.Succeed<SCArticleList>(new CSArticleList()).article_list.Single().article_index;
        ann.Succeed<SCUpdateArticle>(new CSUpdateArticle { type = ArticleUpdateType.AUT_DELETE, target_article_index = index });
        // Adds the news directly, naming a picture that was never uploaded. This gives the same
        // state as a picture deleted after its news went out.
        World.Server.Run(call => Server.News.Post(call.Find(ann.OpenId)!, SocialActionType.SAT_UPLOAD_PICTURE, "deleted.jpg"));
        Assert.Empty(News());
        // What is gone can't be reported either: the post has been deleted, and Ann has no main
        // picture. Each case has its own error code.
        Assert.Equal(EC_INVALID_ARTICLE_INDEX, bob.Ask<SCReportAbuse>(new CSReportAbuse
        {
            target = ReportAbuseTarget.RAT_SOCIAL, target_id = ann.OpenId, report_detail = "Private numbers", article_info = new() { index = index },
        }).result);
        Assert.Equal(EC_FILE_UPLOAD_INVALID_INDEX, bob.Ask<SCReportAbuse>(new CSReportAbuse
        {
            target = ReportAbuseTarget.RAT_MAIN_PICTURE, target_id = ann.OpenId, report_detail = "Not her photo",
        }).result);

        List<SCFriendsSocialActions.SocialAction> News() => bob.Succeed<SCFriendsSocialActions>(new CSFriendsSocialActions()).actions;
    }

    [Fact]
    public void The_news_of_friends_follow_what_reports_the_host_and_a_full_board_do_to_a_post()
    {
        var (ann, bob) = Friends();
        With(bob, static account =>
        {
            // This news belongs to no post on any board. CheckPosts must not hide it for that
            // reason, so it appears in each list below.
            var neighbour = Neighbours.All(account.Call).First();
            account.Follow(neighbour);
            Server.News.Post(neighbour, SocialActionType.SAT_WRITE_ARTICLE, "On no board");
            Server.News.CheckPosts(neighbour);
            return account;
        });
        Post(ann, ann, "First");
        Post(ann, ann, "Second");
        // The newest post is at index 0, so the second post is read first. With the two reporters
        // added here, Bob's report becomes the third and hides it.
        var (second, first) = With(ann, static account =>
        {
            // Two others have reported the second post already.
            account.Get<MessageBoard>().Posts[0].Reporters.UnionWith(["one", "two"]);
            return (account.Get<MessageBoard>().Posts[0].Index, account.Get<MessageBoard>().Posts[1].Index);
        });
        Report(second);
        Assert.Equal(["First", "On no board"], Read());
        Host($"restore post {second}");
        Assert.Equal(["First", "On no board", "Second"], Read());
        // Bob is the only one to report this post, so its disappearance is left to the host's
        // command.
        Report(first);
        Host($"remove post {first}");
        Assert.Equal(["On no board", "Second"], Read());

        // Older versions stored the news without marks.
        With(ann, static account =>
            account.Get<Server.News>().Items = account.Get<Server.News>().Items.ConvertAll(static item => item with { IsReadable = null }));
        // With the marks gone, the answer has to be worked out anew. The removed "First" must stay
        // hidden, and news without a post must stay visible.
        Assert.Equal(["On no board", "Second"], Read());
        // The 99 fillers go in front, which makes "Second" older than all of them. Together they
        // reach the limit of 100, so Bob's post pushes "Second" out and its news has to vanish
        // too.
        With(ann, account => account.Get<MessageBoard>().Posts =
            [.. Enumerable.Range(0, 99).Select(_ => new BoardPost { WriterId = ann.OpenId }), .. account.Get<MessageBoard>().Posts]);
        Post(bob, ann, "One too many");
        Assert.Equal(["On no board"], Read());

        // Sorts by text, so the expected lists are alphabetical and say nothing about the order in
        // which news arrive.
        IEnumerable<string> Read() =>
            bob.Succeed<SCFriendsSocialActions>(new CSFriendsSocialActions()).actions.Select(static news => news.action_context).Order();

        void Report(int post) => bob.Succeed<SCReportAbuse>(new CSReportAbuse
        {
            target = ReportAbuseTarget.RAT_SOCIAL, target_id = ann.OpenId, report_detail = "Rude words", article_info = new() { index = post },
        });

        void Host(string command) => World.Server.Run(call => Commands.Run(call, command));
    }

    /// <summary>
    /// The check has to ignore case and to cover the names that computer players have in other
    /// languages.
    /// </summary>
    [Theory]
    [InlineData("Cookie")]
    [InlineData("cookie")]
    [InlineData("Galleta")]
    public void Nobody_can_take_the_name_of_a_computer_player(string name) =>
        Assert.Equal(EC_USER_NICKNAME_DUPLICATION, World.Connect().Ask<SCSignup>(ProtocolClient.SignupOf("new", name)).result);

    [Fact]
    public void The_mails_about_a_withdrawn_proposal_name_the_other_player()
    {
        var (ann, bob) = Friends();
        Propose(ann, bob.OpenId);
        ann.Succeed<SCCancelPropose>(new CSCancelPropose());
        Assert.Equal(("Bob", "Ann"), (NameFor(ann), NameFor(bob)));

        string NameFor(ProtocolClient reader) => With(reader, static account => account.Get<Mailbox>().In(MailboxType.MBT_SYSTEM))
            .Find(static mail => mail.regular_body.type == RegularMailing.CANCEL_PROPOSE)!.regular_body.argument[0];
    }

    [Fact]
    public void A_deleted_account_leaves_nothing_that_others_can_see()
    {
        var (ann, bob) = Friends();
        // Makes the two partners at once, without a proposal, so no proposal mails get mixed up
        // with the ones counted below.
        World.Server.Run(call => Partners.Join(call.Find(ann.OpenId)!.InClub(), call.Find(bob.OpenId)!.InClub(), Ring));
        var url = Put(ann, Photo);
        Complete(ann, url);
        World.Server.Run(call =>
        {
            var (giver, receiver) = (call.Find(ann.OpenId)!, call.Find(bob.OpenId)!);
            // Puts Ann's name in the text and in the arguments, besides naming her as the sender.
            // Deletion has to clear all three places.
            receiver.PostMail(MailboxType.MBT_GIFT, new() { body = "From Ann", regular_body = new() { argument = { "Ann" } } }, [new(Coins, 1)], giver);
            receiver.PostMail(MailboxType.MBT_REQUEST, new(), [], giver);
        });
        Post(ann, bob, "Hello");
        Post(bob, bob, "Ann: Hello<Reply>Hi</Reply>");
        // Deletion takes two requests in a fixed order. Finalizing without the first step is
        // refused and must leave the account usable.
        Assert.Equal(EC_UNREGISTER_INVALID_TYPE, ann.Ask<SCUnregisterAccount>(new CSUnregisterAccount { type = UnregisterAccountType.UAT_FINALIZE }).result);
        ann.Succeed<SCUnregisterAccount>(new CSUnregisterAccount { type = UnregisterAccountType.UAT_INITIALIZE });
        ann.Succeed<SCUnregisterAccount>(new CSUnregisterAccount { type = UnregisterAccountType.UAT_FINALIZE });
        World.Run(0.1);
        // Ann's post is gone from Bob's board. Of his reply only his own words are left, without
        // the quote or her name.
        Assert.Equal("Hi", bob.Succeed<SCArticleList>(new CSArticleList()).article_list.Single().content);
        Assert.Null(Partner(bob, bob).partner_info);
        var mails = With(bob, account => account.Get<Mailbox>().Boxes.Values.SelectMany(box => box).ToList());
        // The mails themselves stay. Checking the count also keeps the next assertion from passing
        // on an empty list.
        Assert.Equal(3, mails.Count);
        Assert.All(mails, mail => Assert.DoesNotContain("Ann", $"{mail.from_nickname} {mail.body} {mail.regular_body?.argument[0]}"));
        World.Server.Run(call =>
        {
            var (gone, left) = (new Account(call, ann.OpenId), call.Find(bob.OpenId)!);
            Assert.Equal((null, null, 0), (call.FindByNickname("Ann"), FileStore.Read(call, FileStore.IdOf(url)!), gone.Inventory.Count(Coins)));
            Assert.Equal((bob.OpenId, 1, 0, 0),
                (Club.Of(left)!.MasterId, Club.Of(left)!.Members.Count, left.Get<Circle>().Fans.Count, left.Get<Circle>().Followed.Count));
            Assert.Empty(gone.Get<Access>().SecretHash);
        });
    }

    [Fact]
    public void A_deleted_champion_keeps_the_place_but_not_the_name()
    {
        var (ann, bob) = Friends();
        // The season number has to be read before the clock moves, as the request is about the
        // season that is running now.
        var past = new CSPrevTopLadder { season = With(ann, account => account.Call.Calendar.Season.Number), rank_mode = RankingMode.RM_LADDER_CASUAL };
        World.Server.Run(Seasons.CatchUp);
        With(ann, account => account.Rated(past.rank_mode, 5000));
        World.MoveClock(TimeSpan.FromDays(32));
        Assert.Equal("Ann", bob.Succeed<SCPrevTopLadder>(past).ranks[0].nickname);
        foreach (var step in (UnregisterAccountType[])[UnregisterAccountType.UAT_INITIALIZE, UnregisterAccountType.UAT_FINALIZE])
            ann.Succeed<SCUnregisterAccount>(new CSUnregisterAccount { type = step });
        Assert.Equal(AccountDeleted.FormerName, bob.Succeed<SCPrevTopLadder>(past).ranks[0].nickname);
    }

    private static ErrorCode Post(ProtocolClient writer, ProtocolClient owner, string text) =>
        writer.Ask<SCCreateArticle>(new CSCreateArticle { target_open_id = owner.OpenId, content = text }).result;

    /// <summary>
    /// Takes an id instead of a client, because a computer player can be proposed to but has no
    /// client.
    /// </summary>
    private static void Propose(ProtocolClient suitor, string to) =>
        suitor.Succeed<SCProposePartner>(new CSProposePartner { target_open_id = to, ring_id = Ring, love_letter = "Please" });

    /// <summary>
    /// The viewer comes first, then the player whose partner is shown. The answer depends on both.
    /// </summary>
    private static SCShowPartner Partner(ProtocolClient viewer, ProtocolClient owner) =>
        viewer.Succeed<SCShowPartner>(new CSShowPartner { target_open_id = owner.OpenId });

    private static SCFileUploadComplete Complete(ProtocolClient player, string url) =>
        player.Ask<SCFileUploadComplete>(new CSFileUploadComplete { upload_url = { url } });

    [Fact]
    public void Neighbours_on_the_own_server_have_names_in_the_language_of_the_player()
    {
        World.Server.Options.ServesOnePlayer = true;
        var player = World.AddPlayer("Ann");
        player.Ask<SCSetLanguageType>(new CSSetLanguageType { language_type = LanguageType.LT_ESPANOL });
        Assert.Equal("Burbujas", With(player, static account => Neighbours.All(account.Call).First().Profile.Nickname));
        Assert.Equal("LagunaAzul", player.Succeed<SCClubInfo>(new CSClubInfo { club_name = "LagunaAzul" }).info.name);
    }

    /// <summary>
    /// The tuple is built from left to right, so Ann already exists when Bob's setup looks her up.
    /// Swapping the two would break that lookup. Both reach level 8 and follow each other, but only
    /// Ann is rich.
    /// </summary>
    private (ProtocolClient, ProtocolClient) Friends() => (World.AddPlayer("Ann", account => account.AtLevel(8).Rich()), World.AddPlayer("Bob", account =>
    {
        var ann = account.AtLevel(8).Call.FindByNickname("Ann")!;
        account.Follow(ann);
        ann.Follow(account);
    }));

    private string Put(ProtocolClient player, byte[] bytes)
    {
        var url = player.Succeed<SCFileUploadUrl>(new CSFileUploadUrl()).upload_url[0];
        using var http = new HttpClient(World.Http, disposeHandler: false);
        var put = http.PutAsync(url, new ByteArrayContent(bytes));
        // Waits through the player's client instead of blocking on the task. The outcome of the
        // PUT isn't checked here, so a refused upload shows up only in Complete.
        player.Until(() => put.IsCompleted);
        return url;
    }
}
