using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;

namespace Kiv.Bench;

/// <summary>
/// Whether all characters are as good as each other: computer players of one level play everybody against everybody,
/// with the characters' own skills and without.
/// </summary>
internal static class CharacterBench
{
    private const int Matches = 300;
    private const int PlayersPerMatch = 8;
    private const uint Level = 8;

    /// <summary>Half of the matches everybody alone, half of them in two teams.</summary>
    private static readonly (GameMode Mode, int Map)[] Boards =
    [
        (GameMode.GM_SCORING_INDIV, 9), (GameMode.GM_STANDARD, 4), (GameMode.GM_SCORING_INDIV, 15), (GameMode.GM_STANDARD, 10),
    ];

    [Bench("characters")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        var plain = Play(hasSkills: false);
        var skilled = Play(hasSkills: true);
        foreach (var row in CharacterTable.Get()!.Rows)
        {
            if (!skilled.TryGetValue(row.ID, out var with) || !plain.TryGetValue(row.ID, out var without))
                continue;
            report.Add($"characters.{row.Name}", with.Worth / skilled.Values.Average(tally => tally.Worth), "of average");
            report.Add($"characters.{row.Name}.without_skill", without.Worth / plain.Values.Average(tally => tally.Worth), "of average");
            report.Add($"characters.{row.Name}.casts", with.Casts * 60 / with.Seconds, "a minute");
        }
    }

    private static Dictionary<int, Tally> Play(bool hasSkills)
    {
        var characters = CharacterTable.Get()!.Rows.Where(row => row.OwnSuperSkillId > 0).Select(row => row.ID).ToArray();
        Dictionary<int, Tally> tallies = characters.ToDictionary(id => id, _ => new Tally());
        Parallel.For(0, Matches, i =>
        {
            var players = new int[characters.Length];
            characters.CopyTo(players, 0);
            new SimRandom((ulong)i).Shuffle(players);
            var (mode, map) = Boards[i % Boards.Length];
            using var match = new LocalMatch(new()
            {
                Mode = mode,
                MapID = map,
                Seed = (ulong)i,
                Players =
                [
                    .. players.Take(PlayersPerMatch).Select((id, place) => new MatchPlayer(id, place % 2)
                    {
                        AI = new(1, 0, Level),
                        Skills = hasSkills ? null : new GameCore.StSkillConfig(0, 0, 0, 0),
                    }),
                ],
            });
            var pops = new (int Made, int Suffered, int Casts)[PlayersPerMatch];
            match.Core.Events.RegisterEventCallback<PlayerDeathEventData>(death =>
            {
                pops[death.DeadPlayer.UID].Suffered++;
                if (death.PlayerWhoKilled is { } killer)
                    pops[killer.UID].Made++;
            });
            match.Core.Events.RegisterEventCallback<SkillStateChangeEventData>(change =>
                pops[change.TargetPlayer.UID].Casts += change.ToStateType == ESkillStateType.kCast ? 1 : 0);
            while (!match.IsOver)
                match.Update(1 / 60f);
            lock (tallies)
            {
                for (var place = 0; place < PlayersPerMatch; place++)
                    tallies[players[place]].Add(pops[place], match.Core.CurrentTime);
            }
        });
        return tallies;
    }

    private sealed class Tally
    {
        private int _made;
        private int _suffered;

        /// <summary>Pops for each time popped.</summary>
        public double Worth => (double)_made / Math.Max(1, _suffered);

        public int Casts { get; private set; }

        public double Seconds { get; private set; }

        public void Add((int Made, int Suffered, int Casts) match, float seconds)
        {
            _made += match.Made;
            _suffered += match.Suffered;
            Casts += match.Casts;
            Seconds += seconds;
        }
    }
}
