namespace Kiv.Engine.Tests;

internal static class Garbage
{
    /// <summary>
    /// Returns how many bytes a frame allocates once it is warm. This is the least of ten frames, because the runtime now and then
    /// allocates something of its own in one of them.
    /// </summary>
    public static long Of(Action frame) => Enumerable.Range(0, 10).Min(_ =>
    {
        var before = GC.GetAllocatedBytesForCurrentThread();
        frame();
        return GC.GetAllocatedBytesForCurrentThread() - before;
    });
}
