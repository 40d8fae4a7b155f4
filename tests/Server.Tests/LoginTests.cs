/*
 * Tests who gets into the server and who stays: sign-up and login, deleted accounts, second
 * sessions, bans, maintenance, and the queue for a full server. The queue tests fill the server
 * first and then set Switches.Capacity to the number of players or close to it, as the capacity
 * decides whether a newcomer has to wait. World.Network.Caller sets the address of the connections
 * made after it, which matters because seats, tickets and new accounts are shared out by address.
 * World.Run lets waiting times pass. The listener at the end fails on purpose for one player's
 * name.
 */
using System.Globalization;
using System.Net;
using Kiv.Tables.Economy.Shops;
using Kiv.Tables.Texts;

namespace Kiv.Server.Tests;

public sealed class LoginTests : ServerTest
{
    [Fact]
    public void A_new_account_is_a_beginners_and_is_the_same_after_a_restart()
    {
        var first = World.Connect();
        // A login must not make an account by itself, so the same id can still sign up on the next
        // line.
        Assert.Equal(EC_USER_NO_EXIST, first.Ask<SCLogin>(ProtocolClient.LoginOf("ann")).result);
        var made = first.Signup("ann", "Ann");
        World.Restart();
        var found = World.Connect().Login("ann");

        // Comparing the whole message as text shows any field that is lost or changed by the
        // restart.
        Assert.Equal(MessageFormat.Write(made), MessageFormat.Write(found));
        Assert.Equal(("Ann", 1, 500, 100), (found.nick_name, found.level, found.virir, found.credit_point));
        Assert.Equal((1, 1), (found.current_character.char_id, Assert.Single(found.character).char_grade));
        Assert.Equal([30u, 30u], found.skill_info.skill_counts);
        Assert.NotEqual(0, found.skill_info.super_skill);
        Assert.Equal(3, found.ladder_profiles.Count);
        Assert.All(found.tutorial_flags, word => Assert.Equal(0, word));
    }

    [Fact]
    public void The_server_checks_all_that_a_sign_up_says()
    {
        // Provides the name and the id that the cases for duplicates run into.
        World.AddPlayer("Ann");
        var client = World.Connect();
        (Action<CSSignup> Spoil, ErrorCode Result)[] cases =
        [
            (it => it.nickname = "ANN", EC_USER_NICKNAME_DUPLICATION),
            (it => it.nickname = "Sunny", EC_USER_NICKNAME_DUPLICATION), // a computer player
            (it => it.nickname = null, EC_USER_NICKNAME_INVALID_LENGTH),
            (it => it.nickname = "Thirteen13ooo", EC_USER_NICKNAME_INVALID_LENGTH),
            (it => it.nickname = "B b", EC_USER_NICKNAME_WHITESPACE),
            (it => it.nickname = "<b>Bob", EC_USER_NICKNAME_INVALID_CHARACTER),
            (it => it.nickname = "\u0410nn", EC_USER_NICKNAME_INVALID_CHARACTER), // begins with a Cyrillic letter
            (it => it.nickname = "Ann\u0E00", EC_USER_NICKNAME_INVALID_CHARACTER), // ends with an unassigned character
            (it => it.nickname = $"x{KivmreservedWordsClientTable.Get()!.Rows[0].ReservedWords}", EC_USER_NICKNAME_RESERVED),
            (it => (it.open_id, it.authtoken[0].token_value) = ("id-Ann", ProtocolClient.SecretOf("id-Ann")), EC_USER_DUPLICATION),
            (it => it.open_id = "Computer-99", EC_USER_INVALID_OPENID),
            (it => it.open_id = "../bob", EC_USER_INVALID_OPENID),
            (it => it.authtoken.Clear(), EC_USER_AUTH_INVALID_INFO),
            (it => it.gender = (Gender)9, EC_USER_INVALID_GENDER),
            (it => it.version = 27, EC_VERSION_MISMATCH),
            // After the refused attempts, the name and the id are still free.
            (_ => { }, EC_OK),
        ];
        // Each case starts with a valid request for Bob and spoils one thing. "ANN" shows that
        // case makes no name different, and "Thirteen13ooo" has 13 letters and digits, which is
        // too long. The unspoiled request must come last, as its success takes the name and the
        // id.
        foreach (var (spoil, result) in cases)
        {
            var request = ProtocolClient.SignupOf("bob", "Bob");
            spoil(request);
            Assert.Equal(result, client.Ask<SCSignup>(request).result);
        }
    }

    [Fact]
    public void An_open_id_alone_opens_nothing_and_keeps_nobody_out()
    {
        var thief = World.Connect();
        // The platform's id is the same on every server and isn't secret, so it must not open the account.
        var (login, signup) = (ProtocolClient.LoginOf("thief"), ProtocolClient.SignupOf("thief", "Thief"));
        // Only the open id is replaced. The tokens in both messages are still the thief's own.
        login.open_id = signup.open_id = "ann";
        thief.Succeed<SCSignup>(signup);
        var ann = World.Connect();
        ann.Signup("ann", "Ann");

        // Whether the thief sends the id Ann signed up with or the one her client has now, the
        // token decides, and it leads to the thief's own account.
        foreach (var known in new[] { "ann", ann.OpenId })
        {
            login.open_id = known;
            Assert.Equal("Thief", World.Connect().Succeed<SCLogin>(login).user.nick_name);
        }
        // Ann's session is still in use after the thief's logins, and she can log in again as
        // herself.
        ann.Succeed<SCGetCreditPoint>(new CSGetCreditPoint());
        Assert.Equal("Ann", World.Connect().Login("ann").nick_name);
    }

    [Fact]
    public void A_deleted_account_leaves_nobody_logged_in()
    {
        var ann = World.Connect();
        ann.Signup("ann", "Ann");
        // A mark that is easy to find again: if deleting left anything of the old account behind,
        // the new one would still have this value instead of 0.
        With(ann, static account => account.Get<Absences>().AloneUntil = long.MaxValue);
        // Deleting takes two requests in this order, and both must succeed.
        foreach (var step in (UnregisterAccountType[])[UnregisterAccountType.UAT_INITIALIZE, UnregisterAccountType.UAT_FINALIZE])
            ann.Succeed<SCUnregisterAccount>(new CSUnregisterAccount { type = step });
        // The same id signs up anew, so With(ann, ...) below reaches the new account through the
        // old client's id.
        World.Connect().Signup("ann", "Anew");
        Assert.Equal(0, With(ann, static account => account.Get<Absences>().AloneUntil));
        // The old connection must not slip into the new account, although the id is the same.
        Assert.Equal(EC_USER_NO_EXIST, ann.Ask<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_GIFT }).result);
    }

    [Fact]
    public void A_second_login_ends_the_first_only_if_it_asks_to()
    {
        var (first, second) = (World.AddPlayer("Ann"), World.Connect());
        // This login comes from another device and doesn't ask to end the other session, so it is
        // refused and the first player stays.
        var polite = ProtocolClient.LoginOf(first.OpenId);
        (polite.ignore_device_id, polite.device_id) = (false, "another");
        Assert.Equal(EC_USER_ALREADY_LOGGED_IN, second.Ask<SCLogin>(polite).result);

        second.Login(first.OpenId);
        Assert.Equal(ForceQuitReason.FQR_DUPLICATE, first.Take<SCForceQuit>().reason);
        first.Until(() => first.IsClosed);
        // Both clients have the same id, so it is Single that shows that only one session is left.
        Assert.Equal(second.OpenId, Assert.Single(World.Server.Online).OpenId);
    }

    [Fact]
    public void A_logout_ends_the_session_even_if_a_feature_fails_at_it()
    {
        // The listener Stumble throws when a player of this name logs out.
        var player = World.AddPlayer("Unlucky");
        player.Send(new CSLogout());
        player.Until(() => player.IsClosed);

        // Shows that the listener really failed, and takes the expected error out of the queue.
        Assert.True(Errors.TryDequeue(out _));
        Assert.Empty(World.Server.Online);
    }

    [Fact]
    public void Restriction_and_maintenance_send_players_away_and_keep_them_out()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        // The order decides the reasons below: Ann is sent away for her restriction before the
        // maintenance begins, so only Bob hears of the maintenance.
        World.Server.Run(call => Switches.Restrict(call.FindByNickname("ann")!, TimeSpan.FromDays(3)));
        World.Server.Run(Switches.BeginMaintenance);
        Assert.Equal(ForceQuitReason.FQR_GM, ann.Take<SCForceQuit>().reason);
        Assert.Equal(ForceQuitReason.FQR_MAINTENANCE, bob.Take<SCForceQuit>().reason);
        Assert.Equal(EC_SERVER_MAINTENANCE, Login(bob).result);

        // The restart ends the maintenance but not the restriction. After two of the three days
        // Bob gets in and Ann doesn't.
        World.Restart(TimeSpan.FromDays(2));
        Assert.Equal((EC_OK, EC_USER_BANNED), (Login(bob).result, Login(ann).result));
        // Two days and one more make the three of the restriction.
        World.MoveClock(TimeSpan.FromDays(1));
        Assert.Equal(EC_OK, Login(ann).result);

        SCLogin Login(ProtocolClient player) => World.Connect().Ask<SCLogin>(ProtocolClient.LoginOf(player.OpenId));
    }

    [Fact]
    public void The_queue_gives_a_free_seat_to_who_came_first()
    {
        var seated = World.AddPlayer("Ann");
        // Ann already has the only seat, so both tickets below have to wait.
        World.Server.Switches.Capacity = 1;
        var (launcher, other) = (World.Connect(), World.Connect());
        // Show compares tickets with this variable, so it needs a value before the first call.
        SCTryLoginWithTicket? first = null;
        first = Show(null);
        var second = other.Ask<SCTryLoginWithTicket>(new CSTryLoginWithTicket());
        // The first ticket has nobody before it and the second has one.
        Assert.Equal((EC_LOGIN_TICKET_NEW, 0, 1), (second.result, first.waiting_count, second.waiting_count));

        seated.Send(new CSLogout());
        seated.Until(() => seated.IsClosed);
        // For a minute, the player who has left can return.
        for (var part = 0; part < 3; part++)
        {
            // Asked after 0, 21 and 42 seconds, when the seat is still held for the player who
            // left. The third run brings the time to 63 seconds.
            Assert.Equal((EC_LOGIN_TICKET_PENDING, EC_LOGIN_TICKET_PENDING), (Show(second).result, Show(first).result));
            World.Run(21);
        }
        // The second ticket asks before the first and still gets nothing, although the seat is
        // free. Once the first has it, the second goes on waiting.
        Assert.Equal([EC_LOGIN_TICKET_PENDING, EC_OK, EC_LOGIN_TICKET_PENDING], new[] { second, first, second }.Select(ticket => Show(ticket).result));
        Assert.Equal(World.Address.Port, launcher.Take<SCRedirect>().address.port);
        // A ticket that was admitted can be shown again without losing its place.
        Assert.Equal(EC_OK, Show(first).result);

        // Sends each ticket over the connection it came from: the second one over other, the first
        // one and a request without a ticket over launcher.
        SCTryLoginWithTicket Show(SCTryLoginWithTicket? ticket) => (ticket != null && ticket != first ? other : launcher).Ask<SCTryLoginWithTicket>(
            ticket == null ? new CSTryLoginWithTicket() : new CSTryLoginWithTicket { ticket_id = ticket.ticket_id, ticket = ticket.ticket });
    }

    [Fact]
    public void Nobody_passes_by_the_queue()
    {
        World.AddPlayer("Ann");
        // Ann has one of the two seats, so a single one is free.
        World.Server.Switches.Capacity = 2;
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var (pusher, patient) = (World.Connect(), World.Connect());
        World.Network.Caller = IPAddress.Parse("192.0.2.2");
        var other = World.Connect();
        // From here on, the free seat is held for this client, although it hasn't signed up.
        patient.Succeed<SCTryLoginWithTicket>(new CSTryLoginWithTicket());
        Assert.Equal(EC_LOGIN_TICKET_NO_SERVER, other.Ask<SCSignup>(ProtocolClient.SignupOf("other", "Other")).result);
        // A new player needs a while to choose a name.
        World.Run(100);
        patient.Signup("patient", "Patient");
        // The pusher shares the patient's address, but that doesn't let it in without a ticket of
        // its own.
        Assert.Equal(EC_LOGIN_TICKET_NO_SERVER, pusher.Ask<SCSignup>(ProtocolClient.SignupOf("pusher", "Pusher")).result);
        // All seats are taken now, yet a player who already has one can log in over a new
        // connection.
        Assert.Equal("Patient", World.Connect().Login("patient").nick_name);
    }

    [Fact]
    public void A_free_seat_belongs_to_who_waits_and_not_to_who_asks_more_often()
    {
        // Ann and Bob share an address, the patient and the pusher have one each. So the seats
        // left behind can be told apart by who may take them.
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        World.Server.Switches.Capacity = 2;
        World.Network.Caller = IPAddress.Parse("192.0.2.2");
        var patient = World.Connect();
        var ticket = patient.Ask<SCTryLoginWithTicket>(new CSTryLoginWithTicket());
        // The server is full, so the ticket waits, with nobody before it.
        Assert.Equal((EC_LOGIN_TICKET_NEW, 0), (ticket.result, ticket.waiting_count));
        World.Network.Caller = IPAddress.Parse("192.0.2.3");
        var pusher = World.Connect();

        // Both seats are empty now but are held for a minute for the players who left.
        foreach (var leaver in new[] { ann, bob })
        {
            leaver.Send(new CSLogout());
            leaver.Until(() => leaver.IsClosed);
        }
        // Ann only starts her game again.
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        ann = World.Connect();
        Push();
        // Ann comes back to the address she left, so she gets a seat at once, though the patient
        // has waited longer.
        ann.Succeed<SCTryLoginWithTicket>(new CSTryLoginWithTicket());
        Push();
        ann.Login("id-Ann");
        var (seconds, shown) = (0, new CSTryLoginWithTicket { ticket_id = ticket.ticket_id, ticket = ticket.ticket });
        // Bob doesn't return, so his seat goes to the patient after about a minute. The pusher
        // tries every two seconds in between and must neither get the seat nor delay it.
        for (; patient.Ask<SCTryLoginWithTicket>(shown).result != EC_OK; seconds += 2)
        {
            Push();
            World.Run(2);
        }
        Assert.InRange(seconds, 50, 62);
        // Between being admitted and signing up, the patient holds the seat against the pusher
        // too.
        Push();
        patient.Signup("patient", "Patient");
        Push();

        void Push() => Assert.Equal(EC_LOGIN_TICKET_NO_SERVER, pusher.Ask<SCSignup>(ProtocolClient.SignupOf("pusher", "Pusher")).result);
    }

    [Fact]
    public void An_address_with_all_seats_gives_some_to_newcomers_but_friends_in_one_home_keep_theirs()
    {
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var friends = Enumerable.Range(0, 5).Select(number => World.AddPlayer($"Friend{number}")).ToList();
        World.Network.Caller = IPAddress.Parse("192.0.2.2");
        var crowd = Enumerable.Range(0, 45).Select(number => World.AddPlayer($"Crowd{number}")).ToList();
        // 5 friends and 45 of the crowd fill the server exactly.
        World.Server.Switches.Capacity = 50;

        for (var number = 0; number < 60; number++)
        {
            // Each newcomer has an address of its own, so none of them counts as part of a crowd.
            World.Network.Caller = IPAddress.Parse($"192.0.2.{number + 10}");
            var newcomer = World.Connect();
            var isAdmitted = newcomer.Ask<SCTryLoginWithTicket>(new CSTryLoginWithTicket()).result == EC_OK;
            // The first 40 newcomers each take a seat from the crowd. Then the crowd is down to 5,
            // as many as the friends have, and nobody else has to go.
            Assert.Equal(number < 40, isAdmitted);
            if (isAdmitted)
                newcomer.Signup($"new{number}", $"New{number}");
            // Whoever had to go comes back at once, and has to wait.
            World.Network.Caller = IPAddress.Parse("192.0.2.2");
            Assert.NotEqual(EC_OK, World.Connect().Ask<SCTryLoginWithTicket>(new CSTryLoginWithTicket()).result);
        }
        // 5 friends, 5 of the crowd and 40 newcomers make 50.
        Assert.Equal((50, 5), (World.Server.Online.Count, crowd.Count(static player => !player.IsClosed)));
        Assert.DoesNotContain(friends, static friend => friend.IsClosed);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Tickets_alone_throw_nobody_out_and_keep_nobody_out(bool connectsAgain)
    {
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var crowd = Enumerable.Range(0, 12).Select(number => World.AddPlayer($"Crowd{number}")).ToList();
        // Twelve players leave two seats free.
        World.Server.Switches.Capacity = 14;
        World.Network.Caller = IPAddress.Parse("192.0.2.2");
        var stranger = World.Connect();
        for (var second = 0; second < 20; second++)
        {
            // The stranger asks for tickets without ever signing up, either on one connection or
            // on a new one each second. Neither way may cost a player the seat.
            stranger = connectsAgain ? World.Connect() : stranger;
            stranger.Ask<SCTryLoginWithTicket>(new CSTryLoginWithTicket());
            World.Run(1);
        }
        World.Network.Caller = IPAddress.Parse("192.0.2.3");
        var ann = World.Connect();
        // The stranger's twenty tickets come from one address and don't take up the room that Ann
        // needs.
        ann.Succeed<SCTryLoginWithTicket>(new CSTryLoginWithTicket());
        ann.Signup("ann", "Ann");
        World.Run(1);
        Assert.DoesNotContain(crowd, static player => player.IsClosed);
    }

    [Fact]
    public void A_player_whom_the_queue_has_admitted_can_log_in_even_if_others_were_faster()
    {
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var crowd = Enumerable.Range(0, 6).Select(number => World.AddPlayer($"Crowd{number}")).ToList();
        World.Server.Switches.Capacity = 6;
        // The newcomers come from three addresses, numbered 2, 3 and 4. ToList admits all of them
        // before the first signs up, so they compete for the same seats.
        var newcomers = Enumerable.Range(2, 3).Select(Admit).ToList();
        foreach (var (number, newcomer) in newcomers.Index())
            newcomer.Signup($"new{number}", $"New{number}");
        World.Run(1);
        // Only one of the crowd had to go. With the three newcomers that makes eight players for
        // six seats, as an admission is honoured even when the seats are gone.
        Assert.Equal(5, crowd.Count(static player => !player.IsClosed));

        ProtocolClient Admit(int home)
        {
            World.Network.Caller = IPAddress.Parse($"192.0.2.{home}");
            var newcomer = World.Connect();
            newcomer.Succeed<SCTryLoginWithTicket>(new CSTryLoginWithTicket());
            return newcomer;
        }
    }

    [Fact]
    public void Nobody_loses_a_match_for_a_newcomer()
    {
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var crowd = Enumerable.Range(0, 8).Select(number => World.AddPlayer($"Crowd{number}")).ToList();
        // Everyone but the first player is put into a match, so only crowd[0] can be sent away.
        foreach (var player in crowd.Skip(1))
            World.Server.Run(call => call.Raise(new MatchFound((int)GameMode.GM_21_CLASSIC_3V3, [new FoundPlayer(player.OpenId, 0)], 0)));
        // Some time has to go by, and the seven must still count as playing after it.
        World.Run(21);
        World.Server.Switches.Capacity = 8;

        // The first newcomer gets the seat of the one player without a match.
        Assert.Equal((true, true), Arrive(2));
        // Now the rest of the crowd is in matches, so the second newcomer gets neither a ticket
        // nor an account.
        Assert.Equal((false, false), Arrive(3));
        Assert.Equal([true, false, false, false, false, false, false, false], crowd.Select(static player => player.IsClosed));

        (bool IsAdmitted, bool IsIn) Arrive(int home)
        {
            World.Network.Caller = IPAddress.Parse($"192.0.2.{home}");
            var newcomer = World.Connect();
            var isAdmitted = newcomer.Ask<SCTryLoginWithTicket>(new CSTryLoginWithTicket()).result == EC_OK;
            // The sign-up is tried even if the ticket was refused, to show that there is no way
            // round the queue.
            var isIn = newcomer.Ask<SCSignup>(ProtocolClient.SignupOf($"new{home}", $"New{home}")).result == EC_OK;
            // Gives the server time to close the session that had to make room, before the caller
            // looks at IsClosed.
            World.Run(1);
            return (isAdmitted, isIn);
        }
    }

    [Fact]
    public void A_neighbour_in_the_network_of_a_crowd_keeps_the_seat()
    {
        World.Network.Caller = IPAddress.Parse("2001:db8:1:100::1");
        var crowd = Enumerable.Range(0, 8).Select(number => World.AddPlayer($"Crowd{number}")).ToList();
        // The neighbour's address agrees with the crowd's in the first three groups and differs in
        // the fourth.
        World.Network.Caller = IPAddress.Parse("2001:db8:1:200::1");
        var neighbour = World.AddPlayer("Neighbour");
        World.Server.Switches.Capacity = 9;
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var newcomer = World.Connect();
        newcomer.Succeed<SCTryLoginWithTicket>(new CSTryLoginWithTicket());
        newcomer.Signup("newcomer", "Newcomer");
        // The one who goes is the last of the crowd to have come, and not the neighbour, who came
        // later still.
        crowd[^1].Until(() => crowd[^1].IsClosed);
        // An answer shows that the neighbour is still logged in.
        neighbour.Succeed<SCGetCreditPoint>(new CSGetCreditPoint());
    }

    [Fact]
    public void A_crowd_of_tickets_from_one_address_keeps_nobody_else_out()
    {
        // Without any seats, all 1200 tickets have to wait and none is used up.
        World.Server.Switches.Capacity = 0;
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var stranger = World.Connect();
        for (var i = 0; i < 1200; i++)
            stranger.Ask<SCTryLoginWithTicket>(new CSTryLoginWithTicket());
        // There are far fewer seats than waiting tickets. If the tickets were served only in their
        // order, the next player would have to wait.
        World.Server.Switches.Capacity = 100;
        World.Network.Caller = IPAddress.Parse("192.0.2.2");
        World.Connect().Succeed<SCTryLoginWithTicket>(new CSTryLoginWithTicket());
        World.Connect().Signup("ann", "Ann");
    }

    /// <summary>
    /// The number replaces {0}: in the second case it varies the last group of the address, in the
    /// third the fourth group. Both must count as one address, just as the first case, which never
    /// changes.
    /// </summary>
    [Theory]
    [InlineData("192.0.2.1", "192.0.2.2")]
    [InlineData("2001:db8:1::{0}", "2001:db8:2::1")]
    [InlineData("2001:db8:1:{0}::1", "2001:db8:2::1")]
    public void An_address_makes_sixty_accounts_at_once_and_then_one_in_two_minutes(string crowded, string other)
    {
        Assert.Equal(60, Enumerable.Range(0, 70).Count(number => SignUp(number) == EC_OK));
        // After a little more than two minutes there is room for one account, so number 70
        // succeeds and 71 doesn't.
        World.Run(125);
        Assert.Equal((EC_OK, EC_LOGIN_TICKET_NO_SERVER), (SignUp(70), SignUp(71)));
        // SignUp reads this parameter at each call, so the next account comes from the other
        // address, which hasn't used up anything.
        crowded = other;
        Assert.Equal(EC_OK, SignUp(72));

        ErrorCode SignUp(int number)
        {
            World.Network.Caller = IPAddress.Parse(string.Format(CultureInfo.InvariantCulture, crowded, number));
            using var client = World.Connect();
            return client.Ask<SCSignup>(ProtocolClient.SignupOf($"player{number}", $"player{number}")).result;
        }
    }

    [Fact]
    public void A_banned_address_is_shut_out_until_it_is_let_in_again()
    {
        World.Network.Caller = IPAddress.Parse("2001:db8::1");
        var troll = World.AddPlayer("Troll");
        World.Network.Caller = IPAddress.Loopback;
        var ann = World.AddPlayer("Ann");
        // The banned address isn't the troll's own but agrees with it in the first three groups,
        // and that is enough to put the troll out.
        World.Server.Run(call => Switches.Ban(call, IPAddress.Parse("2001:db8:0:1::1")));
        World.Run(1);
        Assert.Equal(ann.OpenId, Assert.Single(World.Server.Online).OpenId);
        Assert.Equal(ForceQuitReason.FQR_GM, troll.Take<SCForceQuit>().reason);

        World.Restart();
        World.Network.Caller = IPAddress.Parse("2001:db8:0:2::1");
        // The ban has outlasted the restart and covers a third address of the same network. The
        // connection isn't answered at all, so Connect runs into its time limit.
        Assert.Throws<TimeoutException>(World.Connect);
        // Lifting the ban works with any address of the network too, here with a fourth one.
        World.Server.Run(call => Switches.Ban(call, IPAddress.Parse("2001:db8::3"), isBanned: false));
        Assert.Equal("Troll", World.Connect().Login(troll.OpenId).nick_name);
    }

    [Fact]
    public void The_neighbours_move_in_once_and_nobody_can_be_one()
    {
        // The neighbours were made at the first start. The second one must find them and not add
        // them again.
        World.Restart();
        var ids = World.Server.Run(call => call.Accounts.Select(account => account.OpenId).ToList());

        Assert.Equal(Neighbours.Count, ids.Count(ComputerAccount.Is));
        // No player was added, so the first id is a neighbour's.
        Assert.Equal(EC_USER_INVALID_OPENID, World.Connect().Ask<SCLogin>(ProtocolClient.LoginOf(ids[0])).result);
        World.Server.Run(call => Assert.All(Neighbours.All(call), one =>
        {
            var character = one.DescribeCharacter(one.Get<Loadout>().Character);
            Assert.Equal(1, character.char_grade);
            // The neighbours may wear only what players can buy: each item needs a row in the shop
            // table that is on sale.
            Assert.All([character.item_head, character.item_rear], item => Assert.Contains(ShopTable.Get()!.LookupByItemID(item.item_id), row => row.IsOnSale));
        }));
    }

    /// <summary>
    /// Hears of each logout in the tests of this class, so it must throw only for the one name.
    /// Otherwise the other tests that log players out would fail as well.
    /// </summary>
    [Listener]
    private static void Stumble(Call call, LoggedOut logout)
    {
        if (logout.Account.Profile.Nickname == "Unlucky")
            throw new InvalidOperationException("A fault of the test's own.");
    }
}
