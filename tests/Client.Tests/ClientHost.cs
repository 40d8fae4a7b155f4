using Kiv.Engine.Content;
using Kiv.Journeys.Driving;

namespace Kiv.Client.Tests;

/// <summary>A program without a game. The test decides how long each frame takes.</summary>
/// <param name="resources">Without any, it has the game's own resources.</param>
public sealed class ClientHost(Resources? resources = null) : Driver(new DriverOptions { Content = () => resources ?? Resources.OfProgram() })
{
    public void Run(int frames = 1, double seconds = 0.02)
    {
        for (var i = 0; i < frames; i++)
            Step(seconds);
    }
}
