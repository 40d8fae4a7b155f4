namespace Kiv.Common.Tests;

public class EasingTests
{
    [Theory]
    [InlineData(EJOVEasingType.kLinear, 0.25f, 0.25f)]
    [InlineData(EJOVEasingType.kQuadraticIn, 0.5f, 0.25f)]
    [InlineData(EJOVEasingType.kQuadraticOut, 0.5f, 0.75f)]
    [InlineData(EJOVEasingType.kCubicOut, 0.5f, 0.875f)]
    [InlineData(EJOVEasingType.kQuarticOut, 0.5f, 0.9375f)]
    [InlineData(EJOVEasingType.kQuinticInOut, 0.25f, 0.015625f)]
    [InlineData(EJOVEasingType.kQuarticInOut, 0.75f, 0.96875f)]
    [InlineData(EJOVEasingType.kBackIn, 0.5f, -0.0876975f)]
    [InlineData(EJOVEasingType.kElasticOut, 0.5f, 1.015625f)]
    [InlineData(EJOVEasingType.kElasticPunch, 1, 0)]
    [InlineData(EJOVEasingType.kExponentalIn, 0.5f, 0.03125f)]
    public void Function_of_a_type_gives_its_curve(EJOVEasingType type, float factor, float expected) =>
        Assert.Equal(expected, JOVEasing.Filter01(type, factor), 0.00001f);

    [Fact]
    public void Every_function_but_the_punch_runs_from_begin_to_end()
    {
        foreach (var type in EnumUtility.GetEnumEntries<EJOVEasingType>().Where(type => type != EJOVEasingType.kElasticPunch))
        {
            var ease = JOVEasing.GetFunctionByType(type);
            Assert.Equal(10, ease(0, 10, 5, 2), 0.01f);
            Assert.Equal(15, ease(2, 10, 5, 2), 0.01f);
            Assert.Equal(type.ToString()[1..], ease.Method.Name);
        }
    }

    [Fact]
    public void In_and_out_halves_meet_in_the_middle()
    {
        foreach (var type in EnumUtility.GetEnumEntries<EJOVEasingType>().Where(type => type.ToString().EndsWith("InOut")))
            Assert.Equal(0.5f, JOVEasing.Filter01(type, 0.5f), 0.001f);
    }

    [Fact]
    public void Unknown_types_and_names_fail()
    {
        Assert.Contains("32", Assert.Throws<ArgumentException>(() => JOVEasing.GetFunctionByType((EJOVEasingType)32)).Message);
        Assert.Throws<ArgumentException>(() => JOVEasing.GetFunctionByName("SinusoidalOut"));
        Assert.Equal(JOVEasing.SinusoidalOut, JOVEasing.GetFunctionByName("kSinusoidalOut"));
    }
}
