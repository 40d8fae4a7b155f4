using System.Numerics;
using Kiv.Common;

namespace Kiv.Tables.Paths;

/// <summary>Particle effects of matches.</summary>
public sealed class ResourcePathParticlesTable()
    : KeyedTable<ResourcePathParticlesTable, int,
        ResourcePathParticlesTable.ResourcePathParticlesData>("ResourcePathParticles", "vk_resource_path_particles.json", row => row.ID)
{
    private Dictionary<int, Vector3> _offsets = [];

    /// <summary>Where the effect stands relative to its target; (0, 0, 0) for an unknown one.</summary>
    public static Vector3 GetOffset(int id) => Get()?._offsets.GetValueOrDefault(id) ?? default;

    public static Vector3 GetScale(int id) => VectorUtil.Parse(GetTableRow(id)?.Scale);

    public static Vector3 GetRotationOffset(int id) => VectorUtil.Parse(GetTableRow(id)?.RotationOffset);

    protected override void OnRowsReplaced() => _offsets = Rows.ToDictionary(row => row.ID, row => VectorUtil.Parse(row.Offset));

    public sealed class ResourcePathParticlesData
    {
        /// <summary>Below 1000 on a character, below 10000 at a cell, above elsewhere.</summary>
        public int ID { get; init; }
        /// <summary>The view layer that keeps the effect ready.</summary>
        public int Layer { get; init; }
        /// <summary>Template of the effect.</summary>
        public string Path { get; init; } = "";
        public int BoneToAttach { get; init; }
        /// <summary>Three numbers between commas, as the next two.</summary>
        public string Offset { get; init; } = "";
        /// <summary>In degrees.</summary>
        public string RotationOffset { get; init; } = "";
        /// <summary>Moves as a child of its target, not after it.</summary>
        public bool IsChild { get; init; }
        public bool ApplyTargetsLocalScale { get; init; }
        public string Scale { get; init; } = "";
        /// <summary>In seconds; 0 for the effect's own.</summary>
        public float Duration { get; init; }
        /// <summary>How many are made before they are needed; 0 makes none.</summary>
        public int CountInadvance { get; init; }
    }
}
