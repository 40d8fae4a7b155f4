using System.Numerics;
using Kiv.Client.App;
using Kiv.Client.Match;
using Kiv.Engine.Content;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Simulation.Players;
using Xunit;

namespace Kiv.Client.Tests.Play;

/// <summary>The whole game without a window: input goes in as the platform tells it, frames take exactly a sixtieth of a second.</summary>
internal sealed class PlayTest : IDisposable
{
    private readonly SteppedTime _time = new();
    private readonly HeadlessPlatform _platform = new();
    private readonly LocalGame _game;

    /// <param name="plan">Without one, a match in which only the user moves, past its countdown.</param>
    public PlayTest(MatchPlan? plan = null)
    {
        Host = new Host(new HostOptions(_platform, Resources.OfProgram(), new Preferences()) { Time = _time });
        Host.ErrorReported += Errors.Add;
        GameStart.Prepare(Host, ["en"]);
        _game = new LocalGame(Host, plan ?? Quiet);
        _game.Start();
        if (plan == null)
            Run(3.7f);
    }

    public static MatchPlan Quiet =>
        MatchPlan.Default with { Seed = 7, Players = [.. MatchPlan.Default.Players.Select(player => player with { AILevel = 0 })] };

    public Host Host { get; }
    public List<Exception> Errors { get; } = [];
    public LocalMatchStage Stage => _game.Stage!;
    public SingleGameCore Core => Stage.Match.Core;
    public Player Me => Core.MyPlayer!;

    public void Run(float seconds = 1 / 60f)
    {
        for (var frames = Math.Max(1, (int)MathF.Round(seconds * 60)); frames > 0; frames--)
        {
            _time.Advance(TimeSpan.FromSeconds(1 / 60.0));
            Host.RunFrame();
        }
    }

    public void RunUntil(Func<bool> condition, float atMost = 60)
    {
        for (var frames = 0; !condition(); frames++)
        {
            Assert.True(frames < atMost * 60, "this took too long");
            Run();
        }
    }

    public void Tell(params InputEvent[] events)
    {
        _platform.Events.AddRange(events);
        Run();
    }

    public void Press(Key key) => Tell(new KeyEvent(key, IsDown: true));

    public void Release(Key key) => Tell(new KeyEvent(key, IsDown: false));

    /// <summary>A place on the board in pixels of the window.</summary>
    public Vector2 PixelOf(Vector2 place) => Stage.View.Camera.Camera.ToPixels(place);

    public void Dispose() => Host.Dispose();
}
