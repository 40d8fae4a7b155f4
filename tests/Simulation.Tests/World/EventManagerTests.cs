/*
 * Checks when EventManager hands out events: SendEvent only queues them, DispachEvent delivers
 * what is queued, and SendEventAndBroadCast delivers on the spot, even from inside a callback. The
 * callbacks write to one list, which also takes the manager's own log messages, so the order of
 * its entries is the result to compare. xUnit builds a new instance for each test, so the list and
 * the manager start empty.
 */
using Kiv.Simulation.Events;
using Kiv.Simulation.World;
using Xunit;

namespace Kiv.Simulation.Tests.World;

public class EventManagerTests
{
    private readonly List<string> _log = [];
    private readonly EventManager _events;

    public EventManagerTests()
    {
        _events = new EventManager(new SimEnvironment { Log = (message, _) => _log.Add(message) });
    }

    [Fact]
    public void What_a_callback_sends_waits_for_the_next_dispatch()
    {
        _events.RegisterEventCallback<AliveUserCountEventData>(count =>
        {
            _log.Add("count " + count.AliveUserCount);
            // Sent while the counts are being delivered, so it lands in the other queue and comes
            // after "count 2", although it was sent before that.
            _events.SendEvent(new DiscardItemEventData(count.AliveUserCount, 0));
        });
        _events.RegisterEventCallback<DiscardItemEventData>(item => _log.Add("item " + item.ItemUID));
        _events.SendEvent(new AliveUserCountEventData(1));
        _events.SendEvent(new AliveUserCountEventData(2));

        _events.DispachEvent();
        Assert.Equal(["count 1", "count 2"], _log);
        _events.DispachEvent();
        Assert.Equal(["count 1", "count 2", "item 1", "item 2"], _log);
    }

    [Fact]
    public void A_broadcast_inside_a_callback_delivers_at_once_and_flips_the_queues_back()
    {
        _events.RegisterEventCallback<AliveUserCountEventData>(_ =>
        {
            _events.SendEvent(new DiscardItemEventData(1, 0));
            // This flips the queues and empties the one that holds item 1, so items 1 and 2 arrive
            // before "count" is logged. Item 3 then goes into the queue that the outer dispatch is
            // still reading, and needs no second DispachEvent.
            _events.SendEventAndBroadCast(new DiscardItemEventData(2, 0));
            _log.Add("count");
            _events.SendEvent(new DiscardItemEventData(3, 0));
        });
        _events.RegisterEventCallback<DiscardItemEventData>(item => _log.Add("item " + item.ItemUID));
        _events.SendEvent(new AliveUserCountEventData(1));

        _events.DispachEvent();

        Assert.Equal(["item 1", "item 2", "count", "item 3"], _log);
    }

    [Fact]
    public void A_callback_may_fail_or_leave_without_harm_to_the_others()
    {
        IDisposable? first = null;
        first = _events.RegisterEventCallback<AliveUserCountEventData>(_ =>
        {
            // Callbacks run only in a dispatch, so the variable is set by now. The callback leaves
            // the list while that list is being worked through.
            first!.Dispose();
            throw new InvalidOperationException();
        });
        _events.RegisterEventCallback<AliveUserCountEventData>(_ => _log.Add("second"));
        _events.SendEvent(new AliveUserCountEventData(1));
        _events.SendEvent(new AliveUserCountEventData(2));

        _events.DispachEvent();

        // One message about the exception, then "second" for both events. The first callback is
        // gone by the second event, so it fails once only.
        Assert.Equal(3, _log.Count);
        Assert.Contains(nameof(AliveUserCountEventData), _log[0]);
        Assert.Equal(["second", "second"], _log.Skip(1));
    }
}
