/*
 * Plays matches between computer players of one level to measure how often the side of a grown
 * player wins, and how often pets use their skills. Run gives CountWins a function that grows a
 * player. CountWins applies it to one place in each match, after Equip has given everybody the
 * same start. CountPetSkills instead gives each player a pet at the level that opens the skill to
 * be counted.
 */
using Kiv.Protocol;
using Kiv.Simulation.Referee;
using Kiv.Tables.Characters;
using Kiv.Tables.Economy.Growth;

namespace Kiv.Bench;

/// <summary>Measures what growth brings in a match. All players are equally good.</summary>
internal static class GrowthBench
{
    /// <summary>
    /// The three modes have two maps and eight places each. That makes 48 combinations, so 1200
    /// matches play each of them 25 times.
    /// </summary>
    private const int Matches = 1200, PetMatches = 540, Level = 4;

    /// <summary>The skills of a new account.</summary>
    private const int Pin = 2001011, SecondSkill = 2002011;

    private static readonly GameMode[] SkillModes = [GameMode.GM_STANDARD, GameMode.GM_21_BOUNTY_4V4, GameMode.GM_21_TEAM_EAT_DUMPLING];

    /// <summary>One of eight players is fully grown, or has only taken the first step of each kind.</summary>
    [Bench("growth")]
    private static void Run(Report report)
    {
        Tournament.LoadTables();
        int[] cores = [.. CoreTable.Get()!.Rows.Select(row => row.ID).Take(5)];
        // About 50 % would mean that growth brings nothing, since the sides are otherwise alike.
        report.Add("growth.first_steps", CountWins(player => Grow(player, grade: 2, skillLevel: 2, [(cores[0], 1)], petLevel: 1)),
            "% of the matches won by the side of one grown player");
        report.Add("growth.full", CountWins(player => Grow(player, grade: 5, skillLevel: 10, [.. cores.Select(core => (core, 10))], petLevel: 10)),
            "% of the matches");
    }

    /// <summary>Counts how often each skill of a pet acts in a match at the level at which it opens.</summary>
    [Bench("pets")]
    private static void CountPetSkills(Report report)
    {
        Tournament.LoadTables();
        var modes = BotsBench.Modes.Where(mode => mode is { Teams: 2, Players: > 2 }).ToList();
        // Holds one entry for each skill, so a pet with three skills is here three times, each
        // time with the level for that slot.
        var pets = PetTable.Get()!.Rows
            .SelectMany(pet => pet.SkillList.Select((skill, slot) => (pet.ID, Skill: skill, Level: PetTableExtension.GetUnlockLevel(slot)))).ToArray();
        var uses = Enumerable.Range(0, PetMatches).AsParallel().SelectMany(i =>
        {
            var (_, mode, players, teams, maps) = modes[i % modes.Count];
            var settings = BotsBench.Create(mode, maps[i / modes.Count % maps.Length], players, teams, _ => Level, (ulong)i + 1);
            // Each match begins seven entries further on and wraps around at the end of the list.
            // With eight players, match 1 begins at entry 7 and takes eight in a row.
            var chosen = Enumerable.Range(0, players).Select(player => pets[(i * 7 + player) % pets.Length]).ToArray();
            using var match = new LocalMatch(settings with
            {
                Players = [.. settings.Players.Select((player, place) => Equip(player) with { PetID = chosen[place].ID, PetLevel = chosen[place].Level })],
            });
            while (!match.IsOver)
                match.Update(1 / 60f);
            return chosen.Select((pet, place) => (pet.Skill, Uses: match.Core.Players[place].PetSkills!.GetUseCount(pet.Skill))).ToList();
        }).ToLookup(one => one.Skill, one => one.Uses);
        foreach (var (_, skill, level) in pets)
        {
            // Average throws for a skill without any match, so each must have been given out at
            // least once. The name loses everything up to its second underscore. Min turns counts
            // into 0 or 1, which gives the share of matches with any use.
            report.Add($"pets.{PetSkillDescriptionTable.GetTableRow(skill)!.Name.Split('_', 3)[^1].ToLowerInvariant()}", uses[skill].Average(),
                $"uses a match at level {level}, in {100 * uses[skill].Average(count => Math.Min(1, count)):0} % of {uses[skill].Count()} matches");
        }
    }

    private static double CountWins(Func<MatchPlayer, MatchPlayer> grow)
    {
        var boards = BotsBench.Modes.Where(mode => SkillModes.Contains(mode.Mode)).ToList();
        return 100 * Enumerable.Range(0, Matches).AsParallel().Average(i =>
        {
            // For i = 20 the mode is 20 % 3 = 2, the map 20 / 3 % 2 = 0 and the grown place 20 / 6
            // % 8 = 3.
            var (_, mode, players, teams, maps) = boards[i % boards.Count];
            var settings = BotsBench.Create(mode, maps[i / boards.Count % maps.Length], players, teams, _ => Level, (ulong)i + 1);
            // Each place has its turn, so that no side has an advantage.
            var grown = i / (boards.Count * maps.Length) % players;
            using var match = new LocalMatch(settings with
            {
                Players = [.. settings.Players.Select(Equip).Select((player, place) => place == grown ? grow(player) : player)],
            });
            while (!match.IsOver)
                match.Update(1 / 60f);
            // Relies on a player's UID being their place in the settings. A draw counts half.
            return match.Ranks.First(rank => rank.Player.UID == grown).Outcome switch { MatchOutcome.Win => 1, MatchOutcome.Draw => 0.5, _ => 0.0 };
        });
    }

    /// <summary>
    /// Must run before Grow, whose grade replaces the 1 set here.
    /// </summary>
    private static MatchPlayer Equip(MatchPlayer player)
    {
        var character = CharacterTable.GetTableRow(player.CharacterType)!;
        return player with { CharacterGrade = 1, Skills = new(character.OwnSuperSkillId, Pin, SecondSkill, character.CharacterSkillId) };
    }

    /// <summary>
    /// Raises the level of the character's own super skill only. The other three skills get no
    /// entry.
    /// </summary>
    private static MatchPlayer Grow(MatchPlayer player, int grade, int skillLevel, IReadOnlyList<(int, int)> cores, int petLevel) => player with
    {
        CharacterGrade = grade,
        SkillLevels = new Dictionary<int, int> { [CharacterTable.GetTableRow(player.CharacterType)!.OwnSuperSkillId] = skillLevel },
        Cores = cores,
        PetID = 1,
        PetLevel = petLevel,
    };
}
