using System.Numerics;
using Kiv.Client.Match;
using Kiv.Journeys.Driving;
using Kiv.Simulation.Players;

namespace Kiv.Client.Tests.Play;

/// <summary>The whole game without a window: input goes in as the platform sends it, frames take exactly a sixtieth of a second.</summary>
internal sealed class PlayTest : Driver
{
    private readonly LocalGame _game;

    /// <param name="plan">Without one, a match in which only the user moves, past its countdown.</param>
    public PlayTest(MatchPlan? plan = null)
    {
        ShootsNewScreens = false;
        Prepare();
        _game = new LocalGame(Host, plan ?? Quiet);
        _game.Start();
        if (plan == null)
            Run(3.7f);
    }

    public static MatchPlan Quiet =>
        MatchPlan.Default with { Seed = 7, Players = [.. MatchPlan.Default.Players.Select(player => player with { AILevel = 0 })] };

    public LocalMatchStage Stage => _game.Stage!;
    public SingleGameCore Core => Stage.Match.Core;
    public Player Me => Core.MyPlayer!;

    /// <summary>A place on the board in pixels of the window.</summary>
    public Vector2 PixelOf(Vector2 place) => Stage.View.Camera.Camera.ToPixels(place);
}
