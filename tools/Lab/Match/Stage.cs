using System.Numerics;
using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Client.View.Map;
using Kiv.Common;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Movement;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;

namespace Kiv.Lab.Match;

/// <summary>
/// A moment of a match put on a board written as text, the top row first: S rock, B box, U bush, R roof, letters in lower case items.
/// Cells count from the upper left, as in the text.
/// </summary>
internal sealed class Stage
{
    private const float ProtectedSeconds = 3;
    private static readonly Dictionary<char, int> Items = new() { ['b'] = 3009, ['p'] = 3010, ['s'] = 3011 };

    private readonly List<(float Time, Action Do)> _script = [];
    private readonly int _rows;

    public Stage(Host host, string theme, string[] board, params IReadOnlyList<MatchPlayer> players)
    {
        _rows = board.Length;
        MatchScenes.LoadTables(host);
        Match = new LocalMatch(new LocalMatchSettings { Mode = GameMode.GM_STANDARD, Map = CreateMap(theme, board), Players = players });
        // Until nobody is protected any more.
        while (Core.CurrentTime < ProtectedSeconds)
            Match.Update(1 / 60f);
        View = new MatchView(host, Match.Core, new MatchViewOptions { Names = MatchScenes.NamesFor(players.Count), StartsWithWholeBoard = true });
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

    public LocalMatch Match { get; }
    public MatchView View { get; }
    public SingleGameCore Core => Match.Core;

    /// <summary>Does it after so many seconds; call in the order of time.</summary>
    public void At(float time, Action action) => _script.Add((time, action));

    public Player Player(int number) => Core.GetPlayerByUID((uint)number)!;

    public void Stand(int player, float column, float row, EDirectionType facing = EDirectionType.kDown) =>
        Core.PerformSetPlayerPosition(Player(player), new Vector2(column + 0.5f, _rows - row - 0.5f), StFacingAngle.FromDirectionType(facing),
            stopped: true, ignorePass: true);

    public void Walk(int player, float degrees) => Core.Events.SendEvent(new UserMoveInputEventData((uint)player, true, degrees));

    public void Trap(int player)
    {
        Player(player).SetCapturedTime(5000);
        Core.ChangePlayerStateForcibly<Player.PlayerInBalloonState>(Player(player));
    }

    public void Bubble(int owner, int column, int row, int power, float fuse)
    {
        var cell = new StCellCoord(column, _rows - 1 - row);
        var created = Core.CurrentTimestamp - (uint)Math.Min(Core.CurrentTimestamp, Math.Max(0, Core.GetBubbleExplodeTime() - fuse) * 1000);
        var bubble = Simulation.Bubbles.Bubble.Create(Core, cell, Simulation.Bubbles.Bubble.PlainBubble, power, 0, created, (uint)owner,
            Core.CurrentTime + fuse, Player(owner).Team);
        Player(owner).BubbleDeployed();
        Core.PerformPlaceBubble(Core.TileAt(cell)!, bubble, Core.CurrentTimestamp);
    }

    private static JsonElement CreateMap(string theme, string[] board)
    {
        var (tiles, items) = (new JsonArray(), new JsonArray());
        for (var row = board.Length - 1; row >= 0; row--)
            for (var column = 0; column < board[row].Length; column++)
            {
                var pattern = (column * 31 + row * 17) % 13;
                var tile = new JsonObject { ["visual"] = ((column + row) % 2 == 0 ? "floor_a" : "floor_b") + (pattern is > 1 and < 9 ? $"_{pattern}" : "") };
                var letter = board[row][column];
                if (letter is 'S' or 'B' or 'U' or 'R')
                    tile["objects"] = new JsonArray(new JsonObject { ["key"] = letter switch { 'S' => "rock", 'B' => "box", 'R' => "roof", _ => "bush" } });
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
