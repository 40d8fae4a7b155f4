using Kiv.Client.View.Map;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Protocol;
using Kiv.Simulation.Events;
using Kiv.Simulation.Referee;
using Kiv.Simulation.World;
using Kiv.Tables;

namespace Kiv.Lab.Match;

/// <summary>Whole matches as players see them. Arrows walk, space places a bubble.</summary>
internal sealed class DuelScene
{
    private const float LongestTick = 1 / 30f;
    private static readonly string[] Names = ["Mimo", "Zuzu", "Nori", "Pip", "Kiko", "Tully", "Juno", "Bo", "Ruru", "Momo", "Fay", "Lulu", "Koa", "Remi", "Suki", "Dodo"];
    private static readonly (Key Key, float Angle)[] Arrows = [(Key.Up, 0), (Key.Right, 90), (Key.Down, 180), (Key.Left, 270)];

    private readonly Host _host;
    private readonly LocalMatch _match;
    private readonly SimRandom _input = new(5);

    private DuelScene(Host host, GameMode mode, int map, int players)
    {
        _host = host;
        var loader = DataTableLoader.Instance;
        loader.Texts = host.Resources;
        loader.AddSet(MatchTables.Set);
        loader.AddSet(SystemTables.Set);
        loader.Initialized();
        _match = new LocalMatch(new LocalMatchSettings
        {
            Mode = mode, MapID = map, Seed = 7,
            Players = [.. Enumerable.Range(0, players).Select(i => new MatchPlayer(i % 4 + 1, i % 2) { IsMe = i == 0 })],
        });
        _ = new MatchView(host, _match.Core, new MatchViewOptions { Names = Enumerable.Range(0, players).ToDictionary(i => (uint)i, i => Names[i % Names.Length]) });
        host.On(FramePhase.Match, Update);
    }

    [LabScene("Match/Duel")]
    private static void Duel(Host host) => _ = new DuelScene(host, GameMode.GM_21_STANDARD_2V2, 1, 4);

    private void Update()
    {
        foreach (var (key, angle) in Arrows)
            if (_host.Input.WasPressed(key) || _host.Input.WasReleased(key))
                Send(new UserMoveInputEventData(0, _host.Input.IsHeld(key), angle));
        if (_host.Input.WasPressed(Key.Space))
            Send(new UserBubbleButtonDownEventData(0));
        foreach (var player in _match.Core.Players)
        {
            var choice = _input.Next(90);
            if (choice < 4)
                Send(new UserMoveInputEventData(player.UID, true, choice * 90));
            else if (choice == 4)
                Send(new UserBubbleButtonDownEventData(player.UID));
        }
        _match.Update(MathF.Min(_host.Clock.Delta, LongestTick));
    }

    private void Send<T>(T record) where T : class, IKivEventData => _match.Core.Events.SendEvent(record);
}
