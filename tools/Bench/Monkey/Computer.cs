using Kiv.Engine.Platform;
using Kiv.Engine.Scene;
using Kiv.Journeys.Chat;
using Kiv.Journeys.Driving;
using Kiv.Journeys.Profiles;

namespace Kiv.Bench.Monkey;

/// <summary>
/// The platform on which the monkey plays. Its browser opens no pages, and its file dialog always returns the same photo.
/// </summary>
internal static class Computer
{
    private const int DrawnEvery = 23;

    private static readonly string[] Languages = ["en", "ko-KR", "en", "th", "en", "es", "vi"];

    public static Driver Start(int seed)
    {
        var language = Languages[seed % Languages.Length];
        var options = new DriverOptions { Window = () => new HeadlessPlatform { Device = new RecordingDevice(), Languages = [language] } };
        var game = new Driver(options) { ShootsNewScreens = false };
        Host? equipped = null;
        game.Stepping += () =>
        {
            if (equipped != game.Host)
                Equip(game, equipped = game.Host);
            AwaitWorkers();
        };
        return game;
    }

    private static void Equip(Driver game, Host host)
    {
        var platform = (HeadlessPlatform)host.Platform;
        (platform.PickedFile, platform.Microphone) = (Path.Combine(game.UserFolder, "photo.png"), () => new ChatJourneys.Hum(game).Open());
        File.WriteAllBytes(platform.PickedFile, ProfileDriver.Photo().ToPng());
        // Draws only some of the frames. Drawing may have faults too, but is too slow for every frame.
        host.On(FramePhase.Input, () =>
        {
            ((RecordingDevice)platform.Device!).Forget();
            host.Graphics.IsDrawing = host.Clock.Frame % DrawnEvery == 0;
        });
    }

    /// <summary>Waits until the worker threads are done before the next frame. Otherwise, runs with the same seed would differ.</summary>
    private static void AwaitWorkers() => SpinWait.SpinUntil(static () =>
    {
        ThreadPool.GetMaxThreads(out var all, out _);
        var waiting = ThreadPool.PendingWorkItemCount;
        ThreadPool.GetAvailableThreads(out var free, out _);
        return waiting == 0 && free == all;
    });
}
