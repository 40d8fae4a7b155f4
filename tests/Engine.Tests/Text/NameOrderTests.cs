/*
 * Reverses names that are written in the right order and expects NameOrder to sort them back for
 * the language.
 */
using Kiv.Engine.Text;
using Xunit;

namespace Kiv.Engine.Tests.Text;

public sealed class NameOrderTests
{
    [Theory]
    [InlineData("en", "ann Émile Frank Zoe")]
    [InlineData("ko", "가람 나래 Bob")]
    public void Names_have_the_order_of_the_language(string language, string names) =>
        Assert.Equal(names, string.Join(' ', names.Split(' ').Reverse().Order(NameOrder.Of(language))));
}
