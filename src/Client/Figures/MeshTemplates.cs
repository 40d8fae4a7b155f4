using System.Runtime.CompilerServices;
using Kiv.Engine.Content;
using Kiv.Engine.Templates;

namespace Kiv.Client.Figures;

/// <summary>Creates objects from the templates in the folder "Models".</summary>
public static class MeshTemplates
{
    private static readonly ConditionalWeakTable<Resources, TemplateFactory> Factories = [];

    /// <summary>Returns null if the template doesn't exist or contains another type of component.</summary>
    public static T? Create<T>(string path, SceneObject? parent) where T : Component
    {
        if (Factories.GetValue(Host.Current.Resources, CreateFactory).Create(path, parent) is not { } made)
            return null;
        var component = made.Get<T>();
        if (component == null)
            made.Destroy();
        return component;
    }

    // Both assemblies contain an animator. The last one wins, and meshes need the one of the engine.
    private static TemplateFactory CreateFactory(Resources resources) => new(resources, typeof(MeshTemplates).Assembly, typeof(TemplateFactory).Assembly);
}
