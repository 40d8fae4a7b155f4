using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.Skills;
using Kiv.Simulation.World;
using Kiv.Tables;

namespace Kiv.Journeys.Board;

/// <summary>
/// A moment of a match on a board that is written as text, with the top row first. S is a rock, B a box, U a bush, V a shrub, R a roof and
/// T a tall roof. Small letters are items. Cells are counted from the upper left, as in the text.
/// </summary>
public sealed class Stage
{
    private const float ProtectedSeconds = 3;
    private static readonly Dictionary<char, int> Items = new() { ['b'] = 3009, ['p'] = 3010, ['s'] = 3011 };

    private static readonly Dictionary<char, string> Objects = new()
    {
        ['S'] = "rock", ['B'] = "box", ['C'] = "crate", ['L'] = "log", ['U'] = "bush", ['V'] = "shrub", ['R'] = "roof", ['T'] = "roof_tall",
    };

    private static readonly string[] Names =
        ["Mimo", "Zuzu", "Nori", "Pip", "Kiko", "Tully", "Juno", "Bo", "Ruru", "Momo", "Fay", "Lulu", "Koa", "Remi", "Suki", "Dodo"];

    private readonly List<(float Time, Action Do)> _script = [];

    public Stage(Host host, string theme, string[] board, params IReadOnlyList<MatchPlayer> players)
        : this(host, new LocalMatchSettings { Mode = GameMode.GM_STANDARD, Map = CreateMap(theme, board), Players = players })
    {
    }

    public Stage(Host host, LocalMatchSettings settings, MatchViewOptions? options = null)
    {
        GameTables.LoadOnce(host.Resources);
        Match = new LocalMatch(settings);
        // Waits until no player is protected any more.
        while (Core.CurrentTime < ProtectedSeconds)
            Match.Update(1 / 60f);
        View = new MatchView(host, Match.Core, (options ?? new MatchViewOptions()) with { Names = NamesFor(settings.Players.Count) });
        host.On(FramePhase.Match, () =>
        {
            while (_script.Count > 0 && _script[0].Time <= Core.CurrentTime - ProtectedSeconds)
            {
                var action = _script[0].Do;
                _script.RemoveAt(0);
                action();
            }
            Match.Update(host.Clock.Delta);
        });
    }

    /// <summary>A board with every kind of object.</summary>
    public static string[] Busy { get; } =
    [
        "..BU...C...UB..",
        ".S.B.S.b.S.B.S.",
        "B....B..p...L..",
        ".BS.B.....B.SB.",
        "U.s...S.S.....U",
        "UB............U",
        "..SB.S.U.S.BS..",
        "UB...........BU",
        "U..p.S...S.....",
        ".BS.B..b..B.SB.",
        "B......B......B",
    ];

    public LocalMatch Match { get; }
    public MatchView View { get; }
    public SingleGameCore Core => Match.Core;

    /// <summary>Runs the action at this time in seconds. Add actions in the order of their times.</summary>
    public void At(float time, Action action) => _script.Add((time, action));

    public static Dictionary<uint, string> NamesFor(int players) => Enumerable.Range(0, players).ToDictionary(i => (uint)i, i => Names[i % Names.Length]);

    public StCellCoord Cell(int column, int row) => new(column, Core.Height - 1 - row);

    public PlayerView Shown(int number) => View.Players.Find((uint)number)!;

    public Player Player(int number) => Core.GetPlayerByUID((uint)number)!;

    public void Stand(int player, float column, float row, EDirectionType facing = EDirectionType.kDown) =>
        Core.PerformSetPlayerPosition(Player(player), new Vector2(column + 0.5f, Core.Height - row - 0.5f), StFacingAngle.FromDirectionType(facing),
            stopped: true, ignorePass: true);

    public void Walk(int player, float degrees) => Core.Events.SendEvent(new UserMoveInputEventData((uint)player, true, degrees));

    public void Trap(int player)
    {
        Player(player).SetCapturedTime(5000);
        Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(Player(player));
    }

    /// <summary>Turns the player into a hunter.</summary>
    public void Catch(Player player) => Core.Events.SendEvent(
        new EffectOfSkillEventData(player.UID, Core.GameModeConfig.ZombieSkillIds[0], 1, player.TargetCoord, ScopeAreaData.EmptyAreaData));

    public Bubble Bubble(int owner, int column, int row, int power, float fuse)
    {
        var cell = Cell(column, row);
        var created = Core.CurrentTimestamp - (uint)Math.Min(Core.CurrentTimestamp, Math.Max(0, Core.GetBubbleExplodeTime() - fuse) * 1000);
        var bubble = Simulation.Bubbles.Bubble.Create(Core, new()
        {
            Coordinate = cell, Power = power, CreatedTimestamp = created, ExpireGameTime = Core.CurrentTime + fuse,
            OwnerUID = (uint)owner, Team = Player(owner).Team,
        });
        Player(owner).BubbleDeployed();
        Core.PerformPlaceBubble(Core.TileAt(cell)!, bubble, Core.CurrentTimestamp);
        return bubble;
    }

    public static JsonElement CreateMap(string theme, string[] board)
    {
        var (tiles, items) = (new JsonArray(), new JsonArray());
        for (var row = board.Length - 1; row >= 0; row--)
            for (var column = 0; column < board[row].Length; column++)
            {
                var pattern = (column * 31 + row * 17) % 13;
                var tile = new JsonObject { ["visual"] = ((column + row) % 2 == 0 ? "floor_a" : "floor_b") + (pattern is > 1 and < 9 ? $"_{pattern}" : "") };
                var letter = board[row][column];
                if (Objects.TryGetValue(letter, out var key))
                    tile["objects"] = new JsonArray(new JsonObject { ["key"] = key });
                else if (letter == '.')
                    tile["starting"] = true;
                else if (Items.TryGetValue(letter, out var item))
                    items.Add(new JsonObject { ["col"] = column, ["row"] = board.Length - 1 - row, ["item_id"] = item });
                tiles.Add(tile);
            }
        return JsonSerializer.SerializeToElement(
            new JsonObject { ["theme"] = theme, ["rows"] = board.Length, ["cols"] = board[0].Length, ["items"] = items, ["tiles"] = tiles });
    }
}
