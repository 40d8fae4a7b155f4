namespace Kiv.Common.Tests;

public class SingletonTests
{
    [Fact]
    public void An_instance_lives_until_it_is_purged()
    {
        var first = Service.Instance;
        Assert.Same(first, Service.Instance);
        Service.Purge();
        Assert.True(first.IsDisposed);
        Assert.NotSame(first, Service.Instance);
    }

    [Fact]
    public void The_best_implementation_that_does_not_refuse_is_taken()
    {
        using var log = new LogCapture();
        Assert.Throws<InvalidOperationException>(() => Provider.Instance);
        Provider.AddCandidate(int.MinValue, () => new Provider("empty", () => true));
        Provider.AddCandidate(0, () => new Provider("failing", () => throw new TimeoutException()));
        Provider.AddCandidate(5, () => new Provider("refusing", () => false));

        Assert.Equal("failing", Provider.Instance.Name);
        Assert.Single(log.Entries);
        Assert.Throws<InvalidOperationException>(() => Provider.RegisterImplementation(new Provider("late", () => true)));
    }

    private sealed class Service : DisposableSingleton<Service>, IDisposable
    {
        public bool IsDisposed { get; private set; }

        public void Dispose() => IsDisposed = true;
    }

    private sealed class Provider(string name, Func<bool> initialize) : StrategicSingleton<Provider>
    {
        public string Name => name;

        protected override bool Initialize() => initialize();
    }
}
