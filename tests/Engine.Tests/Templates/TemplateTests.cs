/*
 * Writes a template text to a temporary folder, lets a TemplateFactory build "Lamp" from it, and
 * checks the objects, components and error messages. Factory stores the text as lamp.ui and hands
 * back a factory over that folder. The token test goes straight to TemplateParser and needs no
 * file. Holder and Light at the end give the texts something to set.
 */
using System.Numerics;
using Kiv.Engine.Content;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Xunit;

namespace Kiv.Engine.Tests.Templates;

public sealed class TemplateTests : IDisposable
{
    private readonly string _folder = Directory.CreateTempSubdirectory("kiv").FullName;
    private readonly TestHost _test = new();

    public void Dispose()
    {
        _test.Dispose();
        Directory.Delete(_folder, recursive: true);
    }

    [Fact]
    public void Objects_components_and_references_come_from_text()
    {
        var factory = Factory("""
            // A lamp and its bulb.
            node #Lamp at=1,2,3
              +Holder size=2,3
              node #Bulb active=false .Parts
                light power=1.5 on
              node #Foot .Parts
            """);
        var lamp = factory.Create("Lamp")!;
        Assert.Equal(new Vector3(1, 2, 3), lamp.Transform.Position);
        var holder = lamp.Get<Holder>()!;
        Assert.Equal(new Vector2(2, 3), holder.Size);
        Assert.Equal(["Bulb", "Foot"], holder.Parts.Select(part => part.Name));
        Assert.All(holder.Parts, part => Assert.Same(lamp, part.Parent));
        // Bulb is inactive, so the search must include inactive objects. The light is on by its
        // own setting and still not active.
        var light = lamp.Find<Light>(includeInactive: true)!;
        Assert.Equal((1.5f, true, false), (light.Power, light.IsOn, light.IsActive));
    }

    /// <summary>
    /// Lines count from 1, so the unknown kind on the second line gives "Lamp:2". In the list of
    /// names, "on" stands for IsOn because its attribute renames it, while Power keeps its property
    /// name.
    /// </summary>
    [Theory]
    [InlineData("node\n  lamp", "Lamp:2: there is no 'lamp'")]
    [InlineData("light power=much", "Lamp:1: power: ")]
    [InlineData("light colour=red", "Lamp:1: light has no 'colour'; it has on, Power")]
    [InlineData("light 'open", "Lamp:1: a text that starts with ' must end with it")]
    public void Errors_name_the_line_and_what_would_be_right(string text, string message) =>
        Assert.StartsWith(message, Assert.ThrowsAny<Exception>(() => Factory(text).Create("Lamp")).Message);

    [Fact]
    public void Tokens_are_told_apart_by_their_signs()
    {
        // The key and its arguments in brackets form one token, with "Price,Name" as its value.
        // The note after // yields none.
        var element = TemplateParser.Parse(
            "button small 80x40 =Buy ?CanBuy .Main #Buy \"SHOP:BUY ME\"(Price,Name) 'a \\'b\\'' click=OnBuy text='two words' // note", "x").Children[0];
        Assert.Equal(
            "Word small|Size 80x40|Binding Buy|ShownBy CanBuy|Member Main|Name Buy|Key SHOP:BUY ME Price,Name|Literal a 'b'|Attribute click OnBuy|Attribute text two words",
            string.Join("|", element.Tokens.Select(token => $"{token.Type} {token.Name} {token.Value}".TrimEnd())));
    }

    /// <summary>
    /// The test assembly is passed along so that the factory can find Holder and Light.
    /// </summary>
    private TemplateFactory Factory(string text)
    {
        File.WriteAllText(Path.Combine(_folder, "lamp.ui"), text);
        return new TemplateFactory(new Resources(_folder), typeof(TemplateTests).Assembly);
    }

    private sealed class Holder : Component
    {
        [Authored] public Vector2 Size { get; set; }
        [Authored] public SceneObject[] Parts { get; set; } = [];
    }

    [TemplateKind("light")]
    private sealed class Light : Component
    {
        [Authored] public float Power { get; set; }
        [Authored("on")] public bool IsOn { get; set; }
    }
}
