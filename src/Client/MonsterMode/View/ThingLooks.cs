using System.Numerics;
using Kiv.Client.Match;
using Kiv.Simulation.MonsterMode;

namespace Kiv.Client.MonsterMode;

/// <summary>Draws the things that have a template: objects that abilities create, and the areas that weapons hit.</summary>
public sealed class ThingLooks(LevelView view)
{
    /// <summary>Moves the objects of abilities up to the height of bodies. Areas stay on the floor.</summary>
    private static readonly Vector2 Raised = new(0, 0.2f);

    private readonly Dictionary<MMThing, SceneObject?> _looks = [];

    public void Update()
    {
        var things = view.Level.Things;
        for (var i = 0; i < things.Count; i++)
            if (!things[i].IsGone && TemplateOf(things[i]) is { } template)
                Place(things[i], template);
        foreach (var (thing, look) in _looks)
            if (thing.IsGone && _looks.Remove(thing))
                look?.Destroy();
    }

    private static string? TemplateOf(MMThing thing) => thing switch
    {
        MMAddOnThing ofAddOn => ofAddOn.TemplatePath,
        MMZone { IsBeam: false } area => area.Weapon.Row.TemplatePath,
        _ => null,
    };

    private void Place(MMThing thing, string template)
    {
        if (!_looks.TryGetValue(thing, out var look))
            _looks[thing] = look = view.Effects.Create(template, view.Root);
        if (look == null)
            return;
        var at = view.PlaceOf(thing);
        var (depth, turn, scale) = thing switch
        {
            MMOrbitShield shield => (Depth.Walker(at.Y), 2 * shield.Angle, 1),
            // The mist lies under the figures and the marks for danger, because players have to see them.
            MMSmokeCloud cloud => (Depth.Light, 25 * cloud.Age, cloud.Radius * Math.Clamp(4 * MathF.Min(cloud.Age, cloud.Lifetime - cloud.Age), 0, 1)),
            MMReactiveExplosion explosion => (Depth.Air, 0, explosion.Radius),
            MMZone area => (Depth.Marks, 60 * area.Age, area.Radius * JOVEasing.Filter01(EJOVEasingType.kBackOut, MathF.Min(1, area.Age * 5))),
            _ => (Depth.Air, 0f, 1f),
        };
        look.ActiveSelf = thing is not MMZone { IsEffectShown: false };
        look.Transform.Position = new Vector3(thing is MMZone ? at : at + Raised, depth);
        (look.Transform.Angle, look.Transform.Scale) = (turn, new Vector3(scale));
    }
}
