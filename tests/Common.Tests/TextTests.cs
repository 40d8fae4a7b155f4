using System.Collections;

namespace Kiv.Common.Tests;

public class TextTests
{
    [Fact]
    public void Names_change_their_case()
    {
        Assert.Equal("change_character", "ChangeCharacter".ToSnakeCase());
        Assert.Equal("m_m_shop", "MMShop".ToSnakeCase());
        Assert.Equal("ChangeMyCharacter", "change my  character".ToPascalCase());
        Assert.Equal("changeCharacter", "Change character".ToCamelCase());
        Assert.Equal("Change Character", "changeCharacter".ToProperCase());
        Assert.Equal("a/b c", "a|b\r\nc".ReplaceForbiddenCharacterForTlog());
    }

    [Theory]
    [InlineData(" 42 ", 42)]
    [InlineData("4x2", -1)]
    [InlineData("2147483648", -1)]
    [InlineData(null, -1)]
    public void Numbers_fall_back(string? text, int expected) => Assert.Equal(expected, text.ParseInt32OrDefault(-1));

    [Theory]
    [InlineData("a/b/c/d.txt", 1, "a/b/c")]
    [InlineData("/a/b\\c/", 2, "/a/")]
    [InlineData("a", 3, "")]
    public void Paths_lose_their_last_parts(string path, int count, string expected) => Assert.Equal(expected, path.UpperPath(count));

    [Fact]
    public void Empty_members_leave_a_document() =>
        Assert.Equal("""{"a":[1,9007199254740993],"e":1E-3}""",
            JsonHelper.MinifyJSON("""{"a":[0,1,"",{},9007199254740993],"b":{"c":{"d":0.0}},"e":1E-3,"f":false,"g":null}"""));

    [Fact]
    public void Bits_beyond_the_end_count_as_nothing()
    {
        var bits = new BitArray([true, false, true, true]);
        Assert.Equal(13, bits.ToNumeral());
        Assert.Equal(3, bits.GetNumeral(2, 4));
        Assert.Equal(0, new BitArray(33, true).ToNumeral());
    }

    [Fact]
    public void Timestamps_are_seconds_since_1970()
    {
        Assert.Equal(1_700_000_000, DateTimeExtension.FromUtcTimestamp(1_700_000_000).ToTimestamp());
        Assert.Equal(0, DateTime.UnixEpoch.AddSeconds(-0.5).ToTimestamp());
    }
}
