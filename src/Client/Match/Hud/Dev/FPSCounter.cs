using R3;

namespace Kiv.Client.Match;

/// <summary>Measures the frames per second. Each method sends a value in every frame, once enough frames have passed.</summary>
public static class FPSCounter
{
    public static Observable<float> Average(int frames) => Observe(frames, Enumerable.Average);

    public static Observable<float> Slowest(int frames) => Observe(frames, Enumerable.Max);

    public static Observable<float> Fastest(int frames) => Observe(frames, Enumerable.Min);

    private static Observable<float> Observe(int frames, Func<IEnumerable<float>, float> pick) => Observable.EveryUpdate()
        .Select(static _ => Host.Current.Clock.UnscaledDelta)
        .Chunk(frames, 1)
        .Select(times => pick(times) is > 0 and var seconds ? 1 / seconds : 0);
}
