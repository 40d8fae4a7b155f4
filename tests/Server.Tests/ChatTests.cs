/*
 * Checks the chat between players and the life in the plaza, as seen by clients of a test server.
 * The chat tests send lines built by Line and look at both the sender's result and what reaches
 * the others. The plaza tests join, walk and place stones, then read the updates that the server
 * sends. Some results need time to arrive, so World.Run has to pass it before an inbox is checked.
 */
using System.Net;
using Kiv.Tables.Menus;
using ProtoBuf;

namespace Kiv.Server.Tests;

public sealed class ChatTests : ServerTest
{
    [Theory]
    [InlineData(" \t ")]
    [InlineData("»emoji«1:5")]
    [InlineData("»emoji«1:")]
    [InlineData("»vmemo«0123456789abcdef0123456789abcdef:not mine:3")]
    public void Blank_lines_and_forged_markers_reach_nobody(string text)
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        Assert.Equal(EC_CHAT_INVALID_MESSAGE, ann.Ask<SCChatResult>(Line(ChatType.CT_FRIEND, text, bob)).result);
        Assert.Empty(bob.Inbox.OfType<SCChatMessage>());
    }

    [Fact]
    public void A_line_is_signed_by_the_server_and_echoed()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        // The line claims Bob's name, level 99 and a picture. Both copies must show Ann, level 1
        // and no picture.
        var line = Line(ChatType.CT_FRIEND, "hi", bob);
        (line.chat_msg.from_name, line.chat_msg.from_level, line.chat_msg.uploaded_picture_url) = ("Bob", 99, "http://elsewhere.test/spy");
        // No message has this field, so the server must not pass it on to other clients.
        Extensible.AppendValue(line.chat_msg, 500, "ballast");
        ann.Succeed<SCChatResult>(line);
        Assert.All([ann.Take<SCChatMessage>().chat_msg, bob.Take<SCChatMessage>().chat_msg],
            heard => Assert.Equal(("Ann", 1u, "", bob.OpenId, null),
                (heard.from_name, heard.from_level, heard.uploaded_picture_url, heard.to_open_id, Extensible.GetValue<string?>(heard, 500))));
    }

    [Fact]
    public void A_banned_player_is_told_so_and_gets_only_results_of_own_requests()
    {
        var ann = World.AddPlayer("Ann", account => account.Profile.ChatBannedUntil = account.Call.Now + 60);
        ann.Send(Line(ChatType.CT_PARTY, "hi"));
        ann.Take<SCNotifyChatBanned>();
        // The notice stands in place of a result. Half a second gives a wrongly sent one the time
        // to arrive.
        World.Run(0.5);
        Assert.Empty(ann.Inbox.OfType<SCChatResult>());
    }

    [Theory]
    [InlineData("08", EC_OK, 2)]
    [InlineData("06", EC_FRIEND_CHAT_TARGET_NOT_CONNECTED, 0)]
    public void A_neighbour_who_is_online_smiles_back(string neighbour, ErrorCode result, int lines)
    {
        var ann = World.AddPlayer("Ann");
        var line = Line(ChatType.CT_FRIEND, "hi");
        line.to_open_id = ComputerAccount.Prefix + neighbour;
        Assert.Equal(result, ann.Ask<SCChatResult>(line).result);
        // The answer comes with a delay. The two lines are Ann's own echo and the neighbour's
        // reply; a neighbour who is offline causes neither.
        World.Run(3);
        Assert.Equal(lines, ann.Inbox.OfType<SCChatMessage>().Count());
    }

    [Fact]
    public void Strangers_of_one_address_write_little_to_a_player_and_nothing_after_a_block()
    {
        var ann = World.AddPlayer("Ann");
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        var crowd = Enumerable.Range(0, 20).Select(number => World.AddPlayer($"Troll{number}")).ToList();
        // Each of the 20 accounts writes one line, and they share one allowance: five get through
        // at first, and three more after half a minute.
        Assert.Equal(5, Flood());
        World.Run(31);
        Assert.Equal(3, Flood());

        // Whoever gets an answer can go on.
        ann.Succeed<SCChatResult>(Line(ChatType.CT_FRIEND, "hi", crowd[0]));
        // Ann has answered this account, so its ten lines all pass where the shared allowance
        // would have run out.
        for (var i = 0; i < 10; i++)
        {
            World.Run(3);
            crowd[0].Succeed<SCChatResult>(Line(ChatType.CT_FRIEND, "hi", ann));
        }
        ann.Succeed<SCSetIgnoreUser>(new CSSetIgnoreUser { target_open_id = crowd[1].OpenId });
        World.Run(60);
        // Only lines of the last flood should be counted below.
        ann.Inbox.Clear();
        // After the block all 20 are told that their line was sent, but only the one whom Ann has
        // answered reaches her. The senders can't tell that they are blocked.
        Assert.Equal(crowd.Count, Flood());
        Assert.Equal(crowd[0].OpenId, Assert.Single(ann.Inbox.OfType<SCChatMessage>()).chat_msg.from_open_id);

        int Flood() => crowd.Count(troll => troll.Ask<SCChatResult>(Line(ChatType.CT_FRIEND, "hi", ann)).result == EC_OK);
    }

    [Fact]
    public void A_block_also_stops_new_accounts_of_its_address_but_not_other_people_there()
    {
        var ann = World.AddPlayer("Ann");
        World.Network.Caller = IPAddress.Parse("192.0.2.1");
        // Kind has played a match and so counts as a person of their own, although the address is
        // the same.
        var (rude, kind) = (World.AddPlayer("Rude"), World.AddPlayer("Kind", static account => account.Get<MatchRecords>().LastMap = 1));
        World.MoveClock(TimeSpan.FromDays(10));
        var second = World.AddPlayer("Second");
        ann.Succeed<SCSetIgnoreUser>(new CSSetIgnoreUser { target_open_id = rude.OpenId });
        // Each sender gets a success, so Rude and Second don't learn of the block from the reply.
        foreach (var sender in new[] { rude, second, kind })
            sender.Succeed<SCChatResult>(Line(ChatType.CT_FRIEND, "hi", ann));
        Assert.Equal(kind.OpenId, ann.Take<SCChatMessage>().chat_msg.from_open_id);
        // Kind wrote last, yet that line was the first to arrive. Nothing else may be waiting
        // behind it.
        Assert.Empty(ann.Inbox.OfType<SCChatMessage>());
    }

    [Fact]
    public void A_line_to_a_player_whose_game_has_crashed_is_refused()
    {
        var line = new MemoryNetwork.Line(World.Network);
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob", line: line));
        line.IsDown = true;
        // Bob never says goodbye, so the server has only twelve seconds of silence to tell that he
        // is gone.
        World.Run(12);
        Assert.Equal(EC_FRIEND_CHAT_TARGET_NOT_CONNECTED, ann.Ask<SCChatResult>(Line(ChatType.CT_FRIEND, "hi", bob)).result);
    }

    [Fact]
    public void A_megaphone_needs_its_item()
    {
        var ann = World.AddPlayer("Ann");
        // A refused line isn't echoed either, so Ann doesn't see it as if it had been sent.
        Assert.Equal(EC_INVEN_NOT_ENOUGH_ITEM, ann.Ask<SCChatResult>(Line(ChatType.CT_MEGAPHONE, "hi")).result);
        Assert.Empty(ann.Inbox.OfType<SCChatMessage>());
    }

    [Fact]
    public void A_full_plaza_opens_the_next_and_moves_are_gathered()
    {
        var people = Enumerable.Range(0, 25).Select(number => World.AddPlayer($"Guest{number}")).ToList();
        var plazas = people.Select(guest => guest.Succeed<SCPlazaJoin>(new CSPlazaJoin())).ToList();
        // The 24th guest sees 30 figures. Only 24 guests have joined by then, so the others are
        // strollers played by the server. The 25th guest opens plaza 2.
        Assert.Equal((30, "1", "2"), (plazas[23].users.Count, plazas[23].plaza_id, plazas[24].plaza_id));
        // Joining again counts as leaving and coming back, so the first guest loses the plaza to
        // the second, as the update below shows.
        Assert.Equal(30, people[0].Succeed<SCPlazaJoin>(new CSPlazaJoin()).users.Count);

        World.Run(0.5);
        // The player who has been there longest becomes the plaza's owner.
        var heir = people[1].Inbox.OfType<SCPlazaUpdate>().Single(static update => update.exits.Count > 0).changes.Single();
        Assert.Equal((people[1].OpenId, true), (heir.open_id, heir.owner));
        people[1].Inbox.Clear();
        for (var frame = 0; frame < 60; frame++)
        {
            people[0].Send(new CSPlazaAction { action = new() { type = PlazaActionType.PAT_MOVE, pos_x = 13 + frame / 60f, pos_y = 6 } });
            World.Run(1 / 60.0);
        }
        // Sixty moves within a second arrive as about ten updates.
        Assert.InRange(people[1].Inbox.OfType<SCPlazaUpdate>().Count(), 7, 11);
        var stoneOnPaving = new CSPlazaAction { action = new() { type = PlazaActionType.PAT_ACT, data = 1, pos_x = 13, pos_y = 6 } };
        // There is no board at this place, so a stone can't be put down.
        Assert.Equal(EC_PLAZA_INVALID_DATA, people[0].Ask<SCPlazaAction>(stoneOnPaving).result);
    }

    [Fact]
    public void A_player_who_enters_the_plaza_again_and_again_is_refused_and_leaves_no_figure_behind()
    {
        var (ann, troll) = (World.AddPlayer("Ann"), World.AddPlayer("Troll"));
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        // All 300 requests are sent before any time passes, so at least some must come too soon
        // after the one before.
        for (var i = 0; i < 300; i++)
            troll.Send(new CSPlazaJoin());
        World.Run(1);
        Assert.Contains(troll.Inbox.OfType<SCPlazaJoin>(), static reply => reply.result == EC_NOT_PASSED_MSG_INTERVAL);
        troll.Succeed<SCPlazaQuit>(new CSPlazaQuit());
        var news = ann.Inbox.OfType<SCPlazaUpdate>().ToList();
        // Each entry that Ann hears of needs an exit. A figure left behind would make the entries
        // outnumber the exits.
        Assert.Equal(news.Sum(static update => update.enters.Count), news.Sum(static update => update.exits.Count));
    }

    [Fact]
    public void New_clothes_are_shown_in_the_plaza_where_their_wearer_stands()
    {
        const int hat = 120001;
        var (ann, bob) = (World.AddPlayer("Ann", static account => account.With(hat)), World.AddPlayer("Bob"));
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        bob.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        ann.Send(new CSPlazaAction { action = new() { type = PlazaActionType.PAT_MOVE, pos_x = 13, pos_y = 6 } });
        ann.Succeed<SCItemEquip>(new CSItemEquip { char_id = 1, equip_infos = { new() { equip_slot = SlotType.ST_HEAD, item_idx = hat } } });
        World.Run(0.5);
        // Bob came after Ann, so she was in the reply to his join. The one entry he hears of is
        // Ann being shown anew with her hat, at the place she has walked to and still as the
        // owner.
        var seen = Assert.Single(bob.Inbox.OfType<SCPlazaUpdate>().SelectMany(static update => update.enters));
        Assert.Equal((13f, 6f, true), (seen.pos_x, seen.pos_y, seen.owner));
        Assert.Contains(hat, seen.parts);
    }

    [Theory]
    [InlineData(PlazaMap.GoID, 10.5f, 8.5f)]
    [InlineData(PlazaMap.CheckerID, 25.5f, 9.5f)]
    public void A_stroller_answers_a_person_who_plays_alone(int board, float x, float y)
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        ann.Succeed<SCPlazaAction>(Act(PlazaActionType.PAT_ACT, board | PlazaMap.Black));
        // Ann moves to the board after placing her stone, so that she stands there as its player.
        ann.Send(Act(PlazaActionType.PAT_MOVE));
        World.Run(15);
        var answered = Stones();
        // It is black's turn again, so white has answered within the 15 seconds, and Ann's own
        // stone is still in place.
        Assert.Equal((PlazaMap.Black, PlazaMap.Black), (answered.Turn, answered[new StCellCoord(new(x, y))]));
        Assert.NotNull(answered.Last);

        bob.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        bob.Send(Act(PlazaActionType.PAT_MOVE));
        // Where the stroller has played isn't known in advance, so the test looks for the first
        // empty cell that black may take.
        var next = answered.Cells.First(cell => answered[cell] == PlazaMap.Empty && answered.CanPlace(cell, PlazaMap.Black)).Center;
        (x, y) = (next.X, next.Y);
        // Act reads x and y when it's called, so this stone goes to the new cell.
        ann.Succeed<SCPlazaAction>(Act(PlazaActionType.PAT_ACT, board | PlazaMap.Black));
        World.Run(15);
        // With Bob at the board, white is his to play. The stroller must wait, and the turn stays
        // with white.
        Assert.Equal(PlazaMap.White, Stones().Turn);

        // Bob leaves the game, so a neighbour goes on with it.
        bob.Succeed<SCPlazaQuit>(new CSPlazaQuit());
        World.Run(15);
        Assert.Equal(PlazaMap.Black, Stones().Turn);

        CSPlazaAction Act(PlazaActionType type, int data = 0) => new() { action = new() { type = type, data = data, pos_x = x, pos_y = y } };

        // Ann's latest update that carries a board shows the present state. Last throws if none
        // has arrived.
        PlazaBoard Stones() => new(PlazaMap.Load(1)!, board, ann.Inbox.OfType<SCPlazaUpdate>().SelectMany(static update => update.boards).Last().data);
    }

    [Fact]
    public void The_go_board_loses_captured_stones_at_once_and_an_old_game_with_time()
    {
        var ann = World.AddPlayer("Ann");
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        var cells = new PlazaBoard(PlazaMap.Load(1)!, PlazaMap.GoID, null).Cells.ToList();
        var middle = cells[cells.Count / 2];
        StCellCoord[] sides = [(-1, 0), (1, 0), (0, -1), (0, 1)];
        // The white stone comes first and the four black ones close in on it from each side. The
        // last of them captures it, which leaves four black and no white.
        foreach (var (place, colour) in sides.Select(side => (middle + side, PlazaMap.Black)).Prepend((middle, PlazaMap.White)))
            ann.Send(new CSPlazaAction
            {
                action = new() { type = PlazaActionType.PAT_ACT, data = PlazaMap.GoID | colour, pos_x = place.Center.X, pos_y = place.Center.Y },
            });
        Assert.Equal((4, 0), Stones(minutesAway: 9));
        // Nine minutes and two more make eleven since the last stone, and the board is cleared. So
        // Ann's visit in between, without a move, doesn't start the time anew.
        Assert.Equal((0, 0), Stones(minutesAway: 2));

        (int Black, int White) Stones(int minutesAway)
        {
            // Ann leaves, and a second passes so that this is done before the clock jumps. She
            // then logs in again and reads the board from the reply to her join.
            ann.Succeed<SCPlazaQuit>(new CSPlazaQuit());
            World.Run(1);
            World.MoveClock(TimeSpan.FromMinutes(minutesAway));
            ann.Login(ann.OpenId);
            var words = ann.Succeed<SCPlazaJoin>(new CSPlazaJoin()).boards.Find(static board => board.type == PlazaMap.GoID)!.data;
            var board = new PlazaBoard(PlazaMap.Load(1)!, PlazaMap.GoID, words);
            return (board.Count(PlazaMap.Black), board.Count(PlazaMap.White));
        }
    }

    [Fact]
    public void A_stroller_who_cannot_play_leaves_the_next_stone_to_the_person()
    {
        var ann = World.AddPlayer("Ann");
        ann.Succeed<SCPlazaJoin>(new CSPlazaJoin());
        // No time passes between these calls, so the stroller can't answer before the position is
        // complete.
        Put(25, 9, PlazaMap.Black);
        // Only black can close in the stones that remain.
        Put(23, 9, PlazaMap.Flip);
        Put(25, 9, PlazaMap.Flip);
        Put(23, 10, PlazaMap.Empty);
        Put(24, 10, PlazaMap.Empty);
        World.Run(15);
        var stones = ann.Inbox.OfType<SCPlazaUpdate>().SelectMany(static update => update.boards).Last().data;
        var board = new PlazaBoard(PlazaMap.Load(1)!, PlazaMap.CheckerID, stones);
        // Row 9 holds white, black, white in columns 23 to 25. White can't enclose the black
        // stone, so the turn goes back to black and the counts stay at one and two.
        Assert.Equal((PlazaMap.Black, 1, 2), (board.Turn, board.Count(PlazaMap.Black), board.Count(PlazaMap.White)));

        void Put(int x, int y, int value)
        {
            // Ann walks to the cell before she acts on it. Adding a half leads to the middle of
            // the cell.
            foreach (var (type, data) in new[] { (PlazaActionType.PAT_MOVE, 0), (PlazaActionType.PAT_ACT, PlazaMap.CheckerID | value) })
                ann.Send(new CSPlazaAction { action = new() { type = type, data = data, pos_x = x + 0.5f, pos_y = y + 0.5f } });
        }
    }

    [Fact]
    public void A_stroller_without_a_sensible_move_at_the_go_board_passes()
    {
        var ann = World.AddPlayer("Ann");
        var map = PlazaMap.Load(1)!;
        var plaza = ann.Succeed<SCPlazaJoin>(new CSPlazaJoin()).plaza_id;
        // A board made from null is empty. It serves here to build the position that is then
        // stored for the plaza.
        var board = new PlazaBoard(map, PlazaMap.GoID, null);
        var cells = board.Cells.ToList();
        // Only two single cells and the one for the last stone are free.
        foreach (var cell in cells.Where(cell => cell != cells[0] && cell != cells[^1] && cell != cells[cells.Count / 2]))
            board.Place(cell, PlazaMap.Black);
        // Saving the board directly spares the test from playing all these stones, and the
        // server's own rules for a move aren't asked.
        World.Server.Run(call => call.Data.Get<PlazaBoards>(plaza).Save(board, call.Now));
        var place = cells[cells.Count / 2].Center;
        foreach (var (type, data) in new[] { (PlazaActionType.PAT_MOVE, 0), (PlazaActionType.PAT_ACT, PlazaMap.GoID | PlazaMap.Black) })
            ann.Send(new CSPlazaAction { action = new() { type = type, data = data, pos_x = place.X, pos_y = place.Y } });
        World.Run(5);
        board = new PlazaBoard(map, PlazaMap.GoID, ann.Inbox.OfType<SCPlazaUpdate>().SelectMany(static update => update.boards).Last().data);
        // A pass gives the turn back without a stone: there is no white on the board, and the last
        // move is still Ann's in the middle.
        Assert.Equal((PlazaMap.Black, 0, cells[cells.Count / 2]), (board.Turn, board.Count(PlazaMap.White), board.Last));
    }

    /// <summary>
    /// Without a receiver, to_open_id stays null, as for party and megaphone lines. The sender's
    /// name is left out, since the server fills it in.
    /// </summary>
    private static CSChatMessage Line(ChatType type, string text, ProtocolClient? to = null) =>
        new() { chat_type = type, to_open_id = to?.OpenId, chat_msg = new() { msg = text } };
}
