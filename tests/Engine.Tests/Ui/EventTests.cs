/*
 * Sends mouse, touch, key and game pad input to a small scene and checks which controls answer,
 * and in what order. Add makes a button whose click writes its name to _log, so a test can compare
 * the joined names with the expected order. Places are measured from the middle of the screen,
 * with y upwards. Time matters too: a screen that has just appeared or been uncovered ignores
 * presses for a moment, which is why tests run a number of frames between their steps.
 */
using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Scene;
using Kiv.Engine.Ui;
using Xunit;

namespace Kiv.Engine.Tests.Ui;

public sealed class EventTests : IDisposable
{
    private readonly UiTestHost _test = new();
    /// <summary>
    /// Names of the clicked buttons in the order of their clicks. A handler that a test adds to a
    /// button from Add runs after the one that writes here.
    /// </summary>
    private readonly List<string> _log = [];

    public void Dispose() => _test.Dispose();

    [Fact]
    public void Only_the_control_in_front_is_clicked_and_only_when_let_go_on_it()
    {
        Add("back", 0, 0);
        Add("front", 50, 0);
        _test.Run();
        // Back reaches at least 40 to either side, as the next click shows, so here both buttons
        // lie under the mouse and the later one wins.
        _test.Click(40, 0);
        _test.Click(-40, 0);
        _test.MoveTo(40, 0);
        _test.Press();
        // The press began on front but is let go where no button is, so no third name appears.
        _test.MoveTo(-300, 0);
        _test.Release();
        Assert.Equal("front back", string.Join(' ', _log));
    }

    /// <summary>
    /// The button gets its click late, once the cover is gone, if the cover was marked as brief and
    /// didn't stay long. The waits are 6 frames for 0.1 seconds and 180 for 3.
    /// </summary>
    [Theory]
    [InlineData(true, 0.1f, "buy")]
    [InlineData(false, 0.1f, "")]
    [InlineData(true, 3, "")]
    public void A_click_outlives_what_comes_between_its_press_and_its_release(bool isGoneInAMoment, float seconds, string expected)
    {
        Add("buy", 0, 0);
        _test.Run();
        _test.MoveTo(0, 0);
        _test.Press();
        // The cover comes between press and release, so the release no longer meets the button
        // directly.
        var cover = _test.Add("Cover", Vector2.Zero, new Vector2(900, 900));
        cover.Object.Add<Image>().IsHit = true;
        EventSystem.Current!.IsBrieflyCovered = isGoneInAMoment;
        _test.Run();
        _test.Release();
        // This whole click lands on the cover. It must add no second "buy" when the cover goes.
        _test.Click(0, 0);
        Assert.Empty(_log);
        _test.Run((int)(seconds * 60));
        cover.Object.Destroy();
        EventSystem.Current.IsBrieflyCovered = false;
        _test.Run(2);
        Assert.Equal(expected, string.Join(' ', _log));
    }

    [Theory]
    [InlineData("keys")]
    [InlineData("mouse")]
    [InlineData("finger")]
    public void A_press_counts_on_a_screen_that_has_been_there_and_not_covered_for_a_moment(string hand)
    {
        Add("below", 0, 0, AddScreen("Page")).IsDefault = true;
        _test.Run(24);
        var question = AddScreen("Question");
        var accept = Add("accept", 0, 0, question);
        accept.IsDefault = true;
        accept.Clicked += question.Object.Destroy;
        // Accept has only just appeared and below is covered by it, so this press counts for
        // neither.
        Press();
        Assert.Empty(_log);
        _test.Run(24);
        Press();
        // The press before has destroyed the question, but the page was uncovered only now. This
        // second press must not fall through to below.
        Press();
        Assert.Equal("accept", string.Join(' ', _log));
        _test.Run(24);
        Press();
        Assert.Equal("accept below", string.Join(' ', _log));

        UiRect AddScreen(string name)
        {
            var screen = _test.Add(name, Vector2.Zero, new Vector2(900, 600));
            screen.Object.Add<Canvas>();
            return screen;
        }

        // The point 20, 10 lies on both buttons, and Return goes to the default control, so each
        // hand could hit the wrong button if the wait failed.
        void Press()
        {
            if (hand == "keys")
                _test.Tap(Key.Return);
            else if (hand == "mouse")
                _test.Click(20, 10);
            else
                _test.Touch(20, 10);
        }
    }

    [Fact]
    public void A_canvas_of_higher_order_lies_in_front_whatever_the_tree_says()
    {
        var popup = _test.Add("Popup", Vector2.Zero, new Vector2(400, 400));
        // "screen" is added later and would lie in front by its place in the tree. The order of 5
        // has to outweigh that.
        popup.Object.Add<Canvas>().SortingOrder = 5;
        Add("popup", 0, 0, popup);
        Add("screen", 0, 0);
        _test.Run(30);
        _test.Click(0, 0);
        Assert.Equal("popup", string.Join(' ', _log));
    }

    [Fact]
    public void The_resting_mouse_leaves_what_a_click_has_covered()
    {
        var button = Add("button", 0, 0);
        // The window appears under a mouse that doesn't move again. The button must lose its hover
        // all the same.
        button.Clicked += () => _test.Add("Window", Vector2.Zero, new Vector2(400, 400)).Object.Add<Image>().IsHit = true;
        _test.Run();
        _test.MoveTo(0, 0);
        Assert.Equal(ControlState.Hovered, button.State);
        _test.Press();
        _test.Release();
        Assert.Equal(ControlState.Normal, button.State);
    }

    [Fact]
    public void Masks_hide_controls_from_the_pointer()
    {
        var window = _test.Add("Window", Vector2.Zero, new Vector2(100, 100));
        window.Object.Add<Mask>();
        Add("inside", 40, 0, window);
        _test.Run();
        // The window reaches from -50 to 50. The button at 40 sticks out of it, so 70 is on the
        // button but outside the mask, while 45 is inside both.
        _test.Click(70, 0);
        _test.Click(45, 0);
        Assert.Equal("inside", string.Join(' ', _log));
    }

    [Fact]
    public void A_spotlight_lets_through_only_to_what_it_lights()
    {
        Add("dark", -200, 0);
        var lit = Add("lit", 200, 0).Rect;
        var spotlight = _test.Add("Spotlight", Vector2.Zero, new Vector2(1280, 720)).Object.Add<Spotlight>();
        spotlight.Lit.Add(lit);
        _test.Run();
        _test.Click(-200, 0);
        _test.Click(200, 0);
        // The light follows the control: the old place is dark now, and the click at the new one
        // gives the second "lit".
        lit.AnchoredPosition = new Vector2(200, 200);
        _test.Click(200, 0);
        _test.Click(200, 200);
        Assert.Equal("lit lit", string.Join(' ', _log));
    }

    [Fact]
    public void A_drag_that_begins_on_a_button_scrolls_the_list_and_clicks_nothing()
    {
        var list = _test.Add("List", Vector2.Zero, new Vector2(200, 100));
        list.Object.Add<Image>().IsHit = true;
        var content = UiRect.Create("Content", list.Object).At(new Vector2(0.5f, 1), Vector2.Zero, new Vector2(200, 1000));
        var scroll = list.Object.Add(new ScrollRect { Content = content }) as ScrollRect;
        // The content is 1000 high, so 480 above its middle is 20 below its top. With the list's
        // top edge at 50, the button stands at 30.
        var button = Add("button", 0, 480, content);
        _test.Run();
        _test.MoveTo(0, button.Transform.WorldPosition.Y);
        _test.Press();
        _test.MoveTo(0, 60);
        // The mouse went from 30 to 60, and the content follows by the same 30.
        Assert.Equal(30, content.AnchoredPosition.Y, 0.5f);
        _test.MoveTo(0, 80);
        _test.Release();
        Assert.Empty(_log);
        // The drag covered 50 of the 900 that can scroll, the content's 1000 less the view's 100.
        // 1 is the top and 0 the bottom.
        Assert.Equal(1 - 50 / 900f, scroll!.NormalizedPosition.Y, 0.02f);
        // Far more than the content has left, so this also checks that scrolling stops at the end.
        _test.Send(new WheelEvent(new Vector2(0, -1000)));
        Assert.Equal(0, scroll.NormalizedPosition.Y, 0.001f);
    }

    [Fact]
    public void The_wheel_moves_the_page_around_a_list_that_is_at_its_end()
    {
        var page = AddScroll(_test.Add("Page", Vector2.Zero, new Vector2(200, 100)).Object, 1000);
        var list = AddScroll(UiRect.Create("List", page.Content!.Object).At(new Vector2(0.5f, 1), Vector2.Zero, new Vector2(200, 100)).Object, 140);
        _test.Run();
        _test.MoveTo(0, 0);
        // One step is worth 50, but the list has only 140 - 100 = 40 to give. The 10 left over
        // don't move the page; only the next step does.
        _test.Send(new WheelEvent(new Vector2(0, -1)));
        Assert.Equal((40, 0), (list.Content!.AnchoredPosition.Y, page.Content.AnchoredPosition.Y));
        _test.Send(new WheelEvent(new Vector2(0, -1)));
        Assert.Equal((40, 50), (list.Content.AnchoredPosition.Y, page.Content.AnchoredPosition.Y));

        // A row with more to the right.
        (list.Horizontal, list.Vertical) = (true, false);
        // The content is now 400 wide in a view of 200, so the list could scroll sideways. The
        // upright wheel must still pass it by and move the page from 50 to 100.
        list.Content.SetSize(0, 400);
        _test.Run();
        var place = list.Content.AnchoredPosition;
        _test.Send(new WheelEvent(new Vector2(0, -1)));
        Assert.Equal((place, 100), (list.Content.AnchoredPosition, page.Content.AnchoredPosition.Y));
    }

    [Fact]
    public void A_page_follows_the_focus_through_the_lists_on_it()
    {
        var page = AddScroll(_test.Add("Page", Vector2.Zero, new Vector2(200, 150)).Object, 1000);
        page.Object.Add<Mask>();
        for (var i = 0; i < 3; i++)
        {
            // Lists of 120 stand 130 apart in a page 150 high, so only one fits completely. Their
            // own content is 120 as well, which leaves the page as the one that has to scroll.
            var list = UiRect.Create("List", page.Content!.Object).At(new Vector2(0.5f, 1), new Vector2(0, -130 * i), new Vector2(200, 120));
            Add($"{i}", 0, 0, AddScroll(list.Object, 120).Content);
        }
        _test.Run();
        foreach (var (key, name) in new[] { (Key.Down, "0"), (Key.Down, "1"), (Key.Down, "2"), (Key.Up, "1"), (Key.Up, "0") })
        {
            _test.Tap(key);
            var selected = EventSystem.Current!.Selected!;
            Assert.Equal(name, selected.Name);
            // The seen area is what the masks leave of a control. If both are equal, nothing of
            // the selected button is cut off.
            Assert.Equal(selected.Get<UiRect>()!.GetWorldArea(), selected.Get<UiRect>()!.GetSeenArea());
        }
    }

    [Fact]
    public void Keys_and_game_pads_reach_every_control_that_nothing_covers()
    {
        Add("1", -200, 100);
        Add("2", 200, 100);
        Add("3", -200, -100);
        var popup = _test.Add("Popup", new Vector2(200, -100), new Vector2(200, 100));
        Add("covered", 200, -100);
        // "covered" was added after the popup and would lie in front of it. This moves the popup
        // back to the front.
        popup.Object.SetSiblingIndex();
        popup.Object.Add<Image>().IsHit = true;
        Add("4", 0, 0, popup);
        _test.Run();

        // The first Right only selects "1", as nothing has the focus yet. Down from "2" then finds
        // "4" in the popup and not "covered", which stands at the same place.
        foreach (var key in new[] { Key.Right, Key.Return, Key.Right, Key.Return, Key.Down, Key.Return, Key.Left, Key.Return })
            _test.Tap(key);
        Assert.Equal("1 2 4 3", string.Join(' ', _log));

        _log.Clear();
        // Tab goes through the controls in the order of the tree and starts again after the last.
        // From "3" it comes to "4", skipping "covered", and then to "1".
        for (var i = 0; i < 5; i++)
        {
            _test.Tap(Key.Tab);
            _test.Tap(Key.Return);
        }
        Assert.Equal("4 1 2 3 4", string.Join(' ', _log));

        _log.Clear();
        _test.Send(new PadConnectionEvent(1, true));
        // The focus is still on "4" from the last Tab, so Up leads to "2".
        _test.Send(new PadButtonEvent(1, PadButton.Up, true));
        _test.Send(new PadButtonEvent(1, PadButton.South, true));
        Assert.Equal("2", string.Join(' ', _log));
    }

    [Fact]
    public void Escape_takes_the_way_back_and_Enter_the_next_step()
    {
        Add("back", -100, 0).IsCancel = true;
        Add("other", 0, 0);
        Add("next", 100, 0).IsDefault = true;
        _test.Run();
        // Nothing is selected, so Return looks for the default control and Escape for the one
        // marked as cancel.
        _test.Tap(Key.Return);
        _test.Tap(Key.Escape);
        Assert.Equal("next back", string.Join(' ', _log));
    }

    [Fact]
    public void The_first_arrow_leads_on_from_the_default_control()
    {
        Add("other", 0, 100);
        Add("play", 0, 0).IsDefault = true;
        Add("modes", 0, -100);
        _test.Run();
        // With no focus yet, Down starts from "play" as the default control and so reaches "modes"
        // in one step.
        _test.Tap(Key.Down);
        _test.Tap(Key.Return);
        Assert.Equal("modes", string.Join(' ', _log));
    }

    [Fact]
    public void The_focus_comes_back_to_where_it_was_although_a_popup_has_come_up_before()
    {
        Add("play", 0, 100).IsDefault = true;
        Add("quests", 0, -100);
        Use("reward");
        _test.Run(10);
        _test.Tap(Key.Down);
        // Despite its name, the variable holds the popup with "claim", which now covers the button
        // "quests".
        var quests = Open("claim");
        _test.Tap(Key.Return);
        // A second popup comes and goes above the first. The focus must return to "claim" and,
        // once that popup is gone too, to "quests".
        Use("reward");
        Assert.Equal("claim", EventSystem.Current!.Selected?.Name);
        quests.Destroy();
        _test.Run(10);
        Assert.Equal("quests", EventSystem.Current.Selected?.Name);

        SceneObject Open(string button)
        {
            var popup = _test.Add($"with {button}", Vector2.Zero, new Vector2(900, 600)).Object;
            popup.Add<Canvas>();
            popup.Add<Image>().IsHit = true;
            Add(button, 0, 0, popup.Get<UiRect>());
            _test.Run(10);
            return popup;
        }

        // Up gives the new button the focus, Return presses it, and the frames at the end give the
        // focus time to go back.
        void Use(string button)
        {
            var popup = Open(button);
            _test.Tap(Key.Up);
            _test.Tap(Key.Return);
            popup.Destroy();
            _test.Run(10);
        }
    }

    [Fact]
    public void The_focus_goes_from_a_button_that_rests_to_the_field_beside_it()
    {
        var board = _test.Add("Board", Vector2.Zero, new Vector2(900, 600));
        board.Object.Add<Canvas>();
        Add("delete", 0, 60, board);
        Add("next", 0, -100, board).IsDefault = true;
        var field = _test.Add("field", new Vector2(-300, 0), new Vector2(200, 40), board.Object).Object;
        field.Add<Image>().IsHit = true;
        field.Add<InputField>().TextComponent = UiRect.Create("Text", field).Object.Add<Label>();
        var send = Add("send", 0, 0, board);
        // The button switches itself off while it has the focus, so the focus has to find another
        // place.
        send.Clicked += () => send.Interactable = false;
        _test.Run(30);
        EventSystem.Current!.Select(send.Object);
        // Up and Down lead to "delete" and back, so "delete" is also where the focus was last.
        _test.Tap(Key.Up);
        _test.Tap(Key.Down);
        _test.Tap(Key.Return);
        _test.Run(10);
        // "delete" is only 60 away and "next" is the default, yet the field 300 to the left wins
        // because it stands in the same row.
        Assert.Equal("field", EventSystem.Current.Selected?.Name);
    }

    [Fact]
    public void The_presses_of_a_slow_frame_are_answered_in_their_order()
    {
        Add("left", -200, 0).IsDefault = true;
        Add("right", 200, 0);
        _test.Run();
        _test.Tap(Key.Down);
        _test.Send(Tap(Key.Right));
        // These eight events arrive together. Were the arrows handled before the presses, Return
        // would click "right". Right after the batch the log holds only "left", while the focus
        // has already moved on.
        _test.Send([.. Tap(Key.Left), .. Tap(Key.Return), .. Tap(Key.Right), .. Tap(Key.Return)]);
        Assert.Equal(("left", "right"), (string.Join(' ', _log), EventSystem.Current!.Selected?.Name));

        static InputEvent[] Tap(Key key) => [new KeyEvent(key, true), new KeyEvent(key, false)];
    }

    [Fact]
    public void A_double_press_answers_no_question_that_it_has_opened()
    {
        // This handler runs after the one that logs "buy". The question's "yes" is a default
        // control, so a second Return could reach it.
        Add("buy", 0, 0).Clicked += () =>
        {
            var question = _test.Add("Question", Vector2.Zero, new Vector2(900, 600)).Object;
            question.Add<Canvas>();
            question.Add<Image>().IsHit = true;
            Add("yes", 0, 0, question.Get<UiRect>()).IsDefault = true;
        };
        _test.Run();
        _test.Tap(Key.Down);
        _test.Tap(Key.Return);
        _test.Tap(Key.Return);
        Assert.Equal("buy", string.Join(' ', _log));
        // After this wait the question counts as seen, and the same key now answers it.
        _test.Run(24);
        _test.Tap(Key.Return);
        Assert.Equal("buy yes", string.Join(' ', _log));
    }

    [Fact]
    public void A_failing_handler_is_reported_and_the_others_still_run()
    {
        // Made without Add, whose handler would write the button's name to the log.
        var button = _test.AddButton("button", Vector2.Zero);
        button.Clicked += () => throw new InvalidOperationException("broken");
        button.Clicked += () => _log.Add("second");
        _test.Run();
        _test.Click(0, 0);
        Assert.Equal("second", Assert.Single(_log));
        // TestHost fails a test that leaves errors behind, so the expected one has to be taken out
        // here.
        Assert.Contains("broken", Assert.Single(_test.TakeErrors()));
    }

    /// <summary>
    /// The content hangs from the middle of the view's top edge. It can scroll by its length less
    /// the view's height, so 1000 in a view of 100 leaves 900. The image makes the view something
    /// the pointer can hit.
    /// </summary>
    private static ScrollRect AddScroll(SceneObject view, float length)
    {
        view.Add<Image>().IsHit = true;
        var content = UiRect.Create("Content", view).At(new Vector2(0.5f, 1), Vector2.Zero, new Vector2(200, length));
        return (ScrollRect)view.Add(new ScrollRect { Content = content });
    }

    private Button Add(string name, float x, float y, UiRect? parent = null)
    {
        var button = _test.AddButton(name, new Vector2(x, y), parent?.Object);
        button.Clicked += () => _log.Add(name);
        return button;
    }
}
