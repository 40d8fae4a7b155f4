using System.Reflection;
using Kiv.Engine.Scene;

namespace Kiv.Lab;

public static class LabScenes
{
    /// <summary>All scenes by name, in alphabetical order.</summary>
    public static IReadOnlyDictionary<string, Action<Host>> All { get; } = new SortedDictionary<string, Action<Host>>(
        (from type in typeof(LabScenes).Assembly.GetTypes()
         from method in type.GetMethods(BindingFlags.Static | BindingFlags.Public | BindingFlags.NonPublic)
         let scene = method.GetCustomAttribute<LabSceneAttribute>()
         where scene != null
         select (scene.Name, Build: method.CreateDelegate<Action<Host>>())).ToDictionary(scene => scene.Name, scene => scene.Build),
        StringComparer.OrdinalIgnoreCase);
}
