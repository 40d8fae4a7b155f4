/*
 * Drives the shared message boxes, toasts, reward popups, waits and small input popups the way a
 * player would, and checks what is shown and which callbacks ran. A journey enters the showcase
 * first, opens widgets through their own classes, then clicks, types or lets time pass through the
 * driver. Callbacks write into local lists and counters, so the order and number of answers can be
 * compared at the end. Several journeys finish by checking that no slot is shown, which proves
 * that the widgets also went away.
 */
using Kiv.Client.Ui;
using Kiv.Client.Util;
using Kiv.Client.Widgets;
using Kiv.Engine.Drawing;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Kiv.Protocol;
using R3;

namespace Kiv.Journeys.Widgets;

internal static class BoxJourneys
{
    [Journey("Widgets")]
    private static void Questions_stack_and_each_keeps_its_own_options(Driver game)
    {
        Showcase.Enter(game);
        // The callbacks append to this list, so its final text gives both which answers ran and
        // their order.
        var (box, heard) = (SharedOkCancelMessagebox.Instance, new List<string>());
        box.Add("Leave the club?", "You can join another one tomorrow.", () => heard.Add("leave"), () => heard.Add("stay"));
        // The returned task is kept because it is the handle with which CloseTask takes this
        // question back while another one lies on top of it.
        var withdrawn = box.Add("Withdrawn", "Nobody reads this.", () => heard.Add("withdrawn"));
        box.Add("Buy the set?", "Three things for one price.", () => heard.Add("buy"), () => heard.Add("keep"), new()
        {
            Prices = [new(UIResourceWrapper.LoadItemSprite(1001), 2600), new(UIResourceWrapper.LoadItemSprite(1009), 45)],
            ConfirmButtonString = "Buy",
            EnableConfirmButton = false,
            CanClosePopup = false,
            ActiveAdditionalMessage = true,
            AdditionalMessage = "You need 5 more gems.",
        });
        // Closing by task must not run an answer: "withdrawn" would otherwise turn up in the list
        // compared below.
        box.CloseTask(withdrawn);
        // Neither key may answer here. The top question has CanClosePopup and EnableConfirmButton
        // set to false, so its price of 2600 must still be visible afterwards, and only Cancel
        // gets past it.
        game.Key(Key.Escape);
        game.Key(Key.Return);
        game.See("2600");
        game.Click("Cancel");
        game.See("Leave the club?");
        game.Check(!game.IsShown("2600"));
        game.ShotAtRest("plain question");
        // The first question was added without options, so Escape does close it and counts as its
        // cancel answer. With "keep" from the Cancel click before it, the list reads "keep stay".
        game.Key(Key.Escape);
        game.Equal("keep stay", string.Join(' ', heard));
        game.Check(!game.IsShown(UISlotType.kGlobal_OkCancelMessageBox));
    }

    [Journey("Widgets")]
    private static void A_notice_may_lead_to_another(Driver game)
    {
        Showcase.Enter(game);
        // The second notice is added from inside the first one's confirm callback, so the box has
        // to accept a new task while it is still finishing the old one.
        SharedOkMessageBox.Instance.Add("The connection was lost.", () => SharedOkMessageBox.Instance.Add("You are back."));
        game.Click("Confirm");
        game.See("You are back.");
        game.Key(Key.Escape);
        game.Check(!SharedOkMessageBox.Instance.IsShowing);
        SharedTitledOkMessageBox.Instance.Add("Welcome back", "A present waits in your mail. It stays there for a week, so take your time.");
        game.ShotAtRest("titled notice");
        // The titled notice is left unanswered on purpose: Terminate has to take it down without a
        // click or a key.
        SharedMessageBox.Terminate();
        game.Check(!game.ShownSlots.Any());
    }

    [Journey("Widgets")]
    private static void A_long_notice_keeps_its_button_in_reach(Driver game)
    {
        Showcase.Enter(game);
        // Thirty numbered lines make the text too long to read without scrolling, which the wheel
        // step below depends on.
        var rules = string.Join('\n', Enumerable.Range(1, 30).Select(line => $"{line}. Be kind to each other in the water."));
        SharedTitledOkMessageBox.Instance.Add("Rules of the pool", rules);
        game.ShotAtRest("long notice");
        game.Check(Looks.AreaOf(game.Find("Confirm").Object).Min.Y > -360, "the button is in view");
        game.Wheel("scroll", 20);
        game.Run(1);
        // A normalized Y near 0 is the bottom of the scroll area, so after the wheel has turned
        // the last rule is in view.
        game.Check(game.Find("scroll").Object.Get<ScrollRect>()!.NormalizedPosition.Y < 0.01f, "the end can be read");
        game.Key(Key.Return);
        game.Check(!game.ShownSlots.Any());
    }

    [Journey("Widgets")]
    private static void Toasts_give_way_unless_guaranteed_and_can_be_read(Driver game)
    {
        Showcase.Enter(game);
        var toasts = Shared1LineMessagePopup.Instance;
        var first = toasts.AddTask("Bought!", "The hat is in your wardrobe.", 3, needToBeGuaranteed: true);
        // This toast asks for 60 seconds without a guarantee, while the one before it asks for 3
        // with one. After 2 seconds the first must therefore still stand, and the second only gets
        // its turn later.
        var second = toasts.AddTask("Somebody is ready.", 60, isModal: false);
        game.Run(2);
        game.Check(game.IsShown("Bought!") && !toasts.IsTaskEnded(first));
        game.See("Somebody is ready.");
        toasts.AddTask("Go!", 0.5f);
        // The 60 seconds are far from over, so the task can only end this early because "Go!"
        // pushed it out.
        game.Until(() => toasts.IsTaskEnded(second), atMost: 0.3f);
        SharedMMAddOnMessagePopup.Instance.AddTask("Double shot", "You throw two bubbles at a time.", 2, JOVResources.Load<Sprite>("UI/Icon/skills"));
        game.Run(3);
        game.Check(!game.ShownSlots.Any());
        SharedOkMessageBox.Instance.Add("You are back.");
        // The toast lasts one second and is requested while the box is still open. It must
        // nevertheless be readable after the click on Confirm.
        toasts.AddTask("You can't unlock a character while you're looking for a match.", 1);
        // The box waits a moment before it closes, so that a double click doesn't reach what is behind it.
        game.Click("MessageBox/Confirm");
        game.See("You can't unlock a character while you're looking for a match.");
        game.Run(4);
        game.Check(!game.ShownSlots.Any());
    }

    [Journey("Widgets")]
    private static void Rewards_are_sorted_and_none_is_lost_behind_another(Driver game)
    {
        Showcase.Enter(game);
        var closed = new List<int>();
        new PopupImplCommonReward([new() { item = Showcase.Item(120002, 0) }], () => closed.Add(1), "First win").Show();
        // The null entry has to be tolerated by the popup. Nothing here sorts the items, so the
        // row order checked below is the popup's own work.
        PbItem?[] items = [Showcase.Item(140003, 5), Showcase.Item(1001, 300), null, Showcase.Item(1005, 20), Showcase.Item(3011001, 1440)];
        new PopupImplCommonReward(items.Select(item => new PbAddedItem { item = item }), () => closed.Add(2)).Show();
        game.ShotAtRest("rewards");
        game.Check(game.Row(0).Shows("Activity points") && game.Row(1).Shows("Coins"), "activity points come first");
        game.Row(1).Hover("Reward");
        game.See(UISlotType.kGlobal_Tooltip, atMost: 1);
        game.Click("Ok");
        // The popup opened last is answered first, and the earlier one must then appear with its
        // title. This gives the closing order "2 1".
        game.See("First win");
        game.ShotAtRest("one reward");
        game.Key(Key.Escape);
        game.Equal("2 1", string.Join(' ', closed));
        game.Check(!game.ShownSlots.Any());
    }

    [Journey("Widgets")]
    private static void Waits_and_fades_come_and_go(Driver game)
    {
        Showcase.Enter(game);
        // Nothing may show during the first second. The later See waits past that delay, and
        // leaving the using block disposes the popup, which takes it down again.
        using (new UploadInProgressPopup(showAfter: 1))
        {
            game.Check(!game.IsShown("COMMON:WORD_UPLOADING"));
            game.See("COMMON:WORD_UPLOADING");
            game.ShotAtRest("uploading");
        }
        var (progress, cancelled) = (new PopupImplCancellableProgress(), 0);
        progress.Load();
        progress.Show();
        progress.Setup("Looking for your town...", () => cancelled++);
        game.Click("CancelButton");
        // The click on the button has already closed the popup, so another attempt returns false
        // and the callback has still run just once.
        game.Check(!progress.ClosePopup());
        game.Equal(1, cancelled);

        var (fade, steps) = (new PopupImplCrossTransition(), 0);
        fade.Load();
        // Concat subscribes to the hiding only when the showing has completed. Each half yields
        // one value, so steps goes from 0 to 2, and it must still be 0 right after subscribing.
        fade.ShowAsync().Concat(fade.HideAsync()).Subscribe(_ => steps++);
        game.Check(steps == 0);
        game.Until(() => steps == 2, atMost: 2);
        game.Check(!game.ShownSlots.Any());
    }

    [Journey("Widgets")]
    private static void A_country_is_typed_and_a_break_is_told_once_a_day(Driver game)
    {
        Showcase.Enter(game);
        var country = "";
        new PopupImplCustomCountry().Open("", (_, text) => country = text);
        game.Type("CustomCountryInput", "Peru");
        game.Click("Ok");
        game.Equal("Peru", country);

        var matches = 0;
        new PopupImplBreakTimeNotice().Show(() => matches++);
        game.Click("SkipPopupToggle");
        game.Click("Ok");
        // The skip toggle was set before the first Ok, so this second notice must call its
        // callback at once, with no click. That is how matches reaches 2.
        new PopupImplBreakTimeNotice().Show(() => matches++);
        game.Equal(2, matches);
        // The clock moves by less than 24 hours, so the skip has to lapse without a full day
        // having passed since it was set.
        game.Time.Advance(TimeSpan.FromHours(23.1));
        game.Check(!PopupImplBreakTimeNotice.IsSkipToday());
    }
}
