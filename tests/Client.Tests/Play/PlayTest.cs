using System.Numerics;
using Kiv.Client.Match;
using Kiv.Journeys.Driving;
using Kiv.Simulation.Players;
using Kiv.Simulation.World;

namespace Kiv.Client.Tests.Play;

/// <summary>
/// The whole game without a window. Input arrives as from the platform, and each frame takes exactly a sixtieth of a second.
/// </summary>
internal sealed class PlayTest : Driver
{
    private readonly LocalGame _game;

    /// <param name="plan">Without a plan, this is a match after its countdown in which only the user moves.</param>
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

    /// <summary>Converts a position on the board to pixels of the window.</summary>
    public Vector2 PixelOf(Vector2 place) => Stage.View.Camera.Camera.ToPixels(place);
}
