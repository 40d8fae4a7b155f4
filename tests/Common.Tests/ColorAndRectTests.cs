using System.Numerics;

namespace Kiv.Common.Tests;

public class ColorAndRectTests
{
    [Fact]
    public void The_way_out_of_a_rectangle_crosses_its_edge()
    {
        var rect = new Rect(0, 0, 10, 10);
        Assert.Equal(new Vector2(5, 10), rect.GetBoundaryIntersectionPoint(new Vector2(5, 5), new Vector2(5, 20)));
        Assert.Equal(new Vector2(0, 5), rect.GetBoundaryIntersectionPoint(new Vector2(5, 5), new Vector2(-5, 5)));
        Assert.Null(rect.GetBoundaryIntersectionPoint(new Vector2(5, 5), new Vector2(8, 8)));
        Assert.Null(rect.GetBoundaryIntersectionPoint(new Vector2(10, 5), new Vector2(30, 5)));
        Assert.Equal(new Vector2(0, 0.5f), new Rect(3, 0, 0, 10).InverseLerp(new Vector2(9, 5)));
    }

    [Fact]
    public void Colours_are_read_from_hexadecimal_texts()
    {
        var red = new Color(1, 0, 0, 128 / 255f);
        Assert.Equal(red, ColorUtility.FromHex("FF000080"));
        Assert.Equal(red, ColorUtility.GetRGBAColor(" #ff000080"));
        Assert.Equal(red, ColorUtility.GetARGBColor("80FF0000"));
        Assert.Equal(new Color(1, 0, 0), ColorUtility.GetRGBColor("#FF0000"));
        Assert.Equal("<color=#FF000080>a</color>", ColorUtility.ConvertHTMLColorString("a", red));
        Assert.Equal(Color.White, ColorUtility.FromHex("#FF0000"));
        Assert.False(ColorUtility.TryGetRGBAColor("colours!", out _));
        Assert.Throws<ArgumentException>(() => ColorUtility.GetRGBColor("12345G"));
    }

    [Fact]
    public void Packed_colours_keep_their_channels()
    {
        Assert.Equal(0x7F112233u, ColorUtility.RGBHex2ARGBUInt("#112233", 0.5f));
        Assert.Equal(0x80FF0000u, ColorUtility.WebColorHex2Uint("80FF0000"));
        Assert.Equal(ColorUtility.GetARGBColor("80FF4020"), ColorUtility.ARGB2Color(0x80FF4020));
        Assert.Equal(ColorUtility.GetRGBAColor("80FF4020"), ColorUtility.RGBA2Color(0x80FF4020));
        Assert.Throws<ArgumentException>(() => ColorUtility.WebColorHex2Uint("112233"));
    }
}
