using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Lab.Engine;
using Kiv.Protocol;
using Kiv.Simulation.Board;
using Kiv.Simulation.Bubbles;
using Kiv.Simulation.Events;
using Kiv.Simulation.Players;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables;

namespace Kiv.Lab.Match;

/// <summary>
/// A match without its pictures: one square for each thing on the board. Arrows walk, space places a bubble; the
/// others run about as a random source tells.
/// </summary>
internal sealed class SquaresScene : Component, IUpdate
{
    private const int PlayerCount = 8;
    private const float LongestTick = 1 / 30f;

    private static readonly (Key Key, float Angle)[] Arrows =
        [(Key.Up, 0), (Key.Right, 90), (Key.Down, 180), (Key.Left, 270)];

    private readonly List<SpriteRenderer> _squares = [];
    private readonly SimRandom _input = new(3);
    private readonly LocalMatch _match = CreateMatch();
    private readonly Sprite _ball = new(Pictures.Ball(64, "#FFFFFF")) { PixelsPerUnit = 64 };
    private readonly Sprite _square = new(Pictures.Panel(64, "#FFFFFF", "#FFFFFF")) { PixelsPerUnit = 64 };
    private readonly Dictionary<StCellCoord, float> _water = [];
    private int _used;

    [LabScene("Match/Squares")]
    private static void Build(Host host)
    {
        var scene = new SceneObject("Match").Add<SquaresScene>();
        var core = scene._match.Core;
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#BFE6C2");
        camera.Height = core.Height + 1;
        camera.Transform.Position = new Vector3(core.Width / 2f, core.Height / 2f, -10);
        core.Events.RegisterEventCallback<InvokeBurstEventData>(scene.ShowWater);
    }

    public void Update()
    {
        foreach (var (key, angle) in Arrows)
        {
            if (Host.Current.Input.WasPressed(key) || Host.Current.Input.WasReleased(key))
                Send(new UserMoveInputEventData(1, Host.Current.Input.IsHeld(key), angle));
        }
        if (Host.Current.Input.WasPressed(Key.Space))
            Send(new UserBubbleButtonDownEventData(1));
        uint other = (uint)_input.Next(PlayerCount) + 1;
        if (other > 1 && _input.Next(6) == 0)
            Send(new UserMoveInputEventData(other, true, _input.Next(4) * 90));
        else if (other > 1 && _input.Next(12) == 0)
            Send(new UserBubbleButtonDownEventData(other));
        _match.Update(MathF.Min(Host.Current.Clock.Delta, LongestTick));
        Draw();
    }

    private static LocalMatch CreateMatch()
    {
        GameTables.Load(FolderTextSource.OfProject());
        return new LocalMatch(new LocalMatchSettings
        {
            Mode = GameMode.GM_STANDARD,
            MapID = 10,
            Players = [.. Enumerable.Range(0, PlayerCount).Select(i => new MatchPlayer(i % 4 + 1, i % 2))],
        });
    }

    private void Send<T>(T record)
        where T : class, IKivEventData => _match.Core.Events.SendEvent(record);

    private void ShowWater(InvokeBurstEventData bursts)
    {
        foreach (var burst in bursts.BurstList)
        {
            if (burst.BurstType is EBurst.kNormal or EBurst.kEnd)
                _water[burst.Coordinate] = _match.Core.CurrentTime + _match.Core.InGame.BubbleBurstDurationInMs * 0.001f;
        }
    }

    private void Draw()
    {
        _used = 0;
        var core = _match.Core;
        foreach (var tile in core.AllTiles)
        {
            bool isLight = (tile.Coordinate.X + tile.Coordinate.Y) % 2 == 0;
            Add(_square, tile.Coordinate.Center, 1, isLight ? "#E9F7D9" : "#DDF0C8", 0);
            foreach (var tileObject in tile.ObjectCaches)
                Add(tileObject is Bubble ? _ball : _square, tile.Coordinate.Center, 0.9f, ColorOf(tileObject), 1);
            if (_water.TryGetValue(tile.Coordinate, out float until) && until > core.CurrentTime)
                Add(_square, tile.Coordinate.Center, 0.8f, "#6FC9FF", 2);
        }
        foreach (var player in core.Players)
        {
            if (player.State is Player.PlayerDeadState)
                continue;
            if (player.IsInBalloonState)
                Add(_ball, player.Position, 1, "#9FDCFF", 3);
            Add(_ball, player.Position, 0.6f, player.UID == 1 ? "#FFC400" : player.Team == 0 ? "#FF7A59" : "#7A5CFF", 4);
        }
        for (int i = _used; i < _squares.Count; i++)
            _squares[i].Transform.Scale = Vector3.Zero;
    }

    private static string ColorOf(TileObjectBase tileObject) => tileObject switch
    {
        Bubble => "#3FA9F5",
        ItemObject => "#FF5FA2",
        { CanMove: true } => "#B98A5A",
        { CanPass: true } => "#8CCB6B",
        { CanBreak: true } => "#E0A85E",
        _ => "#8A8F98",
    };

    private void Add(Sprite sprite, Vector2 position, float size, string color, int layer)
    {
        if (_used == _squares.Count)
            _squares.Add(new SceneObject("Square").Add<SpriteRenderer>());
        var square = _squares[_used++];
        square.Sprite = sprite;
        square.Color = Color.Parse(color);
        square.Transform.Scale = new Vector3(size);
        square.Transform.Position = new Vector3(position, -layer);
    }
}
