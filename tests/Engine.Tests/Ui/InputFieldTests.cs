/*
 * Writes, clicks and drags in an InputField and checks its text, selection, caret and focus. The
 * constructor builds a field of 200 by 40 in the middle of the screen and runs a frame, so a click
 * at 0, 0 hits it, and -95 and 95 lie just inside its left and right ends. Type and Tap send input
 * step by step. Where the order within one frame matters, a test passes several events to a single
 * Send.
 */
using System.Numerics;
using Kiv.Engine.Input;
using Kiv.Engine.Ui;
using Xunit;

namespace Kiv.Engine.Tests.Ui;

public sealed class InputFieldTests : IDisposable
{
    private readonly UiTestHost _test = new();
    private readonly InputField _field;

    public InputFieldTests()
    {
        var rect = _test.Add("Field", Vector2.Zero, new Vector2(200, 40));
        rect.Object.Add<Image>().IsHit = true;
        _field = rect.Object.Add<InputField>();
        // The label fills the field, so the text's x of 0 lies at -100 from the middle of the
        // screen.
        _field.TextComponent = UiRect.Create("Text", rect.Object).Fill().Object.Add<Label>();
        _test.Run();
    }

    public void Dispose() => _test.Dispose();

    [Fact]
    public void Typing_replaces_the_selection_and_respects_the_limit()
    {
        _field.CharacterLimit = 6;
        // The field hasn't been clicked yet, so these letters go nowhere.
        _test.Type("lost");
        _test.Click(0, 0);
        _test.Type("bubble\nx");
        Assert.Equal("bubble", _field.Text);
        _test.Tap(Key.Backspace);
        // Backspace leaves "bubbl" and Left steps before the "l", so the "I" makes "bubbIl".
        _test.Tap(Key.Left);
        _test.Type("I");
        Assert.Equal("bubbIl", _field.Text);
        // Control stays down for the rest of the test, which makes A, X and V select, cut and
        // paste.
        _test.Send(new KeyEvent(Key.LeftControl, true));
        _test.Tap(Key.A);
        _test.Tap(Key.X);
        Assert.Equal("", _field.Text);
        _test.Tap(Key.V);
        // The six letters already fill the limit, so the second paste adds nothing.
        _test.Tap(Key.V);
        Assert.Equal("bubbIl", _field.Text);
    }

    [Fact]
    public void An_emoticon_that_is_added_after_writing_replaces_nothing()
    {
        _field.Text = "hello";
        _field.Activate();
        _field.SelectAll();
        // Once the field is left, its selection no longer counts, and the insertion goes to the
        // end.
        _field.Deactivate();
        _field.Insert(":)");
        Assert.Equal("hello:)", _field.Text);
    }

    [Fact]
    public void Escape_keeps_the_window_while_a_text_could_be_lost()
    {
        _field.Text = "An old greeting";
        _field.Activate();
        // True means that the field keeps Escape for itself. A text that code has set doesn't
        // count as written by the player.
        Assert.False(_field.OnCancel(), "the player hasn't written anything");
        _test.Click(0, 0);
        _test.Type("A long letter");
        _test.Click(0, 200);
        _test.Click(0, 0);
        Assert.True(_field.OnCancel(), "the letter is still there when the player comes back to the field");
        // Setting the text from code also clears the mark that the player has written something.
        _field.Text = "";
        _field.Activate();
        Assert.False(_field.OnCancel(), "the letter was sent");
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void A_double_click_selects_the_word(bool isOffered)
    {
        _field.Text = "first second";
        if (isOffered)
            _field.SelectAll();
        // Both clicks fall on "first" near the left end. The result must be the same whether or
        // not the whole text was selected before.
        for (var click = 0; click < 2; click++)
            _test.Click(-95, 0);
        _test.Type("new");
        Assert.Equal("new second", _field.Text);
    }

    [Fact]
    public void The_first_click_leaves_an_offered_text_selected()
    {
        (_field.Text, _field.CharacterLimit, _field.ContentType) = ("Puddle", 6, ContentType.Name);
        _field.Activate();
        _field.SelectAll();
        _test.Click(-95, 0);
        // A name can't begin with a space. Refusing it must also leave the selection alone, so
        // that "Ann" can still replace "Puddle"; added to six letters, it would exceed the limit.
        _test.Type(" ");
        Assert.Equal("Puddle", _field.Text);
        _test.Type("Ann");
        // What the player wrote is corrected letter by letter, even if it is selected again, as after a refused name.
        _field.SelectAll();
        // The wait keeps the next click from counting as the second half of a double click.
        _test.Run(30);
        _test.Click(-95, 0);
        _test.Type("J");
        Assert.Equal("JAnn", _field.Text);
    }

    [Fact]
    public void A_drag_selects_a_part_of_an_offered_text()
    {
        _field.Text = "first second";
        _field.SelectAll();
        _test.MoveTo(95, 0);
        _test.Press();
        // The caret before character 6 stands right after "first ". Subtracting 100 turns the
        // label's x into a distance from the middle, and the drag selects "second".
        _test.MoveTo(_field.TextComponent!.GetLayout().CaretAt(6).X - 100, 0);
        _test.Release();
        _test.Type("third");
        Assert.Equal("first third", _field.Text);
    }

    [Fact]
    public void The_caret_follows_the_text_when_the_field_gets_its_width()
    {
        var label = _field.TextComponent!;
        label.Overflow = TextOverflow.Fit;
        _field.Text = "a name to replace";
        // The parent is the field. At 60 the label has to fit the text into little room, and the
        // caret is placed for that size. After widening, it must stand at the end of the text
        // again.
        label.Rect.Parent!.SizeDelta = new Vector2(60, 40);
        _test.Run();
        _field.Activate();
        _field.SelectAll();
        label.Rect.Parent!.SizeDelta = new Vector2(400, 40);
        _test.Run();
        Assert.Equal(label.TextArea.Right, label.Object.FindPath("Caret")!.Get<UiRect>()!.LocalPosition.X, 2f);
    }

    [Fact]
    public void A_slow_frame_loses_no_key()
    {
        _test.Click(0, 0);
        _test.Type("Hi");
        // Control is already up when the frame ends, so its state has to be taken at each key. The
        // first A then selects "Hi", while V and the second A are plain letters. Return ends the
        // writing.
        _test.Send(
            new KeyEvent(Key.LeftControl, true), new KeyEvent(Key.A, true), new KeyEvent(Key.A, false), new KeyEvent(Key.LeftControl, false),
            new KeyEvent(Key.V, true), new TextEvent("v"), new KeyEvent(Key.A, true), new TextEvent("a"), new KeyEvent(Key.Return, true));
        _test.Run();
        Assert.Equal("va", _field.Text);
        Assert.Null(InputField.Focused);
    }

    [Fact]
    public void Letters_reach_what_was_clicked_right_before_them()
    {
        var other = _test.Add("Other", new Vector2(0, 100), new Vector2(200, 40));
        other.Object.Add<Image>().IsHit = true;
        var second = other.Object.Add<InputField>();
        second.TextComponent = UiRect.Create("Text", other.Object).Fill().Object.Add<Label>();
        _test.AddButton("Open", new Vector2(0, -100)).Clicked += _field.Activate;
        _test.Run();
        // One batch holds two clicks and the letters between them. "a" and "b" must wait for the
        // button to activate the first field, and "c" for the click on the second.
        _test.Send([.. ClickAt(0, -100), new TextEvent("a"), new TextEvent("b"), .. ClickAt(0, 100), new TextEvent("c")]);
        _test.Run(3);
        Assert.Equal(("ab", "c"), (_field.Text, second.Text));

        // "d" is still written before Down takes the focus away.
        _test.Send(new TextEvent("d"), new KeyEvent(Key.Down, true), new KeyEvent(Key.Down, false));
        _test.Run(2);
        Assert.Equal(("cd", null), (second.Text, InputField.Focused));
    }

    [Fact]
    public void Composed_text_is_shown_but_counts_only_when_finished()
    {
        _test.Click(0, 0);
        _test.Type("a");
        // The unfinished letter appears in the label only. The empty composition removes it before
        // the finished one arrives as ordinary text.
        _test.Send(new CompositionEvent("ㅎ", 1));
        Assert.Equal(("a", "aㅎ"), (_field.Text, _field.TextComponent!.Text));
        _test.Send(new CompositionEvent("", 0));
        _test.Type("하");
        Assert.Equal(("a하", "a하"), (_field.Text, _field.TextComponent.Text));
    }

    [Theory]
    [InlineData(false, "Hi")]
    [InlineData(true, "Hi there")]
    public void Only_what_stays_ends_the_writing_below_it(bool isGoneInAMoment, string text)
    {
        _test.Click(0, 0);
        _test.Type("Hi");
        _test.Add("Cover", Vector2.Zero, new Vector2(900, 900)).Object.Add<Image>().IsHit = true;
        // Only a cover that isn't marked as brief ends the writing, and then " there" is lost.
        EventSystem.Current!.IsBrieflyCovered = isGoneInAMoment;
        _test.Run();
        _test.Type(" there");
        Assert.Equal(text, _field.Text);
    }

    [Theory]
    [InlineData(false)]
    [InlineData(true)]
    public void The_Enter_after_words_answers_nothing_that_has_come_over_them(bool isFieldGone)
    {
        var clicks = 0;
        _test.Click(0, 0);
        _test.Type("Hello");
        var popup = _test.Add("Popup", Vector2.Zero, new Vector2(900, 900)).Object;
        popup.Add<Canvas>();
        popup.Add<Image>().IsHit = true;
        var accept = _test.AddButton("Accept", Vector2.Zero, popup);
        accept.IsDefault = true;
        accept.Clicked += () => clicks++;
        // In one case the field is still there under the popup, in the other it is switched off
        // together with its focus.
        _field.Object.ActiveSelf = !isFieldGone;
        _test.Run();
        _test.Tap(Key.Return);
        _test.Tap(Key.Return);
        _test.Run(24);
        // Both presses of Return came too early to count. After the wait the popup's button has
        // the focus but no click, and the text is unchanged.
        Assert.Equal((0, "Hello", accept.Object), (clicks, _field.Text, EventSystem.Current!.Selected));
        _test.Tap(Key.Return);
        Assert.Equal(1, clicks);
    }

    [Fact]
    public void Going_elsewhere_ends_the_editing_once()
    {
        var ends = new List<string>();
        _field.EditEnded += ends.Add;
        _test.Click(0, 0);
        _test.Type("Nemi");
        // Nothing stands here, so the click only takes the focus away. The "x" after it must
        // neither reach the field nor end the editing a second time.
        _test.Click(500, 300);
        _test.Type("x");
        Assert.Equal(["Nemi"], ends);
        Assert.Null(InputField.Focused);
    }

    /// <summary>
    /// Gives the two events of a click without sending them, so they can join a batch. 640, 360 is
    /// the middle of the screen, from which the tests measure.
    /// </summary>
    private static PointerButtonEvent[] ClickAt(float x, float y)
    {
        var place = new Vector2(640 + x, 360 + y);
        return [new PointerButtonEvent(PointerButton.Left, true, place), new PointerButtonEvent(PointerButton.Left, false, place)];
    }
}
