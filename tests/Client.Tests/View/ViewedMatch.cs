/*
 * Runs a local match together with its view, for tests that need both. The constructor loads the
 * tables, turns the text into a map, starts the match and puts the view on the match's core. Stand
 * and AddBubble act on the core directly, and Run then steps the match and the host.
 */
using System.Text.Json;
using System.Text.Json.Nodes;
using Kiv.Client.Match;
using Kiv.Common;
using Kiv.Protocol;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables;

namespace Kiv.Client.Tests.View;

/// <summary>
/// A match with its view, on a board that is written as text with the top row first. S is a rock,
/// B a box and U a bush. Nothing is really drawn.
/// </summary>
internal sealed class ViewedMatch : IDisposable
{
    private readonly ClientHost _host = new();

    /// <param name="teams">The team of each player; the first player is the user's.</param>
    public ViewedMatch(string board, params int[] teams)
    {
        LoadTables(_host);
        Match = new LocalMatch(new LocalMatchSettings
        {
            Mode = GameMode.GM_STANDARD, Map = CreateMap(board),
            Players = [.. teams.Select((team, i) => new MatchPlayer(1, team) { IsMe = i == 0, PetID = 1 })],
        });
        View = new MatchView(_host.Host, Match.Core);
    }

    public ClientHost Program => _host;
    public LocalMatch Match { get; }
    public MatchView View { get; }
    public SingleGameCore Core => Match.Core;

    public PlayerView this[uint uid] => View.Players.Find(uid)!;

    public static void LoadTables(ClientHost host)
    {
        GameTables.Load(host.Host.Resources);
    }

    public void Run(float seconds, float frame = 1 / 60f)
    {
        // Rounding keeps one second at 1/60 at 60 steps even if the float quotient falls just
        // short of it.
        for (var i = (int)MathF.Round(seconds / frame); i > 0; i--)
        {
            // The match moves first, so the host's frame already works with this step's state.
            Match.Update(frame);
            _host.Run(1, frame);
        }
    }

    public void Stand(uint uid, int x, int y) =>
        Core.PerformSetPlayerPosition(Core.GetPlayerByUID(uid), new StCellCoord(x, y).Center, Core.GetPlayerByUID(uid)!.FacingAngle,
            stopped: true, ignorePass: true);

    /// <summary>
    /// The bubble takes its owner's team and expires fuse after the core's current time. Owner and
    /// cell must exist, as neither lookup is checked.
    /// </summary>
    public Bubble AddBubble(uint owner, int x, int y, int power, float fuse)
    {
        var cell = new StCellCoord(x, y);
        var bubble = Bubble.Create(Core, new()
        {
            Coordinate = cell, Power = power, CreatedTimestamp = Core.CurrentTimestamp, ExpireGameTime = Core.CurrentTime + fuse,
            OwnerUID = owner, Team = Core.GetPlayerByUID(owner)!.Team,
        });
        Core.PerformPlaceBubble(Core.TileAt(cell)!, bubble, Core.CurrentTimestamp);
        return bubble;
    }

    public void Dispose()
    {
        // Taken down in the reverse order of building, so the view goes before the match it
        // watches.
        View.Dispose();
        Match.Dispose();
        _host.Dispose();
    }

    private static JsonElement CreateMap(string board)
    {
        var rows = board.Split('\n', StringSplitOptions.RemoveEmptyEntries | StringSplitOptions.TrimEntries);
        var tiles = new JsonArray();
        // Tiles run from the bottom row up, while letters keep their order within a row: "S."
        // above ".B" is read as . B S and a last dot.
        foreach (var letter in rows.Reverse().SelectMany(row => row))
        {
            var tile = new JsonObject { ["visual"] = "floor_a", ["starting"] = letter == '.' };
            // Any letter but S and B becomes a bush, and only a dot is a starting cell.
            if (letter != '.')
                tile["objects"] = new JsonArray(new JsonObject { ["key"] = letter switch { 'S' => "rock", 'B' => "box", _ => "bush" } });
            tiles.Add(tile);
        }
        // The width is that of the first row, so all rows must be equally long.
        return JsonSerializer.SerializeToElement(new JsonObject { ["theme"] = "forest", ["rows"] = rows.Length, ["cols"] = rows[0].Length, ["tiles"] = tiles });
    }
}
