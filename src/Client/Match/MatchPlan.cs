using System.Text.Json;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables.Characters;
using Kiv.Tables.Match;

namespace Kiv.Client.Match;

/// <summary>
/// All settings of a match on this computer. The file <c>content/configs/localmatch.json</c> contains them in the same form, and command
/// line options can change single settings.
/// </summary>
public sealed record MatchPlan
{
    public const int MostPlayers = 16, MostPeople = 4, CharacterCount = 12, BestLevel = 10;

    /// <summary>The second team, which is blue.</summary>
    private const int UsersTeam = 1;

    public GameMode Mode { get; init; } = GameMode.GM_21_STANDARD_2V2;

    /// <summary>The map's id in the table of maps.</summary>
    public int Map { get; init; } = 1;

    /// <summary>The path of a board file that replaces the board of the map. The map can be 0 then.</summary>
    public string? Board { get; init; }

    /// <summary>
    /// The start value for random numbers. With the same seed and the same input, the match is always the same. Null makes each match
    /// different.
    /// </summary>
    public ulong? Seed { get; init; }

    /// <summary>The length of the match in seconds. Null for the mode's usual length.</summary>
    public float? Duration { get; init; }

    /// <summary>The players of the match, at most sixteen.</summary>
    public IReadOnlyList<PlayerPlan> Players { get; init; } = CreatePlayers(4, 2, 3);

    /// <summary>The index of the main user in the list of players. -1 if the computer plays all of them.</summary>
    public int Me { get; init; }

    /// <summary>The keys of the main user.</summary>
    public GameKeys Keys { get; init; } = new();

    /// <summary>The indexes of all people who play at this computer.</summary>
    public IEnumerable<int> People => Enumerable.Range(0, Players.Count).Where(i => i == Me || Players[i].Keys != null);

    /// <summary>The super skills from which a popped player can choose. With fewer than two there is no choice.</summary>
    public IReadOnlyList<int> SuperSkills { get; init; } = [];

    /// <summary>The modes and boards of the next matches, in this order. If the list is empty, the same match is played again.</summary>
    public IReadOnlyList<BoardPlan> Next { get; init; } = [];

    /// <summary>The levels of the computer players in the next matches, for the user's team and for its rivals.</summary>
    public int FriendLevel { get; init; } = 3;
    public int RivalLevel { get; init; } = 3;

    /// <summary>A match of two against two in the forest.</summary>
    public static MatchPlan Default { get; } = new();

    /// <summary>Returns the plan for the next match: the next board with the same user and new computer players.</summary>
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
            Players = [.. plan.Players.Select((player, i) => i == Me && me != null ? me with { Team = plan.TeamCount > 1 ? player.Team : me.Team }
                : player.Keys != null ? player
                : player with { Character = cast[i % cast.Length], AILevel = player.Team == myTeam ? FriendLevel : RivalLevel })],
        };
    }

    /// <summary>
    /// Returns the plan for another mode with new players. Without a count it uses the mode's usual number of players, or one that has room
    /// for all people at this keyboard. They stay, and friends and rivals of the user remain so as far as the sides have room.
    /// </summary>
    /// <exception cref="FormatException">There are more people than players.</exception>
    public MatchPlan Seating(GameMode mode, int? count = null)
    {
        var plan = this with { Mode = mode };
        var friends = People.Where(person => person != Me).Select(person => Players[person]).ToList();
        var people = friends.Count + (Me >= 0 ? 1 : 0);
        if (count < people)
            throw new FormatException($"{people} people play at this keyboard, so there must be as many players, not {count}");
        var usual = Math.Max(people, GameModesTable.GetTableRow((int)mode)?.PlayerCount ?? Players.Count);
        var players = CreatePlayers(count ?? usual, plan.TeamCount, 3);
        var (oldSide, side) = (Players.ElementAtOrDefault(Me)?.Team ?? UsersTeam, players.ElementAtOrDefault(Me)?.Team ?? UsersTeam);
        var free = Enumerable.Range(0, players.Length).Where(seat => seat != Me).ToList();
        if (Players.ElementAtOrDefault(Me) is { Keys: not null } me && Me < players.Length)
            players[Me] = Seat(me, Me);
        foreach (var friend in friends)
        {
            var seat = free.Where(seat => (players[seat].Team == side) == (friend.Team == oldSide)).DefaultIfEmpty(free[0]).First();
            free.Remove(seat);
            players[seat] = Seat(friend, seat);
        }
        return plan with { Players = players };

        // In a mode without sides, people keep the side of the last match for the next one.
        PlayerPlan Seat(PlayerPlan person, int seat) => plan.TeamCount > 1 ? person with { Team = players[seat].Team } : person;
    }

    /// <summary>Returns null for a player who isn't steered by the keyboard.</summary>
    public GameKeys? KeysOf(int player) => Players.ElementAtOrDefault(player)?.Keys ?? (player == Me ? Keys : null);

    /// <summary>Reads the board file at <see cref="Board"/>.</summary>
    public JsonElement? ReadBoard() => Board == null ? null : JsonDocument.Parse(File.ReadAllText(Board)).RootElement;

    /// <summary>
    /// Returns the names of the players by UID. A character has the same name in each match. If two players have the same character, the
    /// second one gets another name.
    /// </summary>
    public Dictionary<uint, string> NamePlayers()
    {
        var names = (AIFakeUserAsiaTable.Get()?.Rows ?? []).ToLookup(row => row.CharacterId, row => row.Nickname);
        var friends = People.Where(person => person != Me).ToList();
        var seen = new Dictionary<int, int>();
        var result = new Dictionary<uint, string>();
        for (var i = 0; i < Players.Count; i++)
        {
            var character = Players[i].Character;
            var number = seen[character] = seen.GetValueOrDefault(character) + 1;
            result[(uint)i] = i == Me ? I18N.Get("INGAMEUI:WORD_YOU")
                : friends.IndexOf(i) is >= 0 and var friend ? I18N.Format("TACTICS:WORD_PLAYER", friend + (Me < 0 ? 1 : 2))
                : names[character].ElementAtOrDefault(number - 1) is { } name ? I18N.Get(name) : $"{i + 1}";
        }
        return result;
    }

    private int TeamCount => Math.Max(1, GameModesTable.GetTableRow((int)Mode)?.TeamCount ?? 2);

    /// <summary>Creates the players of a match. The user belongs to <see cref="UsersTeam"/>.</summary>
    private static PlayerPlan[] CreatePlayers(int count, int teams, int level)
    {
        var size = (count + teams - 1) / teams;
        return [.. Enumerable.Range(0, Math.Max(0, count)).Select(i => new PlayerPlan
        {
            Character = i % CharacterCount + 1, Team = (UsersTeam + i / size) % teams, AILevel = level, AIType = i % 3 + 1,
        })];
    }
}

/// <param name="Seconds">The length of the match. Null for the mode's usual length.</param>
public sealed record BoardPlan(GameMode Mode, int Map, float? Seconds = null);

public sealed record PlayerPlan
{
    public int Character { get; init; } = 1;
    public int Team { get; init; }

    /// <summary>The level of the computer player from 1 to 10. With 0 the player stands still.</summary>
    public int AILevel { get; init; }
    public int AIType { get; init; } = 1;

    /// <summary>The keys of another person who plays at this keyboard instead of the computer. No two people can share a key.</summary>
    public GameKeys? Keys { get; init; }

    /// <summary>0 for the usual super skill of the character.</summary>
    public int SuperSkill { get; init; }
    public int Skill1 { get; init; } = 2002011;
    public int Skill2 { get; init; } = 2003011;

    /// <summary>True to shorten all cooldowns to two seconds, so that the user can try out the skills.</summary>
    public bool IsTraining { get; init; }
    public int Pet { get; init; }

    /// <summary>The ids of the clothes that the character wears.</summary>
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
