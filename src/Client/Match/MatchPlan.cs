using System.Text.Json;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// What a match on this machine is made of. The settings file <c>content/configs/localmatch.json</c> holds one as it stands
/// here; options of the command line change single things of it.
/// </summary>
public sealed record MatchPlan
{
    public const int MostPlayers = 16, MostPeople = 4, CharacterCount = 12, BestLevel = 10;

    public GameMode Mode { get; init; } = GameMode.GM_21_STANDARD_2V2;

    /// <summary>Row of the maps.</summary>
    public int Map { get; init; } = 1;

    /// <summary>Path of a board file to play in place of the map's own. The map may be 0 then.</summary>
    public string? Board { get; init; }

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

    /// <summary>Places in the list of the people at this machine.</summary>
    public IEnumerable<int> People => Enumerable.Range(0, Players.Count).Where(i => i == Me || Players[i].Keys != null);

    /// <summary>Super skills to choose from after each pop. Fewer than two are no choice.</summary>
    public IReadOnlyList<int> SuperSkills { get; init; } = [];

    /// <summary>Other modes and boards for the matches after this one, in turn. None means the same again.</summary>
    public IReadOnlyList<BoardPlan> Next { get; init; } = [];

    /// <summary>How well friends and rivals play in the matches after this one.</summary>
    public int FriendLevel { get; init; } = 3;
    public int RivalLevel { get; init; } = 3;

    /// <summary>The first match of each kind begins with a card that waits for a key.</summary>
    public bool ExplainsRules { get; init; }

    /// <summary>Two against two in the forest.</summary>
    public static MatchPlan Default { get; } = new();

    /// <summary>The plan for "again": the next board, the same user, other computer players.</summary>
    public MatchPlan Then()
    {
        if (Next.Count == 0)
            return this;
        var next = Next[0];
        var plan = Seating(next.Mode);
        var me = Players.ElementAtOrDefault(Me);
        var myTeam = plan.TeamCount > 1 ? plan.Players.ElementAtOrDefault(Me)?.Team : null;
        var cast = Enumerable.Range(1, CharacterCount).Except(People.Select(person => Players[person].Character)).ToArray();
        GlobalRandom.Source.Shuffle(cast);
        return plan with
        {
            Map = next.Map, Board = null, Duration = next.Seconds, Next = [.. Next.Skip(1), new BoardPlan(Mode, Map, Duration)],
            Players = [.. plan.Players.Select((player, i) => i == Me && me != null ? me with { Team = player.Team }
                : player.Keys != null ? player
                : player with { Character = cast[i % cast.Length], AILevel = player.Team == myTeam ? FriendLevel : RivalLevel })],
        };
    }

    /// <summary>The plan for that mode with new players: the given count, or the mode's own. People with keys of their own stay.</summary>
    public MatchPlan Seating(GameMode mode, int? count = null)
    {
        var plan = this with { Mode = mode };
        var players = CreatePlayers(count ?? GameModesTable.GetTableRow((int)mode)?.PlayerCount ?? Players.Count, plan.TeamCount, 3);
        return plan with
        {
            Players = [.. players.Select((player, i) =>
                Players.ElementAtOrDefault(i) is { Keys: not null } person ? person with { Team = player.Team } : player)],
        };
    }

    /// <summary>Null for a player whom no keys steer.</summary>
    public GameKeys? KeysOf(int player) => Players.ElementAtOrDefault(player)?.Keys ?? (player == Me ? Keys : null);

    /// <summary>The file at <see cref="Board"/>.</summary>
    public JsonElement? ReadBoard() => Board == null ? null : JsonDocument.Parse(File.ReadAllBytes(Board)).RootElement;

    /// <summary>By UID. A character has the same name in every match; a second one of its kind has the next.</summary>
    public Dictionary<uint, string> NamePlayers()
    {
        var names = (AIFakeUserAsiaTable.Get()?.Rows ?? []).ToLookup(row => row.CharacterId, row => row.Nickname);
        var seen = new Dictionary<int, int>();
        var result = new Dictionary<uint, string>();
        for (var i = 0; i < Players.Count; i++)
        {
            var character = Players[i].Character;
            var number = seen[character] = seen.GetValueOrDefault(character) + 1;
            result[(uint)i] = i == Me ? I18N.Get("INGAMEUI:WORD_YOU")
                : names[character].ElementAtOrDefault(number - 1) is { } name ? I18N.Get(name) : $"{i + 1}";
        }
        return result;
    }

    private int TeamCount => Math.Max(1, GameModesTable.GetTableRow((int)Mode)?.TeamCount ?? 2);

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

    /// <summary>Of one more person at this keyboard, who plays in place of the computer. None may be another person's key.</summary>
    public GameKeys? Keys { get; init; }

    /// <summary>0 for the character's own.</summary>
    public int SuperSkill { get; init; }
    public int Skill1 { get; init; } = 2002011;
    public int Skill2 { get; init; } = 2003011;

    /// <summary>Skills are ready again after two seconds, to try them out.</summary>
    public bool IsTraining { get; init; }
    public int Pet { get; init; }

    /// <summary>Items that the character wears.</summary>
    public IReadOnlyList<int> CharacterParts { get; init; } = [];

    public StSlotInfo ToSlot(uint uid) => new(uid) { PartIDs = [.. CharacterParts.Distinct()] };

    public MatchPlayer ToMatchPlayer(bool isMe)
    {
        var row = CharacterTable.GetTableRow(Character);
        var super = SuperSkill > 0 ? SuperSkill : row?.OwnSuperSkillId ?? 0;
        var passive = row?.CharacterSkillId ?? 0;
        return new MatchPlayer(Character, Team)
        {
            IsMe = isMe,
            AI = !isMe && Keys == null && AILevel > 0 && AIType > 0 ? new AIPattern((uint)AIType, 0, (uint)AILevel) : null,
            Skills = IsTraining ? GameCore.StSkillConfig.CreateForTraining(super, Skill1, Skill2, passive)
                : GameCore.StSkillConfig.CreateTableBased(super, Skill1, Skill2, passive),
            PetID = Pet > 0 ? Pet : null,
        };
    }
}
