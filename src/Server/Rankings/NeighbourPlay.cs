using static Kiv.Protocol.MatchResult;

namespace Kiv.Server;

/// <summary>
/// Simulates the neighbours' matches. The results are calculated from the neighbour's number and the day, so they are always the same.
/// </summary>
internal static class NeighbourPlay
{
    private const int BestRating = 2300, MostCharmADay = 2, LongestCatchUp = 14, DaysOfASeason = 28, Luck = 300;

    public static void Begin(Call call)
    {
        foreach (var (number, account) in Neighbours.All(call).Index())
        {
            foreach (var mode in Ladder.Modes)
                account.Rated(mode, StrengthOf(number, mode));
            GetFlowers(account, number, 1 + Dice(number, -1).Next(12));
            Ladder.AddWeeklyPoints(account, MatchResultType.MRT_LOSE);
        }
    }

    /// <summary>Simulates the days after this one, up to today. Days before the current season or week don't count for it.</summary>
    public static void SpendDaysAfter(Call call, int lastDay)
    {
        var (calendar, today) = (call.Calendar, call.Calendar.Day);
        for (var day = Math.Max(lastDay + 1, today.Number - LongestCatchUp); day <= today.Number; day++)
        {
            var end = today.End - (today.Number - day) * (today.End - today.Start);
            Spend(call, day, isInSeason: end > calendar.Season.Start, isInWeek: end > calendar.Week.Start);
        }
    }

    /// <summary>Simulates a season in which the server never ran.</summary>
    public static void SpendSeason(Call call, int season)
    {
        for (var day = 0; day < DaysOfASeason; day++)
            Spend(call, -season * DaysOfASeason - day, isInSeason: true, isInWeek: false);
    }

    /// <summary>Invents the final ranking of a season before the server's first one.</summary>
    public static List<Placing> Remember(Call call, int season, RankingMode mode) => Leaderboards.Number(Neighbours.All(call)
        .Select((account, number) => (account, Rating: Math.Clamp(StrengthOf(number, mode) + Dice(number, season).Next(-Luck, Luck), Standing.FirstRating,
            BestRating + Luck)))
        .OrderByDescending(one => one.Rating));

    private static void Spend(Call call, int day, bool isInSeason, bool isInWeek)
    {
        foreach (var (number, account) in Neighbours.All(call).Index())
        {
            var dice = Dice(number, day);
            if (isInSeason)
                GetFlowers(account, number, dice.Next(MostCharmADay + 1));
            for (var matches = dice.Next(3 + number / 2); matches > 0; matches--)
            {
                var mode = Ladder.Modes[dice.Next(Ladder.Modes.Length)];
                var ladder = account.LadderOf(mode);
                // The neighbour plays against somebody with the same rating, so the rating slowly approaches the neighbour's strength.
                var hasWon = dice.NextDouble() < Ladder.ChanceOf(StrengthOf(number, mode), ladder.ladder_rating);
                if (isInSeason)
                    account.Rated(mode, Math.Min(BestRating, Ladder.RatingAfter(ladder, hasWon ? 1 : 0, ladder.ladder_rating)));
                if (isInWeek)
                    Ladder.AddWeeklyPoints(account, hasWon ? MatchResultType.MRT_WIN : MatchResultType.MRT_LOSE);
            }
        }
    }

    /// <summary>Gives the neighbour flowers from another neighbour.</summary>
    private static void GetFlowers(Account account, int number, int count)
    {
        if (count == 0)
            return;
        var (senders, sender) = (account.Get<Flowers>().Senders, Neighbours.All(account.Call).ElementAt((number + count) % Neighbours.Count).OpenId);
        senders[sender] = senders.GetValueOrDefault(sender) + count;
        Leaderboards.AddCharm(account, count);
    }

    /// <summary>Most neighbours are weak, so that new players soon overtake some of them.</summary>
    private static int StrengthOf(int number, RankingMode mode) =>
        Standing.FirstRating + (int)((BestRating - Standing.FirstRating) * Math.Pow((number + Dice(number, (int)mode).NextDouble()) / Neighbours.Count, 1.8));

    private static Random Dice(int number, int occasion) => new(unchecked((int)((number + 1) * 2654435761u ^ (uint)occasion * 40503u * (uint)(number + 7))));
}
