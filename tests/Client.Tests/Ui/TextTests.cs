/*
 * Tests what texts and small animated elements show: localised texts filled with published values,
 * emoji codes, shortening, chat bubbles, rolling news and animation clips. Each test that needs
 * elements writes its own template and opens it with NewsModel, then changes fields or labels and
 * reads the result from the elements. Where time matters, Run moves it on by a given number of
 * seconds. Published values and the language refresh are reached through static calls, not through
 * the view model.
 */
using Kiv.Client.Ui;
using Kiv.Engine.Ui;
using Xunit;

namespace Kiv.Client.Tests.Ui;

public sealed class TextTests : IDisposable
{
    private readonly UiTest _test = new();

    /// <summary>
    /// The templates refer to these fields by name, as in field=Bubble or =Words, so a field can't
    /// be renamed alone.
    /// </summary>
    public sealed class NewsModel : ProxyData
    {
        public readonly TextTweenerField News = new();
        public readonly AnimatorField Box = new();
        public readonly ChatBubbleField Bubble = new();
        public readonly BoolField Shown = new();
        public readonly StringField Words = new();
    }

    public void Dispose() => _test.Dispose();

    [Fact]
    public void Texts_are_filled_with_what_screens_publish()
    {
        // The second text asks for {7} but names only the value A. It must report this and keep
        // showing its raw form instead of throwing.
        _test.ExpectError("is filled with 1 values");
        _test.Open<NewsModel>("""
            text #Text "TEST:{0}/{1}"(A,B)
            text #Broken "TEST:{0} of {7}"(A)
            """);
        var (text, broken) = (_test.Find<Label>("Text"), _test.Find<Label>("Broken"));
        Assert.Equal(("{0}/{1}", "{0} of {7}"), (text.Text, broken.Text));
        var first = LocalizeModelHandler.CreateHandler("first");
        var second = LocalizeModelHandler.CreateHandler("second");
        // A name that is still in use gives null, not the existing handler.
        Assert.Null(LocalizeModelHandler.CreateHandler("first"));
        first!.CreateModel<int>("A")!.Value = 3;
        second!.CreateModel<string>("B")!.Value = "five";
        Assert.Equal("3/five", text.Text);
        // If two screens share a value, it stays until both have released it.
        second.CreateModel<int>("A")!.Value = 4;
        // Both handlers have published A by now. Releasing the first leaves the 4 of the second,
        // and ApplyView makes the text read the values again.
        LocalizeModelHandler.DeleteHandler(ref first);
        text.Object.Get<JOVLocalize>()!.ApplyView();
        Assert.Equal("4/five", text.Text);
        LocalizeModelHandler.DeleteHandler(ref second);
        text.Object.Get<JOVLocalize>()!.ApplyView();
        Assert.Equal(("{0}/{1}", "{0} of {7}"), (text.Text, broken.Text));
    }

    [Fact]
    public void A_text_that_a_screen_has_written_stays_when_it_is_shown_or_the_language_changes()
    {
        // The label has two sources: the Words field and the localised text, which is OK here. A
        // written text wins over the other.
        var model = _test.Open<NewsModel>("text #Text ?Shown =Words \"TEST:OK\"");
        var label = _test.Find<Label>("Text");
        model.Words.Value = "Mine";
        model.Shown.Value = true;
        Assert.Equal("Mine", label.Text);
        JOVLocalize.RefreshAll();
        Assert.Equal("Mine", label.Text);
        // An empty text gives the label back to the localised one at the next refresh.
        model.Words.Value = "";
        JOVLocalize.RefreshAll();
        Assert.Equal("OK", label.Text);
    }

    [Fact]
    public void Chat_codes_become_pictures_and_long_texts_are_cut_before_one()
    {
        // %123 is read as picture 12 followed by a plain 3, while %1000 is read as a whole.
        Assert.Equal("<quad name=12 />3 <quad name=1000 />", JOVEmojiText.FromCodes("%123 %1000"));
        _test.Open<NewsModel>("emoji #Text 100x20 at=center size=20");
        var text = _test.Find<JOVEmojiText>("Text");
        text.Text = "short";
        // Zero means that nothing had to be cut, not that nothing was kept.
        Assert.Equal(0, text.TrimTextByComponentWidth(".."));
        text.Text = "%1 a much longer text %1";
        var kept = text.TrimTextByComponentWidth("..");
        // The result counts characters of the source text, codes included, so it can be used to
        // slice that text.
        Assert.Equal("%1 a much longer text"[..kept] + "..", text.Text);
        Assert.InRange(kept, 5, 12);
        text.Text = "%12%12%12%12";
        // The expected value is worked out first, so the text has already been trimmed when it is
        // read. The slice would throw if more than the six characters of two codes were kept.
        Assert.Equal("%12%12"[..text.TrimTextByComponentWidth("..")] + "..", text.Text);
    }

    /// <summary>
    /// In the first case the tags take no room and don't appear in the plain text. In the second a
    /// letter is two characters, an e and a combining accent, which must not be parted. In the
    /// third the dots come only after the last line that fits.
    /// </summary>
    [Theory]
    [InlineData("text #Text 60x24 at=center size=20 overflow=Fit", "<color=red>Red words</color> and more", "Red w…")]
    [InlineData("text #Text 60x24 at=center size=20 overflow=Dots", "e\u0301e\u0301e\u0301e\u0301e\u0301e\u0301", "e\u0301e\u0301e\u0301…")]
    [InlineData("text #Text 80x50 at=center size=20 wrap overflow=Fit", "Far more words than there is any room for", "Far more words than the…")]
    public void What_has_no_room_ends_in_dots_but_not_inside_a_tag_or_a_letter(string line, string text, string expected)
    {
        _test.Open<NewsModel>(line);
        var label = _test.Find<Label>("Text");
        label.Text = text;
        Assert.Equal(expected, label.GetLayout().PlainText);
    }

    [Fact]
    public void A_bubble_is_seen_for_three_seconds_after_the_last_text()
    {
        var model = _test.Open<NewsModel>("box #Bubble 100x40 at=center\n  +bubble field=Bubble\n  emoji");
        var bubble = _test.Find<UiRect>("Bubble").Object;
        Assert.False(bubble.ActiveSelf);
        model.Bubble.SetText("hi");
        _test.Run(2.9f);
        // The second text restarts the three seconds. 2.8 seconds later the bubble is still there,
        // 5.7 after the first text; at 3.1 after the second it has gone.
        model.Bubble.SetText("yo");
        _test.Run(2.8f);
        Assert.True(bubble.ActiveSelf);
        _test.Run(0.3f);
        Assert.False(bubble.ActiveSelf);
    }

    [Fact]
    public void News_roll_through_their_bar_from_edge_to_edge()
    {
        var model = _test.Open<NewsModel>("""
            box #Bar 300x30 at=center
              text #News 200x30 at=left 'Something happened'
                +rolltext field=News by=kFixedDuration duration=2
                +notify
            """);
        var ends = 0;
        model.News.OnTweenComplete = () => ends++;
        _test.Find<JOVProxyRoot>("text").UpdateBindingProxy();
        model.News.StartTween(0.5f);
        // The text changes after the start. The check at the end measures the new text, so the way
        // to roll must follow its width.
        _test.Find<Label>("News").Text = "Something else happened";
        _test.Run(0.04f);
        var text = _test.Find<Label>("News");
        // The bar is 300 wide and centred, so its edges are at 150 and -150. The text starts with
        // its left side at the right edge and ends with its right side at the left one.
        Assert.Equal(150, Left(text), 6f);
        _test.Run(1);
        // With a fixed duration of 2 seconds, 1.04 seconds are about half of the way, whatever the
        // length of the text.
        Assert.Equal(0.5f, model.News.GetProgressRatio(), 0.02f);
        _test.Run(1.1f);
        Assert.Equal(-150, Left(text) + text.TextArea.Width, 2f);
        Assert.Equal(1, ends);

        // TextArea is relative to the label, so the label's own position is added to compare it
        // with the bar.
        static float Left(Label label) => label.Transform.WorldPosition.X + label.TextArea.Left;
    }

    [Fact]
    public void Clips_move_elements_and_tell_the_screen_of_their_events()
    {
        var model = _test.Open<NewsModel>("""
            box #Chest
              +animator field=Box
                clip Idle start
                  0 #Lid scale 1
                clip Open on=open then=Idle
                  0 #Lid scale 2
                  1 #Lid scale 4
                  0.5 event Half
                  1 event End
              box #Lid 10x10
            """);
        var heard = new List<string>();
        model.Box.OnReceive = heard.Add;
        // A trigger that no clip waits for must do no harm to the one that follows.
        model.Box.SendTriggerCondition("unknown");
        model.Box.SendTriggerCondition("open");
        _test.Run(0.75f);
        // Three quarters of the way from 2 to 4 is 2 + 0.75 * 2 = 3.5.
        Assert.Equal(3.5f, _test.Find<UiRect>("Lid").Transform.Scale.X, 0.05f);
        Assert.Equal("Open", model.Box.GetCurrentAnimatorStateInfo().Clip);
        _test.Run(0.5f);
        // After 1.25 seconds the clip of one second is over. Its event at the very end must still
        // be heard, once, before Idle takes over.
        Assert.Equal(["Half", "End"], heard);
        Assert.Equal("Idle", model.Box.GetCurrentAnimatorStateInfo().Clip);
    }
}
