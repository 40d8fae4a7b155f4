using System.Numerics;
using Kiv.Common;

namespace Kiv.Tables.Paths;

/// <summary>The particle effects in matches.</summary>
public sealed class ResourcePathParticlesTable()
    : KeyedTable<ResourcePathParticlesTable, int,
        ResourcePathParticlesTable.ResourcePathParticlesData>("ResourcePathParticles", "vk_resource_path_particles.json", row => row.ID)
{
    private Dictionary<int, Vector3> _offsets = [];

    /// <summary>Returns where the effect is, seen from its target. If there is no such effect, returns (0, 0, 0).</summary>
    public static Vector3 GetOffset(int id) => Get()?._offsets.GetValueOrDefault(id) ?? default;

    public static Vector3 GetScale(int id) => VectorUtil.Parse(GetTableRow(id)?.Scale);

    public static Vector3 GetRotationOffset(int id) => VectorUtil.Parse(GetTableRow(id)?.RotationOffset);

    protected override void OnRowsReplaced() => _offsets = Rows.ToDictionary(row => row.ID, row => VectorUtil.Parse(row.Offset));

    public sealed class ResourcePathParticlesData
    {
        /// <summary>Below 1000 for effects on a character, below 10000 for effects on a cell, and higher for all others.</summary>
        public int ID { get; init; }
        /// <summary>The view creates effects in advance only if they are in its own layer.</summary>
        public int Layer { get; init; }
        /// <summary>The template of the effect.</summary>
        public string Path { get; init; } = "";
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
