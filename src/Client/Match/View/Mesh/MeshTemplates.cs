using System.Runtime.CompilerServices;
using Kiv.Engine.Content;
using Kiv.Engine.Templates;

namespace Kiv.Client.Match;

/// <summary>Makes the objects of the templates below "Models".</summary>
public static class MeshTemplates
{
    private static readonly ConditionalWeakTable<Resources, TemplateFactory> Factories = [];

    /// <summary>Null when there is no such template, or it is of another kind.</summary>
    public static T? Create<T>(string path, SceneObject? parent) where T : Component
    {
        if (Factories.GetValue(Host.Current.Resources, CreateFactory).Create(path, parent) is not { } made)
            return null;
        var component = made.Get<T>();
        if (component == null)
            made.Destroy();
        return component;
    }

    // The engine comes last: its animator is the one that is meant here.
    private static TemplateFactory CreateFactory(Resources resources) => new(resources, typeof(MeshTemplates).Assembly, typeof(TemplateFactory).Assembly);
}
