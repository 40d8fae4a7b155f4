using System.Numerics;
using Kiv.Common;

namespace Kiv.Tables.Paths;

/// <summary>The particle effects in matches.</summary>
public sealed class ResourcePathParticlesTable()
    : KeyedTable<ResourcePathParticlesTable, int,
        ResourcePathParticlesTable.ResourcePathParticlesData>("ResourcePathParticles", "vk_resource_path_particles.json", row => row.ID)
{
    internal IReadOnlyDictionary<int, (Vector3 Offset, Vector3 Scale, Vector3 RotationOffset)> Vectors { get; private set; } =
        new Dictionary<int, (Vector3, Vector3, Vector3)>();

    protected override void OnRowsReplaced() => Vectors = Rows.ToDictionary(row => row.ID,
        row => (VectorUtil.Parse(row.Offset), VectorUtil.Parse(row.Scale), VectorUtil.Parse(row.RotationOffset)));

    public sealed class ResourcePathParticlesData
    {
        /// <summary>Below 1000 for effects on a character, below 10000 for effects on a cell, and higher for all others.</summary>
        public int ID { get; init; }
        /// <summary>The view creates effects in advance only if they are in its own layer.</summary>
        public int Layer { get; init; }
        /// <summary>The template of the effect.</summary>
        [ResourcePath] public string Path { get; init; } = "";
        public int BoneToAttach { get; init; }
        /// <summary>Three numbers with commas between them. The next two columns have the same form.</summary>
        public string Offset { get; init; } = "";
        /// <summary>In degrees.</summary>
        public string RotationOffset { get; init; } = "";
        /// <summary>Whether the effect moves exactly with its target. Otherwise it follows the target.</summary>
        public bool IsChild { get; init; }
        public bool ApplyTargetsLocalScale { get; init; }
        public string Scale { get; init; } = "";
        /// <summary>In seconds. With 0, the effect lasts as long as its template says.</summary>
        public float Duration { get; init; }
        /// <summary>How many of these effects are created in advance; 0 for none.</summary>
        public int CountInadvance { get; init; }
    }
}

/// <summary>The columns of <see cref="ResourcePathParticlesTable"/> that are vectors. For an effect that doesn't exist, they are (0, 0, 0).</summary>
public static class CachedParticleOffsetDataTable
{
    /// <summary>Returns where the effect is, seen from its target.</summary>
    public static Vector3 GetOffset(int id) => Find(id).Offset;

    public static Vector3 GetScale(int id) => Find(id).Scale;

    /// <summary>In degrees.</summary>
    public static Vector3 GetRotationOffset(int id) => Find(id).RotationOffset;

    private static (Vector3 Offset, Vector3 Scale, Vector3 RotationOffset) Find(int id) =>
        ResourcePathParticlesTable.Get()?.Vectors.GetValueOrDefault(id) ?? default;
}
