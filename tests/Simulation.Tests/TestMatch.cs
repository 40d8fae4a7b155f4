using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;
using Kiv.Tables.Match;

namespace Kiv.Simulation.Tests;

/// <summary>
/// A match on a board that is written as text, with the top row first. Letters are players. The other signs are: . floor, # wall, + box, =
/// crate, * bush, &lt; and &gt; pipes that are open on this side, - pipe that is open on both sides, r raft that water moves, @ fort with
/// two hit points, and &amp; annex that shares the fort's hit points.
/// </summary>
public sealed class TestMatch
{
    public const float Tick = 1 / 60f;

    private static readonly Dictionary<char, string> Objects = new()
    {
        ['#'] = "wall", ['+'] = "box", ['='] = "crate", ['*'] = "bush",
        ['<'] = "pipe_left", ['>'] = "pipe_right", ['r'] = "raft", ['-'] = "tube", ['@'] = "fort annex", ['&'] = "annex",
    };

    private readonly Dictionary<char, Player> _players = [];

    private TestMatch(string board, Func<char, int> teamOf, ulong seed, InGameConfigTable constants, EGameModeType type, GameMode mode)
    {
        var environment = new SimEnvironment(seed)
        {
            Log = (message, error) => throw new InvalidOperationException(message, error),
        };
        Core = new SingleGameCore(environment);
        Core.LoadMap(CreateMap(board, out var starts), constants);
        Core.Initialize(GameCore.StInitializerConfigure.Default with { GameDuration = 60, GameType = type, CurrentGameMode = mode });
        foreach (var (letter, start) in starts.OrderBy(entry => entry.Key))
        {
            _players.Add(letter, Core.CreatePlayerAt<SinglePlayerRole>(new GameCore.StPlayerCreationConfig
            {
                UID = (uint)(letter - 'A' + 1),
                Team = teamOf(letter),
                StartingCoordinate = start,
                CharacterType = TestTables.Character,
                MaxHP = 1,
                InitialHP = 1,
                EscapedHP = 1,
                AsStartWithNeutralState = true,
            }));
        }
        Core.Start(0);
    }

    public SingleGameCore Core { get; }

    public Player this[char letter] => _players[letter];

    /// <summary><paramref name="teams"/> has a group of letters for each team. Players who aren't in it play alone.</summary>
    public static TestMatch On(string board, string teams = "", ulong seed = 1, InGameConfigTable? constants = null,
        EGameModeType type = EGameModeType.kRevival, GameMode mode = GameMode.GM_STANDARD)
    {
        string[] groups = teams.Split(' ');
        return new TestMatch(board, TeamOf, seed, constants ?? TestTables.Constants, type, mode);

        int TeamOf(char letter)
        {
            int group = Array.FindIndex(groups, members => members.Contains(letter));
            return group >= 0 ? group : letter;
        }
    }

    /// <summary>The cell at this column and row of the text, counted from the lower left.</summary>
    public static StCellCoord Cell(int x, int y) => new(x, y);

    public TestMatch Run(float seconds)
    {
        for (int ticks = (int)MathF.Round(seconds / Tick); ticks > 0; ticks--)
            Core.Update(Tick);
        return this;
    }

    public TestMatch PressBubble(char player)
    {
        Core.Events.SendEvent(new UserBubbleButtonDownEventData(this[player].UID));
        return this;
    }

    public TestMatch Hold(char player, EDirectionType direction)
    {
        float angle = StFacingAngleOf(direction);
        Core.Events.SendEvent(new UserMoveInputEventData(this[player].UID, true, angle));
        return this;
    }

    public TestMatch Release(char player)
    {
        Core.Events.SendEvent(new UserMoveInputEventData(this[player].UID, false, 0));
        return this;
    }

    /// <summary>Gives a player this super skill. It is ready after the lead time.</summary>
    public TestMatch Equip(char player, int skillId, float leadTime = 0)
    {
        Core.SetupPlayerSkills(this[player], GameCore.StSkillConfig.CreateTableBased(skillId, 0, 0, 0) with
        {
            CooltimeSpecified = true,
            SuperSkillLeadtimeInSec = leadTime,
        });
        return this;
    }

    /// <summary>Presses the player's button for the super skill.</summary>
    public TestMatch PressSkill(char player, bool isReleased = true)
    {
        var (uid, skill) = (this[player].UID, this[player].SuperSkillId);
        Core.Events.SendEvent(new UserSkillButtonDownEventData(uid, EInputType.kSuperSkillButton, skill, 0));
        if (isReleased)
            Core.Events.SendEvent(new UserSkillButtonUpEventData(uid, EInputType.kSuperSkillButton, skill, null));
        return this;
    }

    /// <summary>Adds a bubble to any cell, as if the player had just placed it there.</summary>
    public Bubble AddBubble(char owner, StCellCoord cell, int power, float fuse = 2.5f)
    {
        var bubble = Bubble.Create(Core, new()
        {
            Coordinate = cell, Power = power, CreatedTimestamp = Core.CurrentTimestamp, ExpireGameTime = Core.CurrentTime + fuse,
            OwnerUID = this[owner].UID, Team = this[owner].Team,
        });
        this[owner].BubbleDeployed();
        Core.PerformPlaceBubble(Core.TileAt(cell)!, bubble, Core.CurrentTimestamp);
        return bubble;
    }

    /// <summary>Returns a list that collects all events of this type from now on.</summary>
    public List<T> Watch<T>()
        where T : class, IKivEventData
    {
        List<T> records = [];
        Core.Events.RegisterEventCallback<T>(records.Add);
        return records;
    }

    public override string ToString() => BoardText.Draw(Core);

    public static JsonElement CreateMap(string board, out Dictionary<char, StCellCoord> starts)
    {
        string[] rows = board.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        starts = [];
        var tiles = new JsonArray();
        for (int y = 0; y < rows.Length; y++)
        {
            string row = rows[rows.Length - 1 - y];
            for (int x = 0; x < row.Length; x++)
            {
                var tile = new JsonObject();
                if (Objects.TryGetValue(row[x], out string? key))
                    tile["objects"] = new JsonArray([.. key.Split(' ').Select(one => new JsonObject { ["key"] = one })]);
                else if (char.IsAsciiLetterUpper(row[x]))
                    starts.Add(row[x], new StCellCoord(x, y));
                tiles.Add(tile);
            }
        }
        var map = new JsonObject
        {
            ["rows"] = rows.Length, ["cols"] = rows[0].Length, ["theme"] = TestTables.Theme, ["tiles"] = tiles,
        };
        return JsonSerializer.SerializeToElement(map);
    }

    private static float StFacingAngleOf(EDirectionType direction) => direction switch
    {
        EDirectionType.kRight => 90,
        EDirectionType.kDown => 180,
        EDirectionType.kLeft => 270,
        _ => 0,
    };
}
