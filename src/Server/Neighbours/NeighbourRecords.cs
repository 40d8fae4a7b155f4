using Kiv.Server.Results;

namespace Kiv.Server;

/// <summary>The past that a neighbour's profile shows: it grows with his level.</summary>
internal static class NeighbourRecords
{
    private static readonly GameMode[] Modes = [GameMode.GM_21_BOUNTY_3V3, GameMode.GM_21_TEAM_EAT_DUMPLING, GameMode.GM_21_STANDARD_3V3];

    [Listener]
    private static void Invent(Call call, WorldCreated created)
    {
        foreach (var (number, neighbour) in Neighbours.All(call).Index())
        {
            var records = neighbour.Get<MatchRecords>();
            foreach (var (place, mode) in Modes.Index())
            {
                var played = neighbour.Profile.Level * (1 + (number + place) % 3);
                var (wins, pops) = (played * (40 + (number * 7 + place * 5) % 21) / 100, played * 2 + number);
                records.Statistics.Add(new()
                {
                    game_mode_id = (int)mode, play_count = played, win = wins, lose = played - wins, kill = pops, death = played * 2, save = played,
                    capture = pops + played, score = pops * 2, maximum_score = 8 + number % 5, maximum_winning_streak = Math.Min(wins, 2 + number % 4),
                });
                foreach (var (feat, count) in ((EFeat, int)[])[(EFeat.kMatch, played), (EFeat.kWin, wins), (EFeat.kPop, pops), (EFeat.kRescue, played)])
                    Achievements.Count(neighbour, feat, count);
            }
            records.Honors[MatchRecords.MvpHonor] = records.Honors[MatchRecords.PraiseHonor] = neighbour.Profile.Level / 2;
        }
    }
}
