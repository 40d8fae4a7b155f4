using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Engine.Platform;
using Kiv.Engine.Scene;

// Only one host can run at a time in a process.
[assembly: Xunit.v3.Parallelization(Mode = Xunit.Sdk.ParallelMode.None)]

namespace Kiv.Engine.Tests;

/// <summary>A host without a window. The test moves its time forward.</summary>
public sealed class TestHost : IDisposable
{
    private readonly SteppedTime _time = new();
    private readonly ErrorLog _errors = new();

    public TestHost(IGraphicsDevice? device = null)
    {
        Platform = new HeadlessPlatform { Device = device };
        Host = new Host(new HostOptions(Platform, new Resources(), new Preferences()) { Time = _time });
    }

    public Host Host { get; }
    public HeadlessPlatform Platform { get; }

    public void Run(int frames = 1, double secondsEach = 0.02)
    {
        for (var i = 0; i < frames; i++)
        {
            _time.Advance(TimeSpan.FromSeconds(secondsEach));
            Host.RunFrame();
        }
    }

    /// <summary>Returns the errors that were logged while frames ran. If a test leaves errors here, it fails.</summary>
    public string[] TakeErrors() => _errors.Take();

    public void Dispose()
    {
        Host.Dispose();
        _errors.Dispose();
        Xunit.Assert.Empty(TakeErrors());
    }
}
