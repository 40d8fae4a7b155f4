namespace Kiv.Common.Tests;

public class PromiseTests
{
    private readonly List<string> _events = [];

    [Fact]
    public void Steps_that_accept_at_once_complete_inside_Done()
    {
        new Promise(Accepting("a")).Then(Accepting("b")).Done(() => _events.Add("complete"));
        Assert.Equal(["a", "b", "complete", "b released", "a released"], _events);
    }

    [Fact]
    public void A_rejection_abandons_the_rest()
    {
        Exception? error = null;
        new Promise(Accepting("a"))
            .Then((_, reject) => { reject(new TimeoutException()); reject(null); return null; })
            .Then(Accepting("c"))
            .Done(() => _events.Add("complete"), e => error = e);
        Assert.IsType<TimeoutException>(error);
        Assert.Equal(["a", "a released"], _events);
    }

    [Fact]
    public void Disposing_cancels_the_running_step_even_after_one_that_accepted_at_once()
    {
        Action? accept = null;
        var running = new Promise(Accepting("a"))
            .Then((a, _) => { accept = a; return Releasing("b"); })
            .Done(() => _events.Add("complete"));
        running.Dispose();
        accept!();
        Assert.Equal(["a", "a released", "b released"], _events);
    }

    [Fact]
    public void Answering_twice_is_an_error()
    {
        Exception? error = null;
        Action? accept = null;
        new Promise((a, _) => { accept = a; return null; })
            .Then((_, _) => Releasing("b"))
            .Done(null, e => error = e);
        accept!();
        accept();
        Assert.IsType<PromiseInvalidCallbackOperationException>(error);
        Assert.Equal(["b released"], _events);
    }

    private AcceptOrRejectDelegate Accepting(string name) => (accept, _) =>
    {
        _events.Add(name);
        accept();
        return Releasing(name);
    };

    private IDisposable Releasing(string name) => R3.Disposable.Create(() => _events.Add($"{name} released"));
}
