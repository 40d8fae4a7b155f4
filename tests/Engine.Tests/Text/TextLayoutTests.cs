/*
 * Checks how TextLayout breaks lines, reads tags, places pictures and carets, aligns and draws. A
 * test sets up a layout with its text and style, then reads results such as Lines, PlainText, Size
 * or CaretAt. The drawing tests pass it to a Renderer2D over a RecordingDevice instead of a real
 * one. Fonts is shared by the whole process, so the constructor sets its source before each test.
 */
using System.Numerics;
using Kiv.Common;
using Kiv.Engine.Content;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;
using Kiv.Engine.Text;
using Xunit;

namespace Kiv.Engine.Tests.Text;

public sealed class TextLayoutTests
{
    /// <summary>
    /// The expected line breaks and the picture's width of 40 hold for this size only.
    /// </summary>
    private static readonly TextStyle Style = TextStyle.Default with { Size = 20 };

    /// <summary>
    /// One test points Fonts at resources whose loader returns null. xUnit makes a new instance for
    /// each test, so this puts the usual source back.
    /// </summary>
    public TextLayoutTests() => Fonts.TakeFrom(Resources.OfProgram());

    /// <summary>
    /// A bar marks each line's end. A space before a break stays in its line, but a newline belongs
    /// to neither, so "one\ntwo\n" ends with an empty third line. A word wider than 100 is cut
    /// between letters, and the Chinese comma stays with the words before it.
    /// </summary>
    [Theory]
    [InlineData("Hop over the wall", "Hop over |the wall")]
    [InlineData("one\ntwo\n", "one|two|")]
    [InlineData("Top speed +1 · Reach +1", "Top |speed +1 · |Reach +1")]
    [InlineData("Donaudampfschifffahrt", "Donauda|mpfschifff|ahrt")]
    [InlineData("물풍선을 놓고 물러서서", "물풍선을 |놓고 |물러서서")]
    [InlineData("경기당 1회만 40%로, '팀'은 Lv8부터", "경기당 |1회만 |40%로, |'팀'은 |Lv8부터")]
    [InlineData("สิ่งที่ต้องการ", "สิ่งที่|ต้องการ")]
    [InlineData("放下水泡，退后几步，看它爆开", "放下水泡，|退后几步，|看它爆开")]
    public void Lines_end_where_the_language_lets_them(string text, string lines)
    {
        var layout = new TextLayout { Text = text, Style = Style, Width = 100 };
        Assert.Equal(lines, string.Join('|', layout.Lines.Select(line => layout.PlainText[line.Start..line.End])));
        Assert.All(layout.Lines, line => Assert.True(line.Area.Width <= 100.1f));
    }

    /// <summary>
    /// The long word leaves "ahoy" alone, since only a cut inside that word could give it company.
    /// A line that the text itself ends is kept as it is.
    /// </summary>
    [Theory]
    [InlineData("Walk up to a friend and pop the bubble", "Walk up to a friend |and pop the bubble")]
    [InlineData("one two\nthree", "one two|three")]
    [InlineData("Donaudampfschifffahrt ahoy", "Donaudampfschifffahrt |ahoy")]
    public void Lines_in_the_middle_leave_no_word_alone(string text, string lines)
    {
        var layout = new TextLayout { Text = text, Style = Style, Width = 250, Align = TextAlign.Center };
        Assert.Equal(lines, string.Join('|', layout.Lines.Select(line => layout.PlainText[line.Start..line.End])));
    }

    [Fact]
    public void Line_breaks_load_no_font_files()
    {
        var (resources, isLoaded) = (Resources.OfProgram(), false);
        Fonts.TakeFrom(resources);
        // The loader only notes that it was asked, so the flag shows whether counting lines
        // touched a font file.
        resources.AddLoader<FontFile>(FontFile.Extensions, _ =>
        {
            isLoaded = true;
            return null;
        });
        Assert.Equal(2, new TextLayout { Text = "one\ntwo", Style = Style }.Lines.Count);
        Assert.False(isLoaded);
    }

    [Fact]
    public void Tags_change_the_look_and_unknown_ones_are_shown()
    {
        Assert.Equal("bold big <x> <b", Plain("<b>bold</b> <size=40>big</size> <x> <b"));
        // A closing tag without its opening one and a colour that can't be read stay visible as
        // text.
        Assert.Equal("</b>a<color=nothing>", Plain("</b>a<color=nothing>"));
        Assert.True(Measure("<size=40>big</size>").Y > 1.9f * Measure("big").Y);
        Assert.True(Measure("<b>bold</b>").X > Measure("bold").X);

        // In a text that a player has typed, an empty pair of tags after each bracket makes tags harmless.
        Assert.Equal("<color=red>", Plain("<<b></b>color=red>"));
        Assert.Equal("<b>", new TextLayout { Text = "<b>", Markup = false }.PlainText);
    }

    [Fact]
    public void Pictures_stand_in_the_line()
    {
        var picture = new Sprite(new Texture(new Picture(64, 32, new byte[64 * 32 * 4])));
        var layout = new TextLayout { Text = "a<quad name=7 />b", Style = Style, Pictures = name => name == "7" ? picture : null };
        // The picture is 64 by 32, twice as wide as high. At text size 20 it becomes 20 high and
        // 40 wide.
        Assert.Equal(Measure("ab").X + 40, layout.Size.X, 0);
    }

    [Fact]
    public void Letters_stand_in_the_middle_beside_a_high_picture()
    {
        var device = new RecordingDevice { KeepTriangles = true };
        var renderer = new Renderer2D(device);
        var picture = new Sprite(new Texture(new Picture(32, 32, new byte[32 * 32 * 4])));
        var layout = new TextLayout { Text = "H<size=40><quad name=7 /></size>", Style = Style, Pictures = _ => picture };
        renderer.Begin(View.Of(new Rect(0, 0, 100, 100), new PixelArea(0, 0, 100, 100)));
        layout.Draw(renderer, Matrix3x2.Identity, default, Color.White);
        renderer.End();
        // Four corners make one rectangle, so each average is the middle of the letter or of the
        // picture. The text hangs down from its origin, which puts the common middle at minus half
        // the height.
        var middles = device.Vertices.Chunk(4).Select(corners => corners.Average(corner => corner.Position.Y)).ToArray();
        Assert.Equal(2, middles.Length);
        Assert.All(middles, middle => Assert.Equal(-layout.Size.Y / 2, middle, tolerance: 1f));
    }

    [Fact]
    public void Carets_and_points_find_each_other()
    {
        var layout = new TextLayout { Text = "first line\nsecond", Style = Style, Align = TextAlign.Right };
        // Character 10 is the end of "first line", 11 the start of "second" and 17 the end of the
        // text. 10 and 11 are neighbours on different lines, so the caret's height has to tell
        // them apart.
        foreach (var character in new[] { 0, 3, 10, 11, 14, 17 })
        {
            var caret = layout.CaretAt(character);
            Assert.Equal(character, layout.CharacterAt(new Vector2(caret.X + 0.5f, caret.Center.Y)));
        }
        Assert.Equal(layout.Size.X, layout.CaretAt(17).X, 1);
        Assert.Equal(0, new TextLayout().CaretAt(0).X);
    }

    [Theory]
    [InlineData(TextAlign.TopLeft, 0, 1)]
    [InlineData(TextAlign.Center, 0.5f, 0.5f)]
    [InlineData(TextAlign.BottomRight, 1, 0)]
    public void The_text_stands_in_its_area_as_aligned(TextAlign align, float x, float y)
    {
        var layout = new TextLayout { Text = "Go", Style = Style, Align = align };
        var free = new Vector2(200, 100) - layout.Size;
        // The result is the text's top left corner, with y upwards. For TopLeft, y is 20 plus the
        // free height plus the text's height, which is 120, the top of the area.
        var expected = new Vector2(10 + free.X * x, 20 + free.Y * y + layout.Size.Y);
        Assert.True(Vector2.Distance(expected, layout.PlaceIn(new Rect(10, 20, 200, 100))) < 0.01f);
    }

    [Fact]
    public void Drawing_an_unchanged_text_allocates_nothing()
    {
        var renderer = new Renderer2D(new RecordingDevice());
        var layout = new TextLayout { Text = "<color=#FF0000>Mimo</color> 1:42", Style = Style with { Outline = 2, ShadowColor = Color.Black } };
        // Layout and renderer are made outside the measured action, so only the drawing itself
        // counts.
        Assert.Equal(0, Garbage.Of(() =>
        {
            ((RecordingDevice)renderer.Device).Forget();
            renderer.Begin(View.Of(new Rect(0, 0, 10, 10), new PixelArea(0, 0, 100, 100)));
            layout.Draw(renderer, Matrix3x2.Identity, default, Color.White);
            renderer.End();
        }));
    }

    private static string Plain(string text) => new TextLayout { Text = text }.PlainText;

    private static Vector2 Measure(string text) => new TextLayout { Text = text, Style = Style }.Size;
}
