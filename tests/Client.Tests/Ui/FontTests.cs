/*
 * Checks the default fonts of the languages, how labels take them and what remains after their
 * release, and measures the corners of written text. The labels are created in code without a
 * page, while ClientHost is there for the length of a test.
 */
using System.Numerics;
using Kiv.Client.Ui;
using Kiv.Engine.Text;
using Kiv.Engine.Ui;
using Kiv.Tables.Texts;
using Xunit;

namespace Kiv.Client.Tests.Ui;

/// <summary>
/// Test classes of one xUnit collection don't run in parallel, which matters because the default
/// fonts are static and get released here.
/// </summary>
[Collection("Host")]
public sealed class FontTests : IDisposable
{
    private readonly ClientHost _test = new();

    public void Dispose() => _test.Dispose();

    [Fact]
    public void Languages_have_default_fonts_that_texts_can_take()
    {
        var shared = JOVDefaultControls.GetDefaultFont(I18N.Localization.kEnglish);
        Assert.NotNull(shared);
        Assert.Same(shared, JOVDefaultControls.GetDefaultFont(I18N.Localization.kVietnamese));
        Assert.NotSame(shared, JOVDefaultControls.DefaultFonts[(int)I18N.Localization.kKorean]);
        Assert.Equal(9, JOVDefaultControls.DefaultFonts.Length);

        var text = UiRect.Create("Text", null).Object.Add<Label>();
        text.Object.Add<JOVFontInjector>();
        Assert.Same(JOVDefaultControls.GetDefaultFont(I18N.Locale), text.Font);
        // After the release, the next request has to make a new font object.
        JOVDefaultControls.ReleaseAllFonts();
        Assert.NotSame(shared, JOVDefaultControls.GetDefaultFont(I18N.Localization.kEnglish));
    }

    [Fact]
    public void Texts_survive_the_release_of_their_fonts()
    {
        var text = UiRect.Create("Text", null).Object.Add<Label>();
        (text.Text, text.Font) = ("한글 ไทย 水球", JOVDefaultControls.GetDefaultFont(I18N.Localization.kKorean));
        // The width is measured before the release, so that the second layout can be compared with
        // it.
        var width = text.GetLayout().Size.X;
        JOVDefaultControls.ReleaseAllFonts();
        Assert.Equal(width, text.GetLayout().Size.X, 0.5f);
    }

    [Fact]
    public void The_written_text_has_its_own_corners()
    {
        var text = UiRect.Create("Text", null).Object.Add<Label>();
        text.Rect.SetSize(new Vector2(200, 50));
        (text.Text, text.Align) = ("Hi", TextAlign.TopLeft);
        var corners = new Vector3[4];
        text.GetTextWorldCorners(corners, out var center);
        // Corners 1 and 2 are the left and right end of one edge. Two letters are far narrower
        // than the 200 of the label, so the corners follow the text and not the rectangle.
        Assert.InRange(corners[2].X - corners[1].X, 10, 40);
        Assert.Equal(text.Rect.GetWorldArea().Min.X, corners[0].X, 3);
        Assert.Equal((corners[1].X + corners[2].X) / 2, center.X, 3);
    }
}
