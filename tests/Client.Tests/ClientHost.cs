using Kiv.Engine.Content;
using Kiv.Engine.Scene;

namespace Kiv.Client.Tests;

/// <summary>A host without window whose frames take exactly as long as told. Only one runs at a time.</summary>
public sealed class ClientHost : IDisposable
{
    private readonly SteppedTime _time = new();

    /// <param name="resources">The program's own by default.</param>
    public ClientHost(Resources? resources = null) =>
        Host = new Host(new HostOptions(new HeadlessPlatform(), resources ?? Resources.OfProgram(), new Preferences()) { Time = _time });

    public Host Host { get; }

    public void Run(int frames = 1, double seconds = 0.02)
    {
        for (var i = 0; i < frames; i++)
        {
            _time.Advance(TimeSpan.FromSeconds(seconds));
            Host.RunFrame();
        }
    }

    public void Dispose() => Host.Dispose();
}
