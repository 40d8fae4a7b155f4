/*
 * Fills the neighbours' profiles with statistics, recent matches and past seasons when a world is
 * created. Invent derives the statistics from level and number by plain arithmetic, without
 * chance. InventMatches rolls dice for teams and scores, and has AsSeenBy turn each match into one
 * history entry per player. InventSeasons takes its places from NeighbourPlay. The neighbours must
 * exist already, so their creation has to run before this listener.
 */
using Kiv.Tables.Skills;
using static Kiv.Protocol.MatchResult.MatchResultCategory;

namespace Kiv.Server;

/// <summary>Invents the match records in a neighbour's profile. Neighbours of a higher level have more of them.</summary>
internal static class NeighbourRecords
{
    private const int RecentMatches = 4, PastSeasons = 2, TeamSize = 3, SecondsBetweenMatches = 5 * 60 * 60;

    private static readonly GameMode[] Modes = [GameMode.GM_21_BOUNTY_3V3, GameMode.GM_21_TEAM_EAT_DUMPLING, GameMode.GM_21_STANDARD_3V3];

    [Listener]
    private static void Invent(Call call, WorldCreated created)
    {
        foreach (var (number, neighbour) in Neighbours.All(call).Index())
        {
            var records = neighbour.Get<MatchRecords>();
            foreach (var (place, mode) in Modes.Index())
            {
                // The factor runs from 1 to 3 and differs between the modes of one neighbour.
                // Level 10, number 4 and place 1 give 10 * (1 + 5 % 3) = 30 matches.
                var played = neighbour.Profile.Level * (1 + (number + place) % 3);
                // Between 40 and 60 percent of the matches are won, rounded down. In the same
                // example 33 % 21 = 12 makes 52 percent, so 15 of 30 are wins, and the pops are 30
                // * 2 + 4 = 64.
                var (wins, pops) = (played * (40 + (number * 7 + place * 5) % 21) / 100, played * 2 + number);
                records.Statistics.Add(new()
                {
                    game_mode_id = (int)mode, play_count = played, win = wins, lose = played - wins, kill = pops, death = played * 2, save = played,
                    capture = pops + played, score = pops * 2, maximum_score = 8 + number % 5, maximum_winning_streak = Math.Min(wins, 2 + number % 4),
                });
                // The achievements get the same numbers as the statistics, summed over the modes,
                // so that the two agree in a profile.
                foreach (var (feat, count) in ((EFeat, int)[])[(EFeat.kMatch, played), (EFeat.kWin, wins), (EFeat.kPop, pops), (EFeat.kRescue, played)])
                    Achievements.Count(neighbour, feat, count);
            }
            records.Honors[MatchRecords.MvpHonor] = records.Honors[MatchRecords.PraiseHonor] = neighbour.Profile.Level / 2;
        }
        InventMatches(call);
        InventSeasons(call);
    }

    /// <summary>The neighbours have played these matches against each other, so each match is in the histories of all six.</summary>
    private static void InventMatches(Call call)
    {
        // The seed is fixed, so the results depend on the order of the rolls: adding or moving one
        // changes all that follow.
        var dice = new Random(Neighbours.Count);
        for (var round = 1; round <= RecentMatches; round++)
        {
            // Sorting by random keys shuffles the neighbours. All 24 fill four matches of six, so
            // each of them plays once per round and has four matches in the end.
            foreach (var players in Neighbours.All(call).OrderBy(_ => dice.Next()).Chunk(2 * TeamSize))
            {
                // Seats 0 to 2 form team 0, and seats 3 to 5 form team 1. The list is needed: a
                // lazy query would roll new snapshots each time it is read, and AsSeenBy couldn't
                // find its own player among them.
                var snapshots = players.Select((player, seat) => Snapshot(player, seat / TeamSize, dice)).ToList();
                // Round 1 was five hours ago and round 4 twenty, so the newest match is added
                // first.
                foreach (var (player, mine) in players.Zip(snapshots))
                    player.Get<MatchRecords>().History.Add(AsSeenBy(mine, snapshots, call.Now - round * SecondsBetweenMatches));
            }
        }
    }

    private static PbMatchHistory.PbSnapshot Snapshot(Account player, int team, Random dice)
    {
        var (pops, skills) = (dice.Next(5), Shuffled(ESkillClassType.kNormalSkill));
        return new()
        {
            nickname = player.Profile.Nickname, team = team, char_id = player.Get<Loadout>().Character, skill1 = skills[0], skill2 = skills[1],
            super_skill = Shuffled(ESkillClassType.kSuperSkill)[0], super_skill_grade = 1, mode_score = pops, kill = pops, capture = pops + dice.Next(3),
            save = dice.Next(3),
        };

        // Taking the first entries of a shuffled list, instead of rolling twice, keeps skill1 and
        // skill2 from being the same entry.
        List<int> Shuffled(ESkillClassType kind) => [.. Bots.Skills(kind).OrderBy(_ => dice.Next())];
    }

    private static PbMatchHistory AsSeenBy(PbMatchHistory.PbSnapshot mine, List<PbMatchHistory.PbSnapshot> all, long time)
    {
        // The pops of the own team count as positive, the others as negative. At 7 to 5 one side
        // sees +2 and a win, the other sees -2 and a loss, so the six histories agree.
        var lead = all.Sum(one => one.team == mine.team ? one.mode_score : -one.mode_score);
        var past = new PbMatchHistory
        {
            game_mode = GameMode.GM_21_BOUNTY_3V3, scoring_match_type = ScoringMatchType.SMT_TEAM_BOUNTY, match_timestamp = time, my_snapshot = mine,
            result_category = lead > 0 ? MRC_WIN : lead < 0 ? MRC_LOSE : MRC_DRAW, char_id = mine.char_id, score = mine.mode_score,
            kill = mine.kill, capture = mine.capture, save = mine.save, super_skill = mine.super_skill, skill1 = mine.skill1, skill2 = mine.skill2,
        };
        foreach (var other in all.Where(other => other != mine))
            (other.team == mine.team ? past.team_snapshots : past.enemy_snapshots).Add(other);
        return past;
    }

    /// <summary>Adds past seasons with the same places as in the hall of fame.</summary>
    private static void InventSeasons(Call call)
    {
        var current = call.Calendar.Season.Number;
        // In season 5 this covers seasons 3 and 4, in season 2 only season 1, and in season 1
        // none.
        for (var season = Math.Max(1, current - PastSeasons); season < current; season++)
        {
            foreach (var mode in Ladder.Modes)
            {
                foreach (var placing in NeighbourPlay.Remember(call, season, mode))
                    placing.Account.Get<Scores>().History.Add(new() { season = season, ranking_mode = mode, ladder_tier = Ladder.TierOf(placing.Points) });
            }
        }
    }
}
