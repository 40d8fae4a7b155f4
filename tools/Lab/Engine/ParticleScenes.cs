/*
 * Shows particle effects that are described as text. Particles builds a tree of nodes from
 * Templates, then goes through the effects, gives their particle systems a sprite and puts a
 * caption below each effect. The node's name ties this together: what follows # in the template is
 * both the key into the sprites and the caption. A new effect therefore needs a node and a
 * dictionary entry with the same name, or the lookup throws.
 */
using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Drawing.Particles;
using Kiv.Engine.Scene;
using Kiv.Engine.Templates;
using Kiv.Engine.Text;

namespace Kiv.Lab.Engine;

internal static class ParticleScenes
{
    /// <summary>
    /// Indentation nests the nodes: the root holds the effects, and each effect holds its particle
    /// systems. Pairs such as 0.7:0.9 give a value at a fraction of a particle's life, so
    /// growth=0:1,0.7:0.9,1:0 shrinks slowly to 0.9 and then quickly to nothing. Colours with eight
    /// digits end in alpha, so 1:#FFFFFF00 makes a particle fade out completely.
    /// </summary>
    private const string Templates = """
        node
          node #Splash at=-6,1.5
            particles burst=26 loop duration=1 lifetime=0.5,0.9 speed=3,6 direction=90 spread=130 gravity=0,-11 size=0.12,0.3 stretch=0.02 growth=0:1,0.7:0.9,1:0 color=#3FB8FF
            particles burst=14 loop duration=1 lifetime=0.3,0.5 speed=1,2.5 size=0.5,0.9 growth=0:0.3,0.4:1,1:0.6 colors=0:#FFFFFF,1:#FFFFFF00
          node #Fountain at=-2,1.5
            particles loop rate=90 lifetime=0.9,1.2 speed=5,6 direction=90 spread=24 gravity=0,-10 size=0.14,0.26 colors=0:#FFFFFF,0.5:#8FE0FF,1:#3F8BFF00
          node #Stars at=2,1.5
            particles loop rate=14 radius=0.8 lifetime=0.6,1.1 speed=0.4,0.9 size=0.3,0.6 spin=-180,180 growth=0:0,0.25:1,1:0 color=#FFC24B additive
          node #Aura at=6,1.5
            particles loop rate=40 radius=0.9 lifetime=0.5,0.9 speed=1,2 spread=20 size=0.2,0.5 growth=0:0,0.3:1,1:0 colors=0:#A06BFF,1:#FF5C8A00 additive
          node #Splinters at=-6,-2.5
            particles burst=9 loop duration=1.2 lifetime=0.7,1 speed=3,5 spread=360 gravity=0,-9 size=0.2,0.35 spin=-500,500 color=#C98A4B colors=0:#FFFFFF,0.8:#FFFFFF,1:#FFFFFF00
          node #Dust at=-2,-2.5
            particles loop rate=18 lifetime=0.4,0.8 speed=1,1.6 direction=180 spread=30 drag=2 size=0.25,0.5 growth=0:0.5,0.5:1,1:0.2 colors=0:#FFFFFF,1:#FFFFFF60
          node #Rain at=2,-1
            particles loop rate=60 area=3,0.1 lifetime=0.7 speed=4 direction=-100 spread=0 size=0.08 stretch=0.1 color=#5B7BE0 colors=0:#FFFFFF00,0.2:#FFFFFF,0.9:#FFFFFF,1:#FFFFFF00
          node #Confetti at=6,-2.5
            particles loop rate=50 area=2,0.2 lifetime=1,1.5 speed=3,5 direction=90 spread=60 gravity=0,-7 size=0.15,0.25 spin=-600,600 colors=0:#FF5C8A,0.3:#FFC24B,0.6:#35C46A,1:#3E8BFF00
        """;

    /// <summary>Shows eight effects from one template, each over its name: water, sparks, dust, paper and so on.</summary>
    [LabScene("Engine/Particles")]
    private static void Particles(Host host)
    {
        var camera = new SceneObject("Camera").Add<Camera>();
        camera.Background = Color.Parse("#2B2F6B");
        camera.Height = 10;
        camera.LeastWidth = 17f;
        // The pictures are plain white, which leaves the colour of each effect to the template.
        var ball = new Sprite(Pictures.Ball(64, "#FFFFFF", edge: "#FFFFFF"));
        var square = new Sprite(Pictures.Panel(32, "#FFFFFF", "#FFFFFF"));
        var glow = new Sprite(Pictures.Glow(64));
        var star = new Sprite(Pictures.Star(64));
        var sprites = new Dictionary<string, Sprite>
        {
            ["Splash"] = ball, ["Fountain"] = ball, ["Stars"] = star, ["Aura"] = glow, ["Splinters"] = square, ["Dust"] = ball, ["Rain"] = ball,
                ["Confetti"] = square,
        };

        var effects = new TemplateFactory(host.Resources, typeof(ParticleSystem).Assembly).CreateFromText(Templates);
        foreach (var effect in effects.Children)
        {
            // An effect can hold several systems. Splash has two, and both get the same ball.
            foreach (var system in effect.FindAll<ParticleSystem>())
                system.Sprite = sprites[effect.Name];
            var name = new SceneObject("Name").Add<TextRenderer>();
            name.Text = effect.Name;
            // Rain's node is at y -1, while the others in its row are at -2.5. The larger offset
            // brings its name to the same line: -1 - 3 = -4 and -2.5 - 1.5 = -4.
            name.Transform.Position = effect.Transform.Position + new Vector3(0, effect.Name == "Rain" ? -3 : -1.5f, -1);
        }
    }
}
