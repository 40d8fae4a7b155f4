namespace Kiv.Common.Tests;

public class SafeInvokeTests
{
    [Fact]
    public void A_failing_handler_is_logged_and_the_others_run()
    {
        using var log = new LogCapture();
        var calls = new List<int>();
        Action? raised = () => calls.Add(1);
        raised += () => throw new InvalidOperationException("second");
        raised += () => calls.Add(3);

        raised.SafeInvoke();

        Assert.Equal([1, 3], calls);
        Assert.Contains("second", Assert.Single(log.Entries));
    }

    [Fact]
    public void Handlers_may_come_and_go_while_the_event_is_raised()
    {
        var calls = new List<string>();
        Action<int>? raised = null;
        Action<int> removed = _ => calls.Add("removed");
        raised += _ =>
        {
            raised -= removed;
            raised += _ => calls.Add("added");
        };
        raised += removed;

        raised.SafeInvoke(1);
        Assert.Equal(["removed"], calls);
        raised.SafeInvoke(1);
        Assert.Equal(["removed", "added"], calls);
    }

    [Fact]
    public void A_callback_for_a_result_gives_the_last_one_or_the_default()
    {
        using var log = new LogCapture();
        Func<int, int>? asked = number => number + 1;
        asked += number => number + 2;
        Assert.Equal(12, asked.SafeInvoke(10));

        asked += _ => throw new InvalidOperationException();
        Assert.Equal(0, asked.SafeInvoke(10));
        Assert.Single(log.Entries);
        Assert.Equal(0, ((Func<int>?)null).SafeInvoke());
    }
}
