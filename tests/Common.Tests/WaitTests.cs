using System.Collections;

namespace Kiv.Common.Tests;

public class WaitTests
{
    [Fact]
    public void Waits_until_the_callback_comes()
    {
        Action? done = null;
        IEnumerator wait = new WaitForCallback(callback => done = callback);
        Assert.True(wait.MoveNext());
        done!();
        Assert.False(wait.MoveNext());
        Assert.False(new WaitForCallback(callback => callback()).MoveNext());
    }

    [Fact]
    public void The_first_answer_counts()
    {
        var failed = WaitForCallback.WithError((done, error) => { error(new TimeoutException()); done(); });
        Assert.Throws<TimeoutException>(() => failed.MoveNext());
        Assert.False(WaitForCallback.WithError((done, error) => { done(); error(new TimeoutException()); }).MoveNext());
        Assert.Throws<FormatException>(() => new WaitForCallback((Action _) => throw new FormatException()).MoveNext());
    }

    [Fact]
    public void A_timeout_fails_the_step_after_it_was_found()
    {
        var wait = new WaitForCallback((Action _) => { }).Timeout(0);
        Assert.True(wait.MoveNext());
        Assert.Throws<TimeoutException>(() => wait.MoveNext());
    }

    [Fact]
    public void An_async_result_concludes_once()
    {
        var concluder = new AsyncResult<bool>.Concluder();
        using var composite = new CompositeAsyncResult();
        Assert.False(composite.IsPending);
        composite.Add(concluder.Request);
        composite.Add(new AsyncResult<bool>.Concluder().Request);
        Assert.True(composite.IsPending);

        concluder.Conclude(true);
        Assert.Throws<InvalidOperationException>(() => concluder.Conclude(false));
        Assert.Equal("[AsyncResult: IsPending=False, Result=True]", concluder.Request.ToString());
        Assert.False(composite.IsPending);
    }
}
