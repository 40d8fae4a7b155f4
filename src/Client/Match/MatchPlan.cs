using Kiv.Client.Input;
using Kiv.Engine.Content;
using Kiv.Protocol;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;
using System.Text.Json;
using System.Text.Json.Serialization;

namespace Kiv.Client.Match;

/// <summary>
/// What a match on this machine is made of. The settings file <c>content/configs/localmatch.json</c> holds one as it stands
/// here; options of the command line change single things of it.
/// </summary>
public sealed record MatchPlan
{
    private const string File = "Configs/LocalMatch";
    private const int MostPlayers = 16, CharacterCount = 12;

    private static readonly JsonSerializerOptions Format = new()
    {
        Converters = { new JsonStringEnumConverter() }, ReadCommentHandling = JsonCommentHandling.Skip, AllowTrailingCommas = true,
        UnmappedMemberHandling = JsonUnmappedMemberHandling.Disallow,
    };

    public GameMode Mode { get; init; } = GameMode.GM_21_STANDARD_2V2;

    /// <summary>Row of the maps.</summary>
    public int Map { get; init; } = 1;

    /// <summary>The same seed and input give the same match; without one each is new.</summary>
    public ulong? Seed { get; init; }

    /// <summary>Length in seconds, in place of the mode's own.</summary>
    public float? Duration { get; init; }

    /// <summary>Up to sixteen.</summary>
    public IReadOnlyList<PlayerPlan> Players { get; init; } = CreatePlayers(4, 2, 3);

    /// <summary>Place in the list of the player at this machine; -1 when all are computer players.</summary>
    public int Me { get; init; }

    /// <summary>The keys of that player.</summary>
    public GameKeys Keys { get; init; } = new();

    /// <summary>Super skills to choose from after each pop. Fewer than two are no choice.</summary>
    public IReadOnlyList<int> SuperSkills { get; init; } = [];

    /// <summary>Other modes and boards for the matches after this one, in turn. None means the same again.</summary>
    public IReadOnlyList<BoardPlan> Next { get; init; } = [];

    /// <summary>How well friends and rivals play in the matches after this one.</summary>
    public int FriendLevel { get; init; } = 3;
    public int RivalLevel { get; init; } = 3;

    /// <summary>Two against two in the forest.</summary>
    public static MatchPlan Default { get; } = new();

    public static string Help => """
        --mode ID        row of the game modes (2001: two against two)
        --map ID         row of the maps, 1 to 18; by default one that suits the mode
        --players N      2 to 16
        --level N        how well computer players play, 1 to 10
        --character ID   your character, 1 to 12
        --seconds N      length of the match
        --seed N         the same match again
        --watch yes      you only watch
        """;

    /// <summary>The settings file, if there is one.</summary>
    public static MatchPlan Read(Resources resources) =>
        resources.Load<TextResource>(File) is { } text ? JsonSerializer.Deserialize<MatchPlan>(text.Bytes, Format) ?? Default : Default;

    /// <summary>Changes what the options say, as names and values in turn.</summary>
    /// <exception cref="FormatException">An option isn't known or its value makes no sense.</exception>
    public MatchPlan With(IReadOnlyList<string> options)
    {
        if (options.Count % 2 != 0)
            throw new FormatException($"{options[^1]} has no value");
        var values = options.Chunk(2).ToDictionary(static pair => pair[0], static pair => pair[1]);
        var plan = this;
        if (Take("--mode") is { } mode)
            plan = plan.InMode((GameMode)mode) with { Next = [], Duration = null };
        if (Take("--map") is { } map)
            plan = plan with { Next = [], Map = MapsTable.GetTableRow(map) != null ? map : throw new FormatException($"there is no map {map}") };
        var level = Take("--level");
        if (Take("--players") is { } count)
            plan = plan with { Players =
                CreatePlayers(count is > 1 and <= MostPlayers ? count : throw new FormatException("2 to 16 can play"), plan.TeamCount, 3) };
        if (level != null)
            plan = plan with { Players = [.. plan.Players.Select(player => player with { AILevel = level.Value })], FriendLevel = level.Value,
                RivalLevel = level.Value };
        if (Take("--character") is { } character && plan.Me >= 0)
            plan = plan with { Players = [.. plan.Players.Select((player, i) => i == plan.Me ? player with { Character = character } : player)] };
        if (Take("--seconds") is { } seconds)
            plan = plan with { Duration = seconds };
        if (Take("--seed") is { } seed)
            plan = plan with { Seed = (ulong)seed };
        if (values.Remove("--watch"))
            plan = plan with { Me = -1 };
        return values.Count == 0 ? plan : throw new FormatException($"there is no option {values.Keys.First()}");

        int? Take(string name) => !values.Remove(name, out var value) ? null
            : int.TryParse(value, out var number) ? number : throw new FormatException($"{name} needs a number, not '{value}'");
    }

    /// <summary>What "again" brings: the next board, the same user, other computer players.</summary>
    public MatchPlan Then()
    {
        if (Next.Count == 0)
            return this;
        var next = Next[0];
        var plan = InMode(next.Mode);
        var me = Players.ElementAtOrDefault(Me);
        var myTeam = plan.TeamCount > 1 ? plan.Players.ElementAtOrDefault(Me)?.Team : null;
        var cast = Enumerable.Range(1, CharacterCount).Where(id => id != me?.Character).ToArray();
        Random.Shared.Shuffle(cast);
        return plan with
        {
            Map = next.Map, Duration = next.Seconds, Next = [.. Next.Skip(1), new BoardPlan(Mode, Map, Duration)],
            Players = [.. plan.Players.Select((player, i) => i == Me && me != null ? me with { Team = player.Team }
                : player with { Character = cast[i % cast.Length], AILevel = player.Team == myTeam ? FriendLevel : RivalLevel })],
        };
    }

    private int TeamCount => Math.Max(1, GameModesTable.GetTableRow((int)Mode)?.TeamCount ?? 2);

    private MatchPlan InMode(GameMode mode)
    {
        if (GameModesTable.GetTableRow((int)mode) is not { PlayerCount: > 1 } row)
            throw new FormatException($"there is no mode {(int)mode}");
        var map = MapsTable.Get()!.Rows.FirstOrDefault(map => map.EnableGameMode.Contains((int)mode) && LocalMatch.CountStarts(map.ID) >= row.PlayerCount)?.ID
            ?? Map;
        return this with { Mode = mode, Map = map, Players = CreatePlayers(row.PlayerCount, Math.Max(1, row.TeamCount), 3) };
    }

    /// <summary>The user's side is the second, which is blue.</summary>
    private static PlayerPlan[] CreatePlayers(int count, int teams, int level)
    {
        var size = (count + teams - 1) / teams;
        return [.. Enumerable.Range(0, count).Select(i => new PlayerPlan
        {
            Character = i % CharacterCount + 1, Team = (1 + i / size) % teams, AILevel = level, AIType = i % 3 + 1,
        })];
    }
}

/// <param name="Seconds">Length, in place of the mode's own.</param>
public sealed record BoardPlan(GameMode Mode, int Map, float? Seconds = null);

public sealed record PlayerPlan
{
    public int Character { get; init; } = 1;
    public int Team { get; init; }

    /// <summary>1 to 10; 0 for a player that nobody moves.</summary>
    public int AILevel { get; init; }
    public int AIType { get; init; } = 1;

    /// <summary>0 for the character's own.</summary>
    public int SuperSkill { get; init; }
    public int Skill1 { get; init; } = 2002011;
    public int Skill2 { get; init; } = 2003011;

    /// <summary>Skills are ready again after two seconds, to try them out.</summary>
    public bool IsTraining { get; init; }
    public int Pet { get; init; }

    public MatchPlayer ToMatchPlayer(bool isMe)
    {
        var row = CharacterTable.GetTableRow(Character);
        var (super, passive) = (SuperSkill > 0 ? SuperSkill : row?.OwnSuperSkillId ?? 0, row?.CharacterSkillId ?? 0);
        return new MatchPlayer(Character, Team)
        {
            IsMe = isMe,
            AI = !isMe && AILevel > 0 && AIType > 0 ? new AIPattern((uint)AIType, 0, (uint)AILevel) : null,
            Skills = IsTraining ? GameCore.StSkillConfig.CreateForTraining(super, Skill1, Skill2, passive)
                : GameCore.StSkillConfig.CreateTableBased(super, Skill1, Skill2, passive),
            PetID = Pet > 0 ? Pet : null,
        };
    }
}
