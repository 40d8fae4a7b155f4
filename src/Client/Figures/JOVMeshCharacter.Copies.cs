using System.Numerics;
using Kiv.Engine.Drawing;
using Kiv.Engine.Platform;

namespace Kiv.Client.Figures;

public sealed partial class JOVMeshCharacter
{
    /// <summary>
    /// Creates a statue that keeps the look and the pose of this moment, at the place of the character. Returns null while the character has
    /// no mesh yet.
    /// </summary>
    public SceneObject? BakeMesh()
    {
        if (Renderer.Vertices == null)
            return null;
        var statue = new SceneObject("bakedmesh") { Layer = Object.Layer };
        statue.Transform.SetWorld(Renderer.Transform.World);
        statue.Add<BakedMesh>().Take(Renderer);
        return statue;
    }

    /// <summary>Creates another character with the same clothes and the same team colour.</summary>
    public JOVMeshCharacter CloneCombined()
    {
        var clone = JOVMeshCreator.Instance.CreateCharacter(ID)!;
        JOVMeshCreator.Instance.MatchCharacterMeshByItemList(ItemIdentifiers, clone);
        clone.SetTeamColor(CurrentTeamIndex);
        return clone;
    }

    private sealed class BakedMesh : Component
    {
        private MeshVertex[] _vertices = [];

        public void Take(MeshRenderer source)
        {
            _vertices = [.. source.Vertices!];
            foreach (ref var vertex in _vertices.AsSpan())
                Bend(ref vertex, source.Skin.Span);
            var renderer = Object.Add<MeshRenderer>();
            (renderer.Vertices, renderer.Indices, renderer.Texture) = (_vertices, source.Indices, source.Texture);
            (renderer.SortOrder, renderer.Material) = (source.SortOrder, source.Material.Copy());
        }

        protected override void OnDestroy() => Host.Graphics.Renderer?.UnloadMesh(_vertices);

        /// <summary>Moves a vertex to its place in the pose. Afterwards it needs no bones.</summary>
        private static void Bend(ref MeshVertex vertex, ReadOnlySpan<Matrix4x4> skin)
        {
            var move = default(Matrix4x4);
            for (var shift = 0; shift < 32; shift += 8)
                move += skin[(int)(vertex.Bones >> shift & 255)] * ((vertex.Weights >> shift & 255) / 255f);
            (vertex.Position, vertex.Normal) = (Vector3.Transform(vertex.Position, move), Vector3.TransformNormal(vertex.Normal, move));
            (vertex.Bones, vertex.Weights) = (0, 255);
        }
    }
}
