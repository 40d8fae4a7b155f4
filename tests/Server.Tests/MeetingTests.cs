/*
 * Checks which searches lead to the same match, depending on time, friendship, parties and missed
 * matches. The constructor adds three players and picks a team mode that is open at that moment,
 * and the tests then vary who searches when. Search returns the server's reply, with its estimate
 * and the seconds a player is kept apart, while Offers waits for the matches and returns their
 * ids, so that one distinct id means that the players met. Offers and Leave empty the inboxes,
 * which lets a test go through several matches without reading old messages.
 */
using Kiv.Tables.Match;
using static Kiv.Protocol.GameMode;

namespace Kiv.Server.Tests;

/// <summary>Who meets whom in a search. Ann, Ben and Cid are strangers, unless a test makes them friends.</summary>
public sealed class MeetingTests : ServerTest
{
    private readonly ProtocolClient _ann, _ben, _cid;

    /// <summary>A mode with teams and places for all three.</summary>
    private readonly GameMode _mode;

    /// <summary>
    /// xUnit creates a new instance for each test, so no test sees the players or absences of
    /// another. The mode is chosen at the current time, and a test that moves the clock to another
    /// turn cannot rely on it being open.
    /// </summary>
    public MeetingTests()
    {
        (_ann, _ben, _cid) = (Add("Ann"), Add("Ben"), Add("Cid"));
        _mode = World.Server.Run(static call => Schedule.Groups.Select(group => Schedule.ModeOf(group, call.Now)!.Value)
            .First(static mode => mode.PlayerCount() > 3 && !mode.IsIndividualMatch()));
    }

    private ProtocolClient[] Everybody => [_ann, _ben, _cid];

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Strangers_who_press_play_within_five_seconds_play_together(bool isRandom)
    {
        // The searches start at 0, 2 and 4 seconds, so the last one still falls within five
        // seconds of the first.
        foreach (var player in Everybody)
        {
            Search(player, isRandom);
            World.Run(2);
        }
        Assert.Single(Offers(Everybody).Distinct());
    }

    [Fact]
    public void Players_meet_even_if_a_turn_of_the_modes_ends_between_their_searches()
    {
        const int Turn = Schedule.TurnSeconds;
        foreach (var group in Schedule.Groups)
        {
            // Moves to the last second of the current turn. If 10 seconds of it have gone, the
            // step is Turn - 11, and if the last second has already begun, it is 0.
            World.MoveClock(TimeSpan.FromSeconds(Turn - 1 - World.Server.Run(static call => call.Now) % Turn));
            var modes = new HashSet<GameMode>();
            foreach (var player in new[] { _ann, _ben })
            {
                modes.Add(player.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = group }).game_mode);
                // After Ann's search these two seconds cross the end of the turn, so Ben asks in
                // the next one. He must still get the mode that Ann got.
                World.Run(2);
            }
            Assert.Single(modes);
            Assert.Single(Offers(_ann, _ben).Distinct());
            // Both searches are cancelled and given a second to end, so that the next group does
            // not find them still open.
            _ann.Send(new CSCancelJoinMatch());
            _ben.Send(new CSCancelJoinMatch());
            World.Run(1);
        }
    }

    [Theory]
    [InlineData(false, false)]
    [InlineData(false, true)]
    [InlineData(true, false)]
    [InlineData(true, true)]
    public void A_party_and_a_single_player_meet_no_matter_who_presses_play_first(bool isPartyFirst, bool isRandom)
    {
        // The invitation, its arrival, the answer and the update are awaited in this order. Only
        // then is the party complete and able to search.
        FormParty(_ann, _ben.OpenId);
        _ben.Take<SCPairingReceiveInvitation>();
        _ben.Send(new CSPairingAnswer { inviter_id = _ann.OpenId });
        _ann.Take<SCPairingUpdate>();
        Action party = () => SearchAsParty(_ann, isRandom), single = () => Search(_cid, isRandom);
        // The second search comes four seconds after the first, whichever of the two is made
        // first.
        foreach (var pressPlay in isPartyFirst ? new[] { party, single } : [single, party])
        {
            pressPlay();
            World.Run(4);
        }
        Assert.Single(Offers(Everybody).Distinct());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_player_who_has_left_matches_against_the_computer_still_meets_the_others(bool isRandom)
    {
        // Ben leaves two matches, as many as it takes for missed ones to keep a player apart, but
        // these were against the computer and must not count.
        for (var match = 0; match < 2; match++)
        {
            _ben.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = GM_AI_EASY });
            Leave(_ben);
        }
        foreach (var player in Everybody)
            Assert.Equal(0u, Search(player, isRandom).seconds_apart);
        Assert.Single(Offers(Everybody).Distinct());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void Players_who_have_all_missed_a_match_meet_in_the_next_one(bool isRandom)
    {
        foreach (var player in Everybody)
            Search(player, isRandom);
        Assert.Single(Offers(Everybody).Distinct());
        // Nobody answers, so the match lapses and each player has missed one. Offers has emptied
        // the inboxes, so the second call can only see the new match.
        World.Run(15.1);
        foreach (var player in Everybody)
            Search(player, isRandom);
        Assert.Single(Offers(Everybody).Distinct());
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_player_who_does_not_answer_is_absent_unless_the_line_was_lost(bool isLost)
    {
        // Ben starts with one absence on record. One more would keep him apart, so his next reply
        // shows whether the missed answer was counted.
        World.Server.Run(call => Absences.Note(call.Find(_ben.OpenId)!));
        Search(_ann);
        Search(_ben);
        // Ben has the offer before the line is cut, so what is missing is his answer and not the
        // offer.
        _ben.Take<SCMatchConfirm>();
        if (isLost)
        {
            World.Network.Cut();
            World.Run(0.5);
            // Only Ann comes back at once, to confirm and to go on to the room. Ben stays away
            // until the match has gone on without him.
            _ann.Session.Reconnect();
        }
        _ann.Send(new CSMatchConfirm());
        _ann.Take<SCMatchRoomJoined>();
        _ben.Session.Reconnect();
        Assert.Equal(!isLost, Search(_ben).seconds_apart > 0);
    }

    [Fact]
    public void A_player_who_lets_others_wait_again_and_again_is_kept_apart_from_strangers_and_knows_for_how_long()
    {
        Befriend(_ben, _cid);
        // In each round Ann accepts and Ben stays silent. Both replies are 0 in the second round
        // too, so one absence has no effect yet, and leaving the room has not counted against Ann.
        for (var absence = 0; absence < 2; absence++)
        {
            Assert.Equal(0u, Search(_ann).seconds_apart);
            Assert.Equal(0u, Search(_ben).seconds_apart);
            _ann.Take<SCMatchConfirm>();
            _ann.Send(new CSMatchConfirm());
            _ann.Take<SCMatchRoomJoined>();
            Leave(_ann);
        }
        // The second absence has just been noted, so nearly the whole minute is left.
        Assert.InRange(Search(_ben).seconds_apart, 50u, 60u);
        Search(_ann);
        Assert.Distinct(Offers(_ann, _ben));
        World.Run(15);

        // A party with a computer player is no company, but a friend is. With a friend, Ben also meets strangers.
        FormParty(_ben, $"{ComputerAccount.Prefix}08");
        _ben.Take<SCPairingUpdate>();
        Assert.InRange(SearchAsParty(_ben).seconds_apart, 1u, 60u);
        _ben.Send(new CSPairingCancelMatch());
        _ben.Send(new CSPairingQuit());
        // Cid is Ben's friend and is already searching when Ben asks, so Ben's reply is 0 although
        // his time apart has not been lifted.
        Search(_cid);
        Assert.Equal(0u, Search(_ben).seconds_apart);
        Search(_ann);
        Assert.Single(Offers(Everybody).Distinct());
    }

    [Fact]
    public void A_player_alone_on_the_server_is_offered_a_match_at_once_and_lets_nobody_wait()
    {
        foreach (var other in new[] { _ben, _cid })
            other.Send(new CSLogout());
        World.Run(1);
        // Ann lets each offer lapse. Two missed matches would normally keep her apart, but the
        // third reply must still say 0, because nobody else was waiting.
        for (var offer = 0; offer < 3; offer++)
        {
            Assert.Equal((1u, 0u), Search(_ann, true) is var reply ? (reply.estimated, reply.seconds_apart) : default);
            World.Run(2.5);
            // The same match may send several confirm messages, so matches are counted by id.
            Assert.Single(_ann.Inbox.OfType<SCMatchConfirm>().DistinctBy(static confirm => confirm.match_id));
            World.Run(15);
            _ann.Inbox.Clear();
        }
    }

    [Fact]
    public void A_newcomer_whom_a_guide_leads_to_play_meets_the_others()
    {
        _ben.Send(new CSLogout());
        var guide = new CSTutorialLog { tutorial_id = 82, state = TutorialState.TUTORIAL_START };
        // Ask waits for the reply, so the message has been handled before the same object is
        // changed to TUTORIAL_QUIT and sent again.
        _cid.Ask<SCTutorialLog>(guide);
        Search(_ann);
        World.Run(4);
        guide.state = TutorialState.TUTORIAL_QUIT;
        _cid.Send(guide);
        Search(_cid);
        Assert.Single(Offers(_ann, _cid).Distinct());
    }

    [Fact]
    public void Nobody_waits_for_a_player_whose_connection_is_lost()
    {
        _cid.Send(new CSLogout());
        // Dan gets a line of his own, so that it can go down without cutting off the others.
        var line = new MemoryNetwork.Line(World.Network);
        World.AddPlayer("Dan", line: line);
        _ben.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = GM_AI_EASY });
        // Ben is in a match against the computer, which leaves Dan as the one who could still
        // join. The estimate falls from 5 to 2 once Dan's line has been down for 11 seconds.
        Assert.Equal(5u, Search(_ann).estimated);
        _ann.Send(new CSCancelJoinMatch());
        line.IsDown = true;
        World.Run(11);
        Assert.Equal(2u, Search(_ann).estimated);
    }

    [Fact]
    public void The_first_player_is_not_left_alone_in_a_mode_for_two()
    {
        // Goes forward turn by turn until the first ranked group offers a mode for two. The loop
        // relies on the schedule having such a turn.
        while (Mode(Schedule.RankedGroups[0]).PlayerCount() != 2)
            World.MoveClock(TimeSpan.FromSeconds(Schedule.TurnSeconds));
        _ann.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = Schedule.RankedGroups[0] });
        World.Run(1.5);
        // Ben searches 1.5 seconds after Ann and Cid at 3.4 seconds. Both would take any mode, so
        // Ben must fill Ann's only free place instead of being matched with Cid.
        Search(_ben, true);
        World.Run(1.9);
        Search(_cid, true);
        Assert.Single(Offers(_ann, _ben).Distinct());
    }

    [Fact]
    public void A_player_in_another_match_stops_no_start()
    {
        _cid.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = GM_AI_EASY });
        _cid.Take<SCMatchStart>();
        // The order of Cid's running match serves below as the template for a second match with
        // Ben in it.
        var other = With(_cid, static account => Matches.OrderOf(account)!);

        Search(_ann);
        Search(_ben);
        // The island is set so that its next step would enter a stage. That request has to be
        // refused while Ben is searching.
        With(_ben, static account => account.Get<TreasureIsland>().NextAction = TreasureActionType.TIAT_ENTER_STAGE);
        Assert.Equal(EC_GAME_MATCH_ALREADY_REQUESTED, _ben.Ask<SCTreasureIslandEnterLand>(new CSTreasureIslandEnterLand()).result);
        // The ids are not needed here. The call waits until both players have an offer.
        Offers(_ann, _ben);
        _ann.Send(new CSMatchConfirm());
        _ben.Send(new CSMatchConfirm());
        var room = _ann.Take<SCMatchRoomJoined>();
        // No request leads into a second match from here.
        List<MatchSeat> seats = [.. other.Seats.Select(seat => seat.IsBot ? seat : seat with { OpenId = _ben.OpenId })];
        // Starts the copied match with Ben in Cid's seat while his room with Ann is still waiting,
        // so he is already playing when that room is due to start.
        World.Server.Run(call => Matches.Start(call, other with { Seats = seats }));
        World.Run(25);
        var started = _ann.Take<SCMatchStart>().user_to_slot.ConvertAll(static slot => slot.open_id);
        // The match starts with as many players as the room had, so Ben's place has been filled
        // and not dropped.
        Assert.Equal(room.users.Count, started.Count);
        Assert.DoesNotContain(_ben.OpenId, started);
    }

    [Fact]
    public void No_mode_comes_too_often_for_somebody_who_always_plays_at_the_same_hour()
    {
        const int TurnsADay = 24 * 60 * 60 / Schedule.TurnSeconds, Days = 365;
        for (var turn = 0; turn < TurnsADay; turn++)
        {
            // For one turn of the day, goes through that same turn on 365 days and adds up how
            // often each mode would come if the player chose evenly among the open groups. OfType
            // drops groups without a mode. With four groups open, a mode gets 0.25 for that day,
            // so being open on 219 days gives 219 * 0.25 / 365 = 0.15, which is the limit.
            var shares = Enumerable.Range(0, Days).Select(day => (day * TurnsADay + turn) * (long)Schedule.TurnSeconds)
                .Select(static time => Schedule.RankedGroups.Select(group => Schedule.ModeOf(group, time)).OfType<GameMode>().ToList())
                .SelectMany(static open => open.Select(mode => (Mode: mode, Chance: 1.0 / open.Count)))
                .GroupBy(static draw => draw.Mode, static (mode, draws) => draws.Sum(static draw => draw.Chance) / Days);
            Assert.InRange(shares.Max(), 0, 0.15);
        }
    }

    private GameMode Mode(GameMode group) => World.Server.Run(call => Schedule.ModeOf(group, call.Now)!.Value);

    /// <summary>
    /// Follows in both directions, through requests as a real client would send them.
    /// </summary>
    private static void Befriend(ProtocolClient one, ProtocolClient other)
    {
        one.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = other.OpenId });
        other.Succeed<SCFollowUser>(new CSFollowUser { follow_open_id = one.OpenId });
    }

    /// <summary>
    /// Only sends the invitation. A human guest still has to answer it before the party is
    /// complete.
    /// </summary>
    private static void FormParty(ProtocolClient leader, string openId) => leader.Succeed<SCPairingInvite>(new CSPairingInvite { invitee_id = openId });

    private ProtocolClient Add(string name) => World.AddPlayer(name, static account => account.AtLevel(12));

    private SCJoinMatch Search(ProtocolClient player, bool isRandom = false) =>
        player.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = isRandom ? GM_21_RANDOM_MODE : _mode });

    private SCPairingJoinMatch SearchAsParty(ProtocolClient leader, bool isRandom = false) =>
        leader.Succeed<SCPairingJoinMatch>(new CSPairingJoinMatch { game_mode = isRandom ? GM_21_RANDOM_MODE : _mode });

    /// <summary>The matches that were found for these players.</summary>
    private List<string> Offers(params ProtocolClient[] players)
    {
        // Waits until each player has an offer before any is read. The last one counts, as a match
        // may send several, and the ids come back in the order of the players.
        foreach (var player in players)
            player.Until(() => player.Inbox.Exists(static message => message is SCMatchConfirm));
        var offers = players.Select(static player => player.Inbox.OfType<SCMatchConfirm>().Last().match_id).ToList();
        foreach (var player in players)
            player.Inbox.Clear();
        return offers;
    }

    /// <summary>Leaves the running match, or the room before it.</summary>
    private static void Leave(ProtocolClient player)
    {
        // The player must have entered the match or its room before quitting, and must be back
        // outside before the next search.
        player.Until(() => player.Flavor == "pvp");
        player.Send(new CSQuitMatch());
        player.Until(() => player.Flavor == "game");
        player.Inbox.Clear();
    }
}
