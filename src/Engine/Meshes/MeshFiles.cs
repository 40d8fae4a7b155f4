/*
 * Ties the mesh and clip file extensions to the readers that parse their bytes.
 */
using Kiv.Engine.Content;

namespace Kiv.Engine.Meshes;

internal static class MeshFiles
{
    public static void AddLoaders(Resources resources)
    {
        resources.AddLoader(SkinnedMesh.Extension, SkinnedMesh.Read);
        resources.AddLoader(MeshClip.Extension, MeshClip.Read);
    }
}
