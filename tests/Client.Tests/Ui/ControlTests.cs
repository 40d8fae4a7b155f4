/*
 * Drives buttons, toggles, sliders, inputs and menus with simulated pointer, touch and key events,
 * and checks what reaches the fields of a FormModel. Each test opens a short template through
 * UiTest, hooks handlers to the model or to the control itself, sends input and compares the
 * outcome. Handlers write words into a shared log, so one comparison covers both the number and
 * the order of calls. Time passes only in calls of Run and in helpers of UiTest, so holds and
 * menus need an explicit wait.
 */
using System.Numerics;
using Kiv.Client.Ui;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Xunit;

namespace Kiv.Client.Tests.Ui;

public sealed class ControlTests : IDisposable
{
    /// <summary>
    /// xUnit creates a new instance of the class for each test, so the screen and the log start
    /// empty each time. Dispose then takes the screen down.
    /// </summary>
    private readonly UiTest _test = new();
    private readonly List<string> _log = [];

    /// <summary>
    /// Offers one field for each kind of control. A template binds just the ones its test needs.
    /// </summary>
    public sealed class FormModel : ProxyData
    {
        public readonly ButtonField Ok = new();
        public readonly ButtonField Hold = new();
        public readonly ToggleField Sound = new();
        public readonly ToggleGroupField Tabs = new();
        public readonly SliderField Volume = new();
        public readonly InputField Name = new();
        public readonly MiniPopupField Menu = new();
    }

    public void Dispose() => _test.Dispose();

    [Fact]
    public void A_button_calls_its_field_and_handlers_of_a_row_survive_binding_again()
    {
        var model = _test.Open<FormModel>("button #Ok 200x48 at=center =Ok\n  +look");
        var button = _test.Find<JOVButton>("Ok");
        // This handler sits on the control, not on the field. Binding again must leave it in place
        // and must not attach the field's action twice, or the log would lack "row" or repeat
        // "first".
        button.Clicked += () => _log.Add("row");
        model.Ok.Value = () => _log.Add("first");
        _test.Find<JOVProxyRoot>("text").UpdateBindingProxy();
        _test.ClickAt("Ok");
        // The action is replaced without binding again, so the button has to look it up when it is
        // clicked.
        model.Ok.Value = () => _log.Add("second");
        _test.ClickAt("Ok");
        model.Ok.Enable = false;
        _test.ClickAt("Ok");
        Assert.Equal("row first row second", string.Join(' ', _log));
        Assert.False(button.Interactable);
    }

    [Fact]
    public void Buttons_that_share_a_field_are_all_enabled_and_disabled_with_it()
    {
        // Two controls bound to one field: Enable must reach both, not just the one that was bound
        // last.
        var model = _test.Open<FormModel>("button #A 100x48 at=left =Ok\n  +look\nbutton #B 100x48 at=right =Ok\n  +look");
        var buttons = new[] { _test.Find<JOVButton>("A"), _test.Find<JOVButton>("B") };
        foreach (var isEnabled in new[] { false, true })
        {
            model.Ok.Enable = isEnabled;
            Assert.All(buttons, button => Assert.Equal(isEnabled, button.Interactable));
        }
        // The field outlives one of its buttons. The next change of Enable has to cope with the
        // destroyed one and still reach the other.
        buttons[1].Object.Destroy();
        _test.Run(0.1f);
        model.Ok.Enable = false;
        Assert.False(buttons[0].Interactable);
    }

    [Fact]
    public void Two_fingers_press_one_button_at_a_time()
    {
        _test.Open<FormModel>("""
            button #A 100x48 at=left+100,0
              +look
            button #B 100x48 at=right+100,0
              +look
            """);
        foreach (var name in new[] { "A", "B" })
            _test.Find<JOVButton>(name).Clicked += () => _log.Add(name);
        // These are the centres of the buttons in the 1280x720 view: 100 + 50 = 150 from the left
        // and 1280 - 100 - 50 = 1130 from the right, as offsets count inwards from the edge.
        var (a, b) = (new Vector2(150, 360), new Vector2(1130, 360));
        _test.Tell(new TouchEvent(1, TouchPhase.Began, a));
        _test.Tell(new TouchEvent(2, TouchPhase.Began, b));
        // While the first finger holds A, the second one merely hovers over B, so lifting it
        // clicks nothing.
        Assert.Equal((ControlState.Pressed, ControlState.Hovered), (_test.Find<JOVButton>("A").State, _test.Find<JOVButton>("B").State));
        _test.Tell(new TouchEvent(2, TouchPhase.Ended, b));
        _test.Tell(new TouchEvent(1, TouchPhase.Ended, a));
        // With A released, the same finger can press B. The log therefore has one entry for each
        // button.
        _test.Tell(new TouchEvent(2, TouchPhase.Began, b));
        _test.Tell(new TouchEvent(2, TouchPhase.Ended, b));
        Assert.Equal("A B", string.Join(' ', _log));
    }

    [Fact]
    public void A_hold_is_told_once_and_takes_the_place_of_the_click()
    {
        // A press of 0.1 seconds must count as a click and one of 0.5 seconds as a hold, so the
        // limit has to lie between the two.
        var model = _test.Open<FormModel>("hold #Hold 200x48 at=center =Hold\n  +look");
        model.Hold.Value = () => _log.Add("click");
        model.Hold.OnPointerHold = () => _log.Add("hold");
        model.Hold.OnPointerRelease = () => _log.Add("release");
        _test.PressAt("Hold");
        _test.Run(0.1f);
        _test.Release();
        _test.PressAt("Hold");
        _test.Run(0.5f);
        _test.Release();
        Assert.Equal("click hold release", string.Join(' ', _log));

        // If a button is disabled while it is held, the release still ends the hold, and the button doesn't look pressed later.
        _test.PressAt("Hold");
        _test.Run(0.5f);
        model.Hold.Enable = false;
        _test.Release();
        model.Hold.Enable = true;
        Assert.Equal("click hold release hold release", string.Join(' ', _log));
        Assert.NotEqual(ControlState.Pressed, _test.Find<JOVButtonEx>("Hold").State);

        // A disabled button stays disabled, however often it is pressed.
        model.Hold.Enable = false;
        _test.ClickAt("Hold");
        _test.ClickAt("Hold");
        // Five entries are there from the presses above: click, then hold and release twice. The
        // two clicks on the disabled button must add none.
        Assert.Equal(5, _log.Count);
    }

    [Fact]
    public void A_button_disabled_while_it_is_held_looks_normal_later()
    {
        var model = _test.Open<FormModel>("button #Ok 200x48 at=center =Ok\n  +look");
        _test.PressAt("Ok");
        model.Ok.Enable = false;
        _test.Release();
        model.Ok.Enable = true;
        // The pointer still rests on the button, so it comes back as hovered. Pressed would mean
        // that the release was lost while it was disabled.
        Assert.Equal(ControlState.Hovered, _test.Find<JOVButton>("Ok").State);
    }

    [Fact]
    public void A_menu_closes_by_a_tap_beside_it_or_on_its_button_but_not_by_the_one_that_has_opened_it()
    {
        // Ok can only open the menu and the menu's own action can only close it, so each change of
        // ActiveSelf shows which of the two has run last.
        var model = _test.Open<FormModel>("button 100x48 at=left =Ok\n  +look\nbox #Menu 100x100 at=center active=false\n  +mini =Menu");
        var menu = _test.Find<UiRect>("Menu").Object;
        (model.Ok.Value, model.Menu.Value) = (() => menu.ActiveSelf = true, () => menu.ActiveSelf = false);
        Tap(new Vector2(50, 360));
        Assert.True(menu.ActiveSelf);
        Tap(new Vector2(640, 360));
        Assert.True(menu.ActiveSelf);
        // The menu covers 310 to 410 in height around the centre, so a tap at 100 is beside it,
        // while the one at 360 was inside.
        Tap(new Vector2(640, 100));
        Assert.False(menu.ActiveSelf);
        // The button that opens the menu also closes it.
        foreach (var isOpen in new[] { true, false, true })
        {
            // The menu is closed when the loop starts. The second click lies beside the open menu
            // and on its button at once. It has to end closed, although the button's action asks
            // for open.
            _test.ClickAt("Ok");
            Assert.Equal(isOpen, menu.ActiveSelf);
        }

        // Sends press and release in one call, as a quick tap does, and then lets time pass so
        // that the menu can react.
        void Tap(Vector2 place)
        {
            _test.Tell(new PointerButtonEvent(PointerButton.Left, true, place), new PointerButtonEvent(PointerButton.Left, false, place));
            _test.Run(0.1f);
        }
    }

    [Fact]
    public void Elements_can_be_as_wide_as_another_and_be_left_out_on_other_systems()
    {
        // Plate is authored 20 wide and has to grow to the width its title prefers. The second box
        // sorts its children by platform, and Desk is authored inactive, so it shows up only if
        // the default list is really applied.
        _test.Open<FormModel>("""
            box #Plate 20x30 at=center
              +fit
              text #Title .TargetRectTransform at=center 'A rather long title'
            box
              +platform
              box #Phone .IOSObjects[0]
              box #Desk .DefaultObject[0] active=false
            """);
        // The results are read after some time has passed, because the fitting happens as the
        // screen runs.
        _test.Run(0.1f);
        Assert.Equal(UiLayout.Measure(_test.Find<UiRect>("Title"), 0).Preferred, _test.Find<UiRect>("Plate").Width, 0.5f);
        Assert.Equal((false, true), (_test.Find<UiRect>("Phone").Object.ActiveSelf, _test.Find<UiRect>("Desk").Object.ActiveSelf));
    }

    [Fact]
    public void Screens_may_veto_a_switch()
    {
        var model = _test.Open<FormModel>("toggle #Sound 68x36 at=center on=false =Sound\n  image fill hit=true");
        _test.ClickAt("Sound");
        Assert.True(model.Sound.Value);
        // A veto has to hold for the field and for the control alike, or the screen would show a
        // state that the model doesn't have.
        model.Sound.WillAcceptChange = _ => false;
        _test.ClickAt("Sound");
        Assert.True(model.Sound.Value && _test.Find<JOVToggle>("Sound").IsOn);
        // Without this, the old veto would stop the next click, and the test would prove nothing
        // about the disabled toggle.
        model.Sound.WillAcceptChange = null;
        model.Sound.Enabled.Value = false;
        _test.ClickAt("Sound");
        Assert.True(model.Sound.Value);
    }

    [Fact]
    public void Of_a_group_one_is_on_and_a_vetoed_tab_leaves_the_old_one_open()
    {
        var model = _test.Open<FormModel>("""
            toggles =Tabs 300x50 at=center
              toggle #T0 100x50 at=left
                image fill hit=true
              toggle #T1 100x50 at=center
                image fill hit=true
              toggle #T2 100x50 at=right
                image fill hit=true
            """);
        model.Tabs.OnChangedToggleEvent = () => _log.Add(model.Tabs.GetSelectedIndex().ToString());
        // Binding has collected the three toggles. None is on yet, which the group reports as -1.
        Assert.Equal((3, -1), (model.Tabs.Value.Count, model.Tabs.GetSelectedIndex()));
        _test.ClickAt("T1");
        // A click on the tab that is already open neither switches it off nor adds an entry: two
        // clicks on T1 leave a single 1 in the log.
        _test.ClickAt("T1");
        _test.ClickAt("T2");
        // Lets the toggle be switched off but not on.
        model.Tabs.Value[0].WillAcceptChange = static isOn => !isOn;
        _test.ClickAt("T0");
        // If T2 were switched off before T0 is asked, the veto would leave no tab open and the
        // index would be -1.
        Assert.Equal(2, model.Tabs.GetSelectedIndex());
        Assert.Equal("1 2 2", string.Join(' ', _log));
        // Binding again has to refill the group, not add to it: three toggles, not six. The
        // selection is gone afterwards.
        _test.Find<JOVProxyRoot>("text").UpdateBindingProxy();
        Assert.Equal((3, -1), (model.Tabs.Value.Count, model.Tabs.GetSelectedIndex()));
    }

    [Fact]
    public void A_slider_tells_the_player_apart_from_the_screen()
    {
        // The inner box leaves 15 free at each side, so the knob travels 230 - 30 = 200. With a
        // maximum of 10, one step is 20 wide.
        var model = _test.Open<FormModel>("""
            slider #Volume 230x30 at=center =Volume max=10 whole=true
              box fill=15,0
                image #Knob .HandleRect 30x30 at=left pivot=0.5,0.5 hit=true
            """);
        model.Volume.OnChangedEvent += value => _log.Add($"screen {value}");
        model.Volume.OnChangeNotify = value => _log.Add($"player {value}");
        model.Volume.Value = 5;
        _test.PressAt("Knob");
        // 62 / 20 = 3.1 steps, which whole=true turns into 3, so the value goes from 5 to 8.
        _test.Drag(new Vector2(62, 0));
        _test.Release();
        Assert.Equal(8, model.Volume.Value);
        // A value set by code reaches both handlers, OnChangeNotify first. Dragging reaches
        // OnChangeNotify alone, once for each step passed.
        Assert.Equal("player 5, screen 5, player 6, player 7, player 8", string.Join(", ", _log));
    }

    [Theory]
    [InlineData("200x46", 100)]
    [InlineData("200x84 multiline", 250)]
    public void A_long_text_follows_its_caret_and_leaves_no_room_empty(string tokens, int letters)
    {
        // Window clips the text, which is moved inside it to keep the caret in sight. The text
        // typed here is far longer than either field can show.
        var model = _test.Open<FormModel>($"input {tokens} at=center =Name\n  +look\n  box #Window fill\n    +mask\n    text #Text .TextComponent fill");
        // Axis 0 is sideways, for one line. Axis 1 is upright, for text that breaks into several
        // lines.
        var (text, axis) = (_test.Find<Label>("Text"), tokens.Contains("multiline") ? 1 : 0);
        _test.ClickAt("Name");
        for (var i = 0; i < letters / 10; i++)
            _test.Type("ten letter");
        Assert.InRange(End(), -4, 4);
        // Deletes a quarter of the letters from the end. The text has to slide back with its
        // caret, or a gap would open behind the last letter.
        for (var i = 0; i < letters / 4; i++)
            _test.Key(Key.Backspace);
        Assert.InRange(End(), -4, 4);
        // Editing is ended before the value is set, so a short text must sit at its origin again
        // with no shift left over from the long one.
        _test.Key(Key.Return);
        _test.Find<JOVInputField>("Name").Deactivate();
        model.Name.Value = "short";
        Assert.Equal(Vector2.Zero, text.Rect.AnchoredPosition);

        // Returns how far the end of the text lies beyond the edge of the field.
        float End()
        {
            // Positive means that the text sticks out beyond the edge, negative that room is left
            // empty. As y points up, the difference is taken the other way round for the lower
            // edge.
            var (moved, window) = (text.Rect.LocalPosition, text.Rect.Parent!.Rect);
            return axis == 0 ? moved.X + text.TextArea.Right - window.Right : window.Bottom - moved.Y - text.TextArea.Bottom;
        }
    }

    [Fact]
    public void An_input_reports_each_edit_and_its_end_without_emoji()
    {
        // The log shows the old value, the new text and a "!" for the end of the edit, so a wrong
        // OldValue would show up as well.
        var model = _test.Open<FormModel>("input #Name 200x46 at=center =Name\n  image fill hit=true\n  text .TextComponent fill");
        model.Name.OnChangeNotify = (text, isEnd) => _log.Add($"{model.Name.OldValue}>{text}{(isEnd ? "!" : "")}");
        _test.ClickAt("Name");
        _test.Tell(new TextEvent("a😀"));
        _test.Tell(new TextEvent("b"));
        // InsertText is filled in by the bound control, so the screen can add text as if it were
        // typed.
        model.Name.InsertText!("c");
        _test.Tell(new KeyEvent(Key.Return, true));
        // The emoji is dropped and just the "a" arrives. Return reports the end although the text
        // hasn't changed, hence abc>abc!.
        Assert.Equal(">a a>ab ab>abc abc>abc!", string.Join(' ', _log));
        Assert.Equal("abc", model.Name.Value);

        // If a field is disabled while the player types, the rest of the word isn't written into it.
        _test.ClickAt("Name");
        model.Name.Enable = false;
        _test.Tell(new TextEvent("d"));
        Assert.Equal("abc", model.Name.Value);
        // Disabling has to end the edit too, or the field would keep looking focused.
        Assert.Equal(ControlState.Normal, _test.Find<JOVInputField>("Name").State);
    }
}
