/*
 * Tests what players do with each other: mail, friends, presence, invitations, parties and clubs.
 * Each test lets a few clients talk to the stepped server and looks at both sides, the reply to
 * the one who asks and the messages pushed to the others. Time passes in two ways: Run lets the
 * server work for some seconds, which timeouts and matches need, while MoveClock shifts the date
 * for expiry and seasons. The helpers Player, Post and Give set up accounts and mails directly on
 * the server, and lines and caller addresses of the test network imitate lost connections and
 * crowds from one place.
 */
using System.Net;
using Kiv.Tables.Items;
using Kiv.Tables.Texts;

namespace Kiv.Server.Tests;

/// <summary>
/// The base class hands the type of the test to the server, which is how the handler Poke below
/// becomes part of it.
/// </summary>
public sealed class SocialTests : ServerTest
{
    /// <summary>
    /// Week is 7 * 24 * 60 = 10080 minutes, the unit of the count for goods that expire. A count of
    /// 0 gives the hat for good.
    /// </summary>
    private const int PartyHat = 120001, Week = 7 * 24 * 60;

    /// <summary>
    /// Sends one and the same request three times: from a stranger, from the owner, and from the
    /// owner again.
    /// </summary>
    [Fact]
    public void Mail_pays_once_and_only_its_owner()
    {
        var (ann, bob) = (Player("Ann"), Player("Bob"));
        // Post runs while the request is being built, so the mail lies in Ann's box before anyone
        // asks for it.
        var receive = new CSMailReceive { mailbox_type = MailboxType.MBT_SYSTEM, mail_id_list = { Post(ann, new ItemCount(Coins, 7)) } };
        Assert.Equal(EC_INVALID_MAIL, bob.Ask<SCMailReceive>(receive).result);
        Assert.Equal(7, ann.Succeed<SCMailReceive>(receive).done_list.Single().item.Single().item.count_delta);
        Assert.Equal(EC_INVALID_MAIL, ann.Ask<SCMailReceive>(receive).result);
    }

    /// <summary>
    /// Three mails from the host command: one with free words, one made of text keys, and one that
    /// is read before it is claimed. Only unread free words may outlast the claim.
    /// </summary>
    [Fact]
    public void Words_of_the_host_that_nobody_has_read_remain_when_the_present_is_claimed()
    {
        var ann = Player("Ann");
        World.Server.Run(static call => Commands.Run(call, "mail all COMMON:WORD_SHOP \"Here is a present.\" 1001 700"));
        World.Server.Run(static call => Commands.Run(call, "mail all MAILBOX:WORD_MAILBOX MAILBOX:WORD_MAILBOX 1001 700"));
        // Both presents are paid, whatever happens to the mails themselves.
        Assert.Equal(2, Receive().done_list.Count);
        // The mail made of text keys is gone. The other one keeps its words but has no items left
        // to claim.
        var left = Assert.Single(List());
        Assert.Equal(("Here is a present.", 0), (left.body, left.item_list.Count));

        World.Server.Run(static call => Commands.Run(call, "mail all Again Again 1001 700"));
        // Reads both mails, the one left over and the new one. There are exactly two at this
        // point, so the two indexes cover the list.
        ann.Succeed<SCMailRead>(new CSMailRead { mailbox_type = MailboxType.MBT_SYSTEM, mail_id_list = { List()[0].mail_id, List()[1].mail_id } });
        Receive();
        Assert.Empty(List());

        List<PbMail> List() => ann.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_SYSTEM }).mails;

        // Claims whatever the box lists at this moment, including a mail without items.
        SCMailReceive Receive()
        {
            var request = new CSMailReceive { mailbox_type = MailboxType.MBT_SYSTEM };
            request.mail_id_list.AddRange(List().Select(static mail => mail.mail_id));
            return ann.Succeed<SCMailReceive>(request);
        }
    }

    /// <summary>
    /// The same rule for a present from a friend: the letter stays after an unread claim and goes
    /// after a read one.
    /// </summary>
    [Fact]
    public void What_a_friend_wrote_with_a_present_remains_until_it_is_read()
    {
        var (ann, bob) = (Player("Ann"), Player("Bob"));
        var gift = Give(bob, ann, new ItemCount(PartyHat, 0));
        var receive = new CSMailReceive { mailbox_type = MailboxType.MBT_GIFT, mail_id_list = { gift } };
        Assert.Single(ann.Succeed<SCMailReceive>(receive).done_list);
        var left = Assert.Single(List());
        // The sender must survive along with the words, since the reader wants to know who wrote
        // them.
        Assert.Equal(("See you at eight!", "Bob", bob.OpenId, 0), (left.body, left.from_nickname, left.from_openid, left.item_list.Count));

        // This one is read before it is claimed, so it vanishes and the first letter is the only
        // one left.
        gift = Give(bob, ann, new ItemCount(Coins, 1));
        ann.Succeed<SCMailRead>(new CSMailRead { mailbox_type = MailboxType.MBT_GIFT, mail_id_list = { gift } });
        ann.Succeed<SCMailReceive>(new CSMailReceive { mailbox_type = MailboxType.MBT_GIFT, mail_id_list = { gift } });
        Assert.Equal([left.mail_id], List().Select(static mail => mail.mail_id));

        List<PbMail> List() => ann.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_GIFT }).mails;
    }

    /// <summary>
    /// An owned hat is turned into coins. Ann holds it for good from the start, so each mail with a
    /// hat meets that case.
    /// </summary>
    [Fact]
    public void Mail_pays_coins_for_what_the_player_owns_for_good()
    {
        var (ann, bob) = (World.AddPlayer("Ann", static account => account.With(PartyHat)), Player("Bob"));
        (long Id, MailboxType Box, int Coins)[] mails =
        [
            (Post(ann, new ItemCount(PartyHat, 0)), MailboxType.MBT_SYSTEM, 500), (Post(ann, new ItemCount(PartyHat, Week)), MailboxType.MBT_SYSTEM, 500),
            (Give(bob, ann, new ItemCount(PartyHat, 0)), MailboxType.MBT_GIFT, 500),
            // It costs 160 coins, so two friends could earn money with it.
            (Give(bob, ann, new ItemCount(PartyHat, Week)), MailboxType.MBT_GIFT, 0),
        ];
        // Claims the mails one after another and compares the gains of 500, 500, 500 and 0 in that
        // order. Both sequences are lazy, so a mail is claimed just when its gain is compared.
        Assert.Equal(mails.Select(static mail => mail.Coins), mails.Select(mail => CoinsFrom(() =>
            ann.Succeed<SCMailReceive>(new CSMailReceive { mailbox_type = mail.Box, mail_id_list = { mail.Id } }))));

        Give(bob, ann, new ItemCount(PartyHat, 0));
        // After 31 days the mail has run out. It pays while the list is being read, without a
        // claim.
        World.MoveClock(TimeSpan.FromDays(31));
        Assert.Equal(500, CoinsFrom(() => ann.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_GIFT })));

        // The hat for good must not become one for a week.
        var both = Post(bob, new ItemCount(PartyHat, Week), new ItemCount(PartyHat, 0));
        bob.Succeed<SCMailReceive>(new CSMailReceive { mailbox_type = MailboxType.MBT_SYSTEM, mail_id_list = { both } });
        // With the hat held for good, there is no room for another one without an end date. If the
        // week had replaced it, CanHold would return true.
        Assert.False(With(bob, static account => account.Inventory.CanHold(PartyHat, 0)));

        // Returns the difference on the server, so it also sees coins that a reply doesn't
        // mention.
        int CoinsFrom(Action receive)
        {
            var before = With(ann, static account => account.Inventory.Count(Coins));
            receive();
            return With(ann, static account => account.Inventory.Count(Coins)) - before;
        }
    }

    /// <summary>
    /// Covers two kinds of overflow: goods that are put off until there is room, and goods that are
    /// paid out in coins.
    /// </summary>
    [Fact]
    public void Goods_that_do_not_fit_wait_and_old_mail_pays_as_it_goes()
    {
        var ann = Player("Ann");
        var heap = Post(ann, new ItemCount(Flowers.ItemId, 1_000_000));
        // A million flowers don't fit, so the mail is postponed and stays in the box.
        Assert.Single(ann.Succeed<SCMailReceive>(new CSMailReceive { mailbox_type = MailboxType.MBT_SYSTEM, mail_id_list = { heap } }).postpone_list);
        var food = Post(ann, new ItemCount(Pets.Food, 5));
        // The store of food is filled after the mail was posted, so the present no longer fits
        // when it is claimed.
        With(ann, static account => account.With(Pets.Food, 999));
        var coins = ann.Succeed<SCMailReceive>(new CSMailReceive { mailbox_type = MailboxType.MBT_SYSTEM, mail_id_list = { food } }).done_list.Single().item;
        // Five portions become 50 coins, which is 10 for each.
        Assert.Equal((Coins, 50), (coins.Single().item.item_id, coins.Single().item.count_delta));
        World.MoveClock(TimeSpan.FromDays(31));
        Assert.Empty(ann.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_SYSTEM }).mails);
        // The postponed flowers ran out with their mail. Their value comes in a message of its
        // own, not in the reply to the list.
        Assert.NotEmpty(ann.Take<SCExpiredMailReward>().items);
    }

    /// <summary>
    /// Walks through the stages of a friendship: one follows, both follow, favourite, and one
    /// leaves.
    /// </summary>
    [Fact]
    public void Favourites_are_mutual_and_end_with_the_following()
    {
        var (ann, bob) = (Player("Ann"), Player("Bob"));
        var favour = new CSFavouriteFriend { target_open_id = bob.OpenId, is_favourite = true };
        ann.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = bob.OpenId });
        Assert.Equal(EC_FAVOURITE_FRIEND_NOT_BOTH_FOLLOW, ann.Ask<SCFavouriteFriend>(favour).result);
        bob.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = ann.OpenId });
        // Ann is told of the new follower, and that the following is now mutual.
        Assert.True(ann.Take<SCFollowNotification>().is_both);
        ann.Succeed<SCFavouriteFriend>(favour);
        // Bob leaves, yet it is Ann's list that must change: she still follows him, but the
        // favourite is gone.
        bob.Succeed<SCUnFollowUser>(new CSUnFollowUser { open_id = ann.OpenId });
        var left = ann.Succeed<SCFriendList>(new CSFriendList { list_type = FriendListType.FLT_FRIEND }).friends.Single();
        Assert.Equal((FollowStatus.FS_FOLLOW, false), (left.follow_status, left.is_favourite));
    }

    /// <summary>
    /// No account has the ID used here. An unknown ID gets the same answer as a deleted account in
    /// each of the requests, so old lists that still name it can be handled by the client.
    /// </summary>
    [Fact]
    public void A_player_who_has_deleted_their_account_has_left_the_game()
    {
        var ann = Player("Ann");
        Assert.Equal(EC_USER_UNREGISTERED, ann.Ask<SCUserProfile>(new CSUserProfile { profile_id = "gone", profile_type = UserProfileType.UPT_NONE }).result);
        Assert.Equal(EC_USER_UNREGISTERED, ann.Ask<SCUserProfile>(new CSUserProfile { profile_id = "gone", profile_type = UserProfileType.UPT_GAME }).result);
        Assert.Equal(EC_USER_UNREGISTERED, ann.Ask<SCSetIgnoreUser>(new CSSetIgnoreUser { target_open_id = "gone" }).result);
        Assert.Equal(EC_USER_UNREGISTERED, ann.Ask<SCLadderHistory>(new CSLadderHistory { openid = "gone" }).result);
    }

    /// <summary>
    /// A player becomes visible to the others by asking for the list, and stays so until hiding or
    /// logging out.
    /// </summary>
    [Fact]
    public void Players_on_one_network_find_each_other_until_one_hides()
    {
        var (ann, bob) = (Player("Ann"), Player("Bob"));
        var look = new CSFriendList { list_type = FriendListType.FLT_NEAR };
        // Ann is the first to ask, so there is nobody to find. Her question makes her visible to
        // Bob.
        Assert.Empty(ann.Succeed<SCFriendList>(look).friends);
        Assert.Equal(ann.OpenId, bob.Succeed<SCFriendList>(look).friends.Single().open_id);
        Assert.Equal(bob.OpenId, ann.Succeed<SCFriendList>(look).friends.Single().open_id);
        bob.Succeed<SCFriendList>(new CSFriendList { list_type = FriendListType.FLT_NEAR, is_hiding = true });
        Assert.Empty(ann.Succeed<SCFriendList>(look).friends);
        ann.Send(new CSLogout());
        // Waits for the end of the connection, so that Bob's question comes after the logout.
        ann.Until(() => ann.IsClosed);
        Assert.Empty(bob.Succeed<SCFriendList>(look).friends);
    }

    [Theory]
    [InlineData("192.168.0.7", "127.0.0.1", true)]
    [InlineData("192.168.0.7", "fe80::1", true)]
    [InlineData("81.2.69.160", "81.2.69.160", true)]
    [InlineData("81.2.69.160", "81.2.69.161", false)]
    [InlineData("172.32.0.1", "172.16.0.1", false)]
    [InlineData("2001:db8:1:2::5", "2001:db8:1:2:ffff::9", true)]
    [InlineData("2001:db8:1:2::5", "2001:db8:1:3::5", false)]
    public void Knows_who_shares_a_network(string one, string other, bool isSame) =>
        Assert.Equal(isSame, Whereabouts.NetworkOf(IPAddress.Parse(one)) == Whereabouts.NetworkOf(IPAddress.Parse(other)));

    /// <summary>
    /// Sends the free flowers of one day and one more.
    /// </summary>
    [Fact]
    public void Three_flowers_a_day_are_free_and_a_partner_grows_by_them()
    {
        var bob = Player("Bob");
        // Bob is added first because his OpenId is needed here. Only Ann's side names the partner.
        var ann = World.AddPlayer("Ann", account => account.Get<Circle>().PartnerId = bob.OpenId);
        var free = new CSSendFlower { target_open_id = bob.OpenId, flower_count = 1, is_free = true };
        // ToList sends all three requests now. Without it they would be sent while the replies are
        // read, and again at each reading.
        var replies = Enumerable.Range(0, 3).Select(_ => ann.Succeed<SCSendFlower>(free)).ToList();
        // The third reply shows no free flower left, a charisma of 3 from three single flowers,
        // and 10 points for the partnership from this flower.
        Assert.Equal((0, 3, 10), (replies[2].free_flower_count, replies[2].target_charisma, replies[2].partner_exp_delta));
        Assert.Equal(EC_FLOWER_NOT_ENOUGH, ann.Ask<SCSendFlower>(free).result);
    }

    /// <summary>
    /// Runs once with a dropped line and once with a proper logout, since the news must be kept in
    /// both cases.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void Flowers_and_fans_that_came_meanwhile_are_told_at_the_login(bool crashes)
    {
        // Ann gets a line of her own, so that it can be cut without touching Bob.
        var line = new MemoryNetwork.Line(World.Network);
        var (ann, bob) = (World.AddPlayer("Ann", line: line), Player("Bob"));
        if (crashes)
            line.IsDown = true;
        else
            ann.Send(new CSLogout());
        // A cut line sends no farewell. The server needs these seconds of silence to notice that
        // the player has gone.
        World.Run(12);
        bob.Succeed<SCSendFlower>(new CSSendFlower { target_open_id = ann.OpenId, flower_count = 1, is_free = true });
        bob.Succeed<SCSendFlower>(new CSSendFlower { target_open_id = ann.OpenId, flower_count = 1, is_free = true });
        bob.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = ann.OpenId });
        var first = LogIn();
        // The two flowers are added up in one message, and the follower is named in another.
        Assert.Equal((2, bob.OpenId), (first.Take<SCSocialNotification>().flower_count, first.Take<SCFollowNotification>().id));
        // The same news must not be told twice. A social message still comes at this login, with a
        // count of 0.
        var again = LogIn();
        Assert.Equal(0, again.Take<SCSocialNotification>().flower_count);
        Assert.Empty(again.Inbox.OfType<SCFollowNotification>());
        // Once the history of received flowers has been opened, the next login brings no social
        // message at all.
        again.Succeed<SCGiftHistory>(new CSGiftHistory { history_type = GiftHistoryType.GHT_FLOWER_RECV });
        Assert.Empty(LogIn().Inbox.OfType<SCSocialNotification>());

        // Opens a fresh connection to Ann's account each time, as a restarted game would.
        ProtocolClient LogIn()
        {
            var client = World.Connect();
            client.Login(ann.OpenId);
            return client;
        }
    }

    /// <summary>
    /// Two accounts share one address and Bob has another. The limits must hold for the address as
    /// a whole and leave Bob alone.
    /// </summary>
    [Fact]
    public void An_address_causes_only_so_many_messages_at_another_player()
    {
        var ann = Player("Ann");
        // The caller address applies to the connections opened from here on, so it is changed
        // between the groups of players.
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var trolls = Enumerable.Range(0, 2).Select(number => Player($"Troll{number}")).ToList();
        World.Network.Caller = IPAddress.Parse("192.0.2.2");
        var bob = Player("Bob");

        // Three rounds of following and leaving pass, and the fourth is refused.
        Assert.Equal([EC_OK, EC_OK, EC_OK, EC_FRIEND_NOT_DAY_PASSED_AFTER_REMOVAL], Enumerable.Range(0, 4).Select(_ => FollowAndLeave(trolls[0])).ToList());
        // The handler Poke turns each request into a message to Ann. The two accounts take turns,
        // so a limit per account would let through more than one per address.
        for (var i = 0; i < 300; i++)
            trolls[i % 2].Send(new CSRedeemCoupon { coupon = "Ann" });
        World.Run(1);
        // Of 300 messages fewer must arrive, but at least 100. The wide range leaves room for how
        // the limit spreads over time.
        Assert.InRange(ann.Inbox.Count, 100, 250);
        Assert.Equal(EC_OK, FollowAndLeave(bob));

        // Returns the result of the following. The answer to the leaving is ignored, because after
        // a refusal there is nothing to leave.
        ErrorCode FollowAndLeave(ProtocolClient fan)
        {
            var result = fan.Ask<SCFollowUser>(new CSFollowUser { follow_open_id = ann.OpenId }).result;
            fan.Ask<SCUnFollowUser>(new CSUnFollowUser { open_id = ann.OpenId });
            return result;
        }
    }

    /// <summary>
    /// Exists for the flood test alone: it reads the coupon as a nickname and pushes a small
    /// message to that player. The nickname must exist.
    /// </summary>
    [Handler]
    private static SCRedeemCoupon Poke(Call call, CSRedeemCoupon request)
    {
        call.FindByNickname(request.coupon)!.Push(new SCPairingQuit());
        return new();
    }

    /// <summary>
    /// Eve follows Ann and reads her news. Ann's reply quotes Bob, whose words must disappear with
    /// his account.
    /// </summary>
    [Fact]
    public void News_of_a_reply_say_what_it_answers_until_the_one_who_said_it_is_gone()
    {
        var (ann, bob, eve) = (Player("Ann"), Player("Bob"), Player("Eve"));
        eve.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = ann.OpenId });
        bob.Succeed<SCCreateArticle>(new CSCreateArticle { target_open_id = ann.OpenId, content = "Well played!" });
        ann.Succeed<SCCreateArticle>(new CSCreateArticle { content = "Bob: Well played!<Reply>Thanks</Reply>" });
        Assert.Equal("Bob: Well played!<Reply>Thanks</Reply>", Read());
        // An account is deleted in two requests, first the announcement and then the confirmation.
        bob.Succeed<SCUnregisterAccount>(new CSUnregisterAccount { type = UnregisterAccountType.UAT_INITIALIZE });
        bob.Succeed<SCUnregisterAccount>(new CSUnregisterAccount { type = UnregisterAccountType.UAT_FINALIZE });
        // Lets the server carry out the deletion before the news is read again.
        World.Run(0.1);
        // The quote in front of the reply tag is gone, and so are the tags. Ann's own word
        // remains.
        Assert.Equal("Thanks", Read());

        // Eve follows nobody but Ann, so Single also shows that Bob's article isn't among the
        // news.
        string Read() => eve.Succeed<SCFriendsSocialActions>(new CSFriendsSocialActions()).actions.Single().action_context;
    }

    /// <summary>
    /// Takes Bob through activities outside of matches. After each, Ann must see the status at
    /// once, and see him merely connected when he has left it.
    /// </summary>
    [Fact]
    public void Friends_see_what_a_player_does()
    {
        var (ann, bob) = (Player("Ann"), Player("Bob"));
        bob.Succeed<SCTutorialLog>(new CSTutorialLog { tutorial_id = 1, state = TutorialState.TUTORIAL_START, is_trial = true });
        Assert.Equal(PlayerStatus.PS_ON_TRIAL, See());
        bob.Succeed<SCTutorialLog>(new CSTutorialLog { tutorial_id = 1, state = TutorialState.TUTORIAL_QUIT });
        Assert.Equal(PlayerStatus.PS_CONNECTED, See());

        bob.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        Assert.Equal(PlayerStatus.PS_IN_PLAZA, See());
        bob.Succeed<SCPlazaQuit>(new CSPlazaQuit());

        bob.Succeed<SCMMEnterGame>(new CSMMEnterGame { chapter = 1 });
        Assert.Equal(PlayerStatus.PS_MINI_GAME_PLAY, See());
        bob.Succeed<SCMMExitGame>(new CSMMExitGame());
        Assert.Equal(PlayerStatus.PS_CONNECTED, See());

        bob.Succeed<SCBingoInfo>(new CSBingoInfo());
        bob.Succeed<SCBingoPlay>(new CSBingoPlay());
        Assert.Equal(PlayerStatus.PS_MINI_GAME_PLAY, See());
        // The status is more than a display: an invitation to a player in a mini game is refused
        // for that reason.
        Assert.Equal(EC_INVITEE_IN_MINIGAME, ann.Ask<SCPairingInvite>(new CSPairingInvite { invitee_id = bob.OpenId }).result);

        PlayerStatus See() => ann.Succeed<SCUserStatus>(new CSUserStatus { user_open_ids = { bob.OpenId } }).status_list.Single().status;
    }

    /// <summary>
    /// First the willingness to be invited, as friends and club members see it, then the statuses
    /// of four kinds of match from the room to the result.
    /// </summary>
    [Fact]
    public void Friends_see_which_match_a_player_plays_and_whether_an_invitation_is_welcome()
    {
        var (ann, bob) = (Player("Ann"), Player("Bob"));
        bob.Succeed<SCProfileChange>(new CSProfileChange { can_invite = AllowInvite.AIT_DENY });
        Assert.Equal(PlayerStatus.PS_REFUSE, See());
        World.Server.Run(call => Assert.All([ann, bob], player => call.Find(player.OpenId)!.InClub()));
        Assert.Equal(PlayerStatus.PS_REFUSE, ann.Succeed<SCClubMembers>(new CSClubMembers()).members.Single(member => member.openid == bob.OpenId).status);
        // Whoever is blocked sees Bob as connected and no longer learns that he refuses
        // invitations.
        World.Server.Run(call => call.Find(bob.OpenId)!.Get<Circle>().Blocked.Add(ann.OpenId));
        Assert.Equal(PlayerStatus.PS_CONNECTED, See());

        // Relies on the order of PlayerStatus: the value after a matching status is the found
        // room, and the one after that is the running match. Inserting a value between them would
        // break these sums.
        foreach (var (mode, search) in new[]
        {
            (GameMode.GM_AI_EASY, PlayerStatus.PS_AI_MATCHING), (GameMode.GM_21_STANDARD_2V2, PlayerStatus.PS_21_REVIVAL_MATCHING),
            (GameMode.GM_21_INDIV_SURVIVAL_16, PlayerStatus.PS_21_SURVIVAL_MATCHING), (GameMode.GM_21_BOUNTY_3V3, PlayerStatus.PS_21_CASUAL_MATCHING),
        })
        {
            // Raises the event of a found match directly, so that the test needs no queue and no
            // other players.
            World.Server.Run(call => call.Raise(new MatchFound((int)mode, [new FoundPlayer(bob.OpenId, 0)], 0)));
            Assert.Equal(search + 1, See());
            bob.Until(() => bob.Flavor == "pvp");
            bob.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
            bob.Take<SCMatchStart>();
            Assert.Equal(search + 2, See());
            // The first quit leaves the match and shows its result. The second one leaves the
            // result and leads back to the lobby, from where the next mode can start.
            bob.Send(new CSQuitMatch());
            bob.Take<SCMatchResult>();
            Assert.Equal(PlayerStatus.PS_MATCH_RESULT, See());
            bob.Send(new CSQuitMatch());
            bob.Until(() => bob.Flavor == "game");
            World.Run(0.1);
        }

        PlayerStatus See() => ann.Succeed<SCUserStatus>(new CSUserStatus { user_open_ids = { bob.OpenId } }).status_list.Single().status;
    }

    /// <summary>
    /// Several replies carry the status of a player. They must agree while Bob is there, after his
    /// line is cut, and after his return.
    /// </summary>
    [Fact]
    public void A_friend_whose_game_has_crashed_is_offline_until_the_return()
    {
        var line = new MemoryNetwork.Line(World.Network);
        var (ann, bob) = (Player("Ann"), World.AddPlayer("Bob", static account => account.AtLevel(11), line));
        // Both join the club because one of the places that show the status is the list of
        // members.
        World.Server.Run(call => Assert.All([ann, bob], player => call.Find(player.OpenId)!.InClub()));
        ann.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = bob.OpenId });
        // Three hours without a request from Bob: a quiet player must not be taken for a lost one.
        World.Run(3 * 60 * 60);
        Assert.All(See(), static status => Assert.Equal(PlayerStatus.PS_CONNECTED, status));

        line.IsDown = true;
        World.Run(12);
        Assert.All(See(), static status => Assert.Equal(PlayerStatus.PS_DISCONNECTED, status));
        // The time of the logout must be recent. It must not remain that of an earlier session, or
        // the start of the three hours.
        Assert.InRange(World.Server.Run(static call => call.Now) - Member().last_logout_ts, 0, 60);
        Assert.Equal(EC_INVITEE_NOT_CONNECTED, ann.Ask<SCPairingInvite>(new CSPairingInvite { invitee_id = bob.OpenId }).result);
        // An invitation to a match needs a room, so Ann opens one before she tries.
        ann.Send(new CSJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
        ann.Take<SCMatchRoomJoined>();
        Assert.Equal(EC_INVITEE_NOT_CONNECTED, ann.Ask<SCMatchInvite>(new CSMatchInvite { invitee_id = bob.OpenId }).result);

        line.IsDown = false;
        // The client gives up its old session and starts again over the repaired line.
        bob.Session.Stop();
        bob.Session.Reconnect();
        World.Run(1);
        Assert.All(See(), static status => Assert.Equal(PlayerStatus.PS_CONNECTED, status));
        // The refusal ends with the return, without a new room or any other step by Ann.
        ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = bob.OpenId });

        PbSimpleUserProfile Member() => ann.Succeed<SCClubMembers>(new CSClubMembers()).members.Single(member => member.openid == bob.OpenId);

        // Collects the status from five different replies. A new reply that shows it belongs here
        // as well.
        PlayerStatus[] See() =>
        [
            Member().status,
            ann.Succeed<SCUserStatus>(new CSUserStatus { user_open_ids = { bob.OpenId } }).status_list.Single().status,
            ann.Succeed<SCFriendList>(new CSFriendList { list_type = FriendListType.FLT_FRIEND }).friends.Single().status,
            ann.Succeed<SCUserSearch>(new CSUserSearch { nickname = "Bob" }).found.status,
            ann.Succeed<SCUserProfile>(new CSUserProfile { profile_id = bob.OpenId }).user_profile.status,
        ];
    }

    /// <summary>
    /// An invitation must outlive a short loss of the inviter's connection.
    /// </summary>
    [Fact]
    public void A_friend_can_accept_an_invitation_while_the_inviters_connection_is_lost()
    {
        var line = new MemoryNetwork.Line(World.Network);
        var (ann, bob) = (Player("Ann"), World.AddPlayer("Bob", static account => account.AtLevel(11), line));
        bob.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = ann.OpenId });
        line.IsDown = true;
        // Long enough for the server to show a cut line as disconnected, but shorter than the life
        // of an invitation.
        World.Run(12);
        Assert.Equal(EC_OK, ann.Ask<SCPairingAnswerRespond>(new CSPairingAnswer { inviter_id = bob.OpenId }).result);
    }

    /// <summary>
    /// Goes through the life of a party: an answer without an invitation, an invitation that runs
    /// out, an accepted one, and the end.
    /// </summary>
    [Fact]
    public void A_party_needs_a_standing_invitation_and_ends_with_a_logout()
    {
        var (ann, bob) = (Player("Ann"), Player("Bob"));
        var (invite, accept) = (new CSPairingInvite { invitee_id = bob.OpenId }, new CSPairingAnswer { inviter_id = ann.OpenId });
        Assert.Equal(EC_EXPIRED_INVITATION, bob.Ask<SCPairingAnswer>(accept).result);
        ann.Succeed<SCPairingInvite>(invite);
        Assert.Equal(EC_ALREADY_SENT_INVITATION, ann.Ask<SCPairingInvite>(invite).result);
        // After 31 seconds the invitation has run out. The inviter is told without asking.
        World.Run(31);
        Assert.Equal(EC_EXPIRED_INVITATION, ann.Take<SCPairingInviteRespond>().result);

        // An expired invitation doesn't block a new one to the same player.
        ann.Succeed<SCPairingInvite>(invite);
        bob.Send(accept);
        // Seen from Ann, the first slot is her own and leads. The second one is Bob, who is
        // neither.
        Assert.Equal([(true, true), (false, false)], ann.Take<SCPairingUpdate>().slots.Select(slot => (slot.leader, slot.me)));
        bob.Send(new CSLogout());
        ann.Take<SCPairingQuit>();
    }

    /// <summary>
    /// Ann and Bob have invited each other, while Cem waits for Bob and Dee waits for Ann. One
    /// answer must settle all four invitations.
    /// </summary>
    [Fact]
    public void Two_players_who_invite_each_other_are_in_one_party_and_nobody_else_waits_for_them()
    {
        var (ann, bob, cem, dee) = (Player("Ann"), Player("Bob"), Player("Cem"), Player("Dee"));
        foreach (var (inviter, invitee) in new[] { (ann, bob), (bob, ann), (cem, bob), (dee, ann) })
            inviter.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = invitee.OpenId });
        dee.Send(new CSMatchInvite { invitee_id = bob.OpenId });
        bob.Send(new CSPairingAnswer { inviter_id = ann.OpenId });
        Assert.Equal(EC_OK, ann.Take<SCPairingInviteRespond>().result);
        // Cem and Dee learn at once that their invitations are void, and don't have to wait for
        // the time to run out.
        foreach (var late in new[] { cem, dee })
            Assert.Equal(EC_ALREADY_INVITEE_INPARTY, late.Take<SCPairingInviteRespond>().result);
        // Ann answers Bob's invitation although they are already together. Both must get a good
        // answer, since her client may still show the question.
        Assert.Equal(EC_OK, ann.Ask<SCPairingAnswerRespond>(new CSPairingAnswer { inviter_id = bob.OpenId }).result);
        Assert.Equal(EC_OK, bob.Take<SCPairingInviteRespond>().result);
        // The second answer must not form the party again, so exactly one update has arrived.
        Assert.Single(ann.Inbox.OfType<SCPairingUpdate>());
    }

    /// <summary>
    /// Bob has invitations to two rooms and one to a party. When he enters Ann's room, the other
    /// two inviters must be told.
    /// </summary>
    [Fact]
    public void Nobody_waits_for_a_player_who_has_gone_into_a_room()
    {
        var (ann, bob, cem, dee) = (Player("Ann"), Player("Bob"), Player("Cem"), Player("Dee"));
        foreach (var host in new[] { ann, cem })
        {
            host.Send(new CSJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
            host.Take<SCMatchRoomJoined>();
            host.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = bob.OpenId });
        }
        dee.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = bob.OpenId });
        bob.Succeed<SCMatchInviteAnswer>(new CSMatchInviteAnswer { inviter_id = ann.OpenId });
        Assert.Equal(EC_OK, ann.Take<SCMatchInviteRespond>().result);
        var answer = cem.Take<SCMatchInviteRespond>();
        // The answer also says where the invited player is now, so the host can see why.
        Assert.Equal((EC_ALREADY_INVITEE_INGAME, PlayerStatus.PS_CUSTOM_MATCH_ROOM), (answer.result, answer.invitee_status));
        Assert.Equal(EC_ALREADY_INVITEE_INGAME, dee.Take<SCPairingInviteRespond>().result);

        // Dee reads the result of a match, where no invitation is shown.
        World.Server.Run(call => call.Redirect(call.Find(dee.OpenId)!, "pvp"));
        // The redirection takes some time, so the test waits until the server itself counts Dee as
        // reading a result.
        dee.Until(() => With(dee, static account => account.Status()) == PlayerStatus.PS_MATCH_RESULT);
        Assert.Equal(EC_ALREADY_INVITEE_INGAME, cem.Ask<SCMatchInvite>(new CSMatchInvite { invitee_id = dee.OpenId }).result);
    }

    /// <summary>
    /// Bob leaves in the middle of a match. The party must wait for him as long as he can rejoin,
    /// and must end when the match goes on without him.
    /// </summary>
    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_party_outlives_a_restart_of_the_game_if_the_player_comes_back_to_the_match(bool comesBack)
    {
        var (ann, bob) = (Player("Ann"), Player("Bob"));
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = bob.OpenId });
        bob.Take<SCPairingReceiveInvitation>();
        bob.Send(new CSPairingAnswer { inviter_id = ann.OpenId });
        ann.Take<SCPairingUpdate>();
        ann.Succeed<SCPairingJoinMatch>(new CSPairingJoinMatch { game_mode = GameMode.GM_21_EXPERIMENTAL_MODE });
        foreach (var player in new[] { ann, bob })
        {
            player.Take<SCMatchConfirm>();
            player.Send(new CSMatchConfirm());
        }
        ann.Take<SCMatchRoomJoined>();
        // Ann's message doesn't say that Bob is in the match too, so the server is asked until he
        // is.
        while (!World.Server.Run(call => Matches.IsIn(call.Find(bob.OpenId)!)))
            World.Run(1);
        bob.Send(new CSLogout());
        if (comesBack)
        {
            World.Run(20);
            var openId = bob.OpenId;
            bob = World.Connect();
            bob.Login(openId);
            // The new login must bring the party back by itself, before the match is rejoined.
            Assert.Equal(ann.OpenId, bob.Take<SCPairingUpdate>().slots.Single(static slot => !slot.me).open_id);
            bob.Succeed<SCMatchRejoin>(new CSMatchRejoin());
            // The room must also still mark Bob as a member of the party.
            Assert.Contains(bob.Take<SCMatchRoomRejoined>().room_info.users, user => user.platform_id == openId && user.is_party);
        }
        else
        {
            // Without a return, the server takes Bob out of the match in the end. The fate of the
            // party is decided only then.
            while (World.Server.Run(call => Matches.IsIn(call.Find(bob.OpenId)!)))
                World.Run(1);
        }
        Assert.Equal(comesBack, World.Server.Run(call => Parties.MateOf(call.Find(ann.OpenId)!)) != null);
        // Ann gets a message about the end of the party exactly when Bob hasn't come back.
        Assert.Equal(comesBack, !ann.Inbox.OfType<SCPairingQuit>().Any());
    }

    /// <summary>
    /// Eight accounts from one address invite the same player. The limit counts by address, and so
    /// does a block.
    /// </summary>
    [Fact]
    public void One_address_can_flood_nobody_with_invitations_and_blocked_players_send_none_from_other_accounts()
    {
        var ann = Player("Ann");
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var crowd = Enumerable.Range(0, 8).Select(number => Player($"Troll{number}")).ToList();
        // ToList sends the invitations in order, so the first five accounts get through and the
        // last three are refused.
        Assert.Equal([.. Enumerable.Repeat(EC_OK, 5), .. Enumerable.Repeat(EC_NOT_PASSED_MSG_INTERVAL, 3)], crowd.Select(Invite).ToList());
        World.Network.Caller = IPAddress.Parse("192.0.2.2");
        Assert.Equal(EC_OK, Invite(Player("Bob")));
        With(ann, account => account.Get<Circle>().Blocked = [crowd[0].OpenId]);
        // Lets the waiting time pass, so that the next refusal can only come from the block.
        World.Run(60);
        // Ann has blocked the first account, but this is the eighth. It is refused because it
        // comes from the same address.
        Assert.Equal(EC_DENY_INVITE, Invite(crowd[7]));
        // Ann wants to hear from this one.
        With(ann, account => account.Get<Circle>().Followed = [crowd[6].OpenId]);
        // Following an account outweighs a block that reaches it only through its address.
        Assert.Equal(EC_OK, Invite(crowd[6]));

        ErrorCode Invite(ProtocolClient inviter) => inviter.Ask<SCPairingInvite>(new CSPairingInvite { invitee_id = ann.OpenId }).result;
    }

    /// <summary>
    /// Invites a computer player into a party and compares what the party showed with what enters
    /// the match.
    /// </summary>
    [Fact]
    public void A_neighbour_in_a_party_confirms_and_plays_in_its_team_as_another_character()
    {
        var (ann, neighbour) = (Player("Ann"), $"{ComputerAccount.Prefix}08");
        // Gives Ann the same character as the neighbour on purpose. Otherwise the check for
        // different characters could pass by chance.
        With(ann, account => account.Get<Loadout>().Character = new Account(account.Call, neighbour).Get<Loadout>().Character);
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = neighbour });
        var skills = ann.Take<SCPairingUpdate>().slots.Single(static slot => !slot.me).skills;
        ann.Succeed<SCPairingJoinMatch>(new CSPairingJoinMatch { game_mode = GameMode.GM_21_EXPERIMENTAL_MODE });
        ann.Take<SCMatchConfirm>();
        // Only Ann confirms. The match comes about only if the neighbour does so without a client.
        ann.Send(new CSMatchConfirm());
        var party = ann.Take<SCMatchRoomJoined>().users.FindAll(user => user.is_party);
        Assert.Equal([ann.OpenId, neighbour], party.Select(user => user.platform_id));
        Assert.Equal(party[0].team, party[1].team);
        Assert.NotEqual(party[0].character_id, party[1].character_id);
        // The super skill is appended to the others, so one comparison covers both. The neighbour
        // must play with the skills that the party displayed.
        Assert.Equal(skills.skills.Append(skills.super_skill), party[1].skills.skills.Append(party[1].skills.super_skill));
    }

    /// <summary>
    /// In a custom room the computer players show a difficulty, and a neighbour who came with the
    /// party needs one as well.
    /// </summary>
    [Fact]
    public void A_neighbour_in_a_party_has_a_difficulty_in_its_custom_room()
    {
        var ann = Player("Ann");
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = $"{ComputerAccount.Prefix}08" });
        ann.Take<SCPairingUpdate>();
        ann.Succeed<SCPairingJoinMatch>(new CSPairingJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
        Assert.Equal(CustomAiMode.CAM_NORMAL, ann.Take<SCMatchRoomJoined>().users[1].ai_level_of_difficulty);
    }

    /// <summary>
    /// A mode for single players accepts both members into the same match, but as opponents, and
    /// the party is over.
    /// </summary>
    [Fact]
    public void Single_survival_takes_a_party_in_and_ends_it()
    {
        var (ann, bob) = (Player("Ann"), Player("Bob"));
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = bob.OpenId });
        bob.Take<SCPairingReceiveInvitation>();
        bob.Send(new CSPairingAnswer { inviter_id = ann.OpenId });
        ann.Take<SCPairingUpdate>();
        // The mode behind the survival button changes by a schedule. The clock moves turn by turn
        // until the one for single players is on.
        while (Schedule.ModeOf(GameMode.GM_21_SURVIVAL_MODE, World.Server.Run(static call => call.Now)) != GameMode.GM_21_INDIV_SURVIVAL_16)
            World.MoveClock(TimeSpan.FromSeconds(Schedule.TurnSeconds));
        ann.Succeed<SCPairingJoinMatch>(new CSPairingJoinMatch { game_mode = GameMode.GM_21_SURVIVAL_MODE });
        foreach (var player in new[] { ann, bob })
        {
            player.Take<SCMatchConfirm>();
            player.Send(new CSMatchConfirm());
        }
        foreach (var player in new[] { ann, bob })
        {
            var users = player.Take<SCMatchRoomJoined>().users;
            Assert.Equal(2, users.Count(user => user.platform_id == ann.OpenId || user.platform_id == bob.OpenId));
            Assert.DoesNotContain(users, user => user.is_party);
            // The party ends silently: neither player has a message about it when the room opens.
            Assert.Empty(player.Inbox.OfType<SCPairingQuit>());
        }
        Assert.Null(World.Server.Run(call => Parties.MateOf(call.Find(ann.OpenId)!)));
    }

    /// <summary>
    /// Uses players without a raised level, to show that a custom room needs none.
    /// </summary>
    [Fact]
    public void A_party_of_newcomers_opens_a_room_together_and_outlives_it()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = bob.OpenId });
        bob.Take<SCPairingReceiveInvitation>();
        bob.Send(new CSPairingAnswer { inviter_id = ann.OpenId });
        ann.Take<SCPairingUpdate>();
        ann.Succeed<SCPairingJoinMatch>(new CSPairingJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
        foreach (var player in new[] { ann, bob })
            Assert.Equal([ann.OpenId, bob.OpenId], player.Take<SCMatchRoomJoined>().users.FindAll(user => user.is_party).Select(user => user.platform_id));
        bob.Send(new CSQuitMatch());
        ann.Send(new CSQuitMatch());
        // Gives the server time to close the empty room, which must leave the party intact.
        World.Run(2);
        ann.Send(new CSShowPairingUpdate());
        Assert.True(ann.Take<SCPairingUpdate>().is_pair_valid);
    }

    /// <summary>
    /// The neighbour joins without answering, and a second invitation finds it in the room already.
    /// </summary>
    [Fact]
    public void A_neighbour_comes_into_a_custom_room_once()
    {
        var (ann, invite) = (Player("Ann"), new CSMatchInvite { invitee_id = $"{ComputerAccount.Prefix}08" });
        ann.Send(new CSJoinMatch { game_mode = GameMode.GM_STANDARD_CUSTOM });
        ann.Take<SCMatchRoomJoined>();
        ann.Succeed<SCMatchInvite>(invite);
        Assert.Equal(invite.invitee_id, ann.Take<SCMatchRoomSlotJoined>().user.platform_id);
        Assert.Equal(EC_ALREADY_INVITEE_INGAME, ann.Ask<SCMatchInvite>(invite).result);
    }

    /// <summary>
    /// The description of the club follows the language of the one who reads it, while its name
    /// stays the same and can still be used to look it up.
    /// </summary>
    [Fact]
    public void Neighbours_are_read_in_the_language_of_the_reader()
    {
        var (ann, request) = (Player("Ann"), new CSClubInfo { club_name = "PearlDivers" });
        var english = ann.Succeed<SCClubInfo>(request).info;
        ann.Succeed<SCSetLanguageType>(new CSSetLanguageType { language_type = LanguageType.LT_THAI });
        var thai = ann.Succeed<SCClubInfo>(request).info;
        Assert.Equal(english.name, thai.name);
        Assert.Equal(I18N.Get("NEIGHBOUR:CLUB_PEARL_DETAIL", I18N.Localization.kThai), thai.detail);
        Assert.NotEqual(english.detail, thai.detail);
    }

    /// <summary>
    /// A plain member tries each right of the master and is refused. Then the master uses two of
    /// them, and the member is told.
    /// </summary>
    [Fact]
    public void Only_the_master_rules_the_club()
    {
        // Ann joins first and so becomes the master. Bob has level and money, so a refusal can't
        // be due to those.
        var (ann, bob) = (World.AddPlayer("Ann", account => account.InClub()), World.AddPlayer("Bob", account => account.AtLevel(11).Rich().InClub()));
        ErrorCode[] results =
        [
            bob.Ask<SCClubKickMember>(new CSClubKickMember { open_id = ann.OpenId }).result,
            bob.Ask<SCClubDelegateTo>(new CSClubDelegateTo { open_id = bob.OpenId }).result,
            bob.Ask<SCClubChangeInfo>(new CSClubChangeInfo { name = "Mine" }).result,
            bob.Ask<SCClubArticleMakeNotice>(new CSClubArticleMakeNotice { index = 1 }).result,
            bob.Ask<SCClubAcceptMember>(new CSClubAcceptMember { open_id = ann.OpenId }).result,
            bob.Ask<SCClubDisassemble>(new CSClubDisassemble()).result,
        ];
        Assert.All(results, result => Assert.Equal(EC_CLUB_NOT_CLUB_MASTER, result));
        // Older club messages have to go, because Take would otherwise find one of them instead of
        // the one caused by the new name.
        bob.Inbox.Clear();
        With(ann, static account => account.Rich());
        bob.Inbox.Clear();
        ann.Succeed<SCClubChangeInfo>(new CSClubChangeInfo { name = "Divers" });
        Assert.Equal("Divers", bob.Take<SCClubNotifications>().club_name);
        // Takes the old name back, since the last request looks the club up by it.
        ann.Succeed<SCClubChangeInfo>(new CSClubChangeInfo { name = "Testers" });
        bob.Inbox.Clear();
        ann.Succeed<SCClubKickMember>(new CSClubKickMember { open_id = bob.OpenId });
        Assert.Equal("", bob.Take<SCClubNotifications>().club_name);
        // A member who was sent away can't come back at once.
        Assert.Equal(EC_CLUB_REJOIN_NOT_YET_AVAILABLE, bob.Ask<SCClubJoin>(new CSClubJoin { club_name = "Testers" }).result);
    }

    /// <summary>
    /// A neighbour joins before Bob, so it would be next in line. The lead must nevertheless go to
    /// a real player.
    /// </summary>
    [Fact]
    public void A_club_whose_founder_has_gone_is_led_by_a_person()
    {
        World.AddPlayer("Ann", static account => account.InClub());
        var bob = World.AddPlayer("Bob");
        World.Server.Run(call =>
        {
            // Needs a neighbour without a club. First throws if all of them have one.
            Neighbours.All(call).First(static neighbour => Club.Of(neighbour) == null).InClub();
            call.Find(bob.OpenId)!.InClub();
            Commands.Run(call, "delete Ann");
        });
        Assert.Equal(bob.OpenId, With(bob, static account => Club.Of(account)!.MasterId));
    }

    /// <summary>
    /// The list of applicants limits how many may come from one address, so a crowd can't shut
    /// others out.
    /// </summary>
    [Fact]
    public void A_crowd_from_one_address_leaves_others_a_place_on_the_list_of_applicants()
    {
        // With approval required, a request to join puts the player on the list and not straight
        // into the club.
        var ann = World.AddPlayer("Ann", account => Club.Of(account.InClub())!.OpenType = ClubOpenType.COT_APPROVE);
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        // The first 30 applications are accepted, and number 31 from the same address is told that
        // the list is full.
        Assert.Equal([.. Enumerable.Repeat(EC_OK, 30), EC_CLUB_WAITING_LIST_FULL], Enumerable.Range(0, 31).Select(number => Apply($"Troll{number}")).ToList());
        World.Network.Caller = IPAddress.Parse("192.0.2.2");
        Assert.Equal(EC_OK, Apply("Bob"));
        // Bob got onto the list from another address, so the limit above was not that of the whole
        // list.
        Assert.Contains("id-Bob", With(ann, account => Club.Of(account)!.Applicants));

        ErrorCode Apply(string name) => World.AddPlayer(name, account => account.AtLevel(20)).Ask<SCClubJoin>(new CSClubJoin { club_name = "Testers" }).result;
    }

    /// <summary>
    /// Attends in two seasons and then stays away. The rewards must come for these two, once each.
    /// </summary>
    [Fact]
    public void All_seasons_of_the_club_are_paid_once_even_if_the_player_was_away_for_months()
    {
        var ann = World.AddPlayer("Ann", account => account.InClub());
        ann.Succeed<SCClubAttendance>(new CSClubAttendance());
        Assert.Equal(EC_CLUB_ALREADY_ATTEND, ann.Ask<SCClubAttendance>(new CSClubAttendance()).result);
        Assert.Equal([1, 2, 3, 4, 5], ann.Succeed<SCClubRanking>(new CSClubRanking { start = 0, end = 9 }).ranks.Select(entry => entry.rank));
        // Leads into another season, where a second attendance counts anew.
        World.MoveClock(TimeSpan.FromDays(30));
        ann.Succeed<SCClubAttendance>(new CSClubAttendance());
        World.MoveClock(TimeSpan.FromDays(90));
        ann.Succeed<SCCheckClubRankingReward>(new CSCheckClubRankingReward());
        // Asks a second time on purpose: the rewards have been paid by the first request and must
        // not be paid again.
        ann.Succeed<SCCheckClubRankingReward>(new CSCheckClubRankingReward());
        var mails = ann.Succeed<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_SYSTEM }).mails;
        Assert.Equal(2, mails.Count(mail => mail.regular_body?.type == RegularMailing.CLUB_RANKING_REWARDS));
    }

    /// <summary>
    /// A player above the level of a newcomer. Tests that need a newcomer, money or a line of their
    /// own call AddPlayer themselves.
    /// </summary>
    private ProtocolClient Player(string name) => World.AddPlayer(name, account => account.AtLevel(11));

    /// <summary>
    /// Puts a mail from the host into the system box, past the protocol, and returns its ID for the
    /// requests.
    /// </summary>
    private long Post(ProtocolClient receiver, params ItemCount[] goods) =>
        With(receiver, account => account.PostMail(RegularMailing.MAINTENANCE, MailContentType.MCT_NONE, goods).mail_id);

    /// <summary>
    /// Puts a present with a letter into the gift box of the receiver, without friendship, price or
    /// password. The text is fixed, and a test compares it. The receiver is looked up through the
    /// giver's call, so both accounts belong to the same piece of work.
    /// </summary>
    private long Give(ProtocolClient from, ProtocolClient to, ItemCount present) => With(from, giver => giver.Call.Find(to.OpenId)!.PostMail(
        MailboxType.MBT_GIFT, new() { body = "See you at eight!", regular_body = new() { type = RegularMailing.SHOP_GIFT } }, [present], giver).mail_id);
}
