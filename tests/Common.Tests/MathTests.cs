using System.Globalization;
using System.Numerics;

namespace Kiv.Common.Tests;

public class MathTests
{
    [Theory]
    [InlineData(999, "999")]
    [InlineData(1000, "1K")]
    [InlineData(1234, "1.2K")]
    [InlineData(9999, "10K")]
    [InlineData(12_345, "12.3K")]
    [InlineData(999_999, "999.9K")]
    [InlineData(12_345_678, "12.3M")]
    [InlineData(1_234_567_890, "1.2B")]
    [InlineData(-1500, "-1,500")]
    public void Large_counts_are_short(long number, string expected) => Assert.Equal(expected, number.FormatWithUnit(CultureInfo.InvariantCulture));

    [Theory]
    [InlineData(0, 0, 90)]
    [InlineData(0, 2, 0)]
    [InlineData(3, 0, 90)]
    [InlineData(0, -1, 180)]
    [InlineData(-1, 0, 270)]
    public void Angles_run_clockwise_from_up(float x, float y, float expected) =>
        Assert.Equal(expected, VectorUtil.AngleFromUp(new Vector2(x, y)), 0.001f);

    [Fact]
    public void Nearly_equal_numbers_are_equal()
    {
        Assert.True(FloatUtil.EQ(1_000_000, 1_000_000.5f));
        Assert.False(FloatUtil.EQ(0, 0.000001f));
        Assert.False(FloatUtil.GT(1.0000001f, 1));
        Assert.True(FloatUtil.GTE(1, 1.0000001f));
    }

    [Fact]
    public void Bit_fields_are_written_and_read()
    {
        var packed = 0UL;
        JOVMath.BitSet(ref packed, 3, 2, 62);
        JOVMath.BitSet(ref packed, uint.MaxValue, 32, 4);
        Assert.Equal((3u, uint.MaxValue, 0u), (JOVMath.BitGet(packed, 2, 62), JOVMath.BitGet(packed, 32, 4), JOVMath.BitGet(packed, 0, 4)));
    }

    [Fact]
    public void Vectors_of_tables_need_three_numbers()
    {
        Assert.Equal(new Vector3(1, 0, 0.5f), VectorUtil.Parse("1,x,0.5"));
        Assert.Equal(default, VectorUtil.Parse("1,2"));
        Assert.Equal(default, VectorUtil.Parse(null));
    }
}
