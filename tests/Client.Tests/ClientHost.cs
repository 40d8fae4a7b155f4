using Kiv.Engine.Content;
using Kiv.Journeys.Driving;

namespace Kiv.Client.Tests;

/// <summary>An empty program whose frames take exactly as long as told.</summary>
/// <param name="resources">The program's own by default.</param>
public sealed class ClientHost(Resources? resources = null) : Driver(new DriverOptions { Content = () => resources ?? Resources.OfProgram() })
{
    public void Run(int frames = 1, double seconds = 0.02)
    {
        for (var i = 0; i < frames; i++)
            Step(seconds);
    }
}
