/*
 * Pins down the delivery rules of DataField: who is told, in which order, and when the value can
 * be read. The first three tests build bare fields and record calls in a list. The last one uses
 * the real models, because a reset has to replace values while leaving the listeners attached.
 */
using Kiv.Client.Models;
using R3;
using Xunit;

namespace Kiv.Client.Tests.Models;

public sealed class DataFieldTests : ModelTest
{
    [Fact]
    public void Every_assignment_reaches_the_model_then_handlers_then_subscribers_in_order()
    {
        var heard = new List<string>();
        var field = new DataField<int>(7, value => heard.Add($"model {value}"), false);
        var first = field.Subscribe(value => heard.Add($"first {value}"));
        field.Subscribe(value => heard.Add($"second {value}"));
        field.OnChanged += value => heard.Add($"changed {value}");
        first.Dispose();
        field.Subscribe(value => heard.Add($"third {value}"));
        // The field already holds 7, so this shows that assigning an equal value still notifies.
        // Announce(9) then reaches OnChanged alone and leaves the stored 7 untouched.
        field.Value = 7;
        field.Announce(9);
        Assert.Equal(["first 7", "second 7", "third 7", "model 7", "changed 7", "second 7", "third 7", "changed 9"], heard);
        Assert.Equal(7, field.Value);
    }

    [Fact]
    public void A_failing_listener_silences_nobody()
    {
        var field = new DataField<int>(volatilizeValue: true);
        var heard = new List<int>();
        field.OnChanged += _ => throw new InvalidDataException("handler");
        field.OnChanged += heard.Add;
        field.Subscribe(_ => throw new InvalidDataException("subscriber"));
        field.Subscribe(heard.Add);
        // The expected errors are registered before the assignment that raises them. The two 1s
        // prove that the listener behind each throwing one was still called, once per kind.
        Game.ExpectError("handler");
        Game.ExpectError("subscriber");
        field.Value = 1;
        Assert.Equal([1, 1], heard);
    }

    [Fact]
    public void A_volatile_field_is_readable_only_while_it_delivers()
    {
        var field = new DataField<int>(volatilizeValue: true);
        var read = new List<int>();
        field.OnChanged += _ => read.Add(field.Value);
        field.Value = 5;
        // Subscribing after the delivery replays nothing, as the value is gone by then; the single
        // 5 comes from the handler, which read it during the assignment.
        field.Subscribe(read.Add);
        Assert.Equal([5], read);
        Assert.Throws<InvalidOperationException>(() => field.Value);
    }

    [Fact]
    public void A_reset_is_silent_keeps_listeners_and_spares_the_version()
    {
        var borders = User.CustomData.NewProfileBoxBorders;
        var before = borders.Value;
        // This reference outlives the reset. Its count stays 1 while the field shows 0, so a reset
        // must put in a new list instead of clearing the old one.
        before.Add(1);
        User.ServerData.IsNeedLocalPushProcess.Value = false;
        DataManager.Version.ServerData.ContentVersion = 20;
        var heard = Listen(borders);
        DataManager.Reset();
        Assert.Equal((0, 0, 1), (heard.Count, borders.Value.Count, before.Count));
        Assert.Equal((true, 20), (User.ServerData.IsNeedLocalPushProcess.Value, DataManager.Version.ServerData.ContentVersion));
        // The reset itself was not heard, so the one entry here proves that the listener is still
        // attached.
        User.UpdateProfileBorder(2, 0, false);
        Assert.Single(heard);
    }
}
