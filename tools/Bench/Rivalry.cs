using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;

namespace Kiv.Bench;

/// <summary>Compares computer players of the same level who differ in one thing. They play many matches against each other.</summary>
internal static class Rivalry
{
    private const int PlayersPerMatch = 8;
    private const uint Level = 8;

    /// <summary>In half of the matches everybody plays alone, and in the other half there are two teams.</summary>
    private static readonly (GameMode Mode, int Map)[] Boards =
        [(GameMode.GM_SCORING_INDIV, 9), (GameMode.GM_STANDARD, 4), (GameMode.GM_SCORING_INDIV, 15), (GameMode.GM_STANDARD, 10)];

    public static Dictionary<int, Tally> Play(int matches, int[] entrants, Func<int, MatchPlayer> create)
    {
        var tallies = entrants.ToDictionary(id => id, _ => new Tally());
        Parallel.For(0, matches, i =>
        {
            int[] players = [.. entrants];
            new SimRandom((ulong)i).Shuffle(players);
            var (mode, map) = Boards[i % Boards.Length];
            using var match = new LocalMatch(new()
            {
                Mode = mode,
                MapID = map,
                Seed = (ulong)i,
                Players = [.. players.Take(PlayersPerMatch).Select((id, place) => create(id) with { Team = place % 2, AI = new(1, 0, Level) })],
            });
            var counts = Count(match);
            lock (tallies)
            {
                for (var place = 0; place < PlayersPerMatch; place++)
                    tallies[players[place]].Add(counts[place], match.Core.CurrentTime);
            }
        });
        return tallies;
    }

    /// <summary>Plays the match and counts pops and casts. Only casts of the skill on the player's button count.</summary>
    private static (int Made, int Suffered, int Casts)[] Count(LocalMatch match)
    {
        var counts = new (int Made, int Suffered, int Casts)[PlayersPerMatch];
        var skills = match.Core.Players.Select(player => player.SuperSkillId).ToArray();
        match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
        {
            counts[death.DeadPlayer.UID].Suffered++;
            if (death.PlayerWhoKilled is { } killer)
                counts[killer.UID].Made++;
        });
        match.Core.Events.RegisterEventCallback<EffectOfSkillEventData>(cast => counts[cast.CasterUID].Casts += cast.SkillId == skills[cast.CasterUID] ? 1 : 0);
        while (!match.IsOver)
            match.Update(1 / 60f);
        return counts;
    }

    public sealed class Tally
    {
        private int _made;
        private int _suffered;
        private int _casts;
        private double _seconds;

        /// <summary>The ratio of pops made to pops suffered.</summary>
        public double Worth => (double)_made / Math.Max(1, _suffered);

        public double CastsAMinute => _casts * 60 / _seconds;

        public void Add((int Made, int Suffered, int Casts) match, float seconds)
        {
            _made += match.Made;
            _suffered += match.Suffered;
            _casts += match.Casts;
            _seconds += seconds;
        }
    }
}
