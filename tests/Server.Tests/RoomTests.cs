/*
 * Checks how the server runs match rooms: who gets which team, map, colour and slot, when the
 * countdown ends, and what becomes of a seat whose player disconnects. Players enter through a
 * MatchFound event raised on the server (Enter, Open) or through an accepted invitation (Invite),
 * and Begin or Play takes them on into the match. The tests then send protocol requests, let time
 * pass with World.Run, and compare the messages in a client's inbox or the server state read
 * through With. Since Take waits for one kind of message and uses it up, the order of requests and
 * takes matters.
 */
using Kiv.Tables.Items;
using Kiv.Tables.Match;

namespace Kiv.Server.Tests;

public sealed class RoomTests : ServerTest
{
    /// <summary>
    /// Mode numbers for MatchFound. A Custom room waits until its owner starts the match, while a
    /// Bounty room runs a countdown on its own, so the choice decides which of the two paths a test
    /// covers.
    /// </summary>
    private const int Custom = 103, Bounty = 2201;

    [Fact]
    public void A_party_shares_a_team_and_bots_fill_the_rest()
    {
        var (ann, bob, cat) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"), World.AddPlayer("Cat"));
        // The number beside each id groups people: Ann and Bob share 1 and so must land on one
        // team, while Cat has 0. The order, with Cat first, keeps the party from being simply the
        // first two entries.
        World.Server.Run(call => call.Raise(new MatchFound(Bounty, [new(cat.OpenId, 0), new(ann.OpenId, 1), new(bob.OpenId, 1)], 0)));
        var users = ann.Take<SCMatchRoomJoined>().users;
        Assert.Equal("pvp", ann.Flavor);
        // Three people and five computer players make eight seats, so two teams of four are
        // expected.
        Assert.Equal([4, 4], users.CountBy(user => user.team).Select(team => team.Value));
        Assert.Equal(8, users.DistinctBy(user => user.platform_id).Count());
        var character = users.Single(user => user.nickname == "Ann").character_id;
        Assert.DoesNotContain(users, user => user.type == MatchSlotUserType.MUT_AI && user.character_id == character);
        Assert.Equal(users.Single(user => user.nickname == "Ann").team, users.Single(user => user.nickname == "Bob").team);
        // Nobody says that they are ready, so the match can only start because the countdown runs
        // out, which 21 seconds outlast.
        World.Run(21);
        Assert.Equal(EC_OK, cat.Take<SCMatchStart>().result);
    }

    [Theory]
    [InlineData(9, 15)]
    [InlineData(15, 9)]
    public void A_mode_comes_on_another_map_than_the_last_time_even_if_other_modes_were_played_since(int last, int next)
    {
        // RecentMaps has the newest map first. With last = 9 and next = 15 it is [1, 9, 15]: map 1
        // came from another mode, and of the two others 9 is the more recent, so 15 is due.
        // Looking at the first entry alone would not be enough to tell them apart. The three
        // history entries make this account differ from the newcomers in the tests below.
        var ann = World.AddPlayer("Ann", account =>
        {
            account.Get<MatchRecords>().History.AddRange([new(), new(), new()]);
            account.Get<MatchRecords>().RecentMaps = [1, last, next];
        });
        Assert.Equal(next, Enter(ann, (int)GameMode.GM_21_INDIV_EAT_DUMPLING).map_id);
    }

    [Theory]
    [InlineData(9, 15)]
    [InlineData(15, 9)]
    public void A_newcomer_never_plays_a_mode_on_the_same_map_twice_in_a_row(int last, int next)
    {
        // The history stays empty here, so this covers the choice of maps for newcomers, which
        // must also avoid the one map they have just played.
        var ann = World.AddPlayer("Ann", account => account.Get<MatchRecords>().RecentMaps = [last]);
        Assert.Equal(next, Enter(ann, (int)GameMode.GM_21_INDIV_EAT_DUMPLING).map_id);
    }

    [Fact]
    public void A_match_against_the_computer_leaves_a_newcomer_a_new_map_for_the_next_splash_match()
    {
        const int splash = 2002;
        // Several rounds make it less likely that the three maps differ only by luck.
        for (var round = 0; round < 6; round++)
        {
            List<int> seen = [];
            // The match against the computer comes between two splash matches. If it took the
            // splash map that is still new to the player, the last match would have to repeat one,
            // and fewer than three different maps would be seen.
            foreach (var mode in new[] { splash, (int)GameMode.GM_AI_EASY, splash })
                seen.Insert(0, Enter(World.AddPlayer($"Ann{round}{seen.Count}", account => account.Get<MatchRecords>().RecentMaps = [.. seen]), mode).map_id);
            Assert.Equal(3, seen.Distinct().Count());
        }
    }

    [Fact]
    public void A_free_for_all_has_as_many_players_as_its_map_has_starts_in_as_many_colours()
    {
        HashSet<int> sizes = [];
        // Goes on until rooms of two different sizes have come up, because a single room would
        // check only one side of the limit of eight.
        for (var round = 0; sizes.Count < 2; round++)
        {
            var player = World.AddPlayer($"Ann{round}", static account => account.Get<MatchRecords>().History.AddRange([new(), new(), new()]));
            var room = Enter(player, (int)GameMode.GM_SCORING_INDIV);
            // A map with four starts gives a room of four, and one with sixteen would still give
            // eight.
            Assert.Equal(Math.Min(8, MatchMaps.CapacityOf(room.map_id)), room.users.Count);
            Assert.Equal(room.users.Count, room.users.DistinctBy(user => user.char_color).Count());
            sizes.Add(room.users.Count);
            // Lets the countdown run out, so that the match is also seen to start with this number
            // of players.
            World.Run(21);
            Assert.Equal(EC_OK, player.Take<SCMatchStart>().result);
            player.Send(new CSQuitMatch());
            // Ends the test with a failure if a second room size doesn't turn up, instead of
            // looping forever.
            Assert.True(round < 20);
        }
    }

    /// <summary>There are only eight colours for 16 players.</summary>
    [Fact]
    public void In_survival_nobody_looks_like_somebody_else_and_no_computer_player_has_the_colour_of_a_person()
    {
        var room = Enter(World.AddPlayer("Ann"), (int)GameMode.GM_21_INDIV_SURVIVAL_16);
        // Ann's colour must occur once, which leaves seven colours for the 15 others. Colours
        // therefore repeat among them, and only the pair of character and colour can be unique.
        Assert.Single(room.users, user => user.char_color == room.users[room.slot_index].char_color);
        Assert.Equal(16, room.users.DistinctBy(user => (user.character_id, user.char_color)).Count());
    }

    [Fact]
    public void No_computer_player_has_the_bubble_of_a_person()
    {
        // Collected from the item table rather than written out, so the test keeps covering the
        // whole set of bubbles when the table changes.
        List<int> bubbles = [.. ItemTable.Get()!.Rows.Where(static item => item.Type1 == (int)EItemType1.kEquip
            && item.Type3 == (int)ItemTableEnums.ItemType3.EPartsEquipRegion.kBubble).Select(static item => item.ID)];
        var ann = World.AddPlayer("Ann", account =>
        {
            account.Get<MatchRecords>().History.AddRange([new(), new(), new()]);
            bubbles.ForEach(item => account.With(item));
            // Ann wears every bubble but the first, so bubbles[0] is the only one left that a
            // computer player may show.
            account.Get<Loadout>().Outfits[account.Get<Loadout>().Character] = new() { Bubbles = bubbles[1..] };
        });
        var rivals = Enter(ann, (int)GameMode.GM_21_INDIV_SURVIVAL_16).users.FindAll(user => user.platform_id != ann.OpenId);
        Assert.All(rivals.SelectMany(static rival => rival.bubbles), bubble => Assert.Equal(bubbles[0], bubble));
    }

    [Fact]
    public void A_neighbour_who_was_added_as_a_computer_player_cant_be_invited_too()
    {
        // Many neighbours have about this level.
        var ann = World.AddPlayer("Ann", static account => account.AtLevel(4));
        Enter(ann, Custom);
        // Six computer players and Ann fill seven of eight slots. One stays free, so the
        // invitation below can't be refused because the room is full.
        for (var bot = 1; bot < 7; bot++)
            ann.Succeed<SCMatchAddAi>(new CSMatchAddAi());
        // Looks for a seat whose id belongs to a computer player and is also an account that the
        // server can find. First throws if none of the six is such a neighbour, so the test can't
        // pass without one.
        var neighbour = With(ann, static account => Room.Of(account)!.Seats.Select(static seat => seat.OpenId)
            .First(id => ComputerAccount.Is(id) && account.Call.Find(id) != null));
        Assert.Equal(EC_ALREADY_INVITEE_INGAME, ann.Ask<SCMatchInvite>(new CSMatchInvite { invitee_id = neighbour }).result);
    }

    [Fact]
    public void In_a_custom_room_that_changes_to_a_free_for_all_everybody_gets_their_own_colour()
    {
        const int freeForAll = 106;
        var ann = Open(Custom);
        // Counts from 1 because Ann has the first of the eight seats. A full room is the hard
        // case, as eight players then need eight different colours.
        for (var bot = 1; bot < 8; bot++)
            ann.Succeed<SCMatchAddAi>(new CSMatchAddAi());
        // The users in the answer already have the colours of the new mode, so no further message
        // has to be awaited.
        var room = ann.Succeed<SCMatchUpdateConfig>(new CSMatchUpdateConfig { game_mode = (GameMode)freeForAll });
        Assert.Equal(8, room.users.DistinctBy(user => user.char_color).Count());
    }

    [Fact]
    public void A_full_custom_room_starts_only_on_a_map_with_room_for_all()
    {
        const int mapForFour = 1;
        var ann = Open(Custom);
        for (var bot = 1; bot < 8; bot++)
            ann.Succeed<SCMatchAddAi>(new CSMatchAddAi());
        // Choosing a map that is too small is accepted. The number of players is checked only when
        // the owner starts the match.
        ann.Succeed<SCMatchUpdateConfig>(new CSMatchUpdateConfig { game_mode = (GameMode)Custom, map_id = mapForFour });
        Assert.Equal(EC_CUSTOM_TOO_MANY_PLAYERS, ann.Ask<SCMatchStart>(new CSMatchStart()).result);
        // Without a map_id the choice is left to the server, which must then find a map for eight
        // by itself.
        ann.Succeed<SCMatchUpdateConfig>(new CSMatchUpdateConfig { game_mode = (GameMode)Custom });
        // A custom room answers a successful start with this code and not with EC_OK. The chosen
        // map follows in an SCMatchStart message.
        Assert.Equal(EC_GAME_MATCH_READY_TO_START, ann.Ask<SCMatchStart>(new CSMatchStart()).result);
        Assert.Equal(8, MatchMaps.CapacityOf(ann.Take<SCMatchStart>().map_id));
    }

    [Fact]
    public void The_countdown_ends_when_all_who_are_there_are_ready()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        World.Server.Run(call => call.Raise(new MatchFound(Bounty, [new(ann.OpenId, 0), new(bob.OpenId, 1)], 0)));
        ann.Take<SCCountDown>();
        ann.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        // One of two people being ready must not shorten the countdown.
        Assert.InRange(With(ann, Room.Of)!.SecondsLeft!.Value, 15, 20);
        // Drops the earlier countdown messages, so that the last assertion sees only those sent
        // after Bob has left.
        ann.Inbox.Clear();
        // Bob was the one who wasn't ready. Once he is gone, all who are left are ready, and the
        // long countdown gives way to the short one of 3, 2, 1, 0.
        bob.Send(new CSQuitMatch());
        ann.Take<SCMatchStart>();
        Assert.Equal([3u, 2u, 1u, 0u], ann.Inbox.OfType<SCCountDown>().Select(static countdown => countdown.count));
    }

    [Fact]
    public void A_player_alone_with_computer_players_has_time_again_after_each_choice()
    {
        var ann = Open(Bounty);
        ann.Take<SCCountDown>();
        World.Run(5);
        Assert.InRange(With(ann, Room.Of)!.SecondsLeft!.Value, 4, 8);
        // Even a change without content counts as a choice and puts the clock back to 12.
        ann.Succeed<SCMatchChange>(new CSMatchChange());
        Assert.Equal(12, With(ann, Room.Of)!.SecondsLeft);
    }

    [Fact]
    public void The_match_goes_on_without_somebody_who_never_arrives()
    {
        var ann = World.AddPlayer("Ann");
        // The second player is an account that no client is connected to, so it gets a seat but
        // can't arrive.
        World.Server.Run(call => call.Raise(new MatchFound(Bounty, [new(ann.OpenId, 0), new(NewAccount.Create(call, "away", "Away", default).OpenId, 1)], 0)));
        ann.Take<SCMatchRoomJoined>();
        // Within this time the room must give up waiting: the countdown is running and the seat is
        // gone.
        World.Run(15);
        Assert.NotNull(With(ann, Room.Of)!.SecondsLeft);
        Assert.DoesNotContain(With(ann, Room.Of)!.Seats, seat => seat.OpenId == "away");
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_seat_outlasts_a_new_login_if_its_player_comes_back_to_it(bool comesBack)
    {
        var openId = Open(Custom).OpenId;
        // A second connection for the same account takes the place of the first, as after a
        // restart of the game. The room still exists for it, but the seat stays only if the player
        // asks to return.
        var ann = World.Connect();
        ann.Login(openId);
        ann.Succeed<SCCheckMatchExist>(new CSCheckMatchExist());
        if (comesBack)
        {
            ann.Succeed<SCMatchRejoin>(new CSMatchRejoin());
            Assert.False(ann.Take<SCMatchRoomJoined>().start_soon);
            // A client that is there isn't sent the room again.
            ann.Succeed<SCMatchRejoin>(new CSMatchRejoin());
            World.Run(0.1);
            Assert.DoesNotContain(ann.Inbox, static message => message is SCMatchRoomJoined);
        }
        // Longer than a seat waits for its player. Without a return it must be gone by now, and
        // with one this shows that the wait was really called off.
        World.Run(16);
        Assert.Equal(comesBack, With(ann, Room.Of) != null);
    }

    [Fact]
    public void A_player_whose_place_changes_while_they_return_still_arrives_somewhere()
    {
        // First case: the seat expires while the client is on its way. It must hear that the room
        // is lost and go back to the "game" flavor, rather than wait for a room that no longer has
        // it.
        var slow = ComeBack(Open(Custom));
        slow.Session.Stop();
        World.Run(16);
        slow.Session.Reconnect();
        slow.Take<SCMatchRoomLeft>();
        World.Run(1);
        Assert.Equal("game", slow.Flavor);

        var late = World.AddPlayer("Late");
        Enter(late, Bounty);
        late = ComeBack(late);
        // Second case: with one second left and 1.5 seconds offline, the match starts while the
        // client is away. It expects a room on its return but must be led into the running match,
        // hence SCMatchRoomRejoined and not SCMatchRoomJoined.
        World.Server.Run(call => Room.Of(call.Find(late.OpenId)!)!.SecondsLeft = 1);
        late.Session.Stop();
        World.Run(1.5);
        late.Session.Reconnect();
        Assert.True(late.Take<SCMatchRoomRejoined>().room_info.users.Count > 1);
    }

    [Fact]
    public void Players_can_only_take_along_what_they_own()
    {
        var ann = Open(Bounty);
        (CSMatchChange Request, ErrorCode Result)[] cases =
        [
            (new() { character_id = 9 }, EC_CHAR_LOCKED),
            (new() { pet_id = 1 }, EC_PET_NOT_IN_POSSESSION),
            (new() { skills = new() { super_skill = 1102011, skills = { 2001011, 2002011 } } }, EC_SKILL_LOCKED),
            (new() { skills = new() { super_skill = 1101011, skills = { 2001011, 2001011 } } }, EC_SKILL_INVALID_ID),
            (new() { skills = new() { super_skill = 1101011, skills = { 2001011, 1102011 } } }, EC_SKILL_INVALID_ID),
        ];
        Assert.All(cases, change => Assert.Equal(change.Result, ann.Ask<SCMatchChange>(change.Request).result));
    }

    [Fact]
    public void The_main_page_of_cores_goes_along_and_a_hungry_pet_only_follows()
    {
        const int core = 6011002, other = 6021003;
        var ann = World.AddPlayer("Ann", account =>
        {
            // Page 1 becomes the main page below, so only its core may go along, with grade 3.
            // Zeros are empty places and must not show up as cores, and the core on page 0 must
            // stay behind.
            account.AtLevel(20).Get<CoreLab>().Pages = [[other, 0, 0, 0, 0], [0, core, 0, 0, 0]];
            (account.Inventory.Edit(core).Grade, account.Inventory.Edit(other).Grade, account.Inventory.Edit(110001).Grade) = (3, 1, 2);
        });
        ann.Succeed<SCPetEquip>(new CSPetEquip { pet_id = 1 });
        // Pages count from 0, so with two pages the number 2 is just out of range.
        Assert.Equal(EC_INVALID_CORE_PAGE_NUM, ann.Ask<SCSelectMainPage>(new CSSelectMainPage { page_number = 2 }).result);
        ann.Succeed<SCSelectMainPage>(new CSSelectMainPage { page_number = 1 });
        Enter(ann, Bounty);
        var player = Play(ann);
        Assert.Equal([(core, 3)], player.Cores);
        // The pet's id goes along, so that it is seen, but at level 0.
        Assert.Equal((1, 0), (player.PetID, player.PetLevel));
    }

    [Theory]
    [InlineData(true, 1102011)]
    [InlineData(false, 1101011)]
    public void A_lent_super_skill_counts_in_rooms_that_opened_during_its_rotation(bool opensInTime, int played)
    {
        var ann = World.AddPlayer("Ann", account => account.AtLevel(20));
        // Lends the super skill, which lets Ann save a choice that she couldn't make otherwise. A
        // rotation without skills, as begun below, ends the loan.
        World.Server.Run(call => new SkillRotation { SuperSkills = [1102011] }.Begin(call));
        var lent = new CSSkillUpdate { skills = new() { super_skill = 1102011, skills = { 2001011, 2002011 } } };
        ann.Succeed<SCSkillUpdate>(lent);
        if (!opensInTime)
            World.Server.Run(call => new SkillRotation().Begin(call));
        Assert.Equal(opensInTime, Enter(ann, Bounty).rotation_skill_info.super_skill_ids.Contains(1102011));
        // The loan is over before the match starts in both cases. A room that opened in time must
        // still honour it, so it has to keep the rotation it opened with; the other one falls back
        // to 1101011.
        World.Server.Run(call => new SkillRotation().Begin(call));
        // Skills saved outside the room are locked while the player is in one, even if the same
        // choice was accepted before.
        Assert.Equal(EC_GAME_MATCH_ALREADY_MATCHED, ann.Ask<SCSkillUpdate>(lent).result);
        var player = Play(ann);
        Assert.Equal((played, 1), (player.Skills!.SuperSkillId, player.SkillLevels![played]));
    }

    [Fact]
    public void A_guest_has_none_of_the_owners_rights()
    {
        var bob = Invite(Open(Custom), "Bob");
        Assert.Equal(EC_GAME_MATCH_NOT_LEADER, bob.Ask<SCMatchStart>(new CSMatchStart()).result);
        Assert.Equal(EC_GAME_MATCH_NOT_LEADER, bob.Ask<SCMatchUpdateConfig>(new CSMatchUpdateConfig { game_mode = (GameMode)Custom }).result);
        Assert.Equal(EC_GAME_MATCH_NOT_LEADER, bob.Ask<SCMatchKickUser>(new CSMatchKickUser { slot = 0 }).result);
        Assert.Equal(EC_GAME_MATCH_NOT_LEADER, bob.Ask<SCMatchAddAi>(new CSMatchAddAi()).result);
        Assert.Equal(EC_GAME_MATCH_NOT_LEADER, bob.Ask<SCMatchChangeAi>(new CSMatchChangeAi { ai_mode = CustomAiMode.CAM_EASY }).result);
        // Bob sits on team 1. Neither -1 nor 2 is a team he can move to, and the answer tells him
        // that he is still on team 1.
        Assert.Equal(1, bob.Ask<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = -1 }).team);
        Assert.Equal(1, bob.Ask<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = 2 }).team);
    }

    [Fact]
    public void The_skills_of_a_computer_player_bring_nothing_else_into_the_room()
    {
        var ann = Open(Custom);
        ann.Succeed<SCMatchAddAi>(new CSMatchAddAi());
        var bot = ann.Take<SCMatchRoomSlotJoined>().user;
        var change = new CSMatchChangeAi { slot_index = 1, character_id = 1, ai_mode = CustomAiMode.CAM_EASY, skills = bot.skills };
        // Stuffs the request with 500 values that have no place in a choice of skills. The server
        // must take over just the super skill and the two skills, or they would reach everybody in
        // the room.
        change.skills.skill_counts.AddRange(new uint[500]);
        ann.Succeed<SCMatchChangeAi>(change);
        var skills = ann.Take<SCMatchRoomAiData>().user.skills;
        Assert.Equal((change.skills.super_skill, 2, 0), (skills.super_skill, skills.skills.Count, skills.skill_counts.Count));
    }

    [Fact]
    public void An_owner_closes_slots_and_players_move_to_open_ones()
    {
        var ann = Open(Custom);
        var bob = Invite(ann, "Bob");
        // Bob isn't the owner, so his request must change nothing. That is why the first slot
        // update he receives is about slot 2, which Ann closes, and not about slot 5.
        bob.Send(new CSToggleMatchSlot { slot = 5 });
        ann.Send(new CSToggleMatchSlot { slot = 2 });
        var closed = bob.Take<SCMatchRoomUpdateSlot>();
        Assert.Equal((2, true, true), (closed.slot_index, closed.slot.locked, closed.slot.available));
        // Cy skips the closed slot 2 and gets slot 3.
        Assert.Equal([0, 1, 3], With(Invite(ann, "Cy"), Room.Of)!.Seats.Select(seat => seat.Slot));

        // Slot 2 is closed and slot 3 is taken by Cy, so the first two moves must have no effect
        // and only the one to slot 7 counts.
        bob.Send(new CSMoveMatchSlot { new_slot = 2 });
        bob.Send(new CSMoveMatchSlot { new_slot = 3 });
        bob.Send(new CSMoveMatchSlot { new_slot = 7 });
        var moved = bob.Take<SCMatchUpdateConfig>();
        Assert.Equal(7, moved.my_slot_index);
        Assert.Equal([0, 3, 7], moved.users.Select(user => user.uid).Order());
        // A move sends two updates, in this order: the old slot 1 is available again, and slot 7
        // no longer is.
        Assert.Equal([(1, true), (7, false)], new[] { bob.Take<SCMatchRoomUpdateSlot>(), bob.Take<SCMatchRoomUpdateSlot>() }
            .Select(update => (update.slot_index, update.slot.available)));

        // Three people and one closed slot leave four of the eight. The fifth computer player fits
        // only after slot 2 is open again.
        for (var bot = 0; bot < 4; bot++)
            ann.Succeed<SCMatchAddAi>(new CSMatchAddAi());
        Assert.Equal(EC_GAME_MATCH_FULL, ann.Ask<SCMatchAddAi>(new CSMatchAddAi()).result);
        ann.Send(new CSToggleMatchSlot { slot = 2 });
        ann.Succeed<SCMatchAddAi>(new CSMatchAddAi());
    }

    [Fact]
    public void All_see_that_the_heir_of_a_room_is_not_ready_any_more()
    {
        var ann = Open(Custom);
        var (bob, cy) = (Invite(ann, "Bob"), Invite(ann, "Cy"));
        bob.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        // Bob, the first guest, has slot 1 and inherits the room when Ann leaves slot 0. Cy must
        // then get a new ready state for him besides the news that Ann left, as the old one would
        // stay on Cy's screen.
        Assert.True(cy.Take<SCMatchRoomUpdateReady>().slots[1].ready);
        ann.Send(new CSQuitMatch());
        Assert.Equal(1u, cy.Take<SCMatchRoomSlotLeft>().leader_changed);
        Assert.False(cy.Take<SCMatchRoomUpdateReady>().slots[1].ready);
    }

    [Fact]
    public void An_owner_who_is_lost_in_a_match_keeps_nobody_waiting_after_it()
    {
        // Ann gets a line of her own that can be cut. Unlike a logout, this gives the server no
        // notice that she is gone.
        var line = new MemoryNetwork.Line(World.Network);
        var ann = World.AddPlayer("Ann", line: line);
        Enter(ann, Custom);
        var bob = Invite(ann, "Bob");
        Begin(ann, bob);
        // Cuts the line with about 25 seconds left, so that Ann is lost for the rest of the match
        // and not just for a moment at its end.
        while (Matches.JudgeOf(World.Server, bob.OpenId)!.TimeLeft > 25)
            World.Run(1);
        line.IsDown = true;
        while (Matches.JudgeOf(World.Server, bob.OpenId) != null)
            World.Run(1);
        // Bob must own the room almost at once after the match, and not only when a new wait for
        // Ann has passed.
        World.Run(2);
        Assert.Equal(bob.OpenId, With(bob, Room.Of)!.Owner);
        World.Run(40);
        Assert.Null(With(ann, Room.Of));
    }

    [Theory]
    [InlineData(true)]
    [InlineData(false)]
    public void A_player_who_restarts_the_game_in_a_custom_match_is_back_in_the_room_after_it(bool crashes)
    {
        var ann = Open(Custom);
        var bob = Invite(ann, "Bob");
        Begin(ann, bob);
        // In the case of a crash nothing is sent, and the old connection is simply left behind
        // when ComeBack opens another.
        if (!crashes)
            ann.Send(new CSLogout());
        World.Run(20);
        ann = ComeBack(ann);
        ann.Take<SCMatchRoomRejoined>();
        TakeControl(ann);
        while (Matches.JudgeOf(World.Server, bob.OpenId) != null)
            World.Run(1);
        // Both have time to let their seats expire after the match. Ann's return during the match
        // must have secured hers, or she would no longer be the owner.
        World.Run(16);
        bob.Succeed<SCStayInMatch>(new CSStayInMatch());
        // Removes older ready states, so that the one taken below is the one caused by Ann's
        // return to the room.
        bob.Inbox.Clear();
        Assert.False(ann.Succeed<SCStayInMatch>(new CSStayInMatch()).room_info.slots[0].detached);
        Assert.False(bob.Take<SCMatchRoomUpdateReady>().slots[0].detached);
        Assert.Equal(ann.OpenId, With(bob, Room.Of)!.Owner);
    }

    [Theory]
    [InlineData(20)]
    [InlineData(90)]
    public void A_player_who_never_comes_back_to_a_custom_match_leaves_its_room_and_the_party(int secondsLeft)
    {
        var ann = World.AddPlayer("Ann", static account => account.AtLevel(20));
        var bob = World.AddPlayer("Bob", static account => account.AtLevel(20));
        ann.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = bob.OpenId });
        bob.Send(new CSPairingAnswer { inviter_id = ann.OpenId });
        ann.Take<SCPairingUpdate>();
        World.Server.Run(call => call.Raise(new MatchFound(Custom, [new(ann.OpenId, 1), new(bob.OpenId, 1)], 0)));
        foreach (var player in new[] { ann, bob })
            player.Take<SCMatchRoomJoined>();
        // The two entered as a party, but a match needs opponents, so Bob changes sides.
        bob.Ask<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = 1 });
        Begin(ann, bob);
        while (Matches.JudgeOf(World.Server, bob.OpenId)!.TimeLeft > secondsLeft)
            World.Run(1);
        ann.Send(new CSLogout());
        World.Run(1);
        // A logout alone doesn't cost the seat, as Ann could still come back.
        Assert.NotNull(With(ann, Room.Of));
        while (Matches.JudgeOf(World.Server, bob.OpenId) != null)
            World.Run(1);
        // Whether Ann still has her seat at this point depends on when she left. What must hold is
        // that seat and party end together, so that Bob never has one without the other.
        Assert.Equal(With(ann, Room.Of) != null, With(bob, Parties.MateOf) != null);
        World.Run(15);
        Assert.Null(With(ann, Room.Of));
        Assert.Null(With(bob, Parties.MateOf));
        Assert.Equal(bob.OpenId, With(bob, Room.Of)!.Owner);
    }

    [Fact]
    public void The_others_keep_the_room_if_the_host_deletes_its_owner_right_after_the_match()
    {
        var ann = Open(Custom);
        var bob = Invite(ann, "Bob");
        Begin(ann, bob);
        ann.Send(new CSLogout());
        World.Run(1);
        // An account can't be deleted while its match is running. The judge is therefore ended by
        // hand, and the second attempt comes before Ann's seat could expire.
        Assert.Contains("in a match", World.Server.Run(static call => Commands.Run(call, "delete Ann")));
        Matches.JudgeOf(World.Server, bob.OpenId)!.End();
        bob.Take<SCMatchResult>();
        Assert.Equal("Deleted.", World.Server.Run(static call => Commands.Run(call, "delete Ann")));
        Assert.Equal("Bob", bob.Succeed<SCStayInMatch>(new CSStayInMatch()).room_info.users.Single().nickname);
        Assert.Equal(bob.OpenId, With(bob, Room.Of)!.Owner);
    }

    [Fact]
    public void An_owner_who_restarts_the_game_while_watching_a_match_keeps_the_room()
    {
        var ann = Open(Custom);
        var bob = Invite(ann, "Bob");
        // Ann only watches, so a computer player is added to give Bob an opponent; otherwise the
        // match couldn't start.
        ann.Ask<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = Room.Observing });
        ann.Succeed<SCMatchAddAi>(new CSMatchAddAi());
        bob.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        ann.Ask<SCMatchStart>(new CSMatchStart());
        World.Run(4);
        ann.Send(new CSLogout());
        World.Run(8);
        ann = ComeBack(ann);
        // Someone who watches has no place in the match to return to, so Ann is led to the room
        // and gets SCMatchRoomJoined instead of SCMatchRoomRejoined.
        ann.Take<SCMatchRoomJoined>();
        World.Run(16);
        Assert.Equal(ann.OpenId, With(ann, Room.Of)!.Owner);
    }

    [Fact]
    public void An_owner_who_is_lost_while_watching_leaves_a_room_that_can_start()
    {
        var line = new MemoryNetwork.Line(World.Network);
        var ann = World.AddPlayer("Ann", line: line);
        Enter(ann, Custom);
        var bob = Invite(ann, "Bob");
        ann.Ask<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = Room.Observing });
        line.IsDown = true;
        // After this wait Ann's seat must be gone although she had no team. Bob then proves that
        // he inherited the room by doing what only an owner may: adding a computer player and
        // starting.
        World.Run(17);
        Assert.Equal([bob.OpenId], With(bob, Room.Of)!.Seats.Select(seat => seat.OpenId));
        bob.Succeed<SCMatchAddAi>(new CSMatchAddAi());
        Assert.Equal(EC_GAME_MATCH_READY_TO_START, bob.Ask<SCMatchStart>(new CSMatchStart()).result);
    }

    [Fact]
    public void A_player_who_is_back_is_not_lost_on_their_own_screen()
    {
        var line = new MemoryNetwork.Line(World.Network);
        var ann = World.AddPlayer("Ann", line: line);
        Enter(ann, Custom);
        var bob = Invite(ann, "Bob");
        line.IsDown = true;
        // Long enough for Ann to count as detached, but too short for her to lose the seat.
        World.Run(12);
        // Makes the server send a room state in which Ann is detached. It reaches her only after
        // she reconnects, so a newer message must follow and correct it.
        bob.Send(new CSMoveMatchSlot { new_slot = 5 });
        World.Run(1);
        line.IsDown = false;
        ann.Session.Stop();
        ann.Session.Reconnect();
        Assert.True(ann.Take<SCMatchUpdateConfig>().slots[0].detached);
        Assert.False(ann.Take<SCMatchRoomUpdateReady>().slots[0].detached);
    }

    [Fact]
    public void A_player_can_enter_a_room_while_on_the_way_back_from_another()
    {
        var ann = Open(Custom);
        ann.Send(new CSQuitMatch());
        // Waits only until the client has switched to the "game" flavor, so the next room comes
        // while the return may still be under way.
        ann.Until(() => ann.Flavor == "game");
        Enter(ann, Custom);
        Assert.NotNull(With(ann, Room.Of));
    }

    [Fact]
    public void An_owner_who_watches_an_empty_room_gets_the_slots_of_its_new_mode()
    {
        const int acorns = 404;
        var ann = Open(Custom);
        // As the only person there, Ann leaves no players in the room by watching. The number of
        // open slots must then come from the mode and not from who is seated.
        ann.Ask<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = Room.Observing });
        var slots = ann.Succeed<SCMatchUpdateConfig>(new CSMatchUpdateConfig { game_mode = (GameMode)acorns }).slots;
        Assert.Equal(((GameMode)acorns).PlayerCount(), slots.Count(static slot => !slot.locked));
    }

    [Fact]
    public void Players_keep_the_teams_that_they_were_invited_to_or_chose()
    {
        const int acorns = 404;
        var ann = Open(Custom);
        var people = new[] { ann, Invite(ann, "Bob", team: 0), Invite(ann, "Cy", team: 1), Invite(ann, "Dee", team: 0) };
        people[2].Succeed<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = 0 });
        Assert.Equal([0, 0, 0, 0], TeamsIn(Custom));
        people[0].Succeed<SCMatchRoomUpdateTeam>(new CSMatchChangeTeam { team = 1 });
        // In this mode, only two players fit into a team.
        Assert.Equal([1, 0, 0, 1], TeamsIn(acorns));

        // Switches the room to the mode and lists the teams in the order of the slots, so that the
        // results line up with the people above.
        int[] TeamsIn(int mode)
        {
            var room = ann.Succeed<SCMatchUpdateConfig>(new CSMatchUpdateConfig { game_mode = (GameMode)mode });
            return [.. room.users.OrderBy(user => user.uid).Select(user => user.team)];
        }
    }

    [Fact]
    public void Nobody_enters_uninvited()
    {
        var (ann, eve) = (Open(Custom), World.AddPlayer("Eve"));
        Assert.Equal(EC_INVALID_INVITE, Accept(eve, ann));
        ann.Succeed<SCMatchInvite>(new CSMatchInvite { invitee_id = eve.OpenId });
        // An invitation must have expired after 31 seconds, and the refusal differs from that for
        // somebody who was never invited.
        World.Run(31);
        Assert.Equal(EC_EXPIRED_INVITATION, Accept(eve, ann));
    }

    [Fact]
    public void A_custom_room_waits_for_its_guests_and_is_there_after_the_match()
    {
        var ann = Open(Custom);
        var bob = Invite(ann, "Bob");
        ann.Succeed<SCMatchUpdateConfig>(new CSMatchUpdateConfig { game_mode = (GameMode)Custom, configs = { new() { config_id = 0, config_index = 0 } } });
        Assert.Equal(EC_GAME_MATCH_NOT_READY, ann.Ask<SCMatchStart>(new CSMatchStart()).result);
        bob.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        Assert.Equal(EC_GAME_MATCH_READY_TO_START, ann.Ask<SCMatchStart>(new CSMatchStart()).result);
        Assert.NotEqual(0, ann.Take<SCMatchStart>().map_id);
        // Staying is a choice for the time after the match, so it is refused once the start is
        // under way.
        Assert.Equal(EC_GAME_MATCH_CANNOT_STAY, ann.Ask<SCStayInMatch>(new CSStayInMatch()).result);

        bob.Send(new CSQuitMatch());
        // Waits for the result in steps of a minute, but for no more than five, so that a match
        // without an end can't hang the test.
        for (var minute = 0; minute < 5 && !ann.Inbox.OfType<SCMatchResult>().Any(); minute++)
            World.Run(60);
        var room = ann.Succeed<SCStayInMatch>(new CSStayInMatch()).room_info;
        // The room keeps its owner and settings, but not the map that the server picked for the
        // match: map_id is 0 again, so the next start can pick another.
        Assert.Equal(("Ann", 0, 0), (room.users.Single().nickname, room.map_id, room.custom_config[0].config_index));
        ann.Succeed<SCMatchAddAi>(new CSMatchAddAi());
        Assert.Equal(EC_GAME_MATCH_READY_TO_START, ann.Ask<SCMatchStart>(new CSMatchStart()).result);
    }

    /// <summary>
    /// A letter stands for a team and a capital for a person, so "AAAb" is three people against one
    /// computer player. In mode 103, "ab" fails for want of a person, "AA" for want of opponents
    /// and "AAAB" because the sides are uneven, which mode 604 allows. "Abcdefghi" has nine teams.
    /// </summary>
    [Theory]
    [InlineData(103, "Ab", true)]
    [InlineData(103, "ab", false)]
    [InlineData(103, "AA", false)]
    [InlineData(103, "AAAB", false)]
    [InlineData(106, "Abc", true)]
    [InlineData(102, "AB", false)]
    [InlineData(603, "Ab", true)]
    [InlineData(604, "AAAb", true)]
    [InlineData(604, "Abcdefghi", false)]
    [InlineData(602, "Ab", false)]
    public void Teams_must_make_a_match(int mode, string teamsWithPeopleInCapitals, bool canStart) => Assert.Equal(canStart, Tables.Match.StartCondition.IsMet(
        (GameMode)mode, [.. teamsWithPeopleInCapitals.Select(team => new Tables.Match.StartCondition.Member(char.ToLowerInvariant(team), true, team < 'a'))]));

    /// <summary>
    /// Returns the bare result, so that tests can also check refusals. It doesn't wait for the
    /// guest to arrive in the room; Invite does that.
    /// </summary>
    private static ErrorCode Accept(ProtocolClient guest, ProtocolClient owner) =>
        guest.Ask<SCMatchInviteAnswer>(new CSMatchInviteAnswer { answer = InviteAnswer.INVITE_ACCEPT, inviter_id = owner.OpenId }).result;

    /// <summary>
    /// Goes through what a client does on entering a match: fetch the initial data, report that
    /// loading is complete, then take over its character. Needed after a start and again after a
    /// return to a running match.
    /// </summary>
    private static void TakeControl(ProtocolClient player)
    {
        player.Succeed<SCMatchInitData>(new CSMatchInitData());
        player.Send(new CSMatchLoadingComplete { progress = 100 });
        player.Send(new CSMatchChangeUserController());
    }

    /// <summary>Starts the match of a custom room with two players, who both arrive in it.</summary>
    private void Begin(ProtocolClient owner, ProtocolClient guest)
    {
        // The guest has to be ready first, or the owner's request would be answered with
        // EC_GAME_MATCH_NOT_READY.
        guest.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        owner.Ask<SCMatchStart>(new CSMatchStart());
        // Gives the start time to go through before the clients begin to load.
        World.Run(4);
        TakeControl(owner);
        TakeControl(guest);
    }

    /// <summary>Logs in again and asks to return to the room, but doesn't arrive there yet.</summary>
    private ProtocolClient ComeBack(ProtocolClient player)
    {
        // The old client isn't closed. Callers must go on with the one returned here, and take the
        // room or match message from it when they want the player to arrive.
        var again = World.Connect();
        again.Login(player.OpenId);
        again.Succeed<SCMatchRejoin>(new CSMatchRejoin());
        return again;
    }

    /// <summary>
    /// Leaves Ann as the owner in slot 0, with the message about her arrival already taken.
    /// </summary>
    private ProtocolClient Open(int mode)
    {
        var ann = World.AddPlayer("Ann");
        Enter(ann, mode);
        return ann;
    }

    private SCMatchRoomJoined Enter(ProtocolClient player, int mode)
    {
        // Raises the event that a found match would cause, with this player alone. A Bounty room
        // fills up with computer players, while a Custom room stays empty apart from its new
        // owner.
        World.Server.Run(call => call.Raise(new MatchFound(mode, [new(player.OpenId, 0)], 0)));
        return player.Take<SCMatchRoomJoined>();
    }

    private Simulation.Referee.MatchPlayer Play(ProtocolClient player)
    {
        // Being ready ends the countdown early only if no other person is still undecided, so this
        // suits rooms with one person.
        player.Succeed<SCToggleMatchReady>(new CSToggleMatchReady());
        player.Take<SCMatchStart>();
        // Reads the player from the order that the server made for the match, since that shows
        // what really goes into it and not just what the client was told.
        return World.Server.Run(call => Matches.OrderOf(call.Find(player.OpenId)!)!.Seats.Single(seat => seat.OpenId == player.OpenId).Player);
    }

    private ProtocolClient Invite(ProtocolClient owner, string nickname, int? team = null)
    {
        var guest = World.AddPlayer(nickname, account => account.AtLevel(3));
        var invitation = new CSMatchInvite { invitee_id = guest.OpenId };
        // The team is set only on request, so that an invitation without one stays different from
        // an invitation to team 0.
        if (team != null)
            invitation.team = team.Value;
        owner.Succeed<SCMatchInvite>(invitation);
        Assert.Equal(EC_OK, Accept(guest, owner));
        guest.Take<SCMatchRoomJoined>();
        return guest;
    }
}
