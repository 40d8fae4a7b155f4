/*
 * Checks what a finished match leaves behind: experience, coins, places, titles, rating, records,
 * mails and chat. Many tests call Start, which has the server set up a real match, and then End,
 * which raises a made-up result for a copy of that match and returns the player's entry once the
 * server has filled it in. Others put Ann into the seat of a second player's order, hand it to
 * Matches.Start and step the server until JudgeOf returns null, so that the judge itself writes
 * the result. The inherited World holds the server, clock and network that the steps of a test
 * share. Start must come before End, which needs its seats and ranks.
 */
using Kiv.Simulation.Board;
using Kiv.Simulation.Events;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy;
using Kiv.Tables.Skills;
using static Kiv.Protocol.MatchResult;

namespace Kiv.Server.Tests;

/// <summary>
/// The server writes pay, places and titles into the MatchResult objects that a test hands over. A
/// test therefore keeps a reference to the result or entry and reads it after World.Server.Run has
/// returned.
/// </summary>
public sealed class PayTests : ServerTest
{
    /// <summary>
    /// Mode numbers as MatchFound takes them; End casts them to GameMode. A win in Custom pays
    /// nothing, and Duel has no best player.
    /// </summary>
    private const int Bounty = 2201, Custom = 103, Duel = 102;

    /// <summary>
    /// With 4990 coins already earned that day, a boosted loss pays just 10, which puts the daily
    /// limit at 5000. The limit does not touch experience: 25 plus half of it, rounded down, gives
    /// 37. Quitting pays nothing in spite of three kills, and neither does a win in Custom.
    /// </summary>
    [Theory]
    [InlineData(Bounty, MatchResultType.MRT_WIN, 3, 0, false, 66, 76)]
    [InlineData(Bounty, MatchResultType.MRT_WIN, 30, 0, true, 120, 135)]
    [InlineData(Bounty, MatchResultType.MRT_DRAW, 1, 0, false, 49, 57)]
    [InlineData(Bounty, MatchResultType.MRT_LOSE, 0, 0, false, 25, 30)]
    [InlineData(Bounty, MatchResultType.MRT_LOSE, 0, 4990, true, 37, 10)]
    [InlineData(Bounty, MatchResultType.MRT_QUIT, 3, 0, false, 0, 0)]
    [InlineData(Custom, MatchResultType.MRT_WIN, 3, 0, false, 0, 0)]
    public void A_match_pays_by_outcome_deeds_and_boosters(int mode, MatchResultType outcome, uint kills, int earned, bool isBoosted, int exp, int coins)
    {
        // The lambda discards the value of the conditional expression, because With changes the
        // account itself and the expression is there just to choose between adding two items and
        // adding nothing.
        var ann = World.AddPlayer("Ann", account => _ = isBoosted ? account.With(3011001, 60).With(3021001, 60) : account);
        var played = Start(ann);
        // Books coins as earned earlier the same day, so that the limit already applies when End
        // raises the result.
        World.Server.Run(call => DailyCoins.Admit(call.Find(ann.OpenId)!, earned));
        // Read after Start and Admit, so that the difference to the final balance comes from the
        // result alone.
        var before = World.Server.Run(call => call.Find(ann.OpenId)!.Inventory.Virir);
        var entry = End(played, ann, mode, outcome, kills);
        // Levels gained from zero experience: the first at 50, the second at 120. Each adds 100
        // coins to the balance but not to virir_delta. With 66 experience and 76 coins the balance
        // grows by 176, with 120 and 135 it grows by 335.
        var levels = exp >= 120 ? 2 : exp >= 50 ? 1 : 0;
        Assert.Equal((exp, coins, exp, before + coins + 100 * levels), (entry.exp_delta, entry.virir_delta, entry.exp, entry.virir));
        Assert.Equal(1 + levels, entry.user_level);
    }

    /// <summary>A loss in which the player has done nothing pays 25 experience and 30 coins. Each case adds a bonus.</summary>
    [Theory]
    [InlineData("hot time", 50, 39)]
    [InlineData("pass", 30, 36)]
    [InlineData("pet", 27, 33)]
    [InlineData("party", 25, 33)]
    [InlineData("hot time, pass, pet, party", 57, 51)]
    public void Bonuses_add_up_and_are_named(string bonuses, int exp, int coins)
    {
        // The pass is two items on the account, whereas hot time and pet belong to the seat and
        // the party to the room. Each bonus therefore has to be set up in a different place before
        // End is called.
        var ann = World.AddPlayer("Ann", account => _ = bonuses.Contains("pass") ? account.With(13030001, 1).With(13040001, 1) : account);
        var played = Start(ann);
        var seat = played.Order.Seats.Single(seat => !seat.IsBot);
        // PetTable supplies a pet that exists, so the test does not depend on a certain ID.
        // Without a pet, owner stays the same as seat and the replacement further down changes
        // nothing.
        var owner = bonuses.Contains("pet") ? seat with { Player = seat.Player with { PetID = PetTable.Get()!.Rows[0].ID, PetLevel = 1 } } : seat;
        if (bonuses.Contains("hot time"))
        {
            // The percentages are added to the basic pay, not multiplied with each other. With all
            // four bonuses, experience is 25 × (1 + 1.0 + 0.2 + 0.1) = 57.5, rounded down to 57,
            // and coins are 30 × (1 + 0.3 + 0.2 + 0.1 + 0.1) = 51.
            owner = owner with
            {
                Boosts =
                [
                    new() { boost_type = HottimeBoostType.HBT_EXP_BOOST, boost_percentage = 100 },
                    new() { boost_type = HottimeBoostType.HBT_VIRIR_BOOST, boost_percentage = 30 },
                ],
            };
        }
        // Swaps in the changed seat at the same position, because End uses the slot as an index
        // into the results.
        played = played with { Order = played.Order with { Seats = [.. played.Order.Seats.Select(one => one == seat ? owner : one)] } };
        // The room marks party members by uid, which is the slot of the seat here. End puts this
        // room into the order in place of the one from Start.
        var room = new SCMatchRoomJoined { users = { new() { uid = seat.Slot, is_party = bonuses.Contains("party") } } };
        var entry = End(played, ann, Bounty, MatchResultType.MRT_LOSE, 0, room: room);
        // The bonus fields hold just the part above the basic 25 and 30. For hot time alone that
        // is 25 experience and 9 coins.
        Assert.Equal((exp, coins, exp - 25, coins - 30), (entry.exp_delta, entry.virir_delta, entry.bonus_exp, entry.bonus_virir));
        Assert.Equal((bonuses.Contains("hot time"), bonuses.Contains("pass"), bonuses.Contains("pet"), bonuses.Contains("party")),
            (entry.hottime_boost.Count > 0, entry.has_bubble_pass_exp_bonus, entry.has_pet_virir_booster, entry.has_party_bonus));
    }

    /// <summary>Ann's team loses, and the best of the winners has four points.</summary>
    [Theory]
    [InlineData(3, 2)]
    [InlineData(4, 2)]
    [InlineData(5, 1)]
    public void In_a_team_match_places_depend_on_what_each_has_done_and_the_best_player_is_the_first(uint score, int place)
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann);
        var own = played.Order.Seats.Single(seat => seat.OpenId == ann.OpenId);
        // The counter is changed inside the lambda below, which works because AddRange runs
        // through the seats once.
        var (rivals, result) = (0u, new SCMatchResult());
        // Integer division gives four rivals the scores 0, 1, 2 and 4. The entries start with the
        // place of their team, 1 or 2, and the server has to replace these with places of single
        // players. With 4 points Ann ties with the best winner and stays second; with 5 she
        // becomes first although her team lost.
        result.results.AddRange(played.Order.Seats.Select(seat => seat.Player.Team != own.Player.Team
            ? new MatchResult { team = 1, result = MatchResultType.MRT_WIN, survival_ranking = 1, mode_score = 4 * rivals++ / 3 }
            : new MatchResult { result = MatchResultType.MRT_LOSE, survival_ranking = 2, mode_score = seat == own ? score : 0 }));
        World.Server.Run(call => call.Raise(played with { Result = result }));
        // Indexing by slot relies on the results being in the order of the seats.
        Assert.Equal(place, result.results[own.Slot].survival_ranking);
        Assert.Equal(1, result.results.Single(entry => entry.is_mvp).survival_ranking);
        Assert.Single(result.results, entry => entry.survival_ranking == 1);
    }

    /// <summary>
    /// No scores are set, so both players have zero points. The tie must not lift the loser to the
    /// first place that the winner holds.
    /// </summary>
    [Fact]
    public void In_a_duel_with_equal_points_the_loser_is_second()
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann, Duel);
        var (slot, result) = (played.Order.Seats.Single(seat => !seat.IsBot).Slot, new SCMatchResult());
        // A result has 16 entries, one per slot, and a duel uses the first two. The rest are
        // marked MRT_NONE, so that they do not count as players with a place.
        result.results.AddRange(Enumerable.Range(0, 16).Select(place => place > 1 ? new MatchResult { result = MatchResultType.MRT_NONE }
            : place == slot ? new() { team = place, result = MatchResultType.MRT_LOSE, survival_ranking = 2 }
            : new() { team = place, result = MatchResultType.MRT_WIN, survival_ranking = 1 }));
        World.Server.Run(call => call.Raise(played with { Result = result }));
        Assert.Equal(2, result.results[slot].survival_ranking);
    }

    /// <summary>
    /// Equal scores share a place and the next score skips the shared ones: 10, 12, 10 and 9 give
    /// 2, 1, 2 and 4. The losing side follows after the four winners, at 5.
    /// </summary>
    [Fact]
    public void In_tag_equal_points_mean_equal_places_and_only_a_runner_can_be_the_slippery_fish()
    {
        var played = Start(World.AddPlayer("Ann"), (int)GameMode.GM_21_ZOMBIE);
        uint[] scores = [10, 12, 10, 9];
        var result = new SCMatchResult();
        // The four winners keep the default team 0, the hunters, since team 1 is the side of the
        // runners. The best of them, in slot 1, therefore gets title 1 and not title 4, the
        // slippery fish.
        result.results.AddRange(played.Order.Seats.Select(seat => seat.Slot < scores.Length
            ? new MatchResult { result = MatchResultType.MRT_WIN, survival_ranking = 1, mode_score = scores[seat.Slot], captures = (uint)seat.Slot }
            : new MatchResult { result = MatchResultType.MRT_LOSE, survival_ranking = 2, team = 1 }));
        World.Server.Run(call => call.Raise(played with { Result = result }));
        Assert.Equal([2, 1, 2, 4, 5], result.results.Take(5).Select(static entry => entry.survival_ranking));
        Assert.Equal(1, result.results[1].mvp_title_id);
    }

    /// <summary>Eight players without teams. Players without a score share the last place that is used.</summary>
    [Theory]
    [InlineData(new[] { 2, 1, 3, 4, 5, 6, 7, 8 }, 46, 9)]
    [InlineData(new[] { 2, 1, 3, 3, 3, 3, 3, 3 }, 46, 9)]
    [InlineData(new[] { 3, 1, 2, 3, 3, 3, 3, 3 }, 33, 8)]
    [InlineData(new[] { 8, 1, 2, 3, 4, 5, 6, 7 }, 25, 3)]
    public void A_place_is_worth_the_same_however_those_behind_it_tie(int[] ownPlaceFirst, int exp, uint points)
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann);
        var (slot, result) = (played.Order.Seats.Single(seat => !seat.IsBot).Slot, new SCMatchResult());
        // Turns the list so that its first number lands on Ann's slot, whichever that is. If she
        // sits in slot 3, team 3 reads index 0, team 4 index 1 and team 2 index (2 - 3 + 8) % 8 =
        // 7. Adding 8 keeps the index from becoming negative.
        result.results.AddRange(Enumerable.Range(0, 16).Select(team => team > 7 ? new MatchResult { result = MatchResultType.MRT_NONE }
            : new MatchResult { team = team, survival_ranking = ownPlaceFirst[(team - slot + 8) % 8], result = MatchResultType.MRT_LOSE }));
        World.Server.Run(call => call.Raise(played with { Result = result }));
        // Second place earns 46 and 9 whether those behind hold places 3 to 8 or share place 3.
        // Sharing the last used place still pays more than being eighth alone: 33 and 8 against 25
        // and 3.
        Assert.Equal((exp, points), (result.results[slot].exp_delta, result.results[slot].weekly_ranking_point_delta));
    }

    /// <summary>The form of a new player fits the level of the account.</summary>
    [Theory]
    [InlineData(GameMode.GM_21_BOUNTY_4V4, null, 1, 1)]
    [InlineData(GameMode.GM_21_BOUNTY_4V4, 1, 1, 1)]
    [InlineData(GameMode.GM_21_INDIV_SURVIVAL_16, 7, 7, 6)]
    [InlineData(GameMode.GM_STANDARD_1V1, 4, 6, 3)]
    [InlineData(GameMode.GM_21_ZOMBIE, 1, 5, 1)]
    public void All_computer_players_of_a_match_have_the_level_that_fits_the_players_form(GameMode mode, int? form, int level, int afterLoss)
    {
        // A form of null stands for a player who has none yet; the first case expects the same as
        // for form 1.
        var ann = World.AddPlayer("Ann", account => account.Get<MatchRecords>().Form = form);
        var played = Start(ann, (int)mode);
        // The level depends on the mode as well as on the form: form 1 gives level 1 in the bounty
        // mode but 5 in tag, and form 4 gives 6 in the duel.
        Assert.All(played.Order.Seats.Where(static seat => seat.IsBot), seat => Assert.Equal((uint)level, seat.Player.AI!.Value.Level));
        End(played, ann, (int)mode, MatchResultType.MRT_LOSE, kills: 0);
        // A loss takes one off the form, but not below 1: 7 becomes 6, and 1 stays 1.
        Assert.Equal(afterLoss, With(ann, static account => account.Get<MatchRecords>().Form));
    }

    /// <summary>
    /// Twelve matches rotate through three modes, so each mode comes four times and its map is
    /// compared with the one from three matches earlier.
    /// </summary>
    [Fact]
    public void Each_mode_comes_on_another_map_than_the_last_time_from_the_first_match_on()
    {
        // The dictionary holds the last map of each mode. A mode without an entry yields 0, so
        // even its first match fails if it comes on map 0.
        var (last, records) = (new Dictionary<int, int>(), new MatchRecords());
        int[] modes = [(int)GameMode.GM_21_INDIV_SURVIVAL_16, Bounty, (int)GameMode.GM_21_INDIV_EAT_DUMPLING];
        for (var number = 0; number < 12; number++)
        {
            // Each match has another player, who continues with the records of the one before.
            var ann = World.AddPlayer($"Ann{number}", account =>
            {
                account.Get<MatchRecords>().History.AddRange(records.History);
                account.Get<MatchRecords>().RecentMaps = records.RecentMaps;
            });
            var (mode, match) = (modes[number % modes.Length], Start(ann, modes[number % modes.Length]));
            var map = match.Order.Room.map_id;
            Assert.True(last.GetValueOrDefault(mode) != map, $"match {number}, mode {mode}, map {map} again");
            last[mode] = map;
            // The real room is passed on because End would otherwise use an empty one, and the
            // records would not learn which map was played.
            End(match, ann, mode, MatchResultType.MRT_WIN, kills: 1, room: match.Order.Room);
            // Taken after End, so that the next player's records already include this match and
            // its map.
            records = With(ann, static account => account.Get<MatchRecords>());
        }
    }

    /// <summary>
    /// The answer is text that ends with the number of losses in a row, or with -1 as long as there
    /// is nothing to tell. The first loss still gives -1, the second 2 and the third 3, and the win
    /// sets it back to -1.
    /// </summary>
    [Fact]
    public void A_player_is_told_of_easier_rivals_from_the_second_loss_in_a_row_until_a_win()
    {
        var ann = World.AddPlayer("Ann", account =>
        {
            account.Profile.Level = 6;
            account.Get<MatchRecords>().Form = 6;
        });
        // One started match serves all four results, since End raises a changed copy and leaves
        // this one as it is.
        var played = Start(ann);
        foreach (var (result, told) in new[]
        {
            (MatchResultType.MRT_LOSE, "-1}"), (MatchResultType.MRT_LOSE, ":2}"), (MatchResultType.MRT_LOSE, ":3}"),
            (MatchResultType.MRT_WIN, "-1}"),
        })
        {
            End(played, ann, Bounty, result, kills: 0);
            Assert.EndsWith(told, ann.Succeed<SCQAInformation>(new CSQAInformation()).qa_information);
        }
    }

    /// <summary>
    /// The chosen strengths 1, 2 and 3 stand for the levels 1, 5 and 9. The player's own form plays
    /// no part in the expected levels.
    /// </summary>
    [Theory]
    [InlineData(GameMode.GM_AI_EASY, 1, 1)]
    [InlineData(GameMode.GM_AI_NORMAL, 2, 5)]
    [InlineData(GameMode.GM_AI_HARD, 3, 9)]
    public void In_a_match_against_the_computer_all_play_at_the_chosen_level(GameMode mode, int chosen, uint level)
    {
        var ann = World.AddPlayer("Ann");
        // A neighbour in the party plays like the other mates.
        FoundPlayer[] party = [new(ann.OpenId, 0), new($"{ComputerAccount.Prefix}08", 0)];
        // Raised directly because Start passes neither a bot level nor a party with a computer
        // player in it.
        World.Server.Run(call => call.Raise(new MatchFound((int)mode, party, BotLevel: chosen)));
        World.Run(21);
        var seats = World.Server.Run(call => Matches.OrderOf(call.Find(ann.OpenId)!))!.Seats;
        // Comparing with a sequence of seven also checks the number: eight seats less Ann, with
        // the neighbour from the party counted among the computer players.
        Assert.Equal(Enumerable.Repeat(level, 7), seats.Where(static seat => seat.IsBot).Select(static seat => seat.Player.AI!.Value.Level));
    }

    [Fact]
    public void Each_mode_is_counted_where_the_profile_looks_for_it()
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann);
        // Clover is played twice, so that its counter of 2 cannot be confused with the others. The
        // 2V2 mode must turn up in the list of new modes, and the ladder part stays null.
        foreach (var mode in new[] { GameMode.GM_STANDARD, GameMode.GM_CLOVER, GameMode.GM_CLOVER, GameMode.GM_21_STANDARD_2V2 })
            End(played, ann, (int)mode, MatchResultType.MRT_WIN, kills: 1);
        var play = ann.Succeed<SCUserProfile>(new CSUserProfile { profile_id = ann.OpenId, profile_type = UserProfileType.UPT_GAME }).user_profile.game_data;
        Assert.Equal((1, null, 2), (play.standard_stat.normal_stat.play_count, play.standard_stat.ladder_stat, play.arcade_stat.clover_stat.play_count));
        Assert.Contains(play.new_match_stat.stats, static stat => stat is { game_mode_id: (int)GameMode.GM_21_STANDARD_2V2, play_count: 1 });
    }

    /// <summary>
    /// Both easy modes add to the same counter, which gives 2. The lost normal match counts as
    /// played but not as a win, so the sums are 4 matches, 3 wins and 2, 0 and 1 by strength.
    /// </summary>
    [Fact]
    public void Wins_against_the_computer_are_counted_by_its_strength()
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann);
        foreach (var mode in new[] { GameMode.GM_AI_EASY, GameMode.GM_AI_EASY_1V1, GameMode.GM_AI_HARD })
            End(played, ann, (int)mode, MatchResultType.MRT_WIN, kills: 1);
        End(played, ann, (int)GameMode.GM_AI_NORMAL, MatchResultType.MRT_LOSE, kills: 0);
        // Single also checks that the four modes share one row of statistics.
        var sums = With(ann, account => account.Get<MatchRecords>().Statistics.Single());
        Assert.Equal((4, 3, 2, 0, 1), (sums.play_count, sums.win, sums.ai_easy_win, sums.ai_normal_win, sums.ai_hard_win));
    }

    /// <summary>The teams score one point at each of these seconds of a minute.</summary>
    [Theory]
    [InlineData(new[] { 20, 24, 28, 40, 50 }, new[] { 2, 4, 6 }, MatchResultCategory.MRC_TIMEOUT_WIN)]
    [InlineData(new[] { 36, 42, 48, 54 }, new[] { 2, 4, 6 }, MatchResultCategory.MRC_WIN_COME_FROM_BEHIND)]
    [InlineData(new[] { 2, 40, 50 }, new[] { 20, 26 }, MatchResultCategory.MRC_TIMEOUT_WIN)]
    public void Only_a_team_that_was_clearly_behind_in_the_second_half_comes_from_behind(int[] winners, int[] losers, MatchResultCategory category)
    {
        // In the first case the winners trail 0 to 3 but are level at second 28, before the second
        // half. In the second case they are still 0 to 3 at second 36 and win 4 to 3, which is the
        // comeback. In the third they trail at half time by a single point, 1 to 2, which is not
        // enough.
        var ann = World.AddPlayer("Ann");
        // Bob's match only supplies a complete order. Ann, who has no match yet, takes his seat in
        // a second one that lasts 60 seconds.
        var order = Start(World.AddPlayer("Bob"), (int)GameMode.GM_21_STANDARD_3V3).Order;
        List<MatchSeat> seats = [.. order.Seats.Select(seat => seat.IsBot ? seat : seat with { OpenId = ann.OpenId })];
        World.Server.Run(call => Matches.Start(call, order with { Seats = seats, Duration = 60 }));
        ann.Send(new CSMatchLoadingComplete { progress = 100 });
        World.Run(1);
        var match = Matches.JudgeOf(World.Server, ann.OpenId)!;
        var own = seats.Single(static seat => !seat.IsBot).Player.Team;
        // Merges both lists into one queue by time. The teams are 0 and 1, so 1 - own is the other
        // side, and own is the side meant to win.
        var points = new Queue<(int Second, int Team)>(winners.Select(second => (second, own)).Concat(losers.Select(second => (second, 1 - own))).Order());
        while (!match.IsOver)
        {
            // Nobody plays, so that only these pops count.
            foreach (var player in match.Core.Players)
                match.HandOver(player, null);
            // Short steps keep a point close to its second. A step reports one death at most; if
            // two are due, the second follows in the next step.
            World.Run(0.1);
            if (points.TryPeek(out var point) && match.Core.PlayTime >= point.Second)
            {
                points.Dequeue();
                // Splits the players by whether they belong to the scoring team. The first of the
                // other side dies and the first of the scoring side gets the point.
                var sides = match.Core.Players.ToLookup(player => player.OriginTeamId == point.Team);
                match.Core.ReportDeath(sides[false].First(), sides[true].First());
            }
        }
        // The loop stops as soon as the match is over; this step gives the result time to reach
        // Ann.
        World.Run(1);
        Assert.Equal(category, ann.Take<SCMatchResult>().results.Find(static entry => entry.result == MatchResultType.MRT_WIN)!.result_category);
    }

    /// <summary>
    /// Seven kills in a loss bring no honour, eight in a win bring two. The account also keeps a
    /// count for each honour, which is 1 after the first award.
    /// </summary>
    [Fact]
    public void The_end_of_a_match_awards_its_own_honours()
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann);
        Assert.Empty(End(played, ann, Bounty, MatchResultType.MRT_LOSE, kills: 7).achieve_honors);
        Assert.Equal([102, 204], End(played, ann, Bounty, MatchResultType.MRT_WIN, kills: 8).achieve_honors);
        Assert.Equal(1, With(ann, account => account.Get<MatchRecords>().Honors[204]));
    }

    /// <summary>Title 7 is “Last one dry”, title 4 “Slippery fish”.</summary>
    [Theory]
    [InlineData(0, 4)]
    [InlineData(1, 7)]
    public void The_best_player_is_called_the_last_one_only_if_nobody_else_is_left(int deathsOfOthers, int title)
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann);
        // Ranks know a player by UID, which equals the slot of the seat.
        var own = (uint)played.Order.Seats.Single(seat => !seat.IsBot).Slot;
        // Ann's own rank stays untouched and just the deaths of the others change. End keeps these
        // ranks because it replaces nothing but the order and the result. With no deaths Ann gets
        // title 4, with one death each title 7.
        var ranks = played.Ranks.Select(rank => rank.Player.UID == own ? rank : rank with { Deaths = deathsOfOthers }).ToList();
        var entry = End(played with { Ranks = ranks }, ann, (int)GameMode.GM_21_INDIV_SURVIVAL_16, MatchResultType.MRT_WIN, kills: 3, score: 3);
        Assert.Equal((true, title), (entry.is_mvp, entry.mvp_title_id));
    }

    /// <summary>
    /// The 52 experience are ten fewer than the 62 that the test of the break expects for the same
    /// win in Bounty, where there is a best player.
    /// </summary>
    [Fact]
    public void A_mode_without_a_best_player_names_and_pays_none()
    {
        var ann = World.AddPlayer("Ann");
        var entry = End(Start(ann), ann, Duel, MatchResultType.MRT_WIN, 1);
        Assert.Equal((false, 52), (entry.is_mvp, entry.exp_delta));
    }

    [Fact]
    public void The_fifth_win_mails_a_gift()
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann);
        // Building the list plays the six wins at once and in order, which matters because the
        // gauge counts on from win to win.
        List<MatchResult> wins = [.. Enumerable.Range(0, 6).Select(_ => End(played, ann, Bounty, MatchResultType.MRT_WIN, 1))];
        // The gauge falls back to 0 with the fifth win and starts again at 1 with the sixth.
        // Exactly that fifth entry carries the reward flag, and exactly one mail arrives.
        Assert.Equal([1, 2, 3, 4, 0, 1], wins.Select(win => win.cur_win_exp_reward_point));
        Assert.Same(wins[4], wins.Single(win => win.has_win_exp_reward));
        Assert.Single(ann.Ask<SCMailList>(new CSMailList { mailbox_type = MailboxType.MBT_SYSTEM }).mails,
            mail => mail.regular_body?.type == RegularMailing.WIN_EXP_REWARD_MAIL);
    }

    /// <summary>Copies the server's files between two steps, as a killed server would leave them behind.</summary>
    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_match_is_paid_once_or_not_at_all_whenever_the_server_dies(bool isClientDead)
    {
        var (ann, order) = (World.AddPlayer("Ann"), Start(World.AddPlayer("Bob")).Order);
        List<MatchSeat> seats = [.. order.Seats.Select(seat => seat.IsBot ? seat : seat with { OpenId = ann.OpenId })];
        // A short match, so that it ends by itself soon after the first look at the files.
        World.Server.Run(call => Matches.Start(call, order with { Seats = seats, Duration = 3 }));
        ann.Until(() => ann.Flavor == "pvp");
        ann.Succeed<SCMatchInitData>(new CSMatchInitData());
        ann.Send(new CSMatchLoadingComplete { progress = 100 });
        ann.Send(new CSMatchChangeUserController());
        World.Run(1);
        // While the match runs, the files already hold the account but no pay. A missing account
        // would give -1 instead of 0.
        Assert.Equal((0, 0, 0), AfterKill(ann.OpenId));
        while (Matches.JudgeOf(World.Server, ann.OpenId) is { } judge)
        {
            // Cuts the connection within the last second of the match, so the payment must not
            // depend on a client that is still there.
            if (isClientDead && judge.Core.PlayTime > 2)
                World.Network.Cut();
            World.Run(0.05);
        }
        // Read directly after the step in which the judge disappears: by then experience and
        // record must both be in the files.
        var paid = AfterKill(ann.OpenId);
        Assert.InRange(paid.Exp, 25, 80);
        Assert.Equal(1, paid.Matches);
        // A restart and a new login must not pay the finished match again, so the figures stay
        // equal.
        World.Restart();
        World.Connect().Login(ann.OpenId);
        Assert.Equal(paid, AfterKill(ann.OpenId));
    }

    /// <summary>
    /// A win adds more at 1000 (30) than at 1290 (15). A loss takes 26 from 1310 but nothing from
    /// 1299, and a draw changes nothing. The tier follows the new rating in both directions: 1305
    /// is Silver 3, and 1284 is back in Bronze 1.
    /// </summary>
    [Theory]
    [InlineData(1000, MatchResultType.MRT_WIN, 1030, LadderTierType.LADDER_BRONZE3)]
    [InlineData(1299, MatchResultType.MRT_LOSE, 1299, LadderTierType.LADDER_BRONZE1)]
    [InlineData(1310, MatchResultType.MRT_LOSE, 1284, LadderTierType.LADDER_BRONZE1)]
    [InlineData(1200, MatchResultType.MRT_DRAW, 1200, LadderTierType.LADDER_BRONZE1)]
    [InlineData(1290, MatchResultType.MRT_WIN, 1305, LadderTierType.LADDER_SILVER3)]
    public void A_ranked_match_moves_rating_and_tier(int before, MatchResultType outcome, int after, LadderTierType tier)
    {
        var ann = World.AddPlayer("Ann", account =>
        {
            account.Profile.Level = 10;
            account.Rated(RankingMode.RM_LADDER_CASUAL, before);
            account.Get<MatchRecords>().Form = 2;
        });
        var entry = End(Start(ann), ann, Bounty, outcome, 0);
        Assert.Equal((after, tier, after - before), (entry.ladder_profile.ladder_rating, entry.ladder_profile.ladder_tier, entry.ladder_rating_delta));
    }

    /// <summary>
    /// Place 5 of 16 costs no rating if the server serves one player, but does if it serves
    /// several. Place 12 costs rating even for a player alone.
    /// </summary>
    [Theory]
    [InlineData(5, true, false)]
    [InlineData(12, true, true)]
    [InlineData(5, false, true)]
    public void In_survival_a_player_alone_loses_rating_only_in_the_lower_half(int place, bool isAlone, bool isLoss)
    {
        World.Server.Options.ServesOnePlayer = isAlone;
        var ann = World.AddPlayer("Ann", static account => account.Rated(RankingMode.RM_LADDER_SURVIVAL, 1600));
        var played = Start(ann, (int)GameMode.GM_21_INDIV_SURVIVAL_16);
        var own = played.Order.Seats.Single(seat => seat.OpenId == ann.OpenId).Slot;
        var result = new SCMatchResult();
        // Ann gets the wanted place and the others follow in turn, so the 16 places differ. For
        // her own slot and place 5 this is 1 + (5 + 15) % 16 = 5. The 15 also keeps the sum
        // positive when slot is smaller than own.
        result.results.AddRange(played.Order.Seats.Select((_, slot) => new MatchResult
        {
            result = MatchResultType.MRT_LOSE, team = slot, survival_ranking = 1 + (slot - own + place + 15) % 16,
        }));
        World.Server.Run(call => call.Raise(played with { Result = result }));
        Assert.Equal(isLoss, result.results[own].ladder_rating_delta < 0);
    }

    /// <summary>Thirty matches take two hours. A good player wins two of three, with a booster, at the hot time.</summary>
    [Fact]
    public void Nobody_who_plays_for_two_hours_reaches_the_limit()
    {
        var ann = World.AddPlayer("Ann", account => account.With(3011001, 60));
        var played = Start(ann);
        HottimeBoost hot = new() { boost_type = HottimeBoostType.HBT_VIRIR_BOOST, boost_percentage = 30 };
        played = played with { Order = played.Order with { Seats = [.. played.Order.Seats.Select(seat => seat with { Boosts = [hot] })] } };
        // Ten of the thirty matches are losses, namely 1, 4, 7 and so on up to 28, which leaves
        // twenty wins.
        var wins = Enumerable.Range(1, 30).Select(match => End(played, ann, Bounty, match % 3 == 1 ? MatchResultType.MRT_LOSE : MatchResultType.MRT_WIN, 10))
            .Where(entry => entry.result == MatchResultType.MRT_WIN).Select(entry => entry.virir_delta).ToList();
        // If the limit were reached, a later win would pay less and there would be a second
        // distinct value. The wins alone make 20 × 162 = 3240 coins, which stays below 5000.
        Assert.Equal(162, Assert.Single(wins.Distinct()));
    }

    [Fact]
    public void During_a_break_a_match_pays_and_moves_no_rating()
    {
        var ann = World.AddPlayer("Ann");
        // The clock must move before Start, because the order itself records whether the match
        // belongs to a break. End copies that mark into the result.
        World.MoveClock(SteppedServer.UntilBreak);
        var schedule = ann.Ask<SCMatchSchedule>(new CSMatchSchedule()).schedules;
        // The first window is the break and lacks the scoring mode, which the following three
        // contain.
        Assert.Equal([false, true, true, true], schedule.Take(4).Select(window => window.modes.Contains(GameMode.GM_SCORING_INDIV)));
        var played = Start(ann);
        Assert.True(played.Order.IsBreaktime);
        var entry = End(played, ann, Bounty, MatchResultType.MRT_WIN, 1);
        Assert.Equal((0, 62), (entry.ladder_rating_delta, entry.exp_delta));
    }

    /// <summary>Coins from boxes are paid in addition, but count towards the daily limit.</summary>
    [Theory]
    [InlineData(0, 15)]
    [InlineData(4965, 5)]
    public void Coins_found_on_the_map_are_kept(int earned, int kept)
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann);
        // The pay for the match comes first and the found coins take what is left. With 4965
        // earned, the 30 for the loss bring the day to 4995, so 5 of the 15 are kept.
        World.Server.Run(call => DailyCoins.Admit(call.Find(ann.OpenId)!, earned));
        var entry = End(played, ann, Bounty, MatchResultType.MRT_LOSE, 0, found: 15);
        Assert.Equal((30, kept), (entry.virir_delta, entry.item_virir_delta));
        // The balance named in the result must match the inventory, with the found coins included.
        Assert.Equal(entry.virir, World.Server.Run(call => call.Find(ann.OpenId)!.Inventory.Virir));
    }

    /// <summary>
    /// These matches are judged for real, since End would merely repeat the numbers it was given.
    /// </summary>
    [Fact]
    public void The_result_names_what_was_found_on_the_map_and_the_bonus_of_those_who_were_not_caught()
    {
        var bounty = PlayToItsEnd(Bounty);
        Assert.Contains(bounty, player => player.item_virir_delta > 0);
        Assert.All(bounty, player => Assert.Equal(0, player.time_bonus_percent));
        var tag = PlayToItsEnd((int)GameMode.GM_21_ZOMBIE);
        // Team 1 are the runners. The comparison works both ways: every runner has exactly 40
        // percent and no hunter has.
        Assert.All(tag, player => Assert.Equal(player.team == 1, player.time_bonus_percent == 40));
        // The losing side is placed behind all winners: with five winners its best player would be
        // sixth.
        Assert.Equal(1 + tag.Count(Won), tag.Where(player => !Won(player)).Min(player => player.survival_ranking));

        static bool Won(MatchResult player) => player.result == MatchResultType.MRT_WIN;

        List<MatchResult> PlayToItsEnd(int mode)
        {
            // The mode is part of the names because the test calls this twice in the same world.
            var ann = World.AddPlayer($"Ann{mode}");
            var order = Start(World.AddPlayer($"Bob{mode}"), mode).Order;
            List<MatchSeat> seats = [.. order.Seats.Select(seat => seat.IsBot ? seat : seat with { OpenId = ann.OpenId })];
            World.Server.Run(call => Matches.Start(call, order with { Seats = seats, Duration = 50 }));
            ann.Send(new CSMatchLoadingComplete { progress = 100 });
            World.Run(10);
            var core = Matches.JudgeOf(World.Server, ann.OpenId)!.Core;
            // Puts a coin item where player 0 stands, so that there is something to find without
            // depending on chance.
            core.InjectItem(ItemObject.CoinItemID, core.GetPlayerByUID(0)!.TargetCoord);
            while (Matches.JudgeOf(World.Server, ann.OpenId) != null)
                World.Run(1);
            // Slots without a player have an empty nickname and are left out.
            return ann.Take<SCMatchResult>().results.FindAll(entry => entry.nickname != "");
        }
    }

    /// <summary>
    /// The event hits the players of both sides. If the judge took a bombed runner for a hunter, no
    /// runner would be left and team 1 could not win.
    /// </summary>
    [Fact]
    public void In_tag_a_runner_whom_a_skill_turned_into_a_bomb_is_no_hunter()
    {
        const int flyingBomb = 1005012;
        var ann = World.AddPlayer("Ann");
        var order = Start(World.AddPlayer("Bob"), (int)GameMode.GM_21_ZOMBIE).Order;
        List<MatchSeat> seats = [.. order.Seats.Select(seat => seat.IsBot ? seat : seat with { OpenId = ann.OpenId })];
        World.Server.Run(call => Matches.Start(call, order with { Seats = seats, Duration = 6 }));
        ann.Send(new CSMatchLoadingComplete { progress = 100 });
        // Waits until play has begun, so that the skill takes effect in a running match.
        while (Matches.JudgeOf(World.Server, ann.OpenId)!.Core.PlayTime < 1)
            World.Run(0.1f);
        var core = Matches.JudgeOf(World.Server, ann.OpenId)!.Core;
        foreach (var player in core.Players)
            core.Events.SendEvent(new EffectOfSkillEventData(player.UID, flyingBomb, 1, player.TargetCoord, ScopeAreaData.EmptyAreaData));
        while (Matches.JudgeOf(World.Server, ann.OpenId) != null)
            World.Run(1);
        var end = ann.Take<SCMatchResult>();
        Assert.Equal(1, end.winning_team);
        Assert.All(end.results.FindAll(static entry => entry.nickname != ""), static entry =>
            Assert.Equal(entry.team == 1, entry.result == MatchResultType.MRT_WIN));
    }

    /// <summary>
    /// Both ends of the range count: level 3 is inside 2 to 3, but outside 4 to 9 and 1 to 2.
    /// </summary>
    [Theory]
    [InlineData(2, 3, true)]
    [InlineData(4, 9, false)]
    [InlineData(1, 2, false)]
    public void A_hot_time_makes_skills_free_for_its_levels_only(uint lowest, uint highest, bool isFree)
    {
        var ann = World.AddPlayer("Ann", account => account.AtLevel(3));
        var order = Start(World.AddPlayer("Bob")).Order;
        var skills = new GameCore.StSkillConfig(0, SkillChoice.GetSkills(ESkillClassType.kNormalSkill, int.MaxValue)[0].ID, 0, 0);
        // The room is copied before the hot time is added, so that the room of Bob's running match
        // stays unchanged.
        var room = GameStageCopyUtility.Copy(order.Room);
        room.hottime_buff_info = new() { free_pass = { new() { all_pass = true, level_min = lowest, level_max = highest } } };
        List<MatchSeat> seats = [.. order.Seats.Select(seat => seat.IsBot ? seat
            : seat with { OpenId = ann.OpenId, Player = seat.Player with { Skills = skills } })];
        World.Server.Run(call => Matches.Start(call, order with { Room = room, Seats = seats }));
        var slot = seats.Find(seat => !seat.IsBot)!.Slot;
        var snapshot = ann.Succeed<SCMatchInitData>(new CSMatchInitData()).match_snapshot;
        Assert.Equal(isFree, snapshot.users.Single(user => user.slot_index == slot).active_skills[0].is_free);
    }

    [Fact]
    public void The_result_tells_players_only_their_own_balance()
    {
        var (ann, bob) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"));
        var order = Start(World.AddPlayer("Eve")).Order;
        var (annsSeat, bobsSeat) = (order.Seats.Single(seat => !seat.IsBot), order.Seats.First(seat => seat.IsBot));
        // Ann takes over Eve's seat and Bob that of a computer player. His AI must be null, or the
        // seat would still count as a computer player.
        List<MatchSeat> seats = [.. order.Seats.Select(seat => seat == annsSeat ? seat with { OpenId = ann.OpenId }
            : seat == bobsSeat ? seat with { OpenId = bob.OpenId, Player = seat.Player with { AI = null } } : seat)];
        World.Server.Run(call => Matches.Start(call, order with { Seats = seats, Duration = 20 }));
        ann.Send(new CSMatchLoadingComplete { progress = 100 });
        bob.Send(new CSMatchLoadingComplete { progress = 100 });
        while (Matches.JudgeOf(World.Server, ann.OpenId) != null)
            World.Run(1);
        Assert.Equal([annsSeat.Slot], SlotsWithBalance(ann));
        Assert.Equal([bobsSeat.Slot], SlotsWithBalance(bob));

        // ShouldSerializevirir tells whether the field was set in the message at all, so a balance
        // of zero would also count as told. The index of an entry is the slot.
        static IEnumerable<int> SlotsWithBalance(ProtocolClient player) =>
            player.Take<SCMatchResult>().results.Index().Where(entry => entry.Item.ShouldSerializevirir()).Select(entry => entry.Index);
    }

    /// <summary>
    /// A step of the record pays once a day. A score of 95 pays 150, the lower 59 nothing, and 121
    /// just the 200 for the steps beyond 95. The order of the scores matters for this reason.
    /// </summary>
    [Fact]
    public void Holding_out_pays_each_step_of_the_record_once_a_day_but_is_no_win()
    {
        var ann = World.AddPlayer("Ann");
        var played = Start(ann);
        Assert.Equal([(40, 150, 95), (20, 0, 95), (60, 200, 121)], ((uint[])[95, 59, 121]).Select(HoldOut));
        World.MoveClock(TimeSpan.FromDays(1));
        // On the next day the record starts afresh: 31 is the highest again and pays 50.
        Assert.Equal((20, 50, 31), HoldOut(31));
        // Four results marked as wins leave the form at 1 and the gauge at 0.
        Assert.Equal((1, 0), With(ann, static account => (MatchRecords.FormOf(account), account.Get<WinGauge>().Wins)));

        (int, int, int) HoldOut(uint score)
        {
            var entry = End(played, ann, (int)GameMode.GM_ZOREVURO_COOP, MatchResultType.MRT_WIN, 0, score);
            return (entry.virir_delta, entry.record_reward.Sum(bonus => bonus.money_value), entry.highest_record);
        }
    }

    [Fact]
    public void Partners_on_one_side_earn_more_and_grow_up_to_a_daily_limit()
    {
        // Both accounts must be prepared, each with the other's ID as partner.
        var (ann, bob) = (World.AddPlayer("Ann", Wed("id-Bob")), World.AddPlayer("Bob", Wed("id-Ann")));
        var played = Start(ann);
        // A computer player on Ann's side makes way for Bob, because the bonus is for partners on
        // the same side.
        var mate = played.Order.Seats.First(seat => seat.IsBot && seat.Player.Team == played.Order.Seats.Single(one => !one.IsBot).Player.Team);
        var together = mate with { OpenId = bob.OpenId, Player = mate.Player with { AI = null } };
        played = played with { Order = played.Order with { Seats = [.. played.Order.Seats.Select(seat => seat == mate ? together : seat)] } };
        World.Server.Run(call => Partnership.Of(call.Find(ann.OpenId)!)!.Exp = 4500);
        List<MatchResult> wins = [.. Enumerable.Range(0, 11).Select(_ => End(played, ann, Bounty, MatchResultType.MRT_WIN, 5))];
        // Ten wins give 10 points each and the eleventh none, a daily limit of 100. The value is
        // read through Bob although it was set through Ann, which shows that they share one
        // partnership: 4500 + 100 = 4600.
        Assert.Equal((8, 10, 0), (wins[0].bonus_virir, wins[9].partner_exp_delta, wins[10].partner_exp_delta));
        Assert.Equal(4600, World.Server.Run(call => Partnership.Of(call.Find(bob.OpenId)!)!.Exp));

        static Action<Account> Wed(string partner) => account => account.Get<Circle>().PartnerId = partner;
    }

    /// <summary>
    /// Ann and her mate Bob read the message in both cases; the chat type decides whether Eve on
    /// the other side does.
    /// </summary>
    [Theory]
    [InlineData(ChatType.CT_GAMEROOM, true)]
    [InlineData(ChatType.CT_MATCH_TEAM, false)]
    public void Those_at_the_result_can_write_to_all_or_to_their_side(ChatType type, bool doRivalsRead)
    {
        var (ann, bob, eve) = (World.AddPlayer("Ann"), World.AddPlayer("Bob"), World.AddPlayer("Eve"));
        var played = Start(ann);
        var team = played.Order.Seats.Single(seat => !seat.IsBot).Player.Team;
        var mate = played.Order.Seats.First(seat => seat.IsBot && seat.Player.Team == team);
        var rival = played.Order.Seats.First(seat => seat.Player.Team != team);
        List<MatchSeat> seats = [.. played.Order.Seats.Select(seat => seat == mate ? Seat(seat, bob) : seat == rival ? Seat(seat, eve) : seat)];
        // The changed seats go in with the result, so the server learns from the ended match who
        // is on which side.
        End(played with { Order = played.Order with { Seats = seats } }, ann, Bounty, MatchResultType.MRT_WIN, 1);
        ann.Send(new CSChatMessage { chat_type = type, chat_msg = new() { msg = "gg" } });
        World.Run(0.5);
        Assert.Equal([true, true, doRivalsRead], new[] { ann, bob, eve }.Select(player => player.Inbox.OfType<SCChatMessage>().Any()));

        static MatchSeat Seat(MatchSeat bot, ProtocolClient player) => bot with { OpenId = player.OpenId, Player = bot.Player with { AI = null } };
    }

    /// <summary>
    /// Opens a copy of the database in a second server and reads the account there, so it sees what
    /// is on disk and not what the running server has in memory. Returns -1 three times if the
    /// account was not saved.
    /// </summary>
    private (int Exp, int WeeklyPoints, int Matches) AfterKill(string openId)
    {
        // The random part of the name lets a test call this several times without mixing the
        // copies.
        var folder = Directory.CreateDirectory(Path.Combine(World.Server.Options.Folder, $"killed-{Guid.NewGuid()}")).FullName;
        // Files that belong to the database are copied with it, except the lock of the running
        // server.
        foreach (var file in Directory.GetFiles(World.Server.Options.Folder, "server.db*").Where(file => !file.EndsWith(".lock")))
            File.Copy(file, Path.Combine(folder, Path.GetFileName(file)));
        using var heir = new SteppedServer(folder);
        return heir.Server.Run(call => call.Find(openId) is { } account
            ? (account.Inventory.Count(EMoneyType.kExp), account.Get<Scores>().PointsIn(RankingMode.RM_WEEKLY_RANKING),
                account.Get<MatchRecords>().History.Count)
            : (-1, -1, -1));
    }

    /// <summary>
    /// Has a match found for the player, with others in parties of their own, and waits until it
    /// runs. Returns its order and ranks with an empty result for the tests to replace. The match
    /// itself goes on in the server.
    /// </summary>
    private MatchEnded Start(ProtocolClient player, int mode = Bounty, IEnumerable<ProtocolClient>? others = null)
    {
        var found = (others ?? []).Prepend(player).Select(static (one, party) => new FoundPlayer(one.OpenId, party)).ToList();
        World.Server.Run(call => call.Raise(new MatchFound(mode, found, 0)));
        player.Take<SCMatchRoomJoined>();
        // The order and the judge are read below and must not be null, so the server first has to
        // get past the wait before the match.
        World.Run(21);
        return new(World.Server.Run(call => Matches.OrderOf(call.Find(player.OpenId)!))!, new(), Matches.JudgeOf(World.Server, player.OpenId)!.Ranks);
    }

    /// <summary>Ends a copy of the match with this result. The other players have done nothing.</summary>
    private MatchResult End(MatchEnded played, ProtocolClient player, int mode, MatchResultType outcome, uint kills, uint score = 0,
        SCMatchRoomJoined? room = null, int found = 0, int[]? scores = null)
    {
        // Needs exactly one seat with the player's ID, and seats in slot order, because the slot
        // is used as an index below.
        var seat = played.Order.Seats.Single(seat => seat.OpenId == player.OpenId);
        var result = new SCMatchResult { is_breaktime = played.Order.IsBreaktime };
        // The middle comparison asks whether being on the player's side agrees with winning. After
        // a win the own side is placed 1 and the rivals 2; after a loss or a quit it is the other
        // way round. In a draw everyone is 1.
        result.results.AddRange(played.Order.Seats.Select(other => new MatchResult
        {
            survival_ranking = outcome == MatchResultType.MRT_DRAW || other.Player.Team == seat.Player.Team == (outcome == MatchResultType.MRT_WIN) ? 1 : 2,
        }));
        result.team_scores.AddRange(scores ?? []);
        var entry = result.results[seat.Slot];
        (entry.result, entry.kills, entry.mode_score, entry.item_virir_delta) = (outcome, kills, score, found);
        (room ??= new()).game_mode = (GameMode)mode;
        // The mode was written into the room that was passed in, so a caller's room changes too.
        // Once Run returns, entry holds what the server has paid.
        World.Server.Run(call => call.Raise(played with { Order = played.Order with { Room = room }, Result = result }));
        return entry;
    }
}
