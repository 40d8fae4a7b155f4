using Kiv.Engine.Drawing;
using Kiv.Engine.Meshes;
using static Kiv.Tables.Items.ItemTableEnums.ItemType3;

namespace Kiv.Client.View.Mesh;

public sealed partial class JOVMeshCharacter
{
    private readonly Dictionary<EPartsEquipRegion, int> _defaults = [];
    private readonly Dictionary<EPartsEquipRegion, ItemResource> _items = [];

    /// <summary>Rises with every change of what it wears.</summary>
    public int ConfigAlterSequence { get; private set; }

    /// <summary>The ids of what it wears beyond its own head and body.</summary>
    public IEnumerable<int> ItemIdentifiers =>
        _items.Where(item => item.Value.ItemID != _defaults.GetValueOrDefault(item.Key)).Select(item => item.Value.ItemID);

    public List<int> GetItemList() => [.. _items.Values.Select(item => item.ItemID)];

    /// <summary>The item worn there, or 0.</summary>
    public int GetItem(EPartsEquipRegion region) => _items.GetValueOrDefault(region)?.ItemID ?? 0;

    /// <summary>Puts it on in place of what was there; false, with nothing changed, when it finds no bone to hang on.</summary>
    public bool AddItem(ItemResource item)
    {
        if (item.IsAccessory && HangingBone(item) == null)
            return false;
        _items[item.PartType] = item;
        OnDressed();
        return true;
    }

    /// <summary>Takes it off; head and body fall back to the character's own.</summary>
    public bool RemoveItem(EPartsEquipRegion region)
    {
        if (!_items.Remove(region))
            return false;
        if (_defaults.TryGetValue(region, out var own) && JOVMeshCreator.Instance.CreateItemResource(own) is { } item)
            _items[region] = item;
        OnDressed();
        return true;
    }

    internal void SetDefaultMeshSegment(ItemResource item)
    {
        _defaults[item.PartType] = item.ItemID;
        AddItem(item);
    }

    protected override Texture? FaceTexture => _items.GetValueOrDefault(EPartsEquipRegion.kHead)?.Segment.Texture;

    protected override IEnumerable<SkinnedMesh> GetParts(bool fine)
    {
        SkinnedMesh Of(MeshSegment segment) => fine ? segment.Fine : segment.Mesh;
        var covered = _items.Values.Where(item => item.IsAccessory).Select(BoneOf).ToHashSet();
        // Head first: its skeleton is the one that counts.
        foreach (var item in _items.Values.Where(item => !item.IsAccessory).OrderBy(item => item.PartType))
        {
            yield return Of(item.Segment);
            foreach (var (segment, bone) in item.SubMeshes)
                if (!covered.Contains(bone))
                    yield return Of(segment);
        }
        foreach (var item in _items.Values.Where(item => item.IsAccessory))
            if (HangingBone(item) is { } bone)
                yield return JoinedMeshes.Hang(Of(item.Segment), bone, JOVMeshCreator.GetPlacement(ModelID, item.ItemID, GetItemList()).Placement);
    }

    private EBoneType BoneOf(ItemResource item) =>
        JOVMeshCreator.GetPlacement(ModelID, item.ItemID, []).Bone is var other and not EBoneType.kNone ? other : item.Bone;

    private MeshBone? HangingBone(ItemResource item) =>
        _items.GetValueOrDefault(EPartsEquipRegion.kHead)?.Segment.Mesh.Bones.FirstOrDefault(bone => bone.Name == BoneNameOf((int)BoneOf(item)));

    private void OnDressed()
    {
        ConfigAlterSequence++;
        MarkStale();
    }
}
