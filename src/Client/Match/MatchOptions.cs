using System.Globalization;
using System.Text.Json;
using System.Text.Json.Serialization;
using Kiv.Engine.Content;
using Kiv.Simulation.Referee;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using Kiv.Tables.Skills;

namespace Kiv.Client.Match;

/// <summary>
/// Creates a <see cref="MatchPlan"/> from the settings file and the command line options of <c>./play match</c>. The tables must be loaded
/// before.
/// </summary>
public static class MatchOptions
{
    private const string File = "Configs/LocalMatch";
    private const int LongestMatch = 3600;

    private static readonly string[] Names = ["--mode", "--map", "--players", "--level", "--character", "--seconds", "--seed", "--watch"];

    private static readonly JsonSerializerOptions Format = new()
    {
        Converters = { new JsonStringEnumConverter() }, ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow, RespectNullableAnnotations = true,
    };

    public static string Help => $"""
        ./play match [options]
          --mode ID        see below
          --map ID         see below; by default one that suits the mode. Or the path of a board file
          --players N      2 to {MatchPlan.MostPlayers}
          --level N        how well computer players play, 1 to {MatchPlan.BestLevel}
          --character ID   your character, see below
          --seconds N      length of the match
          --seed N         the same match again
          --watch yes      you only watch

        Modes
        {List(Modes.Select(static row => (row.ID, $"{English(row.ModeName)}, {row.PlayerCount} players")))}

        Maps
        {List(Maps.Select(static row => (row.ID, $"{English(row.Name)}, up to {LocalMatch.CountStarts(row.ID)} players")))}

        Characters
        {List(Characters.Select(static row => (row.ID, English(row.DispName))))}
        """;

    private static IEnumerable<GameModesTable.GameModesData> Modes => GameModesTable.Get()!.Rows.Where(static row => row.PlayerCount > 1);
    private static IEnumerable<MapsTable.MapsData> Maps => MapsTable.Get()!.Rows;
    private static IEnumerable<CharacterTable.CharacterData> Characters => CharacterTable.Get()!.Rows;

    /// <summary>
    /// Returns the plan for the options. Returns null if no match should start, because the options ask for help or are invalid. The help
    /// or the error has then been printed already.
    /// </summary>
    public static MatchPlan? Parse(Resources resources, IReadOnlyList<string> options, TextWriter output, TextWriter errors)
    {
        if (options.Any(static option => option is "--help" or "-h"))
        {
            output.WriteLine(Help.ForShell());
            return null;
        }
        try
        {
            return Read(resources, errors.WriteLine).With(options);
        }
        catch (FormatException error)
        {
            errors.WriteLine($"{error.Message} (see {"./play match --help".ForShell()})");
            return null;
        }
    }

    /// <summary>
    /// Reads the settings file. If it is missing or invalid, returns the default plan. An invalid file also causes a warning.
    /// </summary>
    public static MatchPlan Read(Resources resources, Action<string> warn)
    {
        try
        {
            return resources.Load<TextResource>(File) is not { } text ? MatchPlan.Default
                : Check(JsonSerializer.Deserialize<MatchPlan>(text.Text, Format) ?? throw new FormatException("it holds no settings"));
        }
        catch (Exception error) when (error is JsonException or FormatException)
        {
            var fault = error is JsonException json ? $"line {json.LineNumber + 1} can't be read{(json.Path is null or "$" ? "" : $" at {json.Path[2..]}")}"
                : error.Message;
            warn($"localmatch.json: {fault}; playing with the defaults");
            return MatchPlan.Default;
        }
    }

    /// <summary>Applies the options, which are a list of alternating names and values.</summary>
    /// <exception cref="FormatException">An option is unknown or has an invalid value.</exception>
    public static MatchPlan With(this MatchPlan plan, IReadOnlyList<string> options)
    {
        var values = Pair(options);
        var mode = Take("--mode");
        var board = values.GetValueOrDefault("--map") is { } path && !int.TryParse(path, CultureInfo.InvariantCulture, out _) ? path : null;
        var map = board == null ? Take("--map") : MapsTable.Get()!.GetRowByFilename(Path.GetFileNameWithoutExtension(board))?.ID ?? 0;
        var count = Take("--players", 2, MatchPlan.MostPlayers);
        if (mode != null)
            plan = plan.Seating(FindMode(mode.Value), count) with { Duration = null };
        else if (count != null)
            plan = plan.Seating(plan.Mode, count);
        if ((mode ?? map ?? count) != null)
            plan = plan with { Next = [], Board = board, Map = map ?? FindMap(plan, keepsMap: mode == null) };
        if (Take("--level", 1, MatchPlan.BestLevel) is { } level)
            plan = plan with { Players = [.. plan.Players.Select(player => player with { AILevel = level })], FriendLevel = level, RivalLevel = level };
        if (Take("--character") is { } character)
            plan = plan with { Players = [.. plan.Players.Select((player, i) => i == Math.Max(0, plan.Me) ? player with { Character = character } : player)] };
        return Check(plan with
        {
            Duration = Take("--seconds", 1, LongestMatch) ?? plan.Duration,
            Seed = (ulong?)Take("--seed") ?? plan.Seed,
            Me = values.GetValueOrDefault("--watch") switch
            {
                "yes" => -1,
                null or "no" => plan.Me,
                var other => throw new FormatException($"--watch takes yes or no, not '{other}'"),
            },
        });

        int? Take(string name, int least = 0, int most = int.MaxValue) => !values.TryGetValue(name, out var value) ? null
            : int.TryParse(value, CultureInfo.InvariantCulture, out var number) && number >= least && number <= most ? number
            : throw new FormatException($"{name} takes a number{(most < int.MaxValue ? $" from {least} to {most}" : "")}, not '{value}'");
    }

    private static Dictionary<string, string> Pair(IReadOnlyList<string> options)
    {
        var values = new Dictionary<string, string>();
        foreach (var pair in options.Chunk(2))
            values[pair[0]] = !Names.Contains(pair[0]) ? throw new FormatException($"there is no option {pair[0]}")
                : pair is [_, var value] ? value : throw new FormatException($"{pair[0]} has no value");
        return values;
    }

    private static GameMode FindMode(int id)
    {
        if (id != (int)GameMode.GM_21_RANDOM_MODE)
            return (GameMode)id;
        var real = Modes.Where(static row => Maps.Any(map => map.EnableGameMode.Contains(row.ID))).ToArray();
        return (GameMode)real[GlobalRandom.Source.Next(real.Length)].ID;
    }

    /// <summary>
    /// Finds a board on which this plan can be played. The current board comes first, then one made for the mode, then the smallest.
    /// </summary>
    private static int FindMap(MatchPlan plan, bool keepsMap) => Maps
        .Where(map => FindFault(plan.Mode, map.ID, plan.Players.Count) == null)
        .OrderBy(map => (!(keepsMap && map.ID == plan.Map), !map.EnableGameMode.Contains((int)plan.Mode)))
        .ThenBy(map => map.EnableGameMode.Contains((int)plan.Mode) ? 0 : LocalMatch.CountStarts(map.ID))
        .FirstOrDefault()?.ID
        ?? throw new FormatException(Modes.Any(row => row.ID == (int)plan.Mode) ? $"no map of mode {(int)plan.Mode} has room for {plan.Players.Count} players"
            : $"there is no mode {(int)plan.Mode}");

    private static string? FindFault(GameMode mode, int map, int players)
    {
        if (!Modes.Any(row => row.ID == (int)mode))
            return $"there is no mode {(int)mode}";
        if (MapsTable.GetTableRow(map) is not { } board)
            return $"there is no map {map}";
        // A mode may need homes, sandbars or moles. These are part of the board, so not every board fits the mode.
        var rules = ModeRules.Get(mode, players);
        var madeFor = board.EnableGameMode.Select(other => ModeRules.Get((GameMode)other, players));
        if ((rules.HasFlags || rules.HasZones) && !madeFor.Any(other => other.MatchType == rules.MatchType)
            || rules.HasSpouts && !madeFor.Any(static other => other.HasSpouts))
            return $"map {map} lacks what mode {(int)mode} is played with";
        return LocalMatch.CountStarts(map) is var starts && starts < players ? $"map {map} has room for {starts} players, not {players}" : null;
    }

    private static string? FindBoardFault(MatchPlan plan)
    {
        if (plan.Board == null)
            return FindFault(plan.Mode, plan.Map, plan.Players.Count);
        try
        {
            return !Modes.Any(row => row.ID == (int)plan.Mode) ? $"there is no mode {(int)plan.Mode}"
                : LocalMatch.CountStarts(plan.ReadBoard()!.Value) is var starts && starts < plan.Players.Count
                    ? $"{plan.Board} has room for {starts} players, not {plan.Players.Count}" : null;
        }
        catch (Exception error) when (error is IOException or UnauthorizedAccessException)
        {
            return $"there is no map {plan.Board}";
        }
        catch (Exception error) when (error is JsonException or KeyNotFoundException or InvalidOperationException)
        {
            return $"{plan.Board} is no board: {error.Message}";
        }
    }

    private static string? FindKeysFault(MatchPlan plan)
    {
        var people = plan.People.Select(person => plan.KeysOf(person)!).ToArray();
        var shared = people.SelectMany(static keys => keys.All.Distinct()).CountBy(static key => key).FirstOrDefault(static key => key.Value > 1);
        return people.Length > MatchPlan.MostPeople ? $"{MatchPlan.MostPeople} people can share the keyboard, not {people.Length}"
            : people.Any(static keys => keys.Buttons.Any(static button => button.Count == 0)) ? "a button has no key"
            : shared.Value > 1 ? $"two people have the key {shared.Key}" : null;
    }

    private static string? FindFault(PlayerPlan? player) =>
        player == null ? "a player is empty"
        : !Characters.Any(row => row.ID == player.Character) ? $"there is no character {player.Character}"
        : player.AILevel is < 0 or > MatchPlan.BestLevel ? $"there is no level {player.AILevel}"
        : player.Team < 0 ? $"there is no team {player.Team}"
        : player.Pet != 0 && PetTable.GetTableRow(player.Pet) == null ? $"there is no pet {player.Pet}"
        : FindSkillFault([player.SuperSkill, player.Skill1, player.Skill2]);

    private static string? FindSkillFault(IEnumerable<int> skills) =>
        skills.FirstOrDefault(static id => id != 0 && SkillTable.GetTableRow(id) == null) is not 0 and var id ? $"there is no skill {id}" : null;

    private static MatchPlan Check(MatchPlan plan)
    {
        string?[] faults =
        [
            plan.Players.Count is < 2 or > MatchPlan.MostPlayers ? $"2 to {MatchPlan.MostPlayers} can play, not {plan.Players.Count}" : null,
            plan.Me < -1 || plan.Me >= plan.Players.Count ? $"there is no player {plan.Me} to be Me" : null,
            plan.Duration <= 0 || plan.Next.Any(static next => next?.Seconds <= 0) ? "a match must last some seconds" : null,
            FindBoardFault(plan),
            FindSkillFault(plan.SuperSkills),
            .. plan.Players.Select(FindFault),
            plan.Players.Contains(null!) ? null : FindKeysFault(plan),
            .. plan.Next.Select(next => next == null ? "a next match is empty" : FindFault(next.Mode, next.Map, plan.Seating(next.Mode).Players.Count)),
        ];
        return faults.FirstOrDefault(static fault => fault != null) is { } first ? throw new FormatException(first) : plan;
    }

    /// <summary>
    /// Returns an English text. The help uses no other language, because it is written before the player's language is known.
    /// </summary>
    private static string English(string key) => I18N.Get(key, I18N.Localization.kEnglish);

    private static string List(IEnumerable<(int Id, string Name)> rows) => string.Join('\n', rows.Select(static row => $"  {row.Id,4}  {row.Name}"));
}
