/*
 * Feeds broken templates to the loader and ugly ones to the checks of Looks, and tests that each
 * problem is reported at the right place. Faults in the text surface as a TemplateException with
 * file, line and problem, when a template is created or opened. Check finds missing templates
 * without building a screen, while Looks.FindFlaws needs one that is already open. The last test
 * uses the Driver instead of UiTest to scroll a long text with the wheel.
 */
using Kiv.Client.Ui;
using Kiv.Engine.Templates;
using Kiv.Engine.Ui;
using Kiv.Journeys.Driving;
using Xunit;

namespace Kiv.Client.Tests.Ui;

public class FaultyTemplateTests
{
    private const string Head = "template PageModel\n";

    [Theory]
    [InlineData("", "screen", 1, "empty")]
    [InlineData(Head + "box\nuse screen", "screen", 3, "circle")]
    [InlineData(Head + "box nest", "ui/styles", 2, "for ever")]
    [InlineData(Head + "box ping", "ui/styles", 3, "circle")]
    [InlineData(Head + "hbox gap", "screen", 2, "needs a value")]
    [InlineData(Head + "input limit=99999999999", "screen", 2, "limit")]
    [InlineData(Head + "use part a=1 a=2", "screen", 2, "twice")]
    [InlineData(Head + "box\n  +animator\n    clip A\n      0 scale 1\n      1 size 2", "screen", 6, "a key reads")]
    [InlineData(Head + "box\n  +animator\n    clip A\n      0 scale 1 outWobble", "screen", 5, "a key reads")]
    [InlineData(Head + "button\n  box .Parent", "screen", 3, "can't be set")]
    [InlineData("node\n  particles drag", "screen", 2, "needs a value")]
    [InlineData("node\n  particles burst=2000000000", "screen", 2, "at most")]
    public void A_fault_names_its_file_and_line(string text, string file, int line, string problem)
    {
        using var test = new UiTest(("screen", text), ("part", "box"), ("ui/styles", "nest\n  box nest\nping pong\npong ping"));
        var error = Assert.Throws<TemplateException>(() => UiTemplates.Current.Create("screen", test.Canvas));
        Assert.Equal((file, line), (error.File, error.Line));
        Assert.Contains(problem, error.Problem);
    }

    [Fact]
    public void Templates_that_hold_each_other_are_named()
    {
        using var test = new UiTest(("parts/hen", Head + "holder parts/egg"), ("parts/egg", Head + "box\nholder parts/hen"));
        var error = Assert.Throws<TemplateException>(() => test.Make<InteractionTests.PageModel>("holder parts/hen"));
        Assert.Equal(("parts/egg", 3), (error.File, error.Line));
        Assert.EndsWith("parts/hen, parts/egg, parts/hen", error.Problem);
    }

    [Fact]
    public void Missing_rows_and_held_templates_are_found_without_showing_them()
    {
        using var test = new UiTest(("screen", Head + "list row=rows/none\nholder parts/none"));
        Assert.Equal([2, 3], UiTemplates.Current.Check("screen").Where(fault => fault.Problem.Contains("no template")).Select(fault => fault.Line));
    }

    [Theory]
    [InlineData("text 60x20 at=center overflow=Fit 'far too many words for it'", "is cut off")]
    [InlineData("text 60x20 at=center 'far too many words for it'", "overflows")]
    [InlineData("text 60x90 at=center wrap=true 'Congratulations'", "breaks a word")]
    [InlineData("text 'SHOP:WORD_BUY'", "raw key")]
    [InlineData("button 200x48 at=right+-100,0", "outside")]
    [InlineData("button 200x48 at=center\nbutton 200x48 at=center+100,0", "overlap")]
    public void What_looks_broken_is_reported(string lines, string flaw)
    {
        using var test = new UiTest();
        test.Open<InteractionTests.PageModel>(lines);
        // Assert.Single also demands that no second flaw is reported. In the last case, buttons
        // 200 wide and 100 apart share half their width.
        Assert.Contains(flaw, Assert.Single(Looks.FindFlaws(test.Canvas)));
    }

    [Fact]
    public void A_long_text_scrolls()
    {
        using var game = new Driver();
        game.Prepare();
        // 300 times five letters make 1500, far more than fits into a page 200 high.
        var words = string.Concat(Enumerable.Repeat("word ", 300));
        var page = UiTemplates.Current.CreateFromText($"scroll #Page 300x200 at=center\n  mask fill=0,0,24,0\n    text scrolled .Content '{words}'",
            Client.Ui.KivUIs.Instance.UICamera.Object.Children[0]);
        game.Run();
        // Turns the wheel much further than the text is long, so the scrolling has to stop at the
        // end by itself.
        game.Wheel("Page", 100);
        // The page spans -100 to 100 around the centre. At the end of the text, the label's lower
        // edge therefore meets the page's lower edge at -100.
        Assert.Equal(-100, Looks.AreaOf(page.Find<Label>()!.Object).Bottom, 1f);
        // Makes sure that there was something to scroll, or the check above could pass with a
        // short text.
        Assert.True(page.Find<Label>()!.Rect.Height > 500);
    }
}
