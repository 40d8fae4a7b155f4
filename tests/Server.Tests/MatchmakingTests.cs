/*
 * Checks matchmaking from the first search to the joined room, as players see it in their protocol
 * messages. Most tests add players to the World, send a search, let some seconds run, and then
 * read offers, updates and rooms from each player's inbox. Some raise MatchFound themselves to
 * reach the room without a search, and others only read the schedule and the tables. Results
 * depend on the seconds between the steps, so the lengths given to World.Run and the order of the
 * requests are part of what is tested.
 */
using Kiv.Simulation.Referee;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;
using Kiv.Tables.Texts;
using static Kiv.Protocol.GameMode;
using static Kiv.Protocol.MatchConfirmType;

namespace Kiv.Server.Tests;

public sealed class MatchmakingTests : ServerTest
{
    [Fact]
    public void People_who_search_at_the_same_time_meet_and_bots_take_the_other_places()
    {
        var (ann, ben, cid) = (Searching("Ann", GM_21_RANDOM_MODE), Searching("Ben", GM_21_SURVIVAL_MODE), Searching("Cid", GM_21_EXPERIMENTAL_MODE));
        World.Run(2.1);

        var (forAnn, forBen) = (ann.Take<SCMatchConfirm>(), ben.Take<SCMatchConfirm>());
        Assert.Equal(forAnn.match_id, forBen.match_id);
        Assert.NotEqual(forAnn.match_id, cid.Take<SCMatchConfirm>().match_id);
        // Ann's offer still names the random mode she asked for, while Ben's names the mode to be
        // played. She learns the real mode only from the final message, which is compared with his
        // offer below.
        Assert.Equal(GM_21_RANDOM_MODE, forAnn.game_mode);
        // Counting distinct ids shows both that all places are filled and that no id takes two of
        // them.
        Assert.Equal(forBen.game_mode.PlayerCount(), forBen.info.DistinctBy(member => member.open_id).Count());

        ann.Send(new CSMatchConfirm());
        // Ben puts his answer off, so it counts only after five seconds. After 4 seconds the match
        // is still being updated, and after 4 + 1.5 = 5.5 seconds it is done.
        ben.Send(new CSMatchConfirm { deferred = true });
        World.Run(4);
        Assert.Equal(MCT_UPDATE, LastOf(ann).type);
        World.Run(1.5);
        Assert.Equal((MCT_DONE, forBen.game_mode), (LastOf(ann).type, LastOf(ann).game_mode));
    }

    [Fact]
    public void No_two_groups_offer_the_same_game_at_once()
    {
        // The schedule is a function of group and time, so this needs no players and no running
        // clock: turn 3 is simply second 3 * TurnSeconds.
        for (var turn = 0; turn < 2400; turn++)
        {
            var modes = Schedule.Groups.Select(group => GameModesTable.GetTableRow((int)Schedule.ModeOf(group, turn * Schedule.TurnSeconds)!)!);
            // Two modes count as the same game if their winning rules have the same text, even if
            // their ids differ.
            var rules = modes.Select(static mode => I18N.Get(mode.WinningRuleMsg)).ToList();
            // The lists are equal only if Distinct has dropped nothing. For the rules A, B, A it
            // gives A, B, and the test fails.
            Assert.Equal(rules.Distinct(), rules);
        }
    }

    /// <summary>In each turn of a week, players of all levels who press Play together get the same mode, and one match if it has places for them.</summary>
    [Fact]
    public void Friends_of_any_level_meet_at_every_hour()
    {
        // A week has 604800 seconds, so this is 604800 / TurnSeconds.
        const int Turns = 7 * 24 * 60 * 60 / Schedule.TurnSeconds;
        ProtocolClient[] friends = [.. new[] { 2, 5, 12 }.Select(level => World.AddPlayer($"Level{level}", account => account.AtLevel(level)))];
        // They leave each room at once. Strangers would soon be kept apart for this.
        foreach (var friend in friends)
            World.Server.Run(call => call.Find(friend.OpenId)!.Get<Circle>().Followed.AddRange(friends.Except([friend]).Select(static other => other.OpenId)));
        var modes = new HashSet<GameMode>();
        for (var turn = 0; turn < Turns; turn++, World.MoveClock(TimeSpan.FromSeconds(Schedule.TurnSeconds)))
        {
            foreach (var group in Schedule.Groups)
            {
                // ToList sends each request once, at this point. A lazy query would ask again each
                // time it is enumerated.
                var asked = friends.Select(friend => friend.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = group }).game_mode).ToList();
                var mode = Assert.Single(asked.Distinct());
                modes.Add(mode);
                // All offers are read before anybody confirms, and all friends confirm before a
                // room is awaited. Waiting for one friend's room first could mean waiting for
                // answers that the others have not yet sent.
                var offers = friends.Select(static friend => friend.Take<SCMatchConfirm>().match_id).ToList();
                foreach (var friend in friends)
                    friend.Send(new CSMatchConfirm());
                var rooms = friends.Select(static friend => friend.Take<SCMatchRoomJoined>().match_id).ToList();
                // A mode for two cannot hold three friends, so for such a mode only the equal
                // answers above are required.
                if (mode.PlayerCount() >= friends.Length)
                    Assert.Equal((1, 1), (offers.Distinct().Count(), rooms.Distinct().Count()));
                foreach (var friend in friends)
                {
                    // Waiting for "pvp" before quitting and for "game" after it makes sure that
                    // the next search starts outside a match. The inbox is emptied so that no
                    // offer or room of this round is read in the next one.
                    friend.Until(() => friend.Flavor == "pvp");
                    friend.Send(new CSQuitMatch());
                    friend.Until(() => friend.Flavor == "game");
                    friend.Inbox.Clear();
                }
            }
        }
        Assert.True(modes.Count > 12, $"only {modes.Count} modes have had their turn");
    }

    [Fact]
    public void A_player_alone_gets_the_same_turns_and_finds_all_other_modes_open()
    {
        World.Server.Options.ServesOnePlayer = true;
        var player = World.AddPlayer("Ann");
        foreach (var group in Schedule.Groups)
        {
            // The expected mode comes from the same schedule that serves many players, which shows
            // that the option leaves the turns as they are.
            var turn = Schedule.ModeOf(group, World.Server.Run(static call => call.Now));
            Assert.Equal(turn, player.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = group }).game_mode);
            // One player asks for all groups in succession, so each search is ended, and its end
            // awaited, before the next begins.
            player.Ask<SCMatchJoinFailure>(new CSCancelJoinMatch());
        }
        var open = player.Ask<SCMatchSchedule>(new CSMatchSchedule()).schedules[0].modes;
        // Except keeps those of the five modes that are not listed as open. An empty rest means
        // that all five are there, and further open modes do not matter.
        Assert.Empty(new[] { GM_21_STANDARD_3V3, GM_21_BOUNTY_3V3, GM_21_INDIV_SURVIVAL_16, GM_WORM, GM_SCORING_INDIV }.Except(open));
    }

    /// <summary>No map may come twice in a row, so each mode needs at least two.</summary>
    [Fact]
    public void Every_mode_has_a_choice_of_boards()
    {
        // Only modes that a search through a group can lead to are checked: active ones of a
        // scheduled group that are not played against the computer.
        var modes = GameModesTable.Get()!.Rows
            .Where(mode => mode.Active && Schedule.Groups.Contains((GameMode)mode.ModeGroup) && !((GameMode)mode.ID).IsAgainstComputer()).ToList();
        // Assert.All passes on an empty list, so without this line a filter that matches nothing
        // would go unnoticed.
        Assert.NotEmpty(modes);
        Assert.All(modes, mode => Assert.True(MapsTable.Get()!.Rows.Count(map => map.EnableGameMode.Contains(mode.ID)) > 1, $"mode {mode.ID}"));
    }

    [Fact]
    public void Friends_who_press_play_seconds_apart_meet_in_one_team()
    {
        var (cid, dan) = (World.AddPlayer("Cid"), World.AddPlayer("Dan"));
        // Each follows the other. The follows are written straight into the accounts, before
        // either player searches.
        World.Server.Run(call =>
        {
            call.Find(cid.OpenId)!.Get<Circle>().Followed.Add(dan.OpenId);
            call.Find(dan.OpenId)!.Get<Circle>().Followed.Add(cid.OpenId);
        });
        // Cid searches at 0 seconds, Dan at about 4, and both confirm at about 8. Cid's search
        // must therefore still be open to a friend after four seconds.
        foreach (var player in new[] { cid, dan })
        {
            player.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = GM_21_EXPERIMENTAL_MODE });
            World.Run(4);
        }
        cid.Send(new CSMatchConfirm());
        dan.Send(new CSMatchConfirm());
        World.Run(2);

        // The room also holds other users, so the two friends are picked out by id before their
        // teams are compared.
        var people = cid.Take<SCMatchRoomJoined>().users.FindAll(user => user.platform_id == cid.OpenId || user.platform_id == dan.OpenId);
        Assert.Equal(2, people.Count);
        Assert.Equal(people[0].team, people[1].team);
    }

    [Fact]
    public void A_random_match_is_none_of_the_two_modes_played_last_and_as_many_play_as_were_found()
    {
        // Holds at most two matches, the newest first. It starts with one entry that has no mode
        // set.
        List<PbMatchHistory> last = [new()];
        for (var round = 0; round < 12; round++)
        {
            // Each round uses a new player who is given the history so far, so nothing but that
            // history carries over from earlier rounds.
            var player = World.AddPlayer($"Ann{round}", account => account.Get<MatchRecords>().History.AddRange(last));
            player.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = GM_21_RANDOM_MODE });
            // The pattern "is var offer" matches whatever Take returns. It only gives the message
            // a name, so that two of its fields can be compared in one expression.
            Assert.Equal((MCT_INITIAL, GM_21_RANDOM_MODE), player.Take<SCMatchConfirm>() is var offer ? (offer.type, offer.game_mode) : default);
            player.Send(new CSMatchConfirm());
            World.Run(2);
            var found = LastOf(player);
            Assert.Equal(MCT_DONE, found.type);
            var mode = GameModesTable.GetTableRow((int)found.game_mode)!;
            // The comparison is by IsSameGame and not by id, so a variant of a recent game is
            // refused as well.
            Assert.DoesNotContain(last, match => mode.IsSameGame(GameModesTable.GetTableRow((int)match.game_mode)));
            var room = player.Take<SCMatchRoomJoined>();
            // The room must have as many users as the final message listed, and its match type
            // must be the one that the rules give for that number of players.
            Assert.Equal((found.info.Count, ModeRules.Get(found.game_mode, found.info.Count).MatchType), (room.users.Count, room.scoring_match_type));
            // Puts the new mode in front and keeps one older entry: after modes A, B and C the
            // list is C, B, and A may come again.
            last = [new() { game_mode = found.game_mode }, .. last.Take(1)];
        }
    }

    /// <summary>
    /// The lower limit is two levels below the player: level 3 allows 1 to 5, level 50 allows 48 to
    /// 50, and level 1 allows -1 to 3. The upper limit is given for each case.
    /// </summary>
    [Theory]
    [InlineData(GM_21_INDIV_SURVIVAL_16, 16, 3, 5)]
    [InlineData(GM_21_INDIV_SURVIVAL_16, 16, 50, 50)]
    [InlineData(GM_21_BOUNTY_3V3, 6, 1, 3)]
    public void Rivals_have_about_the_same_level(GameMode mode, int count, int level, int highest)
    {
        var player = World.AddPlayer("Ann", account => account.AtLevel(level));
        // Raising the event with one player skips search and confirmation, so all other places are
        // left for the server to fill.
        World.Server.Run(call => call.Raise(new MatchFound((int)mode, [new(player.OpenId, 0)], 0)));
        var users = player.Take<SCMatchRoomJoined>().users;
        Assert.Equal(count, users.Count);
        Assert.All(users, user => Assert.InRange(user.user_level, level - 2, highest));
    }

    [Fact]
    public void A_computer_partner_brings_no_skill_that_the_mode_forbids()
    {
        for (var round = 0; round < 10; round++)
        {
            var player = World.AddPlayer($"Ann{round}");
            World.Server.Run(call => call.Raise(new MatchFound((int)GM_ZOREVURO_COOP, [new(player.OpenId, 0)], 0)));
            // Single also demands that there is exactly one partner. The super skill is kept apart
            // from the other skills, so it is appended to be checked too.
            var skills = player.Take<SCMatchRoomJoined>().users.Single(user => user.platform_id != player.OpenId).skills;
            Assert.All(skills.skills.Append(skills.super_skill), static id => Assert.False(GM_ZOREVURO_COOP.Bans(SkillTable.GetTableRow(id))));
        }
    }

    [Fact]
    public void Nobody_comes_again_in_the_next_match()
    {
        // One history serves all rounds and grows by the others of each match, so the fifth player
        // arrives with the names from four matches.
        PbMatchHistory history = new();
        for (var round = 0; round < 5; round++)
        {
            var player = World.AddPlayer($"Ann{round}", account => account.Get<MatchRecords>().History.Add(history));
            World.Server.Run(call => call.Raise(new MatchFound((int)GM_21_BOUNTY_3V3, [new(player.OpenId, 0)], 0)));
            history.enemy_snapshots.AddRange(player.Take<SCMatchRoomJoined>().users.Where(user => user.platform_id != player.OpenId)
                .Select(static user => new PbMatchHistory.PbSnapshot { nickname = user.nickname }));
        }
        // Five rounds with 6 - 1 = 5 others each give 25 names. The count makes sure that the
        // check for duplicates does not pass on a short list.
        Assert.Equal(25, history.enemy_snapshots.Count);
        Assert.Distinct(history.enemy_snapshots.Select(static other => other.nickname));
    }

    [Fact]
    public void The_others_go_on_without_a_silent_player()
    {
        var (ann, ben) = (Searching("Ann", GM_21_CASUAL_MODE), Searching("Ben", GM_21_CASUAL_MODE));
        World.Run(2.1);
        ann.Send(new CSMatchConfirm());
        // Ben never answers. These 15.1 seconds outlast the wait for him, after which Ann's match
        // goes on and his search has failed.
        World.Run(15.1);

        Assert.Equal((MCT_DONE, MCT_FAILED), (LastOf(ann).type, LastOf(ben).type));
        Assert.DoesNotContain(ann.Take<SCMatchRoomJoined>().users, user => user.platform_id == ben.OpenId);
        // The refusal to cancel shows that Ben's search is over and was not silently started
        // again.
        Assert.Equal(EC_GAME_MATCH_NOT_REQUESTED, ben.Ask<SCMatchJoinFailure>(new CSCancelJoinMatch()).error_code);
    }

    [Fact]
    public void The_match_does_not_wait_for_a_player_who_logs_out()
    {
        var (ann, ben) = (Searching("Ann", GM_21_CASUAL_MODE), Searching("Ben", GM_21_CASUAL_MODE));
        World.Run(2.1);
        // The deferred answer is still pending when Ben logs out. Ann's match has to be done
        // within 2 seconds, well before that answer would count.
        ben.Send(new CSMatchConfirm { deferred = true });
        ben.Send(new CSLogout());
        ann.Send(new CSMatchConfirm());
        World.Run(2);

        Assert.Equal(MCT_DONE, LastOf(ann).type);
        // The answer that Ben has put off takes effect after five seconds.
        var cid = Searching("Cid", GM_21_CASUAL_MODE);
        // With the 2 seconds above, these 4 pass the moment at which Ben's answer takes effect.
        // Cid has not confirmed, so the latest message must still be an update and not an end.
        World.Run(4);
        Assert.Equal(MCT_UPDATE, LastOf(cid).type);
    }

    [Fact]
    public void A_player_who_has_accepted_is_not_blamed_for_a_silent_partner()
    {
        var (ann, ben) = (World.AddPlayer("Ann"), World.AddPlayer("Ben"));
        // Ann confirms both times and Ben neither time, so the two matches of their party fail
        // through him alone.
        for (var search = 0; search < 2; search++)
        {
            ann.Succeed<SCPairingJoinMatch>(new CSPairingJoinMatch { game_mode = GM_21_RANDOM_MODE });
            World.Run(2.1);
            ann.Send(new CSMatchConfirm());
            World.Run(15.1);
            Assert.Equal(MCT_FAILED, LastOf(ann).type);
        }
        // Now both search singly beside Cid, a stranger. Ann has to get Cid's match and Ben a
        // different one, so only Ben bears the consequence of the missed matches.
        foreach (var player in new[] { ann, ben })
            player.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = GM_21_RANDOM_MODE });
        var cid = Searching("Cid", GM_21_RANDOM_MODE);
        World.Run(2.1);
        Assert.Equal(LastOf(cid).match_id, LastOf(ann).match_id);
        Assert.NotEqual(LastOf(cid).match_id, LastOf(ben).match_id);
    }

    [Theory]
    [InlineData(GM_CLOVER_CUSTOM, 100, EC_GAME_GAME_MODE_NOT_OPEN)]
    [InlineData((GameMode)77777, 100, EC_GAME_GAME_MODE_NOT_OPEN)]
    [InlineData(GM_21_REVIVAL_MODE, 69, EC_REPORT_ABUSE_BLOCKED_GAMEMODE)]
    [InlineData(GM_21_RANDOM_MODE, 49, EC_REPORT_ABUSE_BLOCKED_GAMEMODE)]
    public void A_refused_search_gets_its_reply_and_then_the_reason(GameMode mode, int credit, ErrorCode reason)
    {
        var ann = World.AddPlayer("Ann", account => account.Profile.CreditPoint = credit);
        // Ask waits for the normal reply, which must come even though the search is refused. The
        // reason follows as a message of its own.
        ann.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = mode });

        Assert.Equal(reason, ann.Take<SCMatchJoinFailure>().error_code);
        Assert.False(World.Server.Run(call => Matchmaker.IsSearching(call.Find(ann.OpenId)!)));
    }

    [Fact]
    public void A_party_stays_together_and_either_member_can_cancel()
    {
        var (ann, ben) = (World.AddPlayer("Ann"), World.AddPlayer("Ben"));
        var search = new CSPairingJoinMatch { game_mode = GM_21_RANDOM_MODE };
        // Ben is the second member, and his attempt to start the search is refused. When Ann
        // starts it, he receives the success message without having asked.
        Assert.Equal(EC_GAME_MATCH_FAIL_MATCHING, ben.Ask<SCPairingJoinMatch>(search).result);
        ann.Succeed<SCPairingJoinMatch>(search);
        Assert.Equal(EC_OK, ben.Take<SCPairingJoinMatch>().result);
        World.Run(2.1);
        // Both members head the list, in the order in which the party names them.
        Assert.Equal([ann.OpenId, ben.OpenId], ben.Take<SCMatchConfirm>().info.Take(2).Select(member => member.open_id));

        ben.Send(new CSPairingCancelMatch());
        Assert.Equal((EC_OK, EC_OK), (ann.Take<SCPairingCancelMatch>().result, ben.Take<SCPairingCancelMatch>().result));
    }

    /// <summary>
    /// Answers the question of who is in a party, with Ann first. A test that searches as a party
    /// must add players with both nicknames beforehand, since a missing one ends in a null
    /// reference.
    /// </summary>
    [Listener]
    private static void NameTheCouple(Call call, PartyAsked party) =>
        party.Members.AddRange(call.FindByNickname("Ann")!.OpenId, call.FindByNickname("Ben")!.OpenId);

    /// <summary>
    /// A match sends several confirm messages, and the newest tells its state. This does not wait
    /// and throws if there is none, so let the world run first.
    /// </summary>
    private static SCMatchConfirm LastOf(ProtocolClient player) => player.Inbox.OfType<SCMatchConfirm>().Last();

    /// <summary>
    /// Returns once the server has replied to the search, not once a match is found. Tests let the
    /// world run for that.
    /// </summary>
    private ProtocolClient Searching(string name, GameMode mode)
    {
        var player = World.AddPlayer(name);
        player.Ask<SCJoinMatch>(new CSJoinMatch { game_mode = mode });
        return player;
    }
}
